#include "game/account/model_user.h"
#include "game/battle/daily_score.h"
#include "game/data/table_meta_helper.h"
#include "game/guide/model_guide.h"
#include "game/guide/small_assistant.h"
#include "game/items/fastget_view.h"
#include "game/items/first_clear_award.h"
#include "game/lineup/special_embattle_view.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "game/trials/daily/dailychallenger_view.h"
#include "game/trials/daily/model_daily.h"
#include "game/trials/hero/hero_trial_view.h"
#include "game/trials/hero/model_hero_trial.h"
#include "game/trials/hub/trial_menu_view.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
// The shared moves of both kinds of trial. The player member brings its own server, and GoogleTest
// builds a new fixture for each test, so records changed in one test don't reach the next through
// it.
class Trials : public testing::Test {
protected:
    void enter(int module, const Value& role = Player::VETERAN) {
        player.enterTown(role);
        open(module);
    }
    // Goes in by the module's room without walking there, and the second that follows gives the
    // screen time to come up. The room found is used unchecked, so the module must have one.
    void open(int module) {
        app().rooms.find(module)->open();
        player.pass(1);
    }
    // Reads the client's own count, so it shows a gain only once the client has heard of it.
    static double owned(int resource) { return model<ModelUser>().getRoleResource(resource); }
    static bool isInTown() { return viewsManager().getCurrentSceneName() == "MainScene"; }

    static std::string top() { return viewsManager().getCurrentModuleName().module; }

    // The tap is part of the condition, so it is repeated until the main scene is back, however
    // many windows the end of the fight puts in between. The last second lets the town settle
    // before anything is read from it.
    void leaveFight() {
        player.passUntil("the player is back", [&] {
            player.tap(Vec2{540, 40});
            player.pass(0.5);
            return isInTown();
        });
        player.pass(1);
    }

    // --- The daily challenge

    void challenge() {
        player.tap("btn_challenger");
        player.pass(0.5);
        player.tap("btn_challenge");
    }
    // Skips whenever the button is there, and ends with the award's number on the screen. It
    // doesn't leave the fight; that is left to the caller, who may want to read the result first.
    void watchResult() {
        player.passUntil("it is over", [&] {
            if (player.sees("btnSkip")) player.tap("btnSkip");
            return player.sees("awardNum");
        });
    }
    // Fights the boss in front, and comes back with so much more gold.
    double earnGold() {
        // The difference is taken over the whole trip, so it must be the fight alone that changes
        // the gold in between.
        const double before = owned(RESOURCE_YOU_XI_BI);
        challenge();
        watchResult();
        leaveFight();
        return owned(RESOURCE_YOU_XI_BI) - before;
    }
    // Nobody is left who could hurt anybody.
    void weaken() {
        // Only the server's partners are changed, so this must come before the fight is asked for.
        // It lasts for the rest of the test.
        for (Value partner : player.server.role().own("2.4")["partners"].items())
            partner.merge(Record{{"hp", 1}, {"attack", 1}});
    }
    // The client hears of it with the next heartbeat.
    void passDay() {
        // The server's clock jumps a whole day at once while the client lives through only twelve
        // seconds.
        player.server.pass(24 * 3600);
        player.pass(12);
    }

    // --- The hero trials

    void openLineUp(int trial, int difficulty) {
        SpecialEmbattleView::show(model<ModelHeroTrial>().getLineUp(trial, difficulty));
        player.pass(1);
    }
    // The best who may take part fight at that difficulty; true when they have won.
    bool fightHeroes(int trial, int difficulty) {
        openLineUp(trial, difficulty);
        auto& team = model<ModelEmbattle>();
        const auto& members = team.listCharacters();
        // Fills the free places with the next members in the list. With nobody placed, members[0]
        // goes to place 1, and then members[1] to place 2. A team kept from an earlier fight is
        // left as it is, because its places are already taken.
        for (int place : {1, 2, 5, 7, 9}) {
            const auto placed = static_cast<size_t>(team.numEmbattleCharacter());
            if (placed < members.size() && !std::ranges::count(members, place, &LineUpMember::position))
                team.changeEmbattle(members[placed].id, place);
            // The count of those placed is read anew in the next round, so the change needs this
            // moment to arrive; otherwise the same member would be picked again.
            player.pass(0.2);
        }
        player.tap("btnFight");
        // Either panel ends the wait, but only Panel_ui means a victory. That has to be noted
        // before leaveFight, which takes the panels away.
        player.passUntil("it is over", [&] {
            if (player.sees("btnSkip")) player.tap("btnSkip");
            return player.sees("Panel_ui") || player.sees("Button_ck");
        });
        const bool isWon = player.sees("Panel_ui");
        player.pass(3);
        leaveFight();
        return isWon;
    }
    // The trial must be in the model already, since the pointer isn't checked. Calling this again
    // after a refresh is better than keeping the reference.
    static const HeroTrial& trial(int id) { return *model<ModelHeroTrial>().getTrial(id); }

