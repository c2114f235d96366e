/*
 * Draws one thing as a stack of pictures, chosen from its table row. The constructor lays down the
 * lasting layers, and refresh dresses them again whenever the row changes; signs, count, name,
 * stars and light are made when first asked for. The badge of a piece has to make way for the
 * count, so both refresh and setNumString end up in placeBadge. Touches are heard on the backing,
 * with one tagged listener for the card and another for the growing.
 */
#include "game/items/prop_item.h"

#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_award_type.h"
#include "game/items/tips_view.h"
#include "game/session/config.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

static constexpr const char* BACKING = "#common/common_icon_shangceng.png";
static constexpr float ICON = 84, BADGE = 32, COMPOSABLE = 58;
// COUNT_PLACE is the lower right corner of the count, which therefore grows to the left.
static constexpr Vec2 MIDDLE{PropItem::SIDE / 2, PropItem::SIDE / 2}, COUNT_PLACE{85, 2};
static constexpr float COUNT_LETTERS = 22, COUNT_HEIGHT = 24, COUNT_MARGIN = 5, LARGEST_COUNT = 2;
static constexpr float BADGE_LEFT = 18, BADGE_LOW = 18, BADGE_HIGH = 40;
static constexpr float STAR_GAP = 28, STAR_RISE = 15;
static constexpr double PRESSING = 0.1;
static constexpr float GROWN = 1.1f;
static constexpr int PRECIOUS_STARS = 5, ORANGE_LIGHT = 5, PURPLE_LIGHT = 2;

static Sprite* add(Node& cell, std::string_view picture, float side) {
    auto* sprite = cell.add<Sprite>(picture);
    sprite->setSize({side, side});
    sprite->setPosition(MIDDLE);
    return sprite;
}

// The signs are placed by their centres. The composable sign, 58 wide, sits at 92 - 29 = 63 both
// ways and so ends flush with the upper right corner.
PropItem::PropItem(Value row)
    : BaseView(moduleName, std::move(row)),
      badge{{BADGE_LEFT, BADGE_LOW}, BADGE},
      element{{BADGE / 2, 58 + BADGE / 2}, BADGE},
      composable{{SIDE - COMPOSABLE / 2, SIDE - COMPOSABLE / 2}, COMPOSABLE} {
    setSize({SIDE, SIDE});
    backing = ::add(*this, BACKING, SIDE);
    shade = Node::add<Sprite>();
    shade->setPosition(MIDDLE);
    // The backing's picture only holds the place until refresh finds one for the thing.
    icon = ::add(*this, BACKING, ICON);
    rim = ::add(*this, ItemQuality::getQualityBorder(1), SIDE);
    refresh();
}

// An award is read as type, id and amount: "2", 4001 and 5 give the row of item 4001 and the count
// "x5".
std::shared_ptr<PropItem> PropItem::ofAward(const Value& award, Named named) {
    auto cell = std::make_shared<PropItem>(ModelAwardType::getAward(award[0], award[1]));
    const Value& row = cell->config;
    cell->setNumString("x" + numberToString(award[2].number()));
    cell->setTipsEnabled(true);
    if (named == Named::Yes) cell->setName(row["name"].text());
    // Only partners get light: one with 5 stars the orange, one with 4 the purple.
    if (award[0] == "3")
        cell->loadEffect(row["stars"].number() >= PRECIOUS_STARS ? ORANGE_LIGHT : PURPLE_LIGHT);
    return cell;
}

// The frame and signs follow the new row, which also undoes setPartnerQuality. Count, name, stars
// and light stay as they were, so whoever reuses a cell sets those again.
void PropItem::setConfig(Value row) {
    config = std::move(row);
    refresh();
}

void PropItem::setPartnerQuality(const Value& quality) {
    dress(PartnerQuality::getQualityBorder(quality), PartnerQuality::backingOf(quality));
}

void PropItem::dress(const std::string& frame, const std::string& behind) {
    rim->setPicture(frame);
    rim->setSize({SIDE, SIDE});
    shade->setVisible(!behind.empty());
    // Without a backing the shade is merely hidden, and its old picture is left alone.
    if (behind.empty()) return;
    shade->setPicture(behind);
    shade->setSize({SIDE, SIDE});
}

void PropItem::show(Sign& sign, bool on, const std::string& picture) {
    if (sign.sprite) sign.sprite->setVisible(on);
    // When the sign is off, `picture` is never used. So refresh may pass a name built from an
    // empty category.
    if (!on) return;
    if (!sign.sprite) sign.sprite = Node::add<Sprite>();
    // Above the icon and the rim, but below the light, which loadEffect puts at 3.
    sign.sprite->setOrder(2);
    sign.sprite->setPicture(picture);
    sign.sprite->setSize({sign.side, sign.side});
    sign.sprite->setPosition(sign.at);
}

