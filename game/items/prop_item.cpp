#include "game/items/prop_item.h"

#include "engine/engine.h"
#include "engine/scene/mask_node.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/tips_view.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

static constexpr float ICON = 84, BADGE = 32, COMPOSABLE = 58;
static constexpr Vec2 MIDDLE{PropItem::SIDE / 2, PropItem::SIDE / 2}, BADGE_PLACE{18, 18}, COUNT_PLACE{85, 2};
static constexpr float COUNT_LETTERS = 22, COUNT_HEIGHT = 24, STAR_GAP = 28, STAR_RISE = 15;
static constexpr double GROWING = 0.1;
static constexpr float GROWN = 1.1f;

static Sprite* add(Node& cell, std::string_view picture, float side, Vec2 at) {
    auto* sprite = cell.add<Sprite>(picture);
    sprite->setSize({side, side});
    sprite->setPosition(at);
    return sprite;
}

PropItem::PropItem(Value row) : BaseView(moduleName, std::move(row)) {
    setSize({SIDE, SIDE});
    backing = ::add(*this, "#common/common_icon_shangceng.png", SIDE, MIDDLE);
    icon = ::add(*this, "#common/common_icon_shangceng.png", ICON, MIDDLE);
    rim = ::add(*this, ItemQuality::frameOf(1), SIDE, MIDDLE);
    rim->setOrder(1);
    composable = ::add(*this, "#common/zhuangbei-tu-hecheng.png", COMPOSABLE,
                       {SIDE - COMPOSABLE / 2, SIDE - COMPOSABLE / 2});
    element = ::add(*this, "#common/wuxing_zi_1.png", BADGE, {BADGE / 2, 58 + BADGE / 2});
    badge = ::add(*this, "res/icon/suipian_prop.png", BADGE, BADGE_PLACE);
    countBacking = Node::add<NineSlice>("#common/chouka_dikuangse.png", Size{48, COUNT_HEIGHT});
    countBacking->setAnchor(1, 0);
    countBacking->setPosition(COUNT_PLACE + Vec2{1, 2});
    count =
        Node::add<Label>("", TextStyle{.size = COUNT_LETTERS, .outline = {0, 0, 0, 255}, .outlineWidth = 2});
    count->setColor(HEX2RGB(color::_fffddb));
    count->setAnchor(1, 0);
    count->setPosition(COUNT_PLACE);
    for (Node* part : std::initializer_list<Node*>{composable, element, badge, countBacking, count})
        part->setOrder(2);
    setNumString("");
    refresh();
}

std::shared_ptr<PropItem> PropItem::ofAward(const Value& award) {
    auto cell = std::make_shared<PropItem>(TableMetaHelper::getPropData(award[1], "id", award[0]));
    cell->setNumString("x" + award[2].text());
    cell->setTipsEnabled(true);
    return cell;
}

void PropItem::setConfig(Value row) {
    config = std::move(row);
    refresh();
}

void PropItem::setPartnerQuality(const Value& quality) {
    showRim(PartnerQuality::frameOf(quality));
}

void PropItem::showRim(const std::string& picture) {
    rim->setPicture(picture);
    rim->setSize({SIDE, SIDE});
}

// Items have an icon; partners, and the shards that summon them, show a face.
void PropItem::refresh() {
    if (head) std::exchange(head, nullptr)->remove();
    for (Sprite* part : {element, badge, composable}) part->setVisible(false);
    const std::string file = config["icon"].text();
    if (file.empty()) return;
    Frame item = engine().pictures.find("res/icon/" + file);
    const bool isHead = !item.texture && engine().pictures.find("res/head/" + file).texture;
    icon->setVisible(!isHead);
    if (item.texture) {
        icon->setFrame(std::move(item));
        icon->setSize({ICON, ICON});
    }
    if (isHead) showHead(file);
    badge->setPicture(isHead ? "res/icon/suipian_role.png" : "res/icon/suipian_prop.png");
    badge->setSize({BADGE, BADGE});
    badge->setVisible(config["tag"] == 1);
    placeBadge();
    composable->setVisible(config["state"].isText() && config["state"] == "6");
    showRim(ItemQuality::frameOf(config["quality"]));
}

