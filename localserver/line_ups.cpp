// Who fights: the player's partners, those of others, and the teams of table 19.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <map>

// Builds the teams that enter a fight and adds up the gains that partners bring each other. A
// player's team is copied from partner records with their values as stored, while table characters
// get theirs from a row, scaled to a level. Both kinds look a character up among the partners
// first and among the NPCs only when he isn't there, so a number found in both tables means the
// partner. The results are plain LineUp values, and nothing here writes back into a role or a
// table.
Value characterRow(int baseId) {
    const Value partner = LocalServer::row(DIC_BASE_PARTNER, baseId);
    return partner.isNothing() ? LocalServer::row(DIC_BASE_NPC, baseId) : partner;
}

// A row of the table counts only if it belongs to baseId and everybody in its "otherKeys" stands
// in the team; one missing member voids the whole row. Gains of several rows add up. "2:15" adds
// 15 to attack, "1:15" adds it to life, and whatever other number stands in front goes to defense.
Bonds bondsOf(int baseId, const std::vector<int>& team) {
    auto isThere = [&](const Value& other) {
        return std::ranges::any_of(team, [&](int member) { return other == member; });
    };
    Bonds bonds;
    for (const Value::Entry& row : LocalServer::table(DIC_COMBINATION).fields()) {
        if (!(row.value["owerKey"] == baseId) ||
            !std::ranges::all_of(splitText(row.value["otherKeys"], ':').items(), isThere))
            continue;
        const Value gain = splitText(row.value["additions"], ':');
        (gain[0] == 1 ? bonds.life : gain[0] == 2 ? bonds.attack : bonds.defense) += gain[1].number();
    }
    return bonds;
}

static void addOthers(Combatant& fighter, const Value& list) {
    static const std::map<int, double Combatant::*> WHERE = {
        {13, &Combatant::healing},    {15, &Combatant::toHealWell}, {16, &Combatant::toCrit},
        {17, &Combatant::toDodge},    {18, &Combatant::toHit},      {23, &Combatant::toResist},
        {25, &Combatant::harm},       {26, &Combatant::guard},      {203, &Combatant::toBreakArmour},
        {306, &Combatant::leftBehind}};
    for (const Value& entry : splitText(list, '#').items()) {
        const Value fields = splitText(entry, ':');
        if (auto found = WHERE.find(fields[0].integer()); found != WHERE.end())
            fighter.*found->second += fields[1].number();
    }
}

LineUp partnersInLineUp(const Value& partners, std::string name, int headIcon) {
    LineUp team{.name = std::move(name), .avatar = headIcon};
    for (const Value& partner : partners.items()) {
        // Only the places 1 to 9 fight; a partner with another position is left out, so the team
        // may end up empty. lineUpOf() refuses such a team.
        const int position = partner["position"].integer();
        if (position < 1 || position > 9) continue;
        Combatant fighter{.baseId = partner["fatherid"].integer(),
                          .position = position,
                          .level = partner["level"].integer(1),
                          .hp = partner["hp"].number(),
                          .attack = partner["attack"].number(),
                          .defense = partner["defense"].number(),
                          .crit = partner["crit"].number(),
                          .tenacity = partner["tenacity"].number(),
                          .hedge = partner["hedge"].number(),
                          .accuracy = partner["accuracy"].number(),
                          .power = partner["power"].number(),
                          .moreHits = partner["maxCombos"].integer()};
        // This adds to the fields instead of setting them, so it has to come after the fighter has
        // been filled.
        addOthers(fighter, partner["others"]);
        const Value row = characterRow(fighter.baseId);
        fighter.commonSkill = row["commonSkills"].integer();
        fighter.powerSkill = row["powerSkills"].integer();
        for (const Value& skill : partner["skills"].items()) {
            // A skill belongs to the fighter's common or power attack when its "fatherKey" is the
            // one in his row, so the row must be read first. A matching skill without a level
            // counts as level 1.
            if (skill["fatherKey"] == fighter.commonSkill) fighter.commonLevel = skill["level"].integer(1);
            if (skill["fatherKey"] == fighter.powerSkill) fighter.powerLevel = skill["level"].integer(1);
        }
        team.fighters.push_back(fighter);
    }
    return team;
}

LineUp lineUpOf(Role& role, const Value& partners) {
    constexpr int NOBODY_THERE = 109001;
    LineUp team = partnersInLineUp(partners, role["name"].text(), role["avatar"].integer());
    // The Refusal ends the handler that asked for the team, and LocalServer::reply() turns it into
    // an answer with this code.
    if (team.fighters.empty()) throw Refusal{NOBODY_THERE};
    return team;
}

LineUp lineUpOf(Role& role) {
    return lineUpOf(role, role.own("2.4")["partners"]);
}

// Somebody with the values of his row, as they are at a level; 0 is his own.
static Combatant fighterOf(int baseId, int level, int position) {
    const Value row = characterRow(baseId);
    Combatant fighter{.baseId = baseId, .position = position};
    const int own = row["level"].integer(1);
    // With an own level of 1 and a wanted level of 5 the growth is (5 + 3) / (1 + 3) = 2, so an
    // attribute of 100 becomes 200. At his own level the growth is 1.
    fighter.level = level > 0 ? level : own;
    fighter.commonSkill = row["commonSkills"].integer();
    fighter.powerSkill = row["powerSkills"].integer();
    double Combatant::*const ATTRIBUTES[] = {
        nullptr,          &Combatant::hp,       &Combatant::attack, &Combatant::defense, &Combatant::power,
        &Combatant::crit, &Combatant::tenacity, &Combatant::hedge,  &Combatant::accuracy};
    // Their values grow as evenly as their levels.
    const double growth = (fighter.level + 3.) / (own + 3.);
    for (const Value& attribute : splitText(row["attributes"], '#').items()) {
        const Value pair = splitText(attribute, ':');
        const int id = pair[0].integer();
        // The id is the index into ATTRIBUTES, so the order of that array matters. The check keeps
        // out the null pointer at 0 and whatever lies behind the last entry.
        if (id >= 1 && id < static_cast<int>(std::size(ATTRIBUTES)))
            fighter.*ATTRIBUTES[id] = std::round(pair[1].number() * growth);
    }
    return fighter;
}

// "2042:4:28:8": the row, a grade, the level and the place.
static Combatant opponent(const Value& entry) {
    // The grade in the second field is not used. In the example, row 2042 fights at level 28 on
    // place 8.
    const Value fields = splitText(entry, ':');
    return fighterOf(fields[0].integer(), fields[2].integer(), fields[3].integer());
}

LineUp partnerTeam(std::string name, const std::vector<int>& partners, int level) {
    constexpr int PLACES[] = {2, 5, 1, 3, 8};
    LineUp team{.name = std::move(name), .avatar = 1};
    // The first partner gets place 2, the second place 5, and so on; those beyond the fifth are
    // dropped, since PLACES has no more.
    for (size_t i = 0; i < std::min(partners.size(), std::size(PLACES)); i++)
        team.fighters.push_back(fighterOf(partners[i], level, PLACES[i]));
    return team;
}

LineUp npcTeam(int key) {
    const Value row = LocalServer::row(DIC_INSTANCE_NPC, key);
    LineUp team{.name = row["name"].text(), .isNpc = true};
    // The leader has to be added first: fighters[0] gives the team its avatar below.
    team.fighters.push_back(opponent(row["leader"]));
    for (const Value& entry : splitText(row["baseNpcs"], '#').items())
        team.fighters.push_back(opponent(entry));
    team.avatar = team.fighters[0].baseId;
    return team;
}
