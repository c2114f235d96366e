/*
 * Draws the split ground as layers: a plain map, a background, one masked area with a map for each
 * side, the seam, one map over the whole screen, and a front. split() and join() switch between
 * the divided and the single view, and the visibility of the whole map is what tells them apart.
 * Every map is a MapStrip, whose offset drives it, either by a timed movement or frame by frame in
 * a rush. Directions are written once and turned by inwards(), which is 1 for the left side and -1
 * for the right.
 */
#include "game/battle/motion/ground.h"

#include "engine/engine.h"
#include "game/battle/tuning.h"
#include "game/stage/shader_util.h"

#include <algorithm>
#include <cmath>

// --- The map

MapStrip::MapStrip(const std::string& picture) {
    for (Sprite*& tile : tiles) {
        tile = add<Sprite>(picture);
        tile->setAnchor(0.5f, 0);
    }
    // At least 1, because setOffset() divides by it.
    width = std::max(1.f, tiles[0]->getSize().width);
    setOffset(0);
}

// Three copies suffice for any offset, since they are laid around the copy nearest to the middle.
// With a width of 1000 and x 2600, nearest is 3 and the copies stand at -1400, -400 and 600. Only
// the second is mirrored, its number being -3; the remainder of an odd negative number is -1, so
// it is compared with 0 and not with 1.
void MapStrip::setOffset(float x) {
    offset = x;
    const int nearest = static_cast<int>(std::round(x / width));
    for (int i = -1; i <= 1; i++) {
        Sprite& tile = *tiles[static_cast<size_t>(i + 1)];
        tile.setPosition(x + static_cast<float>(i - nearest) * width, 0);
        tile.setFlipped((i - nearest) % 2 != 0);
    }
}

// The start is read when the movement begins, not when it is made, so several can follow one
// another in a sequence. Both functions share it through the pointer. The casts demand that the
// action runs on a MapStrip.
Action MapStrip::moveMap(double seconds, float to) const {
    auto from = std::make_shared<float>(0);
    return tween(
        seconds, [from](Node& node) { *from = static_cast<MapStrip&>(node).getOffset(); },
        [from, to](Node& node, float t) {
            static_cast<MapStrip&>(node).setOffset(*from + (to - *from) * t);
        });
}

void MapStrip::setBlur(Blur blur, float strength) {
    for (Sprite* tile : tiles) {
        if (blur == Blur::Sideways) ShaderUtil::doGaussianBlurX(*tile, {}, strength);
        if (blur == Blur::Upwards) ShaderUtil::doGaussianBlurY(*tile, {}, strength);
        if (blur == Blur::None) ShaderUtil::undoGaussianBlur(*tile);
    }
}

// --- Areas

static constexpr float CENTRE_OVERLAP = 30;
// The ground reaches below the screen, so that no edge is seen when it shakes.
static constexpr float BELOW = -12;
// A seam's picture begins that far left of the middle.
static constexpr float SEAM_MARGIN = 34;

// The areas of a group, from the middle of the screen's lower edge: the place of the mask and of the head in
// it.
struct GroupArea {
    const char* mask;
    Vec2 at, head;
};
static constexpr GroupArea GROUP_AREAS[][5] = {
    {{"2-shang", {-30, 245}, {170, 820}}, {"2-xia", {-30, 0}, {336, 562}}},
    {{"3-shang", {-30, 442}, {170, 820}},
     {"3-zhong", {-30, 90}, {328, 636}},
     {"3-xia", {-30, 0}, {170, 392}}},
    {{"4-shang", {-16, 426}, {170, 820}},
     {"4-shangyou", {166, 325}, {426, 754}},
     {"4-xiazuo", {-26, 0}, {123, 419}},
     {"4-xiayou", {14, 0}, {320, 530}}},
    {{"5-shang", {-28, 281}, {162, 820}},
     {"5-shangyou", {216, 241}, {415, 781}},
     {"5-zhong", {19, 318}, {242, 649}},
     {"5-xiazuo", {-13, 0}, {154, 439}},
     {"5-xiayou", {236, 0}, {428, 478}}}};

// Expects a count from 2 to 5. A count of 3 and index 1 give the second row and its "3-zhong".
// Shorter rows are filled up with empty entries.
static const GroupArea& groupArea(int count, int index) {
    return GROUP_AREAS[std::clamp(count, 2, 5) - 2][std::clamp(index, 0, count - 1)];
}
// Towards the middle of the screen.
static float inwards(Camp camp) {
    return camp == Camp::Left ? 1.f : -1.f;
}

