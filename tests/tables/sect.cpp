/*
 * Checks the sect's levels, offerings and sections, and that the bosses of table 94 belong to
 * known sections and teams.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfTheSect) {
    expectRows(87, "1-16");
    expectRows(88, "1-3");
    expectRows(89, "1-11");
    expectRows(90, "1-5");
    expectSettings("ORGANIZE_CONFIG");
    expectAwards("88.depletes 88.something 90.something 94.boxSomething 94.boxSomethingtemp "
                 "94.extraSomething");
    expectPrices("88.depletes:1");
    expectIds("89.agencyLv", "87.id", {"0"});
    expectIds("89.beforeKey", "89.id", {"0"});
    expectIds("94.sectionKey", "89.id");
    expectIds("94.npcTeamKey", "19.id");
    expectArt("89.titleImg");
    expectTogether(94, "sectionKey");
    // Only sections that have a boss enter the map, so one without any isn't counted as 0.
    std::map<std::string, int> bosses;
    for (const Value& boss : rows(94)) bosses[boss["sectionKey"].text()]++;
    for (const auto& [section, count] : bosses)
        EXPECT_EQ(count, 5) << "table 94: bosses of section " << section;
}
