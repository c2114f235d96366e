/*
 * Rewrites a server's answer into another form with the same meaning. Each top-level field is
 * either left out, when it is empty and listed as needless, or converted with everything nested in
 * it. The environment decides whether lists of records are also reversed.
 */
#include "tests/support/other_wording.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <set>
#include <string>

// Not where the order means something: fights and sweeps, blow by blow, and what is read from the top.
static bool turnsRound(const Service& service) {
    static const std::set<std::string, std::less<>> ORDERED{"8.4", "9.0", "9.100", "10.3", "20.3"};
    const char* wanted = std::getenv("ZQ_OTHER_SERVER");
    return wanted && wanted == std::string_view("order") && !ORDERED.contains(service.name);
}

// Pairs of service and field. A buyCount of 0 is dropped from 20.0, but in a service not listed
// here it stays and becomes "0".
static const std::set<std::pair<std::string_view, std::string_view>> NEEDNT{
    {"2.2", "buyTimes"},        {"2.2", "sevenDays"}, {"2.2", "restoreTimes"},  {"2.2", "firstString"},
    {"12.100", "current"},      {"16.0", "lastTime"}, {"16.0", "depleteCount"}, {"17.2", "extraSomething"},
    {"18.3", "firstSomething"}, {"20.0", "buyCount"}, {"23.12", "sections"},    {"23.12", "victorys"}};

static bool saysNothing(const Value& value) {
    if (value.isList() || value.isText()) return value.empty() && value.text().empty();
    return value.isNumber() && value.number() == 0;
}

static Value inOtherWords(const Value& value, bool isTurned) {
    // Whole numbers go through numberToString, fractions through the value's own text.
    if (value.isNumber())
        return value.number() == std::floor(value.number()) ? numberToString(value.number()) : value.text();
    if (value.isList()) {
        if (value.empty()) return {};
        Value list = List();
        for (const Value& item : value.items()) list.add(inOtherWords(item, isTurned));
        // Only lists that begin with a record turn round; lists of plain numbers or texts keep
        // their order. The empty list has returned above, so there is a first item to look at.
        if (isTurned && value[0].isRecord()) std::ranges::reverse(list.list());
        return list;
    }
    if (!value.isRecord()) return value;
    Value record = Record();
    for (const Value::Entry& field : value.fields())
        record.set(field.name(), inOtherWords(field.value, isTurned));
    return record;
}

Value sayOtherwise(const Service& service, const Value& record) {
    Value said = Record();
    // Leaving out works on this level alone: nested records keep all their fields.
    for (const Value::Entry& field : record.fields())
        if (!saysNothing(field.value) || !NEEDNT.contains({service.name, field.name()}))
            said.set(field.name(), inOtherWords(field.value, turnsRound(service)));
    return said;
}
