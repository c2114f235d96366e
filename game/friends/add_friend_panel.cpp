/*
 * Sends an application to a player by name. The text is masked and tidied when editing ends; the
 * button and the return key both lead to apply(), which turns an empty name away and otherwise
 * sends and closes.
 */
#include "game/friends/add_friend_panel.h"

#include "game/common/written.h"
#include "game/friends/model_friend.h"
#include "game/stage/alert_view.h"
#include "game/text/forbidden_word.h"

static constexpr int LONGEST_NAME = 6;

AddFriendPanel::AddFriendPanel(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("addFriend");
    auto& name = getWidget<Input>("nameLabel");
    // What is masked may have room again.
    name.setEndHandler([&name] {
        name.setText(ForbiddenWord(name.getText()));
        tidyText(name, LONGEST_NAME);
    });
    name.setReturnHandler([this] { apply(); });
    setHandle("btnAdd", [this] { apply(); });
    setHandle("btnCanel", [this] { close(); });
}

void AddFriendPanel::apply() {
    const std::string name = getWidget<Input>("nameLabel").getText();
    if (name.empty() || name == " ") return AlertView::showMessage("名字不能为空");
    // No key is known here, so 0 goes along with the name.
    model<ModelFriend>().applyFriend(0, name);
    close();
}
