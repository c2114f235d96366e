#pragma once

#include "game/lineup/embattle_role.h"
#include "game/stage/base_view.h"

#include <vector>

// Somebody's line-up, only to be looked at: of another player, or of the NPCs who wait in a dungeon. A tap
// beside it closes it.
class CompetitionRoomBattlePreView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competition.CompetitionRoomBattlePreView";
    explicit CompetitionRoomBattlePreView(Value config);

    // Opens it for anything that has "formations": an opponent, a row of a ranking, the answer to 2.19. They
    // are texts of place, partner, level and quality ("1:12:30:5"), or records of "position", "fatherId",
    // "level" and "quality". With "isnpc" they are NPCs.
    static void show(Value config);
    // Opens it for an NPC team (DIC_INSTANCE_NPC). Where the row names no level, the NPC's own counts.
    static void showTeam(const Value& key);

    static std::vector<LineUpMember> readFormations(const Value& config);
    static Value formationsOf(const Value& team);
};
