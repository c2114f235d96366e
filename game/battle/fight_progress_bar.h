#pragma once

#include "engine/scene/label.h"
#include "engine/widgets/bar.h"
#include "game/battle/report.h"

#include <vector>

// All hit points of one side in the top bar: up to four bars over each other, which empty one by one. It
// stands by the middle of its left edge; the right side's fills from its right.
class FightProgressBar : public Node {
public:
    FightProgressBar(float width, Camp camp);

    // Shows the side's sums as they are now. What has been lost flashes and shrinks away.
    void refresh();

private:
    // The layer that is being emptied, counted from the bottom, and how full it is.
    struct Level {
        int layer = 0;
        float percent = 0;
    };
    Level getLevel() const;
    void flash(float from, float to);

    const Camp camp;
    // Everything that the right side mirrors.
    Node* bars;
    std::vector<Bar*> layers;
    Sprite *mask, *marker;
    Weak<Node> lost;
    Label *layerCount, *hitPoints;
};