// Items have an icon; partners, and the shards that summon them, show a face.
void PropItem::refresh() {
    const std::string file = config["icon"].text();
    Frame item = file.empty() ? Frame() : engine().pictures.find("res/icon/" + file);
    // Faces are looked for only when there is no icon of that name, so an icon wins where both
    // exist.
    Frame face = file.empty() || item.texture ? Frame() : engine().pictures.find("res/head/" + file);
    const bool isFace = face.texture != nullptr, isPiece = config["tag"] == 1;
    if (item.texture || isFace) {
        icon->setFrame(isFace ? face.square() : std::move(item));
        icon->setSize({ICON, ICON});
    }
    show(badge, isPiece, isFace ? "res/icon/suipian_role.png" : "res/icon/suipian_prop.png");
    placeBadge();
    const Value category = isFace ? categoryOf() : Value();
    show(element, !category.isNothing(), "#common/wuxing_zi_" + category.text() + ".png");
    // Only the text "6" counts; a state given as a number shows no sign.
    show(composable, config["state"].isText() && config["state"] == "6", "#common/zhuangbei-tu-hecheng.png");
    dress(ItemQuality::getQualityBorder(config["quality"]),
          isFace ? ItemQuality::backingOf(config["quality"]) : "");
}

// The element of a partner, or of the one whom a shard summons.
Value PropItem::categoryOf() const {
    // A row with tag 1 is a shard: it has the partner's id in "peopleId", and the element is read
    // from that partner's row.
    if (!(config["tag"] == 1)) return config["category"];
    return TableMetaHelper::getData(DIC_BASE_PARTNER)[config["peopleId"].text()]["category"];
}

// --- What stands on and around the cell

// As numStringFormat writes it: "15万".
static double readCount(const std::string& text) {
    // "15万" is cut to 15 and multiplied to 150000. Without the unit, substr takes the whole text
    // and the factor is 1.
    const size_t unit = text.find("万");
    return Value(text.substr(0, unit)).number() * (unit == text.npos ? 1 : 10000);
}

void PropItem::setNumString(const std::string& text) {
    // An empty text builds nothing in a cell that never had a count. setNumColor needs `count`, so
    // a text that isn't empty must have been set before it.
    if (!count) {
        if (text.empty()) return;
        countBacking = Node::add<NineSlice>("#common/chouka_dikuangse.png", Size{48, COUNT_HEIGHT});
        countBacking->setAnchor(1, 0);
        countBacking->setPosition(COUNT_PLACE + Vec2{1, 2});
        countBacking->setOrder(2);
        count = Node::add<Label>(
            "", TextStyle{.size = COUNT_LETTERS, .outline = {0, 0, 0, 255}, .outlineWidth = 2});
        count->setColor(HEX2RGB(color::_fffddb));
        count->setAnchor(1, 0);
        count->setPosition(COUNT_PLACE);
        count->setOrder(2);
    }
    // "x1234567" would cover the thing.
    const size_t sign = text.starts_with('x') || text.starts_with('X');
    // The "x" is set aside so that the rest can be tested as a number. "3/5" isn't one and is
    // shown as it came.
    const Value number = text.substr(sign);
    count->setText(number.isNumeric() ? text.substr(0, sign) + numStringFormat(number, SEVEN_DIGITS) : text);
    count->setVisible(!text.empty());
    countBacking->setVisible(!text.empty());
    if (const size_t slash = text.find('/'); slash != text.npos) {
        // Compared as amounts, not as texts: "15万/20000" is 150000 against 20000, and so green.
        const bool isEnough = readCount(text.substr(0, slash)) >= readCount(text.substr(slash + 1));
        count->setColor(isEnough ? HEX2RGB(color::_1ae032) : HEX2RGB(color::_ed1212));
    }
    // As large as elsewhere on the screen, but never wider than the cell.
    const float width = count->getSize().width, room = COUNT_PLACE.x - COUNT_MARGIN;
    // Undoes the cell's own scale: at 0.5 the letters are doubled, at 0.25 they stop at
    // LARGEST_COUNT instead of 4. The lower bound keeps a cell scaled to 0 from dividing by zero.
    const float natural = std::min(LARGEST_COUNT, 1 / std::max(0.01f, std::abs(getScaleX())));
    // The room is 85 - 5 = 80, so a text 100 wide is shrunk to 0.8 in a cell of full size.
    count->setScale(std::min(natural, width > 0 ? room / width : natural));
    // Needs the scale set just above, as getSize gives the width without it: 100 * 0.8 + 10 makes
    // a backing of 90.
    countBacking->setSize({width * count->getScaleX() + 2 * COUNT_MARGIN, COUNT_HEIGHT * count->getScaleY()});
    placeBadge();
}

