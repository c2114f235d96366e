#include "game/account/server_list_view.h"

#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "game/text/game_color.h"

#include <algorithm>

static constexpr Size ITEM{301, 79};
static constexpr int COLUMNS = 3;
static constexpr float BETWEEN_COLUMNS = 14, BETWEEN_ROWS = 20;
static constexpr Color OPEN{255, 232, 120, 255}, CLOSED{150, 150, 150, 255};

// One server, with its name at the left and how it is at the right.
class ServerListItem : public Button {
public:
    explicit ServerListItem(const Value& server)
        : Button(server["serverStatus"].isYes() ? "#login/server_open.png" : "#login/server_closed.png") {
        const bool open = server["serverStatus"].isYes();
        setSize(ITEM);
        setName(server["serverName"].text());
        write(server["serverName"].text(), 0, 22, open);
        write(open ? "正常" : "维护", 1, ITEM.width - 22, open);
    }

private:
    void write(const std::string& text, float side, float x, bool open) {
        auto* label = add<Text>(text);
        TextStyle style = Text::PLAIN;
        style.size = 28;
        label->setStyle(style);
        label->setColor(open ? OPEN : CLOSED);
        label->setAnchor(side, 0.5f);
        label->setPosition(x, ITEM.height / 2);
    }
};

ServerListView::ServerListView(Value given) : BaseView(moduleName, std::move(given)) {
    manners.keepsPictures = true;
    loadSheet("login0");
    loadLayout("login_servers");
    setHandle("btnBack", [this] {
        events.trigger(SELECTED_GAME_SERVER, Record());
        close();
    });

    const Value list = config["list"], history = config["history"]["serverName"];
    if (!list.empty()) addItem(getWidget("boxAdvice"), {}, list[0]);

    auto& all = getWidget<ScrollView>("scrollAll");
    const int rows = (static_cast<int>(list.size()) + COLUMNS - 1) / COLUMNS;
    all.setContentSize({all.getSize().width, rows * (ITEM.height + BETWEEN_ROWS) - BETWEEN_ROWS});
    float x = 0, y = all.getContent().getSize().height - ITEM.height;
    for (const Value& server : list.items()) {
        if (!history.isNothing() && server["serverName"] == history)
            addItem(getWidget("boxRecent"), {}, server);
        addItem(all.getContent(), {x, y}, server);
        x += ITEM.width + BETWEEN_COLUMNS;
        if (x + ITEM.width > all.getSize().width) x = 0, y -= ITEM.height + BETWEEN_ROWS;
    }
}

void ServerListView::addItem(Node& parent, Vec2 corner, const Value& server) {
    auto* item = parent.add<ServerListItem>(server);
    item->setAnchor(0, 0);
    item->setPosition(corner);
    addWidgetTouchEventListener(*item, [this, server] {
        events.trigger(SELECTED_GAME_SERVER, Record{{"data", server}});
    });
}
