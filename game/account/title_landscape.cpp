/*
 * Stacks a painting, mist at three heights, petals and, on request, a glowing title in a node as
 * wide as the stage. Everything but the painting keeps moving by itself once built: the mist by a
 * step each frame, the halo and title by endless actions, the petals by an emitter.
 */
#include "game/account/title_landscape.h"

#include "engine/engine.h"
#include "engine/scene/particles.h"
#include "game/session/config.h"

#include <algorithm>

// Where the moon stands in the pictures, from the middle of the lower edge.
static constexpr Vec2 MOON{0, 540};
static constexpr float WATERLINE = 202;
// Both are so soft that small pictures do.
static constexpr Size MIST{760, 120}, HALO{620, 620};

TitleLandscape::TitleLandscape(std::string_view picture) : painted(add<Sprite>(picture)) {
    setSize({engine().stage.getSize().width, CONFIG_SCREEN_ORIGINAL_HEIGHT});
    const Size size = painted->getSize();
    // Anchored at the middle of its lower edge, the painting scales upwards and to both sides. If
    // 1000 high in a node of 900, it sits at -50; a lower one stays at 0.
    painted->setAnchor(0.5f, 0);
    // Small screens show its middle, very wide ones all of it.
    painted->setPosition(getSize().width / 2, std::min(0.f, (getSize().height - size.height) / 2));
    // The largest factor wins, so width and height are both covered and nothing shrinks; the inner
    // 1 keeps a picture without a size from dividing by zero.
    painted->setScale(std::max(
        {1.f, getSize().width / std::max(1.f, size.width), getSize().height / std::max(1.f, size.height)}));

    addMist(WATERLINE + 46, 9, 190);
    addMist(WATERLINE + 8, 15, 255);
    addMist(WATERLINE - 60, 24, 130);
    addPetals();
}

// Two banks of mist that follow each other over the water.
void TitleLandscape::addMist(float height, float speed, float opacity) {
    const float width = getSize().width;
    for (float start : {0.15f, 0.8f}) {
        auto* mist = add<Sprite>("#login/mist.png");
        mist->setSize(MIST);
        // Adding the height staggers the layers: at width 1000 and height 248 the banks start at
        // 398 and 1048.
        mist->setPosition(width * start + height, height);
        mist->setOpacity(opacity);
        const float half = MIST.width / 2;
        mist->eachFrame([=](double seconds) {
            Vec2 at = mist->getPosition() + Vec2{speed * static_cast<float>(seconds), 0};
            // Wraps half a bank past the right edge and comes back half a bank outside the left
            // one.
            if (at.x > width + half) at.x = -half;
            mist->setPosition(at);
        });
    }
}

void TitleLandscape::addPetals() {
    EmitterSettings wind{.total = 40,
                         .life = {13, 3},
                         .angle = {215, 20},
                         .placeSpread = {getSize().width * 0.55f, 30},
                         .gravity = {-3, -2},
                         .speed = {48, 16},
                         .startSize = {15, 5},
                         .startSpin = {0, 180},
                         .endSpin = {360, 360},
                         .rate = 2.2f,
                         .additive = false};
    wind.startColor = {1, 1, 1, 0.95f};
    wind.endColor = {1, 1, 1, 0.2f};
    add<Particles>(wind, "#login/petal.png")->setPosition(getSize().width * 0.7f, getSize().height + 20);
}

void TitleLandscape::addTitle() {
    const Vec2 middle = MOON + Vec2{getSize().width / 2, 0};
    auto* halo = add<Sprite>("#login/halo.png");
    halo->setSize(HALO);
    halo->setBlend(Blend::Additive);
    halo->setPosition(middle);
    // The loop ends at the opacity it starts from, so it repeats without a jump.
    halo->setOpacity(70);
    halo->run(
        forever(sequence(eased(ease::sineInOut(), fadeTo(3, 130)), eased(ease::sineInOut(), fadeTo(3, 70)))));

    auto* title = add<Sprite>("#login/title.png");
    title->setPosition(middle);
    // Up and down cancel out, or the title would creep away with each round.
    title->run(forever(sequence(eased(ease::sineInOut(), moveBy(3.2, {0, 7})),
                                eased(ease::sineInOut(), moveBy(3.2, {0, -7})))));
    title->add<Sprite>("#login/subtitle.png")->setPosition(title->getSize().width / 2, -30);
}
