/*
 * Checks the town: the rising and turning island, buildings and buttons that lead to rooms, the
 * two bars, red marks, the chat line, exchanges and resources. Tests that begin with enter or
 * settle hand a role straight to ModelUser and use rooms that just note their names in opened; the
 * two about exchanges go through player.enterTown and its server instead. A test then taps, raises
 * an event or changes the model, lets time pass, and reads labels, places or angles. Recovery is
 * tested by itself at the end, with no town.
 */
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/exchanges/model_exchange.h"
#include "game/session/red_point.h"
#include "game/stage/alert_view.h"
#include "game/stage/base_view.h"
#include "game/town/main_scene.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// What the server tells of a role that has played for a while.
static Value someRole() {
    // Resources are written kind:amount: 880 diamonds, 152300 coins and 50 stamina, as the labels
    // show later. The 200000 is in milliseconds, so the next stamina is due in about 200 seconds.
    // What openSystems lists decides what is open: the arena is missing and stays shut, although
    // the role has passed the level 10 that its message names.
    return Record{{"message", 1},
                  {"roleId", 7},
                  {"name", "云小满"},
                  {"avatar", 1},
                  {"level", 12},
                  {"combat", 18650},
                  {"storyIndex", 1},
                  {"openSystems", List{MODULE_SHOP, MODULE_COPY, MODULE_CARD, MODULE_TASK, MODULE_BAG,
                                       MODULE_XUNLIAN, MODULE_XIN_FA, MODULE_EQUIPMENT_SPECIAL}},
                  {"resources", List{"1:880", "2:152300", "5:50", "11:30"}},
                  {"restoreTimes", List{"5:200000"}},
                  {"buyTimes", List{1, 0, 0, 0}}};
}

class TownTest : public testing::Test {
protected:
    using Names = std::vector<std::string>;

    // Rooms that note what was opened, one for everything that the town has.
    Rooms makeRooms() {
        // Starts from the installed rooms but drops their modules and marks, so that a tap ends in
        // a note in opened instead of a real window.
        Rooms rooms = installRooms();
        rooms.modules.clear();
        rooms.redPoints.clear();
        auto add = [&](Module module, const char* name) {
            module.open = [this, name] { opened.push_back(name); };
            rooms.add(std::move(module));
        };
        add({.number = MODULE_SHOP, .building = 4, .redPoint = "hao_4"}, "shop");
        add({.number = MODULE_COPY, .building = 5, .redPoint = "hao_5"}, "dungeon");
        add({.number = MODULE_CARD, .building = 6, .redPoint = "hao_6"}, "treasure");
        add({.number = MODULE_GUILD, .building = 8, .redPoint = "hao_8"}, "sect");
        add({.number = MODULE_ARENA, .building = 9, .redPoint = "hao_9"}, "arena");
        add({.number = MODULE_HAREM, .building = 11, .redPoint = "hao_11"}, "harem");
        add({.building = 15}, "trials");
        // This module and the next share the mark hao_15, so it has to show while either of them
        // has something waiting.
        add({.number = MODULE_DAILY, .redPoint = "hao_15"}, "daily");
        add({.number = MODULE_HERO_TRIAL, .redPoint = "hao_15"}, "trial");
        add({.number = MODULE_STORY, .button = "btnStory", .redPoint = "btnStoryRed"}, "story");
        add({.number = MODULE_FRIEND, .button = "btnFriend", .redPoint = "btnFriendRed"}, "friends");
        add({.number = MODULE_XUNLIAN, .button = "btnPractice"}, "practice");
        add({.number = MODULE_TASK, .button = "btnTask", .redPoint = "btnTaskRed"}, "tasks");
        add({.number = MODULE_BAG, .button = "btnBag"}, "bag");
        add({.number = MODULE_EMBATTLE, .button = "btnEmbattle"}, "lineup");
        add({.number = MODULE_CHARACTER_LIST, .button = "btnCharacter"}, "partners");
        add({.number = MODULE_XIN_FA, .button = "btnXinfa"}, "arts");
        add({.number = MODULE_EQUIPMENT_SPECIAL, .button = "btnEquipment"}, "equipment");
        add({.button = "btnRank"}, "rankings");
        add({.button = "btnChongzhi"}, "pay");
        add({.button = "btnActivity"}, "activities");
        add({.button = "btnSign"}, "sign");
        // The answer is read from the fixture when asked for, so a test can let the button come
        // and go by changing carnival.
        add({.button = "btnCarnival", .offered = [this] { return carnival; }}, "carnival");
        add({.button = "btnFPay"}, "first pay");
        add({.number = MODULE_REWARD_HALL, .button = "btnReward", .offered = [this] { return rewards; }},
            "rewards");
        add({.number = MODULE_EMAIL, .button = "btnMail", .redPoint = "btnMailRed"}, "mail");
        add({.button = "btnVip"}, "vip");
        add({.button = "btnChat"}, "chat");
        // Entry numbers run one ahead of the picture names: 3, 5, 6, 7 and 9 are Image_2, Image_4,
        // Image_5, Image_6 and Image_8 in the test of the bars.
        rooms.showBars("dungeon", {.bottomEntry = {3, 5, 6, 7, 9}});
        rooms.showBars("harem", {.resource = {1, 2, 4}});
        // Hands out the list as it stands at that moment; a test adds to messages and then raises
        // CHATMESSAGE.
        rooms.offer(WorldMessages{[this] { return messages; }});
        rooms.offer(Wish{.get =
                             [] {
                                 return Record{{"beautyKey", 1}, {"taskKey", 1}};
                             },
                         .show = [](std::function<void()>) {}});
        return rooms;
    }

