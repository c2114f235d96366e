#pragma once

#include "engine/scene/drawable.h"

#include <random>
#include <vector>

// A number that differs from particle to particle: `value`, up to `spread` more or less.
struct Spread {
    float value = 0, spread = 0;
};

// A colour of light with parts from 0 to 1.
struct Light {
    float r = 1, g = 1, b = 1, a = 1;
};

// How an emitter works. Sizes and places are design units, times seconds, angles degrees; a particle's way
// starts at `angle`, where 0 is right and 90 up.
struct EmitterSettings {
    int total = 100;
    // How long it goes on; below 0 for ever.
    double duration = -1;
    Spread life{1, 0};
    Spread angle{90, 0};
    // Where particles start, up to that far from the emitter.
    Vec2 placeSpread{};

    // They fly off and are drawn down, outwards and sideways; or, with `circling`, go around the emitter at a
    // distance that changes while they live.
    bool circling = false;
    Vec2 gravity{};
    Spread speed{}, radialAcceleration{}, tangentialAcceleration{};
    Spread startRadius{}, endRadius{}, degreesPerSecond{};

    // An end size below 0 is the start size.
    Spread startSize{20, 0}, endSize{-1, 0};
    Spread startSpin{}, endSpin{};
    Light startColor{}, startColorSpread{0, 0, 0, 0}, endColor{}, endColorSpread{0, 0, 0, 0};
    // Particles a second; 0 keeps `total` of them alive.
    float rate = 0;
    bool additive = true;
};

enum class ParticleKind { Flower, Galaxy, Fireworks, Spiral, Sun, Meteor, Fire, Smoke, Explosion, Snow };
// A ready-made emitter.
EmitterSettings emitterOf(ParticleKind kind);

// Sends out many small pictures that live for a while. They stay where they are when the emitter moves on.
class Particles : public Drawable {
public:
    explicit Particles(EmitterSettings settings, Frame picture = {});
    Particles(EmitterSettings settings, std::string_view picture);

    void setFrame(Frame to) { frame = std::move(to); }
    int count() const { return static_cast<int>(particles.size()); }

protected:
    void draw(Renderer& renderer) override;

private:
    struct Particle {
        Vec2 place, way;
        // Where the emitter stood when this one started.
        Vec2 home;
        float left;
        float angle, radius, turning, radiusChange;
        float radial, tangential;
        float size, sizeChange, spin, spinChange;
        Light color, colorChange;
    };
    void advance(double seconds);
    void emit();
    void move(Particle& particle, float seconds) const;
    float pick(Spread spread);

    EmitterSettings settings;
    Frame frame;
    std::vector<Particle> particles;
    std::minstd_rand random;
    double passed = 0;
    float due = 0;
};
