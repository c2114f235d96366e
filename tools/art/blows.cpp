// What strikes in a fight: each element has its own way. The words stand in moment.h.
#include <array>
#include <cmath>

#include "moment.h"

namespace {

// Draws one picture of an effect per call, from the share m.t of the movement that has passed, the
// radius m.r, the colour m.light and, for the blows, the power. The small helpers at the top turn
// time into progress and draw single shapes around (0, 0); the functions below layer them, later
// shapes covering earlier ones. Nothing is kept between calls: what is strewn about comes from
// Chance. Angles given to spike() and crescent() are in radians, those given to slash() and the
// brush's at() in degrees.
constexpr double DEGREES = M_PI / 180;
const Colour WHITE = rgb(0xffffff);

// How far something is that begins and ends within the whole, from 0 to 1.
double within(double t, double from, double to) {
    // The two ends must differ, as their distance is the divisor. within(0.35, 0.06, 0.7) is 0.29
    // / 0.64, about 0.45; outside the span it stays at 0 or 1.
    return std::clamp((t - from) / (to - from), 0.0, 1.0);
}
// Fast at first and slow at the end: half the time already gives 0.875 of the way.
double quickly(double t) {
    return 1 - std::pow(1 - t, 3);
}

// A splinter of light that points away from the middle.
void spike(const Moment& m, double turn, double from, double to, double wide, Colour colour) {
    // The widest place lies at 30 percent of the length. The vector (-y, x) stands at a right
    // angle to the direction, so wide is measured to each side and the spike is twice as thick
    // there.
    const double x = std::cos(turn), y = std::sin(turn), widest = from + (to - from) * 0.3;
    cairo_move_to(m.b.cr, x * from, y * from);
    cairo_line_to(m.b.cr, x * widest - y * wide, y * widest + x * wide);
    cairo_line_to(m.b.cr, x * to, y * to);
    cairo_line_to(m.b.cr, x * widest + y * wide, y * widest - x * wide);
    cairo_close_path(m.b.cr);
    m.b.fill(colour);
    // The path outlasts the fill, so it is dropped here, or the next shape would include it.
    m.b.clear();
}

// The trace of something sharp: part of a circle, thick in its middle.
void crescent(const Moment& m, double radius, double from, double to, double thick, Colour colour) {
    // An empty arc or no thickness draws nothing, so slash() can call this before its arc has
    // opened.
    if (to <= from || thick <= 0) return;
    constexpr int STEPS = 24;
    // The first half of the points runs along the outer edge, the second half back along the inner
    // one. With a radius of 100 and a thickness of 10 the middle reaches from 96.5 to 106.5, and
    // at both ends the edges meet in a point.
    for (int i = 0; i <= 2 * STEPS; ++i) {
        const double at = (i <= STEPS ? i : 2 * STEPS - i) / double(STEPS),
                     edge = thick * std::pow(std::sin(at * M_PI), 0.7) * (i <= STEPS ? 0.65 : -0.35);
        const double angle = from + (to - from) * at;
        // Cairo takes the first line_to on an empty path as a move_to, so the path must be empty
        // on entry.
        cairo_line_to(m.b.cr, std::cos(angle) * (radius + edge), std::sin(angle) * (radius + edge));
    }
    cairo_close_path(m.b.cr);
    m.b.fill(colour);
    m.b.clear();
}

// A crescent that is drawn from one end to the other and thins out, with its own light around it.
void slash(const Moment& m, double turn, double t, double size, Colour colour) {
    // Callers pass the clamped result of within(), so 0 means not begun and 1 means over; neither
    // leaves a mark.
    if (t <= 0 || t >= 1) return;
    const double reach = quickly(within(t, 0, 0.3)), left = 1 - within(t, 0.3, 1);
    m.b.at(0, 0, turn, 1, [&] {
        // The circle's centre moves down so that the top of the arc passes a quarter of size above
        // the middle.
        cairo_translate(m.b.cr, 0, size * 0.75);
        // The head runs from -155 to -25 degrees by t = 0.3. The tail sets off at 0.25 and gets
        // only as far as -65, so it never catches up and the trace still has 40 degrees when it
        // has thinned to nothing.
        const double from = -155 * DEGREES, to = from + 130 * DEGREES * reach,
                     tail = from + 90 * DEGREES * within(t, 0.25, 1);
        // Three crescents on the same arc, each thinner and brighter than the one before: the
        // light around, the colour and a white core.
        crescent(m, size, tail, to, size * 0.3 * left, colour.alpha(0.35 * left));
        crescent(m, size, tail, to, size * 0.17 * left, lighter(colour, 0.25).alpha(0.95));
        crescent(m, size, tail, to, size * 0.07 * left, WHITE);
    });
}

// The moment of the hit: a star and a ring that runs outwards.
void impact(const Moment& m, double t, double size, Colour colour) {
    if (t <= 0 || t >= 1) return;
    const double fade = std::pow(1 - t, 1.5), grown = quickly(t);
    m.glow(0, 0, size * (0.4 + 0.5 * grown), colour.alpha(0.7 * fade));
    // Twelve spikes stand 30 degrees apart. Those with i divisible by 3 have full length, which
    // makes a star of four long rays, and the power turns it by 17 degrees a step.
    for (int i = 0; i < 12; ++i)
        spike(m, (i * 30 + 12 + m.power * 17) * DEGREES, size * 0.3 * grown,
              size * (i % 3 ? 0.55 : 1) * (0.45 + 0.6 * grown), size * 0.055 * fade,
              lighter(colour, 0.7).alpha(fade));
    m.b.circle(0, 0, size * (0.25 + 0.7 * grown));
    m.b.line(lighter(colour, 0.5).alpha(0.8 * fade), size * 0.09 * fade);
    m.b.clear();
    m.glow(0, 0, size * 0.42 * (1 - t), WHITE.alpha(0.95));
}

// Sparks that fly outwards and leave a line behind them.
void sparks(const Moment& m, int count, double far, double thick, Colour colour) {
    const double grown = quickly(m.t), fade = fadeOut(m.t);
    m.scatter(count, [&](Chance& chance) {
        // A spark begins at a fifth of its reach. Its tail shortens with time, but the 2 at the
        // end keeps it from vanishing before it has faded.
        const double turn = chance.between(0, 2 * M_PI), reach = m.r * far * chance.between(0.5, 1),
                     at = reach * (0.2 + 0.8 * grown), length = m.r * 0.2 * (1 - m.t) + 2;
        m.b.at(0, m.r * 0.16 * m.t * m.t, 0, 1, [&] {
            // Early on a tail can be longer than the way flown; without the limit it would stick
            // out on the other side of the middle.
            spike(m, turn, std::max(0.0, at - length), at, m.r * thick * (0.5 + chance.next()) * fade,
                  mix(colour, WHITE, chance.next() * 0.7).alpha(fade));
        });
    });
}

// 0.74, 0.87 and 1 for powers 0, 1 and 2; higher powers add no more size.
double strength(const Moment& m) {
    return 0.74 + 0.13 * std::min(m.power, 2);
}

} // namespace

