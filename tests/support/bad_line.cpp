/*
 * Troubles a local server's connection at random. Time handed to pass runs down a countdown, and
 * at zero strike picks a trouble and sets the countdown anew. New logins since the last pass may
 * cut it to under five seconds.
 */
#include "tests/support/bad_line.h"

static constexpr double SOONEST = 0.3, LATEST = 12;

BadLine::BadLine(LocalServer& server, unsigned seed) : server(server), random(seed), lateness(seed) {
    server.slowDown([this] { return std::uniform_real_distribution(SOONEST, latest.load())(lateness); });
}

void BadLine::clear() {
    server.slowDown({});
    server.stall(0);
}

std::string BadLine::pass(double seconds) {
    const size_t before = std::exchange(logins, server.received("1.1").size());
    if (logins > before && between(0, 1) < 0.3) untilTrouble = between(0, 5);
    untilTrouble -= seconds;
    if (untilTrouble > 0) return {};
    return strike();
}

std::string BadLine::strike() {
    untilTrouble = between(5, 60);
    // One draw settles kind and length: below 0.25 late answers, below 0.5 a short stall, below
    // 0.65 a long one, below 0.85 a cut, else lost lines.
    const double chance = between(0, 1);
    if (chance < 0.25) {
        latest = between(0, 1) < 0.5 ? 1 : between(1, LATEST);
        return "answers take up to " + std::to_string(latest) + " s";
    }
    if (chance < 0.65) {
        const double length = chance < 0.5 ? between(5, 15) : between(20, 60);
        server.stall(length);
        return "nothing gets through for " + std::to_string(length) + " s";
    }
    if (chance < 0.85) {
        server.cut();
        return "the line breaks";
    }
    server.loseLines();
    return "the line dies";
}
