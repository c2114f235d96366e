#pragma once

#include "game/items/recipe.h"
#include "game/stage/base_view.h"

// How a thing is come by: made from others, or fetched where the dungeons and shops have it. A tap on one of
// its materials tells the same of that; the trail above leads back.
class CompoundPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equip.CompoundPanel";
    // `leave` closes what lies over the town, when the player goes elsewhere.
    CompoundPanel(int item, std::function<void()> leave);

    // Also "itemForGuide", the first place where the thing can be won now, and "labelToGet" on it.
    Node* guideTarget(std::string_view name) override;
    // From the tap until the new thing is there.
    bool isCompounding() const { return compounding; }

private:
    void go(int item);
    void showPage();
    void showRecipe(const Value& row);
    void compound();
    void celebrate();
    void finish();

    const std::function<void()> leave;
    // The things that led here, and the one that is shown.
    std::vector<int> trail;
    std::vector<Material> recipe;
    bool compounding = false;
    ActionHandle patience;
};
