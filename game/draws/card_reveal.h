#pragma once

#include "engine/scene/node.h"
#include "game/draws/model_pop_card.h"

#include <functional>

class BigParner;
class PopCardAward;

// Turns up what was drawn, card by card; each partner first steps out of the light himself. It covers the
// screen, and the cards stay until it is removed.
class CardReveal : public Node {
public:
    // Waits so long before things are turned up, for as long as the door takes. `ended` follows when the last
    // card lies open.
    CardReveal(const std::vector<DrawnCard>& cards, double wait, std::function<void()> ended);

private:
    Vec2 placeOf(size_t card, size_t count) const;
    void turnUp(const DrawnCard& drawn, Vec2 place, double after);
    void present(const DrawnCard& drawn, Vec2 place);

    // The darkness around whoever is presented.
    Node* dark;
};
