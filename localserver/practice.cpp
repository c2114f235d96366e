// Practice rooms: whoever sits in one learns every five minutes, also while nobody plays.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <cmath>

// The key of the grade that a newly opened room starts with; `upgrade` goes on from there by
// `nextKey`.
static constexpr int NEW_GRADE = 1;
// What refusals say (table 100).
static constexpr int SEATED_ALREADY = 114001, IS_TOP = 114002, IS_TAKEN = 114003, VIP_TOO_LOW = 114004,
                     ALL_OPEN = 114005;

// This is the role's own list, so rooms added to it or changed in it stay so.
static Value roomsOf(Role& role) {
    return role.own("14.0")["details"];
}

static Value roomOf(Role& role, const Value& fields) {
    const Value room = roomsOf(role).find("siteId", fields["siteId"]);
    if (room.isNothing()) throw Refusal{WRONG};
    return room;
}

// The room with what its partner is by now. What he gained unseen is told once.
static Value told(Role& role, Value room) {
    if (const Value partner = role.partner(room["partnerId"]);
        room["partnerId"].isYes() && !partner.isNothing())
        room.merge(Record{{"partnerLv", partner["level"]},
                          {"partnerExps", partner["exps"]},
                          {"partnerQuality", partner["quality"]}});
    // Copied before the gain is set to 0, so the answer still carries it while the room counts
    // anew.
    const Value answer = room.copy();
    room.set("growExp", 0);
    return answer;
}

// A `partnerId` of 0 is what marks a room as empty. The grade and `siteTime` stay, as `seat` sets
// the time again.
static void leave(Value room) {
    for (const char* field :
         {"fatherId", "partnerId", "partnerLv", "partnerExps", "partnerQuality", "growExp"})
        room.set(field, 0);
}

// Pays out all full periods since `siteTime` at once, so a long absence needs one call only. With
// a `unitTime` of 300 seconds, 720 seconds make 2.4 periods, so two are paid.
static void learn(Role& role, Value room, double now) {
    if (!room["partnerId"].isYes()) return;
    const Value grade = LocalServer::row(DIC_PARTNER_PRACTICE, room["siteKey"]);
    const double period = grade["unitTime"].number() * 1000,
                 times = std::floor((now - room["siteTime"].number()) / period);
    if (times < 1) return;
    // Moves on by the paid periods and not to `now`: of those 720 seconds, the 120 left over count
    // towards the next period.
    room.set("siteTime", room["siteTime"].number() + times * period);
    const Value partner = role.partner(room["partnerId"]);
    const double before = partner["exps"].number();
    role.partnerLearns(partner["id"], times * grade["speed"].number());
    // Adds what the partner's `exps` really rose by, not what the room offered, so the two cannot
    // drift apart.
    room.set("growExp", room["growExp"].number() + partner["exps"].number() - before);
}

static Value seat(Role& role, const Value& fields, double now) {
    Value room = roomOf(role, fields);
    const Value partner = role.partner(fields["partnerId"]);
    if (partner.isNothing()) throw Refusal{WRONG};
    // A partner sits in one room at a time. Sitting down again in the same room is refused too.
    if (!roomsOf(role).find("partnerId", partner["id"]).isNothing()) throw Refusal{SEATED_ALREADY};
    // Whoever sat here before is put out without a question, and the gain noted for him must not
    // pass to the new one.
    leave(room);
    room.merge(Record{{"fatherId", partner["fatherid"]}, {"partnerId", partner["id"]}, {"siteTime", now}});
    return told(role, room);
}

static Value upgrade(Role& role, const Value& fields) {
    Value room = roomOf(role, fields);
    const Value grade = LocalServer::row(DIC_PARTNER_PRACTICE, room["siteKey"]);
    if (grade["nextKey"].isNothing()) throw Refusal{IS_TOP};
    // Only an empty room can rise, so no partner's running period is paid at a grade that it did
    // not begin with.
    if (room["partnerId"].isYes()) throw Refusal{IS_TAKEN};
    role.pay("1:" + grade["growths"].text());
    room.set("siteKey", grade["nextKey"]);
    return Record();
}

static Value listFree(Role& role) {
    Value free = List();
    for (const Value& partner : role.own("2.4")["partners"].items())
        if (roomsOf(role).find("partnerId", partner["id"]).isNothing())
            free.add(Record{{"id", partner["id"]},
                            {"fatherId", partner["fatherid"]},
                            {"level", partner["level"]},
                            {"exps", partner["exps"]},
                            {"quality", partner["quality"]}});
    return Record{{"results", free}};
}

static Value unlock(Role& role) {
    Value rooms = roomsOf(role);
    // The offer goes by the number of rooms: with two open, row 3 tells the price and the VIP
    // level of the third. No such row means that all are open.
    const Value offer = LocalServer::row(DIC_PRACTICE_UNLOCK, rooms.size() + 1);
    if (offer.isNothing()) throw Refusal{ALL_OPEN};
    if (role.vipLevel() < offer["viplv"].number()) throw Refusal{VIP_TOO_LOW};
    role.pay(offer["something"]);
    Value room = Record{{"siteId", role.newKey()}, {"siteKey", NEW_GRADE}, {"history", 0}, {"siteTime", 0}};
    leave(room);
    rooms.add(room);
    // A copy, so the answer does not change with the room later.
    return room.copy();
}

static Value feed(Role& role, const Value& fields) {
    const Value partner = role.partner(fields["targetKey"]), pill = fields["baseOutfitId"];
    // The third part of `converts` is what one pill teaches: "1:4:50" with a count of 3 gives 150.
    // Whatever teaches nothing is refused before it is paid for.
    const double count = countOf(fields["count"]),
                 exps = splitText(LocalServer::row(DIC_PROP_COST, pill)["converts"], ':')[2].number();
    if (partner.isNothing() || exps <= 0) throw Refusal{WRONG};
    role.pay("2:" + pill.text() + ":" + numberToString(count));
    role.partnerLearns(partner["id"], exps * count);
    return Record{{"exps", partner["exps"]}, {"level", partner["level"]}};
}

void servePractice(LocalServer& server) {
    server.on("14.0", [](Role& role, const Value&) {
        Value details = List();
        // Telling a room also sets its gain to 0, so asking twice in a row shows the gain only the
        // first time.
        for (const Value& room : roomsOf(role).items()) details.add(told(role, room));
        return Record{{"details", details}};
    });
    server.on("14.1",
              [&server](Role& role, const Value& fields) { return seat(role, fields, server.now()); });
    server.on("14.2", [](Role& role, const Value& fields) {
        leave(roomOf(role, fields));
        return Record();
    });
    server.on("14.3", upgrade);
    server.on("14.4", [](Role& role, const Value&) { return listFree(role); });
    server.on("14.5", [](Role& role, const Value&) { return unlock(role); });
    server.on("14.6", feed);
    server.on("14.7", [](Role& role, const Value& fields) { return told(role, roomOf(role, fields)); });
    // `learn` returns early for empty rooms and unfinished periods, so how often this runs does
    // not change what is learnt.
    server.onSecond([&server](Role& role) {
        for (const Value& room : roomsOf(role).items()) learn(role, room, server.now());
    });
}
