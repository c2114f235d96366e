#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/entry/guild_enter_view.h"
#include "game/sect/grounds/guild_scene.h"
#include "game/sect/hall/guild_view.h"
#include "game/sect/marks.h"
#include "game/sect/model_guild.h"
#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "localserver/growth.h"
#include "localserver/sect.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {

constexpr const char *FOUNDER = "小满", *FRIEND = "阿蛮";
// Sects that are there from the beginning: one that takes in everybody, and one whose officers decide.
constexpr int OPEN_SECT = 503, REVIEWING_SECT = 501;

class SectTest : public testing::Test {
protected:
    // Bosses are challenged by day.
    SectTest() { player.passUntilHour(12); }
    // Somebody who may found a sect, with five partners who can strike.
    void addRole(const std::string& account, int sect = 0) {
        player.server.centre.addAccount(account, Player::PASSWORD);
        player.server.addRole(account, Record{{"name", account},
                                              {"level", 32},
                                              {"storyIndex", 5},
                                              {"guideString", "99:1"},
                                              {"needGuide", 0},
                                              {"agencyKey", sect}});
        strengthen(player.server.role(account));
    }
    static void strengthen(Role& role) {
        role.give("1:1:2000#1:2:100000");
        int place = 1;
        for (int base : {1, 201, 205, 116, 111}) {
            if (role.partner(base).isNothing()) role.give("3:" + std::to_string(base) + ":1");
            Value grown = grownPartner(base, 32, 6);
            const Value partner = role.partner(base);
            for (const char* own : {"id", "skills", "equips"}) grown.set(own, partner[own]);
            grown.set("position", place++);
            role.partnerChanged(partner["id"], grown);
        }
    }
    // Two players on one machine, one after the other. `prepare` has tables and pictures of its own.
    void playAs(const std::string& account, const std::function<void()>& prepare = {}) {
        player.start();
        // The one before is remembered.
        player.pass(0.5);
        if (player.sees("btnSwitch")) player.tap("btnSwitch");
        player.write("inputAccount", account);
        player.write("inputPwd", Player::PASSWORD);
        player.tap("btnLogin");
        player.tap("btnClose");
        if (prepare) prepare();
        player.tap("btnEnterGame");
        player.passUntil("the town stands", [this] { return player.sees("layerRoleInfo"); });
        player.pass(0.5);
        openSect();
    }
    void openSect() {
        app().rooms.find(MODULE_GUILD)->open();
        player.pass(1);
    }
    void tap(const std::string& name) {
        player.tap(name);
        player.pass(1);
    }
    // One of several widgets of that name: the one that stands in that row of a list.
    void tapInRow(const std::string& list, int row, const std::string& name) {
        const Node& node = *dynamic_cast<ListView&>(player.look(list)).getItem(row)->find(name);
        player.tap(node.toScreen()({node.getSize().width / 2, node.getSize().height / 2}));
        player.pass(1);
    }
    void tapInFirstRow(const std::string& list, const std::string& name) { tapInRow(list, 0, name); }
    void confirm() { tap("btnConfirm"); }
    // The result reads so, and closes.
    void fight(const std::string& brings = "造成伤害") {
        player.tap("btnChanglle");
        player.passUntil("the battle runs", [this] { return player.sees("btnSkip"); });
        player.pass(0.5);
        player.tap("btnSkip");
        player.passUntil("its result is there", [this] { return player.sees("hpLabel"); });
        EXPECT_TRUE(player.reads(brings));
        player.pass(2);
        player.tap(Vec2{20, 300});
        player.passUntil("he is back", [this] { return player.sees("btnChanglle"); });
        player.pass(1);
    }
    // Somebody else who leads that sect from now on: he has played before.
    OtherPlayer newLeader() {
        OtherPlayer leader(player.server, FRIEND, Record{{"level", 40}, {"agencyKey", OPEN_SECT}});
        strengthen(leader.role());
        leader.ask("23.0");
        return leader;
    }
    // The sect as the server has it.
    Value getSect() { return player.server.shared("sects")["list"].find("agencyKey", OPEN_SECT); }
    void strikeDown(OtherPlayer& who, int boss) {
        getSect()["bosses"].set(
            std::to_string(boss),
            Record{{"left", 1}, {"claimed", Record()}, {"receives", List()}, {"downAt", 0}});
        EXPECT_EQ(who.ask("23.14", Record{{"monsterKey", boss}})["lastValue"], 0);
        player.pass(0.5);
    }
    size_t sent(const char* service) const { return player.server.received(service).size(); }

