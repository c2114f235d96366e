// The valleys of friends: what the cast holds there, and those who need help today.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/chance.h"
#include "localserver/friends.h"
#include "localserver/raid.h"

#include <algorithm>
#include <cmath>

static constexpr int ALREADY_HELPED = 400004, NO_MORE_HELP = 122007;
// One of the cast explores for four hours at a time, again and again.
static constexpr double MINUTE = 60000, HOUR = 60 * MINUTE, EXPLORES = 4;

// Of the cast the first two friends are in trouble every day, each in his own way, until they are helped.
static int troubleOf(LocalServer& server, Role& role, const Value& friendKey, const Value& captureKey) {
    // Counts only friends without a role on this machine. With the list cast A, player P, cast B,
    // cast C, A is robbed (1), P is passed over, B is disheartened (2), and C would be 3, which is
    // no trouble. Who isn't on the list has none either.
    int trouble = ROBBED;
    for (const Value& one : role.own("21.0")["friends"].items()) {
        if (one["roleKey"] == friendKey)
            return trouble <= DISHEARTENED && !role.own("helped").has(captureKey.text()) ? trouble : 0;
        if (!server.roleWith(one["roleKey"])) trouble++;
    }
    return 0;
}

// Players of this machine have their own. One of the cast explores from his first stronghold all day, and his
// other partners defend what he holds.
static Value valleyOf(LocalServer& server, Role& role, const Value& friendKey) {
    // For a player this yields copies made for the client. Changing them doesn't change his
    // valley, which is why help fetches the capture once more.
    if (Role* player = server.roleWith(friendKey)) return strongholdsOf(server, *player);
    const Value person = LocalServer::other(friendKey), partners = person["partners"];
    // Nothing of the cast's valley is stored; it is worked out from the clock at each request. The
    // start is rounded down to a multiple of four hours, so at 9.5 hours it is 8, and it stays the
    // same until 12.
    const double now = server.now(), begin = std::floor(now / (EXPLORES * HOUR)) * EXPLORES * HOUR;
    Value captures = List();
    for (const Value::Entry& row : LocalServer::table(DIC_SEKKOKUATTACK_STRONGHOLD).fields()) {
        const size_t number = captures.size() + 1;
        // The first partner explores, so somebody with four partners can hold three strongholds at
        // most. The first one above his level ends the row, even if a later one had a lower limit.
        if (number >= partners.size() ||
            person["level"].number() < splitText(row.value["lvLimit"], ':')[1].number())
            break;
        const bool isFirst = number == 1;
        const Value captureKey = strongholdNumber(friendKey, row.value["id"]);
        Value defenders = List(), notes = List();
        // The first stronghold shows everybody but the explorer, a further one just the partner
        // with its number. With five partners the first has those at 1 to 4, the second the one at
        // 2.
        for (size_t i = number; i < (isFirst ? partners.size() : number + 1); i++)
            defenders.add(Record{{"baseKey", partners.items()[i]["fatherid"]},
                                 {"quality", partners.items()[i]["quality"]}});
        // Help given to the cast is kept with the helper, so it is from his record that the note
        // comes back into the friend's valley.
        if (const Value note = role.own("helped")[captureKey.text()]; !note.isNothing()) notes.add(note);
        // The key is built as told builds it for players, so help can treat both alike. Waiting
        // times run to the next full half hour or hour: ten minutes before it, 600000 ms are left.
        captures.add(Record{{"captureKey", captureKey},
                            {"roleKey", friendKey},
                            {"fatherKey", row.value["id"]},
                            {"fettle", isFirst ? EXPLORED : HELD},
                            {"heroKey", int{isFirst}},
                            {"occupyTime", begin},
                            {"beginTime", begin},
                            {"velocity", isFirst ? 30 : 0},
                            {"totalTime", isFirst ? EXPLORES : 0},
                            {"exploreTime", 0},
                            {"defendTime", 0},
                            {"negative", isFirst ? troubleOf(server, role, friendKey, captureKey) : 0},
                            {"lastExploreTime", isFirst ? 30 * MINUTE - std::fmod(now, 30 * MINUTE) : 0},
                            {"lastAttackTime", HOUR - std::fmod(now, HOUR)},
                            {"captureNotes", notes},
                            {"exploreKey", isFirst ? partners[0]["fatherid"] : Value(0)},
                            {"exploreQuality", isFirst ? partners[0]["quality"] : Value(0)},
                            {"formations", defenders}});
    }
    return captures;
}

