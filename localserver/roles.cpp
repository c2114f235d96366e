// The roles on this machine: how they are made, live on and are kept.
#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/arena_ladder.h"
#include "localserver/chance.h"
#include "localserver/friends.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

// Answers the requests about roles, and makes, finds, ages and stores the roles of this server. A
// request finds its role by the account that asks. The clock drives liveOn(), which at most once a
// second takes up the roles being played: first the events that have fallen due, then the
// callbacks of a second, then those of a new day. keepIn() has to run before save() can write
// anything, since save() does nothing without a file. Persons who have no role here come from
// cast() or the arena ladder, both through other().
void LocalServer::serveRoles() {
    on("2.0", [this](const Value&) { return Record{{"roleList", roleList(asking)}}; });
    on("2.1", [this](const Value& fields) -> Value {
        constexpr int NAME_REFUSED = 11, TOO_MANY = 12, NAME_TAKEN = 102001, NAME_TOO_LONG = 102002;
        // As the client measures it.
        constexpr double LONGEST = 6, LETTER = 2.0 / 3;
        const std::string name = fields["name"].text();
        // One role for each account: addRole() erases what the account has, so a second request
        // must not get that far.
        if (roleOf(asking)) throw Refusal{TOO_MANY};
        if (trimmed(name).empty()) throw Refusal{NAME_REFUSED};
        // subChina() cuts the name to the longest allowed. A name that comes back different was
        // too long, and is refused instead of being shortened behind the player's back.
        if (subChina(name, 0, LONGEST, LETTER) != name) throw Refusal{NAME_TOO_LONG};
        if (!keyOf(*this, name).isNothing()) throw Refusal{NAME_TAKEN};
        addRole(asking, Record{{"name", fields["name"]}});
        return Record{{"roles", roleList(asking)}};
    });
    on("2.2", [this](Role& role, const Value& fields) -> Value {
        if (!(role["id"] == fields["roleId"])) throw Refusal{FAILED};
        liveOn(role);
        // A copy, because restoreTimes is worked out for this answer alone and mustn't get into
        // the record that save() writes.
        Value answer = role.own("2.2").copy();
        answer.set("restoreTimes", role.untilRefilled());
        return answer;
    });
    on("2.19", [this](const Value& fields) {
        const Value other = LocalServer::other(fields["roleKey"]);
        Role* found = roleWith(fields["roleKey"]);
        if (other.isNothing() && !found) throw Refusal{NOBODY};
        Value formations = List();
        // A role of this server goes before one of the cast with the same key. Partners without a
        // position aren't in the formation and are left out.
        for (const Value& partner : (found ? found->own("2.4") : other)["partners"].items())
            if (partner["position"].isYes())
                formations.add(Record{{"fatherId", partner["fatherid"]},
                                      {"position", partner["position"]},
                                      {"level", partner["level"]},
                                      {"quality", partner["quality"]}});
        return Record{{"formations", formations}};
    });
    on("2.20", [this](const Value& fields) {
        const Value person = personOf(*this, fields["roleKey"]);
        if (person.isNothing()) throw Refusal{NOBODY};
        return person;
    });
    on("2.5", [](Role& role, const Value& fields) {
        const Value partner = role.own("2.4")["partners"].find("id", fields["mercenaryId"]);
        if (partner.isNothing()) throw Refusal{WRONG};
        return partner;
    });
    on("2.17", [](Role& role, const Value& fields) {
        role.set("guideString", fields["guideString"]);
        return Record();
    });
}

