/*
 * Checks the story's sections in table 16 and their lines in table 68. A line's group divided by
 * 100 tells its section, and the tests rely on this to see that fights, answers and jumps stay
 * inside one. The last test reads the events of the lines, whose parameters mean different things
 * for a fight and for anything else.
 */
#include "tests/support/tables.h"

#include <algorithm>

TEST_F(Tables, OfTheStory) {
    expectRows(16, "0-6");
    expectRows(69, "101-137 201-203 601");
    expectSettings("STORY_VIP");
    expectAwards("16.outputs");
    expectIds("16.monster", "19.id");
    expectIds("16.dialogId 68.stepTo#,1", "68.group");
    // A sign of 0, 1 or 2 needs no group; above 2 it is the group where the story goes on.
    expectIds("68.sign", "68.group", {"0", "1", "2"});
    expectIds("16.gameNpc", "68.fightId");
    expectIds("68.roleId", "37.id", {"0"});
    expectIds("68.roleAdd#,0 68.roleRemoved, 68.action,0", "37.id");
    expectIds("68.intimates,0", "30.storyNpcId");
    expectIds("68.scene", "69.id");
    expectArt("16.jiebg 16.jiegrain 37.animition 68.sound 69.img 69.music");
    expectUnique(68, {"group", "seq"});
    expectUnique(68, {"fightId"});
    expectNoGaps(16, "id");
    expectNoGaps(68, "seq", {"group"});
}

TEST_F(Tables, OfTheStoryKeepSectionsApart) {
    Ids sections;
    for (const Value& section : rows(16)) {
        // Group 1203 belongs to section 12.
        std::string chapter = std::to_string(section["dialogId"].integer() / 100);
        expect(sections.insert(chapter).second, 16, section, "shares its groups with another section");
        // What fails here is a monster without a gameNpc, as no line's fightId could then lead to
        // the fight.
        if (section.has("monster") || section.has("gameNpc"))
            expect(section.has("gameNpc"), 16, section, "no line starts its fight");
        if (section.has("gameNpc")) {
            auto line = std::ranges::find_if(
                rows(68), [&](const Value& line) { return line["fightId"] == section["gameNpc"]; });
            // The end is ruled out before the line is read. Both calls of rows(68) must give the
            // same list, or the iterators couldn't be compared.
            expect(line != rows(68).end() && std::to_string((*line)["group"].integer() / 100) == chapter, 16,
                   section, "its fight starts in another section");
        }
    }
    for (const Value& line : rows(68)) {
        auto next = idsIn(line["stepTo"], "#,1");
        // No answers or at least two will do. The sign is added only afterwards, since it is a
        // jump and would count as an answer.
        expect(next.empty() || next.size() >= 2, 68, line, "one answer is no choice");
        if (line["sign"].number() > 2) next.push_back(line["sign"].text());
        for (const std::string& group : next)
            expect(std::atoi(group.c_str()) / 100 == line["group"].integer() / 100, 68, line,
                   "leads into another section");
    }
}

TEST_F(Tables, OfTheStoryNameWhoAndWhatAppears) {
    constexpr int FIGHT = 0;
    for (const Value& line : rows(68)) {
        // Event 0 is a fight, so a line without an event is told by the missing column and not by
        // its value.
        if (!line.has("event")) continue;
        const std::string event = line["eventParam"].text(), first = part(event, ',', 0),
                          second = part(event, ',', 1);
        const bool isCharacter = exists("37.id", first);
        expect(isCharacter || isDrawn(first), 68, line, "nobody knows who or what appears: " + event);
        // A fight needs a group in the third place of its parameters, as in "5,x,1203". For other
        // events the second place may stay empty or must name something drawn.
        if (line["event"] == FIGHT)
            expect(exists("68.group", part(event, ',', 2)), 68, line, "nobody speaks in its fight: " + event);
        else
            expect(second.empty() || isDrawn(second), 68, line, "nobody draws " + second);
    }
}
