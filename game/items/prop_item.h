#pragma once

#include "engine/scene/label.h"
#include "game/stage/base_view.h"

// The square cell in which the whole game shows one thing that a table row describes: an item, a resource, a
// partner, an art, a divine equipment. Its config is that row.
class PropItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.bag.PropItem";
    static constexpr float SIDE = 92;
    explicit PropItem(Value row = {});
    // The cell of an award, one entry of awardSplit: with its count, and its card at a tap.
    static std::shared_ptr<PropItem> ofAward(const Value& award);

    void setConfig(Value row);
    // Shows a partner's own quality, 1 to 11, until the next row.
    void setPartnerQuality(const Value& quality);
    // How many there are: "x5", or "3/5" in green or red for whether that is enough. Empty shows nothing.
    void setNumString(const std::string& text);
    // The name below the cell, in the colour of the thing's quality.
    void setName(const std::string& text);
    void setStarNum(int count);
    // Light that runs around the cell: 5 orange, 2 to 4 purple, none for others. A new one replaces the old.
    void loadEffect(int kind);
    void unloadEffect();
    // Lets a tap show the thing's card.
    void setTipsEnabled(bool on);
    // Lets the cell grow a little under the finger.
    void setClickEffectEnabled(bool on);

private:
    void refresh();
    void showHead(const std::string& file);
    void placeBadge();
    void showRim(const std::string& picture);
    void showTips(Vec2 point);

    Sprite *backing, *icon, *rim, *badge, *element, *composable;
    Node* head = nullptr;
    NineSlice* countBacking;
    Label *count, *label = nullptr;
    Node *stars = nullptr, *effect = nullptr;
};
