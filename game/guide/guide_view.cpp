#include "game/guide/guide_view.h"

#include "engine/engine.h"
#include "game/stage/effect_mgr.h"
#include "game/town/building.h"

#include <algorithm>
#include <cmath>

static constexpr const char *FINGER = "effect_juqingwenzi", *BUBBLE = "res/img/guide/yindao_kuang2.png";
// The hand presses in this frame, with which it also drags; the way there takes so many seconds.
static constexpr int PRESSING = 10;
static constexpr double DRAGGING = 2;
// How far its arm reaches to the right and down. At the lower edge it lies flatter and reaches further, and
// where that is beyond the screen it comes from the left.
static constexpr Vec2 ARM{95, 125};
static constexpr float FLATTER = 45, LYING = 150;
// What of the light's picture lies around its line, which runs along the target's edge; and how far the words
// stay from the screen's.
static constexpr float LIGHT_MARGIN = 5, MARGIN = 12;
static constexpr Size PADDING{56, 40};
// What of their pictures keeps its size.
static constexpr float LIGHT_BORDER = 46, PAPER_BORDER = 16;
// What has no size of its own.
static constexpr Size LEAST{128, 64};
// The book's pages answer when the finger comes down.
static constexpr const char* PAGE = "game.views.storybook.StoryPage";

// The target's own area, in its own space.
static Rect areaOf(const Node& node) {
    const Size size = node.getSize();
    if (size.width <= 0 || size.height <= 0)
        return {-LEAST.width / 2, -LEAST.height / 2, LEAST.width, LEAST.height};
    if (auto* building = dynamic_cast<const Building*>(&node)) return building->getBody();
    return {0, 0, size.width, size.height};
}

static Vec2 middleOf(const Node& node) {
    const Rect area = areaOf(node);
    return node.toScreen()({area.x + area.width / 2, area.y + area.height / 2});
}

static bool isOn(const Node* node, Vec2 point) {
    if (auto* building = dynamic_cast<const Building*>(node)) return building->isHit(point);
    return node && areaOf(*node).contains(node->fromScreen(point));
}

GuideView::GuideView(const GuideStep& step, Node& target, Node* place, std::function<void()> done)
    : LayoutOwner(static_cast<Node&>(*this)),
      step(step),
      done(std::move(done)),
      target(&target),
      place(place) {
    loadLayout("guide");
    auto finger = EffectMgr::getEffect(FINGER, true);
    if (place) finger->stopAt(PRESSING);
    hand = getLayout().addChild(std::move(finger), 1);

    setVisible("words", !step.words.empty());
    setText("details", step.words);
    setVisible("speaker", step.hasSpeaker);
    if (step.hasSpeaker) setPicture("words", BUBBLE);
    // The box fits what it says.
    Widget& words = getWidget("words");
    const Size said = getWidget("details").getSize();
    words.setSize({said.width + PADDING.width, said.height + PADDING.height});
    getWidget("details").setPosition(words.getSize().width / 2, words.getSize().height / 2);
    auto& light = getWidget("guideLight");
    light.setBorders({LIGHT_BORDER, LIGHT_BORDER, LIGHT_BORDER, LIGHT_BORDER});
    words.setBorders({PAPER_BORDER, PAPER_BORDER, PAPER_BORDER, PAPER_BORDER});
    light.run(forever(sequence(fadeTo(0.5, 120), fadeTo(0.5, 255))));

    listener = listenToTouches({.began = [this](const Touch& touch) { return began(touch); },
                                .ended = [this](const Touch& touch) { ended(touch); },
                                .cancelled = [this](const Touch&) { held = false; }});
    eachFrame([this](double seconds) {
        follow(seconds);
        if (held && this->step.targets[0].view == PAGE) finish();
    });
    follow(0);
}

// Stays with what it points at, wherever that moves.
void GuideView::follow(double seconds) {
    if (!target) return;
    const Node& layout = getLayout();
    const Rect area = areaOf(*target);
    const Vec2 from = layout.fromScreen(middleOf(*target));
    // Buildings lean: the light reaches the outer one of two corners each way.
    auto reachTo = [&](float x) {
        const Vec2 corner = layout.fromScreen(target->toScreen()({x, area.y}));
        return Size{std::abs(from.x - corner.x), std::abs(from.y - corner.y)};
    };
    const Size left = reachTo(area.x), right = reachTo(area.x + area.width);
    Widget& light = getWidget("guideLight");
    light.setSize({2 * (std::max(left.width, right.width) + LIGHT_MARGIN),
                   2 * (std::max(left.height, right.height) + LIGHT_MARGIN)});
    light.setPosition(from);

    handTime = std::fmod(handTime + seconds, DRAGGING);
    const Vec2 way = place ? layout.fromScreen(middleOf(*place)) - from : Vec2{};
    hand->setPosition(from + way * static_cast<float>(handTime / DRAGGING));
    const Size room = layout.getSize();
    const bool lies = from.y < ARM.y;
    const float side = from.x + (lies ? LYING : ARM.x) > room.width ? -1 : 1;
    hand->setScale(side, 1);
    hand->setRotation(lies ? -FLATTER * side : 0);

    Widget& words = getWidget("words");
    const Size size = words.getSize();
    auto within = [](float at, float length, float all) {
        return std::clamp(at, MARGIN + length / 2, all - MARGIN - length / 2);
    };
    const Vec2 at = from + step.wordsAt;
    words.setPosition(within(at.x, size.width, room.width), within(at.y, size.height, room.height));
    getWidget("speaker").setPosition(from + step.speakerAt);
}

bool GuideView::began(const Touch& touch) {
    if (step.isWayOut()) return false;
    held = isVisible() && isOn(target.get(), touch.point);
    // While something else lies over the target, that has the touch; what only juts into the light has none.
    if (held && reachOf(*target) == Reach::Free) held = reachOf(*target, touch.point) == Reach::Free;
    listener->swallow = isVisible() && !held;
    return true;
}

// The game hears of the same touch after this.
void GuideView::ended(const Touch& touch) {
    if (held && isOn(step.isDrag() ? place.get() : target.get(), touch.point)) finish();
    held = false;
}

// Something else may have taken the touch: a tip that closes at any, or the list that the finger drags.
void GuideView::finish() {
    if (std::exchange(held, false) && target && isTouched(*target)) done();
}
