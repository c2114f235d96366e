/*
 * Gathers what strengthens a partner into texts of attributes, each piece led by "#". wornBy picks
 * the equipment and arts whose owner is that partner, counts the equipment by set as it goes, and
 * lets bonusesOf turn the counts into further pieces. companionsGive and litStars ask the role
 * alone, so what they return doesn't depend on a partner.
 */
#include "localserver/worn.h"

#include "game/data/tables.h"
#include "localserver/local_server.h"

// What so many pieces of each set give.
static std::string bonusesOf(const std::map<int, int>& sets) {
    std::string bonuses;
    for (const Value::Entry& row : LocalServer::table(DIC_EQUIPMENT_SET_CONFIG).fields()) {
        auto worn = sets.find(row.value["categoryKey"].integer());
        // Each step that is reached counts, not just the highest: with 4 pieces worn, the rows
        // that ask for 2 and for 4 both add theirs.
        if (worn != sets.end() && worn->second >= row.value["secondKey"].integer())
            bonuses += "#" + row.value["additions"].text();
    }
    return bonuses;
}

std::string wornBy(Role& role, const Value& partner) {
    std::string attributes;
    auto add = [&](const Value& things, const auto& worn) {
        for (const Value& thing : things.items())
            if (thing["ownerKey"] == partner["fatherid"]) {
                attributes += "#" + thing["attributes"].text();
                worn(thing);
            }
    };
    std::map<int, int> sets;
    add(role.own("7.2")["panoplys"], [&](const Value& piece) {
        sets[LocalServer::row(DIC_EQUIPMENT_BASE, piece["fatherKey"])["categoryKey"].integer()]++;
    });
    // Arts count towards no set.
    add(role.own("24.0")["awakes"], [](const Value&) {});
    return attributes + bonusesOf(sets);
}

std::string companionsGive(Role& role) {
    std::string attributes;
    for (const Value& companion : role.own("10.0")["beautys"].items()) {
        const Value gift = LocalServer::row(DIC_INTYMACY_TIPS, companion["beautyKey"], "haremId",
                                            companion["intimateLv"], "level");
        attributes += "#" + gift["additions"].text();
    }
    return attributes;
}

std::string litStars(Role& role) {
    constexpr int FOR_ALL = 1;
    std::string attributes;
    // With skyfateIndex at 24 this looks at stars 1 to 24, with 0 at none.
    for (int star = 1; star <= role["skyfateIndex"].integer(); star++)
        if (const Value row = LocalServer::row(DIC_DESTINY_CONFIG, star); row["fateType"] == FOR_ALL)
            attributes += "#" + row["something"].text();
    return attributes;
}
