#include "engine/base/error.h"
#include "tests/support/field_names.h"
#include "tests/support/player.h"

#include <cstdio>
#include <filesystem>

// Plays the road from a fresh start to the town by itself and saves a picture of each screen: tour FOLDER
int main(int count, char** words) {
    std::string folder = count > 1 ? words[1] : "pictures";
    std::filesystem::create_directories(folder);
    int number = 0;
    try {
        watchFieldNames();
        Player player;
        auto picture = [&](const char* name) {
            char place[16];
            std::snprintf(place, sizeof place, "%02d-", ++number);
            std::string path = folder + "/" + place + name + ".png";
            player.save(path);
            std::printf("%s\n", path.c_str());
        };

        player.start();
        player.pass(1);
        picture("login");
        player.tap("btnToRegist");
        player.write("inputAccountR", "云小满");
        player.write("inputPwdR1", "secret");
        player.write("inputPwdR2", "secret");
        picture("registration");
        player.tap("btnRegist");
        player.pass(1);
        picture("notice");
        player.tap("btnClose");
        player.pass(1);
        picture("server");
        player.tap("bgName");
        player.pass(1);
        picture("server-list");
        player.tap("btnBack");
        player.pass(0.5);
        player.tap("btnEnterGame");
        player.pass(3);
        picture("new-role");
        player.write("inputName", "云小满");
        player.tap("btnEnter");
        player.passUntil("the town stands", [&] { return player.sees("layerRoleInfo"); });
        player.pass(4);
        picture("town");
        player.drag({300, 200}, {780, 200}, 0.4);
        player.pass(2);
        picture("town-turned");
        player.tap("btnGetMoney");
        player.pass(1);
        picture("exchange");
        // What went wrong on the way stands in the log.
        return takeFaults().empty() ? 0 : 1;
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
