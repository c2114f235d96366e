#pragma once

#include "game/common/price.h"
#include "game/link/model.h"

#include <set>

// What the player exchanges diamonds for: gold, stamina, energy and skill points. Each day allows only so
// many purchases of a resource, and the later ones cost more.
class ModelExchange : public Model {
public:
    ModelExchange();

    // Raised when a purchase begins or is over, and when the server has told how many were made.
    static constexpr News CHANGED{"CHANGED"};

    // One offer of the day for a resource: what the next purchase costs and brings, or several at once.
    struct Offer {
        int purchases = 0;
        Price price{};
        double amount = 0;

        bool operator==(const Offer&) const = default;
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

    // Buys a resource that often; the amounts come by push. One purchase at a time: what the next one costs
    // is only known when the last has been answered.
    void getMallSpecial_REQ(int resource, int buyCount = 1);
    bool isBuying(int resource) const { return underWay.contains(resource); }

private:
    void findOut() override;

    // What is being bought.
    std::set<int> underWay;
};
