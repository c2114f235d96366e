#include "game/common/head_item.h"

#include "engine/engine.h"
#include "engine/scene/nine_slice.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"

static constexpr Vec2 MIDDLE{HeadItem::SIDE / 2, HeadItem::SIDE / 2};
static constexpr float FACE = 120, STAR_STEP = 28, STAR_RISE = 15, LEVEL_LETTERS = 22;
static constexpr Size LEVEL_PLATE{56, 32};

static Sprite* layer(Node& head, std::string_view picture, float side) {
    auto* sprite = head.add<Sprite>(picture);
    sprite->setSize({side, side});
    sprite->setPosition(MIDDLE);
    return sprite;
}

HeadItem::HeadItem(Value row) : BaseView(moduleName, std::move(row)) {
    setSize({SIDE, SIDE});
    layer(*this, "#common/common_iconBox_dakuangdi1.png", SIDE);
    face = layer(*this, "#common/common_pinzhi_kongwei2.png", FACE);
    rim = layer(*this, "#common/common_iconBox_dakuangshang1.png", SIDE);
    updateUI();
}

std::shared_ptr<HeadItem> HeadItem::ofPlayer(const Value& avatar) {
    return std::make_shared<HeadItem>(TableMetaHelper::getRow(DIC_HEAD_ICON, avatar));
}

void HeadItem::setConfig(Value row) {
    config = std::move(row);
    updateUI();
}

void HeadItem::updateUI() {
    const std::string file = config["icon"].text();
    if (file.empty()) return;
    for (const char* folder : {"res/icon/", "res/head/"}) {
        Frame picture = engine().pictures.find(folder + file);
        if (!picture.texture) continue;
        face->setFrame(picture.square());
        face->setSize({FACE, FACE});
        return;
    }
}

void HeadItem::setQuality(const Value& quality) {
    rim->setPicture(PartnerQuality::getQualityBorder(quality));
    rim->setSize({SIDE, SIDE});
}

void HeadItem::setLevel(const Value& to) {
    if (!level) {
        auto* plate = add<NineSlice>("#common/icon_LevelFrame.png", LEVEL_PLATE);
        plate->setPosition(MIDDLE.x, LEVEL_PLATE.height / 4);
        level = plate->add<Label>("", TextStyle{.size = LEVEL_LETTERS, .outlineWidth = 1});
        level->setPosition(LEVEL_PLATE.width / 2, LEVEL_PLATE.height / 2);
    }
    level->setText(to.text());
}

void HeadItem::setStarNum(int count) {
    if (stars) stars->remove();
    auto row = display::getStar(count, STAR_STEP - 25);
    row->setPosition((SIDE - STAR_STEP * static_cast<float>(count)) / 2, SIDE + STAR_RISE - 12);
    stars = addChild(std::move(row));
}

void HeadItem::loadEffect(int kind) {
    unloadEffect();
    if (kind < 2 || kind > 5) return;
    auto light =
        EffectMgr::getEffect(kind == 5 ? "chouka_biankuang_effect" : "chouka_biankuang_effect_2", true);
    light->setScale(SIDE / light->getSize().width);
    light->setPosition(MIDDLE);
    effect = addChild(std::move(light));
}

void HeadItem::unloadEffect() {
    if (effect) std::exchange(effect, nullptr)->remove();
}
