/*
 * Checks that the steps of the guide lead to steps that exist, and that the assistant of table 73
 * waits for steps or dungeon points that can come.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfTheGuide) {
    expectUnique(70, {"guideId", "seq"});
    expectUnique(73, {"trigger"});
    expectArt("73.spine 73.sound");
    for (int guide = 300; guide <= 321; guide++)
        EXPECT_TRUE(hasRow(70, {{"guideId", guide}, {"guideType", 1}})) << "guide " << guide;
    for (const Value& row : rows(70)) {
        // Both sides must agree: guide 300 with guideType 1 passes, 299 with guideType 1 fails.
        expect((row["guideId"].integer() >= 300) == (row["guideType"] == 1), 70, row,
               "main line and branches are mixed up");
        // "306#18" goes on at another step, "1,2,3" shows earlier ones of the same guide again.
        if (!row.has("recovery")) continue;
        // Without a '#' there is a single part, so the guide stays the row's own and that part is
        // the list of steps. "306#18" gives guide 306 and step 18.
        const auto jump = split(row["recovery"].text(), '#');
        const Value guide = jump.size() > 1 ? Value(jump[0]) : row["guideId"];
        for (const std::string& step : split(jump.back(), ','))
            expect(hasRow(70, {{"guideId", guide}, {"seq", step}}), 70, row, "goes on at no step: " + step);
    }
}

TEST_F(Tables, OfTheAssistantWaitForWhatComes) {
    for (const Value& row : rows(73)) {
        // A step of the guide, "1:3:2", or a dungeon point that is reached, "3:11".
        const std::string trigger = row["trigger"].text(), first = part(trigger, ':', 1);
        // "1:3:2" looks for step 2 of guide 3, while "3:11" looks for point 11 in table 14.
        expect(trigger.starts_with("1:") ? hasRow(70, {{"guideId", first}, {"seq", part(trigger, ':', 2)}})
                                         : exists("14.id", first),
               73, row, "waits for something that never comes: " + trigger);
        expect(exists("2.anim", row["spine"].text()), 73, row, "its figure is no partner's");
    }
}
