#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/common/go_to_module.h"
#include "game/guide/small_assistant.h"
#include "game/harem/tasks/harem_goto.h"
#include "game/harem/tasks/harem_task.h"
#include "game/items/prop_show_view.h"
#include "game/link/service_helper.h"
#include "game/link/socket_controller.h"
#include "game/stage/views_manager.h"
#include "game/story/story_view.h"
#include "tests/support/faults.h"
#include "tests/support/player.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <random>

// What has happened, for whoever looks into a failure.
static constexpr size_t REMEMBERED = 40;
// How often a player tries to get on once the server behaves again, every two seconds.
static constexpr int MOST_TRIES = 90;

// What leads out of a window, or on to the next one.
static constexpr const char* WAYS_ON[] = {"btnConfirm", "btnBack",  "Button_Back",   "btn_back",  "back",
                                          "Button_3",   "Button_5", "btn_close",     "btnCancel", "btnCanel",
                                          "btnClose",   "btnExit",  "btnEnterGame",  "btnEnter",  "btnSkip",
                                          "btnOk",      "btnSure",  "btnBatchCancel"};

// Somebody who plays while the server does what it must never do. One seed gives one storm. An honest server
// may be slow, and the line may break, but what it says is true.
class Storm {
public:
    explicit Storm(unsigned seed, bool isHonest = false) : isHonest(isHonest), random(seed) {
        player.server.centre.addAccount(Player::ACCOUNT, Player::PASSWORD);
        // Some of them are here for the first time.
        if (isHonest && chance(85)) player.server.addVeteran(Player::ACCOUNT);
        player.start();
        if (isHonest) return;
        if (chance(20)) return;
        Value modules = List();
        for (const Module& module : app().rooms.modules) modules.add(module.number);
        player.server.addRole(Player::ACCOUNT,
                              Record{{"guideString", "99:1"}, {"needGuide", 0}, {"openSystems", modules}});
    }

    void rage() {
        for (int left = isHonest ? number(50, 200) : number(5, 50); left > 0; left--) {
            if (chance(isHonest ? 5 : 40)) misbehave();
            if (chance(isHonest ? 90 : 30) || !goOn()) fumble();
            player.pass(chance(10) ? number(1, 12) : 0.1 * number(0, 9));
            takeLog();
            for (const char* text : {"非法参数", "操作失败", "返回无数据"})
                if (isHonest && player.reads(text)) {
                    const LocalServer::Request asked = player.server.received().back();
                    note((senseless = text) + " to " + asked.service + " " + writeJson(asked.fields));
                }
            if (!senseless.empty()) return;
        }
    }

    // What the player has read that only says something to a programmer.
    std::string senseless;

    // The server is as it should be again.
    void calm() {
        note("calm");
        LocalServer& server = player.server;
        if (stopped) server.start();
        server.setQuiet(false);
        server.slowDown({});
        server.centre.spoil({});
        server.centre.release();
        for (const std::string& service : std::exchange(held, {})) server.release(service);
        for (const std::string& service : std::exchange(replaced, {})) server.answer(service, {});
    }

    // Whether the player comes into the town by what is in sight, and can do something there.
    bool getsIn() {
        for (int tries = 1; tries < MOST_TRIES; tries++) {
            if (plays()) return true;
            goOn();
            player.pass(2);
            // The login centre may have sent to a server that isn't there: a new login asks it again.
            if (tries % 10 != 0) continue;
            tapIfSeen("btnConfirm");
            // Nor does one that is being maintained let anybody in.
            if (tapIfSeen("bgName")) player.pass(1);
            if (tapIfSeen("一区 云起")) continue;
            tapIfSeen("btnLogout");
        }
        return false;
    }

    std::string story() const {
        std::string lines;
        for (const std::string& event : events) lines += event + "\n";
        return lines;
    }

