#pragma once

#include "game/stage/base_view.h"

class BossCarousel;
class RichText;

// The daily challenge: three bosses to choose from, and how often the player can still fight today.
class DailychallengerView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.dailychallenger.DailychallengerView";
    explicit DailychallengerView(Value config = {});

private:
    void showCounts();
    void showResources();

    // There when the server has told of today.
    BossCarousel* bosses = nullptr;
    RichText* stamina;
};

// What a boss gives to those who hit him hard, and the way into the fight. Its config is his row's number.
class DailychallengerExp : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.dailychallenger.DailychallengerExp";
    explicit DailychallengerExp(Value boss);
};
