/*
 * Builds the moving background from one painting and the things attached to it. All but the petals
 * are children of the painting and placed in its 1280 by 720 coordinates, so they keep their place
 * in the landscape however it is scaled. Once the constructor has run, everything moves by itself
 * through repeated actions, particles and a callback for each frame. The petals are made
 * separately, measured by the screen, and left to the caller to add.
 */
#include "game/town/sky.h"

#include "engine/engine.h"
#include "engine/scene/particles.h"
#include "engine/scene/sprite.h"
#include "game/town/glints.h"

#include <algorithm>
#include <array>
#include <random>

// In the painted landscape, from its lower left corner: its size, the sun, and where the sea begins.
static constexpr Size PAINTED{1280, 720};
static constexpr Vec2 SUN{345, 576};
static constexpr float HORIZON = 386;

static constexpr int GLINTS = 110;
// In seconds: how long one wing picture stays, how long the flock takes to cross, and how long the
// sky is empty afterwards.
static constexpr double WING_BEAT = 0.14, FLIGHT = 30, PAUSE = 8;
// Of a wing's way down and up again.
static constexpr int WING_PICTURES[] = {0, 1, 2, 3, 2, 1};
// How the flock flies, its leader in front.
static constexpr Vec2 FLOCK[] = {{0, 0}, {-52, 26}, {-58, -24}, {-110, 50}, {-118, -44}};

Sky::Sky(Size screen) {
    setSize(screen);
    painting = add<Sprite>("res/img/mainscene/sky.jpg");
    painting->setSize(PAINTED);
    // The larger ratio wins, so the painting covers the screen and the surplus is cut off. A
    // screen of 1600 by 720 gives max(1.25, 1) = 1.25, a painting of 1600 by 900, and 90 hidden
    // above and below.
    painting->setScale(std::max(screen.width / PAINTED.width, screen.height / PAINTED.height));
    painting->setPosition(screen.width / 2, screen.height / 2);
    addLight();
    addWater();
    addLanterns();
    addCranes();
}

// A halo around the sun, and beams that come and go.
void Sky::addLight() {
    auto breathe = [](Node& light, float from, float to, double seconds) {
        // The light starts at the value to which each round returns, so the loop has no jump.
        light.setOpacity(from);
        light.run(forever(sequence(eased(ease::sineInOut(), fadeTo(seconds, to)),
                                   eased(ease::sineInOut(), fadeTo(seconds, from)))));
    };
    auto* halo = painting->add<Sprite>("#mainScene/glint.png");
    halo->setSize({460, 460});
    halo->setPosition(SUN);
    halo->setBlend(Blend::Additive);
    breathe(*halo, 50, 95, 4);
    for (int i = 1; i <= 5; i++) {
        auto* beam = painting->add<Sprite>("res/img/mainscene/light/light" + std::to_string(i) + ".png");
        // Runs from -2 to 2, which fans the beams out around the sun: the first stands 60 to the
        // left, turned by 26 degrees, the last 60 to the right, turned by -42.
        const auto place = static_cast<float>(i - 3);
        // Held at its upper end, so the rotation swings the lower end.
        beam->setAnchor(0.5f, 1);
        beam->setPosition(SUN + Vec2{place * 30, 190});
        beam->setRotation(place * -17 - 8);
        beam->setScale(1.5f);
        beam->setBlend(Blend::Additive);
        // Each beam has its own pace, from 3.9 to 7.5 seconds one way, so they don't brighten in
        // step.
        breathe(*beam, 8, 55, 3 + i * 0.9);
    }
}

