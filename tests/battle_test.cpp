/*
 * Follows battles from the smallest part to the whole: timed scripts, the reading of reports, the
 * fight model, the local server's fights, and finally complete battles played through the user
 * interface. In the later tests a request or a push makes the server send a report under "9.100",
 * the game plays it, and FIGHT_END tells how it ended. Nothing moves by itself: passUntil and
 * player.pass drive server and engine forward. BattleTest has a Player of its own for each test,
 * but FoughtTest shares one, so its tests must close their windows and end in the town.
 */
#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/sound/audio.h"
#include "engine/widgets/text.h"
#include "game/account/level_news.h"
#include "game/account/model_user.h"
#include "game/battle/daily_score.h"
#include "game/battle/fight_controller.h"
#include "game/battle/fight_progress_bar.h"
#include "game/battle/model_fight.h"
#include "game/battle/script.h"
#include "game/data/table_meta_helper.h"
#include "game/guide/small_assistant.h"
#include "game/items/prop_show_view.h"
#include "game/partners/list/character_list_view.h"
#include "game/stage/loading_view.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "tests/support/faults.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

// --- Scripts

static Script strike(std::string& log) {
    log += "a";
    co_await 0.5;
    log += "b";
}

static Script broken(std::string& log) {
    co_await 0.1;
    log += "x";
    // The error leaves through the co_await in the calling script, where an ordinary catch gets
    // it.
    throw Error("broken step");
}

static Script stuck(std::string& log) {
    co_await until([] { return false; });
    log += "never";
}

// Both parameters are references that the coroutine uses again after each pause, so log and go
// must outlive the script.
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
        // The inner script would wait for good. After one second atMost gives it up and throws
        // here.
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
    // By now 0.7 seconds have passed. The first wait ends at 0.5, and the remaining 0.2 also cover
    // the 0.1 of the second script, so its x and the caught error come within the same call.
    EXPECT_LT(script.advance(0.3), 0) << "what one step leaves of the time counts for the next";
    EXPECT_EQ(log, "abx!");
    go = true;
    EXPECT_LT(script.advance(0.9), 0);
    // The limit of one second runs from c on: 0.9 and 0.05 stay below it, the next 0.1 goes
    // beyond. advance returns a negative number until the script has ended.
    EXPECT_LT(script.advance(0.05), 0);
    EXPECT_EQ(log, "abx!c");
    EXPECT_GE(script.advance(0.1), 0);
    EXPECT_EQ(log, "abx!cd");
}

// --- The report

static Value fighter(int number, int hp = 1000) {
    // The tens of a number are the side and the units the place: 25 stands on side 2 at position
    // 5.
    return Record{{"number", number}, {"camp", number / 10},     {"baseMemberId", 1}, {"maxHp", hp},
                  {"initHp", hp},     {"position", number % 10}, {"power", 50}};
}
// A negative value takes hit points. The elements come on top of it: -100 with {-1, 0, -2, 0, 0}
// makes -103 in all.
static Value hit(int target, double value, int kind = 0, const Value& elements = {}) {
    return Record{
        {"targeterId", target}, {"effectValue", value}, {"effectType", kind}, {"fiveValue", elements}};
}
static Value action(int executor, int type, const Value& hits, int skill = 11) {
    return Record{
        {"executorId", executor}, {"actionType", type}, {"baseSkillId", skill}, {"skillReports", hits}};
}
// The fighters are listed out of order on purpose, since the reader has to put number 11 first by
// itself.
static Value report(const Value& actions, int cause = FIGHT_REASON_JINJICHANG) {
    return Record{{"fighters", List{fighter(25), fighter(22), fighter(15), fighter(11)}},
                  {"boutReports", List{Record{{"boutIndex", 1}, {"actions", actions}}}},
                  {"fightCause", cause},
                  {"endType", 1}};
}

class BattleTest : public testing::Test {
protected:
    // The framework builds the fixture anew for each test, so no test sees the Player of another.
    BattleTest() { player.startWith(installRooms()); }
    Player player;
};

TEST_F(BattleTest, AReportNamesOnlyWhoIsThereAndCombosCountOn) {
    // No fighter has the number 99, so its hit is dropped and two of three remain. In the same way
    // the action of 77 disappears, leaving four of five.
    const Value hits = List{hit(22, -10), hit(99, -10), hit(22, -20)};
    const FightReport read(
        report(List{action(11, 2, hits), action(15, 4, List{hit(22, -5)}), action(15, 3, List{hit(22, -5)}),
                    action(77, 0, hits), action(11, 0, List{hit(22, -5)})}));
    const auto& actions = read.boutReports[0].actions;
    ASSERT_EQ(actions.size(), 4u);
    EXPECT_EQ(actions[0].skillReports.size(), 2u);
    // This is the count reached before the action. The two valid hits of the first give 2, the one
    // hit that follows makes it 3, and the action of type 0 starts again from 0.
    EXPECT_EQ(actions[1].comboMaxLast, 2);
    EXPECT_EQ(actions[2].comboMaxLast, 3);
    EXPECT_EQ(actions[3].comboMaxLast, 0);
    EXPECT_EQ(actions[0].executor->position, 1);
    EXPECT_EQ(read.fighters[0].position, 1);
}

