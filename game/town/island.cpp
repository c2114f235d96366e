/*
 * Builds the town as wheels around one hub below the lower edge, and turns them. A drag sets the
 * hub's rotation from the finger's angle, its release may start a fling that advance() carries on
 * frame by frame, and both go through turn(), which keeps the limit and moves the background
 * along. A touch also remembers the building under it, and reports it through onTap if the finger
 * hardly moved. Buildings on the land turn with the hub, while floating ones are children of the
 * island itself and stay put.
 */
#include "game/town/island.h"

#include "engine/engine.h"
#include "engine/scene/label.h"
#include "game/session/config.h"
#include "game/town/glints.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <tuple>

// The wheel's hub, below the lower edge.
static constexpr float HUB_DEPTH = 190;
// Where the island's picture stands over the hub: while it waits, on its way up, and for good.
static constexpr float WAITING = 200, RISEN = 400, SETTLED = 353.5f;
// The point of its picture that the island turns about.
static constexpr Vec2 LAND_HUB{792.5f, 77};

static constexpr const char *LAND = "res/img/mainscene/land_.png", *BOAT = "res/img/mainscene/boat.png";

// The river runs around the hub.
static constexpr float RIVER = 508;
static constexpr int RIVER_GLINTS = 70;

// How much less than the finger the island turns, and what lies behind it.
static constexpr float ISLAND_DRAG = 2.5f, MOUNTAIN_DRAG = 5, CLOUD_DRAG = 10;
static constexpr float FLING_SHARE = 1.5f, FLING_BRAKE = 50;
// A finger that has gone further than this sideways didn't mean the building.
static constexpr float LONGEST_TAP = 40;
// turnTo() leaves a building alone within this many degrees of upright, and gives the mountains
// this share of the island's rotation.
static constexpr float LEAST_TURN = 10, MOUNTAIN_TURN = 3.f / 7;
// Degrees a second.
static constexpr float CLOUD_DRIFT = 1;

// The boats lie beside the picture of their own island. One that comes from elsewhere may have no river.
static bool hasRiver() {
    const std::filesystem::path land = engine().files.find(LAND);
    return std::filesystem::exists(land.parent_path() / std::filesystem::path(BOAT).filename());
}

Island::Island(Size size) {
    setSize(size);
    // All wheels share this centre, so a picture's position is its offset from the hub and turning
    // the wheel moves it along a circle.
    auto addHub = [&](float width) {
        auto* node = add<Node>();
        node->setAnchor(0.5f, 0.5f);
        node->setSize({width, width});
        node->setPosition(size.width / 2, -HUB_DEPTH);
        return node;
    };
    farClouds = addHub(1);
    addRing(*farClouds, "res/img/mainscene/cloud_f/cloud",
            {{-709, 215.5f}, {-439.5f, 657}, {98, 778}, {563, 662}, {763, 188}},
            {1.1f, 1.2f, 1.1f, 1.2f, 1.1f});
    mountains = addHub(1);
    addRing(*mountains, "res/img/mainscene/moutain/m",
            {{-692, 140.5f}, {-589.5f, 414}, {-400.5f, 626.5f}, {-21, 768}, {476, 624.5f}, {665, 273}});
    nearClouds = addHub(1);
    // All around, so that some pass at any time.
    addRing(*nearClouds, "res/img/mainscene/cloud_t/cloud",
            {{-697, 309}, {-642.5f, 519}, {-393, 738}, {-73, 808}, {252, 770}, {426, 715}});
    // The same six places with both signs flipped, which is the first half turned by 180 degrees.
    addRing(*nearClouds, "res/img/mainscene/cloud_t/cloud",
            {{697, -309}, {642.5f, -519}, {393, -738}, {73, -808}, {-252, -770}, {-426, -715}});
    hub = addHub(10);
    hub->setOrder(1);
    land = hub->add<Sprite>(LAND);
    land->setPosition(0, WAITING);
    land->setScale(0.5f);
    if (hasRiver()) addRiver();
    addBuildings();

    listenToTouches({.began =
                         [this](const Touch& touch) {
                             if (!containsPoint(touch.point)) return false;
                             touchBegan(touch.point);
                             return true;
                         },
                     .moved = [this](const Touch& touch) { touchMoved(touch.point); },
                     .ended = [this](const Touch& touch) { touchEnded(touch); },
                     .cancelled =
                         [this](const Touch&) {
                             // A cancelled touch neither taps nor flings; the island stays where
                             // the drag left it.
                             if (drag.building) drag.building->setPressed(false);
                             drag.building = nullptr;
                         }});
    eachFrame([this](double seconds) { advance(seconds); });
}