    void enter(const Value& role = someRole()) { enter(role, makeRooms()); }
    // Goes around the login. The engine is started first, since its files yield the tables, and
    // the role is in place before the scene that shows it is entered.
    void enter(const Value& role, Rooms rooms) {
        player.startWith(std::move(rooms));
        engine().pictures.loadSheet("plist/common");
        TableMetaHelper::readFrom(engine().files);
        model<ModelUser>().takeRole(role);
        app().enterScene("MainScene");
    }

    // Waits until the island has risen, because open buildings ignore taps before that.
    void settle(const Value& role = someRole()) {
        enter(role);
        player.pass(2.5);
    }
    MainScene& town() { return dynamic_cast<MainScene&>(*engine().stage.getScene()); }
    // The node that turns is two levels above a building, and the mountains are the second child
    // of the node above that. Whoever changes this nesting has to change both methods.
    float angle() { return player.look("build_6").getParent()->getParent()->getRotation(); }
    float mountainAngle() {
        return player.look("build_6").getParent()->getParent()->getParent()->getChildren()[1]->getRotation();
    }
    Vec2 middleOf(const char* name) {
        Node& node = player.look(name);
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    }
    static void tell(Event event, std::initializer_list<Record::Pair> fields = {}) {
        raise(event, Record(fields));
    }
    // What is in sight of the two bars, and where.
    std::map<std::string, float> barElements() {
        // A hidden bar adds nothing, so a screen without bars gives an empty map. Just x is kept,
        // as entries close up sideways.
        std::map<std::string, float> places;
        for (const char* bar : {"layerTopResource", "layerBottom"})
            if (player.sees(bar))
                for (auto& element : player.look(bar).getChildren())
                    if (element->isVisible()) places[element->getName()] = element->getPosition().x;
        return places;
    }

    Player player;
    Names opened;
    bool carnival = true, rewards = false;
    Value messages = List();
};