    Player player;
};
} // namespace

// --- The way there

TEST_F(Trials, TheHubLeadsToThem) {
    player.enterTown();
    player.tap("build_15");
    player.pass(1);
    EXPECT_TRUE(player.reads("等级达到18级开放"));
    EXPECT_TRUE(player.reads("暂未开放"));
    player.tap("等级达到18级开放");
    player.pass(1);
    EXPECT_EQ(top(), TrialMenuView::moduleName);
}

TEST_F(Trials, TheDailyChallengeCallsAsSoonAsItOpens) {
    // One level short of the gate at 18, so the red point must be dark at first. The gift lifts
    // the role over it while the town stays open, without a new login.
    player.enterTown(Record{{"level", 17}, {"guideString", "99:1"}, {"needGuide", 0}});
    EXPECT_FALSE(getModuleOperateState(MODULE_DAILY));
    player.server.give("1:10:100000");
    player.pass(1);
    ASSERT_TRUE(model<ModelUser>().isModuleOpen(MODULE_DAILY));
    EXPECT_TRUE(getModuleOperateState(MODULE_DAILY));
}

// A guide's number and the module that must be on top once its hand has been followed.
struct Way {
    int guide;
    const char* leadsTo;
};
class TrialGuide : public Trials, public testing::WithParamInterface<Way> {};

TEST_P(TrialGuide, LeadsThere) {
    // Guide 303, for instance, gives "7:5#303:1". The record is back to "7:5" when that guide is
    // done, which ends the tapping early; three taps are the most it gets.
    const std::string guide = "7:5#" + std::to_string(GetParam().guide) + ":1";
    player.enterTown(Record{{"needGuide", 1}, {"guideString", guide}, {"level", 40}, {"storyIndex", 12}});
    for (int taps = 0; taps < 3 && model<ModelGuide>().getRecord() != "7:5"; taps++) {
        player.passUntil("the hand points", [this] {
            // The assistant's window may lie over the hand, so it is tapped away while waiting.
            if (top() == SmallAssistant::moduleName) player.tap(Vec2{540, 430});
            return player.sees("guideLight");
        });
        player.tap("guideLight");
        player.pass(1);
    }
    EXPECT_EQ(top(), GetParam().leadsTo);
}
INSTANTIATE_TEST_SUITE_P(All, TrialGuide,
                         testing::Values(Way{303, DailychallengerExp::moduleName},
                                         Way{304, HeroTrialView::moduleName},
                                         Way{305, "game.views.hiddenfamily.HiddenFamilyView"},
                                         Way{314, "game.views.sekkokuAttack.SekkokuAttackMainView"}));

// --- The daily challenge

