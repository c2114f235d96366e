#pragma once

#include "game/partners/partner_tables.h"

#include <optional>
#include <vector>

// The rules of the line-up: a grid of nine places, which open one by one with the team's level, and a number
// of partners that grows in the same way.
namespace LineUpRules {

// How many partners may stand in it at a team level, and how many ever.
struct Allowance {
    int now = 0, most = 0;
};
Allowance getBattleCountByRoleLv(int teamLevel);
// At which team level it will be more, and how many then; nothing when there is no more to come.
struct Opening {
    int level = 0, count = 0;
};
std::optional<Opening> getNextOpenLevel(int teamLevel);

// Places 1 to 9 in order, and the team level that opens each.
struct Place {
    int location = 0;
    bool isOpen = false;
    int openLV = 0;
};
std::vector<Place> getBgCellsDataList(int teamLevel);

// The bonds that the partners in the player's line-up complete, a bond and its mirror side by side. Both
// partners of such a pair own one.
int getPartnerOnBattleJBNum();
std::vector<const Bond*> getPartnerOnBattleJBDic();

} // namespace LineUpRules
