/*
 * Hangs a skeleton by its head at this node's origin and keeps a separate body node over it for
 * taps. updateAnimation() creates the figure, measures it and fits the body to it; the playing
 * methods then work on whatever figure is current.
 */
#include "game/common/skeleton_animation.h"

#include "game/stage/skeleton_manager.h"

static constexpr const char *HEAD_TOP = "zhxd", *DRESSED = "skin_zhengchang";
static constexpr float SPEED = 0.5f;
// How wide a figure is to the finger, as a part of its height, and how far a tap may slide.
static constexpr float BODY_WIDTH = 0.4f, TAP_SLIDES = 20;

SkeletonAnimation::SkeletonAnimation(Value config, bool needHeadCenter)
    : BaseView(moduleName, std::move(config)), needHeadCenter(needHeadCenter), body(add<Node>()) {
    updateAnimation();
}

void SkeletonAnimation::updateAnimation(Value newConfig) {
    // Without a new config the old one stays, and the same figure is built afresh.
    if (!newConfig.isNothing()) config = std::move(newConfig);
    if (animation) animation->remove();
    auto figure = SkeletonManager::getSkeletonByName(config["anim"].text());
    animation = figure.get();
    addChild(std::move(figure));
    animation->setSkin(DRESSED);
    // A new figure begins at this speed with nothing started here, so setTimeScale() and
    // setAnimation() have to be called again after a change.
    animation->setTimeScale(SPEED);

    const Vec2 head = animation->getBonePosition(HEAD_TOP);
    // A head bone at (10, 300) moves the figure by -300 in height, and by -10 sideways only with
    // `needHeadCenter`. The body then hangs down from the origin, 120 wide and 300 high.
    animation->setPosition(needHeadCenter ? -head.x : 0, -head.y);
    body->setSize({head.y * BODY_WIDTH, head.y});
    body->setAnchor(0.5f, 1);
}

// Heroines have movements of their own.
const char* SkeletonAnimation::idle() const {
    return config["anim"].text().starts_with("harem_") ? "anim_1" : "npc_daiji";
}

void SkeletonAnimation::setAnimation() {
    animation->play(idle(), true);
}

void SkeletonAnimation::playHitAnimation() {
    // Asked before "ch1" starts, since afterwards there is an animation in either case.
    const bool breathes = !animation->getAnimation().empty();
    animation->play("ch1", false);
    animation->queue("ch3", false);
    if (breathes) animation->queue(idle(), true);
}

void SkeletonAnimation::setTapEnabled(bool on) {
    static constexpr const char* TAG = "SkeletonAnimationTap";
    // Removed first, so that switching on twice doesn't make one tap count double.
    removeNodeTouchEventListenerByTag(TAG);
    if (!on) return;
    addNodeTouchEventListener(
        *body,
        [this](const Touch& touch) {
            if ((touch.point - touch.start).length() <= TAP_SLIDES) playHitAnimation();
        },
        {}, {}, {}, false, TAG);
}
