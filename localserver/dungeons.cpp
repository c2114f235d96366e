// The dungeons: a role's fights there, and what they bring.
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/dungeon_progress.h"
#include "localserver/famous_fights.h"
#include "localserver/local_server.h"

#include <algorithm>

namespace {

// What refusals say (table 100).
constexpr int TOO_FAR = 108001, STORY_FIRST = 108003, ONE_AT_A_TIME = 108004, NO_TICKETS = 108005,
              TOO_FEW_STARS = 108006, OPENED_ALREADY = 108007, EASIER_FIRST = 108008, STARS_MISSING = 108009,
              FIGHTS_LEFT = 108011;

// How often a point's fights of the day can be bought back.
int resetsAllowed(Role& role) {
    constexpr int DUNGEON_RESETS = 4;
    return role.vipNum(DUNGEON_RESETS);
}

int eliteFightsAllowed(Role& role) {
    constexpr int ELITE_FIGHTS = 5;
    return role.vipNum(ELITE_FIGHTS);
}

// --- Fights

// Refuses what can't be fought now. The chest behind the last victory is passed with it.
Value pointToFight(Role& role, int id) {
    const Value row = LocalServer::row(tableOf(id), id);
    // With nothing won yet, the last point is 0 and 0 + 1 would lie far below the elite and hero
    // ids. The maximum lifts it to the first point of the dungeon.
    const int first = id < FIRST_ELITE ? 1 : id < FIRST_HERO ? FIRST_ELITE : FIRST_HERO;
    int next = std::max(lastOf(role, id) + 1, first);
    // If 7 was the last victory and 8 is a chest, a fight at 9 is allowed at once. Whoever asks
    // for the chest itself still finds next at 8.
    if (LocalServer::row(tableOf(id), next)["copyType"] == BOX && !(row["copyType"] == BOX)) next++;
    if (row.isNothing()) throw Refusal{WRONG};
    if (id > next) throw Refusal{TOO_FAR};
    // The story is asked for just at the newest point. Those before it can be fought again without
    // it.
    if (id == next && role["storyIndex"].number() < row["story"].number()) throw Refusal{STORY_FIRST};
    return row;
}

// Tasks ask for victories of one kind, or for any.
void countVictories(Role& role, int id, double times = 1) {
    constexpr int ALL = 0, NORMAL = 1, ELITE = 2, HERO = 3;
    // Each victory is counted twice, under 0 for tasks that take any dungeon and under the number
    // of its own kind.
    role.count(DUNGEON_FIGHTS, ALL, times);
    role.count(DUNGEON_FIGHTS, id < FIRST_ELITE ? NORMAL : id < FIRST_HERO ? ELITE : HERO, times);
}

// Those that fly when the player has watched his first victory at a point. They are his: what he doesn't
// catch comes by letter, for nobody tells whether he let them fall or had closed the program before.
std::string flowersOf(int point) {
    return "flowers " + std::to_string(point);
}

struct Won {
    FightOutcome outcome;
    bool isFirst = false;
};

// Takes the stamina, fights, and gives what a victory brings.
Won fightPoint(Role& role, const Value& row, int team, const Value& awards) {
    const int id = row["id"].integer();
    // Must be taken before setLast below. An entry first made afterwards would count this point as
    // already won, with three stars or the first difficulty.
    Value entry = standing(role, id);
    const int limits = row["limits"].integer();
    // A limit of 0 means that there is none. As "fights" rises with victories alone, a lost fight
    // doesn't use up the day's limit.
    if (limits > 0 && entry["fights"].number() >= limits) throw Refusal{NO_FIGHTS_LEFT};
    const LineUp left = lineUpOf(role);
    // The stamina is taken before the fight and isn't given back after a defeat.
    role.pay("1:" + std::to_string(RESOURCE_TI_LI) + ":" + row["power"].text());
    Won won{fightOut({.cause = FIGHT_REASON_FUBEN, .left = left, .right = npcTeam(team)})};
    Value report = won.outcome.report;
    if (won.outcome.isWon) {
        // Compared before setLast moves the mark, since afterwards no victory would look like the
        // first.
        won.isFirst = id > lastOf(role, id);
        if (won.isFirst) {
            // Say 7 is won here and 8 is a chest: its entry is made now with "fights" at 0. Were
            // it first made after 9 is won, standing would take the chest for one already opened.
            setLast(role, id);
            // A chest that comes next waits, however far the role goes on.
            standing(role, id + 1);
            // The flowers are only noted as owed here. keepFlowers settles them when the client
            // tells what was caught.
            role.owe(flowersOf(id), row["flowerOutputs"]);
            role.give(row["firstString"]);
        }
        entry.set("fights", entry["fights"].number() + 1);
        report.set("something", role.give(awards, 1, AFTER_FIGHT));
        countVictories(role, id);
    } else if (id > lastOf(role, id)) {
        // Defeats count just until the first victory, because fightsTold uses them for points that
        // were never won.
        entry.set("losses", entry["losses"].number() + 1);
    }
    role.push("9.100", report);
    return won;
}

Value openBox(Role& role, const Value& row) {
    Value entry = standing(role, row["id"].integer());
    // For a chest "fights" means that it has been opened. The daily reset leaves it alone for that
    // reason, so a chest can't be opened again the next day.
    if (entry["fights"].isYes()) throw Refusal{OPENED_ALREADY};
    entry.set("fights", 1);
    role.show(role.give(row["outputs"]));
    return Record{{"star", 0}, {"fights", 1}, {"story", role["storyIndex"]}};
}

Value challenge(Role& role, const Value& fields) {
    const int id = fields["baseItemId"].integer();
    const bool isElite = id >= FIRST_ELITE;
    const Value row = pointToFight(role, id);
    if (row["copyType"] == BOX) return openBox(role, row);
    Value own = deeds(role);
    // This limit covers all elite points together and comes on top of the limit of each point. It
    // too is used up by victories alone.
    if (isElite && own["eliteFights"].number() >= eliteFightsAllowed(role)) throw Refusal{NO_FIGHTS_LEFT};
    const Won won = fightPoint(role, row, row["npcTeam"].integer(), row["outputs"]);
    Value entry = standing(role, id);
    // Only stars beyond the best result so far count for tasks: going from 2 to 3 adds 1, and a
    // worse result changes nothing.
    const double more = won.outcome.stars - entry["maxStar"].number();
    if (more > 0) {
        entry.set("maxStar", won.outcome.stars);
        role.count(isElite ? ELITE_STARS : DUNGEON_STARS, isElite ? 0 : 1, more);
    }
    if (isElite && won.outcome.isWon) own.set("eliteFights", own["eliteFights"].number() + 1);
    return Record{{"star", won.outcome.stars}, {"fights", fightsTold(entry)}, {"story", role["storyIndex"]}};
}

Value challengeHero(Role& role, const Value& fields) {
    const int id = fields["baseKey"].integer(), difficult = fields["difficult"].integer();
    const Value row = pointToFight(role, id);
    Value entry = standing(role, id);
    constexpr const char* UNITS[] = {"firstKey", "secondKey", "thirdKey"};
    // Has to come before UNITS is read, as difficult - 1 is its index.
    if (difficult < 1 || difficult > 3) throw Refusal{WRONG};
    // One step above the best so far is allowed. A new point stands at 0 and so begins with 1;
    // after winning 1, both 1 and 2 are open.
    if (difficult > entry["difficult"].number() + 1) throw Refusal{EASIER_FIRST};
    const Value unit = LocalServer::row(DIC_COPY_HERO_UINT, row[UNITS[difficult - 1]]);
    const Won won = fightPoint(role, row, unit["npcTeamKey"].integer(), unit["outputs"]);
    // The maximum keeps an easier victory from lowering the record. Though entry was taken before
    // the fight, it shows the fights that fightPoint has added, since both share the stored
    // record.
    if (won.outcome.isWon) entry.set("difficult", std::max<double>(difficult, entry["difficult"].number()));
    return Record{
        {"story", role["storyIndex"]}, {"difficult", entry["difficult"]}, {"fights", entry["fights"]}};
}

// A point with enough stars is won again without a fight, for stamina and tickets.
Value sweep(Role& role, const Value& fields) {
    const int id = fields["baseItemId"].integer();
    const Value row = pointToFight(role, id);
    Value entry = standing(role, id);
    int count = static_cast<int>(countOf(fields["count"]));
    if (row["copyType"] == BOX) throw Refusal{WRONG};
    if (entry["maxStar"].number() < row["starts"].number()) throw Refusal{TOO_FEW_STARS};
    if (count > 1 && role.vipLevel() < row["viplv"].number()) throw Refusal{ONE_AT_A_TIME};
    // Cut down to what is left of the day: with a limit of 5 and 3 fights done, a wish for 10
    // becomes 2. If nothing is left, the next line refuses.
    if (row["limits"].isYes()) count = std::min(count, row["limits"].integer() - entry["fights"].integer());
    if (count < 1) throw Refusal{NO_FIGHTS_LEFT};
    // Asked beforehand so that missing tickets get a refusal of their own. The payment below takes
    // stamina and tickets together, count times.
    if (!role.canPay(row["doloopString"], count)) throw Refusal{NO_TICKETS};
    role.pay("1:" + std::to_string(RESOURCE_TI_LI) + ":" + row["power"].text() + "#" +
                 row["doloopString"].text(),
             count);
    // Awards are given once per victory and not multiplied, so the client gets a result for each.
    Value results = List();
    for (int i = 0; i < count; i++)
        results.add(role.give(row["wipeouts"].text() + "#" + row["extraouts"].text(), 1, AFTER_RESULT));
    entry.set("fights", entry["fights"].number() + count);
    // A sweep counts for tasks like as many fights won. Stars and the last victory stay as they
    // are.
    countVictories(role, id, count);
    return Record{{"results", results}, {"fights", entry["fights"]}};
}

Value resetPoint(Role& role, const Value& fields) {
    const int id = fields["baseItemId"].integer();
    const Value row = pointToFight(role, id), steps = splitText(row["resetPrice"], ':');
    Value entry = standing(role, id);
    // A point can be reset only when its fights for the day are used up.
    if (entry["fights"].number() < row["limits"].number()) throw Refusal{FIGHTS_LEFT};
    if (entry["resets"].number() >= resetsAllowed(role)) throw Refusal{NO_RESETS_LEFT};
    // It costs what the arena's challenges cost.
    const Value currency =
        splitText(splitText(LocalServer::setting("CONTEST_CONFIG_STRING"), '#')[2], ':')[0];
    // Each reset of the day costs more than the one before. With a resetPrice of "20:10" the first
    // costs 20, the second 30 and the third 40.
    const double price = steps[0].number() + steps[1].number() * entry["resets"].number();
    role.pay("1:" + currency.text() + ":" + numberToString(price));
    entry.set("fights", 0);
    entry.set("resets", entry["resets"].number() + 1);
    return Record();
}

Value claimChapter(Role& role, const Value& fields) {
    const Value id = fields["duplicateId"], row = LocalServer::row(DIC_COPY_SECTION, id);
    Value claimed = deeds(role)["claimed"];
    // The stars are added up anew from the points. A chapter that the role hasn't reached isn't in
    // the list and is refused.
    const Value chapter = chapters(role, id.integer() < 500 ? 1 : FIRST_ELITE).find("duplicate", id);
    if (chapter.isNothing()) throw Refusal{WRONG};
    if (claimed.has(id.text())) throw Refusal{OPENED_ALREADY};
    if (chapter["total"].number() < row["maxStart"].number()) throw Refusal{STARS_MISSING};
    // Marked before the award is given, so the same chapter is refused from then on.
    claimed.set(id.text(), 1);
    const std::string awards = role.give(row["fulls"]);
    role.show(awards);
    return Record{{"something", awards}};
}

// Nobody catches more than flew.
Value keepFlowers(Role& role, const Value& fields) {
    const std::string flowers = flowersOf(fields["itemKey"].integer());
    const Value all = sumAwards(fields["flowerString"]);
    std::string caught, missed;
    // Goes through what is owed and not through what the client claims, so a thing that didn't fly
    // brings nothing. If 5 flew, a claim of 9 gives 5, one of -2 gives 0, and one of 3 gives 3 and
    // leaves 2 as missed.
    for (const Value& flown : sumAwards(role.own("owed")[flowers]).items()) {
        double count = 0;
        for (const Value& one : all.items())
            if (one[0] == flown[0] && one[1] == flown[1])
                count = std::clamp(one[2].number(), 0., flown[2].number());
        const std::string thing = "#" + flown[0].text() + ":" + flown[1].text() + ":";
        if (count > 0) caught += thing + numberToString(count);
        if (count < flown[2].number()) missed += thing + numberToString(flown[2].number() - count);
    }
    role.give(caught);
    // The debt is replaced by what was missed, or emptied. A repeated message can thus draw only
    // on what is still owed.
    role.owe(flowers, missed.empty() ? Value() : Value(missed));
    return Record();
}

} // namespace

