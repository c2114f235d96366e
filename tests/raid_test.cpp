/*
 * Plays the raid on the valley's strongholds through a simulated player and server, then checks
 * the rules for teams and awards on their own. The fixture enters the town, empties the server's
 * list of captures and people, reloads the client and opens the valley. From there the tests tap
 * nodes by name or text, let time pass and compare the screen, the models and the requests the
 * server has received. Effects of a request are checked after some time has passed, because
 * answers arrive only then. The tests on RaidPartners and sumAwards need neither player nor
 * screen.
 */
#include "engine/scene/sprite.h"
#include "game/account/model_user.h"
#include "game/friends/model_friend.h"
#include "game/lineup/embattle_view.h"
#include "game/partners/model_role.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/red_point.h"
#include "game/raid/valley/sekkoku_attack_main_view.h"
#include "game/raid/valley/sekkoku_attack_map.h"
#include "game/raid/valley/sekkoku_attack_strong_hold_cell.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
constexpr double HOUR = 3600, DAY = 24 * HOUR;

// Somebody strong who has never been in the valley.
class Raid : public testing::Test {
protected:
    // The town comes first, because only then is there a role on the server whose lists can be
    // emptied. The reload makes the client take over the empty lists before the valley is opened,
    // so each test starts with nothing held.
    Raid() {
        player.enterTown(Player::VETERAN);
        for (const char* field : {"captures", "peoples"}) player.server.role().own("22.0").set(field, List());
        raid().reload();
        enter();
    }
    // Goes in by the module's number and not by a button, so it needs nothing but a standing town.
    // The second that passes lets the view open.
    void enter() {
        raise(Event::MODULE_GOTO, Record{{"moduleId", MODULE_SEKKOKU}});
        player.pass(1);
    }
    // The program is closed for so long, and started again.
    void stayAway(double seconds) {
        // The server's time moves on before the new client has run for a moment, so it meets
        // everything that happened meanwhile in one go. The valley has to be entered anew, since
        // the restart leads only to the town.
        player.start();
        player.server.pass(seconds);
        // His account logs in by itself.
        player.pass(4);
        player.tap("btnClose");
        player.tap("btnEnterGame");
        player.passUntil("the town stands", [&] { return player.sees("layerRoleInfo"); });
        player.pass(1);
        enter();
    }
    // Unlike stayAway, this keeps the client running with its views open, so it shows what the
    // player notices without logging in again.
    void wait(double seconds) {
        player.server.pass(seconds);
        // The client's clock follows the heartbeat.
        player.pass(15);
    }
    // Taps the stronghold over that name.
    void open(const std::string& name) {
        // The point lies in the label's own coordinates, in the middle of its width and 70 above
        // its lower edge, and is converted to the screen. The name must be the text shown at that
        // moment: "Lv.20 迎客亭" before the stronghold is won, "迎客亭" afterwards.
        const Node& label = player.look(name);
        player.tap(label.toScreen()({label.getSize().width / 2, 70}));
        player.pass(1);
    }
    // Goes through a whole fight, from the stronghold's window to the main scene. Each wait has a
    // condition instead of a fixed time, so it also works when answers are slow.
    void attack(const std::string& name) {
        open(name);
        player.tap("btnFight");
        player.passUntil("they fight", [&] { return player.sees("btnSkip"); });
        player.tap("btnSkip");
        // The fight may end in either of two windows, and either one ends the wait. The tap near
        // the lower edge then closes it.
        player.passUntil("it is over", [&] { return player.sees("Panel_ui") || player.sees("moneyLabel"); });
        player.pass(3);
        player.tap(Vec2{540, 40});
        player.passUntil("the player is back",
                         [&] { return viewsManager().getCurrentSceneName() == "MainScene"; });
    }
    static ModelSekkokuAttack& raid() { return model<ModelSekkokuAttack>(); }
    // Counts from 0 in the list of characters and throws if there are fewer. The value is the
    // character's id, which the raid uses as heroKey.
    static double partner(size_t number) { return model<ModelRole>().listCharacters().at(number)->id; }
    // Asks the model on each call, so an expectation after a reload reads the new state. The
    // stronghold must be known to the model, as the pointer is followed unchecked.
    static const Capture& at(int id) { return *raid().getStrongHoldSocketDataById(id); }
    // Counts over the whole life of the server, so the tests compare with a number taken earlier.
    size_t asked(const char* service) const { return player.server.received(service).size(); }

