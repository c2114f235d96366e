#pragma once

#include "engine/scene/sprite.h"
#include "game/partners/partner.h"

// One slot of a partner's elixirs at a glance: the one that was taken, a bright plus where it can be filled
// now, a dim one where it takes more, and nothing where that is far away. Scale it to the size that is
// needed.
class CharacterEquipItem : public Node {
public:
    static constexpr float SIDE = 92;
    CharacterEquipItem();

    void show(const Gear& gear);

    // The plus, to be moved by those who want it livelier.
    Sprite* plus;

private:
    Sprite *icon, *rim;
    Gear shown;
};
