#pragma once

#include "game/stage/base_view.h"

// Lets the player pick a game server: the one played last, the recommended one, and all of them.
class ServerListView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.login.ServerListView";
    // Triggered on the view's events with "data", the chosen server's record, or without it by the back
    // button. Whoever opened the view closes it after a choice.
    static constexpr News SELECTED_GAME_SERVER{"SELECTED_GAME_SERVER"};

    // Takes "list", the login centre's servers, and "history", the record chosen last, if any.
    explicit ServerListView(Value config);

private:
    void showServer(Cell& cell, const Value& server);
};
