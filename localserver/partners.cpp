/*
 * Handles what a player asks for a partner: wearing gear, rising in quality, realm or skill,
 * making a partner from shards, and changing the line-up. Each handler looks up the partner and
 * the table rows and throws a `Refusal` if a condition fails. Only then does it pay, and only
 * after that does it change anything, so a refused request costs nothing. Costs are texts of parts
 * joined by '#', which `pay` takes in one go. Values refer to the role's own data, so a handler
 * copies what it needs from before a change.
 */
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>

// What refusals say (table 100).
static constexpr int IS_TOP = 102010, NOT_ALL_WORN = 102011, REALM_IS_TOP = 102012, PARTNER_TOO_LOW = 102013,
                     HERE_ALREADY = 102014, SKILL_IS_TOP = 106001, SKILL_TOO_EARLY = 106002,
                     WORN_ALREADY = 107003, NOT_IN_BAG = 107004, NOTHING_TO_WEAR = 107005;

// Throws for an id that the role has no partner for, so callers need not check.
static Value partnerOf(Role& role, const Value& id) {
    const Value partner = role.partner(id);
    if (partner.isNothing()) throw Refusal{WRONG};
    return partner;
}

static Value starsOf(const Value& partner) {
    return LocalServer::row(DIC_BASE_PARTNER, partner["fatherid"])["stars"];
}

// --- Gear. A slot is a text: the piece and its state.

static constexpr int WORN = 1, READY = 2, MAKEABLE = 6;

// For the slots "301:1" and "302:2", gear 302 gives 2. A piece without a slot gives 0, which is
// none of the states above.
static int stateOf(const Value& partner, int gear) {
    for (const Value& slot : partner["equips"].items())
        if (const Value fields = splitText(slot, ':'); fields[0] == gear) return fields[1].integer();
    return 0;
}

// Takes an elixir that the bag holds, or one that can be made for it.
static void wear(Role& role, const Value& partner, int gear) {
    const Value row = LocalServer::row(DIC_PROP_EQUIPMENT, gear);
    // A ready piece 301 costs "2:301:1", itself out of the bag. If it has to be made, with `fuses`
    // 500 and `materials` "11:2#12:1", the cost is "1:2:500#2:11:2#2:12:1" instead.
    std::string cost = "2:" + std::to_string(gear) + ":1";
    if (stateOf(partner, gear) == MAKEABLE) {
        cost = "1:2:" + numberToString(row["fuses"].number());
        for (const Value& material : splitText(row["materials"], '#').items())
            cost += "#2:" + material.text();
    }
    // Throws if the role cannot pay, which leaves the slots as they were.
    role.pay(cost);
    // Slots are plain texts, so the list is built anew: "302:2" becomes "302:1" and the others
    // keep their text and their order.
    Value equips = List();
    for (const Value& slot : partner["equips"].items()) {
        const int id = splitText(slot, ':')[0].integer();
        equips.add(id == gear ? std::to_string(id) + ":" + std::to_string(WORN) : slot.text());
    }
    role.partnerChanged(partner["id"], Record{{"equips", equips}});
}

static Value wearOne(Role& role, const Value& fields) {
    const Value partner = partnerOf(role, fields["partnerId"]);
    const int gear = fields["baseEquipId"].integer();
    // State 3 is refused as too low a level, a worn piece as worn, and everything else as not in
    // the bag. That includes a piece that could be made, which only `wearAll` makes.
    if (const int state = stateOf(partner, gear); state != READY)
        throw Refusal{state == WORN ? WORN_ALREADY : state == READY + 1 ? PARTNER_TOO_LOW : NOT_IN_BAG};
    wear(role, partner, gear);
    return Record();
}

static Value wearAll(Role& role, const Value& fields) {
    const Value partner = partnerOf(role, fields["partnerId"]);
    bool isWorn = false;
    // Goes through a copy because `wear` replaces the list. The state is read afresh for each
    // slot, as paying for one piece may change what is left for the next.
    for (const Value& slot : partner["equips"].copy().items()) {
        const int gear = splitText(slot, ':')[0].integer(), state = stateOf(partner, gear);
        if (state != READY && state != MAKEABLE) continue;
        // What is made for one slot may lack the gold for the next.
        try {
            wear(role, partner, gear);
            isWorn = true;
        } catch (const Refusal&) {
            // A refusal reaches the player only while nothing is worn yet; after that the slot is
            // skipped and the next one tried.
            if (!isWorn) throw;
        }
    }
    // Reached without a worn piece only if no slot was ready or makeable, since a failed first try
    // has thrown already.
    if (!isWorn) throw Refusal{NOTHING_TO_WEAR};
    return Record();
}

// --- Rising

