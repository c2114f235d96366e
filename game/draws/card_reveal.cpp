/*
 * Plans the whole show in the constructor as delayed steps on one time line, so nothing has to be
 * driven from outside. Each card gets a start; a partner is first presented over a darkened screen
 * and then shrinks into the place where his card opens. The latest end of all cards decides when
 * the caller hears that it is over.
 */
#include "game/draws/card_reveal.h"

#include "engine/engine.h"
#include "game/common/flash.h"
#include "game/common/pop_card_award.h"
#include "game/data/table_meta_helper.h"
#include "game/draws/big_parner.h"
#include "game/items/model_award_type.h"
#include "game/stage/alert_view.h"

#include <algorithm>

// Where the cards lie: one in the middle, more in two rows.
static constexpr float MIDDLE = 370, UPPER = 520, LOWER = 280, COLUMN = 202.5f;
static constexpr size_t COLUMNS = 5;
static constexpr float HIDDEN = 0.001f;
// From card to card, and how much longer a partner takes.
static constexpr double NEXT = 0.3, PARTNER_LONGER = 1.5;
static constexpr double ITEM_GROWS = 0.8;

// A partner's moment: the flash, he stands there, he becomes a card.
static constexpr double FLASHES = 0.3, COMES = 0.4, GOES = 1.4, GONE = 1.9, PARTNER_GROWS = 0.4;
static constexpr double COMING = 0.1, GOING = 0.5;
static constexpr float LARGE = 1.3f, FOOT = 140;

CardReveal::CardReveal(const std::vector<DrawnCard>& cards, double wait, std::function<void()> ended)
    : dark(add<Sprite>("res/img/dailchange/chouka_heisejianbian.png")) {
    const Size screen = engine().stage.getSize();
    // Comes before the loop, because placeOf and present measure from this size.
    setSize(screen);
    dark->setSize(screen);
    dark->setPosition(screen.width / 2, screen.height / 2);
    dark->setVisible(false);

    double start = 0, last = 0;
    // Said once, when nobody else steps out any more: it would lie across him.
    double allIntroduced = 0;
    int shards = 0;
    for (size_t i = 0; i < cards.size(); i++) {
        const DrawnCard& card = cards[i];
        const Vec2 place = placeOf(i, cards.size());
        const double opens = card.isPartner ? GONE : wait;
        // Captures by value, so the step holds its own copy of the card and does not need the
        // caller's list when it runs.
        after(start, [=, this] {
            if (card.isPartner) present(card, place);
            turnUp(card, place, opens);
        });
        // The last card need not be the last to finish, hence the maximum. With a wait of 0.5, a
        // partner followed by an item ends at 2.3 and the item at 1.8 + 0.5 + 0.8 = 3.1. Without
        // cards it stays 0.
        last = std::max(last, start + opens + (card.isPartner ? PARTNER_GROWS : ITEM_GROWS));
        // Each partner overwrites this, so the moment of the last one remains.
        if (card.isPartner) allIntroduced = start + GONE;
        if (card.isConverted) shards += card.selectCount;
        start += NEXT + (card.isPartner ? PARTNER_LONGER : 0);
    }
    if (shards > 0)
        after(allIntroduced, [shards] {
            AlertView::showMessage("已有伙伴，自动转换成" + std::to_string(shards) + "个星墨石");
        });
    after(last, std::move(ended));
}

Vec2 CardReveal::placeOf(size_t card, size_t count) const {
    const float middle = getSize().width / 2;
    if (count == 1) return {middle, MIDDLE};
    // Ten fill both rows; should there be more, they move closer.
    const size_t columns = std::max(COLUMNS, (count + 1) / 2);
    const float step = COLUMN * static_cast<float>(COLUMNS) / static_cast<float>(columns);
    const float column = static_cast<float>(card % columns) - static_cast<float>(columns - 1) / 2;
    return {middle + column * step, card < columns ? UPPER : LOWER};
}

static std::shared_ptr<PopCardAward> makeCard(const DrawnCard& drawn) {
    int thing = drawn.selectKey;
    // A converted partner is shown as an item: his key is exchanged for the id of the row that
    // names him in peopleId, and the number of shards is written on it.
    if (drawn.isConverted)
        thing = TableMetaHelper::getRow(DIC_PROP_PARTNER, thing, "peopleId")["id"].integer();
    const bool isPartner = drawn.isPartner && !drawn.isConverted;
    auto card =
        std::make_shared<PopCardAward>(ModelAwardType::getAward(isPartner ? "3" : "2", thing), drawn.cardLv);
    if (drawn.isConverted || drawn.showsCount) card->setNumString(drawn.selectCount);
    return card;
}

void CardReveal::turnUp(const DrawnCard& drawn, Vec2 place, double opens) {
    auto card = makeCard(drawn);
    card->setPosition(place);
    card->setScale(HIDDEN);
    // The card is there from the start but tiny, and grows only after the delay; its turning gets
    // the same delay.
    card->run(sequence(delay(opens),
                       eased(ease::backOut(), scaleTo(drawn.isPartner ? PARTNER_GROWS : ITEM_GROWS, 1))));
    card->doRotate(opens);
    addChild(std::move(card));
}

void CardReveal::present(const DrawnCard& drawn, Vec2 place) {
    auto* partner = add<BigParner>(PartnerTables::getCharacterData(drawn.selectKey));
    partner->setOrder(2);
    partner->setPosition(place);
    partner->setScale(HIDDEN);
    const Vec2 front{getSize().width / 2, FOOT};
    // Waits 0.4, grows for 0.1, stands for 0.9 and shrinks for 0.5, which adds up to GONE, when
    // turnUp opens the card in the same place. Change these times together.
    partner->run(sequence(
        delay(COMES), together(eased(ease::backOut(), scaleTo(COMING, LARGE)), moveTo(COMING, front)),
        delay(GOES - COMES - COMING), together(scaleTo(GOING, 0.01f), moveTo(GOING, place)), removeSelf()));

    after(FLASHES, [this] {
        flash();
        // Above the cards, but below the partner, whose order is 2.
        dark->setOrder(1);
        dark->setVisible(true);
    });
    // The next card starts 1.8 after a partner, and its flash comes at 2.1. This must stay earlier
    // than that, or it would take away the next partner's darkness.
    after(GONE, [this] { dark->setVisible(false); });
}
