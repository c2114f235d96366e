/*
 * Keeps a tree of nodes sorted by order and passes life and drawing down through it. A child added
 * to a running parent enters at once; detaching makes it exit, and removing also cleans it up
 * before it leaves. Drawing goes from visit, which works out the shown transform, colour and
 * opacity, to drawContent, which visits the children with them. Callbacks may change the tree
 * midway, so the walks for life and drawing go by index and check the bounds again at each step.
 */
#include "engine/scene/node.h"

#include "engine/base/error.h"
#include "engine/draw/renderer.h"
#include "engine/engine.h"

#include <algorithm>

Node::~Node() {
    // Whoever still holds a child keeps it, without a way back to this node.
    for (auto& child : children) child->parent = nullptr;
}

// --- The tree

Node* Node::addChild(std::shared_ptr<Node> child, int order) {
    // Detaching makes a running child exit first; otherwise enter would return early under the new
    // parent.
    if (child->parent) child->detach();
    Node* added = child.get();
    added->parent = this;
    added->order = order;
    // The order must be set by now, since the place is found by it.
    sortIn(std::move(child));
    if (running) added->enter();
    return added;
}

void Node::sortIn(std::shared_ptr<Node> child) {
    // The upper bound puts a newcomer behind its equals: order 1 added to 0, 1, 1, 2 lands just
    // before the 2.
    auto place = std::upper_bound(children.begin(), children.end(), child->order,
                                  [](int order, const auto& other) { return order < other->order; });
    children.insert(place, std::move(child));
}

void Node::setOrder(int to) {
    order = to;
    if (!parent) return;
    auto self = std::find_if(parent->children.begin(), parent->children.end(),
                             [this](const auto& child) { return child.get() == this; });
    // Holds the node while its entry is erased, as the parent may have the last reference.
    auto kept = *self;
    parent->children.erase(self);
    parent->sortIn(std::move(kept));
}

std::shared_ptr<Node> Node::leave() {
    if (!parent) return nullptr;
    auto self = std::find_if(parent->children.begin(), parent->children.end(),
                             [this](const auto& child) { return child.get() == this; });
    // This copy keeps the node alive past the erase, because its parent field is still written
    // afterwards.
    auto kept = *self;
    parent->children.erase(self);
    parent = nullptr;
    engine().stage.bury(kept);
    return kept;
}

void Node::remove() {
    if (!parent) return;
    // The node is still in its place while it says goodbye, so that what listens can look around. It may be
    // removed a second time by one of those listeners.
    if (running) exit();
    if (parent) cleanUp();
    if (parent) leave();
}

std::shared_ptr<Node> Node::detach() {
    // Without cleanUp the actions and the lifetime go on. If a listener takes the node out during
    // exit, the result is null.
    if (running) exit();
    return leave();
}

void Node::removeChildren() {
    while (!children.empty()) children.back()->remove();
}

Node* Node::find(std::string_view wanted) const {
    // A match deep inside an earlier child wins over a later direct child.
    for (auto& child : children) {
        if (child->name == wanted) return child.get();
        if (Node* found = child->find(wanted)) return found;
    }
    return nullptr;
}

// --- Place

Transform Node::toParent() const {
    float sx = scale.x, sy = scale.y;
    // Seen from the front, an orbit only narrows the node: 60 degrees halve its width, 90 leave
    // none.
    if (orbit != 0) sx *= std::cos(degreesToRadians(orbit));
    Transform turned{sx, 0, 0, sy, 0, 0};
    if (rotation != 0) {
        // The sign is turned because y points up, so positive degrees turn clockwise.
        float angle = degreesToRadians(-rotation);
        float cos = std::cos(angle), sin = std::sin(angle);
        turned = {cos * sx, sin * sx, -sin * sy, cos * sy, 0, 0};
    }
    // Finds where the anchor lands before any shift, so that the shift can bring it to the
    // position. An unturned node of 100 by 40 with its anchor at the centre and position (10, 10)
    // gets the shift (-40, -10).
    Vec2 origin = turned({anchor.x * size.width, anchor.y * size.height});
    turned.tx = position.x - origin.x;
    turned.ty = position.y - origin.y;
    return turned;
}

Transform Node::toScreen() const {
    // Worked out anew up to the root, so it holds even before the node has been drawn.
    return parent ? parent->toScreen() * toParent() : toParent();
}