TEST_F(TownTest, TheIslandRisesAndTheBarsFollow) {
    enter();
    player.pass(0.5);
    // Open buildings wait for the island; closed ones say already why they are closed.
    player.tap("build_5");
    player.tap("build_9");
    EXPECT_TRUE(player.reads("角色等级达到10开放"));
    EXPECT_FALSE(player.sees("labelName"));
    player.pass(2);
    // The early tap on the open building was dropped, not kept for later: two seconds on, nothing
    // has opened.
    EXPECT_EQ(opened, Names());

    const std::pair<const char*, const char*> shown[] = {{"labelName", "云小满"},  {"labelLevel", "12"},
                                                         {"labelCombat", "18650"}, {"labelGold", "15万"},
                                                         {"labelStone", "880"},    {"labelPower", "50/82"}};
    for (auto [name, text] : shown) EXPECT_EQ(player.read(name), text) << name;
    EXPECT_FALSE(player.sees("bg_jingli"));

    // A battle covers the town; coming back replays nothing.
    const Vec2 bar = player.look("layerTopResource").getPosition();
    engine().stage.push(std::make_shared<BaseScene>("FightScene", "game.scenes.FightScene"));
    player.pass(1);
    // The level changes while the town is covered, and the label must be right when it returns.
    // The bar, looked at 0.1 seconds after that, stands where it did, so the entrance was not
    // played again.
    model<ModelUser>().setRoleValue("level", 13);
    engine().stage.pop();
    player.pass(0.1);
    EXPECT_EQ(player.read("labelLevel"), "13");
    EXPECT_EQ(player.look("layerTopResource").getPosition(), bar);
}

TEST_F(TownTest, TheIslandTurnsUnderTheFinger) {
    settle();
    // The drags follow on each other, so each starts at the angle where the last one ended. Eighty
    // points to the right turn 4 to 5 degrees; six hundred would turn further but stop at 24; a
    // vertical pull along the middle keeps the 24; the way back ends at -10 or below.
    const struct {
        const char* what;
        Vec2 from, to;
        float least, most;
    } drags[] = {
        {"a tap turns nothing", {300, 300}, {300, 300}, 0, 0},
        {"a slow drag follows the finger", {540, 400}, {620, 396}, 4, 5},
        {"from one side to the other, held at the limit", {200, 280}, {800, 280}, 24, 24},
        {"on the middle line", {540, 300}, {540, 350}, 24, 24},
        {"and back", {800, 280}, {200, 280}, -24, -10},
    };
    for (auto& [what, from, to, least, most] : drags) {
        player.drag(from, to, 2);
        player.pass(1);
        EXPECT_GE(angle(), least - 0.01f) << what;
        EXPECT_LE(angle(), most + 0.01f) << what;
    }
    // A quick one turns on, and comes to rest.
    player.drag({500, 400}, {560, 400}, 0.1);
    const float released = angle(), mountainsReleased = mountainAngle();
    player.pass(0.2);
    const float later = angle();
    EXPECT_GT(later, released + 0.5f);
    player.pass(1);
    const float rest = angle();
    player.pass(1);
    EXPECT_EQ(angle(), rest);
    EXPECT_NEAR(mountainAngle() - mountainsReleased, (rest - released) / 2, 0.01) << "the mountains follow";

    // No time passes between the call and the checks, so the turn and its callback are done before
    // turntoNpc returns.
    town().turntoNpc(4, [this] { opened.push_back("arrived"); });
    EXPECT_EQ(angle(), Island::MOST);
    EXPECT_EQ(opened.back(), "arrived");
}

TEST_F(TownTest, BuildingsOpenOrSayWhyNot) {
    Value role = someRole();
    role.set("openSystems", List{MODULE_COPY});
    settle(role);
    player.tap("build_5");
    player.tap("build_5");
    // A third try, held for 0.3 seconds: three touches so close together must open the dungeon
    // once.
    engine().stage.touchBegan(middleOf("build_5"));
    player.pass(0.3);
    engine().stage.touchEnded(middleOf("build_5"));
    EXPECT_EQ(opened, Names{"dungeon"}) << "the others came too soon";

    // Taken before the island turns. The drag below begins on this point, while the tap after it
    // looks the building up again.
    const Vec2 sect = middleOf("build_8");
    player.tap(sect);
    EXPECT_TRUE(player.reads("角色等级达到30开放"));
    player.pass(3);
    model<ModelUser>().setModuleOpenState(List{MODULE_GUILD, MODULE_TASK});
    player.pass(1.5);
    EXPECT_TRUE(player.sees("btnTask"));
    // Forty-one points are enough to make a drag of it, so the sect, open by now, is not entered.
    player.drag(sect, sect + Vec2{41, 0}, 1);
    EXPECT_EQ(opened.size(), 1u) << "that was meant for the island";
    player.pass(1);
    player.tap("build_8");
    EXPECT_EQ(opened.back(), "sect");

    tell(Event::MODULE_GOTO, {{"moduleId", MODULE_BAG}});
    EXPECT_EQ(opened.back(), "bag");
    tell(Event::MODULE_GOTO, {{"moduleId", MODULE_FIGHT}});
    player.pass(0.1);
    EXPECT_TRUE(player.reads("模块id:9000对应的主入口不存在!"));
}