    Player player;
};
} // namespace

TEST_F(Raid, IsTakenHeldExploredAndLostOverDays) {
    // A stronghold's label carries its level until it is held. The next one isn't shown yet,
    // because the way to it opens only with the first.
    EXPECT_TRUE(player.reads("Lv.20 迎客亭"));
    EXPECT_FALSE(player.reads("Lv.32 冰溪渡"));
    attack("Lv.20 迎客亭");
    player.pass(2);
    // Those who attacked defend it now, and the way lies open to the next.
    EXPECT_TRUE(player.reads("迎客亭"));
    // All five attackers become defenders of stronghold 1. When the same team wins stronghold 2
    // they leave it, which is why it is empty further down.
    EXPECT_EQ(model<ModelRaidTeams>().getPartners().getCaptureDefendersByBaseid(1).size(), 5u);

    // On they go, all of them.
    attack("Lv.32 冰溪渡");
    // The five travel as one group from stronghold 1 to 2, which makes one flight.
    EXPECT_EQ(model<ModelRaidTeams>().getFlights().size(), 1u);
    // As long as they march nothing opens.
    open("冰溪渡");
    EXPECT_FALSE(player.sees("btnBack"));
    player.pass(2);
    // Stronghold 1 stays his without a single defender, since stronghold 2 now lies in front of
    // it.
    EXPECT_TRUE(model<ModelRaidTeams>().getPartners().getCaptureDefendersByBaseid(1).empty());
    EXPECT_TRUE(raid().isSafeCapture(1));

    // One explores while nobody plays.
    open("冰溪渡");
    player.tap("camp");
    player.pass(1);
    // The partner is picked by the text of his combat value, so the text is built from the model
    // and not written down here.
    player.tap("战力: " + std::to_string(model<ModelRole>().getCharacter(partner(7))->combat));
    // The pass before each tap gives the window with that button time to appear.
    for (const char* button : {"btnStart", "确定"}) {
        player.pass(1);
        player.tap(button);
    }
    player.pass(1);
    EXPECT_EQ(at(2).heroKey, partner(7));
    stayAway(5 * HOUR);
    // Five hours are enough for the exploration to end. The explorer is free again, with fatherKey
    // 0, although nobody has taken the chest yet.
    EXPECT_TRUE(at(2).hasChest());
    EXPECT_EQ(model<ModelRaidTeams>().getPartners().get(partner(7)).fatherKey, 0);
    open("冰溪渡");
    player.tap("btnGet");
    player.pass(1);
    EXPECT_FALSE(at(2).isExplored);
    // Five hours of defence have left five rewards. Taking the chest leaves them alone, as they
    // are of another type.
    EXPECT_EQ(getSocketRewardByType(at(2).captureNotes, RaidIncome::Defence).size(), 5u);

    // After a day the defence has gathered all that it can. Without defenders the enemy takes it back, and
    // then the one before, which was safe behind it.
    stayAway(DAY);
    // One note an hour would make 24 in a day, but the defence stops at 12.
    EXPECT_EQ(at(2).captureNotes.size(), 12u);
    EXPECT_TRUE(raid().isShowFSRewardByFatherKey(2));
    // Place 0 takes a partner out of the team, here each defender of stronghold 2 in turn.
    for (const RaidPartner& defender : model<ModelRaidTeams>().getPartners().getCaptureDefendersByBaseid(2))
        model<ModelRaidTeams>().formation_REQ(defender.heroKey, 0, RaidTeam::Defense, 2);
    player.pass(1);
    wait(HOUR);
    // Strongholds fall one at a time from the front: an hour without defenders costs him the
    // second but not yet the first, and he gets a letter about it. Only after another day is the
    // first gone too.
    EXPECT_FALSE(raid().isMine(2));
    EXPECT_FALSE(player.server.role().own("3.4")["inboxs"].find("title", "据点失守").isNothing());
    EXPECT_TRUE(raid().isMine(1));
    EXPECT_TRUE(player.reads("Lv.32 冰溪渡"));
    stayAway(DAY);
    EXPECT_FALSE(raid().isMine(1));
    EXPECT_TRUE(player.reads("Lv.20 迎客亭"));
}

