#pragma once

#include "engine/base/geometry.h"
#include "game/common/price.h"

#include <optional>
#include <string>
#include <vector>

// What the tables say of the practice rooms: their grades, what the next one costs, and the pills.
namespace RoomRules {

// A grade, 1 white to 5 orange.
struct Grade {
    std::string siteName;
    // The frame of such a room.
    std::string image;
    Color color;
    // What raises it to the next; nothing for the highest.
    std::optional<Price> growths;
};
Grade getPracticeDic(int siteKey);
// What a partner learns in a room of that grade in so many minutes.
double getExpChangesByTimes(int siteKey, int minutes);

// How many rooms there can be.
int getExerciseRoomMax();
// What the next room takes, for a player who has so many; nothing when there is no other. Some cost nothing.
struct Offer {
    int vipLevel = 0;
    Price price;
};
std::optional<Offer> getVIPUnlock(int rooms);

// The pills that partners can be fed, the smallest first, and what one of them teaches.
std::vector<int> getInitMedicionList();
double getExpOf(int pill);
bool hasPill();

} // namespace RoomRules