TEST_F(BattleTest, AnEnergyBlowOnOneFighterIsACombo) {
    constexpr int WAVES = 42;
    for (int i = 0; i < 50; i++) {
        // Three actions of the same skill: a single hit, which is to be split into a combo, then a
        // dodge and a blow on two fighters, which must both stay as they are.
        const FightReport read(
            report(List{action(11, 0, List{hit(22, -100, 2, List{-1, 0, -2, 0, 0})}, WAVES),
                        action(11, 0, List{hit(22, 0, 1)}, WAVES),
                        action(11, 0, List{hit(22, -9), hit(25, -9)}, WAVES)}));
        const auto& actions = read.boutReports[0].actions;
        EXPECT_EQ(actions[0].actionType, FightAction::Type::Combo);
        EXPECT_GE(actions[0].skillReports.size(), 2u);
        double sum = 0;
        for (const Hit& one : actions[0].skillReports) {
            EXPECT_LE(one.effectValue, 0);
            sum += one.total();
        }
        EXPECT_EQ(sum, -103) << "the elements count once";
        EXPECT_EQ(actions[1].actionType, FightAction::Type::Normal) << "a dodge stays whole";
        EXPECT_EQ(actions[2].actionType, FightAction::Type::Normal);
    }
    // However strong it is.
    constexpr double STRONG = 7e12;
    double sum = 0;
    // The value is far beyond 32 bits, where parts counted in an int would overflow or change
    // their sign. Whole numbers of this size are exact in a double, so the sum may be compared
    // without tolerance.
    for (const Hit& one : split({.effectValue = -STRONG}, 5)) {
        EXPECT_LE(one.effectValue, 0);
        sum += one.effectValue;
    }
    EXPECT_EQ(sum, -STRONG);
}

TEST_F(BattleTest, ABuffGoesAfterItHasBeenShownOnceMore) {
    auto& fight = model<ModelFight>();
    fight.init(FightReport(report({})));
    // Buffs point at their target, so it is taken from the model's own data, after init has filled
    // it.
    Fighter& on = *fight.data.getFighterByNumber(22);
    const Buff late{.target = &on, .effectId = 2, .sequence = 2},
        early{.target = &on, .effectId = 1, .sequence = 1};
    // The buff that comes twice is kept once. While a buff is new it is found only under its own
    // number: 1 gives the early one, 2 the late one. Once isNew is cleared, the late one is found
    // under 1 as well.
    fight.updateBuffDatas({late, late, early}, {});
    EXPECT_EQ(fight.getBuffByTargetId(on, 1).size(), 1u);
    auto shown = fight.getBuffByTargetId(on, 2);
    ASSERT_EQ(shown.size(), 1u);
    shown[0]->isNew = false;
    EXPECT_EQ(fight.getBuffByTargetId(on, 1).size(), 2u) << "what has been shown stays";
    fight.updateBuffDatas({}, {late});
    // The removed buff survives this update because nobody has looked at it since its removal. The
    // query below shows it one last time, and the update after that takes it out, leaving 1 of 2.
    fight.updateBuffDatas({}, {});
    EXPECT_EQ(fight.getBuffByTargetId(on, 1).size(), 2u) << "it has not been seen going yet";
    fight.updateBuffDatas({}, {});
    EXPECT_EQ(fight.getBuffByTargetId(on, 1).size(), 1u);
}

TEST_F(BattleTest, TheBarOfASideEmptiesLayerByLayer) {
    auto& fight = model<ModelFight>();
    fight.init(FightReport(report({})));
    fight.totalHPMax.left = 100000; // three layers
    engine().pictures.loadSheet("ui/fight0");
    // A layer holds 33333.3 points. 50000 is one full layer and half of the second, hence x2 at
    // 50. Exactly two layers count as a full second one, not as an empty third. Any rest, however
    // small, still shows as 1 percent: 66667 is only a third of a point into the third layer. Only
    // 0 empties the bar.
    const struct {
        double now;
        const char* layer;
        float highest;
    } cases[] = {{100000, "x3", 100},          {66667, "x3", 1}, {50000, "x2", 50},
                 {100000 / 3. * 2, "x2", 100}, {1, "x1", 1},     {0, "x0", 0}};
    for (auto& [now, layer, highest] : cases) {
        SCOPED_TRACE(now);
        fight.curTotalHP.left = now;
        FightProgressBar bar(400, Camp::Left);
        std::string texts;
        float fullest = 0;
        // A std::function, because the lambda has to call itself for the children. Among the bars
        // only those with an order above 0 count, so whatever lies at 0 or below is passed over.
        std::function<void(const Node&)> read = [&](const Node& node) {
            for (auto& child : node.getChildren()) {
                if (auto* label = dynamic_cast<Label*>(child.get())) texts += label->getText() + " ";
                if (auto* one = dynamic_cast<Bar*>(child.get()); one && one->getOrder() > 0)
                    fullest = one->getPercent();
                read(*child);
            }
        };
        read(bar);
        EXPECT_EQ(texts, std::string(layer) + " " + numberToString(now) + "/100000 ");
        EXPECT_EQ(fullest, highest);
    }
}

TEST_F(BattleTest, ADailyChallengeShowsTheRewardThatIsReached) {
    auto& fight = model<ModelFight>();
    auto& score = model<DailyScore>();
    fight.init(FightReport(report({}, FIGHT_REASON_RICHANGTIAOZHAN)));
    // His team has a number of its own.
    TableMetaHelper::getData(DIC_DAILY_CHANGE_BOSS)["1"].set("npcTeamKey", 20010);
    score.setDialyChallengeNPC(1);
    EXPECT_EQ(score.getDtypeString(), "伤害:0");
    const std::string least = score.getDtypeRewardString();
    // The model keeps damage as a negative number, and the text shows it without the sign.
    fight.curTotalDamage = -2096;
    EXPECT_EQ(score.getDtypeString(), "伤害:2096");
    // The damage reaches another reward, but the label in front of the colon must stay the same.
    EXPECT_NE(score.getDtypeRewardString(), least);
    EXPECT_EQ(least.substr(0, least.find(':')),
              score.getDtypeRewardString().substr(0, score.getDtypeRewardString().find(':')));
}

// --- The local server's fights

