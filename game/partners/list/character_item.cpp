/*
 * Draws one cell of the partner list and keeps it up to date while it is shown. The constructor
 * fills what doesn't change and then takes one of two ways, by entry.have: showOwned with the
 * events of an owned partner, or showMissing with the event of his shards. The entry is a fixed
 * copy, so a cell never turns from missing to owned; the list has to build a new one. Taps go to
 * open or compound, and guideField answers the tutorial from the same entry.
 */
#include "game/partners/list/character_item.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/text.h"
#include "game/common/head_item.h"
#include "game/partners/details/character_introduce_view.h"
#include "game/partners/details/character_view.h"
#include "game/partners/details/results.h"
#include "game/partners/gear/character_equip_item.h"
#include "game/partners/guide_marks.h"
#include "game/partners/looks.h"
#include "game/session/def_modules.h"
#include "game/stage/shader_util.h"

static constexpr float HEAD = 112, SLOT = 38, SLOT_STEP = 41, COVERED = -0.2f, DARK = -0.5f;

CharacterItem::CharacterItem(const PartnerEntry& entry) : BaseView(moduleName), entry(entry) {
    loadLayout("partnerCell");
    const BasePartner& base = *entry.dicData;
    head = getWidget("head").add<HeadItem>(base.row);
    head->setScale(HEAD / HeadItem::SIDE);
    head->setStarNum(base.stars);
    setPicture("imgElement", PartnerLooks::elementGlyph(base.category));
    setPicture("iconType", PartnerLooks::typeIcon(base.type));
    setVisible("owned", entry.have);
    setVisible("missing", !entry.have);

    if (entry.have) {
        listenToTaps([this] { open(); });
        showOwned();
        const int64_t id = entry.data->id;
        auto concerns = [this, id](const Value& whose) {
            // Property and equipment news name one partner, so the other cells skip the redraw.
            if (whose == id) showOwned();
        };
        listen(Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, [=](const Value& news) { concerns(news["id"]); });
        listen(Event::ROLE_EQUIP_CHANGE, [=](const Value& news) { concerns(news["instanceId"]); });
        // This news carries a list of changes instead of a single id, so the cell redraws without
        // asking whom it concerns.
        listen(Event::NOTIFY_CHARACTER_EXPS_UPDATE, [this] { showOwned(); });
        listen(Event::SHOW_RED_CIRCLE, [this](const Value& news) {
            if (news["moudle"] == MODULE_CHARACTER_LIST) showOwned();
        });
    } else {
        setHandle("btnAdd", [this] { open(); });
        showMissing();
        listen(Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE, [this](const Value& news) {
            // The constructor's parameter hides the field of the same name, and only "this" is
            // captured, hence this->entry.
            if (news["baseId"] == this->entry.id) showMissing();
        });
    }
}

// It grows under the finger, above its neighbour.
void CharacterItem::listenToTaps(std::function<void()> tapped) {
    // Used both for a tap and for a touch that ends without one; otherwise the card would stay
    // above its neighbours.
    auto release = [this] { setOrder(0); };
    setHandle(
        "card",
        [release, tapped = std::move(tapped)] {
            release();
            tapped();
        },
        [this] { setOrder(1); }, {}, release);
}

void CharacterItem::showName(int quality) {
    PartnerLooks::showName(getWidget("labelName"), *entry.dicData, quality);
    const auto& name = getWidget<Text>("labelName");
    Widget& type = getWidget("iconType");
    // Puts the icon 4 behind the text, which has to be set first as its width depends on the
    // quality's suffix. A name that starts at 10 and is 80 wide puts an icon 20 wide at 10 + 80 +
    // 4 + 10 = 104.
    type.setPosition(name.boundingBox().x + name.getTextSize().width + 4 + type.getSize().width / 2,
                     type.getPosition().y);
    head->setQuality(quality);
}

void CharacterItem::showOwned() {
    // The entry points to the model's own record, which is updated in place, so a redraw finds the
    // new values here.
    const Partner& partner = *entry.data;
    showName(partner.quality);
    head->setLevel(partner.level);
    PartnerLooks::showRealm(*this, partner.realm, partner.base->stars);
    for (size_t i = 0; i < partner.equips.size(); i++) {
        // Slots are made on the first showing and reused afterwards, since this method runs again
        // on each event. Their centres lie at 19, 60, 101 and so on, which leaves 3 between two of
        // them.
        if (i == slots.size()) {
            slots.push_back(getWidget("slots").add<CharacterEquipItem>());
            slots[i]->setScale(SLOT / CharacterEquipItem::SIDE);
            slots[i]->setPosition(SLOT / 2 + SLOT_STEP * static_cast<float>(i), SLOT / 2);
        }
        slots[i]->show(partner.equips[i]);
    }
    setVisible("red", !model<ModelRole>().getCharacterTipData(partner.id).empty());
}

void CharacterItem::showMissing() {
    const Shard* shard = PartnerTables::getCharacterPieceDic(entry.id);
    const int held = model<ModelRole>().getCharacterPieceNum(entry.id), needed = shard ? shard->needCount : 0;
    const bool isReady = model<ModelRole>().canCompound(entry.id);
    showName(entry.dicData->quality);
    setText("labelShards", std::to_string(held) + "/" + std::to_string(needed));
    // 15 shards of 20 give 75. A need of 0, as when there is no row for the shards, gives an empty
    // bar instead of a division by zero.
    getWidget<Bar>("barShards")
        .setPercent(needed ? static_cast<float>(held) * 100 / static_cast<float>(needed) : 0);
    setVisible("btnAdd", !isReady);
    setVisible("red", isReady);
    Widget& prompt = getWidget("labelCompound");
    // Started only when the prompt goes from hidden to visible; otherwise each change in the
    // shards would add another endless animation.
    if (isReady && !prompt.isVisible()) prompt.run(forever(sequence(scaleTo(1, 1.1f), scaleTo(1, 1))));
    prompt.setVisible(isReady);
    ShaderUtil::doBrights(*head, isReady ? COVERED : DARK);
    // The handler holds isReady by value, so it must be set anew whenever the shards change.
    listenToTaps([this, isReady] { isReady ? compound() : open(); });
}

void CharacterItem::open() {
    if (entry.have)
        CharacterView::show(entry);
    else
        CharacterIntroduceView::show(entry);
}

void CharacterItem::compound() {
    Widget& card = getWidget("card");
    // Until the answer comes, a second tap can't send the request again. The cell may be gone by
    // then, so the card is held weakly and the id is copied.
    card.setTouchEnabled(false);
    model<ModelRole>().compoundCharacter_REQ(entry.id, [id = entry.id, card = Weak(&card)](bool succeeded) {
        if (card) card->setTouchEnabled(true);
        if (succeeded) CharacterGotView::show(id);
    });
}

Value CharacterItem::guideField(std::string_view path) const {
    // "have" is asked first: nobody fitting gives nullptr, which would equal the data of an entry
    // that has none.
    if (path == "guideMarkXinfa") return int{entry.have && GuideMarks::firstPlaced() == entry.data};
    if (path == "guideMark") return int{entry.have && GuideMarks::firstWhoLacksGear() == entry.data};
    if (path == "canCompound") return int{!entry.have && model<ModelRole>().canCompound(entry.id)};
    return fieldAt(Record{{"config", entry.write()}}, path);
}
