#pragma once

#include "game/stage/base_view.h"

// What a sweep has brought, one time after the other, with a stamp at the end.
class Sweep : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.Sweep";
    // Takes "results", an award text for each time.
    explicit Sweep(Value config);

protected:
    void onCleanup() override;

private:
    void makeRoom(const Value& results);
    void showRound(Cell& cell, const Value& awards, int number);
    void complete();

    // How many rounds have had their turn.
    int passed = 0;
};
