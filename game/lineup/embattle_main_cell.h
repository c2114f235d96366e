#pragma once

#include "game/partners/partner.h"
#include "game/stage/base_view.h"

// One who stands in the line-up, as large as life: his figure, stars, element and realm.
class EmbattleMainCell : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.embattle.EmbattleMainCell";
    explicit EmbattleMainCell(const Partner& partner);
    // Brings in the figure, when its picture has been read.
    void showFigure();

private:
    const Partner& partner;
};