    Player player;

private:
    int number(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
    bool chance(int percent) { return number(1, 100) <= percent; }
    template <class T>
    T oneOf(const std::vector<T>& all) {
        return all[static_cast<size_t>(number(0, static_cast<int>(all.size()) - 1))];
    }
    void note(const std::string& event) {
        events.push_back(event);
        if (events.size() > REMEMBERED) events.erase(events.begin());
    }

    // --- The player

    bool tapIfSeen(const char* name) {
        if (!player.sees(name)) return false;
        note(std::string("tap ") + name);
        try {
            player.tap(name);
        } catch (const Error&) {
            // It has gone while he looked.
        }
        return true;
    }

    // What anybody would do next who wants to play: out of a view first, then of the window that it came
    // from. False when there is nothing to do.
    bool goOn() {
        bool tapped = false;
        // Reads on, and takes the first way where there is a choice.
        for (int taps = 0; taps < 10 && viewsManager().isOpen(StoryView::moduleName); taps++) {
            player.tap(Vec2{540, 430});
            player.pass(0.3);
        }
        for (const char* name : WAYS_ON) {
            // Who is asked whether he means to leave means it at times.
            if (name == std::string("btnCancel") && player.sees("btnConfirm") && chance(50)) break;
            tapped |= tapIfSeen(name);
        }
        // A companion gives a choice, or has something to say.
        if (viewsManager().isOpen(HaremGoto::moduleName)) tapped |= tapIfSeen("btnUp");
        if (viewsManager().isOpen(HaremTask::moduleName)) tapped |= tapIfSeen("Panel_20");
        // A late answer may take the panel away meanwhile.
        if (player.sees("inputAccount")) player.write("inputAccount", Player::ACCOUNT);
        if (player.sees("inputPwd")) player.write("inputPwd", Player::PASSWORD);
        if (player.reads("点击任意处") || viewsManager().isOpen(PropShowView::moduleName)) {
            player.tap(Vec2{540, 30});
            tapped = true;
        }
        return tapIfSeen("btnLogin") || tapped;
    }

    // The opening story and the tutorial let a new player do nothing else.
    bool isLed() const {
        return viewsManager().isOpen(StoryView::moduleName) ||
               viewsManager().isOpen(SmallAssistant::moduleName) || player.sees("guideLight");
    }

    // Nothing lies over the town.
    bool isInTown() const {
        return viewsManager().getCurrentModuleName().module == "game.scenes.MainScene" &&
               player.sees("btnConfig");
    }

    bool opensSettings() {
        if (!isInTown()) return false;
        player.tap("btnConfig");
        player.pass(0.5);
        if (!player.sees("btnMusic")) return false;
        player.tap("btnClose");
        player.pass(0.5);
        return !player.sees("btnMusic");
    }

    bool plays() {
        if (!isLed() && !opensSettings()) return false;
        answered = false;
        session().get<SocketController>().socket.send(
            "2.0", {}, [this](const Value& answer) { answered = answer["message"] == 1; }, [] {});
        for (int left = 12; left > 0 && !answered; left--) player.pass(1);
        return answered;
    }

    static Vec2 middleOf(const Node& node) {
        const Size size = node.getSize();
        return node.toScreen()({size.width / 2, size.height / 2});
    }

    // Touches anything that can be touched, drags it about, writes into it, or is thrown out while doing so.
    // A curious player goes from room to room, and looks at what lies on top rather than below it.
    void fumble() {
        if (isHonest && isInTown() && chance(70)) {
            const int room = oneOf(app().rooms.modules).number;
            note("go to " + std::to_string(room));
            return goToModule(room, [] {});
        }
        std::vector<Node*> touchable;
        collect(*engine().stage.getScene(), touchable);
        if (touchable.empty()) return;
        constexpr long ON_TOP = 25;
        if (isHonest && chance(80) && std::ssize(touchable) > ON_TOP)
            touchable.erase(touchable.begin(), touchable.end() - ON_TOP);
        Node& node = *oneOf(touchable);
        if (isHonest && std::ranges::count(WAYS_ON, node.getName()) && chance(70)) return;
        const Vec2 place = middleOf(node);
        switch (isHonest && chance(90) ? number(3, 20) : number(1, 20)) {
        case 1:
            note("reset at " + node.getName());
            engine().stage.touchBegan(place);
            app().reset();
            return engine().stage.touchEnded(place);
        case 2:
            note("start anew");
            return player.start();
        case 3:
        case 4:
        case 5:
            note("drag " + node.getName());
            return player.drag(place, chance(50) ? middleOf(*oneOf(touchable))
                                                 : place + Vec2{static_cast<float>(number(-300, 300)), 0});
        default:
            note("fumble with " + node.getName());
            player.tap(place);
            if (Writer* writer = engine().stage.getWriter()) writer->typed(anyWord());
        }
    }

    static void collect(Node& node, std::vector<Node*>& touchable) {
        if (!node.isVisible()) return;
        if (!node.getTouchListeners().empty()) touchable.push_back(&node);
        for (auto& child : node.getChildren()) collect(*child, touchable);
    }

    // --- The server

    void misbehave() {
        LocalServer& server = player.server;
        const std::string service = anyService();
        switch (number(1, isHonest ? 4 : 15)) {
        case 1:
            note("cut");
            return server.cut();
        case 2: {
            const int slowness = number(0, 12);
            note("answers take up to " + std::to_string(slowness) + " s");
            return server.slowDown([this, slowness] { return number(0, slowness); });
        }
        case 3:
            note("hold " + service);
            held.push_back(service);
            return server.hold(service);
        case 4:
            note("late answers");
            for (const std::string& late : std::exchange(held, {})) server.release(late);
            return server.centre.release();
        case 5:
            note("noise");
            return server.sendRaw(anyText());
        case 6:
            note("noise in a frame");
            return server.sendRaw(frame(chance(50) ? deflated(anyText()) : anyText()));
        case 7:
            note("refuse " + service);
            replaced.push_back(service);
            return server.refuse(service, oneOf<int>({0, 2, 3, 6, 7, 11, 101, 105, 9999}));
        case 8:
            note("right answers");
            for (const std::string& right : std::exchange(replaced, {})) server.answer(right, {});
            server.setQuiet(false);
            return server.centre.spoil({});
        case 9:
            note("quiet");
            return server.setQuiet(chance(50));
        case 10:
            note("pages are held");
            return server.centre.hold();
        case 11:
            note("pages are spoilt");
            return server.centre.spoil(anyPage());
        case 12:
            note(stopped ? "server starts" : "server stops");
            stopped ? server.start() : server.stop();
            stopped = !stopped;
            return;
        default:
            const Service& meta = ServiceHelper::getMeta(service);
            const Value record = chance(80) ? fitting(meta.outs) : anything();
            note("send " + service + " " + writeJson(record));
            server.sendRaw(frame(deflated(Amf3::encode(List{meta.service, meta.event, record}))));
        }
    }

    // One that the client asked for, or one that it listens to.
    std::string anyService() {
        std::vector<std::string> services = {"1.1", "2.0", "2.1", "2.2"};
        for (auto& request : player.server.received()) services.push_back(request.service);
        if (services.size() > 12) services.erase(services.begin(), services.end() - 12);
        for (auto& [push, handler] : app().rooms.pushes) services.push_back(push);
        return oneOf(services);
    }

    LoginCentre::Page anyPage() {
        const Value servers =
            List{Record{{"serverKey", anything()},
                        {"serverName", anything()},
                        {"serverUrl", chance(50) ? Value("127.0.0.1") : Value()},
                        {"socketPort", chance(50) ? Value(player.server.getGamePort()) : anything()}},
                 anything()};
        const Value list = Record{
            {"message", chance(80) ? Value("success") : anything()},
            {"servers", chance(80) ? servers : anything()},
            {"files", chance(50) ? List{List{"99999.zip", 5}, anything()} : anything()},
            {"directory", chance(80) ? Value(player.server.centre.getAddress() + "packs") : anything()},
            {"player", anything()}};
        const std::string body = chance(60) ? writeJson(list) : anyText();
        return {oneOf<int>({200, 200, 200, 204, 404, 500}), body, chance(20)};
    }

    // The values of an answer, most of them as they should be.
    Value fitting(const std::vector<AnswerField>& fields) {
        Value values = List();
        for (const AnswerField& field : fields) {
            Value value = number(0, 20);
            if (field.isList) {
                value = List();
                for (int left = number(0, 3); left > 0; left--) value.add(fitting(field.meta));
            }
            if (field.key == "message") value = 1;
            values.add(chance(20) ? anything() : value);
        }
        return values;
    }

    Value anything(int depth = 0) {
        Value made;
        switch (number(depth < 3 ? 0 : 2, 7)) {
        case 0:
            made = List();
            for (int left = number(0, 4); left > 0; left--) made.add(anything(depth + 1));
            return made;
        case 1:
            made = Record();
            for (const char* name : {"id", "message", "level"}) made.set(name, anything(depth + 1));
            return made;
        case 2:
            return {};
        case 3:
            return chance(50);
        case 4:
            return anyText();
        default:
            return oneOf<double>({0, 1, -1, 0.5, 7, 1e5, -1e9, 1e17, 1e300, std::nan("")});
        }
    }

    std::string anyWord() {
        return oneOf<std::string>({"", "1", "-7", "小满", "1:2#3:4", "a|b,c;d", "%s%d\\n", "{\"a\":["});
    }
    std::string anyText() {
        if (chance(50)) return anyWord();
        std::string bytes;
        for (int left = number(1, 40); left > 0; left--)
            bytes += static_cast<char>(chance(40) ? 0 : number(0, 255));
        return bytes;
    }

    const bool isHonest;
    std::mt19937 random;
    std::vector<std::string> events, held, replaced;
    bool stopped = false, answered = false;
};

static double setting(const char* name, double usual) {
    const char* given = std::getenv(name);
    return given ? std::atof(given) : usual;
}

// ZQ_STORM_SECONDS is how long it goes on, ZQ_STORM_SEED the first storm; the usual run is the same every
// time.
static void play(bool isHonest) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(setting("ZQ_STORM_SECONDS", 10));
    auto seed = static_cast<unsigned>(setting("ZQ_STORM_SEED", 1));
    muteLog(true);
    // SDL would load it anew for each player, and every time it takes one of the 1,024 thread keys for good.
    dlopen("libEGL.so.1", RTLD_NOW | RTLD_NODELETE);
    int storms = 0;
    for (; Clock::now() < end; storms++, seed++) {
        // A crash leaves nothing else behind.
        std::fprintf(stderr, "ZQ_STORM_SEED=%u\n", seed);
        Storm storm(seed, isHonest);
        ASSERT_TRUE(!isHonest || storm.getsIn());
        storm.rage();
        ASSERT_EQ(storm.senseless, "") << "ZQ_STORM_SEED=" << seed << "\n" << storm.story();
        storm.calm();
        const bool isIn = storm.getsIn();
        // What was sent before may have arrived since.
        if (!isHonest) expectAnyFaults();
        ASSERT_TRUE(isIn) << "ZQ_STORM_SEED=" << seed << "\n" << storm.story();
    }
    std::printf("%d storms\n", storms);
}

TEST(Storm, WhateverTheServerDoesThePlayerGetsInAfterwards) {
    play(false);
}

TEST(Storm, ASlowLineAndImpatientFingersShowNothingSenseless) {
    play(true);
}
