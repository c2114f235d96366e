/*
 * Turns three cells on a ring that is described by one number, `turned`; arrange() derives place,
 * size, shade and order of the cells from it. A drag sets the number directly, while a release
 * picks a target and turnTo() moves there step by step. At the end rest() rounds it and lets only
 * the figure in front move. As long as such a turn runs, a new touch is refused and getFront()
 * names nobody.
 */
#include "game/trials/daily/boss_carousel.h"

#include "game/data/table_meta_helper.h"

#include <cmath>

static constexpr int BOSSES = 3;
// From one place to the next; those beside are higher, smaller and darker.
static constexpr float STEP = 300, RISE = 50, ASIDE = 0.8f, DARK = 180;
// A finger that has moved less than this taps.
static constexpr float TAP = 12;
// From here on nobody stands, as seen from the middle.
static constexpr float BESIDE = 420;
static constexpr double TURN = 0.3;

BossCarousel::BossCarousel(Size room) {
    setSize(room);
    for (int boss = 1; boss <= BOSSES; boss++) {
        auto* cell = cells.emplace_back(
            add<DailychallengerItem>(TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, boss)));
        cell->setAnchor(0.5f, 0);
    }
    // With `turned` at 0 the offsets are -1, 0 and 1, so the second boss stands in front at first.
    arrange();
    rest();
    listenToTouches({.began =
                         [this](const Touch&) {
                             begun = turned;
                             isDragged = false;
                             return !turning.isRunning();
                         },
                     .moved =
                         [this](const Touch& touch) {
                             const float way = touch.point.x - touch.start.x;
                             // Once beyond the limit the touch stays a drag, even if the finger
                             // comes back to where it started.
                             isDragged |= std::abs(way) > TAP;
                             if (!isDragged) return;
                             // Counted from `begun` and the whole way of the finger, not from step
                             // to step: 150 to the right is half a place.
                             turned = begun + way / STEP;
                             arrange();
                         },
                     .ended = [this](const Touch& touch) { release(touch); },
                     .cancelled = [this](const Touch&) { turnTo(std::round(turned)); }});
}

// -1 is left, 0 in front, 1 right. From there to 2, which is left again, a cell passes behind the others.
float BossCarousel::offsetOf(size_t cell) const {
    const float place = std::fmod(static_cast<float>(cell) + turned, static_cast<float>(BOSSES));
    // fmod keeps the sign of `turned`, hence the correction: cell 0 at -1 gives -1, then 2, and so
    // offset 1.
    return (place < 0 ? place + BOSSES : place) - 1;
}

void BossCarousel::arrange() {
    for (size_t i = 0; i < cells.size(); i++) {
        const float offset = offsetOf(i);
        const bool isBehind = offset > 1;
        // Behind the others x runs back twice as fast: offset 1 gives 1, 1.5 gives 0, and near 2
        // it nears -1, where the cell reappears on the left.
        const float x = isBehind ? 3 - 2 * offset : offset, aside = isBehind ? 1 : std::abs(offset);
        cells[i]->setPosition(getSize().width / 2 + STEP * x, RISE * aside);
        cells[i]->setScale(1 - (1 - ASIDE) * aside);
        cells[i]->setMaskOpacity(DARK * aside);
        cells[i]->setOrder(isBehind ? 0 : aside > 0.5f ? 1 : 2);
    }
}

// Whoever is tapped comes to the front; beside them all, the one from the other side.
void BossCarousel::release(const Touch& touch) {
    if (isDragged) return turnTo(std::round(turned));
    const float x = fromScreen(touch.point).x - getSize().width / 2;
    float way = std::abs(x) > BESIDE ? std::copysign(1.f, x) : 0;
    const Node* tapped = nullptr;
    for (size_t i = 0; i < cells.size(); i++) {
        // Cells overlap, so the one with the highest order under the finger wins. The right one
        // has offset 1 and needs a turn of -1.
        const bool isInSight = !tapped || cells[i]->getOrder() > tapped->getOrder();
        if (!isInSight || !cells[i]->containsPoint(touch.point)) continue;
        tapped = cells[i];
        way = -offsetOf(i);
    }
    turnTo(turned + way);
}

void BossCarousel::turnTo(float to) {
    if (to == turned) return;
    turning = run(sequence(tween(
                               TURN, [](Node&) {},
                               [this, from = turned, to](Node&, float progress) {
                                   // `from` is a copy, because `turned` itself changes with each
                                   // step.
                                   turned = from + (to - from) * progress;
                                   arrange();
                               }),
                           call([this] { rest(); })));
}

void BossCarousel::rest() {
    // Whole numbers are needed here, as offsetOf() is compared with exactly 0.
    turned = std::round(turned);
    for (size_t i = 0; i < cells.size(); i++) offsetOf(i) == 0 ? cells[i]->showFace() : cells[i]->hideFace();
}

const DailychallengerItem* BossCarousel::getFront() const {
    // Just after turnTo() a cell may still have offset 0, so the running turn is asked about too.
    for (size_t i = 0; i < cells.size(); i++)
        if (offsetOf(i) == 0 && !turning.isRunning()) return cells[i];
    return nullptr;
}
