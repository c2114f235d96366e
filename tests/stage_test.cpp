/*
 * Opens views, windows, alerts and notices in a running game and checks what is on top, what is
 * shown and which events are announced. Each StageTest case gets a fresh fixture whose constructor
 * starts a player with three empty scenes and enters MainScene; the numbered TestView types then
 * serve as the modules to open and close. Time moves on through player.pass, so the checks of what
 * a close brings back mostly follow a short pass, while checks made without one show what must
 * hold at once. Taps go through the player at screen positions or node names.
 */
#include "engine/base/log.h"
#include "game/session/config.h"
#include "game/stage/alert_common_view.h"
#include "game/stage/alert_view.h"
#include "game/stage/base_scene.h"
#include "game/stage/connect_state_view.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"
#include "game/start/diagnostics.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// Each N gives a separate C++ type and a module name of its own, "game.views.Test" plus N. The
// node also takes the module name as its name, which lets player.look find it. The size of 400 by
// 300 decides which taps land on the view and which beside it.
template <int N>
class TestView : public BaseView {
public:
    explicit TestView(Value config = {})
        : BaseView("game.views.Test" + std::to_string(N), std::move(config)) {
        setSize({400, 300});
        setName(currentModuleName);
    }
};

class TestScene : public BaseScene {
public:
    explicit TestScene(std::string name) : BaseScene(name, "game.scenes." + name) {}
};

// A game with three empty scenes.
class StageTest : public testing::Test {
protected:
    StageTest() {
        Rooms rooms;
        // The inner lambda captures name by value because the loop variable is gone by the time a
        // scene is made.
        for (std::string name : {"LoginScene", "MainScene", "FightScene"})
            rooms.addScene(name, [name](const Value&) { return std::make_shared<TestScene>(name); });
        player.startWith(std::move(rooms));
        engine().pictures.loadSheet("plist/common");
        app().enterScene("MainScene");
    }
    void hear(Event event) {
        // Adds the announced root and a semicolon for each event, so one string shows both the
        // order and the number of events. A test calls this only after its set-up, so that earlier
        // events stay out of the result.
        session().get<MessagerCenter>().listen(
            event, life, [this](const Value& payload) { heard += payload["root"].text() + ";"; });
    }
    std::string top() { return viewsManager().getCurrentModuleName().module; }

    Player player;
    // Members are destroyed in reverse order, so life goes before the player whose session it
    // listens to.
    Lifetime life;
    std::string heard;
};

TEST_F(StageTest, ViewsHideThoseBelowAndBringThemBack) {
    auto* a = open<TestView<1>>();
    auto* b = createWithMask<TestView<2>>();
    auto* c = createWithMask<TestView<3>>();
    EXPECT_FALSE(a->isShown());
    EXPECT_FALSE(b->isShown());
    EXPECT_EQ(top(), "game.views.Test3");
    EXPECT_EQ(session().get<GuideManager>().getInstance("game.views.Test2"), b);

    hear(Event::GUIDE_ROOT_VIEW_BACK_ENTER);
    c->close();
    player.pass(0.1);
    EXPECT_FALSE(a->isShown());
    EXPECT_TRUE(b->isShown());
    b->close();
    player.pass(0.1);
    EXPECT_TRUE(a->isShown());
    EXPECT_EQ(session().get<GuideManager>().getInstance("game.views.Test2"), nullptr);
    // Opened and closed in one statement with no time between. With keepShown the view below isn't
    // hidden even for that moment, which the next check confirms before time passes.
    createWithMask<TestView<3>>({}, {.keepShown = true})->close();
    EXPECT_TRUE(a->isShown());
    player.pass(0.1);
    a->close();
    // One entry for each close after hear: Test3 closes onto Test2, Test2 onto Test1, the
    // short-lived Test3 onto Test1 again, and Test1 onto the bare scene.
    EXPECT_EQ(heard, "game.views.Test2;game.views.Test1;game.views.Test1;game.scenes.MainScene;");
}

TEST_F(StageTest, AViewComesBackWhateverClosedBelowTheOneOnTop) {
    auto* first = open<TestView<1>>();
    auto* second = createWithMask<TestView<2>>({}, {.keepShown = true});
    auto* third = open<TestView<3>>();
    // The second view leaves while the third still covers everything. The first must stay hidden
    // now, yet come back when the third closes, although the view that lay directly above it is no
    // longer there.
    second->close();
    player.pass(0.1);
    EXPECT_FALSE(first->isShown());
    third->close();
    player.pass(0.1);
    EXPECT_TRUE(first->isShown());
}

