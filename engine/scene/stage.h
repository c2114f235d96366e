#pragma once

#include "engine/scene/node.h"

class Renderer;

// A whole screen. It fills the visible area, whatever the shape of the device.
class Scene : public Node {
public:
    Scene();
    // Called when the change to this scene has finished, and when the change away from it starts.
    virtual void onEnterTransitionFinish() {}
    virtual void onExitTransitionStart() {}
};

// How one scene gives way to the next.
struct Transition {
    enum class Kind { None, Fade, CrossFade, SlideLeft, SlideRight } kind = Kind::None;
    double seconds = 0.5;
    Color color{0, 0, 0, 255};
};

// Whoever is being written into.
class Writer {
public:
    virtual ~Writer() = default;
    virtual void typed(const std::string& text) = 0;
    // The unfinished word of an input method.
    virtual void composing(const std::string& text) = 0;
    // The input method is about to forget that word: it stays as it stands.
    virtual void keepWord() = 0;
    // "Backspace", "Return", "Left", ...
    virtual void keyPressed(const std::string& key) = 0;
    // A touch begins somewhere on the screen. Whoever lies there hears of it next, unless this says no.
    virtual bool touched(Vec2 point) = 0;
    // The screen has got another size: what is written into stands elsewhere.
    virtual void moved() = 0;
};

// Runs the scenes: one is on stage, others wait covered below it. Hands out time, touches and drawing.
class Stage {
public:
    Stage();
    ~Stage();

    // The design area is always wholly visible; the rest of the screen adds to one direction.
    void setScreen(Size pixels, Size design);
    // The screen has got another size. What is visible stays, as scenes are laid out for it, and is scaled as
    // a whole.
    void fitInto(Size pixels);
    // The visible area in design units.
    Size getSize() const { return size; }
    // The same without what a tall screen has above and below the design area: there the game may show
    // nothing.
    Size getOpenSize() const { return open; }
    // Where it stands on the screen, in pixels.
    Rect getPlace() const { return place; }
    float unitsPerPixel() const { return size.width / place.width; }
    Vec2 fromPixel(Vec2 pixel) const { return (pixel - Vec2{place.x, place.y}) * unitsPerPixel(); }

    // Ends the scene on stage and starts another.
    void replace(std::shared_ptr<Scene> scene, Transition transition = {});
    // Covers the scene on stage: it exits, but isn't cleaned up, and comes back with pop.
    void push(std::shared_ptr<Scene> scene, Transition transition = {});
    void pop(Transition transition = {});
    Scene* getScene() const;
    // Ends every scene.
    void clear();

    // How fast the nodes' actions run; timers of the link are not asked.
    void setTimeScale(float speed) { timeScale = speed; }
    float getTimeScale() const { return timeScale; }

    // Time passes for everything on stage.
    void advance(double seconds);
    void draw(Renderer& renderer);

    // Quick taps on one spot are meant for what lay there at the first. What has opened, closed, moved or woken
    // under the finger since then hears none of them, and a button that was answered at once no double tap.
    void touchBegan(Vec2 point);
    void touchMoved(Vec2 point);
    void touchEnded(Vec2 point);
    void touchCancelled();
    // A mouse's wheel: scrolls what lies there, by so many notches.
    void wheelTurned(Vec2 point, Vec2 notches);
    // The topmost node that would keep a touch there from what lies below it, of those that count.
    Node* findTouched(Vec2 point, const std::function<bool(const Node&)>& counts = {}) const;
    // Whoever has claimed the finger that is on the screen, or just leaves it, and hasn't lost it.
    std::vector<const Node*> getTouched() const;
    // Seconds that have passed on stage, and since the player last touched, scrolled or wrote something.
    double now() const { return passed; }
    double getIdleTime() const { return finger ? 0 : passed - touched; }
    // He writes.
    void stayAwake() { touched = passed; }

    // Who gets typed characters and keys; nothing when nobody writes.
    void setWriter(Writer* newWriter) {
        writer = newWriter;
        stayAwake();
    }
    Writer* getWriter() const { return writer; }

    // Called by nodes only: keeps a removed node until no callback of it can be running any more, and gives
    // time to the actions of one that has some.
    void bury(std::shared_ptr<Node> node);
    // Lets go of the removed nodes, and of what they show. Not for a node's own callbacks.
    void forgetBuried();
    void animate(const std::shared_ptr<RunningActions>& actions);

private:
    struct Change;
    struct Finger;
    struct Tap;
    void changeTo(std::shared_ptr<Scene> next, Transition transition, bool oldIsOver);
    void finishChange();
    bool isMeant(const Tap& tap) const;
    bool offer(Node& node);

    // The covered scenes, lowest first, and the one on stage last.
    std::vector<std::shared_ptr<Scene>> scenes;
    std::unique_ptr<Change> change;
    // The one on the screen, and the one that is just leaving it.
    std::shared_ptr<Finger> finger, leaving;
    std::shared_ptr<Tap> lastTap;
    double passed = 0, touched = 0;
    std::vector<std::shared_ptr<Node>> buried;
    std::vector<std::weak_ptr<RunningActions>> moving;
    Writer* writer = nullptr;
    Size size{1080, 720}, open = size;
    Rect place{0, 0, 1080, 720};
    float timeScale = 1;
};
