#pragma once

#include "engine/base/value.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// What the dungeons know of their points. Their room offers it (game/session/rooms.h).
struct DungeonPoints {
    struct Point {
        // How often it can still be fought today, and how often a day allows: 0 for no limit.
        int fights = 0, limits = 0;
    };
    // The last point that was cleared.
    std::function<int()> last;
    // Nothing for a point that the player doesn't know of.
    std::function<std::optional<Point>(int point)> find;
    // Opens the window in which a point is challenged.
    std::function<void(int point)> challenge;
};

// A place where a thing can be had, as the thing's table row names it: "1:2-14,13-101#5#3" is two points of
// the dungeons, the hidden families and the town's shop. Which number is which place stands in source.cpp.
struct Source {
    // "主城商店", "第2章 山道"; for a point what it is one of, "普通副本"; its picture; and why one would go
    // there. For a point also a look at its chapter.
    std::string name, kind, picture, detail, scene;
    // Where it leads. A point of the dungeons has its chapter and its number as well.
    int module = 0, chapter = 0, point = 0;

    // All of a thing, in the order of its row.
    static std::vector<Source> of(const Value& row);
    // Where a team gains experience, as a table row would name it: first the last point that it has beaten
    // and may fight as often as it likes.
    static std::string ofExperience();

    // Whether the player can go there.
    bool isOpen() const;
    // How often a point can still be fought today: "3/5", "不限"; empty for other places. Red when it's over.
    struct Rest {
        std::string text{};
        bool isOver = false;
    };
    Rest getRest() const;
    // Goes there, or says what it takes. A point opens above everything; for other places `leave` closes what
    // lies over the town.
    void go(const std::function<void()>& leave) const;
};
