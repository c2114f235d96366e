/*
 * Checks the divine equipment, its fragments and the bonuses of its qualities and sets, then goes
 * through table 109 piece by piece to see that every set is whole.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfDivineEquipment) {
    expectRows(112, "categoryKey", "1-9", "secondKey", "2 4 6");
    expectAwards("108.priceString 111.something");
    expectIds("109.attributes#:0 109.levelString#:0 109.stageString#:0 110.additions#:0 111.additions#:0 "
              "112.additions#:0",
              "1.id");
    expectIds("108.fatherKey", "109.id");
    expectIds("109.categoryKey", "112.categoryKey");
    expectIds("109.quality", "110.qualityKey");
    expectIds("109.quality", "111.qualityKey");
    expectItems("109.outfitKey");
    expectArt("108.icon 109.icon");
    expectUnique(108, {"fatherKey"});
    expectUnique(110, {"levelKey", "qualityKey"});
    expectUnique(111, {"stageKey", "qualityKey"});
    expectNoGaps(110, "levelKey", {"qualityKey"});
    expectNoGaps(111, "stageKey", {"qualityKey"});
}

TEST_F(Tables, OfDivineEquipmentHoldWholeSets) {
    std::map<std::string, Ids> sets;
    for (const Value& piece : rows(109)) {
        // As fatherKey is also unique in table 108, this leaves each piece exactly one fragment.
        expect(exists("108.fatherKey", piece["id"].text()), 109, piece, "has no fragment");
        // The insertion reports false when the category already holds that position, so a second
        // piece for slot 3 fails here.
        expect(sets[piece["categoryKey"].text()].insert(piece["position"].text()).second, 109, piece,
               "its slot is taken");
    }
    // Comparing the whole set finds a missing slot as well as one outside 1 to 6.
    for (const auto& [set, slots] : sets)
        EXPECT_EQ(slots, (Ids{"1", "2", "3", "4", "5", "6"})) << "set " << set;
}
