/*
 * Plays the arena against the local server and checks three sides of it: the requests the server
 * received, the state of the model and what stands on the screen. Tests on the fixture enter the
 * town first, then challenge the first opponent of the list and watch the fight, or change the
 * server's data and see whether the client follows. Service 12.0 tells the arena's state, 12.2
 * carries a challenge and 12.100 is pushed when a rank changes. The tests of rules and duels get
 * by with a started player, and those of the ladder let teams fight without a screen.
 */
#include "game/account/model_user.h"
#include "game/arena/arena_rules.h"
#include "game/arena/duel.h"
#include "game/arena/model_competition_room.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "localserver/arena_ladder.h"
#include "localserver/arena_places.h"
#include "localserver/growth.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
// Somebody for whom the arena has opened a while ago.
class Arena : public testing::Test {
protected:
    // Opens the room directly instead of looking for its door in town. The three seconds leave
    // time for the list of opponents to arrive, which challenge() needs.
    void enter(const Value& role = Record{{"level", 14}, {"guideString", "99:1"}, {"needGuide", 0}}) {
        player.enterTown(role);
        app().rooms.in(9)->open();
        player.pass(3);
    }
    // The weakest stands first.
    void challenge() {
        // The rows have buttons of the same name, so the way goes from the opponent's name upwards
        // to the first parent that holds a btnFight: that is the one of his own row. The list must
        // not be empty, and his name has to be on the screen.
        const Node* place = &player.look(arena().getMatches().front().name);
        while (!place->find("btnFight")) place = place->getParent();
        // The point is counted from the button's own corner and turned into a place on the screen,
        // so the tap lands right wherever the row stands.
        player.tap(place->find("btnFight")->toScreen()({80, 30}));
    }
    // Waits for the skip button and not for a fixed time, since the answer to a challenge may be
    // slow. What tells the new rank is still open at the end, so that the caller can read it.
    void watchBattle() {
        player.passUntil("they fight", [this] { return player.sees("btnSkip"); });
        player.pass(0.5);
        player.tap("btnSkip");
        player.pass(2);
        player.tap(Vec2{540, 10});
        player.pass(1.5);
    }
    // Counts from the start of the test. A request whose answer is held back counts too, as it has
    // reached the server.
    size_t asked(const char* service) const { return player.server.received(service).size(); }
    static ModelCompetitionRoom& arena() { return model<ModelCompetitionRoom>(); }

    Player player;
};
} // namespace

TEST_F(Arena, AVictoryBringsARankAndCanBeSeenAgain) {
    enter(Player::VETERAN);
    // A copy, since the victory brings another list, whose front is somebody else.
    const Opponent first = arena().getMatches().front();
    const int left = arena().getFightsLeft();
    challenge();
    watchBattle();
    EXPECT_TRUE(player.reads("现在的排名"));
    player.tap("labNewRank");
    player.pass(1);
    // He was never higher.
    EXPECT_TRUE(player.reads("排名突破奖励:"));
    player.tap("btnConfirm");
    player.pass(3);
    // The winner takes the very place of the one he has beaten.
    EXPECT_EQ(arena().mySelfRank, first.location);
    EXPECT_EQ(arena().getFightsLeft(), left - 1);
    EXPECT_FALSE(player.reads(first.name)) << "the others follow";
    EXPECT_TRUE(player.reads(arena().getMatches().back().name));

    // The server has been started anew, and knows none of its reports any more.
    Value record = player.server.role().own("12.4")["records"][0];
    // The change has to reach the server's own record through this Value, or the server would
    // still know the report and the test would prove nothing.
    record.set("reportId", "gone");
    player.tap("btnBattlefield");
    player.pass(1);
    EXPECT_TRUE(player.reads("恭喜！挑战" + first.name + "胜利,排名上升至" + std::to_string(first.location)));
    player.tap("btnPlayBack");
    watchBattle();
    EXPECT_FALSE(player.reads("现在的排名")) << "that was long ago";
    EXPECT_TRUE(player.sees("btnPlayBack"));
    // Still the one from the beginning: seeing a fight again must not count as a new challenge.
    EXPECT_EQ(asked("12.2"), 1u);
}