// What a newcomer finds has come with him, not before.
void LocalServer::dateFirstThings(Role& role) {
    static constexpr struct {
        const char *service, *list, *date;
    } FOUND[] = {
        {"3.4", "inboxs", "date"}, {"21.0", "handsels", "handselTime"}, {"19.3", "gifts", "modifyTime"}};
    // A Value is a handle on its record, so setting a field of the loop variable changes the entry
    // in the role's own list. A service that has something in replaced keeps the dates it came
    // with.
    for (auto& [service, list, date] : FOUND)
        if (replaced[service].isNothing())
            for (Value one : role.own(service)[list].items()) one.set(date, now());
    if (replaced["3.2"].isNothing())
        for (Value said : role.own("3.2")["caches"].items())
            said.merge(Record{{"messageDate", TimeUtil::getComNameTime(now() / 1000)},
                              {"roleCombat", other(said["roleKey"])["combat"]}});
}

// Makes the role of an account in place of the one it may have. The id counts on from 10001 by the
// roles there are: with three of them the new one gets 10004. The erase is needed because
// try_emplace() leaves an existing entry as it is, and it ends the former Role, so pointers to
// that one mustn't be used any more. The id and the day are set before begin(), which already
// finds a dated role.
void LocalServer::addRole(const std::string& account, const Value& given) {
    std::lock_guard guard(lock);
    const double id = 10001 + static_cast<double>(roles.size());
    roles.erase(account);
    Role& role = roles.try_emplace(account, *this, account, Record()).first->second;
    role.own("2.2").merge(Record{{"id", id}, {"createTime", now()}});
    role.record.set("day", now());
    dateFirstThings(role);
    role.begin(given);
}

// Null when the account has no role. The lock covers the search alone, not what the caller then
// does with the pointer.
Role* LocalServer::roleOf(const std::string& account) {
    std::lock_guard guard(lock);
    auto found = roles.find(account);
    return found == roles.end() ? nullptr : &found->second;
}

Value LocalServer::roleList(const std::string& account) {
    Role* role = roleOf(account);
    return role ? List{role->own("2.2")} : List();
}

// An empty account stands for the player, so whoever has an account that may be empty must test it
// first, or he gets the player's role instead of none. Throws where roleOf() would give null.
Role& LocalServer::role(const std::string& account) {
    if (Role* found = roleOf(account.empty() ? player : account)) return *found;
    throw Error("the local server knows no role of " + account);
}

// What all roles have in common, by name. The record is made at the first request and put into
// common, so what callers set in it is written by save() too.
Value LocalServer::shared(const std::string& name) {
    std::lock_guard guard(lock);
    if (!common.has(name)) common.set(name, Record());
    return common[name];
}

std::vector<Role*> LocalServer::everybody() {
    std::lock_guard guard(lock);
    std::vector<Role*> all;
    for (auto& [account, role] : roles) all.push_back(&role);
    return all;
}

// Searches by the id inside the role, not by the account that is the key of the map, so it goes
// through all of them. Null when nobody has it.
Role* LocalServer::roleWith(const Value& id) {
    std::lock_guard guard(lock);
    for (auto& [account, role] : roles)
        if (role["id"] == id) return &role;
    return nullptr;
}

bool LocalServer::isPlayed(const Role& role) const {
    std::lock_guard guard(lock);
    return std::ranges::any_of(connections,
                               [&](auto& one) { return one.plays && one.account == role.account; });
}

// The lock is taken here and once more in roleOf(), which role() calls, so it has to be a
// recursive one.
void LocalServer::give(const Value& awards, double times) {
    std::lock_guard guard(lock);
    role().give(awards, times);
}

void LocalServer::pushTo(const std::string& account, const std::string& service, const Value& record) {
    // A test changes roles from its own thread.
    std::lock_guard guard(lock);
    // One account can have several connections; each that plays gets the record.
    for (Connection& connection : connections)
        if (connection.plays && connection.account == account) send(connection, service, record);
}

// --- Time

void LocalServer::pass(double seconds) {
    std::lock_guard guard(lock);
    // The first call starts from the real time, later ones from where the last one ended: pass(90)
    // twice puts the clock 180,000 milliseconds ahead of the start.
    moved = moved.value_or(realNow()) + seconds * 1000;
    sendLate();
    liveOn();
}

