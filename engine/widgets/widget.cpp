#include "engine/widgets/widget.h"

void Widget::setTouchHandlers(TouchHandlers newHandlers) {
    handlers = std::move(newHandlers);
    hasHandlers = handlers.ended || handlers.began || handlers.moved || handlers.cancelled;
    listen();
}

void Widget::setTouchEnabled(bool on) {
    touchEnabled = on;
    listen();
}

void Widget::call(std::function<void()> TouchHandlers::*phase) {
    // A handler may set others.
    auto handler = handlers.*phase;
    if (handler) handler();
}

// Most widgets never answer a touch, so the stage doesn't ask them.
void Widget::listen() {
    if (listener || !isTouchEnabled()) return;
    TouchListener own;
    own.began = [this](const Touch& touch) {
        if (!isTouchEnabled() || !containsPoint(touch.point) || !isPointVisible(touch.point)) return false;
        listener->swallow = swallow;
        onTouch(touch, true);
        call(&TouchHandlers::began);
        return true;
    };
    own.moved = [this](const Touch& touch) {
        onTouch(touch, containsPoint(touch.point));
        call(&TouchHandlers::moved);
    };
    own.ended = [this](const Touch& touch) {
        bool inside = containsPoint(touch.point);
        onTouchOver();
        if (inside) onTap(touch);
        call(inside ? &TouchHandlers::ended : &TouchHandlers::cancelled);
    };
    own.cancelled = [this](const Touch&) {
        onTouchOver();
        call(&TouchHandlers::cancelled);
    };
    listener = listenToTouches(std::move(own));
}