// Light on the waves: small and dense far away, and brightest below the sun.
void Sky::addWater() {
    // The fixed seed gives the same arrangement each time the town is built.
    std::minstd_rand random(7);
    auto between = [&](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    std::vector<Glints::Glint> glints;
    for (int i = 0; i < GLINTS; i++) {
        // 0 is the horizon and 1 the lower edge. The product of two random numbers leans towards
        // 0, with a mean of 0.25, which crowds the glints in the distance.
        const float depth = between(0, 1) * between(0, 1);
        const bool underSun = i % 3 == 0;
        // Every third glint belongs to the sun's path, which widens towards the viewer: up to 28
        // to either side at depth 0 and up to 168 at depth 1.
        const float x = underSun ? SUN.x + between(-70, 70) * (0.4f + 2 * depth) : between(0, PAINTED.width);
        const float width = between(14, 34) * (0.5f + 2.5f * depth);
        glints.push_back({.at = {x, HORIZON * (1 - depth) - 4},
                          .size = {width, 3 + 5 * depth},
                          .phase = between(0, 1),
                          .seconds = between(2.2f, 5)});
    }
    painting->add<Glints>("#mainScene/glint.png", std::move(glints));
}

void Sky::addLanterns() {
    // The end colour has no alpha left, so a lantern fades out instead of vanishing at once.
    const EmitterSettings rising{.total = 12,
                                 .life = {34, 6},
                                 .angle = {84, 8},
                                 .placeSpread = {PAINTED.width * 0.45f, 10},
                                 .speed = {10, 3},
                                 .startSize = {15, 5},
                                 .endSize = {8, 2},
                                 .startColor = {1, 0.95f, 0.85f, 0.95f},
                                 .endColor = {1, 0.9f, 0.7f, 0},
                                 .rate = 0.3f,
                                 .additive = false};
    painting->add<Particles>(rising, "#mainScene/lantern.png")->setPosition(PAINTED.width / 2, HORIZON + 10);
}

void Sky::addCranes() {
    std::array<Frame, 4> wings;
    for (size_t i = 0; i < wings.size(); i++)
        wings[i] = engine().pictures.get("#mainScene/crane_" + std::to_string(i) + ".png");

    auto* flock = painting->add<Node>();
    flock->setPosition(-200, 0);
    int number = 0;
    for (Vec2 place : FLOCK) {
        auto* crane = flock->add<Sprite>(wings[0]);
        crane->setPosition(place);
        crane->setScale(0.62f - 0.04f * static_cast<float>(number));
        // Each crane keeps its own clock, started 0.21 seconds after the one before, so the wings
        // don't beat together.
        crane->eachFrame([crane, wings, place, time = 0.21 * number](double seconds) mutable {
            time += seconds;
            // Six pictures of 0.14 seconds make a beat of 0.84. At 0.5 seconds 0.5 / 0.14 is cut
            // to 3, which shows wing picture 3.
            const auto beat = static_cast<size_t>(time / WING_BEAT) % std::size(WING_PICTURES);
            crane->setFrame(wings[static_cast<size_t>(WING_PICTURES[beat])]);
            crane->setPosition(place + Vec2{0, 4 * static_cast<float>(std::sin(time * 1.7))});
        });
        number++;
    }
    // The first move takes no time and puts the flock back at the left. The crossing ends with the
    // leader at 1440, where the hindmost crane, 118 behind, is at 1322 and so beyond the
    // painting's edge before the jump.
    flock->run(
        forever(sequence(moveTo(0, {-80, 520}), moveTo(FLIGHT, {PAINTED.width + 160, 650}), delay(PAUSE))));
}

std::shared_ptr<Node> makePetals(Size screen) {
    // An angle of 208 degrees points to the left and somewhat down, so the petals cross the screen
    // from their start above its right half.
    const EmitterSettings wind{.total = 26,
                               .life = {13, 3},
                               .angle = {208, 18},
                               .placeSpread = {screen.width * 0.6f, 40},
                               .gravity = {-3, -1},
                               .speed = {52, 18},
                               .startSize = {13, 5},
                               .startSpin = {0, 180},
                               .endSpin = {420, 360},
                               .startColor = {1, 1, 1, 0.95f},
                               .endColor = {1, 1, 1, 0.1f},
                               .rate = 1.5f,
                               .additive = false};
    auto petals = std::make_shared<Particles>(wind, "#mainScene/petal.png");
    petals->setPosition(screen.width * 0.75f, screen.height + 20);
    return petals;
}
