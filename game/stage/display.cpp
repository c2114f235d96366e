/*
 * Changes the look and place of nodes that exist already, and builds star rows and red points. The
 * greying functions go through ShaderUtil, while setOpacity and setAllLabel walk the tree below a
 * node by recursion. cover and the two fit functions work from the sizes and positions of the
 * moment, so these have to be final before the call.
 */
#include "game/stage/display.h"

#include "engine/motion/frame_animation.h"
#include "engine/scene/label.h"
#include "engine/widgets/text.h"
#include "game/stage/shader_util.h"

#include <algorithm>

static constexpr Color OUTLINE{18, 16, 15, 200};
static constexpr float OUTLINE_WIDTH = 2;

void display::setOpacity(Node& node, float opacity) {
    node.setCascadeOpacity(true);
    for (auto& child : node.getChildren()) {
        child->setCascadeOpacity(true);
        // Without an opacity the call sets 255 on each inner node that has children; childless
        // nodes keep their own value.
        if (!child->getChildren().empty()) setOpacity(*child);
    }
    node.setOpacity(opacity);
}

template <class T>
static void outline(Node& node) {
    auto* text = dynamic_cast<T*>(&node);
    if (!text) return;
    // Starts from the present style, so that everything but the outline stays as it was.
    TextStyle style = text->getStyle();
    style.outline = OUTLINE;
    style.outlineWidth = OUTLINE_WIDTH;
    text->setStyle(style);
}

void display::setAllLabel(Node& node) {
    for (auto& child : node.getChildren()) {
        outline<Text>(*child);
        outline<Label>(*child);
        setAllLabel(*child);
    }
}

// Grey letters are darker, too: white ones would look as before.
static void doGray(Drawable& drawn) {
    if (dynamic_cast<Text*>(&drawn))
        ShaderUtil::doGray(drawn, 0.24f, 0.47f, 0.09f);
    else
        ShaderUtil::doGray(drawn);
}

void display::setBtnEnabled(Widget& button, bool enabled) {
    button.setTouchEnabled(enabled);
    auto dress = enabled ? ShaderUtil::undoGray : doGray;
    dress(button);
    for (auto& child : button.getChildren()) {
        if (auto* widget = dynamic_cast<Widget*>(child.get())) dress(*widget);
        // Enabling shows each animation directly on the button, even one that was hidden before
        // for another reason.
        if (dynamic_cast<FrameAnimation*>(child.get())) child->setVisible(enabled);
    }
}

void display::doGrays(Widget& widget) {
    ShaderUtil::doGray(widget);
    for (auto& child : widget.getChildren())
        if (auto* sprite = dynamic_cast<Sprite*>(child.get())) ShaderUtil::doGray(*sprite);
}

std::shared_ptr<Node> display::getStar(int count, float gap, std::string_view picture, Size star) {
    auto row = std::make_shared<Node>();
    for (int i = 0; i < count; i++) {
        auto* shown = row->add<Sprite>(picture);
        shown->setSize(star);
        shown->setAnchor(0, 0);
        // With stars 25 wide and a gap of 5 the third one stands at 60.
        shown->setPosition(static_cast<float>(i) * (star.width + gap), 0);
    }
    return row;
}

Sprite* display::addRedPoint(Node& button, Vec2 place) {
    constexpr Size SIZE{30, 30};
    auto* point = button.add<Sprite>("#common/zhujiemian_tu_tixing2.png");
    point->setName("red");
    point->setSize(SIZE);
    point->setPosition(place);
    return point;
}

void display::cover(Node& scene, const Node& view) {
    const Size room = view.getSize(), size = scene.getSize();
    scene.setPosition(room.width / 2, room.height / 2);
    // The larger ratio fills both directions: a scene of 800 x 600 in a view of 1000 x 600 is
    // scaled by 1.25 and becomes 750 high. The scene's size must not be 0.
    scene.setScale(std::max(room.width / size.width, room.height / size.height));
}

// A centred view's position is the width of the room beside it: with the view at x 100, side -1
// moves the node 100 to the left. The shift is added to the present position, so a second call
// moves the node again.
void display::fitTargetScreen(Node& node, const Node& view, int side) {
    node.setPosition(node.getPosition() + Vec2{view.getPosition().x * static_cast<float>(side), 0});
}

void display::fitTargetYScreen(Node& node, const Node& view, int side) {
    node.setPosition(node.getPosition() + Vec2{0, view.getPosition().y * static_cast<float>(side)});
}
