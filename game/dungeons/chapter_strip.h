#pragma once

#include "game/dungeons/copy_item.h"

#include <functional>
#include <map>
#include <vector>

// One chapter on the map: its country, the road, and the points that the player has reached.
class ChapterStrip : public Node {
public:
    static constexpr float HEIGHT = 720;
    ChapterStrip(const Dungeon& dungeon, int chapter, std::function<void(int point)> tapped);

    const int chapter;
    static float widthOf(int chapter);
    // Everything that has to be read before it can be seen.
    std::vector<std::string> pictures() const;

    // Brings everything up to date. Points appear a few at a time, so that no frame waits for them.
    void refresh();
    // Nothing where that point isn't on the map yet.
    CopyItem* find(int point) const;
    // Whether the clouds on its left border show.
    void showBorder(bool isInSight);

private:
    std::string country() const;
    bool isReached(const CopyPoint& point) const;
    void addMist();
    void drawRoad();
    void addSteps(const CopyPoint& from, const CopyPoint& to);
    void addNextPoint();

    const Dungeon& dungeon;
    std::function<void(int)> tapped;
    Node *road, *mist, *figures;
    std::map<int, CopyItem*> items;
    std::vector<int> missing;
    ActionHandle adding, fading;
    bool isBordered = false;
    int drawnTo = -1;
};