// Blades that cross, and splinters of gold.
void metalBlow(const Moment& m) {
    const double size = m.r * strength(m);
    impact(m, within(m.t, 0.06, 0.7), size * 0.8, m.light);
    constexpr std::array TURNS = {-32.0, 38.0, -14.0};
    // The power picks the direction, so blows in a row look different: 0 gives -32, 1 gives 38, 2
    // gives -14 and 3 begins again.
    slash(m, TURNS[m.power % 3], within(m.t, 0, 0.75), size, m.light);
    // From power 2 on a second blade crosses the first, a little later.
    if (m.power >= 2) slash(m, 66, within(m.t, 0.14, 0.95), size, m.light);
    sparks(m, 20 + 8 * m.power, 0.95, 0.022, m.light);
}

// Leaves in a whirl, a shoot that whips.
void woodBlow(const Moment& m) {
    const double size = m.r * strength(m), fade = fadeOut(m.t);
    impact(m, within(m.t, 0, 0.6), size * 0.7, m.light);
    slash(m, m.power % 2 ? 150 : -30, within(m.t, 0, 0.8), size * 0.9, darker(m.light, 0.15));
    if (m.power >= 2) slash(m, 60, within(m.t, 0.12, 0.95), size * 0.9, m.light);
    m.scatter(24 + 8 * m.power, [&](Chance& chance) {
        // In degrees. A leaf circles the middle by 260 over the movement while its distance grows,
        // which makes the whirl; its own spin is added below.
        const double turn = chance.between(0, 360) + m.t * 260,
                     far = size * (0.15 + quickly(m.t) * chance.between(0.45, 1.05));
        m.b.at(std::cos(turn * DEGREES) * far, std::sin(turn * DEGREES) * far, turn + m.t * 400,
               m.r / 100 * chance.between(0.7, 1.5), [&] {
                   m.b.path("M0,-13 C9,-6 8,6 0,13 C-8,6 -9,-6 0,-13 Z");
                   m.b.fillDown(mix(m.light, rgb(0xf4ffb0), chance.next()).alpha(fade),
                                darker(m.light, 0.35).alpha(fade));
                   m.b.path("M0,-11 L0,12");
                   m.b.line(rgb(0xf0ffd0, 0.7 * fade), 1.2);
               });
    });
}