void PropItem::showHead(const std::string& file) {
    auto shape = std::make_shared<Sprite>("#common/common_icon_shangceng.png");
    shape->setSize({SIDE, SIDE});
    shape->setPosition(MIDDLE);
    head = Node::add<MaskNode>(std::move(shape));
    auto* face = head->add<Sprite>("res/head/" + file);
    const Size size = face->getSize();
    face->setScale(SIDE / std::min(size.width, size.height));
    face->setPosition(MIDDLE);

    const Value partner =
        config["tag"] == 1 ? TableMetaHelper::getData(DIC_BASE_PARTNER)[config["peopleId"].text()] : config;
    const Value category = partner["category"];
    element->setVisible(!category.isNothing());
    if (category.isNothing()) return;
    element->setPicture("#common/wuxing_zi_" + category.text() + ".png");
    element->setSize({BADGE, BADGE});
}

// --- What stands on and around the cell

void PropItem::setNumString(const std::string& text) {
    count->setText(text);
    count->setVisible(!text.empty());
    countBacking->setVisible(!text.empty());
    const Value parts = splitText(text, '/');
    if (parts.size() == 2)
        count->setColor(HEX2RGB(parts[0].number() >= parts[1].number() ? color::_1ae032 : color::_ed1212));
    countBacking->setSize({count->getSize().width + 10, COUNT_HEIGHT});
    placeBadge();
}

void PropItem::placeBadge() {
    const float x = count->isVisible() ? COUNT_PLACE.x - count->getSize().width - BADGE / 2 : BADGE_PLACE.x;
    badge->setPosition(x, BADGE_PLACE.y);
}

void PropItem::setName(const std::string& text) {
    if (!label) {
        label = Node::add<Label>(
            "",
            TextStyle{.size = 22, .outlineWidth = 2, .wrapWidth = 125, .align = TextStyle::Align::Center});
        label->setAnchor(0.5f, 1);
        label->setPosition(SIDE / 2, 0);
    }
    label->setText(text);
    if (!config["quality"].isNothing()) label->setColor(ItemQuality::colorOf(config["quality"]));
}

void PropItem::setStarNum(int number) {
    if (stars) stars->remove();
    auto row = display::getStar(number, STAR_GAP - 25);
    row->setPosition((SIDE - STAR_GAP * static_cast<float>(number)) / 2, SIDE + STAR_RISE - 12);
    stars = addChild(std::move(row));
}

void PropItem::loadEffect(int kind) {
    unloadEffect();
    if (kind < 2 || kind > 5) return;
    auto light =
        EffectMgr::getEffect(kind == 5 ? "chouka_biankuang_effect" : "chouka_biankuang_effect_2", true);
    light->setPosition(MIDDLE);
    effect = addChild(std::move(light), 3);
}

void PropItem::unloadEffect() {
    if (effect) std::exchange(effect, nullptr)->remove();
}

// --- Touches, which a list below still feels

void PropItem::setTipsEnabled(bool on) {
    static constexpr const char* TAG = "PropItemTipsEvent";
    removeNodeTouchEventListenerByTag(TAG);
    if (!on) return;
    addNodeTouchEventListener(
        *backing,
        [this](const Touch& touch) {
            if ((touch.point - touch.start).length() <= SIDE * std::abs(getScaleX())) showTips(touch.point);
        },
        {}, {}, {}, false, TAG);
}

void PropItem::showTips(Vec2 point) {
    auto tips = std::make_shared<TipsView>(config);
    const Size screen = engine().stage.getSize(), size = tips->getSize();
    tips->setPosition(std::min(point.x, screen.width - size.width),
                      std::min(point.y, screen.height - size.height));
    viewsManager().addToTop(std::move(tips));
}

void PropItem::setClickEffectEnabled(bool on) {
    static constexpr const char* TAG = "PropItemScaleEvent";
    removeNodeTouchEventListenerByTag(TAG);
    if (!on) return;
    auto spring = [this, rest = 1.f, growing = ActionHandle()](bool pressed) mutable {
        if (!growing.isRunning() && pressed) rest = getScaleX();
        growing.stop();
        growing = run(scaleTo(GROWING, pressed ? rest * GROWN : rest));
    };
    auto shared = std::make_shared<decltype(spring)>(std::move(spring));
    auto release = [shared](const Touch&) { (*shared)(false); };
    addNodeTouchEventListener(
        *backing, release, [shared](const Touch&) { (*shared)(true); }, {}, release, false, TAG);
}
