#pragma once

#include "game/friends/model_friend.h"
#include "game/stage/base_view.h"

// The card of another player, with what can be done about him.
class FriendOptionPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.friend.FriendOptionPanel";
    // Friends can be left, others become friends. What the chat knows of somebody is less.
    enum class From { Friends, Chat };
    static void show(const Friend& who, From from);
    FriendOptionPanel(const Friend& who, From from);

private:
    void describe(const Friend& who);
};
