/*
 * Lays a half-transparent black layer over the room, an effect at double size, and on top a story
 * icon that springs from 0.3 to full size. It ends by timer or by tap, and either way only calls
 * `gone`, leaving the removal to its owner.
 */
#include "game/story/show_object.h"

#include "engine/scene/color_layer.h"
#include "engine/scene/sprite.h"
#include "game/stage/effect_mgr.h"

static constexpr double MOMENT = 1.5, FADING = 0.5;

ShowObject::ShowObject(const std::string& icon, bool untilTapped, Size room, std::function<void()> gone) {
    setSize(room);
    const Vec2 middle{room.width / 2, room.height / 2};
    add<ColorLayer>(Color{0, 0, 0, 150}, room);
    auto rays = EffectMgr::getEffect("choukazhuanchang_1", true);
    rays->setPosition(middle);
    rays->setScale(2);
    addChild(std::move(rays));
    auto* thing = add<Sprite>("res/img/storyicon/" + icon + ".png");
    thing->setPosition(middle);
    thing->setScale(0.3f);
    thing->run(eased(ease::backOut(), scaleTo(0.35, 1)));

    if (!untilTapped) {
        after(MOMENT, gone);
        return;
    }
    listenToTouches({.ended = [this, gone](const Touch&) {
        // The exchange lets only the first tap start the fade, so `gone` is called once however
        // often he taps.
        if (!std::exchange(leaving, true)) run(sequence(fadeOut(FADING), call(gone)));
    }});
    auto hand = EffectMgr::getEffect("effect_juqingwenzi", true);
    hand->setPosition(middle + Vec2{190, -130});
    hand->run(forever(sequence(moveBy(0.6, {0, 30}), moveBy(0.6, {0, -30}))));
    addChild(std::move(hand));
}
