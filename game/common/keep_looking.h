#pragma once

#include "engine/scene/node.h"
#include "game/link/model.h"

#include <functional>

// For what others change and nobody tells: asks now, and again and again as long as that view is open.
// Whatever the player does goes first, and nothing is asked again before it is answered.
inline void keepLooking(Node& view, const std::function<void()>& look) {
    constexpr double BETWEEN_LOOKS = 15;
    look();
    view.run(forever(sequence(delay(BETWEEN_LOOKS), call([look] { byTheWay([&] { quietly(look); }); }))));
}
