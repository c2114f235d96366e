/*
 * Builds one row per role from the "roles" list it is given, and takes the server's name from the
 * global configuration instead.
 */
#include "game/account/roles_view.h"

#include "engine/widgets/list_view.h"
#include "engine/widgets/text.h"
#include "game/start/config.h"

static constexpr Size ROW{420, 64};

RolesView::RolesView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("login_roles");
    setHandle("btnClose", [this] { close(); });
    getWidget<Text>("labelServer").setText(::config().SERVER_CONFIG["serverName"].text());

    const Value roles = config["roles"];
    getWidget("labelNone").setVisible(roles.empty());
    // The builder holds the list by value, so rows can be made after the constructor has returned.
    getWidget<ListView>("list").setItems(static_cast<int>(roles.size()), ROW, [roles](int i) {
        auto row = std::make_shared<Widget>("#common/row.png");
        row->setSize(ROW);
        // The second number is a share of the width: 0.3 centres the name at 126 of 420.
        for (auto& [text, x] :
             {std::pair(roles[i]["name"].text(), 0.3f), std::pair(roles[i]["level"].text() + "级", 0.8f)}) {
            auto* label = row->add<Text>(text);
            label->setAnchor(0.5f, 0.5f);
            label->setPosition(ROW.width * x, ROW.height / 2);
        }
        return row;
    });
}
