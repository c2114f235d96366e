#pragma once

#include <optional>

// The red point over the valley's door: work that waits there, or friends who call for help.
class RaidRedPoint {
public:
    // Works out whether there is any, and lights it. After a visit to the valley a friend's need isn't
    // remembered: the player has just seen it.
    void initRedPoint(bool isAfterVisit = false);
    // The same every now and then: what was last heard of the friends serves once more.
    void resetRedPoint();

private:
    std::optional<bool> friendsNeed;
};
