#pragma once

#include "engine/scene/node.h"

#include <string_view>

// What stands behind every step of the login: a painted landscape with drifting mist and falling petals, and
// the game's name in the sky. Needs the sheet "login0".
class TitleLandscape : public Node {
public:
    explicit TitleLandscape(std::string_view picture);

private:
    void addMist(float height, float speed, float opacity);
    void addPetals();
    void addTitle();
};
