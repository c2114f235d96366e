#pragma once

#include "engine/motion/skeleton.h"
#include "game/common/card_table.h"
#include "game/harem/model_harem.h"
#include "game/stage/base_view.h"

// Three cards are shown and shuffled. Whichever the player touches is the one that the server has chosen for
// him: it multiplies the reward of a whole game.
class HaremTurnCard : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremTurnCard";
    HaremTurnCard(int beautyKey, const ModelHarem::Cards& cards, std::function<void()> over);

private:
    void showNumbers(const ModelHarem::Cards& cards);
    void choose(int card);
    void showResult();

    const std::function<void()> over;
    CardTable table;
    std::array<Vec2, CardTable::COUNT> places;
    // The one that brings what the server has chosen.
    int selected = CardTable::COUNT - 1;
    bool mayPick = false;
    Skeleton* girl;
};
