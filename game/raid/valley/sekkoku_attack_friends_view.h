#pragma once

#include "game/raid/capture.h"
#include "game/stage/base_view.h"

#include <optional>
#include <vector>

// The player's friends and how their valleys stand, those who need help first.
class SekkokuAttackFriendsView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackFriendsView";
    explicit SekkokuAttackFriendsView(Value config = {});

private:
    void showFriends();
    void showFriend(Cell& row, const RaidFriend& one);

    // What the list says. It is asked for again and again, and a finger may be on its way.
    std::optional<std::vector<RaidFriend>> shown;
};
