// What people in a story feel and do, as effects beside and between them.
#include <cmath>

#include "kinds.h"
#include "moment.h"

namespace {

// Comes in with a little too much swing: 0, past 1, and 1.
double popIn(double t, double takes = 0.25) {
    // at runs from -1 up to 0 and stays there once t reaches takes. At -1 the result is 1 + (-2.7
    // + 1.7) = 0; the peak is about 1.1, at roughly -0.42.
    const double at = std::min(1.0, t / takes) - 1;
    return 1 + at * at * (2.7 * at + 1.7);
}

// The picture is shifted by half its size, so x and y name its middle and it turns about that
// point.
void thing(const Moment& m, const char* name, double x, double y, double size, double turn, Colour tint) {
    m.b.at(x, y, turn, 1, [&] { drawThing(m.b, name, -size / 2, -size / 2, size, tint); });
}

} // namespace

// A thing in a bubble of thought; what leads to it is "bubble thought".
void feeling(const Moment& m, const std::string& name) {
    // Three full swings in the whole time, which die away as 1 - t reaches 0.
    const double grown = popIn(m.t), r = m.r * 0.86, swing = std::sin(m.t * M_PI * 6) * (1 - m.t);
    // The floor of 0.02 is there because popIn starts at 0, and cairo refuses a matrix that is
    // scaled to nothing.
    m.b.at(0, 0, 0, std::max(0.02, grown), [&] {
        m.b.soft(m.r * 0.05, [&] {
            m.b.circle(0, m.r * 0.06, r);
            m.b.fill(rgb(0, 0.35));
        });
        m.b.circle(0, 0, r);
        m.b.line(rgb(0x3a2c20), m.r * 0.09);
        m.b.fillDown(rgb(0xffffff), rgb(0xf6ead0));
        m.b.clear();
        // A trial run, far too small to see, which tells by its result whether the name exists
        // before the real picture is drawn.
        if (!drawThing(m.b, name, 0, 0, 0.01, m.light))
            throw std::runtime_error("no thing is called " + name);
        // A square with half a side of 0.72 r has its corners at about 1.02 r, so the picture just
        // fits the bubble.
        m.b.at(0, swing * m.r * 0.1, swing * 12, 1,
               [&] { drawThing(m.b, name, -r * 0.72, -r * 0.72, r * 1.44, m.light); });
    });
}

// Two hearts that beat.
void heartbeat(const Moment& m) {
    // Two beats in the whole time. The negative half of the sine is cut off as a pause, and the
    // cube makes the swelling short; the size goes from 1 to 1.16 and peaks at t = 0.125 and 0.625
    // without a shift.
    auto beat = [&](double shift) {
        return 1 + 0.16 * std::pow(std::max(0.0, std::sin((m.t + shift) * 4 * M_PI)), 3);
    };
    m.glow(0, 0, m.r, rgb(0xff6a8a, 0.35));
    thing(m, "heart", -m.r * 0.18, m.r * 0.12, m.r * 1.1 * beat(0), -12, m.light);
    thing(m, "heart", m.r * 0.46, -m.r * 0.44, m.r * 0.6 * beat(0.12), 14, m.light);
}

// A cloud of dust, out of which fists, boots and stars fly.
void quarrel(const Moment& m) {
    // The outlines of the first pass lie under the filled puffs of the second. The two rings make
    // half a turn in opposite directions.
    for (int ring = 0; ring < 2; ++ring)
        m.scatter(11, [&](Chance& chance) {
            const double angle = chance.between(0, 2 * M_PI) + m.t * 2 * M_PI * (ring ? 1 : -1) / 2,
                         puff = m.r * (0.3 + 0.07 * std::sin(m.t * 4 * M_PI + angle * 3));
            const double x = std::cos(angle) * m.r * 0.62, y = std::sin(angle) * m.r * 0.4;
            m.b.circle(x, y, puff);
            if (ring == 0) m.b.line(rgb(0x4a3a2c), m.r * 0.07);
            if (ring == 1) m.b.fillDown(rgb(0xfff6e2), rgb(0xd9c7a2));
        });
    // The puffs sit on the rim of the cloud; this oval closes the hole in the middle.
    m.b.oval(0, 0, m.r * 0.66, m.r * 0.46);
    m.b.fillDown(rgb(0xf6ead0), rgb(0xe0cfa8));
    m.b.clear();
    static constexpr const char* FLYING[] = {"fist", "star", "boots", "fist", "star"};
    for (int i = 0; i < 5; ++i) {
        // Everything flies out twice, a fifth of a flight apart: at t = 0.3 the piece with i = 3
        // has 0.6 + 0.6 = 1.2, so it is at 0.2 of its second flight.
        const double out = std::fmod(m.t * 2 + i * 0.2, 1), angle = i * 2.5 + 0.4;
        // Invisible at both ends of a flight, which hides the jump from the rim back to the
        // middle.
        m.b.faint(std::sin(out * M_PI), [&] {
            thing(m, FLYING[i], std::cos(angle) * m.r * (0.2 + 0.7 * out),
                  std::sin(angle) * m.r * (0.15 + 0.5 * out), m.r * 0.46, i * 70 + out * 90, rgb(0xf3cfa8));
        });
    }
}