TEST_F(Raid, WhatIsWonOverASlowLineIsOpenAtOnce) {
    // The delay holds for each answer, those during the fight included.
    player.server.slowDown([] { return 12; });
    attack("Lv.20 迎客亭");
    player.pass(2);
    // The window is opened by the bare name, which is shown only once the client counts the
    // stronghold as his. The camp button must be there without a further wait for the server.
    open("迎客亭");
    EXPECT_TRUE(player.sees("camp"));
}

TEST_F(Raid, AFriendIsHelpedOnce) {
    EXPECT_TRUE(player.sees("imgRedTip"));
    player.tap("btnFriend");
    player.pass(1);
    EXPECT_TRUE(player.reads("今日还可帮好友镇压此次数:20"));
    const RaidFriend host = model<ModelRaidFriends>().getFriends().front();
    ASSERT_TRUE(host.needsHelp());
    player.tap("btnVisit");
    player.pass(1);
    EXPECT_FALSE(player.reads("今日还可帮好友镇压此次数:20"));
    const Capture* troubled = model<ModelRaidFriends>().getOtherCapturesByBassId(1);
    ASSERT_TRUE(troubled);
    EXPECT_NE(troubled->negative, Capture::None);

    // The sign above the stronghold belongs to it.
    player.tap(troubled->negative == Capture::Robbed ? "robbed" : "disheartened");
    player.pass(1);
    player.tap("btnHelp");
    player.pass(1);
    // One help takes the count from 20 to 19 and clears the trouble in the client's copy of the
    // friend's valley.
    EXPECT_EQ(model<ModelRaidFriends>().getCanHelpingCount(), 19);
    EXPECT_EQ(model<ModelRaidFriends>().getOtherCapturesByBassId(1)->negative, Capture::None);
    // The server knows it, too, and whoever is late hears so.
    RaidReply told{};
    // The second help for the same stronghold is answered with Late and costs nothing, so the
    // count stays at 19.
    model<ModelRaidFriends>().helpSomething_REQ(1, [&](RaidReply reply) { told = reply; });
    player.pass(1);
    EXPECT_EQ(told, RaidReply::Late);
    EXPECT_EQ(model<ModelRaidFriends>().getCanHelpingCount(), 19);

    // After a lost line his valley is told again, too.
    const size_t looks = asked("22.7");
    player.server.cut();
    player.pass(10);
    EXPECT_EQ(asked("22.7"), looks + 1);

    // A glance at somebody's valley leaves the one that is visited.
    model<ModelRaidFriends>().previewFriends_REQ(0, [](const Value&) {});
    player.pass(1);
    EXPECT_TRUE(model<ModelRaidFriends>().getOtherCapturesByBassId(1));

    // A valley that isn't told is nobody's.
    player.server.refuse("22.7", 3);
    // The refusal must clear the valley shown before. Otherwise the old strongholds would pass for
    // those of the one asked about now.
    model<ModelRaidFriends>().lookFriends_REQ(host.friendKey);
    player.pass(1);
    EXPECT_FALSE(model<ModelRaidFriends>().getOtherCapturesByBassId(1));
}

