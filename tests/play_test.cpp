#include "game/battle/fights.h"
#include "localserver/battle.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <gtest/gtest.h>

#include <vector>

// A team as a player has it who plays on with what the game gives him.
struct Team {
    int level, quality, realm, skills;
    std::vector<int> partners;
};

static LineUp lineUpOf(const Team& team) {
    Value partners = List();
    for (int base : team.partners) {
        Value partner = grownPartner(base, team.level, team.quality);
        partner.merge(Record{{"realm", team.realm}, {"position", partners.size() + 1}});
        for (Value skill : partner["skills"].items()) skill.set("level", team.skills);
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
    const std::vector<int> five = {1, 201, 205, 116, 202};
    const Team teams[] = {{8, 1, 11, 1, {1, 201}},
                          {8, 1, 11, 2, {1, 201, 205, 116}},
                          {8, 2, 11, 2, {1, 201, 205, 116}},
                          {18, 4, 13, 3, five},
                          {24, 5, 14, 5, five},
                          {34, 7, 15, 9, five},
                          {42, 8, 21, 15, five},
                          {47, 9, 23, 42, five}};
    for (int chapter = 0; chapter < 8; chapter++) {
        constexpr int FIRST_BOSS = 40070, A_CHAPTER = 80;
        const int boss = FIRST_BOSS + A_CHAPTER * chapter;
        EXPECT_GE(victories(teams[chapter], boss), 20) << "chapter " << chapter + 1;
        if (chapter < 6) {
            EXPECT_LE(victories(teams[chapter], boss + 2 * A_CHAPTER), 20) << "chapter " << chapter + 3;
        }
    }
}

// The fights of the story come at the levels that its chapters ask for.
TEST(Play, TheStoryGoesOn) {
    const std::vector<int> five = {1, 201, 205, 116, 202};
    const std::pair<Team, int> fights[] = {{{1, 1, 0, 1, {1, 201}}, 30010}, {{4, 1, 11, 1, {1, 201}}, 30020},
                                           {{12, 3, 12, 2, five}, 30030},   {{21, 4, 13, 4, five}, 30040},
                                           {{37, 6, 15, 11, five}, 30050},  {{41, 6, 16, 13, five}, 30060}};
    for (const auto& [team, opponents] : fights) EXPECT_GE(victories(team, opponents), 60) << opponents;
}

// After four rounds between equals more is left of the team that has what a talent gives.
TEST(Play, WhatTalentsGiveCountsInFights) {
    LineUp equals = lineUpOf({30, 5, 11, 10, {4, 3, 8, 12}});
    for (Combatant& fighter : equals.fighters) fighter.toCrit = fighter.toDodge = 30;
    auto lead = [&](auto give) {
        LineUp better = equals;
        for (Combatant& fighter : better.fighters) give(fighter);
        double lead = 0;
        for (int i = 0; i < 400; i++) {
            const FightOutcome fight = fightOut({.left = better, .right = equals, .rounds = 4, .fury = 0});
            for (const Survivor& one : fight.left) lead += one.hp / one.maxHp;
            for (const Survivor& one : fight.right) lead -= one.hp / one.maxHp;
        }
        return lead / 400;
    };
    constexpr double CHANCE = 0.08;
    const std::pair<double Combatant::*, double> talents[] = {
        {&Combatant::power, 50},           {&Combatant::harm, 40},
        {&Combatant::guard, 40},           {&Combatant::healing, 200},
        {&Combatant::toHealWell, 100},     {&Combatant::toCrit, 60},
        {&Combatant::toResist, 60},        {&Combatant::toDodge, 40},
        {&Combatant::toHit, 60},           {&Combatant::leftBehind, 900},
        {&Combatant::toBreakArmour, 10000}};
    for (size_t i = 0; i < std::size(talents); i++) {
        auto& [talent, value] = talents[i];
        EXPECT_GT(lead([&](Combatant& fighter) { fighter.*talent += value; }), CHANCE) << "talent " << i;
    }
    EXPECT_GT(lead([](Combatant& fighter) { fighter.moreHits++; }), CHANCE);
}
