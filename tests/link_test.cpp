/*
 * Checks how requests become lists and answers become records, how events reach their listeners,
 * and how the client's connection holds up against a server that runs beside it in the test. The
 * connection tests share one engine, while each has an app and a server of its own. A test moves
 * time on itself, in small steps that run first the server and then the client. A typical test
 * logs in, then holds, slows, silences or cuts the server, and compares what the feature heard
 * with the services that the server received.
 */
#include "engine/base/error.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "engine/net/http.h"
#include "engine/scene/label.h"
#include "engine/widgets/text.h"
#include "game/data/table_meta_helper.h"
#include "game/link/model.h"
#include "game/link/socket_controller.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/stage/base_scene.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "localserver/local_server.h"
#include "tests/support/faults.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

// --- What needs no connection

TEST(ServiceHelper, OrdersRequestsAndNamesAnswers) {
    installRooms();
    // A list within a list: every partner has skills of his own, so that reading an answer has to
    // go down two levels.
    ServiceMeta::add("90.3", "", {},
                     {"message", listOf("partners", {"id", listOf("skills", {"id", "level"})})});
    using namespace ServiceHelper;
    // The order comes from the service and not from the record: sex is given first here, yet the
    // name leads the list. A field that is missing leaves no gap, one that the service doesn't
    // know is dropped, and spaces around the service's name don't matter.
    const struct {
        const char* service;
        Value record;
        const char* list;
    } requests[] = {
        {"2.1", Record{{"sex", 1}, {"name", "云飞"}, {"more", 5}}, R"(["2","1",["云飞",1]])"},
        {"2.1", Record{{"sex", 1}}, R"(["2","1",[1]])"},
        {" 1.3 ", {}, R"(["1","3",[]])"},
    };
    for (auto& [service, record, list] : requests)
        EXPECT_EQ(writeJson(makeIn(getMeta(service), record)), list);
    // The surplus field "more" of the first request is reported as a fault but doesn't throw, so
    // the list is still made.
    expectFault("2.1 takes no more");

    // The service's two numbers may come as numbers or as text. Plain fields missing at the end
    // stay out of the record, as with the role [6], which has no name, but a missing list becomes
    // an empty one, as with the skills of partner 8. Values beyond the known fields are passed
    // over.
    const struct {
        const char *list, *record;
    } answers[] = {
        {R"([1,1,[1,"a",7]])", R"({"message":1,"account":"a","serverKey":7,"roleList":[]})"},
        {R"(["2","1",[1,[[5,"云飞"],[6]],"more"]])",
         R"({"message":1,"roles":[{"id":5,"name":"云飞"},{"id":6}]})"},
        {R"([90,3,[1,[[7,[[9,10],[11]]],[8]]]])",
         R"({"message":1,"partners":[{"id":7,"skills":[{"id":9,"level":10},{"id":11}]},{"id":8,"skills":[]}]})"},
    };
    for (auto& [list, record] : answers) {
        const Answer answer = parseOut(readJson(list, "test"));
        EXPECT_EQ(writeJson(answer.data), record);
    }

    // A name needs exactly two parts and a service that is known; the last two have the right form
    // but name none.
    for (const char* name : {"2", "2.1.3", "", "99.1", "2.99"}) EXPECT_THROW(getMeta(name), Error) << name;
    // In turn: no list of fields, an unknown service, null and a number where the fields belong,
    // and something that is no list at all.
    for (const char* list : {"[1,3]", "[99,1,[]]", "[1,3,null]", "[1,3,5]", "\"text\""})
        EXPECT_THROW(parseOut(readJson(list, "test")), Error) << list;
    // The service 2.1 is there already, and a second description must not replace the first
    // unnoticed.
    EXPECT_THROW(ServiceMeta::add("2.1", "", {}, {"message"}), Error);
}