// Does its work once for each second of the clock, however often it is called: exchange() stores
// the new second and returns the old one to compare. The break keeps a role with two connections
// from living the same second twice.
void LocalServer::liveOn() {
    const double second = std::floor(now() / 1000);
    if (second == std::exchange(lived, second)) return;
    for (auto& [account, role] : roles)
        for (Connection& connection : connections)
            if (connection.plays && connection.account == account) {
                liveOn(role);
                break;
            }
}

// Brings one role up to the present. A role that nobody has played for days catches up here: its
// events run in the order of their times, then the days that have passed are counted and begun.
void LocalServer::liveOn(Role& role) {
    std::vector<Value>& waiting = role.record["waiting"].list();
    auto at = [](const Value& event) { return event["at"].number(); };
    for (;;) {
        // Looked for anew in each round, because a handler may add events that are due as well. Of
        // two with the same time the one that was added first goes first.
        auto next = std::ranges::min_element(waiting, {}, at);
        if (next == waiting.end() || at(*next) > now()) break;
        // Copied and erased before the handler runs: the handler may change the list, and an event
        // is not repeated when its handler fails.
        const Value event = *next;
        waiting.erase(next);
        isChanged = true;
        // While the handler runs, happening holds the time at which the event was due, which can
        // lie long before the present.
        happening = at(event);
        const std::string what = event["what"].text();
        guarded(what, [&] { events.at(what)(role, event["about"]); });
        happening.reset();
    }
    role.refill();
    for (auto& callback : eachSecond) guarded("a second of the local server", [&] { callback(role); });
    const Value day = role.record["day"];
    // Both times are shifted by the same hours, so this moves only the moment at which one day
    // turns into the next, not the time between them.
    const double ahead = hoursAhead * 3600e3;
    const int days = day.isNothing() ? 0 : TimeUtil::getDaysPassed(day.number() + ahead, now() + ahead);
    if (day.isNothing()) role.record.set("day", now());
    // Also leaves when the clock has gone back and the count is negative; the stored day then
    // stays.
    if (days < 1) return;
    role.set("createDays", role["createDays"].number() + days);
    constexpr double DAY = 24 * 3600 * 1000;
    constexpr int MOST = 30;
    const double today = now();
    // Once for each day passed, the oldest first, and at most for the last 30. After three days
    // ago is 2, 1 and 0: the first two rounds run with happening set two days and one day back,
    // the last at the present. createDays above counts all days, also those beyond 30.
    for (int ago = std::min(days, MOST) - 1; ago >= 0; ago--) {
        if (ago > 0) happening = today - ago * DAY;
        for (auto& callback : everyDay) guarded("a day of the local server", [&] { callback(role); });
        happening.reset();
    }
    // What he is in the middle of goes on.
    const Value underWay = role.own("owed");
    role.record.set("owed", {});
    // Runs once, however many days have passed, unlike everyDay. What was owed has been put aside,
    // so sendOwed() sends only what these callbacks add, and the old debt comes back afterwards.
    for (auto& callback : eachDay) guarded("a new day of the local server", [&] { callback(role); });
    role.sendOwed();
    role.record.set("owed", underWay);
    // Until here the rooms see the last one, and what was done on it.
    role.record.set("countsToday", {});
    role.record.set("day", today);
}

// --- What is still there at the next start