void Island::addRing(Node& ring, const char* files, std::initializer_list<Vec2> places,
                     std::initializer_list<float> scales) {
    // Counts places from 0 but files from 1, so the third place takes picture 3. The scales are
    // either left out or as many as the places.
    int number = 0;
    for (Vec2 place : places) {
        auto* picture = ring.add<Sprite>(files + std::to_string(number + 1) + ".png");
        picture->setPosition(place);
        if (scales.size()) picture->setScale(scales.begin()[number]);
        number++;
    }
}

// Light on the river, and boats between its bridges.
void Island::addRiver() {
    // The angle counts clockwise from straight up: 0 at the river's radius of 508 gives (792.5,
    // 585).
    auto at = [](float angle, float radius) {
        const float way = degreesToRadians(angle);
        return LAND_HUB + Vec2{std::sin(way), std::cos(way)} * radius;
    };
    std::vector<Glints::Glint> glints;
    for (int i = 0; i < RIVER_GLINTS; i++) {
        const auto number = static_cast<float>(i);
        // Spreads the glints about 2.5 degrees apart, from -88 to 85.5. The sine scatters them up
        // to 14 to either side of the river's middle line, and the fractions below give neighbours
        // different phases and rounds of 2.4 to 4 seconds.
        const float angle = -88 + 176 * number / RIVER_GLINTS;
        glints.push_back({.at = at(angle, RIVER + 14 * std::sin(number * 2.4f)),
                          .size = {13, 13},
                          .phase = std::fmod(number * 0.37f, 1.f),
                          .seconds = 2.4f + std::fmod(number * 0.61f, 1.6f)});
    }
    land->add<Glints>("#mainScene/glint.png", std::move(glints));

    for (auto [from, to, seconds] :
         {std::tuple{-16.f, 12.f, 34.0}, {43.f, 22.f, 27.0}, {-53.f, -26.f, 31.0}}) {
        // The boat hangs on a pivot at the hub, so rotating the pivot sails it along the river.
        auto* wheel = land->add<Node>();
        wheel->setPosition(LAND_HUB);
        wheel->setRotation(from);
        auto* boat = wheel->add<Sprite>(BOAT);
        boat->setPosition(0, RIVER + 6);
        // A boat that sets out to the left, as from 43 to 22, starts mirrored. It flips at both
        // ends, so each repetition begins facing the same way again.
        boat->setScale(to > from ? 1 : -1, 1);
        auto turn = [boat] { boat->setScale(-boat->getScaleX(), 1); };
        wheel->run(forever(sequence(eased(ease::sineInOut(), rotateTo(seconds, to)), call(turn),
                                    eased(ease::sineInOut(), rotateTo(seconds, from)), call(turn))));
    }
}

void Island::addBuildings() {
    for (const BuildingPlace& place : BUILDING_PLACES) {
        auto* building = place.floats ? add<Building>(place) : land->add<Building>(place);
        buildings.push_back(building);
        // On a wide screen the one at the right keeps to the right.
        if (place.floats && place.at.x > CONFIG_SCREEN_ORIGINAL_WIDTH / 2)
            building->setPosition(place.at + Vec2{getSize().width - CONFIG_SCREEN_ORIGINAL_WIDTH, 0});
    }
    // Over all roofs, or a neighbour would hide some.
    for (Building* building : buildings)
        if (building->place.name) addPlate(*building);
}

