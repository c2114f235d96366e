#pragma once

#include "engine/scene/sprite.h"
#include "game/battle/model_fight.h"

// One buff at the edge of the screen, 66 by 66: its icon in the rim of its quality, light when it comes, and
// what it does while a finger rests on it.
class FightBuffItem : public Node {
public:
    explicit FightBuffItem(Camp camp);

    // Shows a buff, or hides the cell.
    void setConfig(ModelFight::ShownBuff* buff);

private:
    void doNewBuffMotion(int quality);
    void showTips();

    const Camp camp;
    std::string description;
    Sprite *icon, *frame;
    ActionHandle tipsTimer;
    Weak<Node> tips;
};
