#include "engine/widgets/scroll_view.h"

#include "engine/draw/renderer.h"

#include <algorithm>

// A finger that moves less than this still taps.
static constexpr float DRAG_STARTS = 12;
// What hangs over the edge of a child, a red dot or a glow, is drawn as long as the child is this near.
static constexpr float OVERHANG = 60;
// How quickly a thrown content slows down, and one beyond its end comes back, each second.
static constexpr float FRICTION = 3.2f, SPRING = 14;
// A touch on a content this fast only stops it.
static constexpr float FLYING = 150;
static constexpr float SLOWEST = 12, FASTEST = 6000;
// How far and how long one notch of a mouse's wheel scrolls.
static constexpr float NOTCH = 110;
static constexpr double NOTCH_SECONDS = 0.15;

// Holds what is scrolled and draws only what can be seen.
class ScrollView::Content : public Node {
public:
    explicit Content(const ScrollView& view) : view(view) {}

protected:
    void drawContent(Renderer& renderer) override {
        Rect seen = view.visiblePart();
        for (auto& child : getChildren()) {
            Rect box = child->boundingBox();
            bool hasSize = box.width > 0 && box.height > 0;
            bool far = box.x > seen.x + seen.width + OVERHANG || box.x + box.width < seen.x - OVERHANG ||
                       box.y > seen.y + seen.height + OVERHANG || box.y + box.height < seen.y - OVERHANG;
            if (!hasSize || !far) child->visit(renderer, shownTransform, shownColor, shownColor.a);
        }
    }

private:
    const ScrollView& view;
};

ScrollView::ScrollView(Direction direction) : direction(direction), content(add<Content>(*this)) {
    setTouchEnabled(true);
}

void ScrollView::setSize(Size to) {
    Widget::setSize(to);
    setContentSize(content->getSize());
}

void ScrollView::setContentSize(Size to) {
    Size view = getSize(), old = content->getSize();
    to = {std::max(to.width, view.width), std::max(to.height, view.height)};
    float fromTop = content->getPosition().y + old.height - seenSize.height;
    content->setSize(to);
    const Vec2 before = content->getPosition(), now = clamped({before.x, view.height - to.height + fromTop});
    content->setPosition(now);
    glidesTo = glidesToPercent ? placeAt(*glidesToPercent) : glidesTo + (now - before);
    noticeMove();
}

void ScrollView::shift(Vec2 by) {
    content->setPosition(content->getPosition() + by);
    glidesTo = glidesTo + by;
}

Rect ScrollView::visiblePart() const {
    Vec2 at = content->getPosition();
    return {-at.x, -at.y, getSize().width, getSize().height};
}

Vec2 ScrollView::lowest() const {
    Size view = getSize(), all = content->getSize();
    return {view.width - all.width, view.height - all.height};
}

Vec2 ScrollView::clamped(Vec2 position) const {
    Vec2 low = lowest();
    return {std::clamp(position.x, std::min(low.x, 0.f), 0.f),
            std::clamp(position.y, std::min(low.y, 0.f), 0.f)};
}

bool ScrollView::canScroll(bool alongX) const {
    if (direction == (alongX ? Direction::Vertical : Direction::Horizontal)) return false;
    return (alongX ? lowest().x : lowest().y) < 0;
}

Vec2 ScrollView::getPercent() const {
    Vec2 low = lowest(), at = clamped(content->getPosition());
    return {low.x < 0 ? at.x / low.x * 100 : 0, low.y < 0 ? 100 - at.y / low.y * 100 : 0};
}

Vec2 ScrollView::placeAt(Vec2 percent) const {
    const Vec2 low = lowest();
    return clamped({low.x * percent.x / 100, low.y * (100 - percent.y) / 100});
}

void ScrollView::scrollTo(Vec2 percent, double seconds) {
    // What comes into sight there may be larger than it was thought, and then the place lies elsewhere.
    constexpr int MOST_TRIES = 8;
    for (int i = 0; i < MOST_TRIES; i++) {
        const Vec2 low = lowest();
        moveContent(placeAt(percent), seconds);
        glidesToPercent = percent;
        if (lowest() == low) return;
    }
}

void ScrollView::moveContent(Vec2 position, double seconds) {
    glidesTo = clamped(position);
    glidesToPercent.reset();
    speed = {};
    gliding.stop();
    if (seconds > 0) {
        // Where that lies may change on the way, with the content's size.
        auto glide = [this, gone = 0.f](Node& node, float t) mutable {
            if (t == 1 && glidesToPercent) return scrollTo(*glidesToPercent);
            const Vec2 at = node.getPosition();
            node.setPosition(t < 1 ? at + (glidesTo - at) * ((t - gone) / (1 - gone)) : glidesTo);
            gone = t;
        };
        gliding = content->run(eased(ease::sineOut(), tween(seconds, {}, glide)));
    } else {
        content->setPosition(glidesTo);
        noticeMove();
    }
}

// The one that is seen the most.
int ScrollView::pageAt(Vec2 position) const {
    return static_cast<int>(std::lround(-position.x / getSize().width));
}

int ScrollView::getPage() const {
    return pageAt(content->getPosition());
}

void ScrollView::turnTo(int page, double seconds) {
    moveContent({-getSize().width * static_cast<float>(page), content->getPosition().y}, seconds);
}