void serveDungeons(LocalServer& server) {
    server.on("8.2", [](Role& role, const Value&) {
        return Record{{"duplicates", chapters(role, 1)},
                      {"story", role["storyIndex"]},
                      {"lastItem", role["duplicateIndex"]},
                      {"maxreset", resetsAllowed(role)}};
    });
    server.on("8.7", [](Role& role, const Value&) {
        return Record{{"elites", chapters(role, FIRST_ELITE)},
                      {"lastElite", deeds(role)["elite"]},
                      {"totalCount", deeds(role)["eliteFights"].number()},
                      {"maxCount", eliteFightsAllowed(role)}};
    });
    server.on("8.8", [](Role& role, const Value&) {
        return Record{{"difficults", chapters(role, FIRST_HERO)},
                      {"lastIndex", deeds(role)["hero"]},
                      {"totalCount", 0},
                      {"maxCount", 0}};
    });
    server.on("8.3", challenge);
    server.on("8.4", [](Role& role, const Value& fields) { return sweep(role, fields); });
    server.on("8.5", [](Role& role, const Value& fields) { return claimChapter(role, fields); });
    server.on("8.6", [](Role& role, const Value& fields) { return resetPoint(role, fields); });
    server.on("8.9", challengeHero);
    server.on("8.10", [](const Value& fields) {
        const int id = fields["baseKey"].integer();
        if (LocalServer::row(tableOf(id), id).isNothing()) throw Refusal{WRONG};
        return famousFights(tableOf(id), id);
    });
    server.on("19.2", [](Role& role, const Value& fields) { return keepFlowers(role, fields); });
    // What an older version of this server saw flying, and nobody has caught.
    server.onTime("flowersFall", [](Role& role, const Value& point) {
        const Value own = deeds(role);
        if (own["flying"]["point"] == point && !own["caught"].has(point.text()))
            role.owe("older flowers", LocalServer::row(DIC_COPY_POINT, point)["flowerOutputs"]);
    });
    // Only points with an entry are visited, which is enough, as the others have nothing to set
    // back. Stars, difficulties, losses and opened chests stay.
    server.onNewDay([](Role& role) {
        Value own = deeds(role);
        own.set("eliteFights", 0);
        for (const Value::Entry& point : own["points"].fields()) {
            Value entry = point.value;
            if (!(LocalServer::row(tableOf(point.key.integer()), point.key)["copyType"] == BOX))
                entry.set("fights", 0);
            entry.set("resets", 0);
        }
    });
}
