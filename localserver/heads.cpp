// The faces that a player can wear: which are his, and how far he is from the others.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>

// How near the companion is whose face it is.
static double nearness(Role& role, const Value& face) {
    // A face belongs to the companion whose table row has the same picture. If the player has no
    // such companion, the answer is 0.
    for (const Value& companion : role.own("10.0")["beautys"].items())
        if (LocalServer::row(DIC_HAREM, companion["beautyKey"])["half"] == face["icon"])
            return companion["intimateLv"].number();
    return 0;
}

// A face's conditions as "how far:how much is needed".
static Value conditions(Role& role, const Value& row) {
    Value conditions = List();
    for (const Value& condition : splitText(row["conditions"], '#').items()) {
        // "kind:needed" or "kind:key:needed".
        const Value fields = splitText(condition, ':');
        // With three parts the middle one is the key to count by, and the last is what is needed:
        // if 12 are reached, "kind:7:40" becomes "12:40". Intimacy is found by the face itself, so
        // a key isn't used for it.
        const bool hasKey = fields.size() > 2;
        const double reached = fields[0] == INTIMACY
                                   ? nearness(role, row)
                                   : role.counted(fields[0].integer(), hasKey ? fields[1] : Value(0));
        conditions.add(numberToString(reached) + ":" + fields[hasKey ? 2 : 1].text());
    }
    return conditions;
}

static bool isLocked(const Value& conditions) {
    // One unmet condition is enough: "12:40" locks, "40:40" doesn't. A face without conditions is
    // open to everybody.
    return std::ranges::any_of(conditions.items(), [](const Value& condition) {
        const Value fields = splitText(condition, ':');
        return fields[0].number() < fields[1].number();
    });
}

void serveHeads(LocalServer& server) {
    server.on("2.15", [](Role& role, const Value&) {
        Value faces = List();
        for (const Value::Entry& row : LocalServer::table(DIC_HEAD_ICON).fields()) {
            const Value asked = conditions(role, row.value);
            // A face that asks for nothing is told as having no conditions at all, not as an empty
            // list.
            faces.add(Record{{"baseKey", row.value["id"]}, {"conditions", asked.empty() ? Value() : asked}});
        }
        return Record{{"avatarDetails", faces}};
    });
    server.on("2.16", [](Role& role, const Value& fields) {
        const Value row = LocalServer::row(DIC_HEAD_ICON, fields["avatarKey"]);
        constexpr int LOCKED = 102026;
        // The conditions are counted again at the moment of choosing, whatever the list showed
        // earlier. An unknown face gets the same refusal as a locked one.
        if (row.isNothing() || isLocked(conditions(role, row))) throw Refusal{LOCKED};
        role.set("avatar", row["id"]);
        return Record{{"avatar", row["id"]}};
    });
}