TEST(MessagerCenter, CallsEverybodyInOrder) {
    MessagerCenter hub;
    std::string calls;
    // A listener lives no longer than the Lifetime it was given, so destroying one silences
    // whoever listens with it.
    auto first = std::make_unique<Lifetime>(), second = std::make_unique<Lifetime>();
    MessagerCenter::Id own = 0;
    hub.listen(Event::FIGHT_END, *first, [&](const Value& end) { calls += end.text(); });
    // The number is known only once listen returns, so the listener reads it by reference when it
    // is called. It takes itself off the list in the middle of a send, and those after it must
    // still get their turn.
    own = hub.listen(Event::FIGHT_END, *first, [&](const Value&) {
        calls += "b";
        hub.stop(Event::FIGHT_END, own);
    });
    // This ends the next listener's life during the send that would have reached it a moment
    // later.
    hub.listen(Event::FIGHT_END, *first, [&](const Value&) { second.reset(); });
    hub.listen(Event::FIGHT_END, *second, [&](const Value&) { calls += "never"; });
    hub.listen(Event::FIGHT_END, *first, [&](const Value&) { calls += "c"; });
    hub.listen(Event::STORY_INFOBACK, *first, [&](const Value&) { calls += "never"; });
    hub.send(Event::FIGHT_END, "a");
    hub.send(Event::FIGHT_END, "A");
    hub.send(Event::MODULE_GOTO);
    hub.stopAll();
    hub.send(Event::FIGHT_END, "never");
    // The first send gives "a", "b" and "c". By the second, "b" has stopped itself, which leaves
    // "A" and "c". The event that nobody listens to does no harm, and after stopAll nothing is
    // heard.
    EXPECT_EQ(calls, "abcAc");
    EXPECT_EQ(eventName(Event::VOICE_URL), "VOICE_URL");
}

// --- The client against the local server

// A feature as the rooms write them, which keeps what it hears.
class Feature : public Model {
public:
    using Model::raise;
    using Model::send;
    using Model::sendFirst;
    using Model::sendOnce;
    std::vector<std::string> heard;

    // Notes "90.1=1" for an answer with message 1, and "no 90.1" when the request is given up. A
    // refusal is an answer too and shows its number, as in "90.2=101".
    void ask(const std::string& service, const Value& fields = {}) {
        send(
            service, fields,
            [=, this](const Value& answer) { heard.push_back(service + "=" + answer["message"].text()); },
            [=, this] { heard.push_back("no " + service); });
    }
};

