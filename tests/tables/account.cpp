/*
 * Checks that the player's tables hold the ids and settings that are asked for, and that a module
 * which opens with the story names a section that exists.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfThePlayer) {
    expectRows(1, "1-20 23 25-26 200 500 600");
    expectRows(31, "3000 3004 5000 7000-10000/1000 10014-10016 11000-18000/1000 17004 19000-19002 20018 "
                   "22000-23000/1000 90002 90004-90005");
    expectRows(40, "1-45");
    expectRows(67, "1-102");
    expectSettings("USER_ROLE_MAX PAY_SCALE VIP_EXP_FREE_VALUE VIP_EXP_MAXLV SENSITIVITY_INIT_VALUE "
                   "MAXPHYSICAL_INIT_VALUE ADDPHYSICAL_ONCELV_VALUE");
}

TEST_F(Tables, OfModulesSayWhenTheyOpen) {
    // Only a condition that starts with "1:" names a section: "1:3" looks for 3 in table 16.
    for (const Value& row : rows(31))
        if (const std::string condition = row["conditions"].text(); condition.starts_with("1:"))
            expect(exists("16.id", part(condition, ':', 1)), 31, row, "opens with a story that isn't there");
}
