#pragma once

#include "game/lineup/formation_board.h"
#include "game/lineup/model_embattle.h"
#include "game/stage/base_view.h"

// Where the player puts together a team of its own, apart from his line-up: for a trial, or for a defence.
//
//     SpecialEmbattleView::show({.candidates = …, .change = …, .fight = …, .tips =
//     row["herolimitsDetail"].text()});
class SpecialEmbattleView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.common.EmbattleView";
    explicit SpecialEmbattleView(SpecialLineUp lineUp);
    static void show(SpecialLineUp lineUp, float maskOpacity = 216);

private:
    void updateUI();
    void showMore();

    FormationBoard* board;
};