Rect Node::boundingBox() const {
    Transform transform = toParent();
    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (Vec2 corner :
         {Vec2{0, 0}, Vec2{size.width, 0}, Vec2{0, size.height}, Vec2{size.width, size.height}}) {
        Vec2 p = transform(corner);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Node::containsPoint(Vec2 screenPoint) const {
    // The point is brought into the node's space, so turned and scaled nodes are tested by their
    // true shape.
    return Rect{0, 0, size.width, size.height}.contains(fromScreen(screenPoint));
}

bool Node::isPointVisible(Vec2 screenPoint) const {
    // Starts at the parent, because hides speaks for a node's children and not for the node
    // itself.
    for (Node* around = parent; around; around = around->parent)
        if (around->hides(screenPoint)) return false;
    return true;
}

bool Node::isShown() const {
    return visible && (!parent || parent->isShown());
}

// --- Movement and time

ActionHandle Node::run(Action action) {
    // The list is made at the first action, so a node that runs none carries none.
    if (!actions) actions = std::make_shared<RunningActions>(*this);
    engine().stage.animate(actions);
    return actions->add(std::move(action));
}

void Node::stopActions() {
    if (actions) actions->stopAll();
}

ActionHandle Node::after(double seconds, std::function<void()> callback) {
    return run(sequence(delay(seconds), call(std::move(callback))));
}

ActionHandle Node::every(double seconds, std::function<void()> callback) {
    return run(forever(sequence(delay(seconds), call(std::move(callback)))));
}

ActionHandle Node::eachFrame(std::function<void(double)> callback) {
    class EachFrame : public Motion {
    public:
        explicit EachFrame(std::function<void(double)> callback) : callback(std::move(callback)) {}
        void start(Node&) override {}
        double advance(Node&, double seconds) override { return callback(seconds), -1; }

    private:
        std::function<void(double)> callback;
    };
    return run(std::make_unique<EachFrame>(std::move(callback)));
}

// --- Touches

TouchListener* Node::listenToTouches(TouchListener listener) {
    // Each listener has its own allocation, so the returned pointer stays good when the vector
    // grows.
    listeners.push_back(std::make_unique<TouchListener>(std::move(listener)));
    return listeners.back().get();
}

void Node::stopListeningToTouches(TouchListener* listener) {
    auto found = std::find_if(listeners.begin(), listeners.end(),
                              [=](auto& known) { return known.get() == listener; });
    if (found == listeners.end()) return;
    // It may be the one that is being called right now.
    std::shared_ptr<TouchListener> kept = std::move(*found);
    listeners.erase(found);
    // The callback does nothing; its capture keeps the listener alive until the timer lets go of
    // it.
    engine().timers.after(0, [kept] {});
}

bool Node::keepsTouch(Vec2 point) const {
    // A listener without began keeps touches anywhere, one with it only where the node is hit and
    // not hidden.
    return std::ranges::any_of(listeners, [&](const auto& one) {
        return one->enabled && one->swallow &&
               (!one->began || (containsPoint(point) && isPointVisible(point)));
    });
}

// --- Life

void Node::enter() {
    if (running) return;
    // Set before onEnter, so children added there enter at once; the loop below meets them again
    // and their own check turns it away.
    running = true;
    guarded("entering " + name, [this] { onEnter(); });
    // A child may add or remove others while it enters.
    for (size_t i = 0; i < children.size(); i++) {
        // The copy keeps the child alive should it remove itself while entering.
        auto child = children[i];
        // An earlier callback may have taken this node off the stage, and then the rest must not
        // enter.
        if (running) child->enter();
    }
}

void Node::exit() {
    if (!running) return;
    // Cleared first, so that a child added during the exit isn't entered. Children leave last to
    // first and before this node's own onExit.
    running = false;
    for (size_t i = children.size(); i-- > 0;)
        if (i < children.size()) std::shared_ptr<Node>(children[i])->exit();
    guarded("leaving " + name, [this] { onExit(); });
}

void Node::cleanUp() {
    stopActions();
    // Unlike in exit, the node comes before its children here, so onCleanup runs before theirs.
    guarded("cleaning up " + name, [this] { onCleanup(); });
    for (size_t i = children.size(); i-- > 0;)
        if (i < children.size()) std::shared_ptr<Node>(children[i])->cleanUp();
    // Whoever is still in the middle of a call keeps it alive, but nobody calls it any more.
    life.end();
}

void Node::visit(Renderer& renderer, const Transform& parentToScreen, Color parentColor,
                 float parentOpacity) {
    if (!visible) return;
    // Opacities run to 255, so 128 within 128 gives about 64.
    shownOpacity = parentOpacity * opacity / 255;
    // Less than half a step would round to an alpha of 0. Children that don't inherit the opacity
    // may still show, so then the visit goes on.
    if (shownOpacity < 0.5f && cascadeOpacity) return;
    shownTransform = parentToScreen * toParent();
    shownColor = (color * parentColor).withAlpha(static_cast<int>(shownOpacity + 0.5f));
    drawContent(renderer);
}

void Node::drawContent(Renderer& renderer) {
    Color inherited = cascadeColor ? shownColor : Color();
    float inheritedOpacity = cascadeOpacity ? shownOpacity : 255;
    size_t i = 0;
    // The children are sorted, so the first one at 0 or above ends the part behind the node's own
    // picture, and the second loop goes on from there.
    for (; i < children.size() && children[i]->order < 0; i++)
        children[i]->visit(renderer, shownTransform, inherited, inheritedOpacity);
    draw(renderer);
    for (; i < children.size(); i++)
        children[i]->visit(renderer, shownTransform, inherited, inheritedOpacity);
}
