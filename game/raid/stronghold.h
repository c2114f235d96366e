#pragma once

#include "engine/base/geometry.h"
#include "game/common/price.h"

#include <array>
#include <string>
#include <vector>

// How long somebody may explore, in hours: a length for each kind of patrol.
inline constexpr std::array EXPLORE_TIMER = {4, 8, 12};

// A stronghold of the valley, as the tables describe it.
struct Stronghold {
    int id = 0;
    std::string name;
    // The valley where it stands, and the stronghold that must be held before it, or 0.
    int baseId = 0, beforeKey = 0;
    // The team's level that opens it.
    int level = 0;
    // What exploring costs an hour, and what it may bring in each of the EXPLORE_TIMER, as award texts.
    Price hourly;
    std::array<std::string, EXPLORE_TIMER.size()> finds;
    // Its picture on the map: the file, where its lower left corner lies, and from there the upper left
    // corner of the name plate.
    std::string imgIcon;
    Vec2 at, plate;
};

// A valley: a map with strongholds.
struct Valley {
    int id = 0;
    // A file in res/img/sekkokumap/.
    std::string map;
};

// A kind of patrol: the first explores for 4 hours, the second for 8, the third for 12.
struct Patrol {
    int id = 0;
    std::string name, nameImg;
    // It finds something every so many minutes.
    int cycle = 0;
    // The VIP level that opens it, or 0. A condition of any other kind is never met.
    int vipLevel = 0;
    bool isLocked = false;
    int getHours() const { return EXPLORE_TIMER.at(static_cast<size_t>(id) - 1); }
};

// What the tables say of the raid. Rows stay where they are as long as the session.
namespace RaidTables {

const std::vector<Valley>& getBaseDicList();
const std::vector<Patrol>& getCapturePatrolTypeDisList();
// The best patrol that the player's VIP level opens. The player chooses by himself: only other screens ask.
const Patrol& getMaxPatrolDicRow();

// By rising id: all strongholds, those of a valley, and those that open behind one.
const std::vector<Stronghold>& getStrongholds();
std::vector<const Stronghold*> getStrongHoldListByBaseId(int valley);
std::vector<const Stronghold*> getStrongholdsAfter(int id);
// nullptr when there is none.
const Stronghold* getCaptureRowDicById(int id);

} // namespace RaidTables