// The plate lies along the island's circle, between the building and the hub.
void Island::addPlate(Building& building) {
    // The position is used in the land's coordinates, so a place with a name has to stand on the
    // land and not float.
    const Vec2 at = building.getPosition();
    const float drop = building.getSize().height / building.place.plateShare;
    const Vec2 fromHub = at - LAND_HUB;
    // Moves down by the drop and sideways in proportion, which keeps the plate on the line to the
    // hub. For (741, 796.5) and a drop of 100 the offset from the hub is (-51.5, 719.5), so the
    // plate goes to about (748.2, 696.5) and leans by about -4 degrees.
    const Vec2 place{at.x - drop * fromHub.x / std::abs(fromHub.y), at.y - drop};
    const Vec2 leaning = place - LAND_HUB;

    auto* plate = land->add<Sprite>("#mainscene/zhujiemian_kuang_ditu.png");
    building.plate = plate;
    plate->setPosition(place);
    plate->setRotation(radiansToDegrees(std::atan2(leaning.x, std::abs(leaning.y))));
    auto* label = plate->add<Label>(building.place.name,
                                    TextStyle{.size = 26, .outline = {0, 0, 0, 255}, .outlineWidth = 1});
    label->setColor({241, 232, 129, 255});
    label->setPosition(plate->getSize().width / 2, plate->getSize().height / 2);
}

Building* Island::getBuilding(int slot) const {
    auto found = std::ranges::find(buildings, slot, [](Building* building) { return building->place.slot; });
    return found == buildings.end() ? nullptr : *found;
}

void Island::rise(std::function<void()> settled) {
    // Overshoots the final height in 0.3 seconds, then sinks back while growing from half to full
    // size; the callback comes after both have ended.
    land->run(sequence(
        eased(ease::sineIn(), moveTo(0.3, {0, RISEN})),
        together(eased(ease::sineInOut(), moveTo(1, {0, SETTLED})), eased(ease::backOut(), scaleTo(1, 1))),
        call(std::move(settled))));
}

// --- Turning

float Island::sweepOf(Vec2 point) const {
    const Vec2 at = fromScreen(point);
    // Gives 0 at the left, 90 above the middle and 180 at the right, so a finger moving right
    // increases it. Points below the edge count as lying on it, or the angle would turn negative.
    return radiansToDegrees(std::atan2(std::max(0.f, at.y), getSize().width / 2 - at.x));
}

Building* Island::buildingAt(Vec2 point) const {
    for (Building* building : buildings)
        if (building->plate && building->plate->containsPoint(point)) return building;
    // Backwards, because buildings added later are drawn over earlier ones.
    for (size_t i = buildings.size(); i-- > 0;)
        if (buildings[i]->isHit(point)) return buildings[i];
    return nullptr;
}

void Island::touchBegan(Vec2 point) {
    fling.speed = 0;
    // Members not named here return to their defaults, so the drag's clock starts at 0.
    drag = {.sweep = sweepOf(point),
            .island = hub->getRotation(),
            .building = buildingAt(point),
            .couldOpen = canOpen};
    // A closed building gives no sign of being pressed but is still remembered, so that its tap
    // can be reported.
    if (drag.building && drag.building->isOpen && canOpen) drag.building->setPressed(true);
}

// What lies behind follows a fling as well: it would be left further behind each time, and out of sight in
// the end.
void Island::turn(float to) {
    const float before = hub->getRotation();
    hub->setRotation(std::clamp(to, -MOST, MOST));
    // Taken from the rotation after clamping, so the background stops when the island does. An
    // island turn of 4 degrees stands for 10 of the finger, which moves the mountains by 2 and the
    // far clouds by 1.
    const float finger = (hub->getRotation() - before) * ISLAND_DRAG;
    mountains->setRotation(mountains->getRotation() + finger / MOUNTAIN_DRAG);
    farClouds->setRotation(farClouds->getRotation() + finger / CLOUD_DRAG);
}

void Island::touchMoved(Vec2 point) {
    const float before = hub->getRotation();
    // Reckoned from the drag's start, not from the last move: a sweep of 25 degrees turns the
    // island by 10, however many moves it took.
    turn(drag.island + (sweepOf(point) - drag.sweep) / ISLAND_DRAG);
    if (hub->getRotation() != before) drag.direction = hub->getRotation() > before ? 1 : -1;
}

