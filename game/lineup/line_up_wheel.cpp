/*
 * Keeps one number, `front`, for what is in the middle of the wheel's height, and derives the
 * cells' positions from it. A finger pushes `front` directly; letting go picks a partner, and
 * turn() brings `front` to him frame by frame until settle() marks him and arrange() opens a gap
 * around him. `selected` hears the choice when the turning begins, not when it ends.
 */
#include "game/lineup/line_up_wheel.h"

#include <algorithm>
#include <cmath>

// How far apart the places stand, and how much more room the one in front has on each side.
static constexpr float STEP = 113, ROOM = 20, RADIUS = 255;
// Its speed grows by so much in each thirtieth of a second.
static constexpr float PULL = 3.5f / STEP, FRAMES = 30;

LineUpWheel::LineUpWheel(Size size, std::function<void(int)> selected) : selected(std::move(selected)) {
    setSize(size);
    listenToTouches(
        {.began =
             [this](const Touch& touch) {
                 if (!containsPoint(touch.point)) return false;
                 grab(touch);
                 return true;
             },
         .moved =
             [this](const Touch& touch) {
                 front += touch.moved().y / STEP;
                 arrange();
             },
         .ended =
             [this](const Touch& touch) {
                 // A tap means the partner who was tapped, also when the finger has slipped a
                 // little. Whoever slides off him means nobody.
                 const bool isTap = std::abs(touch.point.y - touch.start.y) <= EmbattlePreviewCell::HEIGHT;
                 const bool isOff =
                     !containsPoint(touch.point) ||
                     (hasPartner(touched) && !cells[static_cast<size_t>(touched)]->isHit(touch.point));
                 // Sliding off turns back to the last choice; a slide along the wheel, or a tap on
                 // no partner, takes whoever is nearest to the front.
                 select(isOff ? chosen : isTap && hasPartner(touched) ? touched : nearestPartner());
             },
         .cancelled = [this](const Touch&) { select(chosen); }});
}

void LineUpWheel::setCells(std::vector<std::shared_ptr<EmbattlePreviewCell>> newCells, int newChosen) {
    for (EmbattlePreviewCell* cell : std::exchange(cells, {})) cell->remove();
    for (auto& cell : newCells) {
        cells.push_back(cell.get());
        addChild(std::move(cell));
    }
    // Starts a little past the last cell: with 6 cells somewhat above 5, from where it falls to
    // the chosen one.
    front = static_cast<float>(cells.size()) - 1 + EmbattlePreviewCell::HEIGHT / 2 / STEP;
    select(newChosen);
    arrange();
}

bool LineUpWheel::hasPartner(int cell) const {
    return cell >= 0 && cell < static_cast<int>(cells.size()) &&
           cells[static_cast<size_t>(cell)]->state == EmbattlePreviewCell::Placed;
}

int LineUpWheel::cellAt(Vec2 point) const {
    auto found = std::ranges::find_if(cells, [=](auto* cell) { return cell->isHit(point); });
    return found != cells.end() ? static_cast<int>(found - cells.begin()) : -1;
}

int LineUpWheel::nearestPartner() const {
    // Remains the answer if there is no partner or `front` is too far off. With partners 0 to 3
    // and `front` at 2.6, partner 3 wins, 0.4 away; at exactly 1.5 the lower one, 1, does.
    int nearest = chosen;
    float least = static_cast<float>(cells.size());
    for (int i = 0; hasPartner(i); i++)
        if (const float away = std::abs(front - static_cast<float>(i)); away < least)
            least = away, nearest = i;
    return nearest;
}

void LineUpWheel::grab(const Touch& touch) {
    // Has to come before unselect(), which closes the gap and so shifts the cells from where the
    // finger met them.
    touched = cellAt(touch.point);
    unselect();
}

void LineUpWheel::unselect() {
    turning.stop();
    isSettled = false;
    for (EmbattlePreviewCell* cell : cells) cell->select(false);
    arrange();
}

void LineUpWheel::select(int partner) {
    chosen = partner;
    speed = 0;
    unselect();
    turning = eachFrame([this](double seconds) { turn(seconds); });
    selected(chosen);
}

void LineUpWheel::turn(double seconds) {
    const float frames = static_cast<float>(seconds) * FRAMES, way = static_cast<float>(chosen) - front;
    // PULL is about 0.031 places. At 30 frames a second, a partner one place away is reached in
    // the 8th frame, when the step of 0.25 exceeds the 0.13 left; the clamp keeps `front` from
    // running past him.
    speed += PULL * frames;
    const float step = speed * frames;
    front += std::clamp(way, -step, step);
    // Goes before arrange(), which needs isSettled to open the gap.
    if (std::abs(way) <= step) settle();
    arrange();
}

void LineUpWheel::settle() {
    turning.stop();
    isSettled = true;
    if (hasPartner(chosen)) cells[static_cast<size_t>(chosen)]->select(true);
}

void LineUpWheel::arrange() {
    for (int i = 0; i < static_cast<int>(cells.size()); i++) {
        // With 2 chosen and settled, 1 stands 133 from the middle and 0 stands 246, instead of 113
        // and 226.
        const float room = !isSettled || i == chosen ? 0 : i < chosen ? ROOM : -ROOM;
        cells[static_cast<size_t>(i)]->setPosition(
            onWheel(getSize().height / 2 + STEP * (front - static_cast<float>(i)) + room));
    }
}

// What has left the half of the wheel that can be seen goes on beyond the screen's edge.
Vec2 LineUpWheel::onWheel(float height) const {
    // In the middle a cell lies 255 before the edge, at 255 from it right on the edge, and farther
    // off a whole width beyond. Well past 510 the root's argument would be negative without max().
    const float away = std::abs(height - getSize().height / 2), middle = getSize().width;
    const float across = std::min(away, 2 * RADIUS - away);
    const float out = std::sqrt(std::max(0.f, RADIUS * RADIUS - across * across));
    if (away <= RADIUS) return {middle - out, height};
    return {2 * middle - (away < 2 * RADIUS ? out : 0), height};
}
