#include "game/common/long_text.h"

#include "engine/widgets/scroll_view.h"

// Wraps in that width, and takes the height that it needs.
static float wrap(RichText& text, float width) {
    text.setFixedSize({width, 0});
    const float height = text.getTextSize().height;
    text.setFixedSize({width, height});
    return height;
}

void showLongText(const LayoutOwner& view, std::string_view name, std::shared_ptr<RichText> text) {
    auto& scroll = view.getWidget<ScrollView>(name);
    const Size room = scroll.getSize();
    const float height = wrap(*text, room.width);
    scroll.getContent().removeChildren();
    scroll.setContentSize({room.width, std::max(height, room.height)});
    scroll.getContent().addChild(text)->setPosition(0, std::max(0.0f, room.height - height));
    scroll.scrollTo(0);
}

void growWithText(Cell& cell, std::string_view name, std::shared_ptr<RichText> text) {
    Widget& panel = cell.getWidget(name);
    Layout& layout = cell.getLayout();
    const Size before = panel.getSize();
    const float foot = panel.boundingBox().y;
    const float height = wrap(*text, before.width), more = std::max(0.0f, height - before.height);
    panel.removeChildren();
    panel.setSize({before.width, before.height + more});
    panel.addChild(text)->setPosition(0, before.height + more - height);
    if (more == 0) return;
    const Size size = layout.getSize();
    layout.setSize({size.width, size.height + more});
    cell.setSize(layout.getSize());
    for (auto& child : layout.getChildren()) {
        const Rect box = child->boundingBox();
        const bool isPanel = child.get() == &panel, isBelow = !isPanel && box.y + box.height <= foot;
        const float up = isPanel ? more * panel.getAnchor().y : isBelow ? 0 : more;
        child->setPosition(child->getPosition() + Vec2{0, up});
    }
}
