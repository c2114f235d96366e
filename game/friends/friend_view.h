#pragma once

#include "game/common/tabs.h"
#include "game/friends/model_friend.h"
#include "game/stage/base_view.h"

// The player's friends, who would like to be one, what presents have come, and whom he doesn't want to hear
// of.
class FriendView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.friend.FriendView";
    explicit FriendView(Value config = {});

private:
    enum Tab { Friends = 1, Applys, Diary, BlackList };
    void refresh();
    static void showFriend(Cell& cell, const Friend& one);
    static void showApply(Cell& cell, const Friend& one);
    static void showHandsel(Cell& cell, const Handsel& gift);
    static void showBlack(Cell& cell, const Friend& one);

    Tabs tabs;
};
