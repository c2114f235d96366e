/*
 * Requests 24.1 to 24.7 are answered here: arts are made from pieces, filled with vitality,
 * raised, carried, laid off and taken back to their first step. Apart from compose, a handler
 * finds its art by wakeKey in the role's 24.0 data, and the two that raise it read the table row
 * of the step it is on. Their own checks come before anything is paid. What an art is worth to its
 * owner stands in its attributes, which artChanged works out, so it has to run after a new level,
 * stage or owner. Costs and returns are award texts of three parts, joined by #.
 */
#include "localserver/arts.h"

#include "game/data/tables.h"
#include "game/items/xinfa_strength.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <map>

static Value baseOf(const Value& art) {
    return LocalServer::row(DIC_XIN_FA_BASE, art["fatherKey"]);
}

// The step that an art is on in one of its ladders, or a neighbouring one.
static Value levelOf(const Value& art, int further = 0) {
    // Step and quality together pick the row. Beyond the last step there is none, and raiseLevel
    // takes that as the sign that the art can grow no further; raiseStage does the same with
    // stageOf.
    return LocalServer::row(DIC_XIN_FA_LEVEL_CONFIG, art["level"].integer() + further, "levelKey",
                            baseOf(art)["quality"], "qualityKey");
}

static Value stageOf(const Value& art, int further = 0) {
    return LocalServer::row(DIC_XIN_FA_STEP_CONFIG, art["stage"].integer() + further, "stageKey",
                            baseOf(art)["quality"], "qualityKey");
}

// Without a count, as compose calls it, the piece's own scrapCount is the price of a whole art.
// Stages pass the count from their own row.
static std::string piecesOf(const Value& artId, const Value& count) {
    const Value piece = LocalServer::row(DIC_PROP_XIN_FA_PIECE, artId, "fatherKey");
    return "2:" + piece["id"].text() + ":" + (count.isNothing() ? piece["scrapCount"] : count).text();
}

// In the words of table 100.
constexpr int TEAM_TOO_LOW = 124001, NOT_FULL = 124002, ART_IS_PERFECT = 124003;
// A role exactly at the asked level passes.
static void checkTeam(Role& role, const Value& step) {
    if (role["level"].number() < step["teamlevel"].number()) throw Refusal{TEAM_TOO_LOW};
}

static Value artOf(Role& role, const Value& key) {
    const Value art = role.own("24.0")["awakes"].find("wakeKey", key);
    if (art.isNothing()) throw Refusal{WRONG};
    return art;
}

// An art strengthens attacks of its element, or guards against them; here all of them count as one.
void artChanged(Role& role, Value art) {
    constexpr int ATTACK = 2, DEFENCE = 3, FIRST_GUARD = 141;
    constexpr double OF_SAME_ELEMENT = 1.2;
    // An art that nobody carries keeps its old attributes. They are worked out when equip has set
    // an owner and calls this.
    if (!art["ownerKey"].isYes()) return;
    const Value effect = LocalServer::row(DIC_XIN_FA_EFFECT, art["fatherKey"], "fatherKey", 1, "show");
    double value = xinfaStrength(effect, stageOf(art), art["level"].integer());
    // With a partner of the art's own element a strength of 101 becomes floor(121.2) = 121.
    if (baseOf(art)["five"] == LocalServer::row(DIC_BASE_PARTNER, art["ownerKey"])["category"])
        value = std::floor(value * OF_SAME_ELEMENT);
    // An effectType of 140 still gives attribute 2, and 141 gives 3, so the text becomes for
    // example "3:121".
    const int attribute = effect["effectType"].integer() < FIRST_GUARD ? ATTACK : DEFENCE;
    art.set("attributes", std::to_string(attribute) + ":" + numberToString(value));
    role.partnerChanged(art["ownerKey"]);
}

static void takeOff(Role& role, Value art) {
    // The owner has to be read before the merge sets it to 0, or the partner who loses the art
    // would not be told. An art without an owner passes through without telling a partner.
    const Value owner = art["ownerKey"];
    art.merge(Record{{"ownerKey", 0}, {"position", 0}});
    if (owner.isYes()) role.partnerChanged(owner);
}

static Value compose(Role& role, const Value& fields) {
    const Value art = fields["fatherKey"];
    if (LocalServer::row(DIC_XIN_FA_BASE, art).isNothing()) throw Refusal{WRONG};
    role.pay(piecesOf(art, {}));
    role.give("4:" + art.text() + ":1");
    return Record();
}

static Value inject(Role& role, const Value& fields) {
    Value art = artOf(role, fields["awakeKey"]);
    // Raising a level does not use vitality up, so the amount held runs on, and the room is what
    // it lacks to the mark of the present level. With a mark of 100, 80 held and 50 offered, 20
    // are paid. A full art takes 0 without a refusal.
    const double room = levelOf(art)["vitality"].number() - art["vitality"].number();
    const double qi = std::min(countOf(fields["vitality"]), room);
    if (qi < 0) throw Refusal{WRONG};
    role.pay("1:" + std::to_string(RESOURCE_ZHEN_QI) + ":" + numberToString(qi));
    art.set("vitality", art["vitality"].number() + qi);
    return art;
}