    Player player;
};

} // namespace

TEST_F(SectTest, OneFoundsASectAndAnotherRisesInItUntilHeLeads) {
    addRole(FOUNDER);
    addRole(FRIEND);
    playAs(FOUNDER);
    tap("btnCreate");
    player.write("guildNameInput", "第9宗");
    EXPECT_TRUE(player.reads("名称中不能包含特殊字符和数字"));
    player.pass(3);
    tap("createBtn");
    EXPECT_EQ(sent("23.1"), 0u);
    player.write("guildNameInput", "山海会");
    player.write("guildNoticeInput", "看山看海看人间");
    player.tap("createBtn");
    EXPECT_TRUE(player.reads("正在进入宗门"));
    player.pass(3);
    EXPECT_TRUE(viewsManager().isOpen(GuildScene::moduleName));

    playAs(FRIEND);
    tap("btnSearch");
    player.confirm("findLabel", "山海");
    player.pass(0.5);
    tap("btnApply");
    EXPECT_TRUE(player.reads("已申请"));

    OtherPlayer other(player.server, "阿月", Record{{"level", 30}});
    for (const Value& sect : other.ask("23.2", Record{{"agencyName", "山海"}})["organizes"].items())
        other.ask("23.3", Record{{"organizeKey", sect["agencyKey"]}});
    playAs(FOUNDER);
    tap("building2");
    tap("btnApplies");
    ASSERT_EQ(model<ModelGuild>().getApplicants()[1].person.name, FRIEND);
    tapInRow("applyScrollView", 1, "btnAccept");
    // One of two at a time.
    EXPECT_EQ(model<ModelGuild>().getApplicants().front().person.name, "阿月");
    tap("btnMembers");
    tap(FRIEND);
    tap("btnPromote");
    EXPECT_TRUE(player.reads("提升为副门主?"));
    confirm();
    // The card knows that he has risen.
    tap("btnPromote");
    EXPECT_TRUE(player.reads("提升为门主?"));
    confirm();
    EXPECT_FALSE(player.sees("btnPromote"));
    EXPECT_EQ(model<ModelGuild>().getSect()->office, Office::Deputy);

    playAs(FRIEND);
    tap("building2");
    EXPECT_EQ(player.read("guildMasterNameLabel"), FRIEND);
    tap("btnMembers");
    tap(FOUNDER);
    tap("btnExpel");
    confirm();
    EXPECT_FALSE(player.reads(FOUNDER));
    EXPECT_EQ(player.server.role(FOUNDER)["agencyKey"], 0);
}

// A day isn't enough for a boss. The next one he is whole again, and both fight until he falls.
TEST_F(SectTest, ABossFallsAfterDaysAndBothOpenAChest) {
    addRole(FOUNDER, OPEN_SECT);
    addRole(FRIEND, OPEN_SECT);
    auto goToTheSecond = [this] {
        tap("building1");
        tap("btnGotoFight");
        tap("btnRight");
    };
    const int second = 7;
    auto boss = [=] { return *model<ModelGuildBoss>().getBoss(second); };

    playAs(FOUNDER);
    goToTheSecond();
    fight();
    EXPECT_EQ(player.read("fightNumLabel"), "5");
    const double left = boss().hp;
    EXPECT_LT(left, boss().maxHp);

    playAs(FRIEND);
    goToTheSecond();
    EXPECT_EQ(boss().hp, left);

    player.server.pass(24 * 3600);
    playAs(FOUNDER);
    goToTheSecond();
    EXPECT_EQ(boss().hp, boss().maxHp);
    fight();

    playAs(FRIEND);
    goToTheSecond();
    getSect()["bosses"][std::to_string(second)].set("left", 1);
    TableMetaHelper::getData(DIC_GUILDBOSS)[std::to_string(second)].set("extraSomething",
                                                                        "1:2:50000#2:7002:3#1:12:80#1:2:70");
    fight(" 50070    3   ");
    ASSERT_TRUE(boss().isDown());
    EXPECT_TRUE(player.sees("boxRed"));
    tap("btnChanglle");
    // Whoever scrolls opens none.
    player.drag({218, 480}, {218, 330}, 0.3);
    player.pass(2);
    EXPECT_EQ(sent("23.15"), 0u);
    tapInFirstRow("ScrollView", "btnOpen");
    player.pass(2);
    EXPECT_TRUE(boss().hasClaimed);

    playAs(FOUNDER);
    goToTheSecond();
    EXPECT_TRUE(player.reads("宝箱"));
    const auto opened =
        std::ranges::count_if(boss().boxes, [](const Value& box) { return !box.isNothing(); });
    EXPECT_EQ(opened, 1);
    model<ModelGuildBoss>().reqGetBossBoxData(second, 12);
    player.pass(3);
    EXPECT_TRUE(boss().hasClaimed);
    // Nobody opens two.
    model<ModelGuildBoss>().reqGetBossBoxData(second, 13);
    player.pass(1);
    EXPECT_TRUE(player.reads("你已经打开过一只宝箱了"));

    // At midnight he is back, and his chests are gone. The first tap closes what he has received.
    tap("btnChanglle");
    tap("btnChanglle");
    EXPECT_TRUE(player.reads("通关宝藏"));
    player.server.pass(24 * 3600);
    player.pass(15);
    EXPECT_FALSE(player.reads("通关宝藏"));
    EXPECT_EQ(player.read("btnChanglle"), "挑战");
}

