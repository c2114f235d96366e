/*
 * Draws a percentage as a filling inside a track, and lets a slider set it by touch. Each setter
 * stores its value and calls arrange, which works out the whole layout anew.
 */
#include "engine/widgets/bar.h"

#include "engine/engine.h"

#include <algorithm>

Bar::Bar(std::string_view track, std::string_view picture, float inset)
    : Widget(track), filling(add<NineSlice>()) {
    filling->setAnchor(0, 0);
    if (!picture.empty()) setFilling(picture, inset);
}

void Bar::setFilling(std::string_view picture, float newInset) {
    whole = picture.empty() ? Frame() : engine().pictures.get(picture);
    inset = newInset;
    arrange();
}

void Bar::setPercent(float to) {
    percent = std::clamp(to, 0.f, 100.f);
    arrange();
}

void Bar::setSize(Size to) {
    Widget::setSize(to);
    arrange();
}

// A track 200 wide with inset 10 leaves 180; at 25 percent the filling is 45 wide. The frame is
// cut on a copy, so whole stays uncut for the next call.
void Bar::arrange() {
    Size room{getSize().width - 2 * inset, getSize().height - 2 * inset};
    float part = percent / 100;
    Frame shown = whole;
    // One with borders gets shorter, any other is cut off.
    if (!whole.borders.any()) shown.rect.width *= part;
    filling->setFrame(shown);
    filling->setSize({room.width * part, room.height});
    filling->setPosition(inset, inset);
    filling->setVisible(part > 0);
}

// While Bar's constructor runs, arrange is still Bar's own, so the knob isn't used before it
// exists.
Slider::Slider(std::string_view track, std::string_view filling, std::string_view picture, float inset)
    : Bar(track, filling, inset), knob(add<Sprite>()) {
    setTouchEnabled(true);
    if (!picture.empty()) setKnob(picture);
}

void Slider::setKnob(std::string_view picture) {
    knob->setPicture(picture);
    arrange();
}

void Slider::arrange() {
    Bar::arrange();
    float inset = getInset();
    knob->setPosition(inset + (getSize().width - 2 * inset) * getPercent() / 100, getSize().height / 2);
}

void Slider::onTouch(const Touch& touch, bool) {
    float inset = getInset(), room = getSize().width - 2 * inset, before = getPercent();
    if (room > 0) setPercent((fromScreen(touch.point).x - inset) / room * 100);
    // Compared after clamping, so dragging on beyond an end calls nothing. The copy lets the
    // handler replace itself while it runs.
    if (auto handler = changed; handler && getPercent() != before) handler(getPercent());
}