static Value raiseLevel(Role& role, const Value& fields) {
    Value art = artOf(role, fields["awakeKey"]);
    const Value level = levelOf(art);
    // The present row holds the price of leaving this level; the next one is looked up just to see
    // that it exists.
    if (levelOf(art, 1).isNothing()) throw Refusal{ART_IS_PERFECT};
    if (art["vitality"].number() < level["vitality"].number()) throw Refusal{NOT_FULL};
    checkTeam(role, level);
    role.pay(level["something"]);
    art.set("level", art["level"].integer() + 1);
    artChanged(role, art);
    return art;
}

static Value raiseStage(Role& role, const Value& fields) {
    Value art = artOf(role, fields["awakeKey"]);
    const Value stage = stageOf(art);
    if (stageOf(art, 1).isNothing()) throw Refusal{ART_IS_PERFECT};
    checkTeam(role, stage);
    std::string cost = stage["something"].text();
    // Some stages also cost pieces of the same art, which join the other costs in one payment.
    if (stage["scrapCount"].isYes()) cost += "#" + piecesOf(art["fatherKey"], stage["scrapCount"]);
    role.pay(cost);
    art.set("stage", art["stage"].integer() + 1);
    artChanged(role, art);
    return art;
}

static Value equip(Role& role, const Value& fields) {
    Value art = artOf(role, fields["awakeKey"]);
    const Value owner = fields["ownerKey"], place = fields["position"];
    if (role.partner(owner).isNothing() || place.integer() < 1 || place.integer() > 6) throw Refusal{WRONG};
    // The order matters: first the place is cleared, then the art leaves its former owner, then it
    // gets the new one. takeOff wipes owner and place, so it cannot follow the merge, and
    // artChanged needs the new owner.
    for (const Value& other : role.own("24.0")["awakes"].items())
        if (other["ownerKey"] == owner && other["position"] == place) takeOff(role, other);
    takeOff(role, art);
    art.merge(Record{{"ownerKey", owner}, {"position", place}});
    artChanged(role, art);
    return Record();
}

static Value unequip(Role& role, const Value& fields) {
    takeOff(role, artOf(role, fields["awakeKey"]));
    return Record();
}

// What has gone into an art, by what awards call it ("1:14").
using Amounts = std::map<std::string, double>;
static void addSpent(Amounts& spent, const Value& art) {
    auto add = [&](const Value& cost) {
        for (const Value& one : awardSplit(cost).items())
            spent[one[0].text() + ":" + one[1].text()] += one[2].number();
    };
    spent["1:" + std::to_string(RESOURCE_ZHEN_QI)] += art["vitality"].number();
    // At level 4 the offsets -3, -2 and -1 read the rows of levels 1, 2 and 3, those that
    // raiseLevel charged. At level 1 nothing is added.
    for (int back = art["level"].integer() - 1; back > 0; back--) add(levelOf(art, -back)["something"]);
    for (int back = art["stage"].integer() - 1; back > 0; back--) {
        const Value stage = stageOf(art, -back);
        add(stage["something"]);
        if (stage["scrapCount"].isYes()) add(piecesOf(art["fatherKey"], stage["scrapCount"]));
    }
}

// Most of it comes back.
static Value restore(Role& role, const Value& fields) {
    constexpr double SHARE = 0.9;
    Value breaks = List();
    Amounts spent;
    for (int i = 1; i <= 6; i++)
        if (const Value key = fields["awakeKey" + std::to_string(i)]; key.isYes()) {
            // All keys are looked up and counted before an art is changed. An unknown key thus
            // refuses with everything still in place, and the next loop wipes the very level,
            // stage and vitality that are counted here.
            addSpent(spent, artOf(role, key));
            breaks.add(key);
        }
    if (breaks.empty()) throw Refusal{WRONG};
    for (const Value& key : breaks.items()) {
        Value art = artOf(role, key);
        takeOff(role, art);
        art.merge(Record{{"level", 1}, {"stage", 1}, {"vitality", 0}});
    }
    // Rounding down comes after adding up: two arts that took 5 of a thing each return floor(10 *
    // 0.9) = 9, where one by one they would return 4 + 4. A total of 1 gives 0 and is left out.
    std::string back;
    for (const auto& [what, count] : spent)
        if (const double share = std::floor(count * SHARE); share > 0)
            back += (back.empty() ? "" : "#") + what + ":" + numberToString(share);
    role.show(role.give(back));
    return Record{{"breaks", breaks}};
}

// Arts: how they are made, grow, and are carried.
void serveArts(LocalServer& server) {
    server.on("24.1", compose);
    server.on("24.2", inject);
    server.on("24.3", raiseLevel);
    server.on("24.4", raiseStage);
    server.on("24.5", equip);
    server.on("24.6", unequip);
    server.on("24.7", restore);
}
