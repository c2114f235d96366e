/*
 * Checks the stages of practice, their prices and rewards, and that each pill named in the
 * settings is an item.
 */
#include "game/data/table_meta_helper.h"
#include "tests/support/tables.h"

TEST_F(Tables, OfPractice) {
    expectRows(21, "1-5");
    expectRows(78, "1-10");
    expectAwards("78.something");
    expectPrices("21.growths:0 78.something:1");
    expectIds("21.nextKey", "21.id");
    expectArt("21.image");
    expectSettings("OUTFIT_EXP_KEYS PRACTICE_MAX");
    expectTips("Practice_FailEatMedicion_OnEatMedicionRQE");
    // The setting is a list parted by commas, each entry the id of an item.
    for (const std::string& pill : idsIn(TableMetaHelper::getSystemByKey("OUTFIT_EXP_KEYS"), ","))
        EXPECT_TRUE(isItem(pill)) << "the pill " << pill;
}
