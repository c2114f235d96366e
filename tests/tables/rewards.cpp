/*
 * Checks the tables of VIP levels, daily signing and the reward hall.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfRewards) {
    expectRows(33, "0-12");
    expectRows(39, "1-31");
    expectRows(71, "1-8");
    // Five types are asked for, each with its row at level 0.
    expectRows(99, "type", "1 2 5 6 8", "level", "0");
    expectAwards("33.something 39.signSomething 39.sevenSomething");
    expectArt("71.icon");
    expectSettings("DAILY_RECORD_SIGN_CYCLE FIRST_PAY_SOMETHING");
    expectAwardsInSetting("FIRST_PAY_SOMETHING");
    expectTips("RwardHall_Award_Fail");
}