TEST_F(Raid, TheBestPatrolGoesByTheVipLevel) {
    // The pairs stand on both sides of each step: level 3 still gets patrol 1 and level 4 gets 2,
    // level 8 still gets 2 and level 9 gets 3.
    for (auto [vip, best] : {std::pair{0, 1}, {3, 1}, {4, 2}, {8, 2}, {9, 3}, {12, 3}}) {
        model<ModelUser>().setUserValue("vipLv", vip);
        EXPECT_EQ(RaidTables::getMaxPatrolDicRow().id, best) << vip;
    }
}

// More defenders than have room stand on pages, and a stronghold's number may be long.
TEST_F(Raid, DefendersArePagedThrough) {
    Value defenders = List();
    // This is 2^53 + 1, the first whole number a double can't hold; it would become
    // 9007199254740992. The key therefore has to travel as text from the server's answer to the
    // request for help.
    constexpr const char* NUMBER = "9007199254740993";
    for (int i = 1; i <= 8; i++) defenders.add(Record{{"baseKey", i}, {"quality", 1}});
    const double host = model<ModelRaidFriends>().getFriends().front().friendKey;
    // The answer is put in place before the visit asks for it. Its one stronghold is in trouble,
    // so that the sign and the help button appear.
    player.server.answer("22.7", Record{{"captures", List{Record{{"fatherKey", 1},
                                                                 {"roleKey", host},
                                                                 {"captureKey", NUMBER},
                                                                 {"fettle", 2},
                                                                 {"negative", 2},
                                                                 {"formations", defenders}}}}});
    player.tap("btnFriend");
    player.pass(1);
    player.tap("btnVisit");
    player.pass(1);
    player.tap("disheartened");
    player.pass(1);
    // Eight defenders make two pages. The first has no way to the left and the second none to the
    // right, so each button vanishes at its own end.
    EXPECT_FALSE(player.sees("btnLeft"));
    player.tap("btnRight");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnRight"));
    player.tap("btnLeft");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnRight"));
    player.tap("btnHelp");
    // No time passes after the tap, because the request is on record at the server as soon as it
    // is sent.
    EXPECT_EQ(player.server.received("22.4").at(0).fields["captureKey"].key(), NUMBER);
}

TEST_F(Raid, TheMapSaysWhatOpensAStronghold) {
    player.tap("attackSign");
    player.pass(1);
    EXPECT_TRUE(player.reads("进攻迎客亭"));
    player.tap("btnClose");
    player.pass(1);
    // The topmost is the last one, far behind what he holds.
    player.tap("building");
    EXPECT_TRUE(player.reads("占领断云栈后开启"));
    player.pass(3);
    // One level below the 55 that is needed. The stronghold before it is still missing too, so
    // this shows that the level is named first when both are lacking.
    model<ModelUser>().setRoleValue("level", 54);
    player.tap("building");
    EXPECT_TRUE(player.reads("队伍等级达到55级开启"));
}

TEST_F(Raid, WhatIsRefusedLeavesEverythingAsItWas) {
    const double placed = model<ModelRaidTeams>().getAllBattlePartner(RaidTeam::Attack).front().heroKey;
    const int place = model<ModelRaidTeams>().getPartners().get(placed).attackPlace;
    // Place 0 means not in the attack, so a partner who stood at 0 already would prove nothing
    // here.
    ASSERT_GT(place, 0);
    player.server.refuse("22.1", 3);
    // The change shows in the model at once, before any answer. The refusal then puts the partner
    // back at his old place.
    model<ModelRaidTeams>().formation_REQ(placed, 0, RaidTeam::Attack, 1);
    EXPECT_EQ(model<ModelRaidTeams>().getPartners().get(placed).attackPlace, 0);
    player.pass(1);
    EXPECT_EQ(model<ModelRaidTeams>().getPartners().get(placed).attackPlace, place);

    // Who was told that it is his already only asks how things stand.
    player.server.answer("22.2", Record{{"message", 2}, {"fatherKey", 1}, {"fettle", 2}});
    open("Lv.20 迎客亭");
    player.tap("btnFight");
    player.pass(1);
    EXPECT_FALSE(player.reads("非法参数"));
    EXPECT_FALSE(player.sees("btnFight"));
    open("Lv.20 迎客亭");
    EXPECT_TRUE(player.sees("btnFight"));
}