TEST_F(SectTest, BossesAreChallengedByDayAndClaimedUntilMidnight) {
    addRole(FOUNDER, OPEN_SECT);
    player.passUntilHour(9);
    playAs(FOUNDER);
    EXPECT_EQ(model<ModelGuildBoss>().getPercent(2), 100);
    tap("building1");
    tap("btnGotoFight");
    tap("btnChanglle");
    EXPECT_TRUE(player.reads("每天10:00到21:59可以挑战首领"));
    player.passUntilHour(22);
    player.pass(15);
    model<ModelGuildBoss>().reqFightBossData(7, [](bool isAllowed) { EXPECT_FALSE(isAllowed); });
    model<ModelGuildBoss>().reqGetBossBoxData(6, 20, [](bool isAllowed) { EXPECT_TRUE(isAllowed); });
    player.pass(1);
    EXPECT_EQ(player.read("fightNumLabel"), "6");
}

// Tomorrow's chapter is settled when its window closes. At midnight the sect fights there, and nobody stands
// before yesterday's bosses any more.
TEST_F(SectTest, TheLeaderChoosesTomorrowsChapter) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    const auto& campaign = model<ModelGuildBoss>();
    ASSERT_EQ(campaign.getToday(), 2);
    tap("building1");
    tap("btnFightObj");
    tapInRow("ScrollView", 1, "CheckBox");
    EXPECT_EQ(sent("23.13"), 0u);
    tap("btnClose");
    EXPECT_EQ(sent("23.13"), 1u);
    tap("btnGotoFight");
    EXPECT_TRUE(player.sees("btnChanglle"));
    player.server.pass(24 * 3600);
    player.pass(15);
    EXPECT_EQ(campaign.getToday(), 1);
    EXPECT_FALSE(player.sees("btnChanglle"));
}

// Another member strikes the last blow while he looks at the boss, and he hears of it before he has spent a
// fight. At worst he is told so.
TEST_F(SectTest, ABossWhomOthersHaveKilledCostsNoFight) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    OtherPlayer other = newLeader();
    tap("building1");
    tap("btnGotoFight");
    tap("btnRight");
    EXPECT_FALSE(player.sees("hasFight"));
    strikeDown(other, 7);
    EXPECT_TRUE(player.sees("hasFight"));
    EXPECT_TRUE(player.sees("boxRed"));

    player.server.answer("23.14", Record{{"message", 500016}, {"lastValue", 0}});
    tap("btnRight");
    tap("btnChanglle");
    EXPECT_TRUE(player.reads("首领已经被击败了"));
    EXPECT_EQ(player.read("fightNumLabel"), "6");
}

// When a chapter is cleared the next one opens, and is tomorrow's as long as the leader hasn't chosen
// another. None is offered that the sect isn't ready for.
TEST_F(SectTest, TomorrowsChapterFollowsTheSectOrItsLeader) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    OtherPlayer leader = newLeader();
    const auto& campaign = model<ModelGuildBoss>();
    for (int boss : {7, 8, 9, 10}) strikeDown(leader, boss);
    EXPECT_EQ(campaign.getToday(), 3);
    EXPECT_EQ(campaign.getTomorrow(), 3);

    leader.ask("23.13", Record{{"sectionKey", 2}});
    Value sect = getSect();
    Sects::memberOf(sect, leader.id()).set("fights", 0);
    for (int boss : {11, 12, 13, 14, 15}) strikeDown(leader, boss);
    EXPECT_EQ(campaign.getToday(), 4);
    EXPECT_EQ(campaign.getTomorrow(), 2);

    sect.merge(Record{{"cleared", 4}, {"level", 1}});
    tap("building1");
    tap("btnFightObj");
    EXPECT_TRUE(player.reads("宗门等级2开放"));
    EXPECT_EQ(leader.ask("23.13", Record{{"sectionKey", 5}})["message"], 123017);
}

