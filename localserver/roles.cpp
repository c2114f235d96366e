// The roles on this machine: how they are made, live on and are kept.
#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "game/text/time_util.h"
#include "localserver/local_server.h"

#include <cmath>

void LocalServer::serveRoles() {
    on("2.0", [this](const Value&) { return Record{{"roleList", roleList(asking)}}; });
    on("2.1", [this](const Value& fields) -> Value {
        constexpr int NAME_REFUSED = 11, TOO_MANY = 12;
        if (fields["name"].text().empty()) throw Refusal{NAME_REFUSED};
        if (roleOf(asking)) throw Refusal{TOO_MANY};
        addRole(asking, Record{{"name", fields["name"]}});
        return Record{{"roles", roleList(asking)}};
    });
    on("2.2", [this](Role& role, const Value& fields) -> Value {
        if (!(role["id"] == fields["roleId"])) throw Refusal{FAILED};
        liveOn(role);
        Value answer = role.own("2.2").copy();
        answer.set("restoreTimes", role.untilRefilled());
        return answer;
    });
    on("2.17", [](Role& role, const Value& fields) {
        role.set("guideString", fields["guideString"]);
        return Record();
    });
}

void LocalServer::addRole(const std::string& account, const Value& given) {
    std::lock_guard guard(lock);
    const double id = 10001 + static_cast<double>(roles.size());
    roles.erase(account);
    Role& role = roles.try_emplace(account, *this, account, Record()).first->second;
    role.own("2.2").merge(Record{{"id", id}, {"createTime", now()}});
    role.begin(given);
}

Role* LocalServer::roleOf(const std::string& account) {
    auto found = roles.find(account);
    return found == roles.end() ? nullptr : &found->second;
}

Value LocalServer::roleList(const std::string& account) {
    Role* role = roleOf(account);
    return role ? List{role->own("2.2")} : List();
}

Role& LocalServer::role(const std::string& account) {
    if (Role* found = roleOf(account.empty() ? player : account)) return *found;
    throw Error("the local server knows no role of " + account);
}

void LocalServer::give(const Value& awards, double times) {
    std::lock_guard guard(lock);
    role().give(awards, times);
}

void LocalServer::pushTo(const std::string& account, const std::string& service, const Value& record) {
    for (Connection& connection : connections)
        if (connection.plays && connection.account == account) send(connection, service, record);
}

// --- Time

void LocalServer::pass(double seconds) {
    std::lock_guard guard(lock);
    moved = now() + seconds * 1000;
    liveOn();
}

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

void LocalServer::liveOn(Role& role) {
    role.refill();
    for (auto& callback : eachSecond) guarded("a second of the local server", [&] { callback(role); });
    const Value day = role.record["day"];
    if (!day.isNothing() && TimeUtil::getDaysPassed(day.number(), now()) < 1) return;
    role.record.set("day", now());
    if (day.isNothing()) return;
    for (auto& callback : eachDay) guarded("a new day of the local server", [&] { callback(role); });
}

// --- What is still there at the next start

void LocalServer::keepIn(const std::string& folder) {
    std::lock_guard guard(lock);
    file = folder + "localserver.json";
    const Value kept = readJsonOrNothing(Files().read(file).value_or(""));
    for (const Value::Entry& role : kept["roles"].fields()) {
        const std::string account = role.key.text();
        roles.erase(account);
        roles.try_emplace(account, *this, account, role.value);
    }
    centre.addAccounts(kept["accounts"]);
}

void LocalServer::save() {
    if (file.empty()) return;
    Value kept = Record{{"accounts", centre.getAccounts()}, {"roles", Record()}};
    for (auto& [account, role] : roles) kept["roles"].set(account, role.record);
    std::string text = writeJson(kept);
    if (text == saved) return;
    saved = std::move(text);
    if (!writeFile(file, saved)) logError("the local server can't keep its players in " + file);
}
