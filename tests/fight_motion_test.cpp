/*
 * Plays made-up actions on the battlefield and looks at what is left: hit points, figures,
 * numbers, icons and bars. Each test gets a new report, scene and view, while the player and the
 * loaded pictures serve the whole suite. An action has to be announced with fight.begin(),
 * together with the one that follows it, before view->play() shows it, because a coming pursuit
 * changes how the present action ends. Time moves when a test advances the engine, so tests that
 * look into the middle of an action step through it by hand, and the others leave that to play().
 */
#include "engine/base/random.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/text.h"
#include "game/battle/fight_view.h"
#include "game/battle/motion/battlefield.h"
#include "tests/support/faults.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

using Type = FightAction::Type;
using Kind = Hit::Kind;

// An ordinary skill, one in waves, one that heals, one with a close-up, that of an animal, and one with extra
// hits.
static constexpr int BLOW = 11, WAVES = 42, HEAL = 32, CLOSE_UP = 22, CLAWS = 1, ORBS = 52;

// The field alone, with five fighters a side: 11 to 15 and 21 to 25.
class FightMotionTest : public testing::Test {
protected:
    // One program for all of them, so that no figure is loaded twice.
    static void SetUpTestSuite() {
        // The player is started before the sheet is loaded, since the engine has to be running for
        // that.
        player = std::make_unique<Player>();
        player->startWith(installRooms());
        engine().pictures.loadSheet("plist/common");
    }
    static void TearDownTestSuite() { player.reset(); }

    FightMotionTest() {
        // Number 11 is the first of camp 1 and 25 the fifth of camp 2. The base members overlap, 2
        // to 6 on one side and 3 to 7 on the other, so the same figure can stand on both: 12 and
        // 21 are both member 3.
        Value fighters = List();
        for (int camp : {1, 2})
            for (int i = 1; i <= 5; i++)
                fighters.add(Record{{"number", camp * 10 + i},
                                    {"camp", camp},
                                    {"position", i},
                                    {"baseMemberId", i + camp},
                                    {"maxHp", 1000},
                                    {"initHp", 1000},
                                    {"power", 50}});
        // The model is shared by all tests, so hit points and buffs of the test before have to
        // give way to a new report before the view is built on it.
        fight.init(FightReport(Record{{"fighters", fighters}}));
        auto scene = std::make_shared<Scene>();
        engine().stage.replace(scene);
        // View and field are plain pointers into the scene that the stage now shows; they are good
        // as long as it isn't replaced.
        view = scene->add<FightView>();
        field = view->find<Battlefield>("battlefield");
    }

    Fighter& fighter(int number) { return *fight.data.getFighterByNumber(number); }
    // The value is added to the hit points: -100 takes a hundred, 50 heals. The hit points to the
    // fighter in the model, so what is booked can be read from fighter() afterwards.
    Hit hit(int target, double value = -10, Kind kind = Kind::Common, double extra = 0) {
        return {.target = &fighter(target), .effectValue = value, .effectType = kind, .extraValue = extra};
    }
    FightAction action(int executor, int skill, std::vector<Hit> hits, Type type = Type::Normal) {
        FightAction made{.actionType = type, .executor = &fighter(executor), .skill = readSkill(skill)};
        made.skillReports = std::move(hits);
        return made;
    }

    // Plays one until it is over; that other one is to follow.
    void playBefore(const FightAction* next, const FightAction& action, double step = 0.05) {
        // The next action must be known before this one is played. It is passed as a pointer, null
        // when nothing follows, and has to live until the playing is over.
        fight.begin({}, action, next);
        int ends = 0;
        // The counter stands behind the action in one sequence, so it moves when the whole action
        // has run, with everything it waits for.
        view->run(sequence(perform(view->play(action)), call([&] { ends++; })));
        // Gives up after thirty seconds of played time, which is 600 steps of 0.05, so an action
        // that hangs fails the test and doesn't block it.
        for (double passed = 0; ends == 0 && passed < 30; passed += step) engine().advance(step);
        ASSERT_EQ(ends, 1) << "the action doesn't end";
    }
    // Plays them one after the other.
    void play(const std::vector<FightAction>& actions, double step = 0.05) {
        for (size_t i = 0; i < actions.size(); i++) {
            SCOPED_TRACE("action " + std::to_string(i));
            playBefore(i + 1 < actions.size() ? &actions[i + 1] : nullptr, actions[i], step);
            // A fatal failure leaves just the function where it happens, so the rest of the list
            // has to be stopped here.
            if (HasFatalFailure()) return;
        }
    }