TEST_F(BattleTest, AStrongerTeamWinsAndHitPointsAddUp) {
    const LineUp weak = npcTeam(20010), strong = npcTeam(40630);
    std::set<int> types;
    // The teams change sides every round, so a server that favours one side would be noticed.
    // isWon speaks for the left side, where the strong team stands in even rounds.
    for (int i = 0; i < 40; i++) {
        const FightOutcome outcome =
            fightOut({.cause = 1, .left = i % 2 ? weak : strong, .right = i % 2 ? strong : weak});
        EXPECT_EQ(outcome.isWon, i % 2 == 0);
        auto& fight = model<ModelFight>();
        fight.init(FightReport(outcome.report));
        for (const Bout& bout : fight.data.boutReports)
            for (const FightAction& one : bout.actions) {
                types.insert(static_cast<int>(one.actionType));
                // A report has to account for each hit point. Damage sits in three places: the
                // action's element hit, the blows themselves, and the extra value of a blow, which
                // strikes the same target once more. Leaving one out would make the sums below
                // differ.
                if (one.elementHit) fight.hurt(*one.elementHit);
                for (const Hit& blow : one.skillReports) {
                    fight.hurt(blow);
                    if (blow.extraValue != 0)
                        fight.hurt({.target = blow.target, .effectValue = blow.extraValue});
                }
            }
        // hurt() works on initHp, so after the last bout that field holds what is left, and it
        // must equal what the server counted for its survivors.
        for (auto& [camp, side] : {std::pair(1, &outcome.left), std::pair(2, &outcome.right)})
            for (const Survivor& one : *side)
                EXPECT_EQ(fight.data.getFighterByNumber(camp * 10 + one.position)->initHp, one.hp);
    }
    // Both directions matter: each of these kinds has to turn up within the forty battles, and no
    // other may.
    EXPECT_EQ(types, (std::set{0, 2, 3, 4}));
}

TEST_F(BattleTest, WhoActsAgainHasShakenOffWhatHeldHim) {
    constexpr int STUNNED = 201;
    int times = 0;
    for (int i = 0; i < 60; i++) {
        const Value report =
            fightOut({.cause = 1, .left = partnerTeam("小满", {9, 14}, 30), .right = npcTeam(40310)}).report;
        // Holds the numbers of the fighters who are stunned at the moment, and starts empty with
        // each battle.
        std::set<int> held;
        for (const Value& bout : report["boutReports"].items())
            for (const Value& one : bout["actions"].items()) {
                // The order counts. What an action clears is taken off before its executor is
                // judged, so he may shake off a stun and strike at once. What it newly inflicts is
                // added afterwards and holds from the next action on.
                for (const Value& buff : one["clearEffects"].items())
                    if (buff["effectTypeId"] == STUNNED) held.erase(buff["targeterId"].integer());
                EXPECT_TRUE(one["skillReports"].empty() || !held.contains(one["executorId"].integer()));
                for (const Value& buff : one["newlyEffects"].items())
                    if (buff["effectTypeId"] == STUNNED) {
                        held.insert(buff["targeterId"].integer());
                        times++;
                    }
            }
    }
    // Without a single stun the checks above would pass and prove nothing.
    EXPECT_GT(times, 0);
}

// --- The whole way

// Some request by which a room might ask for a battle.
static constexpr const char* ANY_REQUEST = "18.0";

// The left team belongs to the player and wins; tests swap the sides to get a defeat. The last
// number of the award is what the result later shows as 800 in moneyLabel.
static Fight victory() {
    return {.cause = FIGHT_REASON_FUBEN, .left = npcTeam(40310), .right = npcTeam(40010), .award = "1:2:800"};
}

