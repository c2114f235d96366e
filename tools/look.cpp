#include "engine/base/error.h"
#include "game/session/rooms.h"
#include "tests/support/field_names.h"
#include "tests/support/player.h"
#include "tests/support/unopened.h"
#include "tools/words.h"

#include <cstdio>

static constexpr double OPENS = 1.5;

// Opens one screen against the local server and saves a picture of it:
//   look [1024x768] [veteran] MODULE FILE.png [WIDGET...]
// MODULE is a module's number (19000), a button of the town (btnConfig), a scene (LoginScene) or a class that
// nothing in the game opens (tests/support/unopened.h); the widgets are tapped one after the other to get
// further in. A veteran has played for long and finds everything open.
int main(int count, char** given) {
    constexpr const char* USAGE = "look [1024x768] [veteran] MODULE FILE.png [WIDGET TO TAP...]";
    std::vector<std::string> words = readWords(count, given, USAGE, 2, ANY_NUMBER);
    Size screen{1080, 720}, wanted;
    if (std::sscanf(words[0].c_str(), "%fx%f", &wanted.width, &wanted.height) == 2)
        screen = wanted, words.erase(words.begin());
    const bool isVeteran = words[0] == Player::VETERAN;
    if (isVeteran) words.erase(words.begin());
    if (words.size() < 2) showUsage(USAGE);
    try {
        const std::string& module = words[0];
        watchFieldNames();
        Player player("linux", screen);
        if (module.ends_with("Scene") && module != "MainScene") {
            player.start();
            if (module != "LoginScene") app().enterScene(module);
        } else {
            isVeteran ? player.enterTown(Player::VETERAN) : player.enterTown();
            if (Value(module).isNumeric()) {
                const Module* found = app().rooms.find(Value(module).integer());
                if (!found) throw Error("no room has a module " + module);
                found->open();
            } else if (unopened().contains(module)) {
                unopened().at(module)();
            } else if (module != "MainScene") {
                player.tap(module);
            }
        }
        player.pass(OPENS);
        for (size_t i = 2; i < words.size(); i++) {
            player.tap(words[i]);
            player.pass(OPENS);
        }
        player.save(words[1]);
        // What went wrong on the way stands in the log.
        return takeFaults().empty() ? 0 : 1;
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
