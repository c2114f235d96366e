/*
 * A touch sets only the pressed flag. From there a button that grows runs an action on its scale,
 * while the others are shrunk and darkened afresh at each drawing, which leaves their size and
 * place alone.
 */
#include "engine/widgets/button.h"

#include <utility>

// How a pressed button looks.
static constexpr float PRESSED_SCALE = 0.94f, GROWN = 1.1f;
static constexpr int PRESSED_LIGHT = 200;
static constexpr double GROWING = 0.1;

Button::Button(std::string_view picture, std::string_view words) : Widget(picture) {
    setTouchEnabled(true);
    if (!words.empty()) getTitle().setText(words);
}

Text& Button::getTitle() {
    if (!title) {
        title = add<Text>();
        title->setPosition(getSize().width / 2, getSize().height / 2);
    }
    return *title;
}

void Button::setSize(Size to) {
    Widget::setSize(to);
    if (title) title->setPosition(to.width / 2, to.height / 2);
}

void Button::press(bool on) {
    if (std::exchange(pressed, on) == on || !grows) return;
    // Read only while no growth runs, as the scale then lies somewhere in between: with a rest of
    // 1, a second press on the way back still aims at 1.1.
    if (!growing.isRunning() && on) rest = getScaleX();
    growing.stop();
    growing = run(scaleTo(GROWING, on ? rest * GROWN : rest));
}

void Button::onExit() {
    press(false);
    Widget::onExit();
}

void Button::drawContent(Renderer& renderer) {
    if (pressed && !grows) {
        Vec2 middle{getSize().width / 2, getSize().height / 2};
        // Brings the middle to the origin, scales and moves back, so that it shrinks towards its
        // middle.
        shownTransform = shownTransform * Transform::translation(middle) *
                         Transform{PRESSED_SCALE, 0, 0, PRESSED_SCALE, 0, 0} *
                         Transform::translation(middle * -1);
        shownColor = shownColor * Color{PRESSED_LIGHT, PRESSED_LIGHT, PRESSED_LIGHT};
    }
    Widget::drawContent(renderer);
}