TEST_F(Trials, TheDailyChallengeBringsGoldEveryDay) {
    enter(MODULE_DAILY);
    EXPECT_TRUE(getModuleOperateState(MODULE_DAILY));
    const double stamina = owned(RESOURCE_TI_LI);
    // A tap brings the left one to the front.
    player.tap("金算盘钱满贯");
    player.pass(0.5);

    // The first fight is watched to its end: it tells all the time what it brings.
    const double before = owned(RESOURCE_YOU_XI_BI);
    challenge();
    player.passUntil("they fight", [&] { return player.sees("btnSkip"); });
    // Watched without skipping, but for no more than 600 half seconds, so a fight that never ends
    // fails the checks below instead of hanging the test.
    for (int i = 0; i < 600 && !player.sees("awardNum"); i++) player.pass(0.5);
    const double gain = owned(RESOURCE_YOU_XI_BI) - before;
    EXPECT_EQ(model<DailyScore>().getDtypeRewardString(), "金币:" + numberToString(gain));
    EXPECT_EQ(player.read("awardNum"), "金币x" + numberToString(gain));
    leaveFight();
    EXPECT_EQ(owned(RESOURCE_TI_LI), stamina - 10);

    // Two more fights after the watched one use up the day's three. The compiler may call the two
    // in either order, which doesn't matter to the sum.
    EXPECT_GE(gain + earnGold() + earnGold(), 200000);
    EXPECT_EQ(player.read("Label_num"), "剩余挑战次数：0");
    EXPECT_FALSE(getModuleOperateState(MODULE_DAILY));
    challenge();
    player.pass(0.5);
    EXPECT_TRUE(player.reads("今天的挑战次数已经用完"));

    // One more try is bought, which must also light the red point again.
    player.tap("btn_add1");
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(0.5);
    EXPECT_EQ(player.read("Label_num"), "剩余挑战次数：1");
    EXPECT_TRUE(getModuleOperateState(MODULE_DAILY));
    EXPECT_GT(earnGold(), 20000);

    // The new day finds the screen open.
    passDay();
    EXPECT_EQ(player.read("Label_num"), "剩余挑战次数：3");
    // The screen is renewed in place; a second child would mean that a new one was laid over the
    // old.
    EXPECT_EQ(player.look("containLayer").getChildren().size(), 1u);
}

TEST_F(Trials, WhoHitsTooSoftlyGetsTheBaseRewardAlone) {
    enter(MODULE_DAILY, Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 18}});
    weaken();
    player.tap("金算盘钱满贯");
    player.pass(0.5);
    challenge();
    watchResult();
    EXPECT_EQ(player.read("awardNum"), "金币x20000");
    EXPECT_FALSE(player.sees("extraCount"));
    leaveFight();
}

TEST_F(Trials, ADailyFightMayBeRefusedOrComeLate) {
    enter(MODULE_DAILY);
    // A refused fight must cost nothing: the count stays at three and the player stays where he
    // was.
    player.server.refuse("17.2", 3);
    challenge();
    player.pass(1);
    EXPECT_EQ(player.read("Label_num"), "剩余挑战次数：3");
    EXPECT_EQ(top(), DailychallengerView::moduleName);
}

TEST_F(Trials, ADailyFightThatComesLateCountsAllTheSame) {
    enter(MODULE_DAILY);
    player.tap("金算盘钱满贯");
    player.pass(0.5);
    // A strong fight goes first and the weakened one after it, so their gains differ and an award
    // left over from the first would be noticed.
    earnGold();
    const double before = owned(RESOURCE_YOU_XI_BI);
    weaken();
    player.server.hold("17.2");
    challenge();
    player.pass(1);
    EXPECT_TRUE(player.reads("挑战中…")) << "the window is gone";
    // With the second before it, the client waits thirteen seconds for its answer before the fight
    // is let through.
    player.pass(12);
    player.server.release("17.2");
    watchResult();
    // It isn't told of the fight before.
    EXPECT_EQ(player.read("awardNum"), "金币x" + numberToString(owned(RESOURCE_YOU_XI_BI) - before));
    leaveFight();
    EXPECT_EQ(player.read("Label_num"), "剩余挑战次数：1");
}

TEST_F(Trials, ALostPurchaseIsLookedUp) {
    enter(MODULE_DAILY);
    player.server.hold("17.3");
    model<ModelDaily>().sendDailyBuyCount();
    // The zero is written on the server alone, after the purchase has gone unanswered. The label
    // can show it only if the client asks for its state again.
    player.server.role().own("17.1").merge(Record{{"lastCount", 0}});
    player.pass(13);
    EXPECT_EQ(player.read("Label_num"), "剩余挑战次数：0");
    EXPECT_FALSE(getModuleOperateState(MODULE_DAILY));
}

