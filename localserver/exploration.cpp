// The wilds beyond the town: steps, those who are in the way, and cards.
#include "engine/base/random.h"
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/chance.h"
#include "localserver/local_server.h"

#include <algorithm>

static constexpr int STEPS = 10, CARDS = 2, CARDS_ON_TABLE = 3;
// The resets among the rights of a VIP level.
static constexpr int RESETS = 8;
// What refusals say (table 100).
static constexpr int IS_CLOSED = 125001, ENDS_HERE = 125002, NO_CARDS = 125003, ISNT_OVER = 125005;

// The role's areas of today, as 25.0 lists them.
static Value areaOf(Role& role, const Value& id) {
    Value areas = role.own("25.0")["explores"], area = areas.find("baseKey", id);
    // An area without a record today starts at step 0 with no resets, and from here on it is
    // listed.
    if (area.isNothing()) areas.add(area = Record{{"baseKey", id}, {"value", 0}, {"rcount", 0}});
    return area;
}

// Counts one step. The tenth adds the area to "completes" and gives its award, but only the first
// time: a reset or a new day leaves that list alone, so walking the area again brings no second
// award.
static void finishStep(Role& role, Value area) {
    area.set("value", area["value"].number() + 1);
    if (area["value"].number() < STEPS) return;
    Value completes = role.own("25.0")["completes"];
    if (std::ranges::any_of(completes.items(), [&](const Value& id) { return id == area["baseKey"]; }))
        return;
    completes.add(area["baseKey"]);
    role.give(LocalServer::row(DIC_EXPLORE, area["baseKey"])["award"]);
}

// Which card the player pointed at doesn't matter: one of those left is drawn at random and taken
// off the table, so none comes twice. The first is free; each later one needs the VIP level and
// the payment of the card event's row.
static Value turnCard(Role& role) {
    Value table = role.own("exploration"), cards = table["cards"];
    if (cards.empty()) throw Refusal{NO_CARDS};
    const Value event = LocalServer::row(DIC_EXPLORE_EVENT, table["area"], "baseKey", CARDS, "eventKey");
    if (table["turned"].number() > 0) {
        role.needVip(splitText(event["condition"], ':')[1]);
        role.pay(event["pay"]);
    }
    const int which = randomWhole(0, static_cast<int>(cards.size()) - 1);
    const std::string award = cards[which].text();
    cards.removeItem(static_cast<size_t>(which));
    table.set("turned", table["turned"].number() + 1);
    role.give(award);
    return Record{{"something", award}};
}

// Whoever comes anew hasn't heard of cards that lie there: his answer was lost, or the program closed. The
// free one is turned for him.
static void turnForgotten(Role& role) {
    const Value table = role.own("exploration");
    if (!table["cards"].empty() && !table["turned"].isYes()) role.show(turnCard(role)["something"]);
}

static Value enter(Role& role, const Value& fields) {
    const Value row = LocalServer::row(DIC_EXPLORE, fields["baseKey"]);
    // One past the highest completed area is open: with 1, 2 and 3 completed, up to 4. With none
    // it is area 1.
    double newest = 1;
    for (const Value& id : role.own("25.0")["completes"].items()) newest = std::max(newest, id.number() + 1);
    if (row.isNothing() || row["id"].number() > newest ||
        role["level"].number() < splitText(row["conditions"], ':')[1].number())
        throw Refusal{IS_CLOSED};
    turnForgotten(role);
    role.own("exploration").set("area", row["id"]);
    return Record();
}

// The award is drawn before the fight because the report carries it, but only a victory gives it
// and counts the step. After a defeat the area stays where it was, so the next step meets the same
// fight again.
static Value fight(Role& role, Value area, const Value& event) {
    // "value" counts finished steps, so 9 means that the tenth is being fought for.
    const bool isLast = area["value"] == STEPS - 1;
    const std::string award =
        pickAward(LocalServer::row(DIC_EXPLORE_EVENT, area["baseKey"], "baseKey", 1, "eventKey")["award"]);
    const FightOutcome outcome = fightOut(
        {.cause = FIGHT_REASON_EXPLORE,
         .left = partnersInLineUp(role.own("2.4")["partners"], role["name"].text(), role["avatar"].integer()),
         .right = npcTeam(event[isLast ? "endNpcId" : "npcId"].integer()),
         .award = award});
    if (outcome.isWon) {
        role.give(award, 1, AFTER_FIGHT);
        finishStep(role, area);
    }
    role.push("9.100", outcome.report);
    return Record{{"something", award}};
}

static Value step(Role& role, const Value& fields) {
    const Value row = LocalServer::row(DIC_EXPLORE, role.own("exploration")["area"]);
    Value area = areaOf(role, row["id"]);
    const Value event =
        LocalServer::row(DIC_EXPLORE_EVENT, row["id"], "baseKey", fields["eventKey"], "eventKey");
    if (event.isNothing()) throw Refusal{WRONG};
    if (area["value"].number() >= STEPS) throw Refusal{ENDS_HERE};
    // Paid after the refusals above and before the outcome is known, so a lost fight costs as much
    // as a won one.
    role.pay("1:11:" + row["deplete"].text());
    // Who goes on has left them.
    role.own("exploration").set("cards", {});
    // The points are numbers of steps counted from 1: with 4 steps finished, a 5 among them means
    // a fight.
    const auto fights = splitText(row["fightPoint"], ':').items();
    if (std::ranges::any_of(fights, [&](const Value& at) { return at == area["value"].number() + 1; }))
        return fight(role, area, event);

    finishStep(role, area);
    if (!(event["eventKey"] == CARDS)) {
        const std::string award = pickAward(event["award"]);
        role.give(award);
        return Record{{"something", award}};
    }
    // Three different ones.
    std::vector<std::string> cards;
    // A repeated draw is thrown away, so the loop ends only if the event's awards hold at least
    // three different ones.
    while (cards.size() < CARDS_ON_TABLE)
        if (std::string award = pickAward(event["award"]); std::ranges::find(cards, award) == cards.end())
            cards.push_back(std::move(award));
    role.own("exploration").set("cards", List{cards[0], cards[1], cards[2]});
    // 0 makes the next card the free one, and tells turnForgotten that it is still due.
    role.own("exploration").set("turned", 0);
    return Record{{"something", cards[0] + "#" + cards[1] + "#" + cards[2]}};
}

static Value reset(Role& role, const Value& fields) {
    Value area = areaOf(role, fields["baseKey"]);
    const double done = area["rcount"].number();
    const int allowed = role.vipNum(RESETS);
    const Value price = splitText(LocalServer::row(DIC_EXPLORE, fields["baseKey"])["resetprice"], ':');
    if (area["value"].number() < STEPS) throw Refusal{ISNT_OVER};
    if (done >= allowed) throw Refusal{NO_RESETS_LEFT};
    // The price grows with each reset of the day: a "50:20" costs 50, then 70, then 90.
    role.pay("1:1:" + numberToString(price[0].number() + price[1].number() * done));
    area.set("value", 0);
    area.set("rcount", done + 1);
    return Record();
}

void serveExploration(LocalServer& server) {
    server.on("25.1", enter);
    server.on("25.2", step);
    server.on("25.3", [](Role& role, const Value&) { return turnCard(role); });
    server.on("25.4", reset);
    // Steps and resets of every area start anew; "completes" stays, and with it the areas that are
    // open.
    server.onNewDay([](Role& role) { role.own("25.0").set("explores", List()); });
}
