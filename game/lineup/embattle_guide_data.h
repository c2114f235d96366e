#pragma once

#include <string>

// What the tutorial has dragged in the line-up while it shows that step. It sets this where the step begins
// and clears it where the next one does: session().get<EmbattleGuideData>() = {.baseId = 1, .targetName =
// "layCells2"}.
struct EmbattleGuideData {
    // The partner to drag.
    int baseId = 0;
    // The one place that takes him, by the name that EmbattleView knows it by; "" lets the player do as he
    // likes.
    std::string targetName{};
};
