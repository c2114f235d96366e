#pragma once

#include "engine/scene/label.h"
#include "engine/scene/sprite.h"
#include "game/stage/base_view.h"

// A face in its frame: of a player, a partner or somebody else. Its config is a table row with an "icon": a
// head icon, a partner, an NPC. Scale it to the size that is needed.
class HeadItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.common.HeadItem";
    static constexpr float SIDE = 128;
    explicit HeadItem(Value row = {});
    // The face that a player has chosen, by the "avatar" that the server tells of him.
    static std::shared_ptr<HeadItem> ofPlayer(const Value& avatar);

    // Shows somebody else. Without a picture of that name the face stays.
    void setConfig(Value row);
    // Colours the rim for a partner's quality, 1 to 11.
    void setQuality(const Value& quality);
    // A plate with the level at the frame's lower edge.
    void setLevel(const Value& level);
    // Stars above the frame.
    void setStarNum(int count);
    // Light that runs around the frame: 5 orange, 2 to 4 purple, none for others. A new one replaces the old.
    void loadEffect(int kind);
    void unloadEffect();

private:
    void updateUI();

    Sprite *face, *rim;
    Label* level = nullptr;
    Node *stars = nullptr, *effect = nullptr;
};
