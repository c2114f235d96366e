#pragma once

#include "engine/motion/frame_animation.h"
#include "engine/scene/sprite.h"
#include "game/destiny/model_destiny.h"

// What a star gives, in a small box above it.
class DestinyRewardTip : public Node {
public:
    explicit DestinyRewardTip(const std::string& rewardTips);
};

// One star of the map: unlit, the next one, or lit. As long as it is pressed it tells what it gives; some
// always do.
class DestinyCircleCell : public Node {
public:
    static constexpr float SIDE = 107;
    explicit DestinyCircleCell(const DestinyStar& star);

    // Shows whether it is lit. The one that has just been lit flares up, if it may.
    void update(bool mayFlare = true);

private:
    void showHead(bool on);
    void setPressed(bool on);

    const DestinyStar& star;
    Sprite *unlit, *lit;
    Node *tip = nullptr, *head = nullptr;
    // The light that says that this one is next, or the flare.
    Weak<FrameAnimation> effect;
};
