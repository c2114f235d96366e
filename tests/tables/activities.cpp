#include "tests/support/tables.h"

TEST_F(Tables, OfActivities) {
    expectRows(72, "1-6 10-21");
    expectRows(85, "1-13");
    expectRows(115, "2000-2012");
    expectSettings("ACTIVITY_CHOUKA_TYPE ACTIVITY_BUY_PRICE");
    expectAwards("72.something 80.something 85.something 115.something 115.fromSomething 115.toSomething "
                 "880.something 881.fromSomething 881.toSomething");
    expectPrices("115.something:1 115.fromSomething:1");
    // The partners and the recharge are always open.
    expectIds("80.gotoModule 880.gotoModule", "31.id", {"2004", "99999999"});
    expectAnAwardForEachStage(80, ',');
    expectAnAwardForEachStage(880, ',');
}
