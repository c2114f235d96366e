#pragma once

#include "engine/scene/rich_text.h"
#include "engine/widgets/text.h"
#include "game/stage/base_scene.h"

class TownBars;

// Who the player is and what he has: head, name, level, VIP level, combat power, resources. A value that has
// changed pulses once.
class RoleInfo {
public:
    RoleInfo(BaseScene& scene, TownBars& bars);

    // Everything anew, as after coming back from a battle.
    void refresh();
    void updateCombat();
    void updateTroopsLevel();
    void updateVip();
    void updateHeadIcon();
    void updateResource();

private:
    // Stamina and energy: how much there is of how much, and when more comes.
    struct Refilling {
        int code;
        RichText* amount;
        Text* next;
        double shown = -1, shownMax = -1;
        int seconds = -1;
    };
    bool show(Refilling& resource, double max);
    void showNext(Refilling& resource);

    Text &name, &level, &combat, &gold, &stone;
    Refilling stamina, energy;
    double shownGold = -1, shownStone = -1;
    Widget& headLayer;
    Widget& infoLayer;
    Sprite* head = nullptr;
    Node* vip = nullptr;
};
