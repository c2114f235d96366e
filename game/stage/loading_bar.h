#pragma once

#include "engine/widgets/bar.h"

#include <algorithm>

// Fills a loading bar up to that percentage. The spark on it, "barMoive", rides at the filling's head.
inline void fillTo(Bar& bar, float percent) {
    constexpr float AHEAD = 15;
    const float end = bar.getSize().width;
    bar.setPercent(percent);
    if (Node* spark = bar.find("barMoive"))
        spark->setPosition(std::min(end * percent / 100 + AHEAD, end), spark->getPosition().y);
}