TEST_F(TownTest, BuildingsWithoutARoomSayWhyTheyAreClosed) {
    Value role = someRole();
    role.set("openSystems", List());
    Rooms rooms = makeRooms();
    rooms.modules.clear();
    enter(role, std::move(rooms));
    // With the modules cleared no building has a room, and still the reasons differ: one names a
    // level, the other just says that it is not open.
    for (auto [building, reason] : {std::pair{"build_9", "角色等级达到10开放"}, {"build_5", "模块未开放"}}) {
        player.tap(building);
        EXPECT_TRUE(player.reads(reason)) << building;
    }
}

TEST_F(TownTest, EveryScreenShowsItsPartOfTheBars) {
    settle();
    using Places = std::map<std::string, float>;
    const Places all = {{"Image_10", 610}, {"Image_1", 488},  {"Image_2", 378}, {"Image_3", 268},
                        {"Image_4", 158},  {"Image_5", 48},   {"Image_6", -62}, {"Image_7", 610},
                        {"Image_8", 610},  {"bg_stone", 551}, {"bg_gold", 342}, {"bg_power", 133},
                        {"bg_combat", -76}};
    EXPECT_EQ(barElements(), all);
    const std::pair<const char*, Places> screens[] = {
        {"dungeon",
         {{"Image_2", 610}, {"Image_4", 500}, {"Image_5", 390}, {"Image_6", 280}, {"Image_8", 610}}},
        {"harem", {{"bg_stone", 551}, {"bg_gold", 342}, {"bg_jingli", 133}}},
        {"unknown", {}}};
    // Entries that a screen leaves out leave no gap: in the dungeon Image_2 moves from 378 to 610,
    // and Image_4 follows 110 further left at 500. In the harem bg_jingli takes the place 133
    // where bg_power stood.
    for (auto& [name, places] : screens) {
        auto screen = std::make_shared<BaseView>(name);
        openPlain(screen);
        EXPECT_EQ(barElements(), places) << name;
        screen->close();
        player.pass(0.1);
        EXPECT_EQ(barElements(), all);
    }
}

TEST_F(TownTest, ViewsMayCloseUnderABattle) {
    settle();
    auto height = [&] { return player.look("build_1").getPosition().y; };
    // The buildings keep moving up and down, so a height that differs after 0.3 seconds means that
    // the town is running, and an equal one that it rests.
    auto moves = [&] {
        const float before = height();
        player.pass(0.3);
        return height() != before;
    };
    const auto bars = barElements();
    EXPECT_TRUE(moves());
    auto window = std::make_shared<BaseView>("game.views.TestWindow");
    openOverMask(window, {.popup = true});
    EXPECT_FALSE(moves());
    tell(Event::NOTIFY_MODULE_OPEN);
    EXPECT_EQ(barElements(), bars) << "they stay while a window lies over them";

    // The same words come twice, in the town and over the battle; the second time they must be
    // readable in the new scene.
    AlertView::showMessage("体力不足");
    engine().stage.push(std::make_shared<BaseScene>("FightScene", "game.scenes.FightScene"));
    player.pass(0.1);
    AlertView::showMessage("体力不足");
    player.pass(0.3);
    EXPECT_TRUE(player.reads("体力不足"));
    // The window goes while its town lies under the battle. After the pop the town must move again
    // and not stay at rest as it did under the window.
    window->close();
    player.pass(0.1);
    engine().stage.pop();
    player.pass(0.1);
    EXPECT_TRUE(moves());
    EXPECT_EQ(barElements(), bars);
}

