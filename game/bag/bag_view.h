#pragma once

#include "game/common/tabs.h"
#include "game/items/model_prop.h"
#include "game/stage/base_view.h"

class PropItem;

// The bag: what the player carries, by kind, and what can be done with the chosen stack.
class BagView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.bag.BagView";
    explicit BagView(Value config = {});

protected:
    void onEnter() override;

private:
    void openTab();
    void refresh();
    void showItems();
    void choose(int place, Node& cell);
    void mark(Node& cell);
    void showDetails();
    void showWays(const ModelProp::Entry& chosen);

    Tabs tabs;
    std::vector<ModelProp::Entry> entries;
    // Which of them is shown in full.
    int place = 0;
    PropItem* shown = nullptr;
    Weak<Node> frame;
    bool isFilled = false;
};
