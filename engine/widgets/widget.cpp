#include "engine/widgets/widget.h"

#include "engine/base/error.h"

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
    hasOwnSize = false;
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
    touchEnabled = on;
    listen();
    if (!on) onTouchOver();
}

void Widget::listenAnew() {
    if (listener) stopListeningToTouches(std::exchange(listener, nullptr));
    listen();
}

void Widget::notify(std::function<void()> TouchHandlers::*phase) {
    // A handler may set others.
    auto handler = handlers.*phase;
    if (handler && isTouchEnabled()) handler();
}

// Most widgets never answer a touch, so the stage doesn't ask them.
void Widget::listen() {
    if (listener || !isTouchEnabled()) return;
    TouchListener own;
    own.began = [this](const Touch& touch) {
        if (!isTouchEnabled() || !isHit(touch.point) || !isPointVisible(touch.point)) return false;
        listener->swallow = swallow;
        onTouch(touch, true);
        notify(&TouchHandlers::began);
        return true;
    };
    own.moved = [this](const Touch& touch) {
        if (isTouchEnabled()) onTouch(touch, isHit(touch.point));
        notify(&TouchHandlers::moved);
    };
    own.ended = [this](const Touch& touch) {
        bool inside = isHit(touch.point);
        onTouchOver();
        if (inside && isTouchEnabled()) onTap();
        notify(inside ? &TouchHandlers::ended : &TouchHandlers::cancelled);
    };
    own.cancelled = [this](const Touch&) {
        onTouchOver();
        notify(&TouchHandlers::cancelled);
    };
    listener = listenToTouches(std::move(own));
}