TEST_F(TownTest, WhatWaitsIsMarked) {
    settle();
    auto verdict = [&](int module, bool isShown) {
        showRedPoint(module, isShown);
        player.pass(0.1);
    };
    verdict(MODULE_TASK, true);
    verdict(MODULE_DAILY, true);
    verdict(MODULE_HERO_TRIAL, true);
    verdict(MODULE_DAILY, false);
    EXPECT_TRUE(player.sees("btnTaskRed"));
    EXPECT_TRUE(player.sees("hao_15")) << "another trial still waits";
    verdict(MODULE_HERO_TRIAL, false);
    EXPECT_FALSE(player.sees("hao_15"));

    // Buttons that come and go: the carnival ends, rewards appear, the carnival begins again.
    EXPECT_FALSE(player.sees("btnReward"));
    const float left = player.look("btnRank").getPosition().x;
    // Counts in steps of 90 from btnRank. A button that is not offered takes no place: btnFPay
    // stands at 5 with the carnival before it and at 4 without.
    auto placeOf = [&](const char* name) { return (player.look(name).getPosition().x - left) / 90; };
    EXPECT_EQ(placeOf("btnFPay"), 5);
    carnival = false;
    rewards = true;
    verdict(MODULE_REWARD_HALL, true);
    EXPECT_FALSE(player.sees("btnCarnival"));
    EXPECT_EQ(placeOf("btnFPay"), 4);
    carnival = true;
    verdict(MODULE_CARNIVAL, true);
    // A button that comes back goes to the end: the carnival had its place before btnFPay and now
    // follows the rewards.
    EXPECT_EQ(placeOf("btnReward"), 5);
    EXPECT_EQ(placeOf("btnCarnival"), 6);
}

TEST_F(TownTest, TheChatLineShowsTheLastWordsAsTheyWereWritten) {
    settle();
    for (int i = 1; i <= 7; i++)
        messages.add(
            Record{{"id", i}, {"roleName", "燕七"}, {"msgContent", "第" + std::to_string(i) + "壶*#ff0000"}});
    tell(Event::CHATMESSAGE);
    tell(Event::CHATMESSAGE);
    auto& view = dynamic_cast<ScrollView&>(player.look("chatScrollView"));
    // Below them lies what takes the taps.
    auto lines = [&] { return view.getContent().getChildren().subspan(1); };
    // Where a line begins, in the view.
    auto startOf = [&](size_t line) {
        // The line's upper edge, with y growing upwards; the content's position adds how far it is
        // scrolled.
        const Rect box = lines()[line]->boundingBox();
        return view.getContent().getPosition().y + box.y + box.height;
    };
    // Of seven messages the newest five are kept, so index 4 is the last one, and the second event
    // adds nothing.
    ASSERT_EQ(lines().size(), 5u);
    EXPECT_TRUE(player.reads("燕七:第7壶*#ff0000"));
    EXPECT_GT(startOf(3), startOf(4)) << "the newest is lowest";
    player.tap("chatScrollView");
    EXPECT_EQ(opened, Names{"chat"}) << "a tap on the words leads to all of them";

    // With 120 digits the line does not fit; its upper edge then has to lie at the top of the
    // view, so that reading starts with the first words.
    messages.add(Record{{"id", 8}, {"roleName", "燕七"}, {"msgContent", std::string(120, '8')}});
    tell(Event::CHATMESSAGE);
    EXPECT_NEAR(startOf(4), view.getSize().height, 1) << "a long one is read from its start";
    messages.add(Record{{"id", 9}, {"roleName", "燕七"}, {"msgContent", "好"}, {"isVoice", false}});
    tell(Event::CHATMESSAGE);
    EXPECT_NEAR(startOf(4), view.getSize().height, 1) << "not below the end of the long one";
}