TEST_F(Raid, AnotherLineUpAttacksAsLongAsNothingIsHeld) {
    const auto placed = model<ModelRole>().getPlacedCharacters();
    const size_t before = asked("22.0");
    EmbattleView::show();
    // Two partners are taken out of the line-up while its window is open, yet the valley isn't
    // asked for again until the window closes, and then once for both.
    for (size_t i : {0, 1}) model<ModelRole>().upEmbattle_REQ(placed[i]->id, 0);
    player.pass(1);
    EXPECT_EQ(asked("22.0"), before);
    player.tap("btnClose");
    player.pass(1);
    EXPECT_EQ(asked("22.0"), before + 1);
    EXPECT_EQ(model<ModelRaidTeams>().getPartners().get(placed[0]->id).attackPlace, 0);
}

TEST_F(Raid, TheRedPointTellsOfFriendsAndOfWork) {
    const size_t before = asked("22.8");
    // The counts follow the requests: the first call asks, the first reset uses that answer up,
    // the second reset has to ask again, and losing a friend asks a third time.
    model<RaidRedPoint>().initRedPoint();
    player.pass(1);
    EXPECT_TRUE(getModuleOperateState(MODULE_SEKKOKU));
    EXPECT_EQ(asked("22.8"), before + 1);
    // What was heard serves once more.
    model<RaidRedPoint>().resetRedPoint();
    player.pass(1);
    EXPECT_EQ(asked("22.8"), before + 1);
    model<RaidRedPoint>().resetRedPoint();
    player.pass(1);
    EXPECT_EQ(asked("22.8"), before + 2);

    // Who isn't a friend any more is asked about no more.
    model<ModelFriend>().deleteFriend(model<ModelRaidFriends>().getFriends().front().friendKey);
    player.pass(1);
    EXPECT_EQ(asked("22.8"), before + 3);
    EXPECT_EQ(model<ModelRaidFriends>().getFriends().size(), 1u);

    // Without friends and without a stronghold there is nothing to tell of, and the mark goes out.
    // The stronghold won next is enough to light it, with the friends' list still empty.
    player.server.answer("22.8", Record{{"friends", List()}, {"helpCount", 0}});
    model<RaidRedPoint>().initRedPoint();
    player.pass(1);
    EXPECT_FALSE(getModuleOperateState(MODULE_SEKKOKU));
    EXPECT_FALSE(player.sees("imgRedTip"));
    attack("Lv.20 迎客亭");
    model<RaidRedPoint>().initRedPoint();
    player.pass(1);
    EXPECT_TRUE(getModuleOperateState(MODULE_SEKKOKU));

    // A defence that can gather no more is noticed while he looks on.
    int full = 0;
    // Eleven hours leave the defence one short of its 12 rewards, so nothing is raised. The
    // twelfth hour raises the event, and only once.
    raid().events.bind(ModelSekkokuAttack::UPDATE_CAPTURE_RED, [&] { full++; });
    wait(11 * HOUR);
    EXPECT_EQ(full, 0);
    wait(HOUR);
    EXPECT_EQ(full, 1);
}

// Doesn't use the Raid fixture, which would have loaded the valley already. Here the first request
// is refused before the town is entered, so the view opens with nothing to show and must fill
// itself when the reload succeeds.
TEST(RaidValley, IsThereAsSoonAsItIsTold) {
    Player player;
    player.server.refuse("22.0", 3);
    player.enterTown();
    createWithMask<SekkokuAttackMainView>();
    player.pass(1);
    EXPECT_FALSE(player.sees("building"));
    player.server.answer("22.0", Record{{"captures", List()}, {"peoples", List()}, {"helpCount", 0}});
    model<ModelSekkokuAttack>().reload();
    player.pass(1);
    EXPECT_TRUE(player.sees("building"));
}