void kiss(const Moment& m) {
    const double grown = popIn(m.t, 0.4);
    m.glow(0, 0, m.r * grown, rgb(0xff8aa8, 0.4));
    m.b.at(0, 0, 0, std::max(0.02, grown),
           [&] { drawThing(m.b, "lips", -m.r * 0.8, -m.r * 0.8, m.r * 1.6, m.light); });
}

// A palm that lands, and the stars one sees.
void slap(const Moment& m) {
    // The palm lands at a third of the time; from 0.33 on, after runs from 0 to 1 and drives the
    // stars, the glow and the fading of the palm.
    const double hit = std::min(1.0, m.t * 3), after = std::max(0.0, (m.t - 0.33) / 0.67);
    if (after > 0) {
        m.glow(0, 0, m.r * (0.6 + 0.4 * after), rgb(0xffe27a, 0.7 * (1 - after)));
        for (int i = 0; i < 5; ++i) {
            // 1.26 is about a fifth of a full turn in radians, so the five stars stand evenly
            // around.
            const double angle = i * 1.26 - 1.4;
            m.b.faint(1 - after * 0.7, [&] {
                thing(m, "star", std::cos(angle) * m.r * (0.35 + 0.45 * after),
                      std::sin(angle) * m.r * (0.35 + 0.45 * after), m.r * 0.34, after * 160, GOLD);
            });
        }
    }
    // Comes last to lie over the stars. It slides in from the right and is fully visible until
    // after begins to grow.
    m.b.faint(1 - after,
              [&] { thing(m, "palm", m.r * 0.9 * (1 - hit), 0, m.r * 0.95, -30 + 30 * hit, rgb(0xf3cfa8)); });
}

// A butterfly that moves its wings.
void butterfly(const Moment& m) {
    // The wings close twice but keep 0.35 of their width, so the scale below does not become 0.
    const double open = 0.35 + 0.65 * std::abs(std::cos(m.t * 2 * M_PI));
    for (int side : {-1, 1})
        m.b.at(0, m.r * 0.06 * std::sin(m.t * 4 * M_PI), -14, m.r / 100, [&] {
            // One path serves for both wings: a negative scale mirrors it, and open narrows it
            // towards the body.
            cairo_scale(m.b.cr, side * open, 1);
            m.b.path(
                "M0,0 C20,-70 86,-86 88,-46 C90,-14 40,2 0,4 Z M0,4 C30,4 70,18 62,48 C52,80 14,50 0,8 Z");
            m.b.line(rgb(0x2a1a48), 12);
            m.b.fillDown(rgb(0xffe9a0), rgb(0xf08a50));
            m.b.circle(58, -46, 11);
            m.b.fill(rgb(0xffffff, 0.85));
            m.b.clear();
        });
    // The body covers the seam between the wings and stays still while they bob.
    m.b.at(0, 0, -14, m.r / 100, [&] {
        m.b.oval(0, 4, 6, 36);
        m.b.fill(rgb(0x3a2440));
        m.b.clear();
    });
}