static Value raiseQuality(Role& role, const Value& fields) {
    // `partner` shows the new values once it has changed, so the old ones for the answer need a
    // copy.
    const Value partner = partnerOf(role, fields["partnerId"]), before = partner.copy();
    const Value step =
        LocalServer::row(DIC_UP_QUALITY, partner["fatherid"], "baseId", partner["quality"], "quality");
    if (step.isNothing()) throw Refusal{IS_TOP};
    const Value equips = partner["equips"];
    // A single slot in another state is enough to refuse: "301:1" with "302:2" is not ready.
    const bool isReady = std::ranges::all_of(
        equips.items(), [&](const Value& slot) { return splitText(slot, ':')[1] == WORN; });
    if (!isReady) throw Refusal{NOT_ALL_WORN};
    // The pieces are used up.
    role.partnerChanged(partner["id"], Record{{"quality", step["nextQuality"]}, {"equips", List()}});
    return Record{{"equips", partner["equips"]},
                  {"beforeQuality", before["quality"]},
                  {"afterQuality", partner["quality"]},
                  {"beforeCombat", before["combat"]},
                  {"afterCombat", partner["combat"]}};
}

// The cost in shards of a partner, given by its base key: if its row in the table has id 5001, a
// count of 10 gives "2:5001:10".
static std::string shards(const Value& partner, const Value& count) {
    const Value row = LocalServer::row(DIC_PROP_PARTNER, partner, "peopleId");
    if (row.isNothing()) throw Refusal{WRONG};
    return "2:" + row["id"].text() + ":" + count.text();
}

static Value raiseRealm(Role& role, const Value& fields) {
    const Value partner = partnerOf(role, fields["mercenaryId"]), before = partner.copy();
    const Value stars = starsOf(partner);
    // A realm's row is found by its key together with the partner's stars, so partners with
    // different stars climb by different rows. The level and the cost come from the row that is
    // risen to, not from the present one.
    const Value realm = LocalServer::row(DIC_PARTNER_LEVEL, partner["realm"], "fKey", stars, "sKey");
    const Value next = LocalServer::row(DIC_PARTNER_LEVEL, realm["nextKey"], "fKey", stars, "sKey");
    if (realm["nextKey"].isNothing() || next.isNothing()) throw Refusal{REALM_IS_TOP};
    if (partner["level"].number() < next["level"].number()) throw Refusal{PARTNER_TOO_LOW};
    std::string cost = next["needString"].text();
    if (next["needScraps"].isYes()) cost += "#" + shards(partner["fatherid"], next["needScraps"]);
    role.pay(cost);
    role.partnerChanged(partner["id"], Record{{"realm", next["fKey"]}});
    return Record{{"beforeRealm", before["realm"]},
                  {"afterRealm", partner["realm"]},
                  {"beforeCombat", before["combat"]},
                  {"afterCombat", partner["combat"]}};
}

static Value raiseSkill(Role& role, const Value& fields) {
    const Value partner = partnerOf(role, fields["cId"]);
    Value skill = partner["skills"].find("id", fields["skillKey"]);
    const Value step = nextSkillLevel(partner, skill);
    if (step.isNothing()) throw Refusal{SKILL_IS_TOP};
    if (!isReadyFor(step, partner, role["level"])) throw Refusal{SKILL_TOO_EARLY};
    // One skill point is always added to what the table asks, and both are paid together or not at
    // all.
    role.pay(step["needSomething"].text() + "#1:" + std::to_string(RESOURCE_SKILL_POINT) + ":1");
    // `skill` lies inside the partner, so this already changes it; the call below needs no fields
    // and only passes the change on.
    skill.set("level", step["level"]);
    role.partnerChanged(partner["id"]);
    return Record{{"level", step["level"]}};
}

static Value compound(Role& role, const Value& fields) {
    const Value base = LocalServer::row(DIC_BASE_PARTNER, fields["fatherKey"]);
    if (base.isNothing()) throw Refusal{WRONG};
    if (!role.partner(base["id"]).isNothing()) throw Refusal{HERE_ALREADY};
    // `shards` throws if the table has no shards for this partner, so nothing is paid or given
    // then.
    role.pay(shards(base["id"], LocalServer::row(DIC_PROP_PARTNER, base["id"], "peopleId")["needCount"]));
    role.give("3:" + base["id"].text() + ":1");
    return Record();
}

// --- The line-up

static Value move(Role& role, const Value& fields) {
    // If a partner at 2 moves to 5, whoever stood at 5 goes to 2. Place 0 is no place, so moving
    // there pushes nobody out.
    const Value moved = partnerOf(role, fields["partnerId"]), place = fields["position"];
    // Who stood there takes the other one's place.
    for (Value one : role.own("2.4")["partners"].items())
        if (place.isYes() && one["position"] == place) one.set("position", moved["position"]);
    // Has to follow the loop, which still needs the old position of the one who moves.
    role.partnerChanged(moved["id"], Record{{"position", place}});
    role.refreshPartners();
    return Record();
}

// What players do for their partners.
void servePartners(LocalServer& server) {
    server.on("2.6", raiseRealm);
    server.on("2.7", compound);
    server.on("2.10", raiseQuality);
    server.on("2.11", move);
    server.on("6.1", raiseSkill);
    server.on("7.0", wearOne);
    server.on("7.1", wearAll);
}
