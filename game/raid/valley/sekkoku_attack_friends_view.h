#pragma once

#include "game/stage/base_view.h"

struct RaidFriend;

// The player's friends and how their valleys stand, those who need help first.
class SekkokuAttackFriendsView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackFriendsView";
    explicit SekkokuAttackFriendsView(Value config = {});

private:
    void showFriends();
    void showFriend(Cell& row, const RaidFriend& one);
};
