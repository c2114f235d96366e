/*
 * Checks that the companions of table 30 can be met, raised and spoken with. What belongs to one
 * companion is spread over several tables, so the tests go from each of them to the rows that she
 * needs for every level. The test of the lines first gathers table 74 into two maps and asks them
 * afterwards.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfTheHarem) {
    expectRows(8, "3000-3009");
    expectRows(18, "1-8");
    expectRows(30, "2-4 9 11-12 14-17");
    expectRows(45, "type", "1", "step", "1-3");
    expectRows(45, "type", "2", "step", "1-2");
    expectRows(114, "baseBeauty", "3", "taskKey", "1-6");
    expectSettings("BEAUTY_CONFIG_STRING BEAUTY_DOUBLE_STRING BEAUTY_SEIZE_CONFIG BEAUTY_MARK_CONFIG");
    expectAwards("8.priceString 30.rescues 30.secretlys 30.secretlyFials 30.makeloves 114.something");
    expectIds("30.storyNpcId", "37.id");
    expectIds("30.scene", "69.id");
    expectIds("30.intyId", "8.id");
    expectIds("30.loveLimit", "18.id");
    expectIds("74.haremId 77.haremId 114.baseBeauty", "30.id");
    // The id must be known twice, as a companion in table 30 and as a partner in table 2.
    expectIds("114.baseBeauty", "2.id");
    expectIds("114.dialogId 114.comTaskDialogId 113.stepTo#,1", "113.group", {"210"});
    expectIds("114.completeCondition:1", "14.id");
    expectArt("8.icon 8.noBgIcon 18.img 18.intymacy 30.animition 30.nameImg 30.nameImg2 30.half");
    expectUnique(30, {"storyNpcId"});
    expectUnique(113, {"group", "seq"});
    expectNoGaps(74, "group", {"haremId", "intyLevel"});
}

TEST_F(Tables, OfCompanionsSayHowTheyAreMet) {
    constexpr int BY_STORY = 1, BY_VIP = 4;
    for (const Value& girl : rows(30)) {
        for (const std::string& condition : idsIn(girl["conditions"], "#")) {
            const auto fields = split(condition, ':');
            // Text that is no number becomes 0, which is neither kind and fails below.
            const int kind = std::atoi(fields[0].c_str());
            // "1:3" needs section 3 of the story and "4:2" needs row 2 of table 33. The number of
            // fields is looked at first, because fields[1] is read after it.
            expect(fields.size() == 2 && (kind == BY_STORY ? exists("16.id", fields[1])
                                                           : kind == BY_VIP && exists("33.id", fields[1])),
                   30, girl, "is never met: " + condition);
        }
        // Level 1 is left out, so eight rows in table 18 ask for levels 2 to 8.
        for (int level = 2; level <= int(rows(18).size()); level++)
            expect(hasRow(77, {{"haremId", girl["id"]}, {"level", level}}), 30, girl,
                   "table 77 doesn't tell what level " + std::to_string(level) + " brings");
    }
}

TEST_F(Tables, OfCompanionsHoldTheirLines) {
    constexpr int OUTING = 12, ENTERED = 13, GIFT = 14, AS_GUEST = 20;
    // What is asked for at once is numbered from 1: at home a situation at one level, as a guest at any.
    std::map<std::string, Ids> asked;
    std::map<std::pair<int, int>, int> first;
    for (const Value& line : rows(74)) {
        const int girl = line["haremId"].integer(), situation = line["beRobContent"].integer(),
                  level = line["intyLevel"].integer();
        if (!situation) continue;
        // Situation 13 at levels 2 and 3 makes two selections, each numbered from 1. Above 20 the
        // level is left out, so the groups of all levels count together.
        const std::string where = situation > AS_GUEST ? "" : " at level " + std::to_string(level);
        asked[std::to_string(girl) + " in situation " + std::to_string(situation) + where].insert(
            line["group"].text());
        // The level of the first row in the table stays, even if a later row has a lower one, so
        // the order of the rows matters for the checks below.
        first.try_emplace({girl, situation}, level);
    }
    // A set of groups is complete when it holds every number up to its size: 1, 2 and 4 are three,
    // and 3 is missing.
    for (const auto& [selection, groups] : asked)
        for (size_t number = 1; number <= groups.size(); number++)
            EXPECT_TRUE(groups.contains(std::to_string(number))) << "table 74: member " << selection;
    for (const Value& girl : rows(30)) {
        const int id = girl["id"].integer();
        // A companion without such a line yields 0 here, which is not 1, so a missing line fails
        // too.
        EXPECT_EQ((first[{id, ENTERED}]), 1) << id << " greets whoever enters";
        EXPECT_EQ((first[{id, GIFT}]), 1) << id << " has a word for the first gift";
        EXPECT_EQ((first[{id, OUTING}]), girl["loveLimit"].integer())
            << id << " speaks after the first outing";
        // One line in any situation is enough for a level.
        for (const Value& level : rows(18))
            expect(hasRow(74, {{"haremId", id}, {"intyLevel", level["id"]}}), 18, level,
                   "brings no new word of companion " + std::to_string(id));
    }
}
