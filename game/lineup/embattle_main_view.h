#pragma once

#include "game/lineup/line_up_wheel.h"

class EmbattleMainCell;

// All who stand in the player's line-up: one of them large, the others on a wheel beside him.
class EmbattleMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.embattle.EmbattleMainView";
    explicit EmbattleMainView(Value config = {});
    // Opens it once its large backdrop has been read; `opens` is called just before.
    static void show(std::function<void()> opens = {});

protected:
    void onCleanup() override;

private:
    void initSocketCells();
    void addArrow(const char* name, int step);
    void step(int by);
    void swipe(const Touch& touch);
    void slideTo(int page);
    void arrange(float atPage);
    void editLineUp();

    LineUpWheel* wheel;
    std::vector<const Partner*> partners;
    std::vector<EmbattleMainCell*> pages;
    // The page in the middle, and where the pages stand while they move.
    int chosen = 0;
    float shown = 0;
    ActionHandle sliding;
};