void Island::touchEnded(const Touch& touch) {
    if (containsPoint(touch.point)) {
        const float turned = std::abs(hub->getRotation() - drag.island);
        // No frame may have passed since the touch began; half a second then avoids dividing by
        // zero.
        const auto seconds = static_cast<float>(drag.seconds > 0 ? drag.seconds : 0.5);
        // The drag's mean speed, lessened: 12 degrees in 0.2 seconds are 60 a second, and the
        // fling starts at 40. It counts the distance from the start, so a drag back to where it
        // began flings nothing.
        fling = {hub->getRotation(), turned / seconds / FLING_SHARE, drag.direction};
    }
    Building* building = std::exchange(drag.building, nullptr);
    if (!building) return;
    building->setPressed(false);
    // A closed building reports its tap whatever canOpen says; an open one needs it both at the
    // press and at the release.
    if (!building->isHit(touch.point) || (building->isOpen && !(drag.couldOpen && canOpen))) return;
    if (onTap && std::abs(touch.point.x - touch.start.x) <= LONGEST_TAP) onTap(*building);
}

void Island::advance(double seconds) {
    drag.seconds += seconds;
    if (fling.speed == 0) return;
    fling.seconds += seconds;
    const auto passed = static_cast<float>(fling.seconds);
    // Starting at 40 degrees a second this peaks after 0.4 seconds at 8 degrees. Once the value no
    // longer grows the fling is over, or the island would turn back.
    const float turned = fling.speed * passed - FLING_BRAKE * passed * passed;
    if (turned <= fling.turned) {
        fling.speed = 0;
        return;
    }
    fling.turned = turned;
    const float target = fling.from + turned * fling.direction;
    turn(target);
    // The target is unclamped, so passing the limit shows here and ends the fling at the edge.
    if (std::abs(target) > MOST) fling.speed = 0;
}

void Island::turnTo(const Building& building) {
    const Size size = building.getSize();
    const Vec2 at = fromScreen(building.toScreen()({size.width / 2, size.height / 2}));
    // The building's angle at the hub, measured from upright and positive to the right; taking it
    // off the rotation brings the building to the top.
    const float aside = radiansToDegrees(std::atan2(at.x - getSize().width / 2, at.y + HUB_DEPTH));
    if (std::abs(aside) <= LEAST_TURN) return;
    fling.speed = 0;
    // A building 30 degrees to the right of an unturned island would need -30 and gets -24, with
    // the mountains at about -10.3. This happens at once, without an animation.
    const float to = std::clamp(hub->getRotation() - aside, -MOST, MOST);
    hub->setRotation(to);
    mountains->setRotation(to * MOUNTAIN_TURN);
}

// --- Life

// The clouds hang on a wheel and stay upright.
void Island::driftClouds(float by) {
    const float turn = std::fmod(nearClouds->getRotation() + by, 360.f);
    nearClouds->setRotation(turn);
    for (auto& cloud : nearClouds->getChildren()) cloud->setRotation(-turn);
}

void Island::startAmbience() {
    // Starting twice would otherwise stack a second drift and a second floating on the first.
    stopAmbience();
    nearClouds->eachFrame([this](double seconds) { driftClouds(CLOUD_DRIFT * static_cast<float>(seconds)); });
    for (Building* building : buildings) {
        building->breathe();
        if (!building->place.floats) continue;
        const double seconds = building->place.slot == 1 ? 4 : 3;
        // The x is the current one, as a wide screen may have shifted it. The y comes from the
        // place, because a building stopped midway would otherwise float around a new height each
        // time.
        const Vec2 home{building->getPosition().x, building->place.at.y};
        building->run(forever(sequence(eased(ease::sineInOut(), moveTo(seconds, home + Vec2{0, 10})),
                                       eased(ease::sineInOut(), moveTo(seconds, home - Vec2{0, 10})))));
    }
}

void Island::stopAmbience() {
    nearClouds->stopActions();
    for (Building* building : buildings) {
        building->rest();
        if (building->place.floats) building->stopActions();
    }
}