// Beside the count, or above it when there is no room.
void PropItem::placeBadge() {
    const bool isCounted = count && count->isVisible();
    const float left =
        isCounted ? COUNT_PLACE.x - count->getSize().width * count->getScaleX() - BADGE / 2 : BADGE_LEFT;
    // A count 40 wide leaves 85 - 40 - 16 = 29, and the badge stands beside it. One 60 wide leaves
    // 9, less than BADGE_LEFT, so the badge moves up to BADGE_HIGH.
    badge.at = left >= BADGE_LEFT ? Vec2{left, BADGE_LOW} : Vec2{BADGE_LEFT, BADGE_HIGH};
    if (badge.sprite) badge.sprite->setPosition(badge.at);
}

void PropItem::setName(const std::string& text, Vec2 by) {
    if (!label) {
        label = Node::add<Label>("", TextStyle{.size = 22,
                                               .outlineWidth = 2,
                                               .wrapWidth = 125,
                                               .lineSpace = -3,
                                               .align = TextStyle::Align::Center});
        label->setAnchor(0.5f, 1);
    }
    label->setPosition(Vec2{SIDE / 2, 0} + by);
    label->setText(text);
    // A name that takes a second line breaks before what it adds in brackets.
    const size_t added = text.find('(');
    // More than two letter heights, 44 here, means that the label has wrapped. A name that fits on
    // one line keeps its brackets there.
    if (added != text.npos && label->getSize().height > label->getStyle().size * 2)
        label->setText(text.substr(0, added) + "\n" + text.substr(added));
    if (!config["quality"].isNothing()) label->setColor(ItemQuality::getQualityColor(config["quality"]));
}

void PropItem::setStarNum(int number) {
    if (stars) stars->remove();
    auto row = display::getStar(number, STAR_GAP - 25);
    // Centred over the cell: 3 stars start at (92 - 84) / 2 = 4, while 5 start at -24 and stick
    // out on both sides.
    row->setPosition((SIDE - STAR_GAP * static_cast<float>(number)) / 2, SIDE + STAR_RISE - 12);
    stars = addChild(std::move(row));
}

void PropItem::loadEffect(int kind) {
    // Comes before the check of `kind`, so a kind without light also puts out the old one.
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
    // Taking off the old listener first keeps a second call from opening two cards at one tap. The
    // tag is its own, so the growing isn't touched.
    removeNodeTouchEventListenerByTag(TAG);
    if (!on) return;
    addNodeTouchEventListener(
        *backing,
        [this](const Touch& touch) {
            // Whoever has thrown the list around it meant the list.
            const bool isNear = (touch.point - touch.start).length() <= SIDE * std::abs(getScaleX());
            // The distance is measured on the screen, so the limit shrinks with the cell: 46 at
            // half size.
            if (isNear && backing->isPointVisible(touch.point)) showTips(touch.point);
        },
        {}, {}, {}, false, TAG)
        ->slip = SIDE;
}

void PropItem::showTips(Vec2 point) {
    auto tips = std::make_shared<TipsView>(config);
    const Size screen = engine().stage.getSize(), size = tips->getSize();
    // Below the black band of a tall screen.
    const float top = (screen.height + std::min<float>(screen.height, CONFIG_SCREEN_ORIGINAL_HEIGHT)) / 2;
    // Keeps the card's right and upper edges on the screen. On a screen 200 taller than
    // CONFIG_SCREEN_ORIGINAL_HEIGHT, `top` lies 100 below the upper edge.
    tips->setPosition(std::min(point.x, screen.width - size.width), std::min(point.y, top - size.height));
    viewsManager().addToStage(std::move(tips));
}

void PropItem::setClickEffectEnabled(bool on) {
    static constexpr const char* TAG = "PropItemScaleEvent";
    removeNodeTouchEventListenerByTag(TAG);
    if (!on) return;
    auto spring = [this, rest = 1.f, growing = ActionHandle()](bool pressed) mutable {
        // The resting size is read only while nothing runs. A press during the spring back would
        // otherwise take a half-grown size for it, and the cell would grow with every quick tap.
        if (!growing.isRunning() && pressed) rest = getScaleX();
        growing.stop();
        growing = run(scaleTo(PRESSING, pressed ? rest * GROWN : rest));
    };
    // Press and release must work on the same `rest` and `growing`. Copies of the lambda would
    // each have their own, and a release would not know what the press had found.
    auto shared = std::make_shared<decltype(spring)>(std::move(spring));
    auto release = [shared](const Touch&) { (*shared)(false); };
    addNodeTouchEventListener(
        *backing, release, [shared](const Touch&) { (*shared)(true); }, {}, release, false, TAG);
}
