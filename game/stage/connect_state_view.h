#pragma once

#include "game/stage/base_view.h"

// The turning sign that the client is connecting. The mask behind it lets no touch through.
class ConnectStateView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.ConnectStateView";
    explicit ConnectStateView(Value config = {});
};

// Shows and hides the one sign. Showing it twice shows one; hiding it twice is fine.
void showConnectState();
void hideConnectState();
