#include "engine/base/error.h"
#include "game/battle/script.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// --- Scripts

static Script strike(std::string& log) {
    log += "a";
    co_await 0.5;
    log += "b";
}

static Script broken(std::string& log) {
    co_await 0.1;
    log += "x";
    throw Error("broken step");
}

static Script stuck(std::string& log) {
    co_await until([] { return false; });
    log += "never";
}

static Script whole(std::string& log, const bool& go) {
    co_await strike(log);
    try {
        co_await broken(log);
    } catch (const Error&) {
        log += "!";
    }
    co_await until([&] { return go; });
    log += "c";
    try {
        co_await atMost(1, stuck(log));
    } catch (const Error&) {
        log += "d";
    }
}

TEST(Script, StepsFollowEachOtherInTimeAndErrorsGoOnInTheCaller) {
    std::string log;
    bool go = false;
    Script script = whole(log, go);
    EXPECT_LT(script.advance(0.4), 0);
    EXPECT_EQ(log, "a");
    EXPECT_LT(script.advance(0.3), 0) << "what one step leaves of the time counts for the next";
    EXPECT_EQ(log, "abx!");
    go = true;
    EXPECT_LT(script.advance(0.9), 0);
    EXPECT_LT(script.advance(0.05), 0);
    EXPECT_EQ(log, "abx!c");
    EXPECT_GE(script.advance(0.1), 0);
    EXPECT_EQ(log, "abx!cd");
}
