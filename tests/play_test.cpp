#include "game/battle/fights.h"
#include "localserver/battle.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <gtest/gtest.h>

#include <vector>

// A team as a player has it who plays on with what the game gives him.
struct Team {
    int level, quality, realm;
    std::vector<int> partners;
};

static LineUp lineUpOf(const Team& team) {
    Value partners = List();
    for (int base : team.partners) {
        Value partner = grownPartner(base, team.level, team.quality);
        partner.merge(Record{{"realm", team.realm}, {"position", partners.size() + 1}});
        partner.merge(attributesOf(partner));
        partners.add(partner);
    }
    return partnersInLineUp(partners, "小满", 1);
}

// How many of a hundred fights against a team of table 19 are won.
static int victories(const Team& team, int opponents) {
    int won = 0;
    for (int i = 0; i < 100; i++)
        won += fightOut({.cause = FIGHT_REASON_FUBEN, .left = lineUpOf(team), .right = npcTeam(opponents)})
                   .isWon;
    return won;
}

// The boss of a chapter is the gate to the next one. Nobody stands before it for long, and nobody walks
// through all of them at once.
TEST(Play, ATeamThatGrowsOpensOneChapterAfterTheOther) {
    const Team teams[] = {{5, 1, 11, {1, 201}},
                          {8, 2, 11, {1, 201}},
                          {11, 2, 12, {1, 201}},
                          {15, 4, 13, {1, 201, 205}},
                          {20, 5, 13, {1, 201, 205, 116}},
                          {23, 5, 14, {1, 201, 205, 116, 111}}};
    for (int chapter = 0; chapter < 6; chapter++) {
        constexpr int FIRST_BOSS = 40070, A_CHAPTER = 80;
        const int boss = FIRST_BOSS + A_CHAPTER * chapter;
        EXPECT_GE(victories(teams[chapter], boss), 30) << "chapter " << chapter + 1;
        EXPECT_LE(victories(teams[chapter], boss + 2 * A_CHAPTER), 20) << "chapter " << chapter + 3;
    }
}

// The fights of the story come at the levels that its chapters ask for.
TEST(Play, TheStoryGoesOn) {
    const std::pair<Team, int> fights[] = {
        {{1, 1, 0, {1, 201}}, 30010},        {{4, 1, 11, {1, 201}}, 30020},
        {{7, 2, 11, {1, 201}}, 30030},       {{9, 2, 11, {1, 201}}, 30040},
        {{13, 3, 12, {1, 201, 205}}, 30050}, {{14, 3, 12, {1, 201, 205}}, 30060}};
    for (const auto& [team, opponents] : fights) EXPECT_GE(victories(team, opponents), 60) << opponents;
}