    static inline std::unique_ptr<Player> player;
    ModelFight& fight = model<ModelFight>();
    FightView* view;
    Battlefield* field;
};

TEST_F(FightMotionTest, EveryKindOfActionEndsWithItsHitPointsBooked) {
    // The same close-up with another picture for its name, prepared here because the table below
    // can hold finished actions only.
    FightAction nameless = action(14, CLOSE_UP, {hit(25, -100)});
    nameless.skill.textImg = "skill_22.png";
    // The cases share one fight, so losses add up from row to row. Fighter 25 loses 10 in each of
    // two pursuit cases and 100 in the close-up, which leaves 880; the next two rows bring him to
    // 780 and 700. Moving or removing a row changes the numbers below it.
    const struct {
        const char* name;
        std::vector<FightAction> actions;
        int target;
        double left;
    } cases[] = {
        {"a blow", {action(11, BLOW, {hit(22, -100)})}, 22, 900},
        {"a dodge", {action(21, BLOW, {hit(12, 0, Kind::Dodge)})}, 12, 1000},
        {"on himself", {action(11, BLOW, {hit(11, -100)})}, 11, 900},
        {"a combo", {action(13, BLOW, {hit(23, -100), hit(23, -100), hit(23, -100)}, Type::Combo)}, 23, 700},
        {"a combo of claws", {action(13, CLAWS, {hit(24, -100), hit(24, -100)}, Type::Combo)}, 24, 800},
        {"a pursuit on another target",
         {action(11, BLOW, {hit(25, -10)}), action(12, BLOW, {hit(21, -100)}, Type::Pursuit)},
         21,
         900},
        {"a pursuit on two",
         {action(11, BLOW, {hit(25, -10)}), action(12, BLOW, {hit(25, 0), hit(24, -100)}, Type::Pursuit)},
         24,
         700},
        {"a pursuit after a healing",
         {action(11, HEAL, {hit(11, 50)}),
          action(12, BLOW, {hit(14, -100), hit(14, -100)}, Type::PursuitCombo)},
         14,
         800},
        {"waves", {action(21, WAVES, {hit(13, -301), hit(15, -200)})}, 13, 699},
        {"a close-up", {action(14, CLOSE_UP, {hit(25, -100)})}, 25, 880},
        {"a close-up without a name of its own", {nameless}, 25, 780},
        {"a type that nobody knows", {action(15, BLOW, {hit(25, -80)}, static_cast<Type>(9))}, 25, 700},
    };
    for (auto& [name, actions, target, left] : cases) {
        SCOPED_TRACE(name);
        play(actions);
        EXPECT_EQ(fighter(target).initHp, left);
        if (HasFatalFailure()) return;
    }
}

TEST_F(FightMotionTest, WhoLosesHisTargetInTheMiddleOfAComboComesBack) {
    // Of 1000 hit points the second blow of 600 takes the last, so the third finds nobody. The
    // attacker must still walk back, and the ground must return to its place.
    play({action(11, BLOW, {hit(22, -600), hit(22, -600), hit(22, -600)}, Type::Combo)});
    ASSERT_TRUE(field->attacker);
    EXPECT_TRUE(field->attacker->isVisible());
    EXPECT_EQ(field->attacker->getPosition(), field->ground->getSpot(Camp::Left));
    EXPECT_EQ(field->ground->getPosition(), Vec2{});
    EXPECT_TRUE(field->defenders.empty());
}

TEST_F(FightMotionTest, AComboStrikesTwiceAlsoWhomItsFirstHitFells) {
    // The first hit takes more than he has. He is still struck a second time, and the combo ends
    // before the third.
    const FightAction combo = action(11, BLOW, {hit(22, -2000), hit(22), hit(22)}, Type::Combo);
    fight.begin({}, combo, nullptr);
    view->run(perform(view->play(combo)));
    std::set<std::string> counted;
    for (int i = 0; i < 200; i++) {
        engine().advance(0.05);
        // The counter of a combo hangs two levels below the figure that is struck. A set is
        // enough, since the same number is seen in many steps.
        for (const FightRole* target : field->defenders)
            for (const auto& part : target->getChildren())
                for (const auto& count : part->getChildren())
                    if (auto* digits = dynamic_cast<const Digits*>(count.get()))
                        counted.insert(digits->getNumber());
    }
    EXPECT_EQ(counted, (std::set<std::string>{"1", "2"}));
}

