#pragma once

#include "game/common/price.h"
#include "game/link/model.h"

// The two shops that change their goods: the town's, and the hidden families' for merit.
class ModelRefreshShop : public Model {
public:
    // Watches what is bought and changed there.
    ModelRefreshShop();

    // The item that has a shop's goods changed, as its table row; how many of them the player has; and what
    // it costs without one.
    static Value getToken(int mallType);
    static int getTokens(int mallType);
    Price getRefreshPrice(int mallType) const;

    // Says whether the town's shop deserves a visit: a token waits, and enough diamonds to spend.
    void refreshMainsceneShopstate();
};
