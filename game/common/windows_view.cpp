/*
 * Builds a window frame out of sprites and lets a subclass show, swap or move them. The title,
 * ornaments, corners and inner panel are children of the frame and follow it; the close button and
 * tabs are children of the view and read the frame's position once, when they are added. Each tab
 * is a pair of buttons, one for each state, and choose() shows one of the two before it calls
 * onTab().
 */
#include "game/common/windows_view.h"

#include "engine/engine.h"
#include "game/session/config.h"
#include "game/stage/display.h"
#include "game/text/game_color.h"

static constexpr float TAB_COLUMN = 140, TAB_STEP = 100, TAB_TOP = 40, TAB_OVERLAP = 10, TAB_LETTERS = 24;
static constexpr float CORNER_MARGIN = 4, TITLE_DROP = 55, ORNAMENT_DROP = 40, ORNAMENT_ASIDE = 220;
static constexpr float GUILD_TITLE_DROP = 9, GUILD_BACKING_DROP = 60, GUILD_TITLE_HEIGHT = 20;
static constexpr Vec2 CLOSE_BACKING{-135, -33}, CLOSE{6, -22};

static Sprite* place(Node& parent, std::string_view picture, Vec2 anchor, Vec2 at) {
    // With no name the sprite stays without a picture, as the title does until one is set.
    auto* sprite = picture.empty() ? parent.add<Sprite>() : parent.add<Sprite>(picture);
    sprite->setAnchor(anchor.x, anchor.y);
    sprite->setPosition(at);
    return sprite;
}

// `tabWidth` reads `look`, not the parameter that was moved from, so `look` must stay declared
// before it.
WindowsView::WindowsView(std::string moduleName, Value config, Look given)
    : BaseView(std::move(moduleName), std::move(config)),
      look(std::move(given)),
      tabWidth(look.tabs.empty() ? 0 : TAB_COLUMN) {
    const auto [width, height] = look.size;
    // The view includes the tab column, the frame doesn't: with tabs, a look 790 wide gives a view
    // of 930.
    setSize({width + tabWidth, height});
    frame = add<NineSlice>("#common/common_kuang_di.png", look.size);
    frame->setAnchor(0, 0);
    // Frame and tabs are centred together, so a window with tabs has its frame 70 further left
    // than one without.
    frame->setPosition((CONFIG_SCREEN_ORIGINAL_WIDTH - width - tabWidth) / 2,
                       (CONFIG_SCREEN_ORIGINAL_HEIGHT - height) / 2);

    const Vec2 middle{width / 2, height / 2};
    // The width comes from the view, tab column included: 930 / 1.2 = 775 with tabs at the default
    // size, 790 / 1.2 = about 658 without.
    inside = frame->add<NineSlice>(look.insidePicture, Size{getSize().width / 1.2f, height / 1.5f});
    inside->setPosition(middle);
    inside->setVisible(false);
    if (!look.picture.empty()) frame->add<Sprite>(look.picture)->setPosition(middle);

    titleBacking = place(*frame, "#common/common_faguang.png", {0.5f, 0}, {middle.x, height - TITLE_DROP});
    for (int side : {0, 1}) {
        const float aside = side ? ORNAMENT_ASIDE : -ORNAMENT_ASIDE;
        // Each ornament is anchored at its outer edge, 220 from the middle, and reaches inwards;
        // the right one is the left one mirrored.
        ornaments[side] = place(*frame, "#common/common_zhuangshi.png", {side ? 1.f : 0.f, 0},
                                {middle.x + aside, height - ORNAMENT_DROP});
        ornaments[side]->setFlipped(side == 1);
    }
    title = place(*frame, {}, {0.5f, 0}, {middle.x, height - TITLE_DROP});
    for (int i = 0; i < 4; i++) {
        // 0 is upper left, 1 upper right, 2 lower left, 3 lower right. One picture serves for all
        // four, anchored at its outer corner and flipped to suit.
        const bool isRight = i % 2, isLow = i / 2;
        corners[i] = place(*frame, "#common/common_kuang_jiao.png", {isRight ? 1.f : 0.f, isLow ? 0.f : 1.f},
                           {isRight ? width - CORNER_MARGIN : CORNER_MARGIN,
                            isLow ? CORNER_MARGIN : height - CORNER_MARGIN});
        corners[i]->setFlipped(isRight, isLow);
    }
}

// --- Title, ornaments, panel

void WindowsView::setTitalImg(std::string_view picture, std::string_view backing, Vec2 shift) {
    // An empty name keeps the present picture and its visibility; a given one also brings the part
    // back after hideTitleBg().
    if (!picture.empty()) {
        title->setPicture(picture);
        title->setVisible(true);
    }
    if (!backing.empty()) {
        titleBacking->setPicture(backing);
        titleBacking->setVisible(true);
    }
    // Relative to where the title is now, so the shifts of several calls add up.
    title->setPosition(title->getPosition() + shift);
}

void WindowsView::hideTitleBg() {
    for (Sprite* part : {titleBacking, title, ornaments[0], ornaments[1]}) part->setVisible(false);
}

void WindowsView::showGuildTitle() {
    for (Sprite* ornament : ornaments) ornament->setVisible(false);
    title->setPicture("#Guild_add/zongmen_biaotizi.png");
    title->setPosition(title->getPosition().x, look.size.height - GUILD_TITLE_DROP);
    titleBacking->setPicture("#Guild_add/zongmen_biaoti.png");
    titleBacking->setPosition(title->getPosition().x, look.size.height - GUILD_BACKING_DROP);
    // Makes room for the title above the frame. Each call adds the height again, and setMiddle()
    // reads this size, so it has to come afterwards.
    setSize({getSize().width, getSize().height + GUILD_TITLE_HEIGHT});
}