TEST_F(FightMotionTest, WhoHasStruckStaysAwayUntilThePursuitHits) {
    const FightAction blow = action(11, BLOW, {hit(22)}),
                      pursuit = action(12, BLOW, {hit(22)}, Type::Pursuit);
    // Announcing the pursuit is what keeps the attacker hidden at the end; without it he would be
    // back on the field.
    playBefore(&pursuit, blow);
    EXPECT_FALSE(field->attacker->isVisible());
    play({pursuit});
    EXPECT_TRUE(field->attacker->isVisible());
    // The pursuer is gone again, and the place of the attacker belongs to the one who struck
    // first.
    EXPECT_EQ(field->attacker->fighter.number, 11);
}

TEST_F(FightMotionTest, EachPursuitBeginsOnTheField) {
    const FightAction blow = action(11, BLOW, {hit(22)}),
                      pursuit = action(12, BLOW, {hit(22), hit(22)}, Type::PursuitCombo);
    playBefore(&pursuit, blow);
    // This pursuit has another behind it, so it has to clear away its own scene and bring back the
    // bars even though the fighting goes on.
    playBefore(&pursuit, pursuit);
    EXPECT_TRUE(field->ground->getBackground().getChildren().empty()) << "the scene of the first is gone";
    EXPECT_TRUE(view->getLayout().isVisible()) << "the bars are back";
}

TEST_F(FightMotionTest, AllWhoFallVanish) {
    // The two who fall are the first and the last of the group, with the survivor between them, so
    // taking one away mustn't pass over another.
    play({action(11, BLOW, {hit(21, -2000), hit(22, -1), hit(23, -2000)})});
    ASSERT_EQ(field->defenders.size(), 1u);
    EXPECT_EQ(field->defenders[0]->fighter.number, 22);
}

// The numbers that rise over the field: what has digits for children there.
static void findNumbers(const Node& in, std::vector<const Node*>& found) {
    for (const auto& node : in.getChildren()) {
        if (dynamic_cast<const FightRole*>(node.get()) || dynamic_cast<const Layout*>(node.get())) continue;
        const bool isNumber = std::ranges::any_of(node->getChildren(), [](const auto& part) {
            return dynamic_cast<const Digits*>(part.get()) != nullptr;
        });
        isNumber ? found.push_back(node.get()) : findNumbers(*node, found);
    }
}

// Each of them moves as if it were alone.
TEST_F(FightMotionTest, TheNumbersOfAGroupStandClearOfEachOther) {
    for (int skill : {BLOW, WAVES}) {
        std::vector<Hit> hits;
        // Six digits make the numbers wide, and five neighbours struck at once leave them the
        // least room.
        for (int target = 21; target <= 25; target++) hits.push_back(hit(target, -104160, Kind::Crit));
        const FightAction blow = action(11, skill, hits);
        fight.begin({}, blow, nullptr);
        view->run(perform(view->play(blow)));
        size_t most = 0;
        std::map<const Node*, float> begins;
        float highest = 0;
        for (int i = 0; i < 100; i++) {
            engine().advance(0.05);
            std::vector<const Node*> numbers;
            findNumbers(*view, numbers);
            most = std::max(most, numbers.size());
            for (const Node* a : numbers) {
                const float y = a->getPosition().y;
                // try_emplace keeps the height at which a number was first seen and ignores later
                // ones, so the difference is how far it has risen since.
                highest = std::max(highest, y - begins.try_emplace(a, y).first->second);
                for (const Node* b : numbers) {
                    // Numbers that are fading may cross; the rule holds between two that are both
                    // fully visible.
                    if (a == b || a->getOpacity() < 255 || b->getOpacity() < 255) continue;
                    const Rect one = a->boundingBox(), other = b->boundingBox();
                    // Two boxes stand clear when one lies wholly to the right of, left of, above
                    // or below the other; touching edges are allowed.
                    ASSERT_TRUE(one.x >= other.x + other.width || other.x >= one.x + one.width ||
                                one.y >= other.y + other.height || other.y >= one.y + one.height);
                }
            }
        }
        EXPECT_EQ(most, 5u);
        EXPECT_GT(highest, 64) << "a critical blow flies on";
    }
}

