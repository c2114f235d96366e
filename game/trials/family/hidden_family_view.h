#pragma once

#include "game/stage/base_view.h"

struct FamilyRun;

// The hidden families: whom the player fights next, how far he is, and what leads there and back. What
// follows a victory is FamilyRewards' affair.
class HiddenFamilyView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.hiddenfamily.HiddenFamilyView";
    explicit HiddenFamilyView(Value config = {});

private:
    void setHandles();
    void setKnown(bool isKnown);
    void showRun();
    void showFamilies(int current);
    void showHost(const FamilyRun& run);
    void setChestBox();
    void setTipResetFree(const FamilyRun& run);
    void controlResetBreathing();
    void openLineUp();
    void reset();

    // Who stands there; 0 for nobody yet.
    int shownHost = 0;
    bool isBreathing = false;
    // When the finger came down on what opens the rules.
    double helpSince = 0;
};
