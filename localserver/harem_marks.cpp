// What visitors write on the wall, by the number of the companion in whose home it is.
#include "localserver/harem_parts.h"

#include <algorithm>
#include <cmath>

static constexpr double NUMBERS = 1000, MINUTE = 60000;

// Role 42 and companion 7 make 42007. Companion keys must stay below NUMBERS, or they would run
// into the role's number.
double companionNumber(Role& role, const Value& girl) {
    return role["id"].number() * NUMBERS + girl["beautyKey"].number();
}

// Takes 42007 apart into 42 and 7. A plain 7 asks for role 0; when no role is found, both the
// pointer and the companion are empty, and callers must check.
Host hostOf(LocalServer& server, const Value& number) {
    Role* role = server.roleWith(std::floor(number.number() / NUMBERS));
    return {role, role ? role->own("10.0")["beautys"].find("beautyKey", std::fmod(number.number(), NUMBERS))
                       : Value()};
}

// Takes the number by which the visitor knows her, or that which she has at home.
static Value marksOf(LocalServer& server, Role& role, const Value& beautyKey) {
    const Host host = hostOf(server, beautyKey);
    // Without a host the wall is one of the asking role's own.
    Value marks = (host.role ? *host.role : role).own("haremMarks");
    const std::string home = (host.role ? host.girl["id"] : beautyKey).text();
    if (!marks.has(home)) marks.set(home, List());
    const double stays = visitConfig(9).number() * MINUTE, now = server.now();
    // Old marks go whenever a wall is looked at, not by a timer. One that stays 60 minutes is gone
    // at exactly 60.
    std::erase_if(marks[home].list(),
                  [&](const Value& mark) { return mark["markTime"].number() + stays <= now; });
    return marks[home];
}

void addMark(LocalServer& server, Role& role, const Value& beautyKey, const Value& type, const Value& name) {
    Value marks = marksOf(server, role, beautyKey);
    Role* owner = hostOf(server, beautyKey).role;
    // The number is drawn from whoever owns the wall, since clearMark looks it up among that
    // role's marks.
    const Value mark = Record{{"noteKey", numberToString((owner ? *owner : role).newKey())},
                              {"markTime", server.now()},
                              {"markType", type},
                              {"markName", name}};
    constexpr size_t MOST = 3;
    // On a full wall the new mark takes the first place and the other two stay.
    marks.size() < MOST ? marks.add(mark) : marks.setItem(0, mark);
}

// One that is gone already costs nothing.
static Value clearMark(Role& role, const Value& key) {
    for (const Value::Entry& home : role.own("haremMarks").fields()) {
        if (home.value.find("noteKey", key).isNothing()) continue;
        role.pay(visitConfig(10));
        Value marks = home.value;
        std::erase_if(marks.list(), [&](const Value& mark) { return mark["noteKey"] == key; });
        // One mark is paid for and removed, then the search ends.
        break;
    }
    return Record();
}

void serveMarks(LocalServer& server) {
    server.on("10.16", [&server](Role& role, const Value& fields) {
        return Record{{"marks", marksOf(server, role, fields["beautyKey"])}};
    });
    server.on("10.11", [&server](Role& role, const Value& fields) {
        // The name comes from the visitor's role, not from what was sent.
        addMark(server, role, fields["beautyKey"], fields["markType"], role["name"]);
        return Record{{"markTime", server.now()}, {"markType", fields["markType"]}};
    });
    server.on("10.15", [](Role& role, const Value& fields) { return clearMark(role, fields["noteKey"]); });
}
