// The daily challenge: three bosses who hold still for a while. The harder they are hit, the more they give.
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/local_server.h"

static constexpr int NO_PURCHASES_LEFT = 117001;

// The extra reward of the highest band that a result has reached, as an award's type, id and count.
static Value extraFor(const Value& boss, double result) {
    // Keeps the band with the greatest capacity that isn't above the result, in whatever order the
    // rows come. With bands at 100, 500 and 900, a result of 600 reaches the one at 500. Where two
    // are equal, the later row wins.
    Value reached;
    for (const Value::Entry& band : LocalServer::table(DIC_DAILY_CHANGE_PRIZE).fields())
        if (band.value["bossKey"] == boss["id"] && band.value["capacity"].number() <= result &&
            band.value["capacity"].number() >= reached["capacity"].number())
            reached = band.value;
    return splitText(reached["something"], ':');
}

static Value fight(Role& role, const Value& fields) {
    constexpr int BY_ROUNDS = 2;
    // This shares the role's stored record, so what is set on it below stays for the day.
    Value today = role.own("17.1");
    const Value boss = LocalServer::row(DIC_DAILY_CHANGE_BOSS, fields["bossKey"]);
    if (boss.isNothing()) throw Refusal{WRONG};
    const LineUp left = lineUpOf(role);
    if (!(today["lastCount"].number() > 0)) throw Refusal{NO_FIGHTS_LEFT};
    // Paying comes before the count goes down, so a payment that throws doesn't use up a fight.
    // From here on the fight is spent, however it ends.
    role.pay("1:" + std::to_string(RESOURCE_TI_LI) + ":" + boss["takeres"].text());
    today.set("lastCount", today["lastCount"].number() - 1);

    const FightOutcome outcome = fightOut({.cause = FIGHT_REASON_RICHANGTIAOZHAN,
                                           .left = left,
                                           .right = npcTeam(boss["npcTeamKey"].integer()),
                                           // The table counts the turns of both sides.
                                           .rounds = boss["maxbount"].integer() / 2,
                                           .fury = 0});
    // The boss's type decides what is measured against the bands: the rounds fought or the damage
    // done.
    const Value base = splitText(boss["something"], ':'),
                extra = extraFor(boss, boss["type"] == BY_ROUNDS ? outcome.rounds : outcome.damage());
    // Type and id come from the base reward, and the extra one adds just its count. A base of
    // "1:2:300" with an extra of "1:2:50" is given as "1:2:350".
    const std::string thing = base[0].text() + ":" + base[1].text() + ":";
    // The answer is a copy, so that extraSomething reaches the client without being kept in the
    // role's record.
    Value report = outcome.report, answer = today.copy();
    report.set("something",
               role.give(thing + numberToString(base[2].number() + extra[2].number()), 1, AFTER_FIGHT));
    if (extra.size() > 2) answer.set("extraSomething", thing + extra[2].text());
    role.push("9.100", report);
    return answer;
}

static Value buy(Role& role) {
    constexpr int DAILY_CHALLENGES = 1;
    Value today = role.own("17.1");
    // The number of purchases a day depends on the VIP level. Both counters rise together below:
    // one more fight to use, one purchase fewer left.
    if (today["buyCount"].number() >= role.vipNum(DAILY_CHALLENGES)) throw Refusal{NO_PURCHASES_LEFT};
    role.pay("1:" + LocalServer::setting("DAILY_BOSS_BUYS_PRICE").text());
    for (const char* count : {"lastCount", "buyCount"}) today.set(count, today[count].number() + 1);
    return Record();
}

void serveDailyChallenge(LocalServer& server) {
    server.on("17.2", fight);
    server.on("17.3", [](Role& role, const Value&) { return buy(role); });
    // Both counters are overwritten, so fights left from yesterday, bought ones included, don't
    // carry over.
    server.onNewDay([](Role& role) {
        role.own("17.1").merge(
            Record{{"lastCount", LocalServer::setting("DAILY_BOSS_FREE_FIGHTS")}, {"buyCount", 0}});
    });
}
