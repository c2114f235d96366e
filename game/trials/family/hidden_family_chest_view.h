#pragma once

#include "game/stage/base_view.h"

#include <vector>

class ListView;

// For every hidden family that the player has ever passed he can buy one chest, once: a page each, of which
// the last is seen first. It closes behind the last one.
class HiddenFamilyChestView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.hiddenfamily.HiddenFamilyChestView";
    explicit HiddenFamilyChestView(Value config = {});

private:
    void showChests();
    void showPage();
    int getFamily() const;
    void buy();

    ListView* strip;
    // The families, a page each.
    std::vector<int> chests;
    bool hasBought = false;
};