// Hearts that burst out of one.
void hearts(const Moment& m) {
    m.glow(0, 0, m.r * (0.3 + 0.6 * m.t), rgb(0xff8ab0, 0.6 * (1 - m.t)));
    m.scatter(9, [&](Chance& chance) {
        // The root makes the hearts fast at first: at t = 0.25 they have gone half their way.
        const double angle = chance.between(0, 2 * M_PI),
                     far = m.r * chance.between(0.4, 0.85) * std::sqrt(m.t);
        m.b.faint(fadeOut(m.t), [&] {
            thing(m, "heart", std::cos(angle) * far, std::sin(angle) * far, m.r * chance.between(0.16, 0.34),
                  chance.between(-30, 30), m.light);
        });
    });
}

// Two words fly at each other and clash.
void encounter(const Moment& m, const std::string& text) {
    // Chinese characters have three bytes each.
    const std::string words[] = {text.substr(0, text.size() / 2), text.substr(text.size() / 2)};
    // The words meet at t = 0.3. From then on back throws them apart by 0.65 of their size, and
    // that dies away quickly: at t = 0.4 about 0.16 is left.
    const double near = std::min(1.0, m.t / 0.3), back = m.t > 0.3 ? std::exp(-(m.t - 0.3) * 14) * 0.65 : 0;
    // In sizes, the distance from the middle falls from 1.99 to 1.14, jumps to almost 1.79 at the
    // clash and settles at 1.14 again.
    const double size = m.b.h * 0.38, apart = size * (1.14 + 0.85 * (1 - near) * (1 - near) + back);
    // The flash begins a little before the words touch, and spent carries it from 0 to 1 at the
    // end.
    if (m.t > 0.27) {
        const double spent = (m.t - 0.27) / 0.73;
        m.glow(0, 0, m.r * (0.7 + 0.3 * spent), rgb(0xffc860, 0.85 * (1 - spent)));
        m.scatter(16, [&](Chance& chance) {
            m.b.at(0, 0, chance.between(0, 360), 1, [&] {
                // A spark is a thin diamond that moves outwards and shrinks: at spent = 0.25 it
                // reaches from 0.5 to 0.8 of m.r, at 1 it has no length.
                const double from = m.r * (0.2 + 0.6 * std::sqrt(spent)), to = from + m.r * 0.4 * (1 - spent);
                m.b.path("M0," + std::to_string(from) + " L4," + std::to_string((from + to) / 2) + " L0," +
                         std::to_string(to) + " L-4," + std::to_string((from + to) / 2) + " Z");
                m.b.fill(rgb(0xfff0b0, 1 - spent));
            });
        });
    }
    // They come out of the dark.
    m.b.faint(std::min(1.0, near * 1.6), [&] {
        for (int side : {-1, 1})
            write(m.b, words[side > 0], side * apart, 0,
                  {.size = size,
                   .top = rgb(0xfffbe0),
                   .bottom = rgb(0xffa030),
                   .outline = rgb(0x4a0f08),
                   .outlineWidth = size * 0.07});
    });
}

// A tablet with words, over which light runs again and again.
void invitation(const Moment& m, const std::string& text) {
    // The margin of 12 leaves room for the blurred glow. breath makes one whole wave, so the last
    // moment joins the first.
    const double w = m.b.w / 2 - 12, h = m.b.h / 2 - 12, breath = 0.5 + 0.5 * std::sin(m.t * 2 * M_PI);
    m.b.soft(6, [&] {
        m.b.box(-w, -h, 2 * w, 2 * h, h * 0.5);
        m.b.line(rgb(0xffc850, 0.45 + 0.4 * breath), 8);
    });
    m.b.plaque(-w, -h, 2 * w, 2 * h, h * 0.3);
    m.b.fillDown(rgb(0xd8583a), rgb(0x7d1d17));
    m.b.inside([&] {
        // The bar of light starts and ends beyond the edges of a wide tablet, so its return to the
        // start does not show.
        m.b.at(-w * 1.6 + 3.2 * w * m.t, 0, 20, 1, [&] {
            m.b.box(-h * 0.3, -h * 2, h * 0.6, h * 4);
            m.b.fill(rgb(0xffffff, 0.35));
        });
    });
    // The bar has used the path in between, so the outline is laid again for the golden edge.
    m.b.plaque(-w, -h, 2 * w, 2 * h, h * 0.3);
    m.b.goldLine(3);
    m.b.clear();
    write(m.b, text, 0, 0,
          {.size = h * 1.05,
           .top = rgb(0xfffbe0),
           .bottom = rgb(0xffdc8a),
           .outline = rgb(0x3a0a05),
           .outlineWidth = 3});
}
