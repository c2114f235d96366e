/*
 * Draws two arrows as one button that swells under the finger, shrinks back on a tap and then
 * reports its tab index.
 */
#include "game/equipment/pt_button_hor_change.h"

#include "engine/scene/sprite.h"

static constexpr float PRESSED = 1.1f, ARROWS_APART = 21;
static constexpr double GROWS = 0.1;

PTButtonHorChange::PTButtonHorChange(int tabIndex, std::function<void(int)> chosen) : BaseView(moduleName) {
    setSize(SIZE);
    float x = 0;
    for (const char* picture : {"#common/arrows.png", "#common/arrows_b.png"}) {
        auto* arrow = add<Sprite>(picture);
        arrow->setAnchor(0, 0);
        arrow->setPosition(x, 0);
        x += ARROWS_APART;
    }
    addNodeTouchEventListener(
        *this, [=, this](const Touch&) { grow(1, [=] { chosen(tabIndex); }); },
        [this](const Touch&) {
            // A press may come while the button still shrinks. Without this a scale of 1.05 on the
            // way would be taken as the resting one, and the button would stay larger.
            if (growing.isRunning()) setScale(rest);
            rest = getScaleX();
            grow(PRESSED);
        },
        {}, [this](const Touch&) { grow(1); });
}

// `to` is a factor of the resting scale: with `rest` at 2, PRESSED leads to 2.2.
void PTButtonHorChange::grow(float to, std::function<void()> then) {
    growing.stop();
    growing = run(sequence(scaleTo(GROWS, rest * to), call([then = std::move(then)] {
                               if (then) then();
                           })));
}
