/*
 * Checks the network code from its bytes up to whole downloads: the AMF3 codec, inflating, the
 * TcpClient that never blocks in poll, and the Http client. Decoded values are compared by their
 * JSON. The other tests talk over the loopback to a LocalServer or to an httplib server on a
 * thread of its own. Both clients move only while they are polled, so a test starts something,
 * polls until it is over and then looks at what arrived.
 */
#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "engine/net/http.h"
#include "localserver/local_server.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <httplib.h>
#include <random>
#include <thread>

namespace fs = std::filesystem;
using namespace std::string_literals;

TEST(Amf3, ReadsWhatItWrites) {
    // The numbers sit at the limits of the format: integers go from -2^28 to 2^28 - 1, so
    // 268435456 has to travel as a double, and 128, 16384 and 2097152 are the first to need
    // another byte.
    const Value value = List{"1",
                             268435455,
                             268435456,
                             -268435456,
                             -1,
                             0.5,
                             12345678901234568.0,
                             true,
                             Value(),
                             "汉字",
                             Record{{"name", "云飞"}, {"list", List{List(), 16384, 2097152, 127, 128}}}};
    EXPECT_EQ(writeJson(Amf3::decode(Amf3::encode(value))), writeJson(value));
    // Lengths are written as twice the count plus one: three items give 7 and none gives 1. The 1
    // after a length is the empty key that ends the named entries.
    EXPECT_EQ(Amf3::encode(List{1, 3, List()}), "\x09\x07\x01\x04\x01\x04\x03\x09\x01\x01"s);
}

TEST(Amf3, ReadsEveryKindOfValue) {
    // Lists with named entries turn into records, where plain items get their index as key: "v"
    // behind k = 5 gives {"k":5,"0":"v"}.
    const struct {
        std::string bytes;
        const char* json;
    } cases[] = {
        // A text and an object that come again by number; the second object repeats the first one's class.
        {"\x09\x09\x01\x06\x05hi\x06\x00\x0a\x23\x01\x03x\x03y\x04\x01\x04\x02\x0a\x01\x04\x03\x04\x04"s,
         R"(["hi","hi",{"x":1,"y":2},{"x":3,"y":4}])"},
        {"\x09\x05\x01\x09\x03\x01\x03\x09\x02"s, "[[true],[true]]"},
        {"\x08\x01\x40\x59\x00\x00\x00\x00\x00\x00"s, "100"},
        {"\x0c\x07\x61\x62\x63"s, "\"abc\""},
        {"\x09\x03\x03k\x04\x05\x01\x06\x03v"s, R"({"k":5,"0":"v"})"},
        {"\x0d\x05\x00\xff\xff\xff\xff\x00\x00\x00\x07"s, "[-1,7]"},
        {"\x0f\x03\x00\x3f\xf8\x00\x00\x00\x00\x00\x00"s, "[1.5]"},
        {"\x10\x03\x00\x01\x04\x07"s, "[7]"},
        {"\x11\x03\x00\x04\x07\x06\x03v"s, R"({"7":"v"})"},
    };
    for (auto& [bytes, json] : cases) {
        // An Error is caught for each case, so that one refused input is reported by its JSON and
        // the others still run.
        try {
            EXPECT_EQ(writeJson(Amf3::decode(bytes)), json);
        } catch (const Error& error) {
            ADD_FAILURE() << json << ": " << error.what();
        }
    }
}

TEST(Amf3, RefusesWhatNoServerSends) {
    std::string deep, doubled = "\x09\x03\x01\x09\x03\x01\x03"s;
    // 100000 lists inside one another would exhaust the stack of a decoder that recurses without a
    // limit.
    for (int i = 0; i < 100000; i++) deep += "\x09\x03\x01"s;
    // Each list holds the one before twice: small on the line, endless when written out.
    doubled = "\x09\x7f\x01\x09\x03\x01\x03"s;
    // A reference is twice the object's number, and the outer list is number 0, so list i + 1
    // holds list i two times. i stays below 63, which keeps the reference in one byte. The 441
    // bytes stand for 2^62 values.
    for (char i = 1; i < 63; i++) doubled += "\x09\x05\x01\x09"s + char(i * 2) + "\x09" + char(i * 2);
    for (const std::string& bytes :
         {""s, "\x06"s, "\x06\x0bhi"s, "\x06\x02"s, "\x12"s, "\x01\x01"s, "\x09\x03\x01\x09\x00"s,
          "\x09\xff\xff\xff\xff\x01"s, "\x0a\x07\x03x"s, deep, doubled})
        EXPECT_THROW(Amf3::decode(bytes), Error) << testing::PrintToString(bytes.substr(0, 20));
}

TEST(Amf3, SurvivesRandomBytes) {
    // Seeded by gtest, so that a failing run can be repeated with its seed.
    std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
    const std::string sound = Amf3::encode(
        List{"2", "108", List{1, List{Record{{"id", 5}, {"name", "初阳"}}, List{1, 2.5, "x"}}, true}});
    for (int round = 0; round < 20000; round++) {
        std::string bytes = sound;
        // Changes one to four bytes, as the limit is drawn again at every step. Values below 20
        // cover the type markers and a few beyond them, so the decoder gets further than with any
        // byte at all.
        for (unsigned i = 0; i <= random() % 4; i++) bytes[random() % bytes.size()] = char(random() % 20);
        try {
            // Both outcomes are fine, a value that can be written out or an Error; any other
            // exception fails the test.
            writeJson(Amf3::decode(bytes));
        } catch (const Error&) {
        }
    }
}