// Sets up a logged-out client and a server whose services 90.1, 90.2 and 90.100 exist for these
// tests only. The engine is made before the first test and outlives each of them.
class LinkTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        // Has to be set before the engine is made, because SDL looks at it when it opens the
        // sound. The dummy driver needs no sound device.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        muteLog(true);
        StartOptions options;
        options.resources = {SOURCE_FOLDER, BUILD_FOLDER "art/"};
        // Joining an empty name leaves the path with a separator at its end, so that a file's name
        // can be put right behind it.
        options.writable = std::filesystem::temp_directory_path() / "";
        options.visible = false;
        game = std::make_unique<Engine>(options);
        TableMetaHelper::readFrom(game->files);
        game->pictures.loadSheet("plist/common");
    }
    // Ends the engine while the program still runs normally, and not among the static objects at
    // exit, whose order across files isn't fixed.
    static void TearDownTestSuite() { game.reset(); }

    LinkTest() {
        engine().stage.replace(std::make_shared<BaseScene>("TestScene", "game.scenes.TestScene"));
        ServiceMeta::add("90.1", "", {"text"}, {"message", "text"});
        ServiceMeta::add("90.2", "", {}, {"message"});
        ServiceMeta::add("90.100", "", {}, {"message", "text"});
        // Gives the text back, so that a test can tell which question an answer belongs to. The
        // message 1 that the tests read isn't set here: the server adds it.
        server.on("90.1", [](const Value& fields) { return Record{{"text", fields["text"]}}; });
        server.on("90.2", [](const Value&) { return Record(); });
        server.start();
        ticket = server.centre.ticketFor("云飞");
        // Runs for every connection, also for one made anew after a loss. So the number of 1.1
        // requests tells how many connections got as far as a login.
        link().onConnected = [this] { login(); };
        link().init("127.0.0.1", server.getGamePort());
        takeLog();
    }

    SocketController& link() { return model<SocketController>(); }
    Feature& feature() { return model<Feature>(); }

    // Time passes; whatever the server can answer is answered at once.
    void pass(double seconds) {
        // The server goes first in each step, so that what it answers is on the line when the
        // client advances. Short steps matter, as the client's waiting times are checked to a few
        // tenths of a second.
        for (double time = 0; time < seconds; time += 1.0 / 30) {
            server.pass(1.0 / 30);
            server.settle();
            engine().advance(1.0 / 30);
        }
    }
    void login() {
        const Value fields = Record{{"sessionId", ticket["uniqueKey"]}, {"accname", ticket["playerKey"]}};
        // Both requests go ahead of the queue. What waited for the connection must not reach the
        // server before it knows the player, and the roles are asked for only once the login is
        // answered.
        feature().sendFirst("1.1", fields, [this](const Value& answer) {
            link().loggedIn();
            link().arrived();
            feature().heard.push_back("login=" + answer["message"].text());
            feature().sendFirst("2.0", {}, [this](const Value&) { feature().heard.push_back("roles"); });
        });
    }
    // Takes what the login left behind, so that the test which follows starts with nothing heard.
    void enter() {
        link().connect({});
        pass(0.5);
        EXPECT_EQ(takeHeard(), "login=1 roles");
    }
    // Empties the list as it reads it, so each call tells only what came since the last one.
    std::string takeHeard() {
        std::string all;
        for (const std::string& one : std::exchange(feature().heard, {}))
            all += (all.empty() ? "" : " ") + one;
        return all;
    }
    // Unlike takeHeard this takes nothing away: it lists all requests since the test began, the
    // login's included.
    std::string received() {
        std::string all;
        for (auto& request : server.received()) all += (all.empty() ? "" : " ") + request.service;
        return all;
    }

    // Whether a text stands on the screen.
    static bool shows(const Node& node, const std::string& text) {
        // The whole text has to match, not a part of it. Nodes are searched with all their
        // children, whether or not they are visible.
        if (auto* label = dynamic_cast<const Label*>(&node); label && label->getText() == text) return true;
        if (auto* widget = dynamic_cast<const Text*>(&node); widget && widget->getText() == text) return true;
        for (auto& child : node.getChildren())
            if (shows(*child, text)) return true;
        return false;
    }
    static bool shows(const std::string& text) {
        return shows(*engine().stage.getScene(), text) || shows(viewsManager().getSystemLayer(), text);
    }
    // Presses the button of the box on screen.
    static void confirm() {
        // The last child is the one in front. A box has to be there, since back() of an empty list
        // is undefined, and the cast throws if something else lies on top.
        auto* box = viewsManager().getSystemLayer().getChildren().back().get();
        dynamic_cast<AlertView&>(*box).events.trigger(AlertView::ALERT_EVENT_CONFIRM);
        box->remove();
    }

    static Rooms rooms() {
        Rooms rooms;
        rooms.addScene("LoginScene", [](const Value&) { return std::make_shared<Scene>(); });
        return rooms;
    }

    static std::unique_ptr<Engine> game;
    // Declared before the server and so destroyed after it. Both exist when the constructor's body
    // begins, which already needs the models.
    App app{rooms()};
    LocalServer server;
    Value ticket;
};
std::unique_ptr<Engine> LinkTest::game;

TEST_F(LinkTest, SendsOneRequestAtATime) {
    enter();
    server.hold("90.1");
    feature().ask("90.1", Record{{"text", "汉字"}});
    feature().ask("90.2");
    std::string pushed;
    link().socket.listenServiceEvent("90.100", [&](const Value& push) { pushed += push["text"].text(); });
    server.push("90.100", Record{{"text", "push"}});
    link().socket.sendNoQueue("2.0", {}, [&](const Value&) { pushed += " roles"; });
    pass(1);
    // 90.2 is missing because it waits behind the held 90.1. The second 2.0 was sent past the
    // queue, and the push needs no request at all.
    EXPECT_EQ(received(), "1.1 2.0 90.1 2.0");
    EXPECT_EQ(server.received("90.1")[0].fields["text"], "汉字");
    EXPECT_EQ(pushed, "push roles");
    EXPECT_EQ(takeHeard(), "");
    server.release("90.1");
    pass(1);
    EXPECT_EQ(takeHeard(), "90.1=1 90.2=1");
}

// An answer that never comes holds up nobody, and isn't taken for a later one's.
TEST_F(LinkTest, GoesOnWithoutAnAnswer) {
    enter();
    server.hold("90.1");
    feature().ask("90.1");
    feature().ask("90.2");
    // The client waits about nine and a half seconds before it sends the next request: nothing has
    // happened at 9.4, and by 9.9 the second is answered and the first given up.
    pass(9.4);
    EXPECT_EQ(takeHeard(), "");
    pass(0.5);
    EXPECT_EQ(takeHeard(), "no 90.1 90.2=1");
    // Should it come all the same, it is welcome.
    server.release("90.1");
    pass(0.5);
    EXPECT_EQ(takeHeard(), "90.1=1");
}