TEST_F(StageTest, WindowsPopInOverEverythingAndBlockTouches) {
    struct Window : TestView<4> {
        using TestView::TestView;
        // Turns true only when the entering effect has ended, so the test can tell a window in
        // mid-effect from one that is ready.
        void onEnterEffectEnd() override { ready = true; }
        bool ready = false;
    };
    auto* below = open<TestView<1>>();
    int taps = 0;
    below->listenToTouches({.ended = [&](const Touch&) { taps++; }});
    Node* known = nullptr;
    session().get<MessagerCenter>().listen(Event::GUIDE_ROOT_VIEW_IN, life, [&](const Value& entered) {
        // The lookup runs inside the event, not after it: the window must already be registered
        // with the guide when the event is raised.
        known = session().get<GuideManager>().getInstance(entered["root"].text());
    });
    auto* window = createWithMask<Window>({}, {.opacity = 0, .popup = true});
    EXPECT_EQ(known, window) << "the guide finds what it is told of";
    player.pass(0.2);
    EXPECT_FALSE(window->ready);
    // At 0.2 s the effect is still running and the window is larger than its final size; at 0.4 s
    // the effect has ended.
    EXPECT_GT(window->getScaleX(), 1.05f);
    player.pass(0.2);
    EXPECT_TRUE(window->ready);
    EXPECT_TRUE(below->isShown());
    EXPECT_TRUE(viewsManager().getCurrentModuleName().isPopup);

    player.tap(Vec2{540, 360});
    EXPECT_EQ(taps, 0);
    // Beside the window, but outsideCloses wasn't given, so the window stays on top and the tap
    // goes no further.
    player.tap(Vec2{10, 10});
    EXPECT_EQ(top(), "game.views.Test4");
    window->close();
    player.pass(0.1);
    player.tap(Vec2{10, 10});
    EXPECT_EQ(taps, 0) << "a double tap that closes something doesn't reach what lies below";
    // Touches are still held back 0.1 s after the close; after another 0.5 s the same tap reaches
    // the view below and taps becomes 1.
    player.pass(0.5);
    player.tap(Vec2{10, 10});
    EXPECT_EQ(taps, 1);

    createWithMask<Window>({}, {.popup = true, .outsideCloses = true});
    player.pass(0.5);
    player.tap(Vec2{540, 360});
    EXPECT_EQ(top(), "game.views.Test4") << "that was on the window";
    player.tap(Vec2{10, 10});
    player.pass(0.1);
    EXPECT_EQ(top(), "game.views.Test1");
    // Still 1 from before: the tap that closed the window was used up by it and not passed on to
    // the view below.
    EXPECT_EQ(taps, 1);
}

TEST_F(StageTest, AViewThatAWindowOpensIsSeenAndLeadsBack) {
    // Both settings must give the same result: a window is hidden by the view it opens even if
    // that view asks to keep what lies below shown.
    for (bool keepShown : {false, true}) {
        auto* window = createWithMask<TestView<4>>({}, {.popup = true});
        auto* view = createWithMask<TestView<1>>({}, {.keepShown = keepShown});
        player.pass(0.5);
        EXPECT_FALSE(window->isShown());
        EXPECT_EQ(top(), "game.views.Test1");
        view->close();
        player.pass(0.1);
        EXPECT_TRUE(window->isShown());
        EXPECT_EQ(top(), "game.views.Test4");
        // One that takes the place of another is seen as well.
        view = createWithMask<TestView<1>>({}, {.keepShown = keepShown});
        // The next view opens before the earlier one closes. Closing the earlier one from beneath
        // must not bring the window back; only closing the last one does.
        auto* next = createWithMask<TestView<2>>({}, {.keepShown = keepShown});
        view->close();
        player.pass(0.1);
        EXPECT_FALSE(window->isShown());
        next->close();
        player.pass(0.1);
        EXPECT_TRUE(window->isShown());
        window->close();
        player.pass(0.1);
    }
}

