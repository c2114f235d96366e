#include "engine/base/error.h"
#include "engine/base/files.h"
#include "game/session/config.h"
#include "game/session/rooms.h"
#include "localserver/local_server.h"
#include "tools/words.h"

#include <csignal>
#include <cstdio>
#include <optional>
#include <thread>
#include <unistd.h>

// Who has played for long, with the guest's password.
static constexpr const char* VETERAN = "老江湖";

// Every window that ./run opens has a part in that lock: with the last of them the server ends.
static void endWithWindows(const std::string& lock) {
    std::thread([lock] {
        // Kept to the very end: whoever comes now waits, and starts another server.
        static const FileLock all(lock);
        kill(getpid(), SIGTERM);
    }).detach();
}

// Serves the game on this machine until it is told to end, or with the windows of ./run.
int main(int count, char** given) {
    constexpr const char* OPTION = "--with-windows";
    auto words =
        readWords(count, given, "localserver [--with-windows] [FOLDER WITH UPDATE PACKS]", 0, 2, OPTION);
    const bool hasWindows = std::erase(words, OPTION) > 0;
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    // Before any thread starts, so that all of them leave the signals to the wait below.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        // Beside what the client keeps.
        const std::string folder = userFolder() + "zq/";
        // One serves all windows. Who starts a second meanwhile waits until the first can be reached.
        std::optional<FileLock> turn(folder + "localserver.turn");
        const FileLock alone(folder + "localserver.lock", FileLock::Busy::GiveUp);
        if (alone.isTaken()) {
            std::puts("the local server is there already");
            return 0;
        }
        // The rooms bring the field lists of their services.
        installRooms();
        LocalServer server;
        server.keepIn(folder);
        server.centre.addAccount(config().GUEST_ACCOUNT, config().GUEST_PASSWORD);
        server.centre.addAccount(VETERAN, config().GUEST_PASSWORD);
        if (!server.hasRole(VETERAN)) server.addVeteran(VETERAN);
        if (!words.empty()) server.centre.setPacks(words[0]);
        server.start(LocalServer::HTTP_PORT, LocalServer::GAME_PORT);
        std::printf("login centre: %s\ngame server: 127.0.0.1:%d\n", server.centre.getAddress().c_str(),
                    server.getGamePort());
        std::fflush(stdout);
        turn.reset();
        if (hasWindows) endWithWindows(folder + "windows.lock");
        int signal;
        sigwait(&ends, &signal);
        return 0;
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