TEST_F(FightMotionTest, OnlyAGroupLeavesNoRoomForItsRage) {
    // Two targets hide the rage bar of the right side; the single target afterwards must bring it
    // back.
    play({action(11, BLOW, {hit(21), hit(22)})});
    EXPECT_FALSE(view->getWidget("progressMPBR").isVisible());
    play({action(11, CLOSE_UP, {hit(25)})});
    EXPECT_TRUE(view->getWidget("progressMPBR").isVisible());
}

TEST_F(FightMotionTest, FiguresStayForTheNextActionAndSwapTheirParts) {
    play({action(11, BLOW, {hit(22)})});
    // The figures themselves are remembered, not their numbers, so the comparison fails if they
    // are built anew for the next action.
    const FightRole *left = field->attacker, *right = field->defenders[0];
    play({action(22, BLOW, {hit(11)})});
    EXPECT_EQ(field->attacker, right);
    EXPECT_EQ(field->defenders[0], left);
}

TEST_F(FightMotionTest, ExtraHitsAndStatesFollowACombo) {
    // An orb carries what is 22 percent of its hit; two carry more, and less isn't shown. A skill needs no
    // picture for them.
    for (int skill : {ORBS, BLOW})
        for (auto [extra, left] : {std::pair(-22., 778.), std::pair(-30., 770.), std::pair(-5., 800.)}) {
            fighter(22).initHp = 1000;
            // The two hits take 200, and the extra comes on top: 22 leaves 778 and 30 leaves 770.
            // An extra of 5 is less than an orb carries and isn't booked, so 800 remain.
            play({action(11, skill, {hit(22, -100), hit(22, -100, Kind::Common, extra)}, Type::Combo)});
            EXPECT_EQ(fighter(22).initHp, left);
        }
    FightAction torn = action(11, BLOW, {hit(22)}, Type::Combo);
    torn.newlyEffects = {{.target = &fighter(22), .effectTypeId = BuffType::Baoyi}};
    FightAction frozen = torn;
    frozen.newlyEffects[0].effectTypeId = BuffType::Bingdong;
    play({torn, frozen});
    EXPECT_EQ(fighter(22).effectType, BuffType::Baoyi) << "torn clothes stay torn";
    // Whatever slows the time during these actions has to give it back, or all that follows would
    // run at the wrong speed.
    EXPECT_EQ(engine().stage.getTimeScale(), 1);
}

TEST_F(FightMotionTest, ABuffIsSeenWhenTheBlowFalls) {
    FightAction blow = action(11, BLOW, {hit(22)});
    blow.newlyEffects = {{.target = &fighter(22), .effectId = 1, .sequence = 2}};
    play({blow});
    const auto buffs = fight.getBuffByTargetId(fighter(22), 2);
    ASSERT_EQ(buffs.size(), 1u);
    // The buff comes into the model as new, and the mark is taken away when the view shows it.
    // Still being new would mean that it was never seen.
    EXPECT_FALSE(buffs[0]->isNew);
}

TEST_F(FightMotionTest, ManyBuffsStandBesideEachOtherAboveTheFormation) {
    FightAction blow = action(11, BLOW, {hit(22)});
    for (int effect = 1; effect <= 6; effect++)
        blow.newlyEffects.push_back({.target = &fighter(22), .effectId = effect, .sequence = 1});
    play({blow});
    const auto& icons = field->buffs->getChildren();
    ASSERT_EQ(icons.size(), 6u);
    // Each icon has to begin above the upper edge of the formation, also when six of them share
    // the room.
    for (const auto& icon : icons)
        EXPECT_GT(icon->boundingBox().y, view->getWidget("layerEmbattleRight").getSize().height);
}

TEST_F(FightMotionTest, ASideOfWhichNobodyIsSeenShowsNoHitPoints) {
    const auto& theirs = view->getWidget<Text>("labelHPBR");
    // Healing himself involves nobody of the other side, so its label stays empty until the blow
    // shows 22 with 900 of 1000.
    play({action(11, HEAL, {hit(11, 50)})});
    EXPECT_EQ(theirs.getText(), "");
    play({action(11, BLOW, {hit(22, -100)})});
    EXPECT_EQ(theirs.getText(), "900/1000");
}

