#pragma once

#include "engine/motion/skeleton.h"
#include "game/stage/base_view.h"

// A character's moving figure outside of battles. It hangs by its head: the top of the head is where this
// node stands, however tall the character is. Its config names the figure in "anim", so a partner's or an
// NPC's row will do.
//
//     auto* figure = getWidget("layerFigure").add<SkeletonAnimation>(partner);
//     figure->setPosition(277, 672);
//     figure->setAnimation();
class SkeletonAnimation : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.common.SkeletonAnimation";
    // With `needHeadCenter` the head's middle stands there as well, not only its top.
    explicit SkeletonAnimation(Value config, bool needHeadCenter = false);

    // The figure itself, for everything that isn't said below.
    Skeleton* animation = nullptr;

    // Shows another character, or the same anew.
    void updateAnimation(Value newConfig = {});
    // Stands and breathes, again and again.
    void setAnimation();
    // Half as fast as drawn, unless another speed is asked for.
    void setTimeScale(float scale) { animation->setTimeScale(scale); }
    // Flinches, and goes on breathing if it did.
    void playHitAnimation();
    void clearTrack() { animation->clearTrack(); }
    // Lets it flinch at a tap. Lists and drags around it still feel the finger.
    void setTapEnabled(bool on);

private:
    const char* idle() const;

    const bool needHeadCenter;
    // Where taps on the figure are felt.
    Node* body;
};
