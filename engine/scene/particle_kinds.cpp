/*
 * Turns a particle kind into a filled-in emitter description, one case per kind. It keeps no state
 * and starts nothing: the settings go back by value, and a Particles node built from them does the
 * moving and drawing. Where a case leaves `rate` alone, that node works it out from `total` and
 * `life`, so changing either of these also changes how fast particles are born.
 */
#include "engine/scene/particles.h"

// Each kind starts from the same emitter and says only what makes its look.
EmitterSettings emitterOf(ParticleKind kind) {
    // What a case leaves out keeps its default from the header: an endless emission, additive
    // light, and a size that stays as it began.
    EmitterSettings s;
    switch (kind) {
    case ParticleKind::Flower:
        s.total = 240;
        s.life = {3, 0.6f};
        // 90 give or take 360 covers the whole circle, so particles leave in every direction.
        s.angle = {90, 360};
        s.speed = {90, 12};
        // Below 0 this pulls back towards the emitter, while the tangential part bends the path
        // sideways.
        s.radialAcceleration = {-55, 0};
        s.tangentialAcceleration = {22, 0};
        s.startSize = {26, 8};
        s.startColor = {0.9f, 0.45f, 0.6f, 0.9f};
        s.startColorSpread = {0.1f, 0.25f, 0.25f, 0};
        s.endColor = {0.5f, 0.1f, 0.3f, 0};
        return s;
    case ParticleKind::Galaxy:
        s.total = 220;
        s.circling = true;
        s.life = {4, 1};
        s.angle = {0, 360};
        s.startRadius = {130, 20};
        s.endRadius = {0, 6};
        // Over a mean life of 4 seconds this comes to 75 * 4 = 300 degrees, while the radius
        // shrinks from about 130 to about 0.
        s.degreesPerSecond = {75, 10};
        s.startSize = {24, 8};
        s.endSize = {8, 3};
        s.startColor = {0.25f, 0.35f, 0.85f, 0.9f};
        s.startColorSpread = {0.15f, 0.15f, 0.15f, 0};
        s.endColor = {0.8f, 0.8f, 1, 0.1f};
        return s;
    case ParticleKind::Fireworks:
        s.total = 600;
        s.life = {2.6f, 0.8f};
        s.angle = {90, 22};
        s.speed = {230, 45};
        s.gravity = {0, -110};
        s.startSize = {9, 3};
        s.startColor = {0.6f, 0.6f, 0.6f, 1};
        // Each part is picked by itself between 0.2 and 1, so the particles get many different
        // hues.
        s.startColorSpread = {0.4f, 0.4f, 0.4f, 0};
        s.endColor = {0.3f, 0.3f, 0.3f, 0};
        s.endColorSpread = {0.2f, 0.2f, 0.2f, 0};
        return s;
    case ParticleKind::Spiral:
        s.total = 320;
        s.circling = true;
        // Without spread in life, radius or turning, the particles share one path of 200 * 5 =
        // 1000 degrees, and those born one after another line up along it as an arm.
        s.life = {5, 0};
        s.angle = {0, 0};
        s.startRadius = {0, 0};
        s.endRadius = {170, 0};
        s.degreesPerSecond = {200, 0};
        s.startSize = {14, 2};
        s.endSize = {26, 4};
        s.startColor = {0.9f, 0.8f, 0.4f, 0.9f};
        s.endColor = {0.8f, 0.2f, 0.1f, 0};
        return s;
    case ParticleKind::Sun:
        s.total = 300;
        s.life = {1, 0.4f};
        s.angle = {90, 360};
        s.speed = {24, 6};
        s.startSize = {38, 10};
        s.startColor = {0.8f, 0.35f, 0.12f, 1};
        s.endColor = {0.3f, 0.05f, 0, 0};
        return s;
    case ParticleKind::Meteor:
        s.total = 180;
        s.life = {1.8f, 0.6f};
        s.angle = {45, 4};
        s.speed = {70, 10};
        // Pulls the same way as the 45 degree start, so the particles gain speed along their path
        // instead of curving off.
        s.gravity = {120, 120};
        s.startSize = {50, 12};
        s.endSize = {10, 4};
        s.startColor = {0.35f, 0.5f, 0.8f, 1};
        s.endColor = {0, 0.05f, 0.3f, 0};
        return s;
    case ParticleKind::Fire:
        s.total = 260;
        s.life = {1.6f, 0.4f};
        s.angle = {90, 12};
        s.placeSpread = {34, 6};
        s.speed = {85, 25};
        s.startSize = {48, 12};
        s.endSize = {12, 4};
        s.startColor = {0.8f, 0.32f, 0.1f, 1};
        s.endColor = {0.25f, 0.02f, 0, 0};
        return s;
    case ParticleKind::Smoke:
        s.total = 120;
        s.additive = false;
        s.life = {3.6f, 0.8f};
        s.angle = {90, 8};
        s.placeSpread = {16, 4};
        s.speed = {42, 12};
        s.startSize = {40, 10};
        s.endSize = {90, 15};
        s.startSpin = {0, 90};
        s.endSpin = {0, 180};
        s.startColor = {0.75f, 0.75f, 0.75f, 0.35f};
        s.endColor = {0.9f, 0.9f, 0.9f, 0};
        return s;
    case ParticleKind::Explosion:
        s.total = 420;
        // 0.12 seconds at 4000 a second would make at least 480, more than `total`, so the burst
        // fills up to 420 and then stops for good.
        s.duration = 0.12;
        s.rate = 4000;
        s.life = {1.6f, 0.7f};
        s.angle = {90, 360};
        s.speed = {110, 70};
        s.startSize = {18, 9};
        s.endSize = {4, 2};
        s.startColor = {0.9f, 0.55f, 0.2f, 1};
        s.startColorSpread = {0.1f, 0.25f, 0.15f, 0};
        s.endColor = {0.4f, 0.1f, 0.05f, 0};
        return s;
    case ParticleKind::Snow:
        s.total = 260;
        s.additive = false;
        s.life = {9, 2};
        s.angle = {-90, 10};
        // Reaches 540 to each side, a strip 1080 wide from which the flakes sink.
        s.placeSpread = {540, 0};
        s.speed = {75, 25};
        s.gravity = {3, -4};
        s.startSize = {11, 5};
        s.startColor = {1, 1, 1, 0.95f};
        s.endColor = {1, 1, 1, 0};
        return s;
    }
    return s;
}