TEST_F(FightMotionTest, NothingMovesAfterAnEarlyEnd) {
    const FightAction blow = action(11, BLOW, {hit(22, -100)});
    fight.begin({}, blow, nullptr);
    view->run(perform(view->play(blow)));
    // Long enough for the attacker to have set out, too short for the blow to fall. The end must
    // stop the action there: he stays where he is, and the hit isn't booked later.
    engine().advance(0.3);
    view->onFightEndWithoutResultShow();
    const Vec2 place = field->attacker->getPosition();
    for (int i = 0; i < 100; i++) engine().advance(0.05);
    EXPECT_EQ(field->attacker->getPosition(), place);
    EXPECT_EQ(fighter(22).initHp, 1000);
}

// He stands frozen until the pursuit comes, which may hit nobody, or somebody else.
TEST_F(FightMotionTest, WhoWasHeldForAPursuitGoesOn) {
    FightAction combo = action(11, BLOW, {hit(22), hit(22)}, Type::Combo);
    combo.newlyEffects = {{.target = &fighter(22), .effectTypeId = BuffType::Bingdong}};
    // No ordinary hits, just the one of the element, so the usual way of striking a target can't
    // be what sets the frozen one free.
    FightAction elementOnly = action(12, BLOW, {}, Type::Pursuit);
    elementOnly.elementHit = hit(22);
    for (const FightAction& pursuit : {elementOnly, action(12, BLOW, {hit(23)}, Type::Pursuit)}) {
        // In the last action the frozen fighter strikes himself, which he can do only when the ice
        // no longer holds him. The second pursuit strikes 23 and leaves him aside.
        play({combo, pursuit, action(22, BLOW, {hit(11)})});
        EXPECT_TRUE(field->effects->getChildren().empty()) << "the ice has melted";
    }
}

// ZQ_FIGHT_ACTIONS=100000 plays more of them.
TEST_F(FightMotionTest, WhateverFollowsWhateverEnds) {
    const char* wanted = std::getenv("ZQ_FIGHT_ACTIONS");
    // A text that is no number gives 0 here, and then nothing is played.
    const int count = wanted ? std::atoi(wanted) : 400;
    auto someone = [] { return randomWhole(1, 2) * 10 + randomWhole(1, 5); };
    constexpr int SKILLS[] = {BLOW, WAVES, HEAL, CLOSE_UP, CLAWS, 2, 12, 22, 52, 92, 112, 999};
    // Normal stands twice, so it is drawn two times in five.
    constexpr Type TYPES[] = {Type::Normal, Type::Normal, Type::Combo, Type::Pursuit, Type::PursuitCombo};
    for (int done = 0; done < count && !HasFatalFailure();) {
        // One fighter in ten begins without hit points, so the actions also meet executors and
        // targets who have already fallen.
        for (Fighter& one : fight.data.fighters) one.initHp = randomWhole(0, 9) ? 1000 : 0;
        std::vector<FightAction> actions;
        // A round has one to five actions. Those thrown away below are counted as well, and the
        // last round is drawn to its end, so the count can be passed by up to four.
        for (int i = randomWhole(1, 5); i > 0; i--, done++) {
            std::vector<Hit> hits;
            for (int k = randomWhole(0, 6); k > 0; k--)
                hits.push_back(hit(someone(), randomWhole(-600, 200), static_cast<Kind>(randomWhole(0, 3)),
                                   randomWhole(0, 3) ? 0 : randomWhole(-200, 0)));
            actions.push_back(action(someone(), SKILLS[randomWhole(0, std::size(SKILLS) - 1)],
                                     std::move(hits), TYPES[randomWhole(0, std::size(TYPES) - 1)]));
            // Set before the question whether the action shows anything, since an action without
            // hits can still have this one.
            if (!randomWhole(0, 4)) actions.back().elementHit = hit(someone(), -50);
            // Effects go to an action that was kept; after a removal the last one would be the
            // action before it, or there would be none.
            if (actions.back().showsNothing())
                actions.pop_back();
            else if (!randomWhole(0, 2))
                actions.back().newlyEffects = {
                    {.target = &fighter(someone()),
                     .effectTypeId = static_cast<BuffType>(randomWhole(200, 207))}};
        }
        // Steps of a quarter of a second are five times as long as usual. They save time, and more
        // events fall together into one step.
        play(actions, 0.25);
    }
    expectAnyFaults();
}
