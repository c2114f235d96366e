#pragma once

#include "game/stage/base_view.h"

// The windows that follow a victory over a hidden family's host, who is their config. Each tells
// FamilyRewards when the next one may come.

// What a family leaves to whom it couldn't stop.
class HiddenStromView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.hiddenfamily.HiddenStromView";
    explicit HiddenStromView(Value host);
};

// Tells for a moment which family lies behind the player.
class HiddenFamilyPassText : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.hiddenfamily.HiddenFamilyPassText";
    explicit HiddenFamilyPassText(Value host);
};

// The host's chest. A tap opens it.
class HiddenFamilyTreasure : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.hiddenfamily.HiddenFamilyTreasure";
    explicit HiddenFamilyTreasure(Value host);

private:
    void openChest();

    bool isOpen = false;
};