TEST_F(StageTest, ABattleKeepsTheTownsViewsAndALoginDoesNot) {
    open<TestView<1>>();
    app().pushScene("FightScene");
    EXPECT_EQ(top(), "game.scenes.FightScene");
    hear(Event::GUIDE_ROOT_VIEW_UPDATE);
    // Popping the battle returns to the town scene that was kept underneath, and its view is
    // announced again. enterScene below replaces the scene instead, so Test1 is no longer on top.
    engine().stage.pop();
    EXPECT_EQ(heard, "game.views.Test1;");

    app().enterScene("MainScene");
    EXPECT_EQ(top(), "game.scenes.MainScene");
    auto* fresh = open<TestView<2>>();
    player.pass(0.1);
    EXPECT_TRUE(fresh->isRunning());
    app().enterScene("LoginScene");
    EXPECT_EQ(top(), "game.scenes.LoginScene");
}

// News may come at any time.
TEST_F(StageTest, WhatRoomsDoDuringABattleHappensInTheTown) {
    auto bar = std::make_shared<Node>();
    viewsManager().addUI(bar);
    app().pushScene("FightScene");
    // The battle is the running scene here, yet hideUI and popup act on the town. That shows only
    // after the pop, when the bar is hidden and the window is on top and running.
    viewsManager().hideUI();
    auto* window = popup<TestView<1>>();
    player.pass(0.1);
    EXPECT_EQ(top(), "game.scenes.FightScene");
    EXPECT_TRUE(viewsManager().isOpen("game.views.Test1"));
    engine().stage.pop();
    player.pass(0.1);
    EXPECT_EQ(top(), "game.views.Test1");
    EXPECT_TRUE(window->isRunning());
    EXPECT_FALSE(bar->isShown());
    viewsManager().showUI();
    EXPECT_TRUE(bar->isShown());
}

TEST_F(StageTest, AModuleIsReturnedToOrOpensAnew) {
    auto enter = [this] {
        // The function opens the module only if it isn't open. Otherwise enter goes back to the
        // open one and closes what lies over it, here Test2.
        viewsManager().enter(1, [] { popup<TestView<1>>(); });
        player.pass(0.1);
        EXPECT_EQ(top(), "game.views.Test1");
    };
    enter();
    popup<TestView<2>>();
    enter();
    EXPECT_FALSE(viewsManager().isOpen("game.views.Test2"));
    // Its own window has led there and closes.
    dynamic_cast<BaseView&>(player.look("game.views.Test1")).close();
    // No time has passed since close, so enter must not take the closing view for an open one; it
    // has to run the opening function again.
    enter();
}

// What the server says in the same frame reaches nobody who has closed.
TEST_F(StageTest, AClosedViewHearsNothingMore) {
    int news = 0;
    Events model;
    auto* view = open<TestView<1>>();
    view->listen(Event::GUIDE_ROOT_VIEW_UPDATE, [&] { news++; });
    // A second route besides the session's events: the view follows a model directly. One call of
    // tell uses both, hence 2, and close must end both at once, without a pass between.
    view->events.listenTo(model, "CHANGED", [&] { news++; });
    auto tell = [&] {
        raise(Event::GUIDE_ROOT_VIEW_UPDATE);
        model.trigger("CHANGED");
    };
    tell();
    EXPECT_EQ(news, 2);
    view->close();
    tell();
    EXPECT_EQ(news, 2);
}

TEST_F(StageTest, AKeptViewComesBackAlive) {
    auto kept = getInstance<TestView<5>>(Record{{"n", 1}});
    openPlain(kept);
    kept->close();
    EXPECT_TRUE(kept->isCleanup);
    player.pass(0.1);
    // The second record is ignored: the kept instance is returned with its first config, so n is
    // still 1.
    EXPECT_EQ(getInstance<TestView<5>>(Record{{"n", 2}})->config["n"].number(), 1);
    openPlain(kept);
    EXPECT_FALSE(kept->isCleanup);
    EXPECT_EQ(top(), "game.views.Test5");
}

TEST_F(StageTest, AlertsAnswerAndOutliveTheScene) {
    std::string answers;
    auto* box = AlertView::confirm("确定退出游戏?");
    // Reads isCleanup at the moment of the answer, so "heard" proves that listeners are told
    // before the box is cleaned up. A single "heard" also shows that the tap beside the box gave
    // no answer.
    box->events.bind("ALERT_EVENT_CONFIRM ALERT_EVENT_CANCEL",
                     [&] { answers += box->isCleanup ? "late" : "heard"; });
    app().enterScene("LoginScene");
    EXPECT_TRUE(player.reads("确定退出游戏?"));
    player.tap(Vec2{10, 700});
    player.tap("btnCancel");
    EXPECT_EQ(answers, "heard");
    EXPECT_FALSE(player.reads("确定退出游戏?"));

    AlertView::alert("网络君掉线了\n, 确定重新连接~");
    EXPECT_FALSE(player.sees("btnCancel"));
    player.tap("btnConfirm");

    Value given;
    auto* rich =
        AlertCommonView::confirm("#common/common_icon_xiaoxingxing.png", 50, "购买体力", "是否购买?", "data");
    rich->events.bind("ALERTCOMMON_EVENT_CONFIRM", [&](const Value& event) { given = event["data"]; });
    player.pass(0.5);
    EXPECT_EQ(player.read("labPayCount"), "50");
    player.tap("btnConfirm");
    EXPECT_EQ(given.text(), "data");
}