TEST_F(TownTest, DiamondsAreExchangedAsOftenAsTheDayAllows) {
    player.enterTown(Record{{"guideString", "99:1"}, {"buyTimes", List{1, 99}}});
    player.pass(2);
    // Needs at least one request of 16.3 before it is called, as back() of an empty list is
    // undefined.
    auto last = [&] { return player.server.received("16.3").back().fields; };

    player.tap("btnGetMoney");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("(今日已兑换次数:1/2)"));
    EXPECT_EQ(player.read("labelPrice") + " " + player.read("labelBought"), "10 11000");
    EXPECT_FALSE(player.sees("btnBatch"));
    player.tap("btnExchange");
    player.pass(0.5);
    EXPECT_EQ(last()["someKey"], RESOURCE_YOU_XI_BI);
    EXPECT_EQ(last()["buyCount"], 1);
    EXPECT_EQ(player.read("labelStone") + " " + player.read("labelGold"), "190 61000");

    // With a higher VIP level up to five at once, here as many as are left of the ten.
    model<ModelUser>().setRoleValue("buyTimes", List{7, 99});
    player.server.role().own("1.1").set("vipLv", 2);
    player.server.push("5.100", Record{{"message", 1}, {"vipLv", 2}, {"vipExp", 0}});
    player.pass(0.1);
    player.tap("btnGetMoney");
    player.pass(0.5);
    player.tap("btnBatch");
    // Ten are allowed and seven used, so 3 is offered although five at once would be permitted.
    EXPECT_EQ(player.read("labelBatch") + " " + player.read("labelBatchPrice") + " " +
                  player.read("labelBatchBought"),
              "3 120 96000");
    player.tap("btnBatchCancel");
    player.tap("btnBatch");
    player.tap("btnBatchConfirm");
    player.pass(0.2);
    EXPECT_EQ(last()["buyCount"], 3);
    EXPECT_TRUE(player.reads("(今日已兑换次数:10/10)"));
    EXPECT_FALSE(player.sees("btnBatch"));
    player.tap("btnClose");
    player.pass(0.5);

    // Nothing is left of today's stamina, but who lacks it is shown the window.
    player.tap("btnGetPhysical");
    EXPECT_TRUE(player.reads("今日购买次数用完!"));
    tell(Event::NO_ENOUGH_PHYSICAL);
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnExchange"));
}

// What the next purchase costs is only known when the last one has been answered.
TEST_F(TownTest, AnExchangeUnderWayKeepsTheNextOneWaiting) {
    player.enterTown();
    const std::string before = player.read("labelStone");
    auto buy = [&] {
        player.tap("btnGetMoney");
        player.pass(0.5);
        player.tap("btnExchange");
        player.pass(0.5);
    };
    // Answers take 12 seconds, and the two purchases are over in two, so the second one falls into
    // the wait and must send nothing.
    player.server.slowDown([] { return 12; });
    buy();
    buy();
    EXPECT_EQ(player.server.received("16.3").size(), 1u);
    EXPECT_TRUE(player.reads("(今日已兑换次数:0/2)"));
    player.pass(12);
    player.server.slowDown({});
    EXPECT_TRUE(player.reads("(今日已兑换次数:1/2)"));

    // Its answer is lost, but not the coins.
    for (const char* service : {"16.3", "2.2"}) player.server.hold(service);
    // With 16.3 and 2.2 both held, the client learns the outcome from neither. Setting buyTimes to
    // 2 plays a purchase that went through on the server; until the client hears of it, it has to
    // count as still buying.
    player.tap("btnExchange");
    player.pass(13);
    player.server.role().set("buyTimes", List{2, 0, 0, 0});
    player.tap("btnGetMoney");
    player.pass(0.5);
    EXPECT_TRUE(model<ModelExchange>().isBuying(RESOURCE_YOU_XI_BI)) << "nobody knows what the next costs";
    // First 2.2 is let go and then the late answer to 16.3; together they must end at 2 and not
    // count the purchase twice.
    for (const char* service : {"2.2", "16.3"}) player.server.release(service);
    player.pass(1);
    EXPECT_TRUE(player.reads("(今日已兑换次数:2/2)"));
    EXPECT_FALSE(model<ModelExchange>().isBuying(RESOURCE_YOU_XI_BI));
}