// However many the tables have.
TEST_F(SectTest, EveryChestOfTheSacrificeHasItsPlace) {
    addRole(FOUNDER, OPEN_SECT);
    const struct {
        const char* row;
        int type;
        size_t chests;
    } cases[] = {{"6", 1, 6}, {"5", 201, 4}};
    for (auto& [row, type, chests] : cases) {
        playAs(FOUNDER, [&] {
            TableMetaHelper::getData(DIC_GUILDBOX)[row].merge(Record{{"someType", type}, {"someValue", 333}});
        });
        tap("building3");
        EXPECT_EQ(player.look("boxes").getChildren().size(), chests);
        EXPECT_EQ(player.reads("333"), chests == 6);
        tap("140");
        EXPECT_TRUE(player.reads("祭祀进度未达到"));
    }
}

// The valley is as wide as its picture.
TEST_F(SectTest, TheValleyIsSeenFromEndToEnd) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER, [] {
        const std::string folder = engine().files.getWritablePath();
        std::filesystem::create_directories(folder + "res/img/guild");
        std::filesystem::copy(engine().files.find("res/scene/fight_xuegu.jpg"),
                              folder + "res/img/guild/zongmen_zhejiem_beijing.jpg");
        std::vector<std::string> paths = engine().files.getSearchPaths();
        paths.insert(paths.begin(), folder);
        engine().files.setSearchPaths(paths);
    });
    const auto& map = dynamic_cast<const ScrollView&>(player.look("mapScrollView"));
    EXPECT_EQ(map.getContent().getSize().width, 1760);
}

// They are no mark-up.
TEST_F(SectTest, TheRulesReadAsTheyAreWritten) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    TableMetaHelper::getData(DIC_ARENA_DATA)["4003"].set("content", "每天6*2次#1");
    tap("building1");
    tap("btnRule");
    EXPECT_TRUE(player.reads("每天6*2次#1"));
}

// Also in the smallest sect, and with the smallest offering.
TEST_F(SectTest, WhoOffersOpensTheThirdChest) {
    constexpr int SMALL_SECT = 507;
    addRole(FOUNDER, SMALL_SECT);
    playAs(FOUNDER);
    tap("building3");
    tap("140");
    EXPECT_EQ(sent("23.16"), 0u);
    // Reached, though it doesn't shine yet.
    const SacrificeBox& third = model<ModelSacrifice>().getBoxes()[2];
    EXPECT_TRUE(model<ModelSacrifice>().isReached(third));
    EXPECT_FALSE(model<ModelSacrifice>().shines(third));
    player.server.refuse("23.11", FAILED);
    tap("rite1");
    tap("btnSure");
    EXPECT_FALSE(player.sees("done1"));

    player.server.answer("23.11", Value());
    tap("rite1");
    tap("btnSure");
    EXPECT_TRUE(player.sees("done1"));
    EXPECT_EQ(player.read("scrificeProgressLabel"), "106");
    player.pass(2);
    tap("rite2");
    EXPECT_TRUE(player.reads("今天已经祭祀过了"));
    EXPECT_EQ(sent("23.11"), 2u);

    EXPECT_TRUE(model<ModelSacrifice>().shines(third));
    for (const char* box : {"55", "85", "105"}) {
        tap(box);
        player.pass(2);
        player.tap(Vec2{20, 300});
        player.pass(1);
    }
    EXPECT_TRUE(model<ModelSacrifice>().isClaimed(third));
    model<ModelSacrifice>().reqScrificeData();
    player.pass(1);
    EXPECT_TRUE(model<ModelSacrifice>().isClaimed(third));
}

