/*
 * Keeps one sign for each side and a dark layer to lay over the field. A sign is replaced when the
 * element differs; otherwise it stays and goes on with what it plays, whatever hasStruck says. The
 * layer is held weakly, because after a fade it removes itself.
 */
#include "game/battle/motion/element_signs.h"

#include "engine/scene/color_layer.h"
#include "game/battle/tuning.h"

static constexpr const char *WAITS = "lianji_1", *FLARES = "lianji_2", *GLOWS = "lianji_3";

ElementSigns::ElementSigns(Size size) {
    setSize(size);
}

Vec2 ElementSigns::getPlace(Camp camp) const {
    constexpr float FROM_EDGE = 96, FROM_TOP = 156;
    return {camp == Camp::Left ? FROM_EDGE : getSize().width - FROM_EDGE, getSize().height - FROM_TOP};
}

void ElementSigns::show(const Fighter& fighter, bool hasStruck, bool slides) {
    const std::string name = fighter.getSign();
    if (name.empty()) return;
    Sign& sign = signs[fighter.camp];
    const Vec2 place = getPlace(fighter.camp);
    if (sign.element != fighter.category) {
        if (sign.animation) sign.animation->remove();
        sign = {add<FrameAnimation>("commonFight/" + name), fighter.category};
        sign.animation->play(hasStruck ? GLOWS : WAITS, true);
    }
    sign.animation->setPosition(place);
    if (!slides) return;
    constexpr float OUTSIDE = 196;
    // On the left it starts at 96 - 196 = -100, on the right 100 beyond the width.
    sign.animation->setPosition(place.x + (fighter.camp == Camp::Left ? -OUTSIDE : OUTSIDE), place.y);
    sign.animation->run(eased(ease::out(0.25f), moveTo(timeShowWXAnim, place)));
}

void ElementSigns::hide(Camp camp) {
    // The slot is emptied before the fade, so a show during that second makes a new sign.
    const Sign gone = std::exchange(signs[camp], {});
    if (gone.animation) gone.animation->run(sequence(fadeOut(1), removeSelf()));
}

void ElementSigns::burst(Camp camp) {
    FrameAnimation* sign = signs[camp].animation;
    if (!sign) return;
    sign->onEnd = [sign] {
        sign->onEnd = {};
        sign->play(GLOWS, true);
    };
    sign->play(FLARES);
}

void ElementSigns::darken(Camp butFor, double seconds) {
    constexpr float DARK = 200;
    lighten(0);
    auto* layer = add<ColorLayer>(Color{0, 0, 0}, getSize());
    layer->setOrder(1);
    layer->setOpacity(0);
    layer->run(fadeTo(seconds, DARK));
    dark = layer;
    // The layer has order 1, so 2 lifts a sign above it and 0 leaves it in the dark. lighten
    // doesn't change these orders back.
    for (Camp camp : {Camp::Left, Camp::Right})
        if (signs[camp].animation) signs[camp].animation->setOrder(camp == butFor ? 2 : 0);
}

void ElementSigns::lighten(double seconds) {
    if (Node* layer = std::exchange(dark, {}).get())
        seconds > 0 ? void(layer->run(sequence(fadeOut(seconds), removeSelf()))) : layer->remove();
}
