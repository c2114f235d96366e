#pragma once

#include "engine/scene/sprite.h"

#include <string_view>

// What stands behind every step before the game: a painted landscape with drifting mist and falling petals.
// Needs the sheet "login0".
class TitleLandscape : public Node {
public:
    explicit TitleLandscape(std::string_view picture);
    // Writes the game's name into the sky.
    void addTitle();
    // The painting itself, for whoever stands in it.
    Sprite& getPainting() const { return *painted; }

private:
    void addMist(float height, float speed, float opacity);
    void addPetals();

    Sprite* painted;
};
