/*
 * Adds up what a partner gains from the tables and weighs it as strength, and tells what his next
 * level or skill level asks for. The base row, the ladders, worn gear, passive skills and an extra
 * list go into one map by attribute id. From that map come the named fields of his record, the
 * "others" string and, with a share for skills that strike, "combat". The ladders are read once,
 * at the first call, so the tables must be there by then. A grown partner is first built as a
 * plain record, and then gets his attributes from the same sum.
 */
#include "localserver/growth.h"

#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <map>

// The attributes that a partner's record names have the ids from 1 to here (table 1).
static constexpr int NAMED = 11;
// The skillType that adds to attributes; skills of another type count through the attack.
static constexpr int PASSIVE = 3;

// What somebody gains, by attribute. Those without a name in his record count in fights only: percentages,
// and the effects of talents.
using Gains = std::map<int, double>;

// "3:16#5:12" adds 16 to id 3 and 12 to id 5. An id that is there already grows; one below 1 is
// skipped.
static void add(Gains& sum, const Value& list) {
    for (const Value& entry : splitText(list, '#').items())
        if (const Value fields = splitText(entry, ':'); fields[0].integer() >= 1)
            sum[fields[0].integer()] += fields[1].number();
}

static void add(Gains& sum, const Gains& more) {
    for (auto& [id, value] : more) sum[id] += value;
}

// What one of it adds to the strength.
static double worthOf(int id) {
    constexpr double ONE_PER_CENT = 40;
    // Rage at the start, one more hit in a combo, a ten-thousandth of a chance to break armour, one per cent
    // of what a combo leaves behind.
    static const Gains OTHERS = {{4, 8}, {11, 300}, {203, ONE_PER_CENT / 100}, {306, 3}};
    // Must be asked first: 4 and 11 aren't above NAMED and would otherwise be valued by the table.
    if (auto other = OTHERS.find(id); other != OTHERS.end()) return other->second;
    return id > NAMED ? ONE_PER_CENT : LocalServer::row(DIC_PROPERTY, id)["combat"].number() / 10;
}

static double strengthOf(const Gains& sum) {
    double strength = 0;
    for (auto& [id, value] : sum) strength += value * worthOf(id);
    return strength;
}

// What the steps of a ladder add up to: by whom it is for, and by the step.
using Ladder = std::map<int, std::map<int, Gains>>;

// Rows with the same owner and step are merged before the totals are made.
static Ladder readLadder(int table, const char* whose, const char* step) {
    Ladder ladder;
    for (const Value::Entry& row : LocalServer::table(table).fields()) {
        Gains& gain = ladder[row.value[whose].integer()][row.value[step].integer()];
        add(gain, row.value["additions"]);
        add(gain, row.value["extraString"]);
        // The gear that a quality takes stays with who wore it.
        for (const Value& gear : splitText(row.value["equips"], '#').items())
            add(gain, LocalServer::row(DIC_PROP_EQUIPMENT, gear)["additions"]);
    }
    // The map goes through the steps in ascending order, so gains of 10, 5 and 5 become totals of
    // 10, 15 and 20.
    for (auto& [key, steps] : ladder) {
        Gains sum;
        for (auto& [number, gain] : steps) {
            add(sum, gain);
            gain = sum;
        }
    }
    return ladder;
}

// Adds the total of the highest step that isn't above `step`: with steps 1, 2 and 5, step 4 takes
// that of 2. Below the first step, or for an unknown owner, nothing is added.
static void climb(Gains& sum, const Ladder& ladder, int whose, int step) {
    auto steps = ladder.find(whose);
    if (steps == ladder.end()) return;
    auto next = steps->second.upper_bound(step);
    if (next != steps->second.begin()) add(sum, std::prev(next)->second);
}

// Every further level of the skills that strike lets his attack count for one per cent more.
static double strengthOfSkills(const Value& partner, double attack) {
    constexpr int ATTACK = 2;
    double levels = 0;
    for (const Value& skill : partner["skills"].items())
        if (!(LocalServer::row(DIC_FIGHT_SKILL, skill["fatherKey"])["skillType"] == PASSIVE))
            levels += skill["level"].number() - 1;
    // Skills at levels 5 and 3 have 6 further levels, so an attack of 1000 counts for 60 more.
    return attack * worthOf(ATTACK) * levels / 100;
}

// Growth counts from level 1 on: base 10 and growth 2 give 20 at level 5.
static void addPassive(Gains& sum, const Value& partner) {
    for (const Value& skill : partner["skills"].items())
        if (const Value row = LocalServer::row(DIC_FIGHT_SKILL, skill["fatherKey"]);
            row["skillType"] == PASSIVE)
            sum[row["propertyKey"].integer()] +=
                row["baseValue"].number() + skill["level"].number() * row["growthValue"].number();
}

