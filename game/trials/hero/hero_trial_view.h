#pragma once

#include "game/stage/base_view.h"

// The hero trials side by side: what each asks for, and how far the player has come.
class HeroTrialView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.herotrial.HeroTrialView";
    explicit HeroTrialView(Value config = {});

private:
    void updateUI();
};

// The difficulties of a trial, what each brings, and the way to the line-up. Its config is the trial's
// number.
class HeroTrialSel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.herotrial.HeroTrialSel";
    explicit HeroTrialSel(Value trial);

private:
    void showFightsLeft();
    void showDifficulties();
    void choose(int difficulty);

    int chosen = 0;
};
