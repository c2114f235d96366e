#pragma once

#include "game/stage/layout_owner.h"

// A game of the story: two buttons in turn fill a bar that sinks by itself. Who fills it has cured somebody.
class CureGirl : public Cell {
public:
    explicit CureGirl(Size room);

    std::function<void()> onWon;
    // She thanks the player.
    void speak(std::function<void()> spoken);
    // Fades and goes.
    void exit();

private:
    void press();
    void show();

    int value = 0;
    bool isLeft = true;
    Node* hand;
    ActionHandle sinking;
};