// Layers are added from back to front. The raw mask pointers in sides stay valid because each
// MaskNode shares ownership of its mask.
Ground::Ground(Size size, const std::string& map) : middle(size.width / 2) {
    setSize(size);
    auto strip = [&](Node& in) {
        auto* made = in.add<MapStrip>(map);
        made->setPosition(middle, BELOW);
        return made;
    };
    common = strip(*this);
    background = add<Node>();
    for (Camp camp : {Camp::Left, Camp::Right}) {
        auto mask = std::make_shared<Sprite>();
        sides[camp] = {add<MaskNode>(mask), mask.get(), nullptr};
        sides[camp].map = strip(*sides[camp].area);
    }
    seam = add<Sprite>();
    seam->setAnchor(0, 0);
    whole = strip(*this);
    front = add<Node>();
    splitInTwo();
}

// Halfway between the middle and the edge: on a screen 1080 wide, 270 on the left and 810 on the
// right.
Vec2 Ground::getSpot(Camp camp) const {
    return {middle - inwards(camp) * middle / 2, getSize().height / 2};
}
Vec2 Ground::getCorner(Camp camp) const {
    return {camp == Camp::Left ? 0 : getSize().width, 0};
}
Vec2 Ground::getGroupSpot(Camp camp, int count, int index) const {
    // The table counts outwards from the middle: 170 on a screen 1080 wide is 370 on the left and
    // 710 on the right.
    const Vec2 head = groupArea(count, index).head;
    return {middle - inwards(camp) * head.x, head.y};
}

// The masks of both sides meet in a seam that leans to the right, or mirrored to the left.
void Ground::lean(bool isMirrored) {
    for (Camp camp : {Camp::Left, Camp::Right}) {
        // Mirroring swaps the two pictures and also flips them, so that each still covers its own
        // side while the seam leans the other way.
        const bool isLeftPicture = (camp == Camp::Left) != isMirrored;
        Sprite& mask = *sides[camp].mask;
        mask.setPicture(isLeftPicture ? "#fight/zhandou-changjing-zhezhaocengzuo.png"
                                      : "#fight/zhandou-changjing-zhezhaocengyou.png");
        mask.setAnchor(isLeftPicture ? 1 : 0, 0);
        // Taller by BELOW at both ends: at a height of 720 this is 744/720, which reaches from -12
        // to 732.
        const float higher = 1 - 2 * BELOW / getSize().height;
        mask.setScale((isMirrored ? -1 : 1) / uiMaskScale, higher / uiMaskScale);
        // Each mask reaches 30 past the middle, so the two overlap by 60 and leave no gap under
        // the seam.
        mask.setPosition(middle + inwards(camp) * CENTRE_OVERLAP, BELOW);
    }
}

void Ground::split(int count, bool isMirrored) {
    // References from addGroupArea() end here, together with whatever stands in those areas.
    for (Node* area : std::exchange(groupAreas, {})) area->remove();
    lean(isMirrored);
    if (count > 1) engine().pictures.loadSheet("ui/fightSeam" + std::to_string(count), false);
    seam->setPicture("#fight/zhandou-tu-fengexian" + (count > 1 ? std::to_string(count) : "") + ".png");
    seam->setScale(isMirrored ? -1 : 1, 1);
    seam->setPosition(middle + (isMirrored ? SEAM_MARGIN : -SEAM_MARGIN), 0);
    // Above the areas that a group adds.
    seam->setOrder(1);
    // Has to come before setMapsVisible(), which shows the seam only when isJoined() is false.
    whole->setVisible(false);
    setMapsVisible(hasMaps);
}

void Ground::splitInTwo() {
    split(1, false);
}

void Ground::splitForGroup(Camp group, int count, bool rebounds) {
    split(count, group == Camp::Left);
    if (!rebounds) return;
    // Must follow split(), which shows this map again. With it hidden, the common map behind is
    // seen in its place.
    sides[group].map->setVisible(false);
    // The whole group comes from the side with its ground.
    const float way = inwards(group);
    common->stopActions();
    // Starts 160 outwards, swings past its place towards the middle, and settles at 0.
    common->setOffset(-way * 160);
    common->run(sequence(
        eased(ease::out(0.25f), common->moveMap(timeMapOutFromEmbattle, way * offXMapBounceOutFromEmbattle)),
        common->moveMap(timeRoleBounceOutFromEmbattle, 0)));
}

