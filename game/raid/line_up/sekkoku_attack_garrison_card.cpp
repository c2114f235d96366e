/*
 * Draws a card whose background stays while each call of show replaces the head, a heroKey being
 * turned into row and quality through ModelRole first.
 */
#include "game/raid/line_up/sekkoku_attack_garrison_card.h"

#include "engine/scene/sprite.h"
#include "game/common/head_item.h"
#include "game/partners/model_role.h"

static constexpr Size CARD{145, 158};
// The head leaves room for the card's tip below it.
static constexpr float RIM = 7;

SekkokuAttackGarrisonCard::SekkokuAttackGarrisonCard() {
    setSize(CARD);
    setAnchor(0.5f, 0);
    add<Sprite>("#sekkokuAttack/card.png")->setPosition(CARD.width / 2, CARD.height / 2);
}

void SekkokuAttackGarrisonCard::show(int64_t heroKey) {
    const Partner* partner = model<ModelRole>().getCharacter(heroKey);
    // A partner whom ModelRole doesn't know becomes row 0, which leaves the card without a head.
    show(partner ? partner->fatherid : 0, partner ? partner->quality : 0);
}

void SekkokuAttackGarrisonCard::show(int baseKey, int quality) {
    // The field is emptied along with the removal, so no pointer to the old head remains when row
    // 0 ends the call below.
    if (head) std::exchange(head, nullptr)->remove();
    if (!baseKey) return;
    head = add<HeadItem>(PartnerTables::getCharacterData(baseKey).row);
    head->setPosition((CARD.width - HeadItem::SIDE) / 2, CARD.height - HeadItem::SIDE - RIM);
    if (quality > 0) head->setQuality(quality);
}
