#pragma once

#include "game/common/tabs.h"
#include "game/stage/base_view.h"

// The goods of the town's shop sorted by what they are for, and bought in any number that it allows.
class BigStoreMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.bigstore.BigStoreMainView";
    explicit BigStoreMainView(Value config = {});

private:
    void showGoods();

    Tabs tabs;
};
