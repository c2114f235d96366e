#pragma once

#include "engine/motion/skeleton.h"
#include "game/harem/model_harem.h"
#include "game/stage/base_view.h"

#include <array>

// Three cards are shown, turned and shuffled. Whichever the player touches is the one that the server has
// chosen for him: it multiplies the reward of a whole game.
class HaremTurnCard : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremTurnCard";
    HaremTurnCard(int beautyKey, const ModelHarem::Cards& cards, std::function<void()> over);

private:
    void showGirl(int beautyKey);
    void fanOut();
    void shuffle();
    void goHome();
    void turn(size_t card);
    void choose(size_t card);
    void showResult();

    static constexpr size_t COUNT = 3;
    std::array<Widget*, COUNT> cards{};
    std::array<Vec2, COUNT> places{};
    // The one that brings what the server has chosen.
    size_t selected = COUNT - 1;
    const std::function<void()> over;
    Skeleton* girl;
    ActionHandle moving;
};
