/*
 * Runs the drawing program on small art files in a temporary folder and looks at its complaints,
 * its exit code and the files it leaves. draw() writes room.art, starts the program and returns
 * its output, while failed keeps whether it ended badly. The tests cover wrong lines, names used
 * twice, the packing of sheets, effects and what is drawn again on a second run.
 */
#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/base/json.h"

namespace {

// An art file of its own, drawn by the program that the build uses.
class Art : public testing::Test {
protected:
    // Runs after a failed test as well, so the next one finds no files of an earlier run.
    ~Art() override { std::filesystem::remove_all(folder); }

    // Draws the lines and gives what the program complains of.
    std::string draw(const std::string& lines) {
        std::filesystem::create_directories(folder);
        // The stream lives just for this statement, so the file is closed and complete before the
        // program reads it.
        std::ofstream(folder + "room.art") << lines;
        // popen() reads the standard output alone, so the complaints are led there by 2>&1. The
        // quotes keep paths with spaces in one piece.
        const std::string command = "\"" BUILD_FOLDER "tools/art/draw_art\" \"" + folder +
                                    "room.art\" --out \"" + folder + "res\" 2>&1";
        FILE* program = popen(command.c_str(), "r");
        std::string said;
        std::array<char, 256> part;
        while (fgets(part.data(), part.size(), program)) said += part.data();
        // pclose() waits for the end of the program and gives its status, where anything but 0 is
        // a failure.
        failed = pclose(program) != 0;
        return said;
    }

    // The empty last part makes the path end in a separator, so that names can simply be appended.
    const std::string folder = std::filesystem::temp_directory_path() / "art" / "";
    bool failed = false;
};

TEST_F(Art, NamesTheLineThatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"picture a.png 10x10 nonsense", "room.art:1: no kind is called nonsense"},
        {"# a comment\n\npicture a.png 10 panel", "room.art:3: a size is"},
        {"picture a.png 9000x1 panel", "room.art:1: a size is"},
        {"picture a.png panel", "room.art:1: the size of a.png is missing"},
        {"picture ../a.png 10x10 panel", "room.art:1: a name stays inside"},
        {"  a.png 10x10 panel", "room.art:1: an indented line is a frame"},
        {"sheet s\n  a.png panel", "room.art:2: the size of a.png is missing"},
        {"sheet s\n  a.png 20x20 panel slice=10", "room.art:2: slice="},
        {"picture a.png 90x30 word \"half", "room.art:1: a quote is not closed"},
        {"sound a.mp3 pluck 1 9", "room.art:1: a.mp3: a note is"},
        {"sound a.mp3 tune flute\n| 1 2 3 |", "room.art:1: a.mp3: bar 1 needs four beats"},
        {"drawing a.png 10x10 panel", "room.art:1: a line begins with"},
        {"picture a.png 9x9 panel\npicture a.png 9x9 panel", "room.art:2: a.png stands already in"},
        {"effect a/b 40x120 encounter 狭路相逢", "room.art:1: a/b flies out of its frame"},
    };
    for (const auto& [lines, complaint] : cases) {
        EXPECT_NE(draw(lines).find(complaint), std::string::npos) << lines;
        EXPECT_TRUE(failed) << lines;
    }
}

TEST_F(Art, RefusesWhatAnotherFileDraws) {
    std::filesystem::create_directories(folder);
    // The program is given room.art alone, yet it has to heed the files beside it. The same name
    // is refused even though the two sheets differ.
    std::ofstream(folder + "hall.art") << "sheet ui/hall\n  a.png 10x10 panel\n";
    EXPECT_NE(draw("sheet ui/room\n  a.png 10x10 panel").find("room.art:2: a.png stands already in"),
              std::string::npos);
    EXPECT_TRUE(failed);
}

TEST_F(Art, PacksASheetWithoutOverlaps) {
    ASSERT_EQ(draw("sheet ui/s\n  a.png 40x20 panel slice=8\n  b.png 20x60 panel\n  c.png 30x30 button 好\n"),
              "");
    std::ifstream in(folder + "res/ui/s.json");
    const Value frames = readJson(std::string(std::istreambuf_iterator<char>(in), {}), "s.json")["frames"];
    ASSERT_EQ(frames.size(), 3);
    // One number after slice= becomes four, one for each side.
    EXPECT_EQ(frames["a.png"]["slice"].size(), 4);
    for (auto& [name, one] : frames.fields())
        for (auto& [otherName, other] : frames.fields()) {
            if (name.text() == otherName.text()) continue;
            const Value a = one["rect"], b = other["rect"];
            // A rect is left, top, width and height. Two are apart if one ends where the other
            // begins or earlier, so touching is allowed: 0 with width 40 and 40 are apart.
            const bool apart = a[0].number() + a[2].number() <= b[0].number() ||
                               b[0].number() + b[2].number() <= a[0].number() ||
                               a[1].number() + a[3].number() <= b[1].number() ||
                               b[1].number() + b[3].number() <= a[1].number();
            EXPECT_TRUE(apart) << name.text() << " lies on " << otherName.text();
        }
}

TEST_F(Art, AnEffectKeepsItsSizeAndWhatFliesBeyondItIsWhole) {
    ASSERT_EQ(draw("effect a/cloth 100x100 shreds\n"), "");
    const auto read = [&](const char* name) {
        std::ifstream in(folder + "res/animations/a/cloth/" + name);
        return readJson(std::string(std::istreambuf_iterator<char>(in), {}), name);
    };
    EXPECT_EQ(writeJson(read("cloth.json")["size"]), "[100,100]");
    bool flies = false;
    for (auto& [name, frame] : read("cloth0.json")["frames"].fields()) {
        const Value cut = frame["cut"];
        // Above 0 on each side means that nothing was lost at that edge. Some side has to come
        // below 50, or no piece would have flown out and the first check would say little.
        for (int side = 0; side < 4; side++) {
            EXPECT_GT(cut[side].number(), 0) << name.text();
            flies |= cut[side].number() < 50;
        }
    }
    EXPECT_TRUE(flies);
}

// The build takes that file as a sign that all is drawn.
TEST_F(Art, AFailedDrawingIsNotTakenForDone) {
    // A folder that isn't empty bears the picture's name, so the picture can't be written.
    std::filesystem::create_directories(folder + "res/a.png/in the way");
    draw("picture a.png 20x20 panel\n");
    EXPECT_TRUE(failed);
    EXPECT_FALSE(std::filesystem::exists(folder + "res/.drawn/room"));
}

TEST_F(Art, DrawsOnlyWhatChangedOrIsGone) {
    const auto written = [&](const char* name) {
        return std::filesystem::last_write_time(folder + "res/" + name);
    };
    draw("picture a.png 20x20 panel\npicture b.png 20x20 panel\npicture c.png 20x20 panel\n");
    const auto a = written("a.png"), b = written("b.png");
    std::filesystem::remove(folder + "res/c.png");
    // Only the line of b has changed. The first picture must keep its time, and c must come back
    // although its line is the same: the files are looked at too, not just the lines.
    draw("picture a.png 20x20 panel\npicture b.png 30x20 panel\npicture c.png 20x20 panel\n");
    EXPECT_EQ(written("a.png"), a);
    EXPECT_NE(written("b.png"), b);
    EXPECT_TRUE(std::filesystem::exists(folder + "res/c.png"));
}

} // namespace
