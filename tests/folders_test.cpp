/*
 * Reads the source tree as plain text and holds it to rules the compiler doesn't check: which
 * folder may include which, that constants of one folder don't share a name, and that each room is
 * registered. The include rules share one scan, which gives a map from folder to needed folder
 * with a sample line for the message. As nothing is parsed, the checks depend on how the sources
 * are laid out.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

// The ground folders of the game, each standing only on those before it.
static const std::vector<std::string> GROUND = {"text",  "data",    "session", "stage", "link",
                                                "start", "account", "items",   "common"};

// Which folders of the game the files of each include, and one of those lines.
using Needs = std::map<std::string, std::map<std::string, std::string>>;

static Needs readNeeds() {
    Needs needs;
    const fs::path game = SOURCE_FOLDER "game";
    for (const auto& file : fs::recursive_directory_iterator(game)) {
        // The first part of the path counts, so files in deeper folders belong to the top one.
        // Files directly in game belong to none and are skipped.
        const std::string folder = *file.path().lexically_relative(game).begin();
        if (!file.is_regular_file() || file.path().parent_path() == game) continue;
        std::ifstream source(file.path());
        for (std::string line; std::getline(source, line);) {
            constexpr std::string_view GAME = "#include \"game/";
            if (!line.starts_with(GAME)) continue;
            // Cuts out what stands between "game/" and the next slash: "game/chat/chat_view.h"
            // gives "chat".
            const std::string other = line.substr(GAME.size(), line.find('/', GAME.size()) - GAME.size());
            if (other != folder) needs[folder][other] = file.path().string() + ": " + line;
        }
    }
    return needs;
}

TEST(Folders, OfTheGroundLookOnlyDown) {
    Needs needs = readNeeds();
    // A folder outside the list is found at its end, position 9, which is below no index. So a
    // ground folder that includes a room fails as well, and "text" at position 0 may include no
    // other folder.
    for (size_t i = 0; i < GROUND.size(); i++)
        for (auto& [other, line] : needs[GROUND[i]])
            EXPECT_LT(std::ranges::find(GROUND, other) - GROUND.begin(), static_cast<long>(i))
                << "looks up in " << line;
}

// Searches depth first. A folder already in seen answers false at once, which ends the search when
// it runs into a circle that doesn't contain the target.
static bool leadsTo(Needs& needs, const std::string& from, const std::string& to,
                    std::set<std::string>& seen) {
    return seen.insert(from).second && std::ranges::any_of(needs[from], [&](auto& next) {
               return next.first == to || leadsTo(needs, next.first, to, seen);
           });
}

// A room can be read, and taken out, without those that stand on it.
TEST(Folders, OfRoomsNeedEachOtherInNoCircle) {
    Needs needs = readNeeds();
    // Walks a copy, because needs[from] in leadsTo adds empty entries for folders that include
    // nothing.
    for (auto& [room, others] : Needs(needs))
        for (auto& [other, line] : others) {
            // Must be new for each pair: folders visited for another target would be passed over
            // and could hide a circle.
            std::set<std::string> seen;
            EXPECT_FALSE(leadsTo(needs, other, room, seen))
                << other << " needs " << room << ", too: " << line;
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

// Files of a folder are compiled together, now these and, with one more, those.
TEST(Folders, TellTheirConstantsApart) {
    // Matches names in capitals of at least two characters, with or without array brackets, before
    // " = " or "{".
    const std::regex constant(R"(\b([A-Z][A-Z0-9_]+)(\[\d*\])?( = |\{))");
    std::map<std::pair<std::string, std::string>, std::string> known;
    for (const char* side : {"engine", "game"})
        for (const auto& file : fs::recursive_directory_iterator(std::string(SOURCE_FOLDER) + side)) {
            if (file.path().extension() != ".cpp") continue;
            std::stringstream text;
            // The added newline lets a declaration on the very first line be found, too.
            text << '\n' << std::ifstream(file.path()).rdbuf();
            const std::string source = text.str(), folder = file.path().parent_path(), name = file.path();
            for (size_t at = 0; (at = source.find("\nstatic const", at)) != source.npos; at++) {
                // Reads up to the semicolon, so one declaration can give several names: "ITEM =
                // -1, AWARDS = -2" gives both. "static constexpr" begins with the searched words
                // and is covered.
                const std::string line = source.substr(at, source.find(';', at) - at);
                for (std::sregex_iterator one(line.begin(), line.end(), constant), end; one != end; ++one) {
                    // The folder is part of the key, so different folders may use the same name.
                    const auto [first, isNew] = known.emplace(std::pair(folder, (*one)[1].str()), name);
                    EXPECT_TRUE(isNew) << (*one)[1] << " stands in " << first->second << " and in " << name;
                }
            }
        }
}

// A room that no list names and nobody calls is of no use to the player.
TEST(Folders, OfRoomsAreAllListed) {
    const struct {
        std::string folder, function, argument;
    } sides[] = {{"game", "install", "Rooms& rooms"}, {"localserver", "serve", "LocalServer& server"}};
    for (auto& [folder, function, argument] : sides) {
        std::stringstream text;
        for (const auto& file : fs::recursive_directory_iterator(SOURCE_FOLDER + folder))
            if (file.is_regular_file()) text << std::ifstream(file.path()).rdbuf();
        const std::string sources = text.str(), start = "\nvoid " + function, end = "(" + argument + ") {";
        for (size_t at = sources.find(start); at != sources.npos; at = sources.find(start, at + 1)) {
            const size_t name = at + start.size(), stop = sources.find('(', name);
            // Functions that merely begin alike but take other arguments, such as installRooms(),
            // are no rooms.
            if (sources.compare(stop, end.size(), end) != 0) continue;
            // "void installChat(Rooms& rooms) {" gives "Chat". It must then appear as "ROOM(Chat)"
            // or as an indented call; the four spaces keep the definition itself from counting.
            const std::string room = sources.substr(name, stop - name);
            // Parts of a large room are called by it.
            EXPECT_TRUE(sources.find("ROOM(" + room + ")") != sources.npos ||
                        sources.find("    " + function + room + "(") != sources.npos)
                << function << room << " is missing in " << folder << "/rooms.inc";
        }
    }
}
