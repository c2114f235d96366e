#pragma once

#include "game/link/model.h"

// What the player buys with diamonds: here amounts of resources, of which each day allows only so many.
class ModelMall : public Model {
public:
    // One offer of the day for a resource: what the next purchase costs and brings, or several at once.
    struct Offer {
        int purchases = 0;
        double price = 0, amount = 0;
    };
    // How often a resource was bought today, and how often the player's VIP level allows.
    int getBoughtToday(int resource) const;
    int getDayLimit(int resource) const;
    // Whether the day has a next purchase at all, at whatever VIP level.
    bool hasNext(int resource) const;
    // The next purchase; after the last one still the last.
    Offer getNext(int resource) const;
    // As many as can be bought at once, up to `most`.
    Offer getBatch(int resource, int most) const;

    // Buys a resource that often. The callback follows the answer, whatever it is; the amounts come by push.
    void getMallSpecial_REQ(int resource, int buyCount = 1, std::function<void()> callback = {});
};
