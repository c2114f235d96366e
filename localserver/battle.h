#pragma once

#include "engine/base/value.h"

#include <string>
#include <vector>

class LocalServer;
class Role;

// The one place where fights are fought, for every room that has some:
//
//     const FightOutcome outcome = fightOut(
//         {.cause = FIGHT_REASON_FUBEN, .left = lineUpOf(role), .right = npcTeam(40010)});
//     role.push("9.100", outcome.report);

// The row of a partner or an NPC.
Value characterRow(int baseId);

// Somebody who fights, with what he is worth.
struct Combatant {
    // His row among the partners or the NPCs.
    int baseId = 0;
    // 1 to 9; 1 to 3 are the front column.
    int position = 0;
    int level = 1;
    double hp = 0, attack = 0, defense = 0, crit = 0, tenacity = 0, hedge = 0, accuracy = 0;
    // The rage he begins with, on top of what everybody has.
    double power = 0;
    // Hits on top of those that a combo has anyway.
    int moreHits = 0;
    // Per cent on top: of the damage he does, is spared and heals, and of his chances.
    double harm = 0, guard = 0, healing = 0, toCrit = 0, toResist = 0, toDodge = 0, toHit = 0, toHealWell = 0;
    // Of what his combos leave behind to burst, per cent on top; the chance that his blows break armour, in
    // ten-thousandths.
    double leftBehind = 0, toBreakArmour = 0;
    // What he has left of his hit points from earlier fights; below 0 he is unhurt.
    double startHp = -1;
    // His ordinary blow and his great one, by their rows, and their levels.
    int commonSkill = 0, powerSkill = 0, commonLevel = 1, powerLevel = 1;
};

struct LineUp {
    // Who leads it, as the top bar shows him: a head icon, or the row of an NPC.
    std::string name;
    int avatar = 0;
    bool isNpc = false;
    std::vector<Combatant> fighters;
    // Percent on top of everybody's attack, defence and hit points.
    double bonus = 0;
};
// What the bonds of a partner with others of his team add to his life, attack and defence, in per cent.
struct Bonds {
    double life = 0, attack = 0, defense = 0;
};
Bonds bondsOf(int baseId, const std::vector<int>& team);
// The partners who stand in the line-up, from their records as 2.4 lists them.
LineUp partnersInLineUp(const Value& partners, std::string name, int headIcon);
// The same for a role that wants to fight, with its own line-up or with these partners. Refuses when nobody
// stands there.
LineUp lineUpOf(Role& role);
LineUp lineUpOf(Role& role, const Value& partners);
// A team of table 19.
LineUp npcTeam(int key);
// Partners of one level, the first in front, as another player might lead them.
LineUp partnerTeam(std::string name, const std::vector<int>& partners, int level);

struct Fight {
    int cause = 0;
    LineUp left, right;
    // Whoever attacked has lost when both sides still stand after so many rounds.
    int rounds = 20;
    // By how many per cent everybody strikes harder with each round, so that equals come to an end. Who
    // counts the damage leaves it out.
    double fury = 15;
    // What a victory brings, as an award text.
    std::string award;
    // 9.0 can show it again.
    bool isKept = true;
};

// How somebody came out of it.
struct Survivor {
    int baseId = 0, position = 0;
    double hp = 0, maxHp = 0, damage = 0;
};
struct FightOutcome {
    bool isWon = false;
    // 3 when nobody of the left side fell, 2 when one did.
    int stars = 0;
    int rounds = 0;
    std::vector<Survivor> left, right;
    double damage() const;
    // What the client plays (9.100), and its id, by which 9.0 shows it again if it is kept.
    Value report;
    std::string reportId;
};
FightOutcome fightOut(const Fight& fight);
