#pragma once

#include "game/trials/daily/dailychallenger_item.h"

#include <vector>

// The three bosses of the daily challenge: one stands in front, the others beside him. A drag turns them, and
// whoever is nearest then comes to the front; so does whoever is tapped.
class BossCarousel : public Node {
public:
    explicit BossCarousel(Size room);
    // Who stands in front; nobody while they turn.
    const DailychallengerItem* getFront() const;

private:
    float offsetOf(size_t cell) const;
    void arrange();
    void release(const Touch& touch);
    void turnTo(float to);
    void rest();

    std::vector<DailychallengerItem*> cells;
    // How many places they have turned to the right, and how many when the finger came down.
    float turned = 0, begun = 0;
    bool isDragged = false;
    ActionHandle turning;
};
