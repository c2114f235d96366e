/*
 * Checks the raid's maps and strongholds, with their prices, rewards, teams and messages.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfTheRaid) {
    expectRows(38, "4003");
    expectRows(81, "1");
    expectRows(84, "1-3");
    // Both types are asked for with each typeId from 1 to 30, which makes 60 pairs.
    expectRows(86, "type", "1-2", "typeId", "1-30");
    expectAwards("82.depletes 82.occupyouts 82.helpouts 82.out4 82.out8 82.out12 82.defenseouts "
                 "82.exploratouts 82.helpedouts 84.depletes");
    expectPrices("82.depletes:1 84.depletes:1");
    expectIds("82.baseId", "81.id");
    // A stronghold names the one before it; 0 is accepted for one that follows none.
    expectIds("82.beforeKey", "82.id", {"0"});
    expectIds("82.npcTeamKey", "19.id");
    expectArt("81.map 82.imgIcon 84.nameImg");
    expectTogether(82, "baseId");
    expectSettings("CAPTURE_HELP_MAX");
    expectTips("Sekkoku_HelpingCount_Over Sekkoku_Receive_Fail Sekkoku_Help_Inspire_Fail "
               "Sekkoku_Help_Robbery_Fail Sekkoku_Helped_Fail");
}
