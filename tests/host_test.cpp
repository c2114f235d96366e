/*
 * Raises callbacks, opens pages and keeps a password, each test on instances of its own, and
 * checks what may and may not reach the log. The log outlives a single test, so whoever asserts
 * that something is missing from it has to empty it beforehand.
 */
#include "engine/base/log.h"
#include "engine/host/credentials.h"
#include "engine/host/recording_host.h"
#include "tests/support/faults.h"

#include <gtest/gtest.h>

#include <chrono>

TEST(Host, CallsBackByNameAndGoesOnAfterAnError) {
    muteLog(true);
    RecordingHost host;
    std::string heard;
    host.callbacks["login"] = [&](const Value& arguments) {
        heard += arguments[0].text();
        // The running callback replaces itself, yet the next line still reads its captures and
        // arguments, so both must outlive the assignment. The second raise then meets the thrown
        // int.
        host.callbacks["login"] = [](const Value&) { throw 1; };
        heard += arguments[1].text();
    };
    host.raise("login", List{"小", "明"});
    host.raise("login");
    host.raise("logout");
    EXPECT_EQ(heard, "小明");
    EXPECT_NE(takeLog().find("logout"), std::string::npos);
    expectFault("login");
}

TEST(Host, OpensOnlyWebAddresses) {
    RecordingHost host;
    for (const char* good : {"http://a.cn/x?y=1&z=%20", "HTTPS://a.cn"})
        EXPECT_TRUE(host.openWebPage(good)) << good;
    for (const char* bad : {"", "https:/", "file:///etc/passwd", "--help", "javascript:alert(1)",
                            "http://a.cn/ b", "http://a.cn/\n"})
        EXPECT_FALSE(host.openWebPage(bad)) << bad;
    EXPECT_EQ(host.pages.size(), 2u);
}

TEST(Credentials, WithoutASecretServiceTheyLastUntilTheEndAndHoldNobodyUp) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    muteLog(true);
    takeLog();
    auto began = std::chrono::steady_clock::now();
    {
        auto credentials = Credentials::make();
        EXPECT_EQ(credentials->get("pwd"), "");
        credentials->set("pwd", "s3cret");
        EXPECT_EQ(credentials->get("pwd"), "s3cret");
        credentials->set("pwd", "");
        EXPECT_EQ(credentials->get("pwd"), "");
        // The store is destroyed with this secret still in it, and the one made next must not find
        // it.
        credentials->set("pwd", "s3cret");
    }
    EXPECT_EQ(Credentials::make()->get("pwd"), "");
    EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(2));
    EXPECT_EQ(takeLog().find("s3cret"), std::string::npos);
}
