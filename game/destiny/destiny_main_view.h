#pragma once

#include "game/stage/base_view.h"

class DestinyMainCellMap;

// The star map: every star lit makes all partners stronger, or brings something.
class DestinyMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.destiny.DestinyMainView";
    static void show();
    explicit DestinyMainView(Value config = {});

protected:
    void onCleanup() override;

private:
    void showReward();
    void showAdditions();
    void controlLightButton();
    void light();

    DestinyMainCellMap* map;
    // From the tap until a moment after the answer.
    bool isLighting = false;
};
