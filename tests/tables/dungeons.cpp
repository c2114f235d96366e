/*
 * Checks the dungeon points of tables 14, 83 and 95 and the chapters of table 13 that hold them.
 * The second test counts the points of all three tables first and compares the totals with the
 * chapters afterwards.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfDungeons) {
    expectRows(13, "1001-1003");
    expectRows(14, "1-59");
    expectRows(19, "84010-84540/10");
    expectRows(83, "5000");
    expectRows(95, "10001-10018");
    // From 84010 to 84540 in steps of 10 there are 54 ids, three for each of the 18 rows asked for
    // in table 95.
    expectRows(96, "84010-84540/10");
    expectSettings("DUPLICATE_MAX_FIGHTS");
    expectAwards("13.fulls 14.doloopString 14.outputs 14.wipeouts 14.extraouts 14.flowerOutputs 83.outputs "
                 "83.wipeouts 83.extraouts 83.firstString 96.outputs 96.wipeouts 96.extraouts");
    expectIds("14.duplicate 83.duplicate 95.duplicate", "13.id");
    expectIds("14.story 83.story 95.story", "16.id");
    expectIds("14.npcTeam 83.npcTeam 96.npcTeamKey", "19.id");
    expectIds("95.firstKey 95.secondKey 95.thirdKey", "96.id");
    expectIds("14.beforeKey", "14.id", {"0"});
    expectIds("83.beforeKey", "83.id", {"0"});
    expectIds("95.beforeKey", "95.id", {"0"});
    expectArt("13.map 13.fightScene 14.img 14.flag 83.img 83.flag 95.flag");
    for (int table : {14, 83, 95}) expectNoGaps(table, "id");
}

TEST_F(Tables, OfChaptersHoldTheirPoints) {
    // All three tables share the chapters of table 13, and each keeps to its own band of ids, both
    // ends included.
    const std::tuple<int, int, int> ranges[] = {{14, 1, 499}, {83, 500, 999}, {95, 1001, 1003}};
    std::map<std::string, int> points, fights;
    for (auto [table, first, last] : ranges)
        for (const Value& point : rows(table)) {
            int chapter = point["duplicate"].integer();
            expect(chapter >= first && chapter <= last, table, point, "stands in another dungeon's chapter");
            points[point["duplicate"].text()]++;
            // A point with copyType 2 counts among the points but brings no stars.
            if (point["copyType"] != 2) fights[point["duplicate"].text()]++;
        }
    for (const Value& chapter : rows(13)) {
        std::string id = chapter["id"].text();
        // With 8 points, one of them of copyType 2, a chapter must offer 3 * 7 = 21 stars. A
        // chapter that was never counted has 0.
        expect(chapter["maxStart"] == 3 * fights[id], 13, chapter,
               "its points give " + std::to_string(3 * fights[id]) + " stars");
        if (chapter["id"].number() < 500)
            expect(points[id] == 8, 13, chapter, "has " + std::to_string(points[id]) + " points");
    }
}