TEST_F(LinkTest, ALateAnswerBelongsToItsOwnRequest) {
    enter();
    std::string heard;
    auto ask = [&](const char* text) {
        feature().send(
            "90.1", Record{{"text", text}},
            [&, text](const Value& answer) {
                heard += std::string(text) + "=" + answer["text"].text() + " ";
            },
            [&] { heard += "none "; });
    };
    // The second question goes out after about 9.5 seconds although the first is still open, and
    // its answer takes 12 more. So it comes at about 21.5, just within the 21.6 seconds that pass
    // here in all. Waiting too long isn't yet a failure: nobody hears "none".
    server.slowDown([] { return 12; });
    ask("甲");
    ask("乙");
    // Who asks for the same while it waits in the queue hears the same answer.
    ask("乙");
    pass(11.9);
    EXPECT_EQ(heard, "");
    pass(0.2);
    EXPECT_EQ(heard, "甲=甲 ");
    pass(9.5);
    EXPECT_EQ(heard, "甲=甲 乙=乙 乙=乙 ");
    // Three were asked but two were sent, as the equal questions shared one request.
    EXPECT_EQ(server.received("90.1").size(), 2u);
    EXPECT_EQ(server.received("1.1").size(), 1u);
}

// However much the client would like to know.
TEST_F(LinkTest, WhatThePlayerDoesWaitsOnlyForTheRequestUnderWay) {
    double time = 0;
    link().socket.onServerTime = [&](double now) { time = now; };
    enter();
    EXPECT_GT(time, 0) << "the time is known before anything is measured by it";
    std::string heard;
    auto ask = [&](const char* text, bool isChange = false) {
        auto answered = [&heard, text](const Value&) { heard += text; };
        const Value fields = Record{{"text", text}};
        // A change goes through sendOnce, which puts it ahead of the questions that wait.
        isChange ? feature().sendOnce("90.1", fields, answered, {})
                 : feature().send("90.1", fields, answered);
    };
    auto look = [&] { link().socket.byTheWay([&] { ask("看"); }); };
    server.slowDown([] { return 2; });
    look();
    // What is under way isn't asked again by the way.
    look();
    for (const char* question : {"甲", "乙"}) ask(question);
    for (const char* change : {"一", "二"}) ask(change, true);
    // Behind a change it is.
    look();
    // Each answer takes two seconds. The look under way serves both who asked for it, then come
    // the two changes, the two questions and the last look, at about 4, 6, 8, 10 and 12 seconds.
    // The last look can't share the first one's answer, which may be older than the changes.
    pass(2.2);
    EXPECT_EQ(heard, "看看");
    pass(12);
    EXPECT_EQ(heard, "看看一二甲乙看");
}

// The heartbeat's answer waits behind it, and the line stays.
TEST_F(LinkTest, ASlowAnswerHoldsTheHeartbeatUp) {
    enter();
    pass(9);
    server.slowDown([] { return 12; });
    feature().ask("90.1");
    pass(12.2);
    EXPECT_EQ(takeHeard(), "90.1=1");
    // A second login would mean that the client had taken the slow line for a dead one and made
    // another.
    EXPECT_EQ(server.received("1.1").size(), 1u);
}

TEST_F(LinkTest, ShowsWhatARefusalMeans) {
    enter();
    bool tired = false;
    Lifetime life;
    model<MessagerCenter>().listen(Event::NO_ENOUGH_PHYSICAL, life, [&](const Value&) { tired = true; });
    // One refusal raises an event for others to act on, the other puts its text on the screen.
    // Both still reach whoever asked.
    server.refuse("90.1", 105);
    server.refuse("90.2", 101);
    feature().ask("90.1");
    feature().ask("90.2");
    pass(0.5);
    EXPECT_TRUE(tired);
    EXPECT_TRUE(shows("钻石不足"));
    EXPECT_FALSE(shows("体力不足"));
    EXPECT_EQ(takeHeard(), "90.1=105 90.2=101");

    // Lets the first text vanish, or the check below would find it and not a new one.
    pass(5);
    quietly([this] { feature().ask("90.2"); });
    pass(0.5);
    EXPECT_FALSE(shows("钻石不足")) << "it was only looked at again";
    EXPECT_EQ(takeHeard(), "90.2=101");

    // A look that had no answer keeps nothing from who asks himself.
    server.setQuiet(true);
    quietly([this] { feature().ask("90.2"); });
    pass(0.1);
    server.setQuiet(false);
    // The silent look was lost while the server was quiet and is given up here. The question that
    // follows must be sent as its own, with its refusal shown, and not inherit the silence.
    pass(11);
    feature().ask("90.2");
    pass(0.5);
    EXPECT_TRUE(shows("钻石不足"));
    EXPECT_EQ(takeHeard(), "no 90.2 90.2=101");
}