Value attributesOf(const Value& partner, const Value& more) {
    static const Ladder levels = readLadder(DIC_LEVEL, "starKey", "level"),
                        realms = readLadder(DIC_UP_JINGJIE, "baseId", "reamIndex"),
                        qualities = readLadder(DIC_UP_QUALITY, "baseId", "quality");
    const int base = partner["fatherid"].integer();
    const Value row = LocalServer::row(DIC_BASE_PARTNER, base);
    Gains sum;
    add(sum, row["attributes"]);
    // Level and quality count from 1, so at level 5 the rows up to 4 have been earned. The realm
    // starts at 0 and is taken as it is.
    climb(sum, levels, row["stars"].integer(), partner["level"].integer() - 1);
    climb(sum, realms, base, partner["realm"].integer());
    climb(sum, qualities, base, partner["quality"].integer() - 1);
    for (const Value& gear : partner["equips"].items()) {
        constexpr int WORN = 1;
        const Value fields = splitText(gear, ':');
        if (fields[1] == WORN) add(sum, LocalServer::row(DIC_PROP_EQUIPMENT, fields[0])["additions"]);
    }
    addPassive(sum, partner);
    add(sum, more);

    Value attributes = Record();
    // Attributes without gains are written as 0 too, so merging the result replaces old values.
    for (int id = 1; id <= NAMED; id++)
        attributes.set(LocalServer::row(DIC_PROPERTY, id)["varName"].view(), sum[id]);
    std::string others;
    for (auto& [id, value] : sum)
        if (id > NAMED) others += (others.empty() ? "" : "#") + std::to_string(id) + ":" + shortNumber(value);
    attributes.set("others", others);
    // Reads the attack back from the record, so it has to come after the loop that sets it.
    // Rounding down happens once, over both parts.
    attributes.set("combat",
                   std::floor(strengthOf(sum) + strengthOfSkills(partner, attributes["attack"].number())));
    return attributes;
}

double strengthOf(const Value& attributes) {
    Gains sum;
    add(sum, attributes);
    return std::floor(strengthOf(sum));
}

// The team must be beyond the level in the row of his present level: if that says 10, a team at 10
// has to wait and one at 11 may go on.
bool mayRise(const Value& stars, int level, const Value& teamLevel) {
    return !LocalServer::row(DIC_LEVEL, level + 1, "level", stars, "starKey").isNothing() &&
           LocalServer::row(DIC_LEVEL, level, "level", stars, "starKey")["teamlevel"].number() <
               teamLevel.number();
}

Value nextSkillLevel(const Value& partner, const Value& skill) {
    const Value type = LocalServer::row(DIC_FIGHT_SKILL, skill["fatherKey"])["skillType"],
                stars = LocalServer::row(DIC_BASE_PARTNER, partner["fatherid"])["stars"];
    const double next = skill["level"].number() + 1;
    for (const Value::Entry& row : LocalServer::table(DIC_SKILL_UP_LEVEL).fields())
        if (row.value["level"] == next && row.value["skillType"] == type && row.value["starKey"] == stars)
            return row.value;
    return {};
}

// Here reaching the asked level is enough, unlike in mayRise. Takes the row from nextSkillLevel,
// whose nothing counts as not ready.
bool isReadyFor(const Value& skillLevel, const Value& partner, const Value& teamLevel) {
    return !skillLevel.isNothing() && skillLevel["heroLevel"].number() <= partner["level"].number() &&
           skillLevel["teamLevel"].number() <= teamLevel.number();
}

Value grownPartner(const Value& base, int level, int quality) {
    const Value row = LocalServer::row(DIC_BASE_PARTNER, base), stars = row["stars"];
    int realm = 0;
    for (const Value::Entry& step : LocalServer::table(DIC_PARTNER_LEVEL).fields())
        if (step.value["sKey"] == stars && step.value["level"].number() <= level)
            realm = std::max(realm, step.value["fKey"].integer());
    Value skills = List();
    for (const char* skill : {"commonSkills", "powerSkills", "passiveSkills"})
        skills.add(Record{{"id", row[skill]}, {"fatherKey", row[skill]}, {"level", level}});
    Value partner =
        Record{{"fatherid", row["id"]},
               {"id", row["id"]},
               {"leader", 0},
               {"level", level},
               {"realm", realm},
               {"quality", quality},
               {"fives", 0},
               {"exps", LocalServer::row(DIC_LEVEL, level - 1, "level", stars, "starKey")["exp"].number()},
               {"position", 0},
               {"equips", List()},
               {"skills", skills}};
    // Has to be last, since level, realm, quality and skills are read from the finished record.
    partner.merge(attributesOf(partner));
    return partner;
}
