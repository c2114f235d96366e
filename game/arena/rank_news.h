#pragma once

#include "game/arena/duel.h"
#include "game/stage/base_view.h"

// Writes a rank into a panel in large digits, or that there is none: in those of a picture, or else in those
// that tell the first ten from the others.
void showRank(Widget& place, int rank, const char* digits = nullptr);

// The rank that a victory has brought, beside the one before, each with what it brings every day. A tap
// closes it.
class CompetitionRoomRankingUpgradeView : public BaseView {
public:
    static constexpr const char* moduleName =
        "game.views.competitionroom.pop.CompetitionRoomRankingUpgradeView";
    static void show(const Duel& duel, std::function<void()> closed);
    CompetitionRoomRankingUpgradeView(const Duel& duel, std::function<void()> closed);
};

// The player stands higher than ever, and what that has brought him. He confirms that he has seen it.
class CompetitionRoomHistoryReward : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.pop.CompetitionRoomHistoryReward";
    static void show(std::function<void()> confirmed);
    explicit CompetitionRoomHistoryReward(std::function<void()> confirmed);
};
