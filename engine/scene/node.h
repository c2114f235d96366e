#pragma once

#include "engine/base/geometry.h"
#include "engine/base/lifetime.h"
#include "engine/scene/actions.h"
#include "engine/scene/touch.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Renderer;

// Something that has a place on the screen and children that move with it. A parent owns its children;
// everybody else holds a plain pointer within the same tree or a Weak one across trees. A node that is
// removed in the middle of its own callback lives until that callback has returned.
class Node {
public:
    Node() = default;
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // --- The tree

    // Makes a new child: add<Sprite>("#common/star.png").
    template <class T, class... Args>
    T* add(Args&&... args) {
        auto child = std::make_shared<T>(std::forward<Args>(args)...);
        addChild(child);
        return child.get();
    }
    // Children are drawn in the order of their numbers, then of their coming; below 0 behind this node's own
    // picture.
    Node* addChild(std::shared_ptr<Node> child, int order = 0);
    void setOrder(int order);
    int getOrder() const { return order; }
    // Leaves the parent for good: actions, timers and callbacks end.
    void remove();
    // Leaves the parent, but keeps everything, to be added again elsewhere.
    std::shared_ptr<Node> detach();
    void removeChildren();

    Node* getParent() const { return parent; }
    std::span<const std::shared_ptr<Node>> getChildren() const { return children; }
    // The first node of that name below this one, depth first; nothing when there is none.
    Node* find(std::string_view name) const;
    template <class T>
    T* find(std::string_view name) const {
        return dynamic_cast<T*>(find(name));
    }
    const std::string& getName() const { return name; }
    void setName(std::string newName) { name = std::move(newName); }

    // --- Place. The position is where the anchor stands in the parent; (0, 0) is the lower left corner of a
    // node's own area and (1, 1) the upper right.

    Vec2 getPosition() const { return position; }
    void setPosition(Vec2 to) { position = to; }
    void setPosition(float x, float y) { position = {x, y}; }
    Vec2 getAnchor() const { return anchor; }
    void setAnchor(float x, float y) { anchor = {x, y}; }
    Size getSize() const { return size; }
    virtual void setSize(Size to) { size = to; }
    float getScaleX() const { return scale.x; }
    float getScaleY() const { return scale.y; }
    void setScale(float both) { scale = {both, both}; }
    void setScale(float x, float y) { scale = {x, y}; }
    float getRotation() const { return rotation; }
    void setRotation(float degrees) { rotation = degrees; }
    // Turns the node about its upright axis, as if it stood in space.
    void setOrbit(float degrees) { orbit = degrees; }

    // From the node's own space into its parent's, and into the screen's.
    Transform toParent() const;
    Transform toScreen() const;
    Vec2 fromScreen(Vec2 point) const { return toScreen().inverse()(point); }
    // The smallest upright rectangle around the node, in its parent's space.
    Rect boundingBox() const;
    // Whether a point of the screen lies inside the node's own area.
    bool containsPoint(Vec2 screenPoint) const;
    // Whether no scroll view or clipping area around this node hides that point of the screen.
    bool isPointVisible(Vec2 screenPoint) const;

    // --- Looks. Opacity and colour reach the children, unless the node says otherwise.

    bool isVisible() const { return visible; }
    void setVisible(bool on) { visible = on; }
    bool isShown() const;
    float getOpacity() const { return opacity; }
    void setOpacity(float to) { opacity = to; }
    void setCascadeOpacity(bool on) { cascadeOpacity = on; }
    Color getColor() const { return color; }
    virtual void setColor(Color to) { color = to; }
    void setCascadeColor(bool on) { cascadeColor = on; }

    // --- Movement and time, which stand still while the node is off the stage and end when it is removed.

    // Runs an action; the handle stops it.
    ActionHandle run(Action action);
    void stopActions();
    ActionHandle after(double seconds, std::function<void()> callback);
    ActionHandle every(double seconds, std::function<void()> callback);
    // Calls back every frame with the seconds since the last one.
    ActionHandle eachFrame(std::function<void(double)> callback);
    // Holds this node's actions and timers where they are, and lets them go on.
    void pause() { paused = true; }
    void resume() { paused = false; }
    bool isPaused() const { return paused; }

    // --- Touches

    // Asks this node about touches, the later drawn before the earlier. The listener lives with the node.
    TouchListener* listenToTouches(TouchListener listener);
    void stopListeningToTouches(TouchListener* listener);
    std::span<const std::unique_ptr<TouchListener>> getTouchListeners() const { return listeners; }
    // Whether a touch there would go no further than this node.
    bool keepsTouch(Vec2 screenPoint) const;
    // Hears of touches that began on something inside, and may take them over (a list that is dragged by its
    // buttons).
    virtual TouchWatcher* touchWatcher() { return nullptr; }

    // --- Life

    // On the stage: part of the scene that is running.
    bool isRunning() const { return running; }
    const Lifetime& lifetime() const { return life; }

    // Called by the stage and the tree only.
    void enter();
    void exit();
    void cleanUp();
    void visit(Renderer& renderer, const Transform& parentToScreen, Color parentColor, float parentOpacity);

protected:
    // What a node does when it comes onto the stage, leaves it, and is removed for good. Call the base
    // version too.
    virtual void onEnter() {}
    virtual void onExit() {}
    virtual void onCleanup() {}
    // Draws the node's own picture only; the children follow by themselves.
    virtual void draw(Renderer&) {}
    // Draws the own picture and the children in their order. What clips, masks or captures a whole tree wraps
    // this.
    virtual void drawContent(Renderer& renderer);
    // Whether what lies at that point of the screen is cut away from the children.
    virtual bool hides(Vec2) const { return false; }

    // How this node is drawn right now, valid in draw(): its transform and its colour with the parents'
    // worked in.
    Transform shownTransform;
    Color shownColor;

private:
    void sortIn(std::shared_ptr<Node> child);
    std::shared_ptr<Node> leave();

    Node* parent = nullptr;
    std::vector<std::shared_ptr<Node>> children;
    std::string name;
    Vec2 position, anchor, scale{1, 1};
    Size size;
    float rotation = 0, orbit = 0;
    float opacity = 255;
    float shownOpacity = 255;
    Color color;
    int order = 0;
    bool visible = true, cascadeOpacity = true, cascadeColor = true, running = false, paused = false;
    std::vector<std::unique_ptr<TouchListener>> listeners;
    std::shared_ptr<RunningActions> actions;
    Lifetime life;
};
