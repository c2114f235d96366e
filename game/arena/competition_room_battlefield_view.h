#pragma once

#include "game/stage/base_view.h"

// The player's last fights in the arena, newest first, whether he challenged or was challenged. Each can be
// seen again.
class CompetitionRoomBattlefieldView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.pop.CompetitionRoomBattlefieldView";
    explicit CompetitionRoomBattlefieldView(Value config = {});

private:
    void showOwn();
    void ask();

    // What stands there, as it was told.
    Value shown;
};