// Whatever became of a change: the player reads no reason why the look at it was refused.
TEST_F(LinkTest, LooksAgainInSilence) {
    class Room : public Feature {
    public:
        using Model::askFor;
        // The server refuses this with 101, whose text would show at once if the look weren't
        // silent.
        void catchUp() override { ask("90.2"); }
    };
    enter();
    server.refuse("90.2", 101);
    server.hold("90.1");
    model<Room>().askFor("90.1", {}, [](const Value&) {});
    pass(13);
    // The first look comes because the change had no answer, the second because the answer arrived
    // late after all.
    EXPECT_EQ(server.received("90.2").size(), 1u);
    EXPECT_FALSE(shows("钻石不足"));
    // The answer comes after all.
    server.release("90.1");
    pass(0.5);
    EXPECT_EQ(server.received("90.2").size(), 2u);
    EXPECT_FALSE(shows("钻石不足"));
}

TEST_F(LinkTest, LogsInBeforeWhatWaitedForTheConnection) {
    enter();
    server.hold("90.1");
    feature().ask("90.1");
    feature().ask("90.2");
    pass(0.1);
    // The cut comes before the release, so the held answer can't arrive by the old line. 90.1 has
    // to be asked again on the new one, after the login and before 90.2, and each is heard once.
    server.cut();
    server.release("90.1");
    pass(1);
    EXPECT_EQ(received(), "1.1 2.0 90.1 1.1 2.0 90.1 90.2");
    EXPECT_EQ(takeHeard(), "login=1 roles 90.1=1 90.2=1");
}

TEST_F(LinkTest, TellsThePlayerHowTheConnectionStands) {
    // Read while the server runs, because it has to come back at the port that the client was
    // given at the start.
    const int port = server.getGamePort();
    server.stop();
    // Without a connection a question waits. It fails only when the attempt to connect fails.
    feature().ask("90.2");
    EXPECT_EQ(takeHeard(), "");
    bool failed = false;
    link().connect([&] { failed = true; });
    pass(0.5);
    EXPECT_TRUE(failed);
    EXPECT_EQ(takeHeard(), "no 90.2");
    EXPECT_TRUE(shows("无法连接服务器\n，网络连接不正常哦亲~"));
    confirm();

    server.start(0, port);
    enter();
    server.stop();
    pass(1);
    EXPECT_TRUE(shows("您的网络不太给力哦~"));
    EXPECT_FALSE(shows("网络君掉线了\n, 确定重新连接~"));
    pass(5);
    EXPECT_TRUE(shows("网络君掉线了\n, 确定重新连接~"));
    server.start();
    // The server is back, but once the box is up the client waits for the player's consent,
    // however long that takes.
    pass(20);
    EXPECT_EQ(takeHeard(), "");
    confirm();
    pass(1);
    EXPECT_EQ(takeHeard(), "login=1 roles");
}

TEST_F(LinkTest, StaysAwayWhenTheAccountIsTakenOver) {
    enter();
    // After this push a lost line is left alone, where otherwise a new login would follow the cut.
    server.push("1.100", Record{{"type", "7"}});
    server.cut();
    pass(1);
    EXPECT_FALSE(link().socket.isConnected());
    EXPECT_EQ(received(), "1.1 2.0");
}

TEST_F(LinkTest, TheHeartbeatNoticesADeadConnection) {
    double time = 0;
    link().socket.onServerTime = [&](double now) { time = now; };
    enter();
    pass(10);
    EXPECT_NEAR(time, server.now(), 1000);
    server.setQuiet(true);
    feature().ask("90.2");
    pass(18.5);
    EXPECT_EQ(takeHeard(), "");
    pass(1);
    EXPECT_TRUE(link().socket.isConnected());
    server.setQuiet(false);
    // The new connection was made while the server was quiet, so its login is lost; the next one works,
    // after a pause, and there the question is asked once more.
    server.cut();
    pass(6);
    EXPECT_EQ(takeHeard(), "login=1 roles 90.2=1");

    // A device that wakes up finds out sooner.
    pass(10);
    server.setQuiet(true);
    link().socket.wakeUp();
    // Login and roles have to be there 5.5 seconds after the server fell silent, while above 18.5
    // seconds went by with nothing heard.
    pass(4.5);
    server.setQuiet(false);
    EXPECT_EQ(takeHeard(), "");
    pass(1);
    EXPECT_EQ(takeHeard(), "login=1 roles");
}

