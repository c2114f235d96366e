#include "engine/widgets/button.h"

// How a pressed button looks.
static constexpr float PRESSED_SCALE = 0.94f;
static constexpr int PRESSED_LIGHT = 200;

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

void Button::onExit() {
    pressed = false;
    Widget::onExit();
}

void Button::drawContent(Renderer& renderer) {
    if (pressed) {
        Vec2 middle{getSize().width / 2, getSize().height / 2};
        shownTransform = shownTransform * Transform::translation(middle) *
                         Transform{PRESSED_SCALE, 0, 0, PRESSED_SCALE, 0, 0} *
                         Transform::translation(middle * -1);
        shownColor = shownColor * Color{PRESSED_LIGHT, PRESSED_LIGHT, PRESSED_LIGHT};
    }
    Widget::drawContent(renderer);
}