TEST_F(TownTest, AfterALostConnectionItShowsWhatHasChanged) {
    settle();
    Value role = someRole();
    role.set("level", 31);
    role.set("resources", List{"1:5", "2:7", "5:9"});
    role.set("openSystems", List{MODULE_GUILD});
    // The town stays open and is given the whole role anew; labels and the newly opened sect must
    // follow without entering the scene again.
    model<ModelUser>().takeRole(role);
    player.pass(1.5);
    EXPECT_EQ(player.read("labelLevel") + " " + player.read("labelStone") + " " + player.read("labelGold"),
              "31 5 7");
    player.tap("build_8");
    EXPECT_EQ(opened, Names{"sect"});
}

TEST_F(TownTest, ResourcesFollowTheServer) {
    settle();
    auto push = [&](int code, int amount, int type) {
        // The cvalue is the new amount, not the difference: 130 makes the label read 130/82.
        model<ModelUser>().onResourceChange(
            Record{{"message", 1},
                   {"changes", List{Record{{"code", code}, {"cvalue", amount}}}},
                   {"changeType", type}});
        player.pass(0.7);
    };
    const auto next = [] {
        const auto& user = model<ModelUser>();
        return user.getRecovery(RESOURCE_TI_LI).untilNext(user.getServerTime());
    };
    EXPECT_NEAR(next(), 200, 20);
    push(RESOURCE_TI_LI, 130, 1001);
    EXPECT_EQ(player.read("labelPower"), "130/82");
    EXPECT_EQ(next(), 0);
    // Falling from 130 to 60 crosses the limit of 82, so a full interval of 360 seconds begins and
    // the 200 of the start no longer count.
    push(RESOURCE_TI_LI, 60, 1001);
    EXPECT_NEAR(next(), 360, 20);
    EXPECT_TRUE(player.read("labelPowerNext").starts_with("0"));
    push(RESOURCE_YOU_XI_BI, 99999, 1001);
    EXPECT_EQ(player.read("labelGold"), "99999");
}

TEST(Recovery, KnowsWhenTheNextPointsCome) {
    const struct {
        const char* what;
        double max, before, after;
        bool isStep;
        double next, untilFull;
    } cases[] = {
        {"a step that leaves three missing", 100, 96, 97, true, 1360, 1080},
        {"a step that leaves one missing", 100, 98, 99, true, 1360, 360},
        {"the last step", 100, 99, 100, true, 0, 0},
        {"spent from full", 100, 100, 90, false, 1360, 3600},
        {"spent from more than full", 100, 120, 99, false, 1360, 360},
        {"spent from less: the step that has begun goes on", 100, 50, 40, false, 1100, 21340},
        {"won, but not enough", 100, 50, 97, false, 1100, 820},
        {"filled beyond full", 100, 50, 120, false, 0, 0},
        {"filled up exactly", 100, 50, 100, false, 1100, 0},
    };
    for (auto& [what, max, before, after, isStep, next, untilFull] : cases) {
        // The next point is due at 1100 and now is 1000. One point comes in 360 seconds, so a new
        // interval ends at 1360. Spending from 50 to 40 keeps 1100: 60 points are missing, the
        // first in 100 seconds and 59 more at 360 each, 21340 together. Filled to exactly 100,
        // next keeps its time though nothing is left to wait for; beyond full it becomes 0.
        Recovery recovery{1100};
        const Recovery::Pace pace{max, 1, 360};
        recovery.change(1000, before, after, pace, isStep);
        EXPECT_EQ(recovery.next, next) << what;
        EXPECT_EQ(recovery.untilFull(1000, after, pace), untilFull) << what;
    }
}
