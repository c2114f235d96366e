#pragma once

#include "engine/scene/node.h"
#include "game/destiny/model_destiny.h"

#include <functional>
#include <vector>

class DestinyCircleCell;
class Sprite;

// One destiny: whom it is about, its name, and its stars, which are made when it is first looked at.
class DestinyMainCell : public Node {
public:
    static constexpr Size SIZE{1080, 720};
    explicit DestinyMainCell(const Destiny& destiny);

    // The map turns to this page, and away from it; its stars are seen while the map rests on it.
    void loadingStars();
    void leave();
    void setCircleCellEnable(bool on);
    // A star has been lit, here or elsewhere.
    void update();

private:
    void addStar();
    void showRod(size_t place);

    const Destiny& destiny;
    Sprite* icon;
    Node* chart;
    std::vector<DestinyCircleCell*> stars;
    // Each runs from a star to the next.
    std::vector<Sprite*> rods;
    ActionHandle building;
};

// All destinies side by side. The finger drags them, or turns to the next; one of them always comes to rest.
class DestinyMainCellMap : public Node {
public:
    // `moved` follows whenever another page is chosen, and when the map has come to rest.
    DestinyMainCellMap(int page, std::function<void()> moved);

    int getPage() const { return page; }
    bool has(int other) const;
    // Turns that many pages further, if the map rests.
    void turn(int by);
    void upateAfterLighted();

private:
    void addPage();
    void release(const Touch& touch);
    void glide(Ease ease);
    void rest();

    const std::function<void()> moved;
    int page;
    Node* strip;
    std::vector<DestinyMainCell*> cells;
    ActionHandle building;
    bool isResting = false;
};
