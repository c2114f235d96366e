/*
 * Draws one elixir slot from four stacked sprites that the constructor makes once. show() then
 * only swaps pictures, colours and visibility according to the state of the gear, and does nothing
 * when the same gear comes again.
 */
#include "game/partners/gear/character_equip_item.h"

#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"

static constexpr float ICON = 80, PLUS = 60;
static constexpr Color DIM{140, 152, 158};

// An empty picture makes a bare sprite that show() fills later.
static Sprite* layer(Node& slot, std::string_view picture, float side) {
    auto* sprite = slot.add<Sprite>();
    if (!picture.empty()) sprite->setPicture(picture);
    sprite->setSize({side, side});
    sprite->setPosition(CharacterEquipItem::SIDE / 2, CharacterEquipItem::SIDE / 2);
    return sprite;
}

CharacterEquipItem::CharacterEquipItem() {
    setSize({SIDE, SIDE});
    setAnchor(0.5f, 0.5f);
    layer(*this, "#common/common_icon_shangceng.png", SIDE);
    icon = layer(*this, "", ICON);
    plus = layer(*this, "", PLUS);
    rim = layer(*this, "#common/common_icon_zuixiaceng.png", SIDE);
}

void CharacterEquipItem::show(const Gear& gear) {
    if (gear == shown) return;
    shown = gear;
    const Value row = TableMetaHelper::getRow(DIC_PROP_EQUIPMENT, gear.id);
    const bool isWorn = gear.state == Gear::Worn;
    // The frame stays empty for what isn't worn, and the icon is hidden whenever there is no
    // texture, so a picture that can't be found leaves no stale one behind.
    Frame picture = isWorn ? engine().pictures.find("res/icon/" + row["icon"].text()) : Frame();
    icon->setVisible(picture.texture != nullptr);
    if (picture.texture) {
        icon->setFrame(std::move(picture));
        icon->setSize({ICON, ICON});
    }
    plus->setVisible(!isWorn && gear.state != Gear::MissingTooHigh);
    plus->setPicture(gear.isReady() ? "#common/zhuangbei-icon-jiahao.png"
                                    : "#common/zhuangbei-icon-jiahao2.png");
    plus->setColor(gear.isReady() ? Color{} : DIM);
    plus->setSize({PLUS, PLUS});
    // An empty slot gets the border of quality 1, whatever the quality of the elixir it asks for.
    rim->setPicture(ItemQuality::getQualityBorder(isWorn ? row["quality"] : 1));
    rim->setSize({SIDE, SIDE});
}
