/*
 * Checks the steps of destiny in table 75 and the figures of table 76 that they belong to.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfDestiny) {
    expectAwards("75.depleteString");
    expectIds("75.destinyKey", "76.id");
    expectIds("75.nextKey", "75.id");
    expectIds("76.partnerId", "2.id");
    expectArt("76.iconPath 76.avatar");
    expectNoGaps(75, "id");
    expectNoGaps(76, "id");
    expectTogether(75, "destinyKey");
    // The fateType decides how something is read: as awards parted by '$' for 2, as an attribute's
    // id before the first ':' for 1.
    for (const Value& row : rows(75)) {
        if (row["fateType"] == 2)
            for (const std::string& award : idsIn(row["something"], "$"))
                expectAward(75, row, "something", award);
        if (row["fateType"] == 1)
            expect(exists("1.id", part(row["something"].text(), ':', 0)), 75, row,
                   "something names no attribute");
    }
}