// A wave that breaks: rings, foam and drops with tails.
void waterBlow(const Moment& m) {
    const double size = m.r * strength(m), fade = fadeOut(m.t), grown = quickly(m.t);
    m.glow(0, 0, size * (0.5 + 0.4 * grown), m.light.alpha(0.5 * fade));
    // Two waves, and a third from power 1 on. Each starts 0.1 after the one before and is a little
    // smaller.
    for (int i = 0; i < 2 + std::min(m.power, 1); ++i) {
        const double at = within(m.t, i * 0.1, 0.7 + i * 0.12);
        slash(m, -40 + i * 95 + m.power * 30, at, size * (0.95 - i * 0.12), m.light);
    }
    for (int i = 0; i < 2; ++i)
        m.b.at(0, size * 0.25, 0, 1, [&] {
            // The flattening makes an ellipse of the circle, like a ring on water seen from the
            // side.
            cairo_scale(m.b.cr, 1, 0.4);
            m.b.circle(0, 0, size * (0.2 + 0.75 * quickly(within(m.t, i * 0.12, 1))));
            m.b.line(lighter(m.light, 0.5 + i * 0.3).alpha(0.85 * fade), size * 0.08 * fade);
        });
    m.b.clear();
    m.scatter(26 + 8 * m.power, [&](Chance& chance) {
        // Negative angles point up, since y grows downwards: the drops leave in a fan above the
        // middle.
        const double up = chance.between(-160, -20) * DEGREES, speed = size * chance.between(0.6, 1.35);
        // The way out slows down while the fall grows with the square of the time, so a drop
        // rises, turns and comes down.
        const double x = std::cos(up) * speed * grown,
                     y = std::sin(up) * speed * grown + size * 1.1 * m.t * m.t + size * 0.15;
        // The direction of flight, roughly: the push fades with 1 - t while the fall gains 2.2 *
        // t, the slope of 1.1 * t * t. At the end it points straight down.
        const double fall = std::atan2(std::sin(up) * (1 - m.t) * 1.6 + 2.2 * m.t, std::cos(up) * (1 - m.t));
        // The drop is drawn with its head up and its tail below, so one that flies straight up, at
        // -90 degrees, needs a turn of 0.
        m.b.at(x, y, fall / DEGREES + 90, m.r / 100 * chance.between(0.6, 1.5), [&] {
            m.b.path("M0,-9 C6,-6 6,3 0,14 C-6,3 -6,-6 0,-9 Z");
            m.b.fillDown(WHITE.alpha(fade), m.light.alpha(fade));
        });
    });
    m.glow(0, 0, size * 0.4 * (1 - m.t), WHITE.alpha(0.9));
}

