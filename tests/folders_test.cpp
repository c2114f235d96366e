#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

// The ground folders of the game, each standing only on those before it.
static const std::vector<std::string> GROUND = {"text",  "data",    "session", "stage", "link",
                                                "start", "account", "items",   "common"};

TEST(Folders, OfTheGroundLookOnlyDown) {
    for (size_t i = 0; i < GROUND.size(); i++)
        for (const auto& file : fs::recursive_directory_iterator(SOURCE_FOLDER "game/" + GROUND[i])) {
            if (!file.is_regular_file()) continue;
            std::ifstream source(file.path());
            for (std::string line; std::getline(source, line);) {
                constexpr std::string_view GAME = "#include \"game/";
                if (!line.starts_with(GAME)) continue;
                const std::string folder =
                    line.substr(GAME.size(), line.find('/', GAME.size()) - GAME.size());
                EXPECT_LE(std::ranges::find(GROUND, folder) - GROUND.begin(), static_cast<long>(i))
                    << file.path().string() << " looks up: " << line;
            }
        }
}

TEST(Folders, OfTheEngineKnowNothingOfTheGame) {
    for (const auto& file : fs::recursive_directory_iterator(SOURCE_FOLDER "engine")) {
        if (!file.is_regular_file()) continue;
        std::stringstream text;
        text << std::ifstream(file.path()).rdbuf();
        EXPECT_EQ(text.str().find("#include \"game/"), std::string::npos) << file.path().string();
    }
}

// A room whose answers depend on what the player did is of no use to him before the list names it.
TEST(Folders, OfTheLocalServerAreAllListed) {
    std::stringstream text;
    for (const auto& file : fs::directory_iterator(SOURCE_FOLDER "localserver"))
        if (file.is_regular_file()) text << std::ifstream(file.path()).rdbuf();
    const std::string sources = text.str();
    for (const auto& file : fs::directory_iterator(SOURCE_FOLDER "localserver")) {
        std::ifstream source(file.path());
        for (std::string line; std::getline(source, line);) {
            constexpr std::string_view START = "void serve", END = "(LocalServer& server) {";
            if (!line.starts_with(START) || !line.ends_with(END)) continue;
            const std::string room = line.substr(START.size(), line.size() - START.size() - END.size());
            // Parts of a large room are called by it.
            EXPECT_TRUE(sources.find("ROOM(" + room + ")") != std::string::npos ||
                        sources.find("serve" + room + "(") != sources.rfind("serve" + room + "("))
                << file.path().string();
        }
    }
}