void WindowsView::showCorner(bool shown) {
    for (Sprite* corner : corners) corner->setVisible(shown);
}

void WindowsView::showInsideBg(Size size, Vec2 shift, std::string_view picture) {
    // Only the width is tested. Without a size the panel isn't centred again, and repeated shifts
    // add up.
    if (size.width) {
        inside->setSize(size);
        inside->setPosition(look.size.width / 2, look.size.height / 2);
    }
    inside->setPosition(inside->getPosition() + shift);
    if (!picture.empty()) inside->setPicture(picture);
    inside->setVisible(true);
}

void WindowsView::setMiddle() {
    const Size screen = engine().stage.getSize(), size = getSize();
    // The frame gives up its own offset, because the view itself is now placed. The close button
    // and tabs are positioned from the frame, so they must be added after this.
    frame->setPosition(0, 0);
    setPosition((screen.width - size.width) / 2, (screen.height - size.height) / 2);
}

void WindowsView::addCloseBtn() {
    const Vec2 corner = frame->getPosition() + Vec2{look.size.width, look.size.height};
    auto* backing = place(*this, "#common/common_anniu_guanbi1.png", {0, 0}, corner + CLOSE_BACKING);
    // A child of the backing, so CLOSE is measured from there. showClose() needs this button and
    // may be called only after it exists.
    closeButton = backing->add<Button>("#common/common_anniu_guanbi2.png");
    closeButton->setName("btnClose");
    closeButton->setAnchor(0, 0);
    closeButton->setPosition(CLOSE);
    closeButton->setTouchHandlers({.ended = [this] { close(); }});
}

// --- Tabs

static bool isPicture(const std::string& label) {
    return label.ends_with(".png") || label.ends_with(".jpg");
}

Button* WindowsView::addTabButton(const std::string& label, int number, bool chosen) {
    auto* button =
        add<Button>(chosen ? "#common/common_yeqian_xuanzhong.png" : "#common/common_yeqian_zhengchang.png");
    const Vec2 corner = frame->getPosition() + Vec2{look.size.width, look.size.height};
    button->setAnchor(0, 0);
    // The lower edge of tab 1 lies 100 + 40 = 140 below the frame's top, that of tab 2 at 240. The
    // overlap tucks the tab's left edge over the frame.
    button->setPosition(corner - Vec2{TAB_OVERLAP, TAB_STEP * static_cast<float>(number) + TAB_TOP});
    const Size size = button->getSize();
    if (isPicture(label)) {
        // A tab that isn't chosen has a picture of its own, if there is one.
        Frame own = chosen ? Frame() : engine().pictures.find(label.substr(0, label.size() - 4) + "2.png");
        auto* picture = own.texture ? button->add<Sprite>(std::move(own)) : button->add<Sprite>(label);
        picture->setPosition(size.width / 2 - (chosen ? 0 : 5), size.height / 2);
    } else {
        Text& words = button->getTitle();
        TextStyle style = words.getStyle();
        style.size = TAB_LETTERS;
        style.outlineWidth = 0;
        words.setStyle(style);
        words.setText(label);
        words.setColor(HEX2RGB(chosen ? look.chosenColor : look.otherColor));
    }
    // Every button gets its point now, hidden, because setTabRedVisible() expects to find one.
    display::addRedPoint(*button, {size.width - (chosen ? 5 : 12), size.height - 8})->setVisible(false);
    return button;
}

void WindowsView::addTab(int chosen) {
    for (const std::string& label : look.tabs) {
        const int number = static_cast<int>(tabs.size()) + 1;
        auto* other = addTabButton(label, number, false);
        other->setName("tab" + std::to_string(number));
        // Only the unchosen button reacts; a tap on the chosen one doesn't choose it again.
        other->setTouchHandlers({.ended = [this, number] { choose(number); }});
        tabs.push_back({other, addTabButton(label, number, true)});
    }
    // Without tabs nothing is chosen: getTab() stays 0 and onTab() isn't called.
    if (!tabs.empty()) choose(chosen);
}

void WindowsView::choose(int tab) {
    chosenTab = tab;
    for (int i = 1; auto& [other, chosen] : tabs) {
        chosen->setVisible(i == tab);
        // The increment belongs in this second comparison, so that both buttons of a pair are
        // compared with the same number.
        other->setVisible(i++ != tab);
    }
    // A number outside the tabs shows them all as unchosen and isn't reported. When called from a
    // constructor, this reaches the onTab() of the class under construction, not one derived
    // further, so the members it uses must be ready by then.
    if (tab >= 1 && tab <= static_cast<int>(tabs.size())) onTab(tab);
}

void WindowsView::setTabRedVisible(int tab, bool visible) {
    auto& [other, chosen] = tabs.at(static_cast<size_t>(tab - 1));
    // Both buttons of the pair, so that the point stays right when the choice changes.
    for (Button* button : {other, chosen}) button->find("red")->setVisible(visible);
}

void WindowsView::setTabEnabled(int tab, bool enabled) {
    auto& [other, chosen] = tabs.at(static_cast<size_t>(tab - 1));
    for (Button* button : {other, chosen}) display::setBtnEnabled(*button, enabled);
}
