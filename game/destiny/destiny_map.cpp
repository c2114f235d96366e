/*
 * Builds the pages of the star map side by side on a strip and moves the strip to turn them. Pages
 * are added one per tick, and a page adds its stars one per tick when it is first turned to.
 * isResting guards all movement: a drag or a turn takes it, and only rest gives it back once the
 * strip stands still. While the strip glides, every chart is hidden, and rest shows the one of the
 * current page.
 */
#include "game/destiny/destiny_map.h"

#include "engine/base/log.h"
#include "engine/scene/sprite.h"
#include "game/destiny/destiny_circle_cell.h"
#include "game/stage/shader_util.h"

#include <cmath>
#include <numbers>

// A page, or a star, each moment: none of them keeps the screen waiting.
static constexpr double TICK = 1. / 30;
static constexpr float WIDTH = DestinyMainCell::SIZE.width;

// --- One page

DestinyMainCell::DestinyMainCell(const Destiny& destiny) : destiny(destiny) {
    static constexpr float BELOW_TOP = 50, ICON_BELOW_TOP = 20;
    setSize(SIZE);
    if (destiny.avatar.empty()) logOnce("destiny " + std::to_string(destiny.id) + " has no picture");
    auto* figure = add<Sprite>("res/img/destiny/" + destiny.avatar);
    figure->setAnchor(0.5f, 1);
    figure->setPosition(SIZE.width / 2, SIZE.height - BELOW_TOP);
    figure->setOpacity(90);
    icon = add<Sprite>("#destiny/" + destiny.iconPath);
    icon->setAnchor(1, 1);
    icon->setPosition(SIZE.width, SIZE.height - ICON_BELOW_TOP);
    icon->setVisible(false);
    chart = add<Node>();
}

// Stars are built once. On a later visit only the icon has to come back, and the chart follows
// when the strip rests.
void DestinyMainCell::loadingStars() {
    icon->setVisible(true);
    if (stars.empty()) building = every(TICK, [this] { addStar(); });
}

void DestinyMainCell::leave() {
    icon->setVisible(false);
    chart->setVisible(false);
}

void DestinyMainCell::setCircleCellEnable(bool on) {
    chart->setVisible(on);
}

// Each call adds one star and, from the second on, the rod that leads to it. The call after the
// last star stops the timer.
void DestinyMainCell::addStar() {
    const size_t place = stars.size();
    if (place == destiny.stars.size()) return building.stop();
    if (place > 0) {
        // Between the rims of both stars.
        static constexpr float RIM = 48.5f;
        // Neighbours must lie more than 97 apart, twice the rim, or the rod has no length. Stars
        // 200 apart get a rod of 103 that starts 48.5 from the first one's middle.
        const Vec2 from = destiny.stars[place - 1].location, way = destiny.stars[place].location - from;
        const float length = std::hypot(way.x, way.y);
        auto* rod = chart->add<Sprite>("#destiny/tianming_ditu_xian.png");
        rod->setAnchor(0, 0.5f);
        rod->setPosition(from + way * (RIM / length));
        rod->setSize({length - 2 * RIM, rod->getSize().height});
        // atan2 gives radians counted counterclockwise, hence the conversion to degrees and the
        // changed sign.
        rod->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
        rods.push_back(rod);
        showRod(place - 1);
    }
    stars.push_back(chart->add<DestinyCircleCell>(destiny.stars[place]));
}

// Rod `place` joins the stars `place` and `place + 1`, and it lights up with the farther one.
void DestinyMainCell::showRod(size_t place) {
    const bool isLit = destiny.stars[place + 1].id <= model<ModelDestiny>().getSkyfateIndex();
    if (isLit)
        ShaderUtil::undoGray(*rods[place]);
    else
        ShaderUtil::doGray(*rods[place]);
    rods[place]->setOpacity(isLit ? 255 : 110);
}

