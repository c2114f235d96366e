#pragma once

#include "game/common/card_table.h"
#include "game/exploration/model_exporle.h"
#include "game/stage/base_view.h"

#include <set>

// Three cards on a table: they are shown, turned down and shuffled. One may be turned for free, the others
// for diamonds. What lies on a card is the server's word.
class HaremExporleCard : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremExporleCard";
    HaremExporleCard();

protected:
    void onCleanup() override;

private:
    void showAward(int card, const Value& award);
    void pick(int card);
    void turn(int card);
    void leave();

    const ModelExporle::Cards cards;
    CardTable table;
    std::set<int> turned;
    // Not while they are shuffled, and not before the last one has been turned.
    bool mayPick = false, isTurning = false;
};
