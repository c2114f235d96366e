#pragma once

#include "game/stage/base_view.h"

// The first of the arena's ladder, with what their ranks bring every day, and where the player stands.
class CompetitionRoomRankView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.pop.CompetitionRoomRankView";
    explicit CompetitionRoomRankView(Value config = {});

private:
    void showOwn();
    void ask();

    // What stands there, as it was told.
    Value shown;
};
