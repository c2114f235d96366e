/*
 * Lays the areas out in a row around the position at, which may lie between two ids while the row
 * moves. Fingers and glides change at, and place then works out each item's position, size, order
 * and ring from it. While a finger drags, chosen is the area nearest to at; once it lets go,
 * chosen is where the glide ends. Items exist only after show has run with areas in the model.
 */
#include "game/exploration/area_carousel.h"

#include "engine/engine.h"
#include "engine/scene/mask_node.h"
#include "game/exploration/model_exporle.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/shader_util.h"

#include <algorithm>
#include <cmath>

// From one to the next, how much smaller each is than the one before it, and where they stop being seen.
static constexpr float DISTANCE = 250, SHRINKING = 0.2f, SIGHT = 3.5f;
// The nearest lies on top.
static constexpr int NEAREST = 100;
static constexpr double SETTLING = 0.3;
// A finger that has moved less still taps.
static constexpr float TAP = 8;

HaremExporleItem::HaremExporleItem(const Area& area) : Cell("exploreArea", {}), id(area.id) {
    Widget& disc = getWidget("disc");
    const Size size = disc.getSize();
    auto shape = std::make_shared<Sprite>("res/img/harem/tanxian_yuan_zhezhao.png");
    shape->setSize(size);
    shape->setPosition(size.width / 2, size.height / 2);
    auto* masked = disc.add<MaskNode>(shape);
    // The picture is a child of the mask node, not of the disc, so that the mask cuts it to shape.
    // Both share the disc's size and middle.
    picture = masked->add<Sprite>(engine().pictures.get(area.getSmallMap()).square());
    picture->setSize(size);
    picture->setPosition(size.width / 2, size.height / 2);
    setAnchor(0.5f, 0.5f);
    show(area);
}

void HaremExporleItem::show(const Area& area) {
    setVisible("imgDone", area.isDone());
    setText("labelLeft", std::to_string(area.getLeft()) + "%");
    model<ModelExporle>().isOpen(area) ? ShaderUtil::undoGray(*picture) : ShaderUtil::doGray(*picture);
}

void HaremExporleItem::setChosen(bool on) {
    setVisible("ring", on);
}

void HaremExporleItem::showTheNew() {
    EffectMgr::playOnce(getWidget("disc"), "effect_tianming_jihuo");
}

AreaCarousel::AreaCarousel(Size size) {
    setSize(size);
    listenToTouches({.began =
                         [this](const Touch&) {
                             settling.stop();
                             hasMoved = false;
                             return true;
                         },
                     .moved =
                         [this](const Touch& touch) {
                             // Once set, this stays set until the next touch: a finger that goes
                             // 20 aside and returns to its start has dragged, and taps nothing.
                             hasMoved |= std::abs(touch.point.x - touch.start.x) > TAP;
                             if (hasMoved) follow(at - touch.moved().x / DISTANCE);
                         },
                     .ended =
                         [this](const Touch& touch) {
                             settle();
                             if (!hasMoved) tap(touch.point);
                         },
                     .cancelled = [this](const Touch&) { settle(); }});
}

void AreaCarousel::show(int id) {
    const auto& areas = model<ModelExporle>().getAreas();
    // Items are made anew only when the number of areas differs. The list holds plain pointers to
    // the children, so both are emptied together.
    if (items.size() != areas.size()) {
        removeChildren();
        items.clear();
        for (const Area& area : areas) items.push_back(add<HaremExporleItem>(area));
    }
    for (size_t i = 0; i < areas.size(); i++) items[i]->show(areas[i]);
    settling.stop();
    chosen = std::clamp(id, 1, std::max(1, static_cast<int>(items.size())));
    at = static_cast<float>(chosen);
    place();
}

HaremExporleItem* AreaCarousel::find(int id) const {
    auto found = std::ranges::find(items, id, &HaremExporleItem::id);
    return found == items.end() ? nullptr : *found;
}

void AreaCarousel::follow(float to) {
    at = std::clamp(to, 1.f, std::max(1.f, static_cast<float>(items.size())));
    // At 2.4 the second area is chosen, at 2.6 the third. onChosen is called only when that
    // changes, not at each move of the finger.
    const int nearest = static_cast<int>(std::lround(at));
    const bool isOther = std::exchange(chosen, nearest) != nearest;
    place();
    if (isOther && onChosen) onChosen();
}

void AreaCarousel::settle() {
    const float from = at, to = static_cast<float>(chosen);
    settling = run(tween(SETTLING, {}, [this, from, to](Node&, float done) {
        at = from + (to - from) * done;
        place();
    }));
}

void AreaCarousel::turnToNext() {
    // Ids start at 1: of 8 areas, 3 % 8 + 1 leads to 4, and 8 % 8 + 1 back to 1. It needs at least
    // one item, as the remainder by zero is undefined.
    chosen = chosen % static_cast<int>(items.size()) + 1;
    settle();
    if (onChosen) onChosen();
}

void AreaCarousel::place() {
    for (HaremExporleItem* item : items) {
        // The id serves as the place in the row, so areas must be numbered from 1 without gaps.
        // With at 3, item 5 is 2 away: 500 right of the middle, at scale 0.6 and order 96.
        const float from = static_cast<float>(item->id) - at, far = std::abs(from);
        item->Node::setVisible(far < SIGHT);
        item->setPosition(getSize().width / 2 + from * DISTANCE, getSize().height / 2);
        item->setScale(std::max(0.f, 1 - SHRINKING * far));
        item->setOrder(NEAREST - static_cast<int>(std::lround(far * 2)));
        item->setChosen(item->id == chosen);
    }
}

void AreaCarousel::tap(Vec2 point) {
    const HaremExporleItem* nearest = nullptr;
    for (const HaremExporleItem* item : items) {
        if (!item->isVisible() || !item->getWidget("disc").containsPoint(point)) continue;
        // Where the point lies on several discs, the one on top gets the tap.
        if (!nearest || item->getOrder() > nearest->getOrder()) nearest = item;
    }
    if (nearest && onTap) onTap(nearest->id);
}
