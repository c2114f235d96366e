/*
 * Simulates a cloud of short-lived pictures and draws it as one batch of quads. The constructor
 * puts the settings in order and hangs a child node below the emitter, whose frame callback runs
 * the simulation: the living are moved, the expired removed, and then new ones are born as the
 * rate allows. Each particle carries its own speeds and rates of change, picked at birth, so later
 * steps need no more chance. Places are kept relative to where the emitter stood at that birth,
 * and drawing makes up for how far it has gone since.
 */
#include "engine/scene/particles.h"

#include "engine/base/random.h"
#include "engine/engine.h"

#include <algorithm>
#include <cmath>

static constexpr int MOST_PARTICLES = 16000;

// The generator is seeded from the engine's random numbers, so two emitters with equal settings
// still look different.
Particles::Particles(EmitterSettings given, Frame picture)
    : settings(given), frame(std::move(picture)), random(static_cast<unsigned>(randomWhole(1, 1 << 30))) {
    settings.total = std::clamp(settings.total, 0, MOST_PARTICLES);
    // As many are born as die: 240 particles living 3 seconds need 80 a second. The lower limit on
    // life keeps the division away from zero.
    if (settings.rate <= 0)
        settings.rate = static_cast<float>(settings.total) / std::max(settings.life.value, 0.01f);
    if (settings.additive) setBlend(Blend::Additive);
    particles.reserve(static_cast<size_t>(settings.total));
    // A clock of its own, which goes on when somebody stops the emitter's movement.
    add<Node>()->eachFrame([this](double seconds) { advance(seconds); });
}

Particles::Particles(EmitterSettings settings, std::string_view picture)
    : Particles(settings, engine().pictures.get(picture)) {}

// Evenly spread on both sides: {3, 0.6} gives 2.4 to 3.6. Each call moves the generator on.
float Particles::pick(Spread spread) {
    return spread.value + spread.spread * std::uniform_real_distribution<float>(-1, 1)(random);
}

void Particles::emit() {
    const EmitterSettings& s = settings;
    Particle p;
    // The rates of change below divide by this life, so it must stay above 0.
    p.left = std::max(0.01f, pick(s.life));
    float angle = degreesToRadians(pick(s.angle)), speed = pick(s.speed);
    p.place = {pick({0, s.placeSpread.x}), pick({0, s.placeSpread.y})};
    p.way = {std::cos(angle) * speed, std::sin(angle) * speed};
    p.home = getPosition();
    p.angle = angle;
    p.radius = pick(s.startRadius);
    // A steady change that arrives at the end radius just as the life runs out. Size, spin and
    // colour work the same way.
    p.radiusChange = (pick(s.endRadius) - p.radius) / p.left;
    p.turning = degreesToRadians(pick(s.degreesPerSecond));
    p.radial = pick(s.radialAcceleration);
    p.tangential = pick(s.tangentialAcceleration);
    p.size = std::max(0.0f, pick(s.startSize));
    p.sizeChange = s.endSize.value < 0 ? 0 : (std::max(0.0f, pick(s.endSize)) - p.size) / p.left;
    p.spin = pick(s.startSpin);
    p.spinChange = (pick(s.endSpin) - p.spin) / p.left;
    auto light = [this](const Light& value, const Light& spread) {
        auto part = [this](float v, float by) { return std::clamp(pick({v, by}), 0.0f, 1.0f); };
        return Light{part(value.r, spread.r), part(value.g, spread.g), part(value.b, spread.b),
                     part(value.a, spread.a)};
    };
    p.color = light(s.startColor, s.startColorSpread);
    Light end = light(s.endColor, s.endColorSpread);
    p.colorChange = {(end.r - p.color.r) / p.left, (end.g - p.color.g) / p.left, (end.b - p.color.b) / p.left,
                     (end.a - p.color.a) / p.left};
    // A step of no time sets the place from angle and radius; otherwise the particle would first
    // be drawn at its unrelated starting place.
    if (s.circling) move(p, 0);
    particles.push_back(p);
}

void Particles::move(Particle& p, float seconds) const {
    if (settings.circling) {
        p.angle += p.turning * seconds;
        p.radius += p.radiusChange * seconds;
        p.place = {std::cos(p.angle) * p.radius, std::sin(p.angle) * p.radius};
    } else {
        // Exactly on the emitter there is no outward direction, so both accelerations rest there
        // and only gravity acts.
        float distance = p.place.length();
        Vec2 outwards = distance > 0 ? p.place * (1 / distance) : Vec2{};
        Vec2 sideways{-outwards.y, outwards.x};
        p.way = p.way + (outwards * p.radial + sideways * p.tangential + settings.gravity) * seconds;
        p.place = p.place + p.way * seconds;
    }
    p.size = std::max(0.0f, p.size + p.sizeChange * seconds);
    p.spin += p.spinChange * seconds;
    p.color.r += p.colorChange.r * seconds;
    p.color.g += p.colorChange.g * seconds;
    p.color.b += p.colorChange.b * seconds;
    p.color.a += p.colorChange.a * seconds;
}

