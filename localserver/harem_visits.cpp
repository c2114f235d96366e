// Challenges between homes: of each two owners one has guards. And what visitors write on the wall.
#include "localserver/harem_parts.h"

#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/battle.h"

#include <algorithm>

namespace {

constexpr int WITHOUT_FIGHT = 1, WON = 2, LOST = 3, IS_BACK = 111002;
constexpr size_t OFFERED = 2;
constexpr double MINUTE = 60000;

// A field of the parameter, counted from 1.
Value configOf(int place) {
    return splitText(LocalServer::setting("BEAUTY_SEIZE_CONFIG"), '|')[place - 1];
}

// Whose home a companion lives in, by her number: every second one has guards.
bool isGuarded(const Value& beautyKey) {
    return beautyKey.integer() % 2 == 1;
}

// The next two among the other players, as far as they are no stronger than those who dare it.
void offerRivals(Role& role) {
    Value state = role.own("harem"), objects = List();
    const Value players = LocalServer::cast();
    const auto girls = LocalServer::table(DIC_HAREM).fields();
    int next = state["nextRival"].integer();
    for (size_t tried = 0; objects.size() < OFFERED && tried < players.size(); tried++, next++) {
        const Value player = players[next % static_cast<int>(players.size())];
        if (player["level"].number() > role["level"].number() + 8) continue;
        const int key = 61000 + 2 * next + (objects.empty() ? 1 : 0);
        objects.add(Record{{"playerKey", player["key"]},
                           {"playerName", player["name"]},
                           {"playerCombat", player["combat"]},
                           {"playerLevel", player["level"]},
                           {"beautyKey", key},
                           {"fatherKey", girls[static_cast<size_t>(next) % girls.size()].value["id"]},
                           {"enemys", next % 5 == 0 ? 1 : 0}});
    }
    state.set("nextRival", next);
    role.own("10.14").set("objects", objects);
}

// Each change of the list takes ten minutes; after half an hour of them it is closed for a while.
Value coolTime(LocalServer& server, Role& role) {
    const double left = std::max(0., role.own("harem")["coolEnd"].number() - server.now());
    return Record{{"coolTime", left}, {"cooling", left > configOf(4).number() * MINUTE ? 1 : 0}};
}

Value all(LocalServer& server, Role& role) {
    Value answer = role.own("10.14");
    if (answer["objects"].empty()) offerRivals(role);
    const double kept = configOf(7).number() * MINUTE, now = server.now();
    std::erase_if(answer["secretlies"].list(),
                  [&](const Value& guest) { return guest["complyTime"].number() + kept <= now; });
    answer.merge(coolTime(server, role));
    return answer;
}

Value changeRivals(LocalServer& server, Role& role) {
    if (coolTime(server, role)["cooling"].isYes()) throw Refusal{};
    offerRivals(role);
    Value state = role.own("harem");
    state.set("coolEnd", std::max(server.now(), state["coolEnd"].number()) + configOf(3).number() * MINUTE);
    Value answer = coolTime(server, role);
    answer.set("objects", role.own("10.14")["objects"]);
    return answer;
}

FightOutcome fight(LocalServer& server, Role& role, const Value& playerKey, const std::string& award) {
    const Value player = LocalServer::other(playerKey);
    const FightOutcome outcome = fightOut(
        {.cause = FIGHT_REASON_HOUGONGDUOAI,
         .left = partnersInLineUp(role.own("2.4")["partners"], role["name"].text(), role["avatar"].integer()),
         .right = partnersInLineUp(player["partners"], player["name"].text(), player["avatar"].integer()),
         .award = award});
    if (outcome.isWon) role.give(award, 1, AFTER_FIGHT);
    server.afterAnswer([&role, report = outcome.report] { role.push("9.100", report); });
    return outcome;
}

Value challenge(LocalServer& server, Role& role, const Value& beautyKey) {
    const Value rival = role.own("10.14")["objects"].find("beautyKey", beautyKey);
    if (rival.isNothing()) throw Refusal{WRONG};
    role.pay(configOf(5));
    const std::string award = LocalServer::row(DIC_HAREM, rival["fatherKey"])["secretlys"].text();
    int result = WITHOUT_FIGHT;
    if (isGuarded(beautyKey))
        result = fight(server, role, rival["playerKey"], award).isWon ? WON : LOST;
    else
        role.give(award);
    if (result != LOST) {
        role.own("10.14")["secretlies"].add(Record{{"secretlyKey", numberToString(role.newKey())},
                                                   {"beautyKey", beautyKey},
                                                   {"fatherKey", rival["fatherKey"]},
                                                   {"enemyKey", rival["playerKey"]},
                                                   {"enemyName", rival["playerName"]},
                                                   {"enemyLevel", rival["playerLevel"]},
                                                   {"complyTime", server.now()},
                                                   {"makeloveTime", 0}});
        offerRivals(role);
    }
    return Record{
        {"secretlyResult", result}, {"complyTime", server.now()}, {"objects", role.own("10.14")["objects"]}};
}

// Twice as much in the hours that are meant for visits.
Value spendEvening(LocalServer& server, Role& role, const Value& beautyKey) {
    Value guest = role.own("10.14")["secretlies"].find("beautyKey", beautyKey);
    const double now = server.now();
    if (guest.isNothing()) throw Refusal{IS_BACK};
    if (guest["makeloveTime"].number() > TimeUtil::getSecTime(0, now / 1000)) throw Refusal{110004};
    double stamina = staminaOf(1);
    for (const Value& window : splitText(configOf(11), ':').items())
        if (const Value hours = splitText(window, '-');
            now >= TimeUtil::getSecTime(hours[0].integer(), now / 1000) &&
            now <= TimeUtil::getSecTime(hours[1].integer(), now / 1000))
            stamina *= 2;
    guest.set("makeloveTime", now);
    role.change(RESOURCE_TI_LI, stamina);
    return Record{{"makeloveTime", now}, {"loveSomething", "1:5:" + numberToString(stamina)}};
}

Value bringBack(LocalServer& server, Role& role, const Value& key) {
    Value absence = role.own("10.0")["secretlies"].find("secretlyKey", key);
    if (absence.isNothing()) throw Refusal{WRONG};
    if (absence["complyTime"].number() + configOf(7).number() * MINUTE <= server.now())
        throw Refusal{IS_BACK};
    const std::string award = LocalServer::row(DIC_HAREM, absence["fatherKey"])["rescues"].text();
    const bool isWon = fight(server, role, absence["complyKey"], award).isWon;
    if (isWon) absence.set("rescueTime", server.now());
    return Record{{"rescueTime", isWon ? server.now() : 0}};
}

// --- Marks, by the number of the companion in whose home they are

Value marksOf(LocalServer& server, Role& role, const Value& beautyKey) {
    Value marks = role.own("haremMarks");
    const std::string home = beautyKey.text();
    if (!marks.has(home)) marks.set(home, List());
    const double stays = configOf(9).number() * MINUTE, now = server.now();
    std::erase_if(marks[home].list(),
                  [&](const Value& mark) { return mark["markTime"].number() + stays <= now; });
    return marks[home];
}

void addMark(LocalServer& server, Role& role, const Value& beautyKey, const Value& type, const Value& name) {
    Value marks = marksOf(server, role, beautyKey);
    const Value mark = Record{{"noteKey", numberToString(role.newKey())},
                              {"markTime", server.now()},
                              {"markType", type},
                              {"markName", name}};
    constexpr size_t MOST = 3;
    marks.size() < MOST ? marks.add(mark) : marks.setItem(0, mark);
}

Value clearMark(Role& role, const Value& key) {
    for (const Value::Entry& home : role.own("haremMarks").fields()) {
        if (home.value.find("noteKey", key).isNothing()) continue;
        role.pay(configOf(10));
        Value marks = home.value;
        std::erase_if(marks.list(), [&](const Value& mark) { return mark["noteKey"] == key; });
        return Record();
    }
    throw Refusal{WRONG};
}

} // namespace

