// The hidden families: one road through all of them, on which the partners keep their wounds.
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>

static constexpr int GOES_ON = 0, BONUS_OWED = 2, COMPLETE = 5;
// What refusals say (table 100).
static constexpr int HAS_FALLEN = 113001, BONUS_FIRST = 113002, ALL_BEATEN = 113003, NO_MORE_RESETS = 113004,
                     BONUS_CHOSEN = 113005, CHEST_BOUGHT = 113006, NOT_PASSED = 113007;

static Value familyOf(const Value& run) {
    return LocalServer::row(DIC_HIDDEN_FAMILY, run["practiceId"]);
}

// The run with the partners as they are now: those who have grown keep their share of hit points.
static Value current(Role& role) {
    // Built anew from the partners the role has now, so one who is gone drops out and a new one
    // comes in unhurt and without a place.
    Value run = role.own("13.0"), details = List();
    const Value partners = role.own("2.4")["partners"];
    for (const Value& partner : partners.items()) {
        const Value before = run["details"].find("sequence", partner["id"]);
        // Wounds are kept as a share: 300 of 1000 becomes 360 when the maximum has grown to 1200.
        // Rounding up keeps the living above 0, and the fallen stay at 0.
        const double maxhp = partner["hp"].number(),
                     part = before.isNothing() ? 1 : before["hp"].number() / before["maxhp"].number();
        details.add(Record{{"sequence", partner["id"]},
                           {"fatherId", partner["fatherid"]},
                           {"level", partner["level"]},
                           {"quality", partner["quality"]},
                           {"position", before["position"].integer()},
                           {"hp", std::ceil(maxhp * part)},
                           {"maxhp", maxhp}});
    }
    run.set("details", details);
    run.set("totals", partners.size());
    return run;
}

static Value place(Role& role, const Value& fields) {
    const Value details = current(role)["details"], position = fields["position"];
    Value partner = details.find("sequence", fields["sequence"]);
    if (partner.isNothing()) throw Refusal{WRONG};
    if (!(partner["hp"].number() > 0)) throw Refusal{HAS_FALLEN};
    const Value before = partner["position"];
    // Whoever stood there gets the place this partner leaves. Position 0 is no place and can be
    // shared, so taking somebody out moves nobody else.
    for (Value other : details.items())
        if (position.isYes() && other["position"] == position) other.set("position", before);
    partner.set("position", position);
    return Record();
}

// Those who stand in the trial's line-up, with their wounds and the bonuses of this run.
static LineUp teamOf(Role& role, const Value& run) {
    Value team = List();
    for (const Value& member : run["details"].items()) {
        if (!(member["hp"].number() > 0)) continue;
        // A copy, because the position and the bonuses of the trial mustn't reach the role's own
        // partner.
        Value fighter = role.partner(member["sequence"]).copy();
        fighter.set("position", member["position"]);
        for (const Value& bonus : run["additions"].items()) {
            const Value pair = splitText(bonus, ':');
            const std::string attribute = LocalServer::row(DIC_PROPERTY, pair[0])["varName"].text();
            // A bonus is a percentage, and several multiply: 1000 with two of 10 becomes 1100,
            // then 1210.
            fighter.set(attribute, std::round(fighter[attribute].number() * (1 + pair[1].number() / 100)));
        }
        team.add(fighter);
    }
    LineUp left = lineUpOf(role, team);
    for (Combatant& fighter : left.fighters) {
        // The fighter is found by his "fatherId" here, so two partners in one team mustn't share
        // one. His share of hit points is taken of the maximum with bonuses: 360 of 1200 lets him
        // start with 363 of 1210.
        const Value member = run["details"].find("fatherId", fighter.baseId);
        fighter.startHp = std::ceil(fighter.hp * member["hp"].number() / member["maxhp"].number());
    }
    return left;
}

// The way goes on to the next host, the next family, or ends.
static void advance(Role& role, Value run) {
    const Value family = run["practiceId"], host = run["monsterIndex"];
    // Family and host in one number: host 5 of family 3 is 305. It grows along the road as long as
    // a family has fewer than 100 hosts, so "history" can keep the farthest victory through all
    // resets.
    const double beaten = family.number() * 100 + host.number();
    run.set("history", std::max(run["history"].number(), beaten));
    role.reach(HIDDEN_FAMILY, 0, run["history"].number());
    role.give(LocalServer::row(DIC_BAG_TYPE, family, "familyKey", host, "levelKey")["something"], 1,
              AFTER_FIGHT);
    if (host.number() < splitText(familyOf(run)["monsters"], '#').size())
        return run.set("monsterIndex", host.number() + 1);
    role.give(familyOf(run)["clearSomething"], 1, AFTER_FIGHT);
    // The run already stands at the next family while the bonus for the last one is owed, which is
    // why chooseBonus looks one family back.
    const Value next = family.number() + 1;
    if (LocalServer::row(DIC_HIDDEN_FAMILY, next).isNothing()) return run.set("schedule", COMPLETE);
    run.merge(Record{{"practiceId", next}, {"monsterIndex", 1}, {"schedule", BONUS_OWED}});
}

