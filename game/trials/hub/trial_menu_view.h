#pragma once

#include "game/stage/base_view.h"

#include <vector>

class TrialMenuItem;

// The way to all trials: a card for each.
class TrialMenuView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.trialmenu.TrialMenuView";
    explicit TrialMenuView(Value config = {});

private:
    std::vector<TrialMenuItem*> cards;
};

// The card of one trial, by its "moduleId".
class TrialMenuItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.trialmenu.TrialMenuItem";
    explicit TrialMenuItem(Value config);
    // Shows whether something waits there.
    void refreshTipState();

private:
    bool isOpen() const;
};
