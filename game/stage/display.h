#pragma once

#include "engine/scene/sprite.h"
#include "engine/widgets/widget.h"

#include <memory>
#include <string_view>

// How views dress what they show. display::setBtnEnabled(button, false) reads the same everywhere, also in
// views that have an operation of that name.
namespace display {

// Lets a panel fade as a whole: everything in it that holds something is fully opaque, and the panel's
// opacity counts for all.
void setOpacity(Node& node, float opacity = 255);
// Gives every text below a node the game's dark outline.
void setAllLabel(Node& node);

// Whether a button can be pressed. One that can't is grey, with the widgets on it, and no effect plays there;
// plain sprites on it, such as red dots, keep their colours.
void setBtnEnabled(Widget& button, bool enabled = false);
// Greys a widget and the pictures that stand on it. ShaderUtil::doGrays greys everything below, too.
void doGrays(Widget& widget);

// A row of stars from the lower left corner on.
std::shared_ptr<Node> getStar(int count, float gap = 0,
                              std::string_view picture = "#common/common_icon_xiaoxingxing.png",
                              Size star = {25, 25});
// The red point on a button behind which something waits.
Sprite* addRedPoint(Node& button, Vec2 place);

// Lets a scene fill a view, whatever the screen's shape: what is too wide or too high is cut off.
void cover(Node& scene, const Node& view);
// Wide and tall screens have room beside a centred view. These move a control out to the screen's edge: left
// or down with -1, right or up with 1.
void fitTargetScreen(Node& node, const Node& view, int side);
void fitTargetYScreen(Node& node, const Node& view, int side);

} // namespace display