TEST_F(SectTest, OfficersWriteNoticesAndNames) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    tap("building2");
    player.confirm("btnAmendOut", "  ");
    EXPECT_EQ(sent("23.7"), 0u);
    // What is refused comes back, and the old notice with it.
    const std::string before = player.read("LabelNoticeOut");
    player.server.refuse("23.7", FAILED);
    player.confirm("btnAmendOut", "明日比武");
    player.pass(1);
    EXPECT_EQ(player.read("LabelNoticeOut"), before);
    EXPECT_EQ(player.read("btnAmendOut"), "明日比武");

    player.server.answer("23.7", Value());
    tap("btnSet");
    tap("btnChange");
    // The tap that ends the writing of a name that is too long only shows what is left of it.
    player.tap("Image_8");
    engine().stage.getWriter()->typed("观海听涛看云起");
    player.tap("btnSure");
    player.pass(1);
    EXPECT_EQ(player.read("Image_8"), "观海听涛看云");
    EXPECT_EQ(sent("23.7"), 1u);
    player.server.hold("23.7");
    player.tap("btnSure");
    player.tap("btnSure");
    player.server.release("23.7");
    player.pass(1);
    EXPECT_EQ(player.read("Label_1_2_3"), "观海听涛看云");
    EXPECT_EQ(sent("23.7"), 2u);
}

// He leaves, or is sent away while he stands in the hall: nothing of the sect is left.
TEST_F(SectTest, WhoIsGoneForgetsTheSect) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    EXPECT_TRUE(model<SectMarks>().bosses);
    tap("building2");
    tap("btnExit");
    player.tap("btnConfirm");
    EXPECT_TRUE(player.reads("正在退出宗门"));
    player.pass(3);
    EXPECT_FALSE(viewsManager().isOpen(GuildView::moduleName));
    EXPECT_FALSE(viewsManager().isOpen(GuildScene::moduleName));
    EXPECT_FALSE(model<ModelGuild>().getSect());
    EXPECT_FALSE(model<SectMarks>().bosses);

    // He was told that it takes so long to get into one again.
    openSect();
    model<ModelGuild>().reqApplyGuildData(OPEN_SECT);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("退出宗门后，12小时才能再次加入宗门"));
    player.server.pass(12 * 3600);
    model<ModelGuild>().reqApplyGuildData(OPEN_SECT);
    player.pass(3);
    EXPECT_TRUE(player.sees("building2"));
}

TEST_F(SectTest, WhoTalksWithAMemberLeavesTheHall) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    tap("building2");
    tap("btnMembers");
    tap("贺兰舟");
    tap("btnTalk");
    EXPECT_FALSE(viewsManager().isOpen(GuildView::moduleName));
    EXPECT_TRUE(player.reads("贺兰舟"));
}

// The leader sends him away while he reads about another member, and is asked something. What he has done
// that day he has done, also where he is let in again.
TEST_F(SectTest, WhoIsSentAwayIsToldAndEverythingOfTheSectCloses) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    tap("building3");
    tap("rite1");
    tap("btnSure");
    tap("btnClose");
    tap("building2");
    tap("btnMembers");
    tap("贺兰舟");
    tap("btnExpel");
    EXPECT_TRUE(player.sees("btnConfirm"));
    OtherPlayer leader = newLeader();
    const Value own = player.server.role(FOUNDER)["id"];
    EXPECT_EQ(leader.ask("23.9", Record{{"memberKey", own}})["message"], 1);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("您已被逐出宗门"));
    for (const char* gone : {"btnConfirm", "btnTalk", "btnMembers", "building2"})
        EXPECT_FALSE(player.sees(gone)) << gone;
    // Once more is no more than that.
    EXPECT_EQ(leader.ask("23.9", Record{{"memberKey", own}})["message"], 123014);

    openSect();
    model<ModelGuild>().reqApplyGuildData(OPEN_SECT);
    player.pass(3);
    tap("building3");
    EXPECT_TRUE(player.sees("done1"));
}

// Offices change hands while he is in the hall: he has what belongs to his as soon as he looks at the
// members.
TEST_F(SectTest, ANewOfficeBringsItsButtonsAndTakesThem) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    OtherPlayer other = newLeader();
    const Value own = player.server.role(FOUNDER)["id"];
    tap("building2");
    EXPECT_EQ(player.read("guildMasterNameLabel"), FRIEND);
    other.ask("23.7", Record{{"modifyType", 1}, {"content", "今晚比武"}});
    player.pass(16);
    EXPECT_EQ(player.read("LabelNoticeOut"), "今晚比武");
    tap("btnSet");
    EXPECT_EQ(other.ask("23.8", Record{{"memberKey", own}, {"doType", 2}})["message"], 1);
    // What isn't his any more is refused with its reason, and closes.
    tap("btnChange");
    player.write("Image_8", "山海会");
    tap("btnSure");
    EXPECT_TRUE(player.reads("你的职位不能这样做"));
    for (const char* gone : {"Image_8", "btnChange", "btnSet", "btnApplies"})
        EXPECT_FALSE(player.sees(gone)) << gone;

    other.ask("23.8", Record{{"memberKey", own}, {"doType", 1}});
    other.ask("23.8", Record{{"memberKey", own}, {"doType", 1}});
    tap("btnMembers");
    EXPECT_TRUE(player.sees("btnApplies"));
    tap(FRIEND);
    EXPECT_TRUE(player.sees("btnExpel"));
}