TEST(Deflate, UnpacksOnlyWholeStreamsOfBoundedSize) {
    const std::string text(100000, 'x'), packed = deflated(text);
    EXPECT_EQ(inflated(packed, 1 << 20), text);
    // The limit is one byte less than the text needs.
    EXPECT_THROW(inflated(packed, 99999), Error);
    // The end of the stream is missing, which must not pass for a shorter text.
    EXPECT_THROW(inflated(packed.substr(0, packed.size() - 5), 1 << 20), Error);
    EXPECT_THROW(inflated("", 1 << 20), Error);
}

TEST(TcpClient, MovesEverythingWithoutWaiting) {
    LocalServer server;
    server.start();
    TcpClient client;
    auto pollWhile = [&](TcpClient::State state) {
        while (client.poll() == state) std::this_thread::yield();
        return client.getState();
    };
    client.connect("localhost", server.getGamePort());
    // connect returns before the connection stands; only polling completes it.
    EXPECT_EQ(client.getState(), TcpClient::State::Connecting);
    EXPECT_EQ(pollWhile(TcpClient::State::Connecting), TcpClient::State::Connected);

    // 20 MiB is more than a socket usually buffers, so it arrives over many polls.
    const std::string much(20 << 20, 'x');
    server.settle();
    server.sendRaw(much);
    while (client.received.size() < much.size()) ASSERT_EQ(client.poll(), TcpClient::State::Connected);
    server.cut();
    EXPECT_EQ(pollWhile(TcpClient::State::Connected), TcpClient::State::Closed);
    // Compared outside of EXPECT_EQ, which would print both texts on a mismatch.
    EXPECT_TRUE(client.received == much);

    server.stop();
    // Nobody listens on that port any more, and a refused connection ends as Failed, not as
    // Closed.
    client.connect("127.0.0.1", server.getGamePort());
    EXPECT_EQ(pollWhile(TcpClient::State::Connecting), TcpClient::State::Failed);
}

TEST(TcpClient, SleepsUntilSomethingComes) {
    LocalServer server;
    server.start();
    TcpClient client;
    // Measures how long wait really sleeps when it is allowed the given seconds.
    const auto sleeps = [&](double most) {
        const auto start = std::chrono::steady_clock::now();
        client.wait(most);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    // Without a connection there is nothing to wake it, so it sleeps the whole time instead of
    // spinning.
    EXPECT_GE(sleeps(0.05), 0.05);
    client.connect("127.0.0.1", server.getGamePort());
    while (client.poll() == TcpClient::State::Connecting) EXPECT_LT(sleeps(5), 4);
    server.settle();
    // An idle connection must not wake it either.
    EXPECT_GE(sleeps(0.05), 0.05);
    std::thread answering([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        server.sendRaw("now");
    });
    // The text comes after about 20 ms and has to end the wait long before its 5 seconds.
    EXPECT_LT(sleeps(5), 4);
    answering.join();
    // wait only sleeps; the bytes are taken in by poll.
    client.poll();
    EXPECT_EQ(client.received, "now");
}

class HttpTest : public testing::Test {
protected:
    HttpTest() {
        // An interrupted run may have left files, and a leftover part would be taken for the start
        // of a download.
        fs::remove_all(folder);
        server.start();
    }
    ~HttpTest() override { fs::remove_all(folder); }

    // Runs until no request is open, so it counts on each one ending, also those that fail.
    void finish() {
        while (http.busy()) http.poll();
    }

    // Members are destroyed from the last one up: life ends before http, and the server stays
    // until both are gone.
    fs::path folder = fs::temp_directory_path() / "net";
    LocalServer server;
    Http http;
    Lifetime life;
};

TEST_F(HttpTest, AnswersOnceUnlessTheOwnerIsGone) {
    const std::string centre = server.centre.getAddress() + "zq_center/";
    std::vector<std::string> answers;
    auto keep = [&](const HttpAnswer& answer) {
        answers.push_back(std::to_string(answer.status) + answer.body);
    };
    const Value account = Record{{"account", "云 飞+&=%"}, {"passWord", "1"}};
    http.post(centre + "log.do?" + urlQuery(account), life, keep);
    {
        // Ends before the answer can come, so this callback is never called: the list below has
        // three answers for four requests.
        Lifetime gone;
        http.post(centre + "reg.do", gone, keep);
    }
    EXPECT_TRUE(answers.empty());
    finish();
    http.get(centre + "nothing", life, keep);
    finish();
    server.stop();
    http.post(centre + "reg.do", life, keep);
    finish();
    // Status 0 stands for no answer at all, since the server had stopped by then.
    EXPECT_EQ(answers, (std::vector<std::string>{"200", "404", "0"}));
    EXPECT_EQ(writeJson(server.centre.received()[0].fields), writeJson(account));
}

TEST_F(HttpTest, ReadsWhatACentreBehindOtherServersAnswers) {
    httplib::Server centre;
    centre.set_keep_alive_max_count(1);
    centre.Post("/old.do", [](const httplib::Request&, httplib::Response& response) {
        // Only a Post handler exists for the new place, so the client has to repeat the request as
        // a POST and not turn it into a GET.
        response.set_redirect("/new.do");
    });
    // "{}", as gzip writes it.
    const std::string packed("\x1f\x8b\x08\0\0\0\0\0\0\x03\xab\xae\x05\0\x43\xbf\xa6\xa3\x02\0\0\0", 22);
    centre.Post("/new.do", [&](const httplib::Request&, httplib::Response& response) {
        response.set_header("Content-Encoding", "gzip");
        // Text would be packed once more.
        response.set_content(packed, "application/octet-stream");
    });
    const int port = centre.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { centre.listen_after_bind(); });
    std::string body;
    http.post("http://127.0.0.1:" + std::to_string(port) + "/old.do", life,
              [&](const HttpAnswer& answer) { body = answer.body; });
    finish();
    EXPECT_EQ(body, "{}");
    centre.stop();
    serving.join();
}

