#pragma once

#include "game/arts/xinfa_grow_view.h"

#include <vector>

class PropItem;

// Raises an art a stage for pieces of itself and something else. What is missing leads to where that is had.
class XinfaStepGrowPanel : public XinfaGrowPanel {
public:
    static constexpr const char* moduleName = "game.views.xinfa.tabs.XinfaStepGrowPanel";
    explicit XinfaStepGrowPanel(XinfaGrowView& window);
    void refresh() override;

private:
    struct Need {
        Value row;
        double held = 0, count = 0;
        bool isMet() const { return held >= count; }
    };
    static std::vector<Need> needsOf(const Art& art);
    void showNeeds();
    void onOperate();

    std::vector<Need> needs;
};
