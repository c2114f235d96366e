#pragma once

#include "game/common/price.h"
#include "game/link/model.h"

// The two shops that change their goods: the town's, and the hidden families' for merit.
class ModelRefreshShop : public Model {
public:
    // Watches what is bought and changed there.
    ModelRefreshShop();

    // What has a shop's goods changed: one of a thing, and for whom has none of them the price.
    static Price getToken(int mallType);
    Price getRefreshPrice(int mallType) const;

    // Says whether the town's shop deserves a visit: a token waits, and enough diamonds to spend.
    void refreshMainsceneShopstate();
};
