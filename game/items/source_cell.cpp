#include "game/items/source_cell.h"

#include "game/text/game_color.h"

void SourceCell::show(const Source& shown, const std::function<void()>& leave) {
    source = shown;
    setPicture("icon", source.picture);
    setText("labelName", source.name);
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
    const bool isOpen = source.isOpen();
    const Source::Rest rest = source.getRest();
    setVisible("btnGo", isOpen);
    setVisible("labelClosed", !isOpen);
    setVisible("labelDetail", isOpen || !source.point);
    setText("labelDetail", source.point ? "今日次数:" + rest.text : source.detail);
    getWidget("labelDetail").setColor(rest.isOver ? Color{234, 18, 18} : HEX2RGB(color::_e5d996));
    // A name without a second line stands in the middle.
    Widget& name = getWidget("labelName");
    if (!nameHeight) nameHeight = name.getPosition().y;
    const bool isAlone = source.point ? !isOpen : source.detail.empty();
    name.setPosition(name.getPosition().x, isAlone ? name.getParent()->getSize().height / 2 : *nameHeight);
}