TEST_F(Arena, AChallengeIsSentOnceAndCanBeTriedAgain) {
    enter();
    // Keeps the first challenge without an answer, so that the second tap falls into the waiting
    // time.
    player.server.hold("12.2");
    challenge();
    player.pass(0.7);
    challenge();
    EXPECT_EQ(asked("12.2"), 1u);
    EXPECT_TRUE(player.reads("挑战中…"));
    // Set before the release, so that the waiting request already meets the refusal.
    player.server.refuse("12.2", 3);
    player.server.release("12.2");
    player.pass(1);
    EXPECT_FALSE(player.reads("挑战中…"));
    challenge();
    player.pass(1);
    EXPECT_EQ(asked("12.2"), 2u);

    // Without an answer nobody knows whether it was fought: he asks.
    player.server.hold("12.2");
    const size_t before = asked("12.0");
    challenge();
    // Thirteen seconds are longer than the client waits for an answer. It then can't tell whether
    // a fight was used up, so it fetches the state with 12.0 instead of sending the challenge
    // again.
    player.pass(13);
    EXPECT_GT(asked("12.0"), before);
    challenge();
    player.pass(0.5);
    // Two from above, the one that got no answer and this last one make four. A challenge without
    // an answer must not block the button for good.
    EXPECT_EQ(asked("12.2"), 4u);
}

TEST_F(Arena, AChallengeThatIsAnsweredLateCountsOnce) {
    enter(Player::VETERAN);
    const int left = arena().getFightsLeft();
    player.server.slowDown([] { return 12; });
    // Three taps within nine seconds all come before the answer, which takes twelve. Just one of
    // them may be sent, and just one fight may be taken off.
    for (int i = 0; i < 3; i++) {
        challenge();
        player.pass(3);
    }
    watchBattle();
    EXPECT_EQ(asked("12.2"), 1u);
    EXPECT_EQ(arena().getFightsLeft(), left - 1);
    EXPECT_TRUE(player.reads("现在的排名"));
}

TEST_F(Arena, WhoeverStandsElsewhereByNowIsReplaced) {
    enter();
    const std::string gone = arena().getMatches().front().name;
    Value entry = player.server.role().own("12.0");
    // Moves him on the server alone, while his screen still shows the old list. The challenge
    // therefore names somebody he can no longer reach, and a list around rank 90 has to take its
    // place.
    entry.merge(Record{{"location", 90}, {"matchs", List()}});
    challenge();
    player.pass(4);
    EXPECT_FALSE(player.reads(gone));
    // Among the five is one whom he has left behind.
    EXPECT_GT(arena().getMatches().front().location, 90);
    // A greater number is a lower rank. The weakest comes first and stands behind 90, the second
    // already stands before him.
    EXPECT_LT(arena().getMatches()[1].location, 90);
    challenge();
    player.passUntil("they fight", [this] { return player.sees("btnSkip"); });
}

TEST_F(Arena, TheListIsChangedAndThenCoolsDown) {
    enter();
    player.tap("btnChangeCells");
    player.pass(2);
    EXPECT_EQ(asked("12.1"), 1u);
    EXPECT_EQ(player.read("btnChangeCells"), "清除冷却");
    EXPECT_TRUE(player.sees("labDownCount"));
    // Read before the tap, as the price of 50 is checked against it.
    const double diamonds = model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI);
    player.tap("btnChangeCells");
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(0.5);
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI), diamonds - 50);
    EXPECT_EQ(player.read("btnChangeCells"), "换一批");
    // Once the waiting time is paid off, the same button asks for a new list again, and that
    // starts another waiting time.
    player.tap("btnChangeCells");
    player.pass(1);
    EXPECT_EQ(asked("12.1"), 2u);
    // Or he waits.
    player.pass(11);
    // Twelve seconds after the second change the waiting time is over, without a tap or a payment
    // in between.
    EXPECT_EQ(player.read("btnChangeCells"), "换一批");
    EXPECT_FALSE(player.sees("labDownCount"));
}

