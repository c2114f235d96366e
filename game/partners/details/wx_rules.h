#pragma once

#include "game/stage/base_view.h"

// Which of the five elements overcomes which. The next touch anywhere closes it.
class WXRules : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.common.WXRules";
    static void show() { popup<WXRules>(); }

    explicit WXRules(Value config) : BaseView(moduleName, std::move(config)) {
        loadLayout("elements");
        setHandle("touch", [this] { close(); });
    }
};