TEST_F(Trials, TheNearestBossComesToTheFront) {
    enter(MODULE_DAILY);
    const struct {
        float from, to;
        int front;
    } drags[] = {{540, 545, 2}, {540, 640, 2}, {540, 740, 1}, {540, 300, 2}, {700, 100, 1}, {250, 255, 3}};
    for (auto& [from, to, front] : drags) {
        player.drag({from, 400}, {to, 400});
        player.pass(0.5);
        player.tap("btn_challenger");
        player.pass(0.5);
        // The opened window carries the number of the boss in front as its config, which tells
        // more surely than the picture who was chosen.
        auto* bands =
            dynamic_cast<BaseView*>(model<GuideManager>().getInstance(DailychallengerExp::moduleName));
        ASSERT_TRUE(bands);
        EXPECT_EQ(bands->config, front) << from << " to " << to;
        player.tap("btn_close");
        player.pass(0.5);
    }
}

// --- The hero trials

TEST_F(Trials, HeroesAreTestedOverDays) {
    enter(MODULE_HERO_TRIAL);
    const double diamonds = owned(RESOURCE_CHONG_ZHI_BI);
    ASSERT_TRUE(fightHeroes(1, 1));
    EXPECT_EQ(top(), HaremExporleFirstAward::moduleName);
    EXPECT_TRUE(player.reads("x30000"));
    player.tap("btnSure");
    player.pass(0.5);
    EXPECT_EQ(owned(RESOURCE_CHONG_ZHI_BI), diamonds + 200);

    // Once more brings the usual spoils alone.
    ASSERT_TRUE(fightHeroes(1, 1));
    EXPECT_EQ(top(), HeroTrialView::moduleName);
    EXPECT_TRUE(player.reads("今日次数: 0"));
    openLineUp(1, 1);
    player.tap("btnFight");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("今天的挑战次数已经用完"));
    player.tap("btnBack");

    passDay();
    EXPECT_FALSE(player.reads("今日次数: 0"));
    ASSERT_TRUE(fightHeroes(1, 2));
    player.tap("btnSure");
    // The server's level is one past the last difficulty beaten. A 4 therefore means that all
    // three are beaten, while the client's level stops at 3, the hardest there is. The new day
    // makes the client fetch it.
    player.server.role().own("18.0")["details"][0].set("level", 4);
    passDay();
    EXPECT_EQ(trial(1).beaten, 3);
    EXPECT_EQ(trial(1).level, 3);

    weaken();
    EXPECT_FALSE(fightHeroes(2, 1));
    // A lost fight is spent as well: one of the two is left, and nothing counts as beaten.
    EXPECT_EQ(trial(2).fights, 1);
    EXPECT_EQ(trial(2).beaten, 0);
    EXPECT_EQ(top(), HeroTrialView::moduleName);
}

// The team's level alone decides; the easier ones still have their first awards.
TEST_F(Trials, HeroesMayBeginWithTheHardest) {
    enter(MODULE_HERO_TRIAL);
    player.server.sayOtherwise([](const Service& service, Value record) {
        // Two awards of the same kind, 20 and 30, must be shown as two entries and not added up to
        // 50.
        if (service.name == "18.3") record.set("firstSomething", "1:1:20#1:1:30");
        return record;
    });
    // Winning the easiest after the hardest must not lower what is beaten, so 3 is expected both
    // times.
    for (int difficulty : {3, 1}) {
        ASSERT_TRUE(fightHeroes(1, difficulty));
        EXPECT_EQ(top(), HaremExporleFirstAward::moduleName) << difficulty;
        EXPECT_TRUE(player.reads("x20") && player.reads("x30")) << "each as it comes";
        EXPECT_EQ(trial(1).beaten, 3);
        player.tap("btnSure");
        player.pass(0.5);
    }
}