// As the list of levels says.
double staminaOf(const Value& level) {
    return 5 + 5 * level.number();
}

void beginVisits(LocalServer& server, Role& role) {
    const Value visitor = LocalServer::cast()[13], friendly = LocalServer::cast()[11];
    const Value girls = role.own("10.0")["beautys"], host = girls[0];
    Value away;
    for (const Value& girl : girls.items())
        if (girl["unlockStatus"] == 1) away = girl;
    role.own("10.0")["secretlies"].add(Record{{"secretlyKey", numberToString(role.newKey())},
                                              {"fatherKey", away["beautyKey"]},
                                              {"complyKey", visitor["key"]},
                                              {"complyName", visitor["name"]},
                                              {"enemyKey", role["id"]},
                                              {"complyTime", server.now() - 3 * MINUTE},
                                              {"rescueTime", 0},
                                              {"makeloveTime", 0},
                                              {"markTime", 0},
                                              {"markType", 0}});
    addMark(server, role, host["id"], 1, friendly["name"]);
    addMark(server, role, host["id"], 3, visitor["name"]);
}

void serveVisits(LocalServer& server) {
    server.on("10.14", [&server](Role& role, const Value&) { return all(server, role); });
    server.on("10.8", [&server](Role& role, const Value&) { return changeRivals(server, role); });
    server.on("10.9", [&server](Role& role, const Value& fields) {
        return challenge(server, role, fields["beautyKey"]);
    });
    server.on("10.10", [&server](Role& role, const Value& fields) {
        return spendEvening(server, role, fields["beautyKey"]);
    });
    server.on("10.12", [&server](Role& role, const Value& fields) {
        return bringBack(server, role, fields["secretlyKey"]);
    });
    server.on("10.17", [&server](Role& role, const Value&) {
        role.pay(configOf(6));
        role.own("harem").set("coolEnd", 0);
        return coolTime(server, role);
    });
    server.on("10.16", [&server](Role& role, const Value& fields) {
        return Record{{"marks", marksOf(server, role, fields["beautyKey"])}};
    });
    server.on("10.11", [&server](Role& role, const Value& fields) {
        addMark(server, role, fields["beautyKey"], fields["markType"], role["name"]);
        return Record{{"markTime", server.now()}, {"markType", fields["markType"]}};
    });
    server.on("10.15", [](Role& role, const Value& fields) { return clearMark(role, fields["noteKey"]); });
}
