#pragma once

#include "game/stage/base_view.h"

// Who waits on the entered server: the account's roles, or the news that there is none yet.
class RolesView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.login.RolesView";
    // Takes "roles", as the server lists them.
    explicit RolesView(Value config);
};
