#include "game/items/source_cell.h"

#include "engine/widgets/text.h"
#include "game/text/game_color.h"

void SourceCell::show(const Source& shown, const std::function<void()>& leave) {
    source = shown;
    setPicture("icon", source.picture);
    rest = dynamic_cast<Text*>(findWidget("labelRest"));
    setText("labelName", source.point && rest ? source.kind : source.name);
    setText("btnGo", source.point ? "点击获取" : "点击前往");
    listen({Event::SWEEP_BACK, Event::RECOVER_SUCCESS, Event::FIGHT_END, Event::COPY_DATA_BACK},
           [this] { refresh(); });
    refresh();

    auto go = [this, leave] {
        if (source.isOpen() || !source.point) source.go(leave);
    };
    setHandle("btnGo", go);
    setHandle(go);
}

// Why one would go there; for a point how often that is possible today.
void SourceCell::refresh() {
    constexpr Color NO_MORE{234, 18, 18}, MORE{239, 234, 127};
    const bool isOpen = source.isOpen();
    const auto [fights, isOver] = source.getRest();
    // Beside a partner a room invites before it is open: a tap says when that will be.
    const bool invites = isOpen || (!source.point && !rest);
    setVisible("btnGo", invites);
    setVisible("labelClosed", !invites);
    std::string detail = source.detail;
    if (source.point) detail = rest ? source.name : isOpen ? fights : "";
    setText("labelDetail", detail);
    getWidget("labelDetail").setColor(isOver && !rest ? NO_MORE : HEX2RGB(color::_e5d996));
    if (rest) {
        rest->setText(source.point && isOpen ? "(" + fights + ")" : "");
        rest->setColor(isOver ? NO_MORE : MORE);
    }
    // A name without a second line stands in the middle.
    Widget& name = getWidget("labelName");
    if (!nameHeight) nameHeight = name.getPosition().y;
    name.setPosition(name.getPosition().x,
                     detail.empty() ? name.getParent()->getSize().height / 2 : *nameHeight);
}