TEST_F(Arena, ChallengesRunOutAreBoughtAndComeBack) {
    enter();
    EXPECT_TRUE(getModuleOperateState(MODULE_ARENA));
    // From now on 12.0 is answered with this state: no fight left and none bought. One opponent
    // stays in the list, because challenge() finds no button without a row.
    player.server.answer("12.0", Record{{"location", 500},
                                        {"lastFights", 0},
                                        {"lastBuyFights", 0},
                                        {"lastFightTime", 0},
                                        {"coolTime", 0},
                                        {"cooling", 0},
                                        {"matchs", List{arena().getMatches().front().record}}});
    // A changed answer does nothing until the client asks for it.
    arena().getEnter_REQ();
    player.pass(3);
    EXPECT_FALSE(getModuleOperateState(MODULE_ARENA));
    challenge();
    player.pass(0.5);
    // The client knows that no fight is left and refuses by itself, before the server hears of it.
    EXPECT_EQ(asked("12.2"), 0u);
    EXPECT_TRUE(player.reads("今日挑战结束 , 请购买挑战次数"));
    player.tap("btnAddCount");
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_EQ(player.server.received("12.5").at(0).fields["count"], 1);
    EXPECT_GT(arena().getFightsLeft(), 0);
    // The mark on the module follows the fights left: on at first, off at none, on again after
    // buying.
    EXPECT_TRUE(getModuleOperateState(MODULE_ARENA));
}

TEST_F(Arena, WhoeverTakesHisRankIsHeardOf) {
    enter();
    for (auto [before, current, rank] : {std::tuple{0, 900, 900}, {900, 950, 950}}) {
        // The server's ladder and the message name the same rank, so the check holds whether the
        // client believes the message or asks 12.0 again.
        player.server.role().own("12.0").set("location", rank);
        player.server.push("12.100", Record{{"before", before}, {"current", current}});
        player.pass(0.2);
        EXPECT_EQ(arena().mySelfRank, rank);
    }
    player.server.role().own("12.0").set("location", 0);
    // The first message carries a code besides its rank 1, and that rank must not be taken over.
    // The second has no current rank at all, which has to end as 0.
    player.server.push("12.100", Record{{"message", 2}, {"before", 950}, {"current", 1}});
    player.server.push("12.100", Record{{"before", 950}});
    player.pass(0.2);
    EXPECT_EQ(arena().mySelfRank, 0) << "he has none any more";
}

// Two who play on this machine climb the same ladder.
TEST_F(Arena, TwoPlayersOvertakeEachOther) {
    enter();
    // Speaks to the same server without a screen of his own: ask() sends a request and gives its
    // answer, heard() gives what was pushed to him.
    OtherPlayer other(player.server, "阿月", Record{{"level", 14}});
    Role& own = player.server.role(Player::ACCOUNT);
    // The life of the first partner decides the fight beforehand: 1 loses against a million.
    auto giveLife = [](Role& role, double hp) { role.own("2.4")["partners"][0].set("hp", hp); };
    // Puts a role on a rank and makes the given player, at his rank, the one opponent it can
    // challenge. The other's own rank isn't touched.
    auto meets = [](Role& role, int rank, Role& who, int where) {
        role.own("12.0").merge(
            Record{{"location", rank},
                   {"matchs", List{ArenaLadder::asOpponent(ArenaPlaces::asHolder(who), where)}}});
    };
    meets(other.role(), 320, own, 300);
    // He stands at 300, where the other one's list shows him. His own list is emptied, and he asks
    // for it anew.
    own.own("12.0").merge(Record{{"location", 300}, {"matchs", List()}});
    arena().getEnter_REQ();
    player.pass(3);
    player.tap("btnRank");
    player.pass(1);
    EXPECT_EQ(player.read("labMyRank"), "我的排名：300");
    const std::string first = player.read("labName");
    // The open window goes on asking for the ranks. An empty answer must not wipe the names it
    // already shows.
    player.server.answer("12.3", Record{{"rankDetails", List()}});
    player.pass(16);
    EXPECT_EQ(player.read("labName"), first) << "nobody is told of, and those who were stay";

    giveLife(own, 1);
    giveLife(other.role(), 1e6);
    // The challenger comes from 320 and wins 300, so the two change places and the loser falls to
    // 320.
    EXPECT_EQ(other.ask("12.2", Record{{"location", 300}})["location"], 300);
    player.pass(1);
    EXPECT_EQ(player.read("labMyRank"), "我的排名：320") << "also while the list is open";
    player.tap("btnClose");
    player.pass(3);
    // The one who was challenged gets a record as well, with the challenger's name, and the latest
    // stands first.
    EXPECT_EQ(player.server.role(Player::ACCOUNT).own("12.4")["records"][0]["name"], "阿月");
    // Those whom he sees now can be challenged.
    challenge();
    player.passUntil("they fight", [this] { return player.sees("btnSkip"); });
    watchBattle();
    player.pass(12);

    giveLife(own, 1e6);
    giveLife(other.role(), 1);
    // The fight in between may have moved him, so he is put back to 320 before the roles are
    // turned round.
    meets(own, 320, other.role(), 300);
    arena().getEnter_REQ();
    player.pass(3);
    challenge();
    watchBattle();
    EXPECT_EQ(arena().mySelfRank, 300);
    // Now the other one falls from 300 to 320, and has to hear of it without asking.
    EXPECT_EQ(other.heard("12.100")["current"], 320);
    EXPECT_FALSE(other.ask("12.0")["matchs"].empty());
}