// Time in large steps: nothing is drawn, and a battle takes a blink.
static void passUntil(Player& player, const std::function<bool()>& happened) {
    for (int i = 0; !happened(); i++) {
        // 3000 steps of 0.25 seconds are 750 seconds of game time. A failed ASSERT leaves only
        // this function, so the calling test goes on unless it checks for failures itself.
        ASSERT_LT(i, 3000) << "the battle doesn't end";
        player.server.settle();
        engine().advance(0.25);
        // Pictures are loaded in real time.
        if (!model<ModelFight>().curAction) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

TEST_F(BattleTest, ALogoutInTheMiddleDoesntBlockTheNextBattle) {
    player.start();
    model<FightController>().startFight(fightOut(victory()).report);
    passUntil(player, [&] { return player.sees("btnSpeed"); });
    // This drops the battle without its regular end. If inFight stayed set or the stage kept the
    // battle's speed, the next one would suffer from it.
    app().reset();
    player.pass(1);
    EXPECT_FALSE(model<ModelFight>().inFight);
    EXPECT_EQ(engine().stage.getTimeScale(), 1);
}

// --- What it takes into memory

TEST_F(BattleTest, OnlyWhatAFightShowsIsLoadedForIt) {
    // Wraps the actions into a report with a single bout and collects the paths to load. The set
    // removes duplicates and sorts, which is why the expected texts below are in alphabetical
    // order.
    const auto animations = [](std::vector<FightAction> actions) {
        FightReport report;
        report.boutReports.push_back({1, std::move(actions)});
        std::set<std::string> names;
        for (const PreloadEntry& entry : getPreloadData(report, "")) names.insert(entry.path);
        return names;
    };
    // A fight without actions already loads these, so they are left out of the comparison.
    const std::set<std::string> always = animations({});
    const Skill blow{.hitEff = "effect_lianji_jin", .comboEx = "orb_jin", .comboExEffect = "orb_jin_burst"};
    const Skill healing{.heals = true, .hitEff = "effect_lianji_mu", .explosionEff = "effect_lianji_tu"};
    const Buff frozen{.effectTypeId = BuffType::Bingdong};
    using Type = FightAction::Type;
    // Each case pairs an action with what it adds. A freeze brings its picture only in a combo,
    // and the orb and its burst come only when a combo's hit has an extra value. The healing skill
    // loads its explosionEff and not its hitEff, although both are set.
    const struct {
        FightAction action;
        std::string shown;
    } cases[] = {
        {{.skill = blow, .skillReports = {{}}, .newlyEffects = {frozen}}, "fight/effect_lianji_jin "},
        {{.actionType = Type::Combo, .skill = blow, .skillReports = {{}}, .newlyEffects = {frozen}},
         "commonFight/effect_lianji2_bing_bingdong commonFight/lianjiguangxiao fight/effect_lianji_jin "},
        {{.actionType = Type::Combo, .skill = blow, .skillReports = {{.extraValue = -5}}},
         "commonFight/lianjiguangxiao fight/comboEx/orb_jin fight/comboEx/orb_jin_burst "
         "fight/effect_lianji_jin "},
        {{.skill = healing, .skillReports = {{}}},
         "commonFight/dazhaoshifa_ commonFight/shouji_jiaxue fight/effect_lianji_tu "},
        {{.actionType = Type::Pursuit, .skill = blow, .skillReports = {{}}, .elementHit = Hit{}},
         "commonFight/F_zuijis commonFight/dazhaoshifa_ commonFight/effect_chufa_2 "
         "commonFight/effect_chufa_2_a fight/effect_lianji_jin "}};
    for (const auto& [action, shown] : cases) {
        std::string added;
        for (const std::string& name : animations({action}))
            if (!always.contains(name)) added += name + " ";
        EXPECT_EQ(added, shown);
    }
}

// --- What rooms add

TEST_F(BattleTest, ARoomShowsItsOwnResultAndAWindowBeforeTheNewLevel) {
    std::string happened;
    std::function<void()> closed;
    player.start();
    Rooms rooms = installRooms();
    rooms.offer(FightKind{.cause = FIGHT_REASON_RICHANGTIAOZHAN,
                          .showResult =
                              [&](const FightReport& report) {
                                  happened += "result " + report.something.text();
                                  // A room that shows its own result also has to report that it is
                                  // closed, since no common result window is there to do it.
                                  raise(Event::FIGHT_RESULT_CLOSE);
                              },
                          .before =
                              [&](const Value&, std::function<void()> go) {
                                  happened += "before; ";
                                  go();
                              }});
    rooms.offer(AfterFight{[&](const Value& end, std::function<void()> over) {
        // Keeping the callback holds everything up that comes after the fight, until the test
        // calls it. The returned value says whether this room takes charge, here decided by the
        // cause.
        closed = std::move(over);
        return end["fightCause"] == FIGHT_REASON_RICHANGTIAOZHAN;
    }});
    player.startWith(std::move(rooms));
    app().enterScene("LoginScene");
    Fight fight = victory();
    fight.cause = FIGHT_REASON_RICHANGTIAOZHAN;
    constexpr int AFTER_A_FIGHT = 1014;
    // The news of the new level is announced before the battle, yet its window must wait for the
    // end and for the room's own window: digitsLevelAfter appears only after closed() has been
    // called.
    session().get<LevelNews>().announce(Record{{"level", 5}, {"changeType", AFTER_A_FIGHT}});
    model<FightController>().startFight(fightOut(fight).report);
    passUntil(player, [&] { return closed != nullptr; });
    EXPECT_EQ(happened, "before; result 1:2:800");
    player.pass(1);
    EXPECT_FALSE(player.sees("digitsLevelAfter"));
    closed();
    player.pass(1);
    EXPECT_TRUE(player.sees("digitsLevelAfter"));
}

// --- From the town and back

class FoughtTest : public testing::Test {
protected:
    // All of them start and end in one town, and what battles show stays in memory: to load that takes longer
    // than a battle.
    static void SetUpTestSuite() {
        town = std::make_unique<Player>();
        town->enterTown();
        const FightReport any(fightOut(victory()).report);
        // The list comes from a real report, so it covers what such a battle needs. Holding the
        // frames is what keeps the pictures loaded between the tests.
        for (const PreloadEntry& entry : getPreloadData(any, "res/scene/fight_menghuancunluo.jpg"))
            pictures.push_back(engine().pictures.get(entry.imgPath));
        for (const char* shown : {"res/ui/LoadingDoor0.png", "res/ui/challenge0.png"})
            pictures.push_back(engine().pictures.get(shown));
    }
    static void TearDownTestSuite() {
        // Static members would otherwise live until the program ends. The frames go first, then
        // the player under whom they were loaded.
        pictures.clear();
        town.reset();
    }

    FoughtTest() {
        // The town outlives each test, but the callback writes into this fixture. Tying it to life
        // ends the listening together with the fixture.
        model<MessagerCenter>().listen(Event::FIGHT_END, life,
                                       [this](const Value& end) { ends.push_back(end); });
        // The battle is fought when the request arrives, with whatever fight holds then, so a test
        // may change teams, cause or award beforehand. The report is pushed before the answer is
        // returned.
        player.server.on(ANY_REQUEST, [this](const Value&) {
            player.server.push("9.100", fightOut(fight).report);
            return Record();
        });
    }
    // The leading colons are needed: without them the name would find this member instead of the
    // free function.
    void passUntil(const std::function<bool()>& happened) { ::passUntil(player, happened); }

    static inline std::unique_ptr<Player> town;
    static inline std::vector<Frame> pictures;
    Player& player = *town;
    Fight fight = victory();
    std::vector<Value> ends;
    Lifetime life;
};

TEST_F(FoughtTest, WhoAsksForABattleHearsOfItsEndInTheTown) {
    requestFight({.service = ANY_REQUEST, .cause = FIGHT_REASON_FUBEN, .asker = Record{{"point", 10001}}});
    passUntil([&] { return player.sees("btnSpeed"); });
    EXPECT_TRUE(ends.empty());
    // One that comes meanwhile is dropped, and its end is told all the same.
    player.server.push("9.100", fightOut(fight).report);
    passUntil([&] { return player.sees("moneyLabel"); });
    EXPECT_EQ(engine().stage.getTimeScale(), 1);
    player.pass(1);
    // For a short while the result takes no taps. One second after it appears this one has no
    // effect, while the same tap a second later closes it.
    player.tap(Vec2{540, 10});
    EXPECT_TRUE(player.sees("moneyLabel")) << "too soon";
    player.pass(1);
    EXPECT_EQ(player.read("moneyLabel"), "800");
    EXPECT_FALSE(player.sees("stars")) << "a hero point has none";
    player.tap(Vec2{540, 10});
    player.pass(0.5);
    EXPECT_TRUE(player.sees("layerRoleInfo"));
    // Two ends, though only one battle was seen. The one that was played comes first and carries
    // the asker. The dropped one has no asker, so nobody takes it for the battle he asked for.
    ASSERT_EQ(ends.size(), 2u);
    EXPECT_EQ(ends[0]["asker"]["point"], 10001);
    EXPECT_EQ(ends[0]["fightCause"], FIGHT_REASON_FUBEN);
    EXPECT_EQ(ends[0]["endType"], 1);
    EXPECT_FALSE(ends[0]["isDropped"].isYes());
    EXPECT_TRUE(ends[1]["isDropped"].isYes());
    EXPECT_TRUE(ends[1]["asker"].isNothing());
    for (const char* sheet : {"ui/fight0", "ui/fight1", "ui/fight2", "ui/fight3"})
        EXPECT_FALSE(engine().pictures.hasSheet(sheet)) << sheet << " stays loaded";
}

TEST_F(FoughtTest, WhatComesMeanwhileWaitsInTheTownAndTheRoomKeepsItsMusic) {
    engine().audio->playMusic("res/sound/scene/jishi.mp3");
    const std::string room = engine().audio->getMusic();
    ASSERT_FALSE(room.empty());
    requestFight({.service = ANY_REQUEST, .cause = FIGHT_REASON_FUBEN});
    passUntil([] { return viewsManager().isOpen(LoadingView::moduleName); });
    // The gift arrives while the loading view is open, between the request and the battle. Its
    // window may not show during the fight, but has to be on top once the town is back.
    player.server.push("11.101", Record{{"changeType", 1001}, {"something", "2:7001:2"}});
    passUntil([&] { return player.sees("btnSpeed"); });
    EXPECT_NE(engine().audio->getMusic(), room);
    EXPECT_NE(viewsManager().getCurrentModuleName().module, PropShowView::moduleName);
    passUntil([&] { return player.sees("moneyLabel"); });
    player.pass(3);
    player.tap(Vec2{1000, 60});
    player.pass(2);
    EXPECT_TRUE(player.sees("layerRoleInfo"));
    EXPECT_EQ(viewsManager().getCurrentModuleName().module, PropShowView::moduleName);
    EXPECT_EQ(engine().audio->getMusic(), room);
    // Closes the gift's window, because the next test starts in this same town.
    player.tap(Vec2{1000, 60});
}

TEST_F(FoughtTest, TheResultShowsWhatThisBattleHasBrought) {
    auto win = [this](const Value& gain) {
        // Captured by value, since the handler stays with the server after win has returned. The
        // gain goes out before the report, so it is already there when the result appears.
        player.server.on(ANY_REQUEST, [this, gain](const Value&) {
            if (!gain.isNothing()) player.server.push("2.103", gain);
            player.server.push("9.100", fightOut(fight).report);
            return Record();
        });
        requestFight({.service = ANY_REQUEST, .cause = FIGHT_REASON_FUBEN});
        passUntil([&] { return player.sees("moneyLabel"); });
    };
    auto leave = [this] {
        player.pass(3);
        player.tap(Vec2{1000, 60});
        player.pass(0.5);
        EXPECT_TRUE(player.sees("layerRoleInfo"));
    };
    // The total experience at which each level ends; the name hides the fixture's list of battle
    // ends here. At level 2 with ends[0] + 5 the label shows 5 out of ends[1] - ends[0].
    const auto ends = TableMetaHelper::getTeamValues();
    fight.left = partnerTeam("小满", {1, 2, 3}, 60);
    fight.award = "1:2:800#1:3:50#2:7001:2";
    // The new total is 5 into level 2, and the award says that 50 of it are fresh. Before the
    // battle the player was thus at level 1, and the label has to start there.
    win(Record{{"level", 2}, {"exps", ends[0] + 5}, {"change", 10}, {"levelup", 0}});
    EXPECT_EQ(player.read("lvLabel"), "1");
    player.pass(3);
    EXPECT_EQ(player.read("lvLabel"), "2") << "the gain is counted before the player's eyes";
    EXPECT_TRUE(player.reads("EXP+50"));
    EXPECT_EQ(player.read("moneyLabel"), "800");
    leave();

    // No gain is sent this time, so the label shows level 2 from the start and must not count the
    // earlier gain again.
    win({});
    EXPECT_EQ(player.read("lvLabel"), "2");
    EXPECT_EQ(player.read("expLabel"), "5/" + numberToString(ends[1] - ends[0])) << "an old gain is over";
    leave();

    // Nor does what the town has brought belong to a battle that the server sends by itself.
    player.server.push("2.103", Record{{"level", 2}, {"exps", ends[0] + 5}, {"change", 10}, {"levelup", 0}});
    player.server.push("9.100", fightOut(fight).report);
    passUntil([&] { return player.sees("moneyLabel"); });
    EXPECT_EQ(player.read("lvLabel"), "2");
    leave();

    const auto highest = static_cast<int>(ends.size());
    // At the highest level there is no next end to count towards, even with 60 points beyond the
    // last one, so a text takes the place of the fraction.
    win(Record{{"level", highest}, {"exps", ends.back() + 60}, {"change", 10}, {"levelup", 0}});
    EXPECT_EQ(player.read("lvLabel"), std::to_string(highest));
    EXPECT_EQ(player.read("expLabel"), "已满级");
    leave();
}

TEST_F(FoughtTest, AfterADefeatAWayLeadsOnFromTheTown) {
    std::swap(fight.left, fight.right);
    int asked = 0;
    model<MessagerCenter>().listen(Event::MODULE_GOTO, life, [&](const Value&) { asked++; });
    player.server.push("9.100", fightOut(fight).report);
    passUntil([&] { return player.sees("btnSpeed"); });
    player.server.push("11.101", Record{{"changeType", 1001}, {"something", "2:7001:2"}});
    passUntil([&] { return player.sees("Button_hb"); });
    player.pass(0.5);
    // The tables ask for nothing, and that counts.
    model<ModelUser>().setRoleValue("openSystems", List());
    player.tap("Button_xl");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("layerRoleInfo"));
    // One tap must ask for exactly one change of module, although the result closes and the town
    // returns in between.
    EXPECT_EQ(asked, 1);
    // What he was given meanwhile lies over where he goes.
    EXPECT_EQ(viewsManager().getCurrentModuleName().module, PropShowView::moduleName);
    player.pass(1);
    player.tap(Vec2{1000, 60});
    EXPECT_FALSE(viewsManager().isOpen(PropShowView::moduleName));
}

TEST_F(FoughtTest, AdviceComesBeforeTheWaysToGrowStronger) {
    constexpr int HARD_POINT = 13;
    std::swap(fight.left, fight.right);
    requestFight({.service = ANY_REQUEST,
                  .cause = FIGHT_REASON_FUBEN,
                  .asker = Record{{"point", HARD_POINT}, {"fights", -1}}});
    passUntil([&] { return viewsManager().isOpen(SmallAssistant::moduleName); });
    EXPECT_TRUE(player.sees("Button_hb")) << "over the defeat";
    // The condition does the tapping itself, once in each step, so the advice may have any number
    // of pages.
    passUntil([&] {
        player.tap(Vec2{540, 430});
        return !viewsManager().isOpen(SmallAssistant::moduleName);
    });
    player.tap("Button_hb");
    player.pass(1);
    EXPECT_EQ(viewsManager().getCurrentModuleName().module, CharacterListView::moduleName);
}

TEST_F(FoughtTest, ARefusedReplayLeavesNoMarkOnTheNextBattle) {
    int answers = 0;
    // The server has no report of this name. The request must be answered once, and what was noted
    // for a replay has to be forgotten with it.
    requestFight({.service = "9.0",
                  .fields = Record{{"reportId", "gone"}},
                  .cause = FIGHT_REASON_FUBEN,
                  .isReplay = true,
                  .answered = [&](const Value&) { answers++; }});
    player.pass(0.2);
    EXPECT_EQ(answers, 1);
    // A battle of this cause shows no result window, so it ends without a tap. Many of the tests
    // below use that.
    fight.cause = FIGHT_REASON_DEBUG;
    requestFight({.service = ANY_REQUEST, .cause = FIGHT_REASON_DEBUG});
    passUntil([&] { return ends.size() == 1; });
    EXPECT_FALSE(ends[0]["isReplay"].isYes());

    const std::string id = model<ModelFight>().data.reportId;
    // The battle just played is asked for again by its id. This time the mark has to be set, and
    // the report keeps its id.
    requestFight({.service = "9.0", .fields = Record{{"reportId", id}}, .isReplay = true});
    passUntil([&] { return ends.size() == 2; });
    EXPECT_TRUE(ends[1]["isReplay"].isYes()) << "a cause without a result is over at once";
    EXPECT_EQ(model<ModelFight>().data.reportId, id);
}

// Whatever number it comes with, and also when another battle is pushed first.
TEST_F(FoughtTest, AReplayIsKnownByWhatItShows) {
    auto watch = [] {
        requestFight(
            {.service = ANY_REQUEST, .cause = FIGHT_REASON_FUBEN, .isReplay = true, .canSkip = true});
    };
    // The server is shared and remembers the requests of earlier tests, so only the difference
    // counts.
    const size_t before = player.server.received(ANY_REQUEST).size();
    watch();
    // Until it comes, no battle of its kind is asked for.
    int refused = 0;
    requestFight({.service = ANY_REQUEST,
                  .fields = Record{{"baseKey", 1}},
                  .cause = FIGHT_REASON_FUBEN,
                  .answered = [&](const Value& answer) { refused += answer.isNothing(); }});
    EXPECT_EQ(refused, 1);
    passUntil([&] { return player.sees("btnSpeed"); });
    // The refused request was answered with nothing on this side and never reached the server.
    EXPECT_EQ(player.server.received(ANY_REQUEST).size(), before + 1);
    player.pass(1);
    player.tap("btnSkip");
    player.pass(2);
    player.tap(Vec2{540, 10});
    passUntil([&] { return ends.size() == 1; });
    EXPECT_TRUE(ends[0]["isReplay"].isYes());

    Fight other = fight;
    other.cause = FIGHT_REASON_DEBUG;
    // It is pushed ahead of the replay. A game that took the next report to arrive for the replay
    // would mark the wrong one; the cause tells them apart.
    player.server.push("9.100", fightOut(other).report);
    watch();
    passUntil([&] { return ends.size() == 3; });
    EXPECT_FALSE(ends[1]["isReplay"].isYes());
    EXPECT_TRUE(ends[2]["isReplay"].isYes());
}

TEST_F(FoughtTest, ALateReplayIsNotTheBattleThatIsAwaited) {
    fight.cause = FIGHT_REASON_DEBUG;
    player.server.hold("9.0");
    requestFight(
        {.service = "9.0", .fields = Record{{"reportId", fightOut(fight).reportId}}, .isReplay = true});
    // Longer than a request waits for its answer. The replay is given up by now, but its report
    // can still arrive.
    player.pass(13);
    player.server.hold(ANY_REQUEST);
    requestFight({.service = ANY_REQUEST, .asker = "opponent"});
    // The old replay comes in while a battle is awaited. It must be marked as a replay and must
    // not use up the asker, who belongs to the battle that follows.
    player.server.release("9.0");
    passUntil([&] { return ends.size() == 1; });
    EXPECT_TRUE(ends[0]["isReplay"].isYes());
    player.server.release(ANY_REQUEST);
    passUntil([&] { return ends.size() == 2; });
    EXPECT_EQ(ends[1]["asker"], "opponent");
}

TEST_F(FoughtTest, ALateBattleIsNotTheReplayThatWasLost) {
    fight.cause = FIGHT_REASON_DEBUG;
    const std::string id = fightOut(fight).reportId;
    player.server.hold("9.0");
    player.server.hold(ANY_REQUEST);
    requestFight({.service = "9.0", .fields = Record{{"reportId", id}}, .isReplay = true});
    player.pass(13);
    requestFight({.service = ANY_REQUEST, .asker = "opponent"});
    player.pass(13);
    // Both requests have been given up by now, and they come back in the opposite order. Each
    // report still has to find its own request: the battle gets its asker, the replay its mark.
    player.server.release(ANY_REQUEST);
    passUntil([&] { return ends.size() == 1; });
    EXPECT_EQ(ends[0]["asker"], "opponent");
    player.server.release("9.0");
    passUntil([&] { return ends.size() == 2; });
    EXPECT_TRUE(ends[1]["isReplay"].isYes());
}

TEST_F(FoughtTest, AReplayWhoseAnswerWasLostCanBeWatchedAgain) {
    fight.cause = FIGHT_REASON_DEBUG;
    const std::string id = fightOut(fight).reportId;
    auto watch = [&] {
        requestFight({.service = "9.0", .fields = Record{{"reportId", id}}, .isReplay = true});
    };
    player.server.hold("9.0");
    watch();
    player.pass(0.2);
    // The connection breaks before the held answer is released, so that answer is lost. The replay
    // must not count as awaited for ever, or the second watch would be refused.
    player.server.cut();
    player.server.release("9.0");
    player.pass(5);
    watch();
    passUntil([&] { return ends.size() == 1; });
    // Long enough for any request still waiting to run out. Neither a second replay nor a late end
    // may turn up.
    player.pass(12);
    EXPECT_EQ(ends.size(), 1u) << "nothing is awaited any more";
}

TEST_F(FoughtTest, ARoomLooksAgainWhenOnlyTheServerKnows) {
    fight.cause = FIGHT_REASON_DEBUG;
    int looks = 0, given = 0;
    auto challenge = [&] {
        requestFight({.service = ANY_REQUEST,
                      .cause = FIGHT_REASON_DEBUG,
                      .asker = "opponent",
                      .answered = [&](const Value& answer) { given += answer.isNothing(); },
                      .lookAgain = life.guard([&] { looks++; })});
    };
    player.server.hold(ANY_REQUEST);
    challenge();
    // Refused at once, because the first is still open. Nothing was sent for it, so there is no
    // reason to look again.
    challenge();
    EXPECT_EQ(given, 1) << "one is fought at a time";
    EXPECT_EQ(looks, 0);
    player.pass(13);
    // Now the first has gone unanswered too. Whether it was fought is known only to the server, so
    // besides the empty answer the room is told to look again.
    EXPECT_EQ(given, 2);
    EXPECT_EQ(looks, 1);
    // The battle comes all the same, and the room knows it.
    player.server.release(ANY_REQUEST);
    passUntil([&] { return ends.size() == 1; });
    EXPECT_EQ(ends[0]["asker"], "opponent");
    EXPECT_GT(looks, 1);

    // One that nobody here has asked for.
    looks = 0;
    player.server.push("9.100", fightOut(fight).report);
    passUntil([&] { return ends.size() == 2; });
    // Nobody asked for this battle, yet it may have changed what the room shows, so the room looks
    // again, and just once.
    EXPECT_EQ(looks, 1);
}

TEST_F(FoughtTest, AFingerOnABuffReadsWhatItDoes) {
    const Value told = fightOut(fight).report, first = told["boutReports"][0]["actions"][0];
    const Value buff = TableMetaHelper::getData(DIC_FIGHT_SKILL_BUFF).fields()[0].value;
    // Copying first, which is const, gives a handle on the same record that can be changed. The
    // buff therefore ends up in told, which is pushed below, and lies on the fighter who acts
    // first.
    Value(first).set("newlyEffects", List{Record{{"targeterId", first["executorId"]},
                                                 {"effectId", buff["id"]},
                                                 {"effectTypeId", buff["effectType"]},
                                                 {"sequence", 1},
                                                 {"effectValue", 7}}});
    player.server.push("9.100", told);
    bool isRead = false;
    // The text has to be read between touch and release, while the finger is down. The buff may
    // not be there yet, so each step tries again, and the result window ends the search if it
    // never shows.
    passUntil([&] {
        constexpr Vec2 FIRST_BUFF{82, 448};
        engine().stage.touchBegan(FIRST_BUFF);
        engine().advance(0.2);
        isRead |= player.reads(formatWithParamsEx(buff["details"], Value(7)));
        engine().stage.touchEnded(FIRST_BUFF);
        return isRead || player.sees("moneyLabel");
    });
    EXPECT_TRUE(isRead);
    passUntil([&] { return player.sees("moneyLabel"); });
    player.pass(2);
    player.tap(Vec2{540, 10});
    player.pass(0.5);
}

TEST_F(FoughtTest, SpeedAndSkipHaveTheirConditions) {
    // The steps are the speeds expected after each tap. At level 9 the speed stays at 1, at level
    // 20 it alternates between 2 and 1, and the third speed needs level 38 or a vipLv of 4. Each
    // row ends at 1 again.
    const struct {
        int level, vip;
        std::vector<int> steps;
    } cases[] = {{9, 0, {1, 1}}, {20, 0, {2, 1}}, {20, 4, {2, 3, 1}}, {38, 0, {2, 3, 1}}};
    auto& user = model<ModelUser>();
    for (auto& [level, vip, steps] : cases) {
        SCOPED_TRACE(level);
        user.setRoleValue("level", level);
        user.setUserValue("vipLv", vip);
        player.server.push("9.100", fightOut(fight).report);
        passUntil([&] { return player.sees("btnSpeed"); });
        player.pass(1.5);
        EXPECT_FALSE(player.sees("btnSkip"));
        for (int step : steps) {
            player.tap("btnSpeed");
            EXPECT_EQ(model<ModelFight>().fightSpeedStep, step);
        }
        passUntil([&] { return player.sees("moneyLabel"); });
        player.pass(2);
        player.tap(Vec2{540, 10});
        player.pass(0.5);
    }
    user.setUserValue("vipLv", 10);
    player.server.push("9.100", fightOut(fight).report);
    passUntil([&] { return player.sees("btnSpeed"); });
    player.pass(0.5);
    player.tap("btnSkip");
    player.pass(2);
    EXPECT_TRUE(player.sees("moneyLabel"));
    // Skipping goes straight to the result, so no action may be running underneath it.
    EXPECT_FALSE(model<ModelFight>().curAction) << "the battle begins behind its result";
    player.tap(Vec2{540, 10});
    player.pass(0.5);
    EXPECT_FALSE(model<ModelFight>().inFight);
}

TEST_F(FoughtTest, AFingerOnSkipAsTheBattleEndsComesTooLate) {
    constexpr Vec2 SKIP{573, 40};
    auto own = [this](const char* tickets) {
        player.server.push("11.100", Record{{"changes", List{std::string("98:7124:98:") + tickets}}});
    };
    own("1");
    // An earlier test may have left a higher vipLv in the shared town. With 0, the single ticket
    // is what makes the button appear.
    model<ModelUser>().setUserValue("vipLv", 0);
    player.server.push("9.100", fightOut(fight).report);
    passUntil([&] { return player.sees("btnSkip"); });
    player.pass(1);
    engine().stage.touchBegan(SKIP);
    passUntil([&] { return player.sees("moneyLabel"); });
    // The finger went down during the battle and is lifted over the result. A ticket spent now
    // would buy nothing, so the request "11.4" must not be sent.
    engine().stage.touchEnded(SKIP);
    player.pass(2);
    EXPECT_TRUE(player.server.received("11.4").empty());
    // Takes the ticket away again, since later tests in this town would otherwise find the skip
    // button.
    own("0");
    player.tap(Vec2{540, 10});
    player.pass(0.5);
}

// Turns values of a report into others at random, as a server that has lost its mind would.
static void spoil(Value& value, int percent) {
    if (value.isList())
        for (Value& item : value.list()) spoil(item, percent);
    else if (value.isRecord()) {
        // The record is built anew because setting a field to nothing removes it, which must not
        // happen while the fields are being walked through. A field spoilt into nothing is thus
        // missing altogether. Records and lists themselves stay; only the single values in them
        // change.
        Value spoilt = Record();
        for (const Value::Entry& field : value.fields()) {
            Value changed = field.value;
            spoil(changed, percent);
            spoilt.set(field.name(), changed);
        }
        value = spoilt;
    } else if (randomWhole(1, 100) <= percent)
        value = std::array<Value, 5>{Value(), -1, randomWhole(0, 30), 1e9,
                                     "?"}[static_cast<size_t>(randomWhole(0, 4))];
}

// ZQ_BATTLES=10000 plays as many.
TEST_F(FoughtTest, EveryBattleEnds) {
    const char* given = std::getenv("ZQ_BATTLES");
    const size_t battles = given ? std::stoul(given) : 20;
    fight.cause = FIGHT_REASON_DEBUG;
    for (size_t i = 1; i <= battles; i++) {
        // A copy of its own, because spoiling changes lists in place and would otherwise reach
        // whoever else holds the report.
        Value sent = fightOut(fight).report.copy();
        // The first five battles stay whole. After that about 2 of 100 values are spoilt.
        if (i > 5) spoil(sent, 2);
        // Set after the spoiling, which may have hit the cause as well. Any cause with a result
        // window would wait for a tap that nobody makes here.
        sent.set("fightCause", FIGHT_REASON_DEBUG);
        player.server.push("9.100", sent);
        // Equality also demands that each battle ends just once: a second end would carry the
        // count past i.
        passUntil([&] { return ends.size() == i; });
        // Only then does the driver free what nothing shows any more.
        engine().draw();
        // A battle that never ends makes only passUntil return. Stopping here keeps the remaining
        // rounds from waiting through all their steps as well.
        ASSERT_FALSE(HasFailure());
    }
    // Spoilt reports may well cause complaints. What counts here is only that each battle comes to
    // its end.
    expectAnyFaults();
}
