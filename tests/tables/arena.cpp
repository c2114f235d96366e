/*
 * Checks that the arena's rewards, settings and messages exist and that its opponents are known
 * teams.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfTheArena) {
    expectRows(38, "2031-2038 2049 3001");
    expectAwards("35.rankSomething 35.sectionSomething");
    // A team only has to exist here; its members and their places are checked with the battle
    // tables.
    expectIds("35.npcTeamKey", "19.id");
    expectSettings("CONTEST_CONFIG_STRING CONTEST_LUCKY_BOXS ARENA_RANKAWARD_SHOW_COUNT");
    expectAwardsInSetting("CONTEST_LUCKY_BOXS");
    expectTips("Arena_Succ_BuyDekaronCount Arena_Succ_CleanCoolingTimer Arena_Fail_CleanCoolingTimer "
               "Arena_Tie_OnFight Arena_SuccButNoUpLocation_OnFight Arena_FailButNoUpLocation_OnFight "
               "Arena_FailDownLocation_OnFight Arena_NoEnoughMoney_BuyDekaronCount "
               "Arena_NoEnoughMoney_BuyCoolingTimer Arena_BuyDekaronCount_OnFight "
               "Arena_CantDekaronForTimer_OnFight");
}