TEST_F(LinkTest, AQuestionThatSilencesTwoLinesIsGivenUp) {
    // Only the answer to 90.2 is slow, and 60 seconds are longer than the client puts up with.
    server.slowDown([this] { return server.received().back().service == "90.2" ? 60 : 0; });
    enter();
    feature().ask("90.2");
    feature().ask("90.1");
    // In the first 20 seconds the line is given up, and 90.2 is asked again on the second. When
    // that falls silent too, the question is dropped, and 90.1 is answered on the third line.
    for (const char* heard : {"login=1 roles", "no 90.2 login=1 roles 90.1=1"}) {
        pass(20);
        EXPECT_EQ(takeHeard(), heard);
    }
}

// Whoever talks is alive, however late, and with or without heartbeats.
TEST_F(LinkTest, EveryServerThatAnswersWithinTwelveSecondsWorks) {
    // The delays lie on both sides of the 9.5 seconds after which the next request is sent, up to
    // the longest that must work.
    for (double seconds : {0.5, 7.5, 9.6, 12.0}) {
        SCOPED_TRACE(seconds);
        server.slowDown([=] { return seconds; });
        const size_t before = server.received("1.1").size();
        link().connect({});
        // Login and roles are two answers, one after the other: at a delay of 12 they take 24 of
        // these 37 seconds.
        pass(3 * seconds + 1);
        EXPECT_EQ(takeHeard(), "login=1 roles");
        feature().ask("90.1");
        pass(40);
        EXPECT_EQ(takeHeard(), "90.1=1");
        EXPECT_EQ(server.received("1.1").size(), before + 1);
        server.slowDown({});
    }
}

TEST_F(LinkTest, SkipsABadMessageAndLeavesABadStream) {
    enter();
    int pushes = 0;
    link().socket.listenServiceEvent("90.100", [&] { pushes++; });
    auto packed = [](const Value& list) { return frame(deflated(Amf3::encode(list))); };
    const std::string good = packed(List{90, 100, List{1}});
    // Each of these is a whole frame with unusable content: nothing, no zlib data, a value that
    // breaks off and an unknown service. As the frames' ends are known, the good message behind
    // them is still found.
    server.sendRaw(frame("") + frame("no zlib") + frame(deflated("\x09")) + packed(List{99, 1, List()}) +
                   good);
    // A message may arrive in pieces: three bytes count for nothing until the rest has come.
    server.sendRaw(good.substr(0, 3));
    pass(0.1);
    EXPECT_EQ(pushes, 1);
    server.sendRaw(good.substr(3));
    pass(0.1);
    EXPECT_EQ(pushes, 2);
    EXPECT_EQ(received(), "1.1 2.0");
    // No next frame can be found after this, so the client leaves the line and logs in on a new
    // one.
    server.sendRaw("\xff\xff\xff\xf0");
    pass(0.5);
    EXPECT_EQ(takeHeard(), "login=1 roles");
    expectAnyFaults();
}

TEST_F(LinkTest, KeepsSecretsOutOfTheLog) {
    config().DEBUG_NET = true;
    enter();
    config().DEBUG_NET = false;
    const std::string log = takeLog();
    // Shows first that the login was logged at all, since an empty log would hold no key either.
    EXPECT_NE(log.find("socket send:1.1,登录游戏"), std::string::npos) << log;
    EXPECT_NE(log.find("socket received:1.1"), std::string::npos);
    EXPECT_EQ(log.find(ticket["uniqueKey"].text()), std::string::npos);
}

TEST_F(LinkTest, AResetEndsEverything) {
    enter();
    app.run();
    int heard = 0;
    feature().send("90.1", {}, [&](const Value&) {
        heard++;
        app.reset();
    });
    feature().send("90.2", {}, [&](const Value&) { heard++; });
    // The client isn't advanced between the answer and the push, so both can be on the line when
    // the reset comes. Neither the push nor the waiting 90.2 may be heard after it.
    server.settle();
    server.push("90.100", {});
    link().socket.listenServiceEvent("90.100", [&] { heard++; });
    pass(1);
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(link().socket.isConnected());
}