void ScrollView::onEnter() {
    Widget::onEnter();
    if (!ticking.isRunning()) ticking = eachFrame([this](double seconds) { step(seconds); });
}

void ScrollView::noticeMove() {
    bool moved = !(content->getPosition() == seenAt && getSize() == seenSize);
    if (!moved && content->getChildren().size() == seenChildren && !isOutdated()) return;
    seenAt = content->getPosition();
    seenSize = getSize();
    onScroll();
    seenChildren = content->getChildren().size();
    if (auto handler = scrolled; moved && handler) handler();
}

bool ScrollView::hides(Vec2 point) const {
    return !containsPoint(point) || (!held && speed.length() > FLYING);
}

void ScrollView::drawContent(Renderer& renderer) {
    Size size = getSize();
    Vec2 corners[] = {shownTransform({0, 0}), shownTransform({size.width, 0}),
                      shownTransform({size.width, size.height}), shownTransform({0, size.height})};
    renderer.pushClip(corners);
    Widget::drawContent(renderer);
    renderer.popClip();
}

// --- Movement

void ScrollView::step(double passed) {
    auto seconds = static_cast<float>(passed);
    if (seconds <= 0) return;
    Vec2 at = content->getPosition();
    if (held) {
        // A finger that stops before it lifts throws nothing.
        float weight = 1 - std::exp(-seconds * 25);
        speed = speed + (dragged * (1 / seconds) - speed) * weight;
        dragged = {};
    } else if (!isGliding()) {
        Vec2 inside = clamped(at);
        auto advance = [&](float from, float& speed, float end) {
            if (from != end) {
                // Beyond the end: the throw dies away and the spring pulls back.
                speed *= std::exp(-seconds * SPRING);
                from += speed * seconds;
                from += (end - from) * (1 - std::exp(-seconds * SPRING));
                return std::abs(from - end) < 0.5f ? end : from;
            }
            from += speed * seconds;
            speed *= std::exp(-seconds * FRICTION);
            if (std::abs(speed) < SLOWEST) speed = 0;
            return from;
        };
        Vec2 next{advance(at.x, speed.x, inside.x), advance(at.y, speed.y, inside.y)};
        if (!bounce) next = clamped(next);
        if (!(next == at)) content->setPosition(next);
    }
    noticeMove();
}

void ScrollView::touchBegan(const Touch&) {
    heldPage = isGliding() ? pageAt(glidesTo) : getPage();
    gliding.stop();
    speed = dragged = {};
    held = true;
    dragging = taken = false;
}

bool ScrollView::touchMoved(const Touch& touch) {
    if (!isTouchEnabled()) return false;
    Transform inner = toScreen().inverse();
    auto inOwnSpace = [&](Vec2 a, Vec2 b) { return inner(b) - inner(a); };
    Vec2 by = inOwnSpace(touch.previous, touch.point);
    Vec2 way = inOwnSpace(touch.start, touch.point);
    if (!dragging) {
        bool alongX = std::abs(way.x) > std::abs(way.y);
        if (direction == Direction::Both) alongX = canScroll(true) && (alongX || !canScroll(false));
        if (!canScroll(alongX) || std::abs(alongX ? way.x : way.y) < DRAG_STARTS) return false;
        dragging = true;
        // A quick finger is far beyond that by now.
        by = way * (1 - DRAG_STARTS / std::abs(alongX ? way.x : way.y));
    }
    if (!canScroll(true)) by.x = way.x = 0;
    if (!canScroll(false)) by.y = way.y = 0;
    Vec2 at = content->getPosition(), inside = clamped(at);
    // The further out, the heavier it gets.
    auto pulled = [](float by, float beyond) { return by / (1 + std::abs(beyond) / 60); };
    Vec2 to = at + Vec2{pulled(by.x, at.x - inside.x), pulled(by.y, at.y - inside.y)};
    content->setPosition(bounce ? to : clamped(to));
    dragged = dragged + by;
    noticeMove();
    taken = taken || tapDistance == 0 || way.length() > tapDistance;
    return taken;
}

void ScrollView::touchEnded(const Touch& touch) {
    const bool wasDragged = std::exchange(dragging, false);
    held = false;
    if (paged) {
        const Transform inner = toScreen().inverse();
        const float way = wasDragged ? inner(touch.start).x - inner(touch.point).x : 0;
        const bool turns = std::abs(way) > getSize().width / 4;
        return turnTo(heldPage + (turns ? way > 0 ? 1 : -1 : 0));
    }
    // What was a tap throws nothing.
    if (!taken) speed = {};
    speed = {std::clamp(speed.x, -FASTEST, FASTEST), std::clamp(speed.y, -FASTEST, FASTEST)};
}

bool ScrollView::wheelTurned(Vec2 notches) {
    if (!isTouchEnabled() || held || !(canScroll(true) || canScroll(false))) return false;
    // Most wheels only turn up and down, and so they also move what lies sideways.
    if (!canScroll(false)) notches = {notches.x != 0 ? notches.x : -notches.y, 0};
    if (!canScroll(true)) notches.x = 0;
    if (!paged) {
        const Vec2 from = isGliding() ? glidesTo : content->getPosition();
        moveContent(from - notches * NOTCH, NOTCH_SECONDS);
    } else if (!isGliding() && notches.x != 0) {
        turnTo(getPage() + (notches.x > 0 ? 1 : -1));
    }
    return true;
}
