/*
 * Decides which touches a widget answers and passes them on, first to the hooks of derived
 * classes, then to the handlers set from outside. The setters change the widget's own state, and
 * listen() carries it over to a single listener, made when it is first needed. That listener calls
 * back for the phases of a touch, and how the touch began decides whether the later phases count.
 */
#include "engine/widgets/widget.h"

#include "engine/base/error.h"
#include "engine/draw/window.h"
#include "engine/engine.h"

Widget::Widget(std::string_view picture) {
    if (!picture.empty()) setPicture(picture);
}

void Widget::setSize(Size to) {
    hasOwnSize = to.width > 0 || to.height > 0;
    NineSlice::setSize(to);
}

void Widget::setFrame(Frame to) {
    frame = std::move(to);
    if (hasOwnSize) return;
    setSize(frame.size());
    // setSize has just counted the picture's size as a chosen one; left so, the next picture would
    // no longer change it.
    hasOwnSize = false;
}

void Widget::draw(Renderer& renderer) {
    if (!keepsShapes || !frame.texture) return NineSlice::draw(renderer);
    drawRect(renderer, frame, shownRect(), fitted(frame.size(), getSize()), shownColor);
}

// --- Touches

void Widget::setText(std::string_view) {
    throw Error("widget " + getName() + " shows no text");
}

void Widget::setTouchHandlers(TouchHandlers newHandlers) {
    handlers = std::move(newHandlers);
    hasHandlers = handlers.ended || handlers.began || handlers.moved || handlers.cancelled;
    listen();
}

void Widget::setTouchEnabled(bool on) {
    // Only the step into rest sets the time below, so switching off again doesn't start it anew.
    const bool beginsRest = !on && answers != Answers::Rests;
    answers = on ? Answers::Always : Answers::Rests;
    listen();
    // The listener exists by now, as listen() makes one for both Always and Rests.
    listener->rests = !on;
    if (beginsRest) listener->restsSince = engine().stage.now();
    if (!on) onTouchOver();
}

void Widget::letTouchesPast() {
    answers = Answers::Never;
    listen();
    onTouchOver();
}

void Widget::countEachTap() {
    setTouchEnabled(true);
    listener->countsEachTap = true;
}

void Widget::setSwallowTouches(bool on) {
    swallow = on;
    listen();
}

void Widget::notify(std::function<void()> TouchHandlers::*phase) {
    // A handler may set others.
    auto handler = handlers.*phase;
    // Asked anew in each phase, since a hook that ran just before may have switched the widget
    // off.
    if (handler && isTouchEnabled()) handler();
}

// Most widgets never answer a touch, so the stage doesn't ask them.
void Widget::listen() {
    // A resting widget is still asked, so that it can keep touches from those below.
    const bool isAsked = isTouchEnabled() || answers == Answers::Rests;
    if (!listener && isAsked) listener = makeListener();
    if (!listener) return;
    listener->enabled = isAsked;
    listener->swallow = swallow;
}

TouchListener* Widget::makeListener() {
    TouchListener own;
    own.began = [this](const Touch& touch) {
        if (!isHit(touch.point) || !isPointVisible(touch.point)) return false;
        // Holds for the whole touch: a widget switched on while the finger is down stays silent
        // until the next one.
        wasResting = !isTouchEnabled();
        if (wasResting) return swallow;
        onTouch(touch, true);
        notify(&TouchHandlers::began);
        return true;
    };
    own.moved = [this](const Touch& touch) {
        if (wasResting) return;
        if (isTouchEnabled()) onTouch(touch, isHit(touch.point));
        notify(&TouchHandlers::moved);
    };
    own.ended = [this](const Touch& touch) {
        if (wasResting) return;
        // Worked out before the hooks run, as they may move or resize the widget.
        bool inside = isHit(touch.point);
        onTouchOver();
        if (inside && isTouchEnabled()) onTap();
        notify(inside ? &TouchHandlers::ended : &TouchHandlers::cancelled);
    };
    own.cancelled = [this](const Touch&) {
        if (wasResting) return;
        onTouchOver();
        notify(&TouchHandlers::cancelled);
    };
    return listenToTouches(std::move(own));
}
