#pragma once

#include "game/stage/base_view.h"

// The rules of the arena. A tap beside them closes them.
class CompetitionRoomHelperView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.pop.CompetitionRoomHelperView";
    static void show() {
        createWithMask<CompetitionRoomHelperView>({}, {.popup = true, .outsideCloses = true});
    }
    explicit CompetitionRoomHelperView(Value config);
};
