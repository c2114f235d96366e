#pragma once

#include "localserver/local_server.h"

#include <atomic>
#include <random>

// The line of somebody on a train: answers are late, it stalls, tunnels come, it breaks, and at times it dies
// without a word, often when he has just logged in. One seed gives one journey.
//
//     BadLine line(player.server, seed);
//     player.pass(1);
//     line.pass(1);
class BadLine {
public:
    BadLine(LocalServer& server, unsigned seed);
    ~BadLine() { clear(); }
    // So many seconds have gone by. Says what has befallen the line, or nothing.
    std::string pass(double seconds);
    // The next trouble comes right now.
    std::string strike();
    // From now on all is well.
    void clear();

private:
    double between(double least, double most) { return std::uniform_real_distribution(least, most)(random); }

    LocalServer& server;
    // The server's thread has chances of its own.
    std::mt19937 random, lateness;
    // How late answers may be, in seconds.
    std::atomic<double> latest = 1;
    double untilTrouble = 20;
    size_t logins = 0;
};