TEST_F(Trials, ADifficultyIsChosenByWhoMay) {
    enter(MODULE_HERO_TRIAL, Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 27}});
    EXPECT_TRUE(player.reads("通关进度:  28级开放"));
    player.tap("imgTitle");
    // The trial that opens at level 28 ignores the tap of a role at 27, while the one tapped next
    // by its rule does open.
    EXPECT_NE(top(), HeroTrialSel::moduleName);
    player.tap("上阵伙伴必须为4星以上");
    player.pass(0.5);
    EXPECT_EQ(top(), HeroTrialSel::moduleName);
    // Three tries for something rare are one thing with its count.
    EXPECT_TRUE(player.reads("x3"));
    player.tap("btnMid");
    EXPECT_TRUE(player.reads("队伍等级40级开启"));
    EXPECT_TRUE(player.reads("队伍经验")) << "and where a team gains it";
    EXPECT_TRUE(player.sees("lockMid"));
    // He comes back with the level.
    player.server.give("1:10:100000");
    player.pass(1);
    // The number of windows lying over the choice isn't fixed, so they are closed until it is on
    // top again.
    while (top() != HeroTrialSel::moduleName) {
        player.tap("btnClose");
        player.pass(0.5);
    }
    EXPECT_FALSE(player.sees("lockMid"));
    player.tap("btn_challenge");
    player.pass(1);
    EXPECT_TRUE(player.reads("上阵伙伴必须为4星以上"));
    // Nobody has been placed yet, so the fight is refused with a message.
    player.tap("btnFight");
    EXPECT_TRUE(player.reads("当前无伙伴上阵!"));
}

TEST_F(Trials, TheNewDayFindsADifficultyBeingChosen) {
    enter(MODULE_HERO_TRIAL);
    // The server counts fights used and the screen those left, so 2 here reads as 0 there. The
    // explicit request brings it to the client.
    for (Value trial : player.server.role().own("18.0")["details"].items()) trial.set("fights", 2);
    model<ModelHeroTrial>().reqGetBaseInfo();
    player.pass(0.5);
    player.tap("imgTitle");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("挑战次数： 0"));
    passDay();
    EXPECT_TRUE(player.reads("挑战次数： 2"));
}

TEST_F(Trials, WhatIsWonThereLeadsThere) {
    player.enterTown(Player::VETERAN);
    FastgetView::show(TableMetaHelper::getRow(DIC_PROP_COST, 8401));
    player.pass(0.5);
    player.tap("点击前往");
    player.pass(1);
    EXPECT_EQ(top(), HeroTrialView::moduleName);
}

TEST_F(Trials, TheTrialsAreAskedForOnceADayAndLevel) {
    enter(MODULE_HERO_TRIAL);
    // Counts the requests that reached the server, so a question answered from what the client
    // already knows doesn't show up.
    const auto asked = [this] { return player.server.received("18.0").size(); };
    const size_t first = asked();
    auto& heroes = model<ModelHeroTrial>();
    heroes.getBaseInfo_REQ();
    player.pass(0.5);
    EXPECT_EQ(asked(), first);
    // The level is changed in the client alone, which is enough to make its earlier answer count
    // as outdated.
    model<ModelUser>().setRoleValue("level", 61);
    heroes.getBaseInfo_REQ();
    player.pass(0.5);
    EXPECT_EQ(asked(), first + 1);

    // In whatever order they come; only an open one with fights left lights the red point.
    auto detail = [](int trial, int level, int fights, int open) {
        return Record{{"baseKey", trial}, {"level", level}, {"fights", fights}, {"open", open}};
    };
    for (int open : {0, 1}) {
        // Trials 1 and 3 have used both fights, so only trial 2 can light the point, and only in
        // the round where it is open. The list is sent as 3, 1, 2 to show that the model sorts it,
        // and the level 5 of trial 3 must come out as 3.
        player.server.answer(
            "18.0", Record{{"details", List{detail(3, 5, 2, 1), detail(1, 1, 2, 1), detail(2, 1, 0, open)}}});
        heroes.reqGetBaseInfo();
        player.pass(0.5);
        EXPECT_EQ(getModuleOperateState(MODULE_HERO_TRIAL), open == 1);
    }
    EXPECT_EQ(heroes.getTrials().front().id, 1);
    EXPECT_EQ(trial(3).level, 3);
}

TEST_F(Trials, ATeamsLostChangeIsLookedUp) {
    enter(MODULE_HERO_TRIAL);
    openLineUp(1, 1);
    auto& team = model<ModelEmbattle>();
    player.server.hold("18.2");
    team.changeEmbattle(team.listCharacters().front().id, 5);
    player.pass(13);
    // After thirteen seconds without an answer the team still counts as empty. Once the request is
    // released, opening the line-up again shows the member who was placed after all.
    EXPECT_EQ(team.numEmbattleCharacter(), 0);
    player.server.release("18.2");
    player.pass(1);
    openLineUp(1, 1);
    EXPECT_EQ(team.numEmbattleCharacter(), 1);
}
