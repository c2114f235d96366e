#pragma once

#include "game/stage/base_view.h"

// Asks somebody to be a friend whose name the player knows.
class AddFriendPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.friend.AddFriendPanel";
    explicit AddFriendPanel(Value config = {});

private:
    void apply();
};