// A ball of fire that turns to smoke, with tongues and embers.
void fireBlow(const Moment& m) {
    const double size = m.r * strength(m), grown = quickly(m.t);
    m.glow(0, 0, size * 1.05, m.light.alpha(0.45 * fadeOut(m.t)));
    // From the back to the front: dark flame that becomes smoke, the element's colour, then the
    // pale core. Each layer is smaller and stays nearer to the middle, so the darker ones show
    // around it.
    for (int layer = 0; layer < 3; ++layer)
        m.scatter(13, [&](Chance& chance) {
            // Puffs start up to 0.12 late, so the ball doesn't swell all at once, yet they all end
            // together.
            const double turn = chance.between(0, 2 * M_PI), own = within(m.t, chance.next() * 0.12, 1);
            const double far = size * chance.between(0.2, 0.62) * quickly(own) * (1 - layer * 0.22);
            const double puff = size * (0.34 - layer * 0.08) * (0.5 + quickly(own)) * (1 - own * 0.35);
            const Colour tone = layer == 0   ? mix(darker(m.light, 0.35), rgb(0x281418), own)
                                : layer == 1 ? mix(m.light, rgb(0xb83010), own)
                                             : mix(rgb(0xfff3b0), m.light, own);
            // The two bright layers are gone at 0.85 of a puff's time, while the back one lasts to
            // the end: the fire goes out and smoke remains.
            const double left = 1 - within(own, layer == 0 ? 0.5 : 0.35, layer == 0 ? 1 : 0.85);
            m.glow(std::cos(turn) * far, std::sin(turn) * far - size * 0.28 * own, puff,
                   tone.alpha((layer == 0 ? 0.7 : 0.95) * left));
        });
    m.scatter(10 + 3 * m.power, [&](Chance& chance) {
        const double turn = chance.between(0, 360), left = 1 - within(m.t, 0.15, 0.7);
        // The tongues are gone from 0.7 on.
        if (left <= 0) return;
        m.b.at(0, 0, turn, size / 100 * (0.5 + 0.7 * grown), [&] {
            m.b.path("M-11,-30 C-14,-60 2,-70 0,-104 C14,-78 14,-52 10,-30 Z");
            m.b.fillDown(m.light.alpha(0.1 * left), rgb(0xffe890, 0.9 * left));
        });
    });
    sparks(m, 20 + 6 * m.power, 1, 0.016, m.light);
    m.glow(0, 0, size * 0.5 * (1 - m.t), rgb(0xfffbe0));
}

// The ground bursts: rocks fly, dust rises.
void earthBlow(const Moment& m) {
    const double size = m.r * strength(m), fade = fadeOut(m.t), grown = quickly(m.t);
    // The dust is drawn first and lies behind the rocks. It spreads 0.7 sideways but 0.4 up and
    // down, flat along the ground.
    m.scatter(16, [&](Chance& chance) {
        const double turn = chance.between(0, 2 * M_PI);
        m.glow(std::cos(turn) * size * 0.7 * grown, std::sin(turn) * size * 0.4 * grown + size * 0.15,
               size * (0.2 + 0.28 * grown), mix(m.light, rgb(0xe8d8b8), chance.next()).alpha(0.55 * fade));
    });
    impact(m, within(m.t, 0, 0.55), size * 0.85, lighter(m.light, 0.2));
    m.scatter(15 + 6 * m.power, [&](Chance& chance) {
        const double up = chance.between(-175, -5) * DEGREES, speed = size * chance.between(0.55, 1.25);
        const double x = std::cos(up) * speed * grown,
                     y = std::sin(up) * speed * grown + size * 1.25 * m.t * m.t + size * 0.1;
        // The square makes small rocks common and big ones rare: a draw of 0.5 gives a factor of
        // 1.025, a draw near 1 almost 2.6.
        m.b.at(x, y, chance.between(0, 360) + m.t * 320, m.r / 100 * (0.5 + 2.1 * std::pow(chance.next(), 2)),
               [&] {
                   m.b.path("M-9,-4 L-3,-10 L7,-7 L10,2 L3,9 L-7,7 Z");
                   // The outline goes under the fill, which then covers its inner half.
                   m.b.line(rgb(0x3a2410, fade), 2);
                   m.b.fillDown(lighter(m.light, 0.3).alpha(fade), darker(m.light, 0.55).alpha(fade));
               });
    });
}

