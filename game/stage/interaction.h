#pragma once

#include "engine/widgets/widget.h"

// Keeps a button from being pressed again right after a press.
namespace interaction {
// How long a double tap takes.
inline constexpr double MOMENT = 0.2;

// Switches a widget's touch off for that long. After a moment quick taps go on. Nothing happens without a
// widget, or when its touch is off already.
inline void cooldown(Widget* widget, double seconds = MOMENT) {
    if (!widget || !widget->isTouchEnabled()) return;
    if (seconds <= MOMENT) widget->countEachTap();
    widget->setTouchEnabled(false);
    widget->after(seconds, [widget] { widget->setTouchEnabled(true); });
}
} // namespace interaction
