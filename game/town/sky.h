#pragma once

#include "engine/scene/node.h"

// What lies behind the town: the sea under a soft sun, light on the water, cranes that pass, lanterns that
// rise in the distance. It fills the screen and never stands still. Needs the sheet "mainScene0".
class Sky : public Node {
public:
    explicit Sky(Size screen);

private:
    void addLight();
    void addWater();
    void addLanterns();
    void addCranes();

    // The painted landscape, which carries everything else.
    Node* painting;
};

// Petals that the wind carries past the player's eyes.
std::shared_ptr<Node> makePetals(Size screen);
