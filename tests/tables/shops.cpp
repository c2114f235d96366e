/*
 * Checks what the shops sell, at what price and how often, and that a thing whose source leads to
 * a shop is on sale there. The kinds of goods and the sources come from the game's own code, so
 * the tables are read here as the game reads them.
 */
#include "game/data/table_meta_helper.h"
#include "game/items/item_kind.h"
#include "game/items/source.h"
#include "game/session/def_modules.h"
#include "game/shops/model_mall.h"
#include "tests/support/tables.h"

#include <algorithm>

TEST_F(Tables, OfShops) {
    expectRows(79, "0-4");
    expectRows(92, "mallType", "2", "counts", "1-21");
    expectRows(92, "mallType", "3", "counts", "1-22");
    expectSettings("MALL_REFRESH_CONFIG MALL_MULTI_CONVERT");
    expectTips("Mall_CantBuyAnyOne_OnMall Mall_FailBuy_OnMall");
    expectAwards("52.priceString 79.something 92.something");
    expectPrices("41.priceString:0 52.priceString:1 92.something:1");
    expectIds("41.mallType", "79.id");
    expectItems("41.fatherKey");
    // Item 7101 missing fails just as a second row for it does.
    EXPECT_EQ(std::ranges::count(rows(41), Value(7101), [](const Value& good) { return good["fatherKey"]; }),
              1)
        << "table 41 sells item 7101 in one row";
    // The town's store sells these in any number that their rows allow.
    for (const Value& good : rows(41)) {
        const ItemKind kind = itemKindOf(TableMetaHelper::getPropData(good["fatherKey"]));
        // Only shards and equipment in this one shop need a limit above 0.
        if (good["mallType"] == ModelMall::MainSceneMall &&
            (kind == ItemKind::Shard || kind == ItemKind::Equipment))
            expect(good["limitString"].number() > 0, 41, good, "has no limit");
    }
    for (const char* resource : {"2", "5", "8", "11"}) {
        std::set<int> times;
        for (const Value& row : rows(52))
            if (row["someType"] == 1 && row["someKey"] == resource) times.insert(row["times"].integer());
        // The times are a set, so when they start at 1 and the greatest equals their number, none
        // is missing: 1, 2 and 4 are only three and fail. Emptiness is ruled out first, as there
        // would be no first or last to read.
        EXPECT_TRUE(!times.empty() && *times.begin() == 1 && *times.rbegin() == int(times.size()))
            << "table 52: the purchases of resource " << resource;
    }
}

// Whoever is sent to a shop for something finds it there.
TEST_F(Tables, OfShopsSellWhatIsPromised) {
    for (int table : {7, 8, 9, 10, 103, 108})
        for (const Value& thing : rows(table))
            for (const Source& source : Source::of(thing)) {
                // The town's shop is known by its module, the other two by the exact words of the
                // detail. If those words change, the result is 0 and the thing is no longer looked
                // for.
                const int shop = source.module == MODULE_SHOP              ? ModelMall::MainSceneMall
                                 : source.detail == "可以在荣誉商店中兑换" ? ModelMall::ArenaMall
                                 : source.detail == "可以在功勋商店中兑换" ? ModelMall::HiddenFamilyMall
                                                                           : 0;
                expect(!shop || hasRow(41, {{"fatherKey", thing["id"]}, {"mallType", shop}}), table, thing,
                       "is not sold where its way leads: " + source.name);
            }
}
