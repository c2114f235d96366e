#pragma once

#include "engine/widgets/widget.h"

// Keeps a button from being pressed again right after a press.
namespace interaction {
// Switches a widget's touch off for that long. Nothing happens without a widget, or when its touch is off
// already.
inline void cooldown(Widget* widget, double seconds = 0.2) {
    if (!widget || !widget->isTouchEnabled()) return;
    widget->setTouchEnabled(false);
    widget->after(seconds, [widget] { widget->setTouchEnabled(true); });
}
} // namespace interaction
