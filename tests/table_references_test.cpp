#include "tests/support/tables.h"

// What belongs to no room alone. The references of each room stand in tests/tables/ROOM.cpp, which are part
// of this program.

TEST_F(Tables, AreAllThere) {
    for (int table : numbers("1-25 27 29-33 35-47 49-54 67-116 880-881"))
        EXPECT_FALSE(rows(table).empty()) << "table " << table;
}

TEST_F(Tables, OfMessagesAndSettings) {
    expectRows(100, "1-12 100-112");
    expectRows(116, "1-17");
    expectNoGaps(116, "id");
    expectUnique(17, {"paramKey"});
    expectUnique(54, {"paramKey"});
    expectSettings("EMAIL_MAX_SAVE_DAYS FRIEND_CONFIG FRIEND_COUNTCONFIG FRIEND_HANDSEL_CONFIG");
    expectTips("Rank_LookRole_Fail");
}