static Value fight(Role& role) {
    Value run = current(role);
    if (!(run["schedule"] == GOES_ON)) throw Refusal{run["schedule"] == COMPLETE ? ALL_BEATEN : BONUS_FIRST};
    const LineUp left = teamOf(role, run);
    // "monsterIndex" counts from 1, the list from 0.
    const Value host = splitText(familyOf(run)["monsters"], '#')[run["monsterIndex"].integer() - 1];
    const FightOutcome outcome =
        fightOut({.cause = FIGHT_REASON_YINCANGSHIJIA, .left = left, .right = npcTeam(host.integer())});
    // Wounds are written down whether the fight is won or lost. The fight's maximum includes
    // bonuses, so only the share is carried over: 605 of 1210 leaves 600 of 1200.
    for (const Survivor& one : outcome.left) {
        Value member = run["details"].find("fatherId", one.baseId);
        member.set("hp", std::ceil(member["maxhp"].number() * one.hp / one.maxHp));
    }
    if (outcome.isWon) advance(role, run);
    role.push("9.100", outcome.report);
    return run;
}

static Value reset(Role& role) {
    Value run = current(role);
    // One price for each reset of the day; past the end of the list there is none and the reset is
    // refused.
    const Value price =
        splitText(LocalServer::setting("CHALLENGE_RESETS_STRING"), '#')[run["resetCount"].integer()];
    if (price.isNothing()) throw Refusal{NO_MORE_RESETS};
    role.pay("1:" + price.text());
    for (Value member : run["details"].items()) member.set("hp", member["maxhp"]);
    // "history" and "buys" aren't touched, so chests stay open to whoever has earned them and
    // can't be bought twice.
    run.merge(Record{{"practiceId", 1},
                     {"monsterIndex", 1},
                     {"schedule", GOES_ON},
                     {"resetCount", run["resetCount"].number() + 1},
                     {"additions", List()}});
    return run;
}

static Value chooseBonus(Role& role, const Value& fields) {
    Value run = role.own("13.0");
    if (!(run["schedule"] == BONUS_OWED)) throw Refusal{BONUS_CHOSEN};
    const Value cleared = LocalServer::row(DIC_HIDDEN_FAMILY, run["practiceId"].number() - 1);
    for (const Value& offer : splitText(cleared["additions"], '#').items())
        if (splitText(offer, ':')[0] == fields["addCode"]) {
            // The offer is kept as the table has it, code and percentage, for teamOf to split; the
            // client names only the code.
            run["additions"].add(offer);
            run.set("schedule", GOES_ON);
            return Record();
        }
    throw Refusal{WRONG};
}

static Value buyChest(Role& role, const Value& fields) {
    const Value family = fields["familyKey"], row = LocalServer::row(DIC_HIDDEN_FAMILY, family);
    const Value run = role.own("13.0");
    Value buys = run["buys"];
    if (row.isNothing()) throw Refusal{WRONG};
    if (std::ranges::count(buys.items(), family)) throw Refusal{CHEST_BOUGHT};
    const double hosts = static_cast<double>(splitText(row["monsters"], '#').size());
    // Family 2 with 5 hosts needs a "history" of at least 205, so a victory in a later family,
    // such as 301, is enough, too.
    if (run["history"].number() < family.number() * 100 + hosts) throw Refusal{NOT_PASSED};
    role.pay(row["buyPrice"]);
    buys.add(family);
    role.show(role.give(row["buyString"]));
    return Record();
}

void serveHiddenFamilies(LocalServer& server) {
    server.on("13.0", [](Role& role, const Value&) { return current(role); });
    server.on("13.1", place);
    server.on("13.2", [](Role& role, const Value&) { return fight(role); });
    server.on("13.3", [](Role& role, const Value&) { return reset(role); });
    server.on("13.4", chooseBonus);
    server.on("13.6", buyChest);
    // Only the count of resets starts anew; the road, the wounds and the bonuses go on over the
    // day.
    server.onNewDay([](Role& role) { role.own("13.0").set("resetCount", 0); });
}
