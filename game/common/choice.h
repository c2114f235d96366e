#pragma once

#include "game/stage/interaction.h"

// Lets the button of a choice appear. Whoever still taps to read on doesn't choose by that: it can be taken
// when it has been seen, and then at once.
inline void offerChoice(Widget& button) {
    static constexpr double SEEN_AFTER = 0.8;
    button.setOpacity(0);
    button.run(fadeIn(SEEN_AFTER));
    button.countEachTap();
    interaction::cooldown(&button, SEEN_AFTER);
}