void LocalServer::keepIn(const std::string& folder) {
    std::lock_guard guard(lock);
    // The folder is put directly before the name, so it has to end with its separator.
    file = folder + "localserver.json";
    const std::string text = Files().read(file).value_or("");
    const Value kept = readJsonOrNothing(text);
    const auto isRecord = [](const Value::Entry& field) { return field.value.isRecord(); };
    // A missing or empty file is a first start and no error. Otherwise every field and every role
    // has to be a record; if not, the file is moved aside under the time of day in milliseconds,
    // so that the next save() doesn't write over it. The roles that can be read are still taken in
    // below.
    if (!text.empty() && !(kept.isRecord() && std::ranges::all_of(kept.fields(), isRecord) &&
                           std::ranges::all_of(kept["roles"].fields(), isRecord))) {
        const std::string aside = file + "." + numberToString(realNow());
        std::rename(file.c_str(), aside.c_str());
        logError("not all players of the local server can be read; the file lies in " + aside);
    }
    for (const Value::Entry& role : kept["roles"].fields()) {
        if (!isRecord(role)) continue;
        const std::string account = role.key.text();
        roles.erase(account);
        roles.try_emplace(account, *this, account, role.value);
    }
    if (kept["shared"].isRecord()) common = kept["shared"];
    centre.addAccounts(kept["accounts"]);
}

void LocalServer::saveInTime() {
    constexpr double A_SECOND = 1000;
    // The distance counts in both directions: if the clock is set back an hour, savedAt lies in
    // the future, and without abs() nothing would be saved until that hour had passed.
    if (isChanged && std::abs(now() - savedAt) >= A_SECOND) save();
}

// Writes accounts, shared things and, of each role, the fields that differ from the rooms'
// answers. savedAt is set before the attempt, so a failed one is repeated after a second and not
// at once; isChanged stays set until a write has succeeded.
void LocalServer::save() {
    if (file.empty()) return;
    savedAt = now();
    Value kept = Record{{"accounts", centre.getAccounts()}, {"roles", Record()}, {"shared", common}};
    for (auto& [account, role] : roles) {
        Value changed = Record();
        // What is still as the rooms' files say follows them, also when they change.
        for (const Value::Entry& field : role.record.fields())
            if (writeJson(field.value) != writeJson(answers[field.name()]))
                changed.set(field.name(), field.value);
        kept["roles"].set(account, changed);
    }
    std::string text = writeJson(kept);
    // An unchanged text isn't written again.
    if (text != saved && !writeFile(file, text)) return warnUnsaved();
    saved = std::move(text);
    isChanged = false;
}

// It goes on trying, and everybody who plays reads it once a minute.
void LocalServer::warnUnsaved() {
    constexpr double A_MINUTE = 60'000;
    if (std::abs(now() - warnedAt) < A_MINUTE) return;
    warnedAt = now();
    logError("the local server can't keep its players in " + file);
    for (Connection& connection : connections)
        if (connection.plays)
            send(connection, "3.103",
                 Record{{"messageContent", "游戏进度暂时没能保存，请看看硬盘是不是满了"}});
}

// --- The others

const Value& LocalServer::cast() {
    // Read and worked out once, at the first call, and the same for the rest of the run. In the
    // file a partner is a text with his position before the colon; here it becomes a full record,
    // the combat of the person is the sum over his partners, and his realm the highest among them.
    // At level 20 a partner has quality 1 + 20 / 7 = 3, and from level 70 on it stays at 11.
    static const Value cast = [] {
        Value players = readJson(Files().require(SOURCE_FOLDER "localserver/cast.json"), "cast.json");
        for (Value player : players.items()) {
            Value partners = List();
            double combat = 0, realm = 0;
            for (const Value& placed : player["partners"].items()) {
                const Value fields = splitText(placed, ':');
                const int level = player["level"].integer();
                // A new quality every seven levels.
                Value partner = grownPartner(fields[1], level, std::min(11, 1 + level / 7));
                partner.set("position", fields[0].number());
                combat += partner["combat"].number();
                realm = std::max(realm, partner["realm"].number());
                partners.add(partner);
            }
            player.set("partners", partners);
            player.set("combat", combat);
            player.set("realm", realm);
        }
        return players;
    }();
    return cast;
}

// Nothing when neither the cast nor the ladder knows the key, so callers have to test for it.
Value LocalServer::other(const Value& key) {
    const Value known = cast().find("key", key);
    return known.isNothing() ? ArenaLadder::playerWith(key) : known;
}
