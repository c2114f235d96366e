#pragma once

#include "game/lineup/embattle_role.h"
#include "game/stage/base_view.h"

// A partner in the list beside the line-up, as a long bar with his face.
class EmbattleListRole : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.embattle.EmbattleListRole";
    explicit EmbattleListRole(const LineUpMember& member);
};
