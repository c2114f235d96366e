#pragma once

#include "game/stage/base_view.h"

// The privacy statement for those who register, to be read and closed.
class UserServiceProtocolView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.login.UserServiceProtocolView";
    explicit UserServiceProtocolView(Value config = {}) : BaseView(moduleName, std::move(config)) {
        loadLayout("login_protocol");
        setHandle("btnClose", [this] { close(); });
    }
};
