/*
 * A sprite whose picture follows its open state, with an optional child sprite as its mark.
 * Presses and celebrations scale the building, breathing scales the mark alone, so the two don't
 * stop each other. The place is kept by reference and has to outlive the building.
 */
#include "game/town/building.h"

#include <string>

static constexpr float PRESSED_SCALE = 1.1f;
// The part of its picture that a building fills.
static constexpr float BODY = 0.4f;

static std::string pictureOf(const BuildingPlace& place, bool open) {
    const bool grey = place.greyWhenClosed && !open;
    // Picture numbers run one behind the slots: slot 8 shows build_7g.png while closed and
    // build_7.png once open.
    return "#mainscene/build_" + std::to_string(place.slot - 1) + (grey ? "g.png" : ".png");
}

Building::Building(const BuildingPlace& place) : Sprite(pictureOf(place, false)), place(place) {
    setName("build_" + std::to_string(place.slot));
    setPosition(place.at);
    if (place.mark == Vec2{}) return;
    const std::string name = "hao_" + std::to_string(place.slot);
    mark = add<Sprite>("#mainscene/" + name + ".png");
    mark->setName(name);
    mark->setPosition(place.mark);
    mark->setRotation(place.markTurn);
    mark->setVisible(false);
}

void Building::setOpen(bool open, bool celebrate) {
    if (isOpen == open) return;
    isOpen = open;
    setPicture(pictureOf(place, open));
    if (celebrate)
        run(sequence(eased(ease::out(2), scaleTo(0.2, 1.25f)), eased(ease::elasticOut(), scaleTo(0.9, 1))));
}

void Building::setPressed(bool pressed) {
    // A quick release would otherwise leave two scalings pulling at the same sprite.
    pressing.stop();
    pressing = run(eased(ease::out(2), scaleTo(0.1, pressed ? PRESSED_SCALE : 1)));
}

void Building::breathe() {
    if (!mark) return;
    // A second call must not stack another endless scaling on the first.
    rest();
    mark->run(forever(
        sequence(eased(ease::sineInOut(), scaleTo(1.5, 1.1f)), eased(ease::sineInOut(), scaleTo(1, 0.9f)))));
}

void Building::rest() {
    if (mark) mark->stopActions();
}

Rect Building::getBody() const {
    // With a longer side of 100 the square measures 64; its corners lie 45 from the middle,
    // outside the hit circle of 40, hence the rounding.
    const float side = 1.6f * BODY * std::max(getSize().width, getSize().height);
    return {(getSize().width - side) / 2, (getSize().height - side) / 2, side, side};
}

bool Building::isHit(Vec2 screenPoint) const {
    if (plate && plate->containsPoint(screenPoint)) return true;
    const Vec2 middle{getSize().width / 2, getSize().height / 2};
    return (fromScreen(screenPoint) - middle).length() < BODY * std::max(getSize().width, getSize().height);
}