// The line breaks before the answer: nobody becomes the leader because he is raised once more.
TEST_F(SectTest, AnOfficeInDoubtIsNotRaisedAgain) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    tap("building2");
    tap("btnMembers");
    tap("叶听潮");
    tap("btnPromote");
    player.server.slowDown([] { return 12; });
    confirm();
    player.server.slowDown({});
    player.server.cut();
    player.pass(0.1);
    tap("btnPromote");
    EXPECT_FALSE(player.reads("提升为"));
    player.pass(5);
    tap("btnPromote");
    EXPECT_TRUE(player.reads("提升为门主?"));
}

// The client has given up when the answer comes: he is out all the same.
TEST_F(SectTest, WhoLeavesWithoutAnAnswerHasLeft) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    tap("building2");
    player.server.hold("23.10");
    tap("btnExit");
    player.tap("btnConfirm");
    player.pass(60);
    EXPECT_TRUE(viewsManager().isOpen(GuildView::moduleName));
    player.server.release("23.10");
    player.pass(3);
    EXPECT_FALSE(viewsManager().isOpen(GuildScene::moduleName));
    openSect();
    EXPECT_TRUE(player.sees("btnJoin"));
}

// The answer takes long. Where he still waits for it he is led in.
TEST_F(SectTest, ASlowServerLetsHimInAndOut) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    player.server.slowDown([] { return 12; });
    tap("btnCreate");
    player.write("guildNameInput", "山海会");
    tap("createBtn");
    player.pass(15);
    EXPECT_TRUE(player.sees("building2"));
    player.pass(60);
    tap("building2");
    tap("btnExit");
    confirm();
    EXPECT_FALSE(player.reads("正在退出宗门"));
    player.passUntil("he is out", [this] { return player.reads("正在退出宗门"); });
    player.pass(3);
    EXPECT_FALSE(viewsManager().isOpen(GuildScene::moduleName));
    EXPECT_EQ(sent("23.1") + sent("23.10"), 2u);
}

// The answer comes when he has long left the window: the next time he is led to the hall.
TEST_F(SectTest, ASectThatIsFoundedLateSurprisesNobody) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    tap("btnCreate");
    player.write("guildNameInput", "山海会");
    player.server.hold("23.1");
    player.tap("createBtn");
    player.tap("createBtn");
    tap("btnClose");
    player.server.release("23.1");
    player.pass(3);
    EXPECT_EQ(sent("23.1"), 1u);
    EXPECT_FALSE(viewsManager().isOpen(GuildScene::moduleName));
    openSect();
    EXPECT_TRUE(viewsManager().isOpen(GuildScene::moduleName));
}

// The server has founded it, and the line broke before it could say so.
TEST_F(SectTest, WhoseSectWasFoundedWithoutAnAnswerIsLedIn) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    tap("btnCreate");
    player.write("guildNameInput", "山海会");
    player.server.slowDown([] { return 5; });
    player.tap("createBtn");
    player.pass(1);
    player.server.cut();
    player.server.slowDown({});
    player.pass(15);
    EXPECT_EQ(sent("23.1"), 1u);
    EXPECT_TRUE(viewsManager().isOpen(GuildScene::moduleName));
    EXPECT_FALSE(viewsManager().isOpen(GuildEnterView::moduleName));
}

TEST_F(SectTest, NamesInTheNewsAreNoMarkUp) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    const Record joined{{"operater", "甲*乙#ff0000"}, {"targeter", ""}, {"doType", 2}, {"createTime", 0}};
    player.server.answer("23.19", Record{{"organizeNews", List{joined}}});
    tap("building2");
    tap("btnDynamic");
    EXPECT_TRUE(player.reads("甲*乙#ff0000加入了宗门"));
}