// A new day brings new challenges, a letter with the rank's reward, and sometimes somebody from below.
TEST_F(Arena, EveryDayBringsItsRewards) {
    enter();
    player.server.role().own("12.0").set("location", 300);
    // All ten fights of the day are used up, so the ten left further down can come only from the
    // new day.
    player.server.role().own("arenaToday").set("fights", 10);
    const size_t letters = player.server.role().own("3.4")["inboxs"].size(), before = asked("12.0");
    player.server.pass(0);
    player.server.pass(24 * 3600);
    player.pass(15);
    const Value inbox = player.server.role().own("3.4")["inboxs"];
    ASSERT_GT(inbox.size(), letters);
    // Each part between the # ends with an amount, so rank 300 is worth 250 of the first thing and
    // 50 of the second.
    EXPECT_FALSE(inbox.find("attach", "1:7:250#2:7102:50").isNothing());
    EXPECT_GT(asked("12.0"), before);
    EXPECT_EQ(arena().getFightsLeft(), 10);
    EXPECT_EQ(player.server.role().own("12.4")["records"].size(), 1u);

    // Each day has its own, also when he was away.
    auto rewards = [this] {
        // A lucky number brings a letter of the same title.
        const Value text = TableMetaHelper::getRow(DIC_ARENA_DATA, 2002)["content"];
        // Compares the whole text of the letter with the one in the table, which the other letter
        // doesn't share.
        return std::ranges::count(player.server.role().own("3.4")["inboxs"].items(), text,
                                  [](const Value& letter) { return letter["content"]; });
    };
    const auto seen = rewards();
    // Three days in one step must bring three letters, not a single one for the whole time.
    player.server.pass(3 * 24 * 3600);
    player.pass(15);
    EXPECT_EQ(rewards(), seen + 3);
}

TEST_F(Arena, ARefusedLookAtTheLoginIsMadeUpForInTown) {
    // Has to stand before the town is entered, since the login already asks 12.0. The fixture's
    // enter() isn't used, because opening the room would ask again.
    player.server.refuse("12.0", 3);
    player.enterTown(Record{{"level", 14}, {"guideString", "99:1"}, {"needGuide", 0}});
    EXPECT_FALSE(getModuleOperateState(MODULE_ARENA));
    const size_t before = asked("12.0");
    player.pass(5);
    // Time alone doesn't repeat the refused request; asking for the mark anew does.
    EXPECT_EQ(asked("12.0"), before);
    player.server.answer("12.0", Record{{"location", 0}, {"lastFights", 10}, {"lastBuyFights", 0}});
    arena().resetShowExclamationMark();
    player.pass(1);
    EXPECT_TRUE(getModuleOperateState(MODULE_ARENA));
}

TEST(ArenaRules, ARankBelongsToTheBracketThatEndsBehindIt) {
    Player player;
    player.start();
    // Ranks 14 and 15 share 400 and rank 16 gets 380, so a bracket includes its last rank. 10000
    // is the last that earns something, while 0, for no rank, and 10001 get nothing.
    const std::pair<int, int> honours[] = {{1, 8000}, {2, 600}, {14, 400}, {15, 400}, {16, 380}, {10000, 50}};
    for (auto [rank, honour] : honours) EXPECT_EQ(ArenaRules::getRankAwards(rank)[0][2], honour) << rank;
    for (int rank : {-1, 0, 10001}) EXPECT_TRUE(ArenaRules::getRankAwards(rank).empty()) << rank;
    const std::pair<int, const char*> counts[] = {{0, "挑战10次"}, {9, "挑战14次"}, {12, "挑战16次"}};
    for (auto [vip, words] : counts) {
        const std::string rules = ArenaRules::getCompetitionHelp(vip);
        EXPECT_NE(rules.find(words), std::string::npos) << rules;
        EXPECT_NE(rules.find("10秒"), std::string::npos);
        EXPECT_EQ(std::ranges::count(rules, '\n'), 5);
    }
}

