#pragma once

#include "game/stage/base_view.h"

// Players whom the server recommends as friends: one after the other, or all at once.
class AddAllFriendPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.friend.AddAllFriendPanel";
    explicit AddAllFriendPanel(Value config = {});

private:
    void refresh();
};