// Which sect it is he is told when its windows are open already.
TEST_F(SectTest, WhoHasJustJoinedReadsItsNewsAndTakesItsRewards) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    player.server.hold("23.0");
    model<ModelGuild>().reqApplyGuildData(OPEN_SECT);
    player.pass(3);
    tap("building2");
    tap("btnDynamic");
    app().rooms.find(MODULE_SHOP_GUILD)->open();
    player.pass(1);
    tap("btnAward");
    auto canBuy = [this] {
        for (int i = 0; const Node* row = dynamic_cast<ListView&>(player.look("awardPanel")).getItem(i); i++)
            if (row->find<Widget>("btnBuy")->isTouchEnabled()) return true;
        return false;
    };
    EXPECT_FALSE(canBuy());
    player.server.release("23.0");
    player.pass(1);
    EXPECT_TRUE(canBuy());
    tap("btnClose");
    EXPECT_TRUE(player.reads(std::string(FOUNDER) + "加入了宗门"));
}

TEST_F(SectTest, AWindowDoesNotWaitForWhatTheGroundsAsk) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    tap("btnBack");
    const size_t before = player.server.received().size();
    player.server.slowDown([] { return 3; });
    openSect();
    tap("building2");
    tap("btnRank");
    player.pass(7);
    EXPECT_TRUE(player.reads("我的排名")) << "after the two answers before its own";
    const auto asked = player.server.received();
    auto placeOf = [&](const char* service) {
        return std::ranges::find(asked.begin() + static_cast<long>(before), asked.end(), service,
                                 &LocalServer::Request::service);
    };
    EXPECT_LT(placeOf("23.2"), placeOf("23.12"));
}

// They look again every few seconds, and whoever reads or taps just then isn't disturbed.
TEST_F(SectTest, ListsKeepStillUntilSomethingHappens) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    auto keepsStill = [this] {
        const Weak<Node> row = dynamic_cast<ListView&>(player.look("ScrollView")).getItem(0);
        player.pass(16);
        return static_cast<bool>(row);
    };
    tap("building1");
    EXPECT_TRUE(keepsStill());
    tap("btnClose");
    tap("building2");
    tap("btnDynamic");
    EXPECT_TRUE(keepsStill());
}

TEST_F(SectTest, AnApplicationWaitsForAnOfficer) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    model<ModelGuild>().reqApplyGuildData(REVIEWING_SECT);
    player.pass(1);
    EXPECT_EQ(model<ModelUser>().getSect(), 0);
    player.pass(25);
    EXPECT_NE(model<ModelUser>().getSect(), 0);
    // He goes on with what he was doing.
    EXPECT_TRUE(player.sees("btnCreate"));
    EXPECT_FALSE(viewsManager().isOpen(GuildScene::moduleName));
    // At once he sees what waits there, also in a shop where he has never been, and until he leaves.
    EXPECT_TRUE(model<SectMarks>().shop);
    EXPECT_TRUE(getModuleOperateState(MODULE_GUILD));
    // Whoever applies once more is led to where he belongs.
    model<ModelGuild>().reqApplyGuildData(REVIEWING_SECT);
    player.pass(3);
    EXPECT_TRUE(viewsManager().isOpen(GuildScene::moduleName));
    model<ModelGuild>().reqExitGuildData();
    player.pass(1);
    EXPECT_FALSE(getModuleOperateState(MODULE_GUILD));
}

// He waits for one sect and founds another: he has only that.
TEST_F(SectTest, WhoFoundsASectWaitsForNone) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    model<ModelGuild>().reqApplyGuildData(REVIEWING_SECT);
    player.pass(1);
    model<ModelGuild>().reqCreateData("山海会", "");
    player.pass(30);
    EXPECT_EQ(model<ModelGuild>().getSect()->name, "山海会");
    const Value other = player.server.shared("sects")["list"].find("agencyKey", REVIEWING_SECT);
    for (const char* list : {"members", "applies"})
        EXPECT_TRUE(other[list].find("roleKey", player.server.role(FOUNDER)["id"]).isNothing()) << list;
}

// Whatever else is refused, only one answer says that he has no sect.
TEST_F(SectTest, ARefusalThrowsNobodyOutOfHisSect) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    for (const auto& [code, isIn] : {std::pair{FAILED, true}, {123005, false}}) {
        for (const char* service : {"23.6", "23.0"}) player.server.refuse(service, code);
        model<ModelGuild>().reqSetChangeData(true, 40);
        player.pass(1);
        EXPECT_EQ(viewsManager().isOpen(GuildScene::moduleName), isIn) << code;
        EXPECT_EQ(model<ModelGuild>().getSect() != nullptr, isIn) << code;
    }
}

