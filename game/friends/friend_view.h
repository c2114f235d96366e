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
    // In the order in which they stand.
    enum Tab { Friends = 1, Applys, Diary, BlackList };
    void refresh();
    template <class Entry>
    void show(const std::vector<Entry>& entries, void (*showEntry)(Cell&, const Entry&));
    static void showFriend(Cell& cell, const Friend& one);
    static void showApply(Cell& cell, const Friend& one);
    static void showHandsel(Cell& cell, const Handsel& gift);
    static void showBlack(Cell& cell, const Friend& one);

    Tabs tabs;
};
