#pragma once

#include "game/link/model.h"

// What waits for the player behind the sect's four buildings. It follows the models behind them by itself,
// and tells the town.
class SectMarks : public Model {
public:
    SectMarks();
    static constexpr News CHANGED{"CHANGED"};

    bool bosses = false, hall = false, sacrifice = false, shop = false;
    void refresh();
};