// Reaches only the stars built so far. Those still to come read the model when they are made.
void DestinyMainCell::update() {
    for (DestinyCircleCell* star : stars) star->update();
    for (size_t place = 0; place < rods.size(); place++) showRod(place);
}

// --- All of them

DestinyMainCellMap::DestinyMainCellMap(int page, std::function<void()> moved)
    : moved(std::move(moved)), page(page), strip(add<Node>()) {
    setSize(DestinyMainCell::SIZE);
    // Pages count from 1, so page 3 puts the strip two widths to the left.
    strip->setPosition(-WIDTH * static_cast<float>(page - 1), 0);
    building = every(TICK, [this] { addPage(); });
    listenToTouches({.began =
                         [this](const Touch& touch) {
                             if (!containsPoint(touch.point)) return false;
                             // Takes the flag and reports whether it was set, so a second touch
                             // can't start while the strip is moving.
                             return std::exchange(isResting, false);
                         },
                     .moved =
                         [this](const Touch& touch) {
                             strip->setPosition(strip->getPosition() + Vec2{touch.moved().x, 0});
                         },
                     .ended = [this](const Touch& touch) { release(touch); },
                     .cancelled = [this](const Touch& touch) { release(touch); }});
}

void DestinyMainCellMap::addPage() {
    const auto& destinies = model<ModelDestiny>().getCatchDestinyList();
    // Resting only now means that every page exists before anybody can turn to it.
    if (cells.size() == destinies.size()) {
        building.stop();
        return rest();
    }
    auto* cell = strip->add<DestinyMainCell>(destinies[cells.size()]);
    cell->setPosition(WIDTH * static_cast<float>(cells.size()), 0);
    cells.push_back(cell);
    if (static_cast<int>(cells.size()) == page) {
        cell->setCircleCellEnable(true);
        cell->loadingStars();
    }
}

bool DestinyMainCellMap::has(int other) const {
    return other >= 1 && other <= static_cast<int>(model<ModelDestiny>().getCatchDestinyList().size());
}

// The page is checked first, so that a refused turn doesn't take isResting and leave the map
// stuck.
void DestinyMainCellMap::turn(int by) {
    if (!has(page + by) || !std::exchange(isResting, false)) return;
    page += by;
    glide(ease::backOut());
}

// A quarter of the way is enough to turn the page.
void DestinyMainCellMap::release(const Touch& touch) {
    const float way = touch.point.x - touch.start.x;
    // A tap moved nothing, but it took isResting, which has to be given back.
    if (way == 0) return rest();
    const int by = way < 0 ? 1 : -1;
    // On a page 600 wide, a drag of 160 turns and one of 150 glides back, as does any drag beyond
    // the first or last page.
    const bool turns = std::abs(way) > WIDTH / 4 && has(page + by);
    if (turns) page += by;
    glide(turns ? ease::backOut() : ease::in(2));
}

void DestinyMainCellMap::glide(Ease ease) {
    static constexpr double WHOLE_WAY = 0.3;
    for (DestinyMainCell* cell : cells) cell->leave();
    cells[static_cast<size_t>(page - 1)]->loadingStars();
    const Vec2 home{-WIDTH * static_cast<float>(page - 1), 0};
    // The time shrinks with the distance left: half a page takes 0.15 seconds.
    const double part = std::abs(strip->getPosition().x - home.x) / WIDTH;
    strip->run(sequence(eased(std::move(ease), moveTo(part * WHOLE_WAY, home)), call([this] { rest(); })));
    // Told at once, so that the buttons already match the new page during the glide. rest tells it
    // again at the end.
    moved();
}

void DestinyMainCellMap::rest() {
    cells[static_cast<size_t>(page - 1)]->setCircleCellEnable(true);
    isResting = true;
    moved();
}

// All pages are updated, because the next star may stand on another page than the one just lit.
void DestinyMainCellMap::upateAfterLighted() {
    for (DestinyMainCell* cell : cells) cell->update();
}
