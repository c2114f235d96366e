#include "tests/support/tables.h"

TEST_F(Tables, OfTasks) {
    expectRows(93, "500-502 504-517");
    expectAwards("49.something 93.something");
    // The partners and the friends are always open.
    expectIds("49.gotoModule 93.gotoModule", "31.id", {"2004", "21000"});
    expectArt("49.icon 93.icon");
    expectAnAwardForEachStage(49, ':');
    expectAnAwardForEachStage(93, ':');
}
