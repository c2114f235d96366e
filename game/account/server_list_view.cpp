/*
 * Shows one list of server records in three ways, the whole, its first entry and the one played
 * last, and draws them all through showServer. A pick goes out as an event with the server's
 * record; going back sends an empty record.
 */
#include "game/account/server_list_view.h"

#include "engine/widgets/text.h"

static constexpr Color OPEN{255, 232, 120, 255}, CLOSED{150, 150, 150, 255};

ServerListView::ServerListView(Value given) : BaseView(moduleName, std::move(given)) {
    manners.keepsPictures = true;
    loadSheet("login0");
    loadLayout("login_servers");
    setHandle("btnBack", [this] {
        events.trigger(SELECTED_GAME_SERVER, Record());
        close();
    });

    // Only the name is used from the history: the record comes from the given list, so its state
    // is the one listed there, and a server no longer listed leaves the recent list empty.
    const Value list = config["list"], recent = list.find("serverName", config["history"]["serverName"]);
    const auto show = [this](Cell& cell, const Value& server) { showServer(cell, server); };
    fillList("listAll", list, show);
    fillList("listAdvice", list.empty() ? List{} : List{list[0]}, show);
    fillList("listRecent", recent.isNothing() ? List{} : List{recent}, show);
}

// A server with its name at the left and how it is at the right.
void ServerListView::showServer(Cell& cell, const Value& server) {
    const bool isOpen = server["serverStatus"].isYes();
    cell.setName(server["serverName"].text());
    cell.setPicture("btnServer", isOpen ? "#login/server_open.png" : "#login/server_closed.png");
    cell.setText("labelName", server["serverName"]);
    cell.setText("labelState", isOpen ? "正常" : "维护");
    for (const char* label : {"labelName", "labelState"})
        cell.getWidget(label).setColor(isOpen ? OPEN : CLOSED);
    // Closed servers can be picked too; the record sent tells their status.
    cell.setHandle("btnServer", [this, server] {
        events.trigger(SELECTED_GAME_SERVER, Record{{"data", server}});
    });
}
