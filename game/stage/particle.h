#pragma once

#include "engine/scene/particles.h"

#include <memory>
#include <string_view>

// Ready-made emitters of particles, and a way to make one wander.
namespace particle {

// Big slow petals of light in all directions; it needs a picture.
std::shared_ptr<Particles> DemoBigFlower();
// An emitter of the engine's kinds with a picture of one's own.
std::shared_ptr<Particles> getParticle(ParticleKind kind, std::string_view imgPath);

// Lets an emitter wander about the place where it stands for `unloadTime` seconds, never further than 80 away
// on either axis. A new move of `moveTime` starts every `updateTime`, with turns and scales of `scaleTime`.
void mathRound(Node& emitter, double unloadTime, double moveTime = 0.3, double scaleTime = 1,
               double updateTime = 0.2);

} // namespace particle