// A picture of another size stands on the map by the same corner, and what belongs to it follows.
TEST_F(Raid, AStrongholdIsAsLargeAsItsPicture) {
    constexpr const char* SMALL = "xuegufagong_icon_jiebao2.png";
    static const Stronghold stronghold{.id = 1, .name = "亭", .imgIcon = SMALL, .at = {100, 50}};
    const auto above = std::make_shared<Node>();
    const auto cell =
        std::make_shared<SekkokuAttackStrongHoldCell>(stronghold, true, *above, [] { return true; });
    const Size size = cell->getSize();
    EXPECT_EQ(size, Sprite("#sekkokuAttack/" + stronghold.imgIcon).getSize());
    EXPECT_EQ(cell->getWidget("building").boundingBox(), (Rect{0, 0, size.width, size.height}));
    // The spot lies 40 left of the picture's right edge and 10 above its top, counted from the
    // stronghold's corner at {100, 50}. A picture of 200 by 150 would give {260, 210}.
    EXPECT_EQ(cell->getCardSpot(), (Vec2{100 + size.width - 40, 50 + size.height + 10}));
}

// It isn't scaled, and where it ends nothing of what lies below shows.
TEST_F(Raid, AMapIsCoveredByAPictureOfAnySize) {
    const auto map =
        std::make_shared<SekkokuAttackMap>(Valley{.id = 1, .map = "camp.jpg"}, true, Size{1600, 720});
    // The map's pictures are the children of its first child.
    const auto& pictures = map->getChildren().front()->getChildren();
    const Size size = Sprite("res/img/sekkokumap/camp.jpg").getSize();
    auto hasPictureAt = [&](Vec2 point) {
        return std::ranges::any_of(
            pictures, [=](const auto& picture) { return picture->boundingBox().contains(point); });
    };
    // Exactly one picture has the file's own size, with its lower left corner at {260, 0}. The
    // room beside and above it is covered by further pictures.
    EXPECT_EQ(std::ranges::count(pictures, Rect{260, 0, size.width, size.height},
                                 [](const auto& picture) { return picture->boundingBox(); }),
              1);
    // The corners are taken one unit inside the map, so that each point lies within a picture and
    // not on its border.
    for (Vec2 corner : {Vec2{1, 1}, {1, 719}, {1599, 1}, {1599, 719}}) EXPECT_TRUE(hasPictureAt(corner));
}

// --- Rules without a screen

