/*
 * Checks the rows and rewards of the activities, then compares the sales of table 115 with what
 * the same things cost elsewhere. The lowest price of a single piece is first gathered from tables
 * 41, 52 and 881 under a key of kind and id. The sales are gone through last, as they look up
 * their thing under that same key.
 */
#include "tests/support/tables.h"

#include <algorithm>

TEST_F(Tables, OfActivities) {
    expectRows(72, "1-6 10-21");
    expectRows(85, "1-13");
    expectRows(115, "2000-2012");
    expectSettings("ACTIVITY_CHOUKA_TYPE ACTIVITY_BUY_PRICE");
    expectAwards("72.something 80.something 85.something 115.something 115.fromSomething 115.toSomething "
                 "880.something 881.fromSomething 881.toSomething");
    expectPrices("115.something:1 115.fromSomething:1");
    // The partners and the recharge are always open.
    expectIds("80.gotoModule 880.gotoModule", "31.id", {"2004", "99999999"});
    expectAnAwardForEachStage(80, ',');
    expectAnAwardForEachStage(880, ',');
}

TEST_F(Tables, OfActivitiesSellForLessThanAnyoneElse) {
    // What one of a thing costs in diamonds where it is cheapest.
    std::map<std::string, double> usual;
    // The first price is stored and later ones can only lower it: 10 for 5 pieces gives 2, and a
    // later 9 for 3 leaves it at 2.
    auto add = [&usual](const std::string& thing, double price, double count) {
        const auto known = usual.try_emplace(thing, price / count).first;
        known->second = std::min(known->second, price / count);
    };
    // Goods with another currency in front are passed over, as their numbers can't be compared
    // with diamonds.
    for (const Value& good : rows(41))
        if (const auto price = split(good["priceString"].text(), ':'); price[0] == "1")
            add("2:" + good["fatherKey"].text(), std::stod(price[1]), good["onceCount"].number());
    for (const Value& purchase : rows(52))
        add("1:" + purchase["someKey"].text(), std::stod(part(purchase["priceString"].text(), ':', 2)),
            purchase["count"].number());
    for (const Value& exchange : rows(881)) {
        const auto things = split(exchange["toSomething"].text(), ':');
        add(things[0] + ":" + things[1], std::stod(part(exchange["fromSomething"].text(), ':', 2)),
            std::stod(things[2]));
    }
    for (const Value& sale : rows(115)) {
        const auto things = split(sale["toSomething"].text(), ':');
        const auto known = usual.find(things[0] + ":" + things[1]);
        const double price = std::stod(part(sale["fromSomething"].text(), ':', 2));
        // The price is for the whole lot, so at 2 apiece elsewhere a lot of 5 must cost less than
        // 10, and 10 itself fails. What nobody else sells passes.
        expect(known == usual.end() || price < known->second * std::stod(things[2]), 115, sale,
               "costs less elsewhere");
        expect(std::stod(part(sale["something"].text(), ':', 2)) == 2 * price, 115, sale,
               "is not half price");
    }
}
