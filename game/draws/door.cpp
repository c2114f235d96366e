/*
 * Moves the parts of a door panel between three states: closed and gently breathing, faded out, or
 * opened and flown through. Both ways out end with the panel hidden, and close undoes all they
 * changed, so the same door can be used again. It owns none of the widgets and keeps references to
 * them, so the panel must outlive it.
 */
#include "game/draws/door.h"

#include "engine/motion/frame_animation.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"

static constexpr double STEP = 0.5;
static constexpr float GAP = 0.94f, OPEN = 0.12f, NEAR = 3;

Door::Door(Widget& panel, const char* light)
    : panel(panel),
      left(*panel.find("left")),
      right(*panel.find("right")),
      seal(*panel.find("seal")),
      place(panel.getPosition()) {
    Node& room = *panel.find("light");
    auto shine = EffectMgr::getEffect(light, true);
    const Size size = room.getSize(), drawn = shine->getSize();
    // Stretches the effect to fill its widget, each direction by itself: 100 by 100 in a widget of
    // 200 by 300 is scaled by 2 and 3.
    shine->setScale(size.width / drawn.width, size.height / drawn.height);
    shine->setPosition(size.width / 2, size.height / 2);
    room.addChild(std::move(shine));
    display::setOpacity(panel);
    close();
}

void Door::close() {
    // Stops what still runs, or a pending hide would take the door away again and a second
    // breathing would join the first.
    for (Node* part : {static_cast<Node*>(&panel), &left, &right, &seal}) part->stopActions();
    panel.setPosition(place);
    panel.setScale(1);
    panel.setOpacity(255);
    panel.setVisible(true);
    seal.setScale(1);
    seal.setRotation(0);
    seal.run(forever(
        sequence(eased(ease::sineInOut(), scaleTo(1.2, 1.06f)), eased(ease::sineInOut(), scaleTo(1.2, 1)))));
    // The wings breathe: something waits behind them.
    for (Node* wing : {&left, &right}) {
        wing->setScale(1, 1);
        wing->run(forever(sequence(eased(ease::sineInOut(), scaleTo(1.2, GAP, 1)),
                                   eased(ease::sineInOut(), scaleTo(1.2, 1, 1)))));
    }
}

void Door::fade() {
    panel.run(sequence(fadeOut(STEP), hide()));
}

void Door::open(Vec2 middle) {
    // The breathing never ends by itself and would pull at the same scales.
    for (Node* part : {&left, &right, &seal}) part->stopActions();
    seal.run(together(rotateBy(STEP / 2, 180), eased(ease::backIn(), scaleTo(STEP / 2, 0))));
    for (Node* wing : {&left, &right})
        wing->run(sequence(delay(STEP / 3), eased(ease::sineInOut(), scaleTo(STEP, OPEN, 1))));
    // Half a second to the middle, half a second through. The wings start after a sixth of a
    // second and are open at about 0.67, while the panel already grows.
    panel.run(sequence(eased(ease::sineIn(), moveTo(STEP, middle)),
                       together(eased(ease::in(2), scaleTo(STEP, NEAR)), fadeOut(STEP)), hide()));
}