TEST_F(StageTest, TheGuideFindsAViewByWhatItShows) {
    auto& guide = session().get<GuideManager>();
    Node* cells[2];
    // Two views of one module that differ only in config.point.id. Without a path the guide
    // returns the one opened last; with a path and a value it returns the match, or null if there
    // is none.
    for (int id : {0, 1}) cells[id] = open<TestView<2>>(Record{{"point", Record{{"id", id}}}});
    EXPECT_EQ(guide.getInstance("game.views.Test2"), cells[1]);
    EXPECT_EQ(guide.getInstance("game.views.Test2", "config.point.id", 0), cells[0]);
    EXPECT_EQ(guide.getInstance("game.views.Test2", "config.point.id", 2), nullptr);
}

TEST_F(StageTest, MessagesRiseFadeAndAreNotRepeated) {
    // Messages are counted as children of the scene's fourth child, less those that were there at
    // the start.
    size_t before = engine().stage.getScene()->getChildren()[3]->getChildren().size();
    auto shown = [&] { return engine().stage.getScene()->getChildren()[3]->getChildren().size() - before; };
    AlertView::showMessage("体力不足");
    AlertView::showMessage("体力不足");
    EXPECT_EQ(shown(), 1u);
    player.pass(0.5);
    AlertView::showMessage("金币不足");
    EXPECT_EQ(shown(), 2u);
    // Both can be read: the earlier one makes room.
    player.pass(0.5);
    auto height = [&](const char* text) { return player.look(text).toScreen()({0, 0}).y; };
    EXPECT_GE(height("体力不足"), height("金币不足") + 60);
    // By now the first message is 3.1 s old and the second 2.6 s, and both have gone.
    player.pass(2.1);
    EXPECT_EQ(shown(), 0u);

    // One that goes down with its scene doesn't silence the next.
    AlertView::showMessage("体力不足");
    app().enterScene("MainScene");
    // The same text was still up when its scene was replaced. The check against repeats must not
    // count that lost message, or this one would never appear.
    AlertView::showMessage("体力不足");
    player.pass(0.1);
    EXPECT_TRUE(player.reads("体力不足"));
}

TEST_F(StageTest, DevelopersWatchWhatTheyAskFor) {
    config().DEBUG = 1;
    raise(Event::SHOW_LEVEL_UP);
    showDiagnostics();
    player.pass(1);
    EXPECT_FALSE(player.sees("frameRate"));
    EXPECT_EQ(takeLog(), "");

    config().DEBUG = 2;
    config().DEBUG_FPS = config().DEBUG_MEM = true;
    // With an interval of 1 the memory line is due within the 1.5 s that follow.
    config().DEBUG_MEM_INTERVAL = 1;
    raise(Event::SHOW_LEVEL_UP);
    showDiagnostics();
    player.pass(1.5);
    const std::string log = takeLog();
    EXPECT_NE(log.find("event:SHOW_LEVEL_UP"), log.npos);
    EXPECT_NE(log.find("MB of pictures"), log.npos);
    app().enterScene("FightScene");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("frameRate"));
}

TEST_F(StageTest, NoticesWanderOneAfterTheOther) {
    for (const char* notice : {"第一条", "第二条"}) AlertView::doMarquee(notice);
    player.pass(7);
    EXPECT_TRUE(player.reads("第一条"));
    app().enterScene("LoginScene");
    // The first notice is 13.9 s old here, having outlived the change of scene. At 14.2 s the
    // second has taken over, and at 28.3 s that one is gone too.
    player.pass(6.9);
    EXPECT_TRUE(player.reads("第一条"));
    player.pass(0.3);
    EXPECT_TRUE(player.reads("第二条"));
    player.pass(14.1);
    EXPECT_FALSE(player.reads("第二条"));
}