TEST(Duels, EndAsTheServerSays) {
    Player player;
    player.start();
    // Result 0 is a draw, 1 a victory and 2 a defeat. A rank of 0 means none, so going from 0 to
    // 9000 is a rise although the number grows. A rise has no message here; a defeat that costs
    // ranks, as from 50 to 60, is told as a failed defence.
    const struct {
        int result, before, now;
        const char* message;
    } cases[] = {{0, 50, 50, "平局"},
                 {1, 50, 40, ""},
                 {1, 0, 9000, ""},
                 {1, 50, 50, "挑战胜利，你的排名比对方高,排名不变。"},
                 {2, 50, 50, "挑战失败,排名不变。"},
                 {2, 0, 0, "挑战失败,排名不变。"},
                 {2, 50, 60, "有人挑战了你,防御失败,排名降至60"}};
    Value end = Record{{"fightCause", FIGHT_REASON_JINJICHANG}};
    EXPECT_FALSE(Duel::read(end)) << "nobody asked for it";
    for (auto& [result, before, now, message] : cases) {
        end.merge(Record{{"endType", result},
                         {"asker", Record{{"opponent", "林晚"}, {"before", before}, {"now", now}}}});
        EXPECT_EQ(Duel::read(end)->getMessage(), message);
    }
    // Tables may name whom he has beaten.
    TableMetaHelper::getData(DIC_CLIENT_TIPS)["14"].set("msg", "胜{0}");
    // A victory that leaves the rank at 50 takes its text from the row changed above, and {0}
    // becomes the opponent's name.
    end["asker"].merge(Record{{"before", 50}, {"now", 50}});
    end.set("endType", 1);
    EXPECT_EQ(Duel::read(end)->getMessage(), "胜林晚");
    end.set("endType", {});
    EXPECT_EQ(Duel::read(end)->result, Duel::NeverFought);
    // A fight that is only shown again has no result to tell, whatever else the record says.
    end.set("isReplay", true);
    EXPECT_FALSE(Duel::read(end));
}

// --- The ladder

// A team as a player has it after so many days.
static LineUp teamOf(int level, int members, int quality) {
    // At most five members, as many as there are partners here. Skills stay four levels behind the
    // partner but never fall below 1: level 10 has skills of 6, level 35 of 31.
    constexpr int PARTNERS[] = {1, 201, 205, 116, 111}, BEHIND = 4;
    Value partners = List();
    for (int i = 0; i < members; i++) {
        Value partner = grownPartner(PARTNERS[i], level, quality);
        for (Value skill : partner["skills"].items()) skill.set("level", std::max(1, level - BEHIND));
        partner.set("position", i + 1);
        partners.add(partner);
    }
    return partnersInLineUp(partners, "小满", 1);
}

// In percent, against those around a rank.
static int victories(const LineUp& team, int rank) {
    // Sixty fights: each of the twenty ranks from the given one on is met three times, which evens
    // out luck and single strong opponents. The division drops the rest, so 41 won fights give 68
    // and 42 give 70.
    constexpr int OPPONENTS = 20, EACH = 3;
    int won = 0;
    for (int i = 0; i < OPPONENTS * EACH; i++)
        won += fightOut({.cause = FIGHT_REASON_JINJICHANG,
                         .left = team,
                         .right = ArenaLadder::lineUpOf(ArenaLadder::holder(rank + i % OPPONENTS))})
                   .isWon;
    return 100 * won / (OPPONENTS * EACH);
}

// The ladder is climbed from the first day on, and the first hundred stand where a team comes that has grown
// for a week.
TEST(Ladder, EachDayLeadsAPieceFurther) {
    // Each team has to win at one rank and still fail at a better one. Level 10 with two partners
    // must win at 9800 but lose at 2000. Making partners or ladder stronger or weaker sooner or
    // later breaks one of the two bounds.
    const struct {
        LineUp team;
        int beats, fears;
    } days[] = {{teamOf(10, 2, 2), 9800, 2000},
                {teamOf(19, 4, 4), 1500, 300},
                {teamOf(24, 5, 5), 500, 100},
                {teamOf(35, 5, 7), 100, 1}};
    for (auto& [team, beats, fears] : days) {
        // At least 42 of 60 fights have to be won here, and at most 12 at the rank that is still
        // too high.
        EXPECT_GE(victories(team, beats), 70) << beats;
        EXPECT_LE(victories(team, fears), 20) << fears;
    }
}
