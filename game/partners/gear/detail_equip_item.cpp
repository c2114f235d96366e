/*
 * Puts one gear slot of a partner on the tab, with a word and a colour for its state, and opens
 * the window for it on a tap. show() has to come before the first tap, because open() uses the
 * partner that it stores.
 */
#include "game/partners/gear/detail_equip_item.h"

#include "game/partners/gear/equip_operate_view.h"
#include "game/partners/guide_marks.h"
#include "game/partners/partner_list.h"

static constexpr Color GREEN{27, 224, 49}, AMBER{226, 185, 62}, GREY{128, 128, 128};

struct Look {
    const char* text;
    Color color;
};

// Green marks what can be done at once, by taking or by making. A worn elixir falls to the default
// and gets no words, as its icon says enough.
static Look lookOf(int state) {
    switch (state) {
    case Gear::InBag:
        return {"可服用", GREEN};
    case Gear::InBagTooHigh:
        return {"未服用", AMBER};
    case Gear::Missing:
        return {"无丹药", AMBER};
    case Gear::MissingTooHigh:
        return {"无丹药", GREY};
    case Gear::CanBeCompounded:
        return {"可合成", GREEN};
    case Gear::CanBeCompoundedTooHigh:
        return {"可合成", AMBER};
    default:
        return {"", {}};
    }
}

CharacterDetailEquipItem::CharacterDetailEquipItem() : BaseView(moduleName) {
    loadLayout("gearSlot");
    icon = getWidget("icon").add<CharacterEquipItem>();
    icon->setPosition(CharacterEquipItem::SIDE / 2, CharacterEquipItem::SIDE / 2);
    setHandle("btnSlot", [this] { open(); });
}

void CharacterDetailEquipItem::show(const Partner& whose, const Gear& shown) {
    // Set before the early return, since two partners can have equal gear and the tap must open
    // the window for the right one. Only the pointer is kept, so the partner has to outlive its
    // use here.
    partner = &whose;
    if (gear == shown) return;
    gear = shown;
    icon->show(gear);
    const Look look = lookOf(gear.state);
    setText("labelState", look.text);
    getWidget("labelState").setColor(look.color);
    // What could be taken if it only were there comes and goes.
    glimmer.stop();
    // Stopping the glimmer can leave the plus half faded, so it is made solid again first.
    icon->plus->setOpacity(255);
    if (gear.state == Gear::Missing)
        glimmer = icon->plus->run(forever(sequence(fadeTo(0, 0), fadeIn(1), fadeOut(2))));
}

Value CharacterDetailEquipItem::guideField(std::string_view path) const {
    if (!partner) return {};
    if (path == "guideMark")
        return int{partner == GuideMarks::firstWhoLacksGear() &&
                   GuideMarks::missingGear(*partner) == gear.id};
    // Id and state in one string: gear 1203 in state 2 gives "1203:2".
    const Value equip = std::to_string(gear.id) + ":" + std::to_string(gear.state);
    return fieldAt(
        Record{{"equipId", gear.id},
               {"state", gear.state},
               {"config", Record{{"equip", equip}, {"data", PartnerList::entryOf(*partner).write()}}}},
        path);
}

void CharacterDetailEquipItem::open() {
    EquipOperateView::open(*partner, gear);
}
