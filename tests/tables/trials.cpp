/*
 * Checks the tables behind the trials: that the expected rows, settings and texts are there, that
 * keys named in one table are found in another, and that rewards and tasks fit the trials they
 * belong to. The first test hands whole columns to the shared helpers. The other two walk over the
 * rows themselves, because their rules compare fields of two tables or take a number apart first.
 */
#include "game/data/table_meta_helper.h"
#include "tests/support/tables.h"

TEST_F(Tables, OfTrials) {
    expectRows(12, "1001-1003");
    expectRows(19, "1-3 60010-60630/10 70010-70090/10");
    expectRows(20, "1-7");
    expectRows(42, "1-3");
    expectRows(46, "1-3");
    expectRows(11, "familyKey", "1-7", "levelKey", "1-9");
    expectRows(51, "baseKey", "1-3", "levelKey", "1-3");
    expectSettings("CHALLENGE_MIN_LEVEL CHALLENGE_RESETS_STRING DAILY_BOSS_FREE_FIGHTS DAILY_BOSS_BUYS_PRICE "
                   "HERO_CLONE_CONFIGS");
    expectTips("HiddenFamily_InsufficientMoney_ShopBuy HiddenFamily_InsufficientMoney_Reset "
               "HiddenFamily_Over_ResetCount HiddenFamily_NoPartner_OnFight "
               "HiddenFamily_MaxPartner_OnEmbattle HiddenFamily_NeedSelect_OnAddition "
               "HiddenFamily_FailAddition_OnAddition HiddenFamily_NoHaveGoods_OnStore "
               "HiddenFamily_NoEnoughMoney_OnStroeRefresh");
    expectAwards("11.something 20.clearSomething 20.buyString 20.buyPrice 42.something 43.something "
                 "51.firstSomething 51.winSomething");
    expectPrices("20.buyPrice:1");
    expectIds("20.additions#:0", "1.id");
    expectIds("20.monsters# 42.npcTeamKey 51.monster", "19.id");
    expectIds("11.familyKey", "20.id");
    expectIds("43.bossKey", "42.id");
    expectIds("51.baseKey", "46.id");
    expectArt("12.nameIcon 20.fightScene 46.fightScene");
}

TEST_F(Tables, OfDailyChallengesPayInOneCurrency) {
    for (const Value& band : rows(43)) {
        // A band has to pay the kind that its boss pays: the first two fields of both rewards must
        // agree, while what follows them may differ. So 1:2:500 fits a boss with 1:2:100, but
        // 1:3:500 does not.
        const Value boss = TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, band["bossKey"]);
        const std::string reward = band["something"].text(), base = boss["something"].text();
        expect(part(reward, ':', 0) == part(base, ':', 0) && part(reward, ':', 1) == part(base, ':', 1), 43,
               band, "pays in another currency than its boss");
    }
}

// Tasks and the seven days ask for trials: "309" is the third family's ninth fight.
TEST_F(Tables, OfTasksNameTrialsThatExist) {
    constexpr int FAMILY = 380, HERO_TRIAL = 400;
    // The two tables keep the kind in different columns and separate their fights differently, by
    // a colon in table 49 and by a comma in table 80.
    const std::tuple<int, const char*, const char*> asking[] = {{49, "conditionType", ":"},
                                                                {80, "actionType", ","}};
    for (auto [table, kind, between] : asking)
        for (const Value& task : rows(table)) {
            if (task[kind] == HERO_TRIAL)
                expect(exists("46.id", task["someKey"].text()), table, task, "names no hero trial");
            if (task[kind] == FAMILY)
                for (const std::string& fight : idsIn(task["valueString"], between)) {
                    // 309 / 100 = 3 is the family and 309 % 100 = 9 the fight. Text that is no
                    // number becomes 0, and family 0 is not among the rows 1-7 expected above.
                    const int number = std::atoi(fight.c_str());
                    expect(hasRow(11, {{"familyKey", number / 100}, {"levelKey", number % 100}}), table, task,
                           "names no family's fight: " + fight);
                }
        }
}