TEST(RaidPartners, ChangePlaces) {
    // Three attack; the third also defends stronghold 1, beside the fourth.
    auto begin = [] {
        // Attackers 1 to 3 stand at the place of their own number. Partner 3 also holds place 5 at
        // stronghold 1 and partner 4 holds place 6 there, so the cases can tell apart what touches
        // the attack and what touches the defence.
        RaidPartners team;
        for (int i = 1; i <= 3; i++) team.place(i, i, RaidTeam::Attack, 0);
        team.place(3, 5, RaidTeam::Defense, 1);
        team.place(4, 6, RaidTeam::Defense, 1);
        return team;
    };
    // Who moves where, and what two partners have then: place in the attack, stronghold, place there.
    struct Standing {
        // Zero means none in each of the last three: not in the attack, at no stronghold, at no
        // place there.
        int partner, attackPlace, fatherKey, position;
    };
    struct Case {
        const char* what;
        std::function<void(RaidPartners&)> change;
        std::vector<Standing> then;
    };
    // Moving within the attack swaps: when 1 goes to place 2, partner 2 gets place 1. A newcomer
    // has no place to give, so partner 2 drops to 0 while 4 keeps his defence. The two teams are
    // otherwise independent: partner 3 loses his post at the stronghold and still attacks from
    // place 3. Exploring ends both. After a win the attackers defend at the number of their attack
    // place, so 3 moves from place 5 at stronghold 1 to place 3 at stronghold 2.
    const Case cases[] = {
        {"to a free place", [](auto& team) { team.place(1, 9, RaidTeam::Attack, 0); }, {{1, 9, 0, 0}}},
        {"to another's place",
         [](auto& team) { team.place(1, 2, RaidTeam::Attack, 0); },
         {{1, 2, 0, 0}, {2, 1, 0, 0}}},
        {"a newcomer takes a place",
         [](auto& team) { team.place(4, 2, RaidTeam::Attack, 0); },
         {{4, 2, 1, 6}, {2, 0, 0, 0}}},
        {"a defender is replaced",
         [](auto& team) { team.place(1, 5, RaidTeam::Defense, 1); },
         {{1, 1, 1, 5}, {3, 3, 0, 0}}},
        {"a defender is taken out",
         [](auto& team) { team.place(3, 0, RaidTeam::Defense, 1); },
         {{3, 3, 0, 0}, {4, 0, 1, 6}}},
        {"an explorer leaves both teams",
         [](auto& team) { team.explore(3, 2); },
         {{3, 0, 2, 0}, {4, 0, 1, 6}}},
        {"the winners stay at the places from which they attacked",
         [](auto& team) { EXPECT_EQ(team.win(2).size(), 1u); },
         {{1, 1, 2, 1}, {3, 3, 2, 3}, {4, 0, 1, 6}}},
        {"a fallen stronghold has nobody", [](auto& team) { team.fall(1); }, {{3, 3, 0, 0}, {4, 0, 0, 0}}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        // Each case gets a fresh team, so no change reaches the next one.
        RaidPartners team = begin();
        one.change(team);
        // The server's list says the same.
        for (const RaidPartners& told : {team, RaidPartners::read(team.write())})
            for (const Standing& expected : one.then) {
                // Looked up both in the changed team and in one that was written and read back, so
                // a field that gets lost on the way fails as well.
                const RaidPartner partner = told.get(expected.partner);
                EXPECT_EQ(partner.attackPlace, expected.attackPlace) << expected.partner;
                EXPECT_EQ(partner.fatherKey, expected.fatherKey) << expected.partner;
                EXPECT_EQ(partner.position, expected.position) << expected.partner;
            }
    }
}

// The order is neither that of the places, which would give 1, 5, 7, 3, nor that of the keys.
// Those from the server keep the order of its list and the newcomer goes to the end, although he
// takes place 1.
TEST(RaidPartners, DefendAStrongholdInTheServersOrder) {
    Value peoples = List();
    for (auto [heroKey, position] : {std::pair{7, 5}, {3, 9}, {5, 2}})
        peoples.add(Record{{"heroKey", heroKey}, {"fatherKey", 1}, {"fettle", 2}, {"position", position}});
    RaidPartners team = RaidPartners::read(peoples);
    team.place(1, 1, RaidTeam::Defense, 1);
    for (const RaidPartners& told : {team, RaidPartners::read(team.write())}) {
        std::vector<double> defenders;
        for (const RaidPartner& one : told.getCaptureDefendersByBaseid(1)) defenders.push_back(one.heroKey);
        EXPECT_EQ(defenders, (std::vector<double>{7, 3, 5, 1}));
    }
}

TEST(RaidAwards, AreSummedByThing) {
    // Each entry has three parts, with the amount last, and entries end with "#". The two for 7001
    // become one of 5 + 3 = 8 at the place of the first, and the closing "#" adds no empty entry.
    const Value sums = sumAwards("2:7001:5#1:2:100#2:7001:3#");
    ASSERT_EQ(sums.size(), 2u);
    EXPECT_EQ(sums[0][1], 7001);
    EXPECT_EQ(sums[0][2], 8);
    EXPECT_EQ(sums[1][2], 100);
}
