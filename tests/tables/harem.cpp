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
            const int kind = std::atoi(fields[0].c_str());
            expect(fields.size() == 2 && (kind == BY_STORY ? exists("16.id", fields[1])
                                                           : kind == BY_VIP && exists("33.id", fields[1])),
                   30, girl, "is never met: " + condition);
        }
        for (int level = 2; level <= int(rows(18).size()); level++)
            expect(hasRow(77, {{"haremId", girl["id"]}, {"level", level}}), 30, girl,
                   "table 77 doesn't tell what level " + std::to_string(level) + " brings");
    }
}

TEST_F(Tables, OfCompanionsHoldTheirLines) {
    std::map<std::string, Ids> situations, levels;
    for (const Value& line : rows(74)) {
        std::string level = line["haremId"].text() + " at level " + line["intyLevel"].text();
        std::string situation = line["haremId"].text() + " in situation " + line["beRobContent"].text();
        if (line.has("beRobContent")) {
            situations[level].insert(line["beRobContent"].text());
            levels[situation].insert(line["intyLevel"].text());
        }
    }
    for (const auto* map : {&situations, &levels})
        for (const auto& [which, found] : *map) EXPECT_EQ(found.size(), 1u) << "table 74: member " << which;
}
