/*
 * Checks the item tables, then hands their rows to the game's own code to see that it understands
 * them: Source for the ways to get a thing, itemTraitsOf for its kind.
 */
#include "game/items/item_kind.h"
#include "game/items/source.h"
#include "tests/support/tables.h"

TEST_F(Tables, OfItems) {
    expectRows(7, "1301-1303 1401-1403 1409-1411");
    expectRows(10, "7000-7003 7101-7111 7123-7130 8301-8303 8401-8403 8409-8411");
    expectRows(29, "1-16");
    expectRows(53, "1-5");
    expectAwards("7.priceString 9.priceString 10.priceString 10.converts");
    expectItems("7.materials#:0 10.materials#:0");
    expectArt("7.icon 9.icon 10.icon 10.noBgIcon 29.icon 29.noBgIcon");
}

TEST_F(Tables, OfItemsSayWhereTheyComeFrom) {
    for (int table : {7, 9, 10, 29, 108})
        for (const Value& row : rows(table))
            for (const std::string& way : idsIn(row["source"], "#")) {
                if (!way.starts_with("1:")) {
                    // Each way goes to Source alone, so that an unknown one isn't hidden by known
                    // ones beside it.
                    expect(!Source::of(Record{{"source", way}}).empty(), table, row, "no way " + way);
                    continue;
                }
                // "1:2-11,2-12" names points 11 and 12 of chapter 2. The chapter stands before the
                // '-', and the point must really belong to it.
                for (const std::string& pair : split(way.substr(2), ',')) {
                    auto point = split(pair, '-');
                    expect(point.size() == 2 && hasRow(14, {{"id", point[1]}, {"duplicate", point[0]}}),
                           table, row, "drops at " + pair + ", which is no point");
                }
            }
}

// The bag shows only what it knows the kind of.
TEST_F(Tables, OfItemsSayWhatTheyAreFor) {
    for (int table : {7, 8, 9, 10})
        for (const Value& row : rows(table))
            expect(itemTraitsOf(row) != nullptr, table, row, "no kind " + row["bag_type"].text());
}
