#pragma once

#include "game/dungeons/dungeon.h"
#include "game/stage/base_view.h"

// The window of a hero point: three difficulties, each with an enemy and awards of its own. One opens when
// the one before it was won.
class ChallengeHero : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.ChallengeHero";
    static void show(int point);

    explicit ChallengeHero(const CopyPoint& shown);

private:
    void showProgress();
    void choose(int difficulty);
    // What belongs to the difficulty that is chosen (DIC_COPY_HERO_UINT).
    Value unit() const;

    const int point;
    const Value row;
    int chosen = 0;
};