// Whatever the line does, a player who waits gets through in the end. With --gtest_shuffle and --gtest_repeat
// each round meets another line.
TEST_F(LinkTest, SurvivesABadLine) {
    std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
    enter();
    for (int round = 0; round < 300; round++) {
        feature().ask(random() % 2 ? "90.1" : "90.2", Record{{"text", round}});
        std::string noise;
        // The limit is drawn anew at each turn, so short noise is likelier than long: the loop
        // ends with a chance of 1 in 40 at its first check and 10 in 40 at its tenth, and 39 bytes
        // are the most. Three bytes in four are zero.
        for (unsigned i = 0; i < random() % 40; i++) noise += static_cast<char>(random() % 4 ? 0 : random());
        switch (random() % 6) {
        case 0:
            server.cut();
            break;
        case 1:
            server.sendRaw(noise);
            break;
        case 2:
            server.sendRaw(frame(random() % 2 ? deflated(noise) : noise));
            break;
        case 3:
            server.hold("90.1");
            break;
        case 4:
            server.release("90.1");
            break;
        default:
            server.push("90.100", Record{{"text", noise}});
        }
        // Between 0 and 1.9 seconds. With 0 the next trouble comes before either side could react
        // to this one.
        pass(random() % 20 * 0.1);
    }
    server.release("90.1");
    // Rids the line of any half-read noise, so that the end is tested on a fresh connection.
    server.cut();
    pass(15);
    // After so many losses the player is asked.
    model<SocketController>().reconnect();
    pass(15);
    takeHeard();
    feature().ask("90.1");
    pass(1);
    EXPECT_EQ(takeHeard(), "90.1=1");
    expectAnyFaults();
}

// --- The local server's own road

TEST_F(LinkTest, FromRegistrationToTheFirstRole) {
    Lifetime life;
    Value answer;
    auto ask = [&](const std::string& page, const Value& fields) {
        const std::string url = server.centre.getAddress() + "zq_center/" + page + "?" + urlQuery(fields);
        // The answer is stored during a poll, so it is there when the loop ends. An unreadable
        // body leaves no message.
        engine().http->post(url, life, [&](const HttpAnswer& got) { answer = readJsonOrNothing(got.body); });
        while (engine().http->busy()) engine().http->poll();
        return answer["message"].text();
    };
    // The order matters, as the second is refused because the first took the name. Then come a
    // name with a space, and an empty name or password. The first password has characters that an
    // address must escape.
    const struct {
        const char *account, *password, *message;
    } registrations[] = {
        {"青石", "12 &+", "1"}, {"青石", "x", "2"}, {"a b", "x", "3"}, {"", "x", "4"}, {"a", "", "4"}};
    for (auto& [account, password, message] : registrations)
        EXPECT_EQ(ask("reg.do", Record{{"account", account}, {"passWord", password}}), message) << account;
    // The beginning of the right password isn't enough.
    EXPECT_EQ(ask("servers.do", Record{{"account", "青石"}, {"passWord", "12"}}), "fail");
    EXPECT_EQ(ask("servers.do", Record{{"account", "青石"}, {"passWord", "12 &+"}}), "success");
    EXPECT_EQ(answer["servers"][0]["socketPort"], server.getGamePort());

    // Keeps the client from logging in by itself, so that the server can be asked by somebody it
    // doesn't know yet.
    link().onConnected = {};
    link().connect({});
    pass(0.1);
    feature().ask("2.0");
    feature().ask("1.1", Record{{"sessionId", "guessed"}, {"accname", "青石"}});
    pass(0.5);
    EXPECT_EQ(takeHeard(), "2.0=6 1.1=7");
    // Comes from the last page asked, the successful servers.do, and replaces the ticket that
    // login() would have sent for the other account.
    ticket = answer["player"];
    login();
    Value roles;
    feature().send("2.1", Record{{"name", "云飞"}, {"sex", 1}},
                   [&](const Value& made) { roles = made["roles"]; });
    pass(0.5);
    EXPECT_EQ(takeHeard(), "login=1 roles");
    EXPECT_EQ(roles[0]["name"], "云飞");
}