// Three claws tear through the picture.
void clawBlow(const Moment& m) {
    const double size = m.r * strength(m);
    impact(m, within(m.t, 0.1, 0.6), size * 0.6, m.light);
    m.b.at(0, 0, m.power % 2 ? 70 : 0, 1, [&] {
        for (int i = -1; i <= 1; ++i) {
            // The claws follow each other: they start at 0, 0.05 and 0.1 and end at 0.8, 0.85 and
            // 0.9.
            const double t = within(m.t, 0.05 * (i + 1), 0.85 + 0.05 * i), left = 1 - within(t, 0.35, 1);
            if (t <= 0) continue;
            m.b.at(i * size * 0.36, i * size * 0.12, -52, size / 100, [&] {
                // It grows from where it begins, pointed all the way.
                cairo_translate(m.b.cr, -105, 0);
                // The lower limit matters: a scale of 0 can't be inverted, and cairo would put the
                // whole context into an error state.
                cairo_scale(m.b.cr, std::max(0.05, quickly(within(t, 0, 0.3))), 1);
                m.b.path("M0,6 C65,-24 145,-24 210,-2 C145,-4 65,2 0,6 Z");
                // All three passes use the same path, from the widest to the narrowest: a coloured
                // rim, a dark edge, then the pale wound.
                m.b.line(m.light.alpha(0.75 * left), 13 * left);
                m.b.line(rgb(0x3a0410, 0.8 * left), 5 * left);
                m.b.fill(rgb(0xffe8ec, left));
            });
        }
    });
    sparks(m, 14, 0.9, 0.018, m.light);
}

// The breath and the turning both come back at t = 1 to where they were at 0, so the pictures can
// be repeated without a jump.
void orb(const Moment& m) {
    const double breath = 1 + 0.08 * std::sin(m.t * 2 * M_PI);
    m.glow(0, 0, m.r * breath, m.light.alpha(0.75));
    for (int i = 0; i < 3; ++i)
        m.b.at(0, 0, m.t * 360 + i * 120, 1,
               [&] { crescent(m, m.r * 0.52, 0, 1.7, m.r * 0.13, lighter(m.light, 0.5).alpha(0.9)); });
    m.glow(0, 0, m.r * 0.62 * breath, lighter(m.light, 0.3));
    m.glow(0, 0, m.r * 0.36 * breath, WHITE);
}

void storm(const Moment& m) {
    constexpr int BLOWS = 9;
    // The starts lie 0.075 apart and a blow lasts 0.3, so several overlap. The ninth begins at 0.6
    // and ends at 0.9, when the big last one from 0.72 is already under way.
    for (int i = 0; i < BLOWS; ++i) {
        // The seed depends on the blow and not on the time, so a blow keeps its place from picture
        // to picture.
        Chance chance(m.seed + static_cast<uint32_t>(i) * 31u);
        const double from = i * 0.075, t = within(m.t, from, from + 0.3);
        const double x = m.r * chance.between(-0.4, 0.4), y = m.r * chance.between(-0.4, 0.4);
        // Steps of 137.5 degrees keep neighbouring blows far apart in direction: 0, 137.5, 275,
        // then 52.5 after a full turn.
        const double turn = i * 137.5;
        m.b.at(x, y, 0, 1, [&] {
            impact(m, within(m.t, from, from + 0.2), m.r * 0.36, m.light);
            slash(m, turn, t, m.r * 0.62, m.light);
        });
    }
    const double last = within(m.t, 0.72, 1);
    impact(m, last, m.r, m.light);
    slash(m, -30, last, m.r * 0.95, m.light);
    slash(m, 62, within(m.t, 0.76, 1), m.r * 0.95, m.light);
}

