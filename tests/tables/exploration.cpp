/*
 * Checks the areas of table 105, their events in table 106 and the lines of table 107. The second
 * test asks for what plain references can't show: that speakers have lines, areas have events, and
 * events fill the columns of their kind.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfExploration) {
    expectAwards("105.award 105.exploreAward 106.award 106.pay");
    expectPrices("106.pay:1");
    expectIds("105.beforeKey", "105.id", {"0"});
    expectIds("106.baseKey", "105.id");
    expectIds("106.npcId 106.endNpcId", "19.id");
    expectIds("106.cardNpcId", "12.id");
    expectArt("105.mapName 105.smallMapName");
    expectNoGaps(105, "id");
    expectNoGaps(107, "group", {"exploreBaseKey"});
}

TEST_F(Tables, OfExplorationHaveEventsAndLines) {
    Ids speakers = valuesOf("30.id");
    speakers.merge(Ids(valuesOf("106.cardNpcId")));
    // An id that is both a companion and an event's figure is asked for once.
    for (const std::string& speaker : speakers)
        EXPECT_TRUE(exists("107.exploreBaseKey", speaker)) << "table 107: " << speaker;

    for (const Value& area : rows(105))
        for (int event : {1, 2})
            expect(hasRow(106, {{"baseKey", area["id"]}, {"eventKey", event}}), 105, area,
                   "an event is missing in table 106");
    for (const Value& event : rows(106)) {
        std::vector<const char*> columns{"npcId", "endNpcId"};
        // Both kinds of event need the two teams; eventKey 1 adds two texts, and any other adds a
        // condition, a price and a figure from table 12.
        for (const char* column : event["eventKey"] == 1 ? std::vector{"midContent", "endContent"}
                                                         : std::vector{"condition", "pay", "cardNpcId"})
            columns.push_back(column);
        for (const char* column : columns)
            expect(event.has(column), 106, event, std::string("has no ") + column);
    }
}
