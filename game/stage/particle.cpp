/*
 * Builds particle emitters, either from fixed settings or from an engine kind with a given
 * picture, and makes a node wander by starting random moves, scales and turns on a timer.
 */
#include "game/stage/particle.h"

#include "engine/base/random.h"

std::shared_ptr<Particles> particle::DemoBigFlower() {
    EmitterSettings petals;
    petals.total = 200;
    petals.gravity = {0, -10};
    petals.angle = {90, 360};
    petals.speed = {60, 20};
    petals.tangentialAcceleration = {-10, 0};
    petals.life = {10, 1};
    petals.startColor = {0.5f, 0.5f, 0.1f, 1};
    petals.startColorSpread = {0.5f, 0.5f, 0.5f, 1};
    petals.endColor = petals.endColorSpread = {0.1f, 0.1f, 0.1f, 0.2f};
    petals.startSize = {30, 20};
    petals.rate = 20;
    return std::make_shared<Particles>(petals);
}

std::shared_ptr<Particles> particle::getParticle(ParticleKind kind, std::string_view imgPath) {
    return std::make_shared<Particles>(emitterOf(kind), imgPath);
}

void particle::mathRound(Node& emitter, double unloadTime, double moveTime, double scaleTime,
                         double updateTime) {
    Vec2 home = emitter.getPosition();
    ActionHandle wandering = emitter.every(updateTime, [=, &emitter] {
        // A whole number up to 50 either way, shifted by -30, 0 or 30: 20 with -1 gives -10. It is
        // added to the starting place, so the steps don't drift.
        auto away = [] { return static_cast<float>(randomWhole(-50, 50) + 30 * randomWhole(-1, 1)); };
        auto part = [] { return static_cast<float>(randomWhole(0, 99)) / 100; };
        emitter.run(moveTo(moveTime, home + Vec2{away(), away()}));
        emitter.run(scaleTo(scaleTime, 0.5f + 0.5f * part()));
        emitter.run(rotateTo(scaleTime, 0.5f + 50 * part()));
    });
    // This only ends the starting of new moves; those under way play out, so the node may rest
    // away from home.
    emitter.after(unloadTime, [wandering]() mutable { wandering.stop(); });
}