void iceBlock(const Moment& m) {
    // The growth counts from -0.05, so the first picture already shows the ice at about 0.42 of
    // its height. From 0.86 on it breaks up.
    const double grown = quickly(within(m.t, -0.05, 0.25)), gone = within(m.t, 0.86, 1), left = 1 - gone;
    m.glow(0, m.r * 0.1, m.r, m.light.alpha(0.4 * left * grown));
    for (int i = 0; i < 13; ++i) {
        Chance chance(m.seed + static_cast<uint32_t>(i) * 97u);
        // The whole-number i / 2 deals the crystals out from the middle to alternating sides: 0,
        // 0, 1, -1, 2, -2 and so on, over 6.5. Those further out are shorter, from 1.75 down to
        // about 0.87 of the radius, and lie in front.
        const double side = (i % 2 ? -1 : 1) * (i / 2) / 6.5,
                     tall = m.r * (1.75 - std::abs(side) * 0.95) * grown;
        const double wide = m.r * chance.between(0.13, 0.2), x = side * m.r * 0.72;
        // While the ice goes, the crystals slide outwards and sink a little.
        m.b.at(x + side * m.r * 0.5 * gone, m.r * (0.92 + 0.2 * gone), side * 34 + chance.between(-5, 5), 1,
               [&] {
                   // A crystal grows out of mist: neither its sides nor its edges reach the ground.
                   auto edge = [&](double width, double light) {
                       // White at half the crystal's height, nothing at its foot; above the half
                       // the gradient keeps its first colour.
                       cairo_pattern_t* p = cairo_pattern_create_linear(0, -tall * 0.5, 0, 0);
                       cairo_pattern_add_color_stop_rgba(p, 0, 1, 1, 1, light * left);
                       cairo_pattern_add_color_stop_rgba(p, 1, 1, 1, 1, 0);
                       cairo_set_source(m.b.cr, p);
                       // The context holds its own reference to the pattern, so this one can be
                       // given up before the stroke.
                       cairo_pattern_destroy(p);
                       cairo_set_line_width(m.b.cr, width);
                       cairo_stroke(m.b.cr);
                   };
                   cairo_move_to(m.b.cr, -wide, 0);
                   cairo_line_to(m.b.cr, -wide * 0.85, -tall * 0.78);
                   cairo_line_to(m.b.cr, 0, -tall);
                   cairo_line_to(m.b.cr, wide * 0.9, -tall * 0.72);
                   cairo_line_to(m.b.cr, wide, 0);
                   // The path is left open at the foot, so the stroke draws no line along the
                   // ground. The fill must come before edge(), whose stroke uses up the path.
                   m.b.fillDown(rgb(0xf4fcff, 0.42 * left), m.light.alpha(0));
                   edge(2, 0.85);
                   cairo_move_to(m.b.cr, -wide * 0.2, 0);
                   cairo_line_to(m.b.cr, 0, -tall);
                   edge(1.4, 0.5);
               });
    }
    m.scatter(16, [&](Chance& chance) {
        // The even power leaves no negative values and turns the wave into short flashes: half a
        // swing is down to 0.004. Each glint shines three times in the movement, at its own
        // moments.
        const double shine = std::pow(std::sin((m.t * 3 + chance.next()) * M_PI), 8) * left * grown;
        m.glow(m.r * chance.between(-0.7, 0.7), m.r * chance.between(-0.7, 0.8), m.r * 0.09,
               WHITE.alpha(shine));
    });
}

void shreds(const Moment& m) {
    const double fade = fadeOut(m.t), grown = quickly(m.t);
    impact(m, within(m.t, 0, 0.6), m.r * 0.85, m.light);
    m.scatter(26, [&](Chance& chance) {
        // A shred flies out along turn and sinks with the square of the time; its spin goes either
        // way, by at most 150 degrees.
        const double turn = chance.between(0, 360), far = m.r * chance.between(0.4, 1) * grown;
        m.b.at(std::cos(turn * DEGREES) * far, std::sin(turn * DEGREES) * far + m.r * 0.3 * m.t * m.t,
               turn + m.t * 300 * (chance.next() - 0.5), m.r / 100 * chance.between(0.8, 1.9), [&] {
                   m.b.path("M-12,-3 C-5,-10 5,3 13,-5 L10,3 C4,10 -6,-2 -10,6 Z");
                   m.b.line(rgb(0x4a2030, 0.6 * fade), 1.5);
                   m.b.fillDown(lighter(m.light, 0.5).alpha(fade), darker(m.light, 0.1).alpha(fade));
               });
    });
}

