#pragma once

#include "game/common/tabs.h"
#include "game/stage/base_view.h"

class XinfaRecoverPanel;

// The arts: those that partners carry, the others, the pieces of new ones, and the furnace that takes grown
// ones back to their beginning.
class XinfaView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.XinfaView";
    explicit XinfaView(Value config = {});

private:
    enum Tab { USED = 1, UNUSED, PIECES, RECOVER };
    void onTabSelected(int tab);
    void updateList();
    void showRed();

    Tabs tabs;
    XinfaRecoverPanel* panelRecover = nullptr;
};

// The frame for what arts give all partners. Nothing stands in it yet, so only other screens open it.
class XinfaAdditionView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.XinfaAdditionView";
    explicit XinfaAdditionView(Value config = {});
};
