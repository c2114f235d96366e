#pragma once

#include "engine/scene/sprite.h"

#include <algorithm>

// Fills a panel with a picture of a place, true to its shape: what is too much is beyond the screen.
inline void showBackdrop(Node& panel, const std::string& picture) {
    panel.removeChildren();
    auto* place = panel.add<Sprite>(picture);
    const Size room = panel.getSize(), size = place->getSize();
    place->setPosition(room.width / 2, room.height / 2);
    place->setScale(std::max(room.width / size.width, room.height / size.height));
}