TEST_F(HttpTest, OnlyWhatRunsElsewhereIsAskedThroughAProxy) {
    httplib::Server proxy;
    proxy.set_keep_alive_max_count(1);
    proxy.Get(".*", [](const httplib::Request& request, httplib::Response& response) {
        // Answers with the host that was asked for, so the body shows that the request came
        // through here.
        response.set_content(request.get_header_value("Host"), "text/plain");
    });
    const int port = proxy.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { proxy.listen_after_bind(); });
    // The tests' own settings come back behind it.
    const char* before = std::getenv("http_proxy");
    const std::string kept = before ? before : "";
    setenv("http_proxy", ("http://127.0.0.1:" + std::to_string(port)).c_str(), 1);
    for (const char* excepted : {"", "other.example"}) {
        setenv("no_proxy", excepted, 1);
        // Made after the variables are set, so it can't hold on to the values of the round before.
        Http client;
        std::string here, elsewhere;
        // The 404 comes from the centre itself; the proxy would have answered 200. The local
        // address goes past it even when no_proxy doesn't name it.
        client.get(server.centre.getAddress() + "nothing", life,
                   [&](const HttpAnswer& answer) { here = std::to_string(answer.status); });
        client.get("http://elsewhere.example/page", life,
                   [&](const HttpAnswer& answer) { elsewhere = answer.body; });
        while (client.busy()) client.poll();
        EXPECT_EQ(here, "404") << excepted;
        EXPECT_EQ(elsewhere, "elsewhere.example") << excepted;
    }
    unsetenv("no_proxy");
    kept.empty() ? unsetenv("http_proxy") : setenv("http_proxy", kept.c_str(), 1);
    proxy.stop();
    serving.join();
}

TEST_F(HttpTest, ABrokenDownloadGoesOnWhereItEnded) {
    std::string pack;
    std::mt19937 random(7);
    // Random bytes with a fixed seed: a piece that was left out, repeated or misplaced can't go
    // unnoticed.
    for (int i = 0; i < 3000000; i++) pack += char(random());
    ASSERT_TRUE(writeFile(folder / "10013.zip", pack));
    server.centre.setPacks(folder);
    const std::string url = server.centre.getAddress() + "packs/10013.zip", path = folder / "new/10013.zip";

    std::vector<bool> outcomes;
    double first = 0, last = 0;
    auto progress = [&](double received, double whole) {
        if (first == 0) first = received;
        last = received;
        // The whole size is told even when only the rest is being fetched.
        EXPECT_EQ(whole, 3000000);
    };
    auto done = [&](const HttpAnswer& answer) { outcomes.push_back(answer.ok()); };
    // The next download breaks off no later than halfway.
    server.centre.breakPack("10013.zip");
    http.download(url, path, 3000000, life, progress, done);
    finish();
    // The file gets its final name only when it is complete; until then the bytes lie in ".part".
    EXPECT_FALSE(fs::exists(path));
    EXPECT_LE(last, 1500000);
    const auto before = static_cast<double>(fs::file_size(path + ".part"));
    EXPECT_GT(before, 0);
    // Makes progress note the first figure of the second attempt, which counts the bytes already
    // kept and so starts above their number.
    first = 0;
    http.download(url, path, 3000000, life, progress, done);
    finish();
    EXPECT_GT(first, before) << "it began anew";
    EXPECT_EQ(outcomes, (std::vector{false, true}));
    EXPECT_TRUE(Files().require(path) == pack);

    // One that is larger than promised ends there.
    last = 0;
    http.download(url, path + "2", 10, life, progress, done);
    finish();
    EXPECT_LT(last, 1000000);
    // Neither the file nor its part is kept, so a later attempt can't go on from wrong bytes.
    EXPECT_FALSE(outcomes.back() || fs::exists(path + "2") || fs::exists(path + "2.part"));
}