static Value listFriends(LocalServer& server, Role& role) {
    Value friends = List();
    for (const Value& one : role.own("21.0")["friends"].items()) {
        const Value person = personOf(server, one["roleKey"]);
        const bool isHere = person["online"].isYes();
        Value entry = Record{{"friendKey", one["roleKey"]},
                             {"avatar", person["avatar"]},
                             {"name", person["name"]},
                             {"level", person["level"]},
                             {"logouts", isHere ? 0 : server.now() - person["offlineTime"].number()}};
        const Value captures = valleyOf(server, role, one["roleKey"]);
        // Writes into the entry how many of the friend's captures meet the condition. Since it
        // works on what valleyOf returns, players and cast are counted by the same rules.
        auto count = [&](const char* field, auto isCounted) {
            entry.set(field, std::ranges::count_if(captures.items(), isCounted));
        };
        count("haves", [](const Value&) { return true; });
        count("explores", [](const Value& capture) { return capture["fettle"] == EXPLORED; });
        count("defends", [](const Value& capture) { return !capture["formations"].empty(); });
        count("onece", [](const Value& capture) { return capture["negative"] == ROBBED; });
        count("twoce", [](const Value& capture) { return capture["negative"] == DISHEARTENED; });
        friends.add(entry);
    }
    return Record{{"friends", friends}, {"helpCount", role.own("22.0")["helpCount"]}};
}

static Value help(LocalServer& server, Role& role, const Value& fields) {
    // Dividing by NUMBERS gives the owner back: 703 becomes 7. This works only while the ids of
    // strongholds stay below 100.
    const Value key = fields["captureKey"], friendKey = std::floor(key.number() / NUMBERS);
    // The valley is looked at anew, so it counts whether the trouble is still there now and not
    // when the client last saw it.
    const Value capture = valleyOf(server, role, friendKey).find("captureKey", key);
    if (capture.isNothing()) throw Refusal{LOST_BY_NOW};
    if (role.own("22.0")["helpCount"].number() >= LocalServer::setting("CAPTURE_HELP_MAX").number())
        throw Refusal{NO_MORE_HELP};
    if (!capture["negative"].isYes()) throw Refusal{ALREADY_HELPED};
    // The number of the trouble also serves as the kind of income, as ROBBED equals BY_EXPLORING
    // and DISHEARTENED equals BY_DEFENCE. A player who was helped therefore gets the award when he
    // claims the income that was disturbed.
    const Value row = LocalServer::row(DIC_SEKKOKUATTACK_STRONGHOLD, capture["fatherKey"]),
                note = valleyNote(server, capture["negative"].integer(), pickAward(row["helpedouts"]));
    // A player's own record loses the trouble and gains the note. For the cast the note under this
    // key does both: troubleOf finds the key and reports no more trouble, valleyOf shows the note.
    if (Role* player = server.roleWith(friendKey)) {
        Value own = held(*player, row["id"]);
        own.set("negative", 0);
        own["captureNotes"].add(note);
    } else {
        role.own("helped").set(key.text(), note);
    }
    // Counted only here, after the checks, so a refused attempt doesn't use up one of the day's
    // helps.
    role.own("22.0").set("helpCount", role.own("22.0")["helpCount"].number() + 1);
    role.show(role.give(row["helpouts"]));
    // The note itself now lies in a record; the client gets a copy, so that nothing done to the
    // answer reaches it.
    return note.copy();
}

void serveRaidFriends(LocalServer& server) {
    server.on("22.4", [&server](Role& role, const Value& fields) { return help(server, role, fields); });
    server.on("22.7", [&server](Role& role, const Value& fields) {
        return Record{{"captures", valleyOf(server, role, fields["friendKey"])}};
    });
    server.on("22.8", [&server](Role& role, const Value&) { return listFriends(server, role); });
    // Emptying "helped" is what brings the cast's trouble back and removes the old notes. The
    // count of helps starts again with it.
    server.onNewDay([](Role& role) {
        role.record.set("helped", Record());
        role.own("22.0").set("helpCount", 0);
    });
}
