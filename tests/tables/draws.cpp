/*
 * Checks that the draws hold known cards and that the cards give something that exists.
 */
#include "game/data/table_meta_helper.h"
#include "tests/support/tables.h"

TEST_F(Tables, OfDraws) {
    expectRows(91, "1-8");
    expectIds("91.generalCrads: 91.superCrads: 91.activityCrads:", "22.id");
    expectSettings("CARD_SELECT_NORMAL_CONFIGS CARD_SELECT_SUPER_CONFIGS CARD_SELECT_ACTIVITY_CONFIGS "
                   "CARD_SELECT_SECRET_CONFIGS");
    // The fourth part between the '#' signs is the id of a card in table 22.
    const std::string rules = TableMetaHelper::getSystemByKey("CARD_SELECT_SUPER_CONFIGS").text();
    EXPECT_TRUE(exists("22.id", part(rules, '#', 3))) << "the first card of the supreme draw";
    // A card of type 1 gives a partner, one of any other type an item.
    for (const Value& card : rows(22))
        expect(card["cardType"] == 1 ? exists("2.id", card["selectKey"].text())
                                     : isItem(card["selectKey"].text()),
               22, card, "draws nothing");
}
