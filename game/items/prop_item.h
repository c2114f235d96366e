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
    // The cell of an award, one entry of awardSplit, as every list of awards shows it: with its count, its
    // card at a tap, and light around a partner; its name below where that is wanted.
    enum class Named { No, Yes };
    static std::shared_ptr<PropItem> ofAward(const Value& award, Named named = Named::No);

    void setConfig(Value row);
    // Shows a partner's own quality, 1 to 11, until the next row.
    void setPartnerQuality(const Value& quality);
    // How many there are: "x5", or "3/5" in green or red for whether that is enough. Empty shows nothing. Its
    // letters are as large in a cell that was made smaller before.
    void setNumString(const std::string& text);
    // Until the next count.
    void setNumColor(Color color) { count->setColor(color); }
    // The name below the cell, or moved from there, in the colour of the thing's quality.
    void setName(const std::string& text, Vec2 by = {});
    void setStarNum(int count);
    // Light that runs around the cell: 5 orange, 2 to 4 purple, none for others. A new one replaces the old.
    void loadEffect(int kind);
    void unloadEffect();
    // Lets a tap show the thing's card.
    void setTipsEnabled(bool on);
    // Lets the cell grow a little under the finger.
    void setClickEffectEnabled(bool on);

protected:
    // No step of the guide points at a cell.
    void onEnter() override {}

private:
    // A small picture on the cell, made when it is first needed.
    struct Sign {
        Vec2 at;
        float side;
        Sprite* sprite = nullptr;
    };
    void show(Sign& sign, bool on, const std::string& picture);
    void refresh();
    void dress(const std::string& frame, const std::string& behind);
    Value categoryOf() const;
    void placeBadge();
    void showTips(Vec2 point);

    // The shade of its quality stands behind a face.
    Sprite *backing, *shade, *icon, *rim;
    Sign badge, element, composable;
    NineSlice* countBacking = nullptr;
    Label *count = nullptr, *label = nullptr;
    Node *stars = nullptr, *effect = nullptr;
};