TEST_F(StageTest, ALongNoticeIsSeenToItsEnd) {
    std::string notice;
    for (int i = 0; i < 6; i++) notice += "一二三四五六七八九十";
    AlertView::doMarquee(notice);
    player.pass(0.1);
    const Node& line = player.look(notice);
    // The right edge of the line on the screen, worked out anew at each call because the line
    // moves. The 60 characters count as seen to the end once this edge is left of the stage's
    // width, and the notice must still be there 5 s later.
    auto end = [&] { return line.toScreen()({line.getSize().width, 0}).x; };
    player.passUntil("its end is in sight", [&] { return end() < engine().stage.getSize().width; });
    player.pass(5);
    EXPECT_TRUE(player.reads(notice));
}

TEST_F(StageTest, TheConnectingSignShowsOnce) {
    showConnectState();
    showConnectState();
    EXPECT_EQ(top(), ConnectStateView::moduleName);
    hideConnectState();
    hideConnectState();
    player.pass(0.1);
    EXPECT_EQ(top(), "game.scenes.MainScene");
    // Follows two shows and two hides: an extra hide must not be held against the next show.
    showConnectState();
    EXPECT_EQ(top(), ConnectStateView::moduleName);
}

TEST_F(StageTest, WhatOpensWhileTheClientConnectsLiesBelowTheSign) {
    struct Reward : TestView<3> {
        // Set in the constructor, so the wish to stay above is known before the view is opened.
        // Even so it has to lie below the connecting sign.
        explicit Reward(Value config = {}) : TestView(std::move(config)) { manners.staysAbove = true; }
    };
    showConnectState();
    int taps = 0;
    BaseView* window = popup<TestView<1>>();
    for (BaseView* opened : {window, static_cast<BaseView*>(popup<Reward>())})
        opened->listenToTouches({.ended = [&](const Touch&) { taps++; }});
    createWithMask<TestView<2>>();
    player.pass(1);
    // The middle of the 400 by 300 window, turned into screen coordinates. The sign takes the tap,
    // so neither listener counts it.
    player.tap(window->toScreen()({200, 150}));
    EXPECT_EQ(top(), ConnectStateView::moduleName);
    EXPECT_EQ(taps, 0);
}

TEST_F(StageTest, AResetEndsTheSessionFromWithinAndOnce) {
    struct Counter {
        int value = 0;
    };
    int restarts = 0, late = 0;
    app().run();
    app().onRestart = [&] { restarts++; };
    session().get<Counter>().value = 7;
    session().timers.after(0.05, [&] { late++; });
    // The reset comes from one of the session's own timers, while that session is still at work,
    // and is asked for twice. The timer at 0.05 s belongs to the old session and must never fire.
    session().timers.after(0, [&] {
        app().reset();
        app().reset();
    });
    player.pass(0.1);
    // A fresh session makes a new Counter, so the 7 is gone. The restart itself comes later, and
    // once for both calls.
    EXPECT_EQ(session().get<Counter>().value, 0);
    EXPECT_EQ(restarts, 0);
    player.pass(1);
    EXPECT_EQ(restarts, 1);
    EXPECT_EQ(late, 0);
}

// A window that was still opened would outlive everything it stands on.
TEST_F(StageTest, WhatClosesWithTheGameOpensNothingMore) {
    struct News : TestView<2> {
        explicit News(Value config) : TestView(std::move(config)) { loadSheet("alert0"); }
    };
    struct Result : TestView<1> {
        using TestView::TestView;
        void onCleanup() override {
            TestView::onCleanup();
            // Runs during the teardown as well, when the fixture goes with this window still open.
            // The test has no expectation of its own: it passes if that ends without a crash.
            popup<News>();
        }
    };
    popup<Result>();
    // The program is closed over it.
}

TEST(Screens, TallOnesGetBandsAndWideOnesMoreRoom) {
    Player player("linux", {1080, 810});
    player.startWith({});
    EXPECT_EQ(engine().stage.getSize(), (Size{1080, 810}));
    auto bands = viewsManager().getSystemLayer().getChildren();
    // Stops the test here if the count is wrong, since the next lines index the list.
    ASSERT_EQ(bands.size(), 2u);
    EXPECT_EQ(bands[0]->boundingBox(), (Rect{0, 0, 1080, 45}));
    // The upper band starts at 810 - 45 = 765, which leaves 720 of the height between the two
    // bands.
    EXPECT_EQ(bands[1]->boundingBox(), (Rect{0, 765, 1080, 45}));
}
