#include "game/friends/add_friend_panel.h"

#include "engine/widgets/input.h"
#include "game/friends/model_friend.h"
#include "game/stage/alert_view.h"
#include "game/text/forbidden_word.h"
#include "game/text/texts.h"

AddFriendPanel::AddFriendPanel(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("addFriend");
    getWidget<Input>("nameLabel").setEndHandler([this] { tidy(); });
    setHandle("btnAdd", [this] { apply(); });
    setHandle("btnCanel", [this] { close(); });
}

// Names are six characters long at the most; a letter is two thirds of one.
void AddFriendPanel::tidy() {
    constexpr double LONGEST = 6, LETTER = 2.0 / 3;
    auto& field = getWidget<Input>("nameLabel");
    std::string name = ForbiddenWord(field.getText());
    if (findStrLen(name, LETTER) > LONGEST) {
        name = subChina(name, 0, LONGEST, LETTER);
        AlertView::showMessage("不能超过6个汉字");
    }
    field.setText(name);
}

void AddFriendPanel::apply() {
    const std::string name = getWidget<Input>("nameLabel").getText();
    if (name.empty() || name == " ") return AlertView::showMessage("名字不能为空");
    model<ModelFriend>().applyFriend(0, name);
    close();
}