// He isn't in a sect because the server has nothing to tell of one, however it says so. Nobody hears why
// that question was refused.
TEST_F(SectTest, WhoIsRefusedStaysWithoutASect) {
    addRole(FOUNDER);
    playAs(FOUNDER);
    player.server.refuse("23.3", FAILED);
    for (const Value& answer : {Value(Record{{"members", 0}}), Value(Record{{"message", 123005}})}) {
        player.server.answer("23.0", answer);
        model<ModelGuild>().reqApplyGuildData(OPEN_SECT);
        player.pass(1);
        EXPECT_FALSE(player.reads("你现在没有宗门"));
        EXPECT_EQ(model<ModelUser>().getSect(), 0);
        EXPECT_TRUE(player.sees("btnJoin"));
    }
}

// What the server says of the campaign counts, whatever was known before.
TEST_F(SectTest, TheCampaignIsAsTheServerTellsIt) {
    addRole(FOUNDER, OPEN_SECT);
    playAs(FOUNDER);
    auto& campaign = model<ModelGuildBoss>();
    auto tell = [&](double first, double other, const char* cleared, int today = 1, int chest = 4) {
        const Value receives = List{Record{{"index", chest}, {"soemthing", "1:2:5"}}};
        player.server.answer(
            "23.12",
            Record{
                {"firstKey", today},
                {"secondKey", 1},
                {"fithtCount", 6},
                {"sections", cleared},
                {"victorys", ""},
                {"harmdetails", List()},
                {"monsters",
                 List{Record{{"monsterKey", 1}, {"lastValue", first}, {"bossBox", 0}, {"receives", receives}},
                      Record{{"monsterKey", 2}, {"lastValue", other}, {"bossBox", 3}}}}});
        campaign.reqGuildFightData();
        player.pass(0.5);
    };
    tell(0, 1000, "1:3:2");
    EXPECT_EQ(campaign.getHighest(), 3);
    EXPECT_TRUE(campaign.getBoss(1)->hasChest());
    EXPECT_EQ(campaign.getBoss(2)->hp, 1000);
    EXPECT_TRUE(campaign.checkGuildFightBoxRed());
    EXPECT_FALSE(campaign.checkGuildFightBossRed());
    // Whom it doesn't name is as he was, and so is he whom a refusal names.
    player.server.answer("23.12", Record{{"firstKey", 1}});
    player.server.answer("23.14", Record{{"message", FAILED}, {"lastValue", 0}});
    campaign.reqFightBossData(2, [&](bool) { EXPECT_EQ(campaign.getBoss(2)->hp, 1000); });
    player.pass(0.5);
    EXPECT_EQ(campaign.getHighest(), 3);
    EXPECT_TRUE(campaign.getBoss(1)->hasChest());
    // Chests that nothing leads to don't call him, and those that aren't named are closed.
    tell(0, 1000, "1", 2, 7);
    EXPECT_TRUE(campaign.getBoss(1)->hasChest());
    EXPECT_FALSE(campaign.checkGuildFightBoxRed());
    EXPECT_TRUE(campaign.getBoss(1)->boxes[3].isNothing());
    EXPECT_FALSE(campaign.getBoss(1)->boxes[6].isNothing());
    // A new day: the dead are back.
    tell(-1, 500, "0");
    EXPECT_EQ(campaign.getHighest(), 0);
    EXPECT_EQ(campaign.getBoss(1)->hp, campaign.getBoss(1)->maxHp);
    EXPECT_EQ(campaign.getBoss(2)->hp, 500);
    EXPECT_FALSE(campaign.checkGuildFightBoxRed());
}

// What it has gained within its level, and what the level takes.
TEST(SectRules, ProgressCountsFromTheLevelBefore) {
    Player player;
    player.start();
    const struct {
        int level;
        double exps, done, needed;
    } cases[] = {{1, 3000, 3000, 5000}, {2, 20000, 15000, 15000}, {3, 30000, 10000, 30000}};
    for (auto& [level, exps, done, needed] : cases) {
        const auto progress = Sect{.level = level, .exps = exps}.getProgress();
        EXPECT_EQ(progress.done, done) << level;
        EXPECT_EQ(progress.needed, needed) << level;
    }
}
