#pragma once

#include "game/rewards/model_reward_hall.h"
#include "game/stage/base_view.h"

// The gifts that wait for the player, each with a button that takes it. With the last one it closes.
class RewardHallMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.rewardhall.RewardHallMainView";
    explicit RewardHallMainView(Value config = {});

protected:
    void onCleanup() override;

private:
    void refresh();
    static void show(Cell& cell, const Gift& gift);

    bool hasShownGifts = false;
};
