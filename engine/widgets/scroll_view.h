#pragma once

#include "engine/widgets/widget.h"

#include <optional>

// A window onto something larger, which the player drags. What it shows hangs on getContent(): its lower left
// corner is (0, 0), and it starts out showing the top left. A drag may begin on anything inside, buttons too.
class ScrollView : public Widget, public TouchWatcher {
public:
    enum class Direction { Vertical, Horizontal, Both };
    explicit ScrollView(Direction direction = Direction::Vertical);

    Node& getContent() const { return *content; }
    // How large the content is; never smaller than the view. What is at the top left stays there.
    void setContentSize(Size to);
    void setSize(Size to) override;
    Direction getDirection() const { return direction; }
    // Whether the content can be pulled a little beyond its ends and springs back.
    void setBounce(bool on) { bounce = on; }
    // A tap on something inside ends where the scrolling begins, or only when the finger has gone further
    // than this in a direction that scrolls: a map of many points is tapped while it moves.
    void setTapDistance(float units) { tapDistance = units; }

    // Where the content stands in percent: 0 is the left or the top, 100 the right or the bottom.
    Vec2 getPercent() const;
    // Goes there at once, or gliding. The single number is for views that scroll in one direction.
    void scrollTo(Vec2 percent, double seconds = 0);
    void scrollTo(float percent, double seconds = 0) { scrollTo(Vec2{percent, percent}, seconds); }
    // Puts the content's lower left corner there, as seen from the view's, as far as the content reaches.
    void moveContent(Vec2 position, double seconds = 0);
    // Brings a point of the content into the view's middle, as far as the content reaches.
    void showInMiddle(Vec2 point, double seconds = 0) {
        moveContent(Vec2{getSize().width / 2, getSize().height / 2} - point, seconds);
    }
    // Lets a sideways content come to rest only where a page begins, each as wide as the view. A finger turns
    // one page at a time, and a quarter of it is enough. Pages are counted from 0.
    void setPaged(bool on) { paged = on; }
    int getPage() const;
    void turnTo(int page, double seconds = 0.35);

    // Called whenever the content has moved, by whatever means.
    void setScrollHandler(std::function<void()> handler) { scrolled = std::move(handler); }

    TouchWatcher* touchWatcher() override { return this; }
    void touchBegan(const Touch& touch) override;
    bool touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    bool wheelTurned(Vec2 notches) override;

protected:
    void onEnter() override;
    void drawContent(Renderer& renderer) override;
    bool hides(Vec2 screenPoint) const override;
    // The content has moved, the view has changed its size, or children have come or gone.
    virtual void onScroll() {}
    // Whether onScroll has something to do although nothing has moved.
    virtual bool isOutdated() const { return false; }

    // Moves the content at once, and with it the place that it glides to.
    void shift(Vec2 by);
    // On the way to a place that was named.
    bool isGliding() const { return gliding.isRunning(); }
    // The part of the content that can be seen.
    Rect visiblePart() const;

private:
    class Content;
    void step(double seconds);
    void noticeMove();
    // How far the content may be from the lower left corner: least and most.
    Vec2 lowest() const;
    Vec2 clamped(Vec2 position) const;
    Vec2 placeAt(Vec2 percent) const;
    bool canScroll(bool alongX) const;
    int pageAt(Vec2 position) const;

    Direction direction;
    bool bounce = true, paged = false;
    Node* content;
    std::function<void()> scrolled;
    ActionHandle ticking, gliding;
    Vec2 glidesTo;
    // Where that is in percent, if it was said so: then it stays there when the content grows.
    std::optional<Vec2> glidesToPercent;

    Vec2 seenAt;
    Size seenSize;
    size_t seenChildren = 0;
    // Units a second, and how far the finger has dragged since the last frame.
    Vec2 speed, dragged;
    bool held = false, dragging = false;
    float tapDistance = 0;
    // The page that was shown or being turned to when the finger came down, and whether the touch belongs to
    // the view by now.
    int heldPage = 0;
    bool taken = false;
};