void speedLines(const Moment& m) {
    m.scatter(46, [&](Chance& chance) {
        // The speed is a whole number, so at t = 1 each line is back where it was at 0 and the
        // movement can repeat.
        const double y = m.b.h * (chance.next() - 0.5), length = m.b.w * chance.between(0.2, 0.6),
                     speed = 1 + chance.below(2), way = m.b.w + length;
        // The line reaches from x to the left by its length. At the start of its way its tip
        // touches the right edge, at the end its tail is at the left one, so the jump back happens
        // out of sight.
        const double x = m.b.w / 2 + length - std::fmod(m.t * speed + chance.next(), 1) * way;
        const double near = chance.next();
        m.b.at(x, y, 180, 1, [&] {
            // The square makes most lines thin; the thick ones are also whiter and less
            // transparent, as if closer.
            spike(m, 0, 0, length, 0.6 + 2.6 * near * near,
                  mix(m.light, WHITE, near).alpha(0.25 + 0.6 * near));
        });
    });
}

void tunnel(const Moment& m) {
    // Half the diagonal, so the background and the streaks reach into the corners.
    const double far = std::hypot(m.b.w, m.b.h) / 2;
    m.b.box(-m.b.w / 2, -m.b.h / 2, m.b.w, m.b.h);
    m.b.fillRound(0, 0, far, lighter(m.light, 0.15), darker(m.light, 0.88));
    m.b.clear();
    m.scatter(150, [&](Chance& chance) {
        // Every streak runs its way twice and ends where it began. The square speeds it up: half
        // its life brings it to 0.375 of the distance, the end to 1.2, beyond the corners, where
        // it can start again unseen.
        const double turn = chance.between(0, 2 * M_PI), life = std::fmod(m.t * 2 + chance.next(), 1),
                     at = far * (0.1 + 1.1 * life * life), near = chance.next();
        // Bright and dark streaks are mixed, and they grow longer and thicker on the way out.
        spike(m, turn, at, at + far * (0.08 + 0.5 * life), (0.4 + 2.4 * near) * (0.3 + life),
              (near > 0.45 ? lighter(m.light, 0.3 + 0.6 * near) : darker(m.light, 0.75)).alpha(0.75));
    });
    m.glow(0, 0, far * 0.3, WHITE.alpha(0.8));
}

void brushStroke(const Moment& m) {
    // The stroke is complete at 0.35 and stays as it is from then on.
    const double w = m.b.w, h = m.b.h, reach = quickly(within(m.t, 0, 0.35));
    if (reach <= 0) return;
    // Hair by hair, each as far as the hand has come.
    constexpr int HAIRS = 64, STEPS = 20;
    auto band = [&](double thick, Colour colour) {
        // Starting again from the same seed gives each band the same ragged ends, so the three
        // colours lie on each other.
        Chance chance(m.seed);
        for (int i = 0; i < HAIRS; ++i) {
            // The hairs share out the height evenly. The sines let neighbours end at similar
            // places, and the chance frays them.
            const double y = h * thick * ((i + 0.5) / HAIRS - 0.5),
                         from = w * (0.05 * std::sin(i * 0.31) + 0.07 * chance.next() - 0.45),
                         to = w * (0.43 + 0.05 * std::sin(i * 0.43 + 2) - 0.1 * chance.next());
            for (int step = 0; step <= STEPS; ++step) {
                const double x = from + (to - from) * reach * step / STEPS;
                // A shallow bow: the middle lies 0.03 of the height above the hair's line, the far
                // ends 0.05 below it.
                cairo_line_to(m.b.cr, x, y + h * 0.05 * (std::pow(2 * x / w, 2) * 1.6 - 0.6));
            }
            // Twice as wide as the distance between hairs, 0.84 / 64 or about 0.013 of the height,
            // so no gaps show.
            m.b.line(colour, h * 0.026);
            m.b.clear();
        }
    };
    // From the widest to the narrowest, so the first two remain visible as borders along the last.
    band(0.84, rgb(0xd8542c, 0.9));
    band(0.76, rgb(0xf2b450, 0.8));
    band(0.68, m.light);
}