void Particles::advance(double time) {
    auto seconds = static_cast<float>(time);
    // The last particle takes the place of an expired one, and the index stays so that this one
    // gets its step too. Removal is cheap but changes the drawing order.
    for (size_t i = 0; i < particles.size();) {
        Particle& p = particles[i];
        p.left -= seconds;
        if (p.left > 0) {
            move(p, seconds);
            i++;
        } else {
            p = particles.back();
            particles.pop_back();
        }
    }
    // Tested before the clock moves on, so even a frame longer than the duration lets a short
    // burst emit.
    bool emitting = settings.duration < 0 || passed < settings.duration;
    passed += time;
    if (!emitting) return;
    // Fractions carry over: 80 a second over 1/60 second is 1.33, which makes one particle now and
    // leaves 0.33 for the next frame.
    due += settings.rate * seconds;
    while (due >= 1) {
        due -= 1;
        // At the limit births are dropped, not saved up, so no sudden crowd follows when room
        // appears.
        if (count() < settings.total) emit();
    }
}

void Particles::draw(Renderer& renderer) {
    if (particles.empty()) return;
    const Texture* texture = frame.texture.get();
    Size whole = texture ? texture->getSize() : Size{1, 1};
    const Rect& all = frame.rect;
    const Rect from = frame.isCut() ? frame.inked : all;
    float left = from.x / whole.width, right = (from.x + from.width) / whole.width;
    float top = from.y / whole.height, bottom = (from.y + from.height) / whole.height;
    // How far the picture reaches to each side of its middle; 1 is all the way.
    float toLeft = 1, toRight = 1, toTop = 1, toBottom = 1;
    if (frame.isCut()) {
        // If the inked part starts at 20 of 100 and is 50 wide, the quad reaches 0.6 to the left
        // and 0.4 to the right, so the picture keeps its middle.
        toLeft = 1 - 2 * (from.x - all.x) / all.width;
        toRight = 2 * (from.x + from.width - all.x) / all.width - 1;
        toTop = 1 - 2 * (from.y - all.y) / all.height;
        toBottom = 2 * (from.y + from.height - all.y) / all.height - 1;
    }
    const Transform& t = shownTransform;
    // Takes the emitter's own placement out again. `home` and `now` are places in the parent, so
    // their difference must be turned and scaled by the parent alone; being a difference, it
    // leaves out the translation.
    Transform parent = t * toParent().inverse();
    Vec2 now = getPosition();
    auto byte = [](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    float red = shownColor.r / 255.0f, green = shownColor.g / 255.0f, blue = shownColor.b / 255.0f;
    float opacity = shownColor.a / 255.0f;

    std::span<Vertex> corners = renderer.room(count(), texture, blend, effect.get());
    for (const Particle& p : particles) {
        Vec2 back = p.home - now;
        Vec2 centre =
            t(p.place) + Vec2{parent.a * back.x + parent.c * back.y, parent.b * back.x + parent.d * back.y};
        float half = p.size / 2, turned = degreesToRadians(-p.spin);
        // Half the size is already in here, so `side` and `up` reach from the middle to the edges.
        // One size serves both, which makes the full picture square whatever its proportions.
        float cos = std::cos(turned) * half, sin = std::sin(turned) * half;
        Vec2 side{t.a * cos + t.c * sin, t.b * cos + t.d * sin};
        Vec2 up{-t.a * sin + t.c * cos, -t.b * sin + t.d * cos};
        Color color{byte(p.color.r * red), byte(p.color.g * green), byte(p.color.b * blue),
                    byte(p.color.a * opacity)};
        auto corner = [&](float aside, float above, float u, float v) {
            const Vec2 at = centre + side * aside + up * above;
            return Vertex{at.x, at.y, u, v, color};
        };
        corners[0] = corner(-toLeft, -toBottom, left, bottom);
        corners[1] = corner(toRight, -toBottom, right, bottom);
        corners[2] = corner(toRight, toTop, right, top);
        corners[3] = corner(-toLeft, toTop, left, top);
        corners = corners.subspan(4);
    }
}