void Ground::join() {
    whole->setOffset(0);
    // Without maps it stays hidden, and isJoined() then remains false.
    whole->setVisible(hasMaps);
    // Above the seam, which has order 1, and the areas; the front goes one higher so that its
    // figures are not covered.
    whole->setOrder(2);
    front->setOrder(3);
    seam->setVisible(false);
}

Node& Ground::addGroupArea(Camp camp, int count, int index) {
    const GroupArea& area = groupArea(count, index);
    auto mask = std::make_shared<Sprite>("#fight/zhandou-zhezhao" + std::string(area.mask) + ".png");
    const float way = -inwards(camp);
    mask->setAnchor(0, 0);
    mask->setScale(way / uiMaskScale, 1 / uiMaskScale);
    // For the right side an x of -30 starts the mask at 30 left of the middle, and for the left
    // side at 30 right of it, so that it passes under the seam.
    mask->setPosition(middle + way * area.at.x, area.at.y);
    auto* cut = add<MaskNode>(mask);
    // Its soft rim would reach over the seam.
    cut->setThreshold(0.5f);
    groupAreas.push_back(cut);
    return *cut;
}

// --- Maps

void Ground::bounce(Camp camp) {
    MapStrip* map = sides[camp].map;
    map->setBlur(MapStrip::Blur::Upwards, 1);
    map->run(sequence(eased(ease::out(0.25f), map->moveMap(timeMapOutFromEmbattle,
                                                           inwards(camp) * offXMapBounceOutFromEmbattle)),
                      map->moveMap(timeMapBounceOutFromEmbattle, 0),
                      call([map] { map->setBlur(MapStrip::Blur::None); })));
}

void Ground::slideOut(Camp camp) {
    constexpr float WAY = 160;
    MapStrip* map = sides[camp].map;
    map->setBlur(MapStrip::Blur::Sideways, 2);
    // The map stays at its outer offset until slideBack() or another movement brings it home.
    map->run(sequence(map->moveMap(2 * timeRoleMoveBeforeAttack, -inwards(camp) * WAY),
                      call([map] { map->setBlur(MapStrip::Blur::None); })));
}

void Ground::slideBack(Camp camp) {
    sides[camp].map->run(sides[camp].map->moveMap(timeRoleMoveAfterAttack, 0));
}

void Ground::rush(Camp attacker, Camp target, bool isBlurred) {
    // One rush at a time: the former map gets its sharpness back before the pointer moves to
    // another.
    stopRush();
    // Set anew for each rush, so a different speed has to be given after this call. It is read in
    // every frame and takes effect at once.
    rushSpeed = deltaComboX;
    rushed = isJoined() ? whole : sides[target].map;
    if (isBlurred) rushed->setBlur(MapStrip::Blur::Sideways, 2);
    // Between opposite sides both choices give the same direction: a blow from the left drives the
    // map to the left.
    const float way = isJoined() ? -inwards(attacker) : inwards(target);
    rushing = rushed->eachFrame([this, way](double seconds) {
        constexpr float TICKS = 30;
        // Scaled by the time passed, so the pace does not depend on the frame rate: a speed of 10
        // makes 6 units in 0.02 seconds.
        rushed->setOffset(rushed->getOffset() + way * rushSpeed * TICKS * static_cast<float>(seconds));
    });
}

void Ground::stopRush() {
    if (!rushed) return;
    // The frame function uses rushed, so it is stopped before the pointer is emptied.
    rushing.stop();
    std::exchange(rushed, nullptr)->setBlur(MapStrip::Blur::None);
}

void Ground::dim() {
    for (Camp camp : {Camp::Left, Camp::Right})
        sides[camp].map->run(sequence(fadeTo(0.4, 100), delay(0.22), fadeTo(0.27, 255)));
}

void Ground::reset() {
    // Comes first, as the rush is no action of the map and would push it away again. Cutting an
    // action short can leave blur, offset or opacity halfway, so all three are set back.
    stopRush();
    for (MapStrip* map : {common, sides.left.map, sides.right.map, whole}) {
        map->stopActions();
        map->setOffset(0);
        map->setOpacity(255);
        map->setBlur(MapStrip::Blur::None);
    }
}

void Ground::setMapsVisible(bool on) {
    hasMaps = on;
    sides.left.map->setVisible(on);
    sides.right.map->setVisible(on);
    seam->setVisible(on && !isJoined());
    if (!on) whole->setVisible(false);
}
