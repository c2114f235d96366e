// Frame animations: each kind draws one moment of itself, from 0 (begin) to 1 (end).
#include "effect.h"

#include <cmath>
#include <nlohmann/json.hpp>
#include <sstream>

#include "kinds.h"
#include "moment.h"
#include "scenery.h"
#include "sheet.h"

namespace {

// Twelve spokes stand still, 30 degrees apart, and only their age moves on. The brightest spoke
// steps round as `t` grows while those behind it shrink, darken and fade.
void spinner(const Moment& m) {
    m.glow(0, 0, m.r, rgb(0x0b1a20, 0.55));
    for (int i = 0; i < 12; ++i) {
        // Age is 0 for the spoke that is lit now and nears 1 for the one that was lit longest ago.
        // At t = 0.25 spoke 3 has age 0, spoke 2 has 1/12 and spoke 4 has 11/12. The 24 keeps the
        // sum positive, because `fmod` keeps the sign of its first argument.
        const double age = std::fmod(m.t * 12 - i + 24, 12) / 12;
        m.b.at(0, 0, i * 30, 1, [&] {
            m.b.oval(0, -m.r * 0.74, m.r * (0.05 + 0.055 * (1 - age)), m.r * 0.12);
            m.b.fill(mix(GOLD_LIGHT, GOLD_DARK, age).alpha(1 - 0.8 * age));
        });
    }
    // One full turn in the whole movement, so that its end meets its beginning.
    m.b.at(0, 0, m.t * 360, 1,
           [&] { drawThing(m.b, "yinyang", -m.r * 0.44, -m.r * 0.44, m.r * 0.88, GOLD); });
}

// Three arrows run from left to right, a third of the way apart, each starting again on the left
// when it has arrived.
void arrows(const Moment& m) {
    for (int i = 0; i < 3; ++i) {
        const double at = std::fmod(m.t + i / 3.0, 1), x = (at * 2 - 1) * m.r * 0.7;
        // The sine is 0 at both ends of the way, so the jump from the right edge back to the left
        // is not seen.
        m.b.faint(std::sin(at * M_PI), [&] {
            // The path is written for a radius of 100, and the scale brings it to the size of the
            // effect.
            m.b.at(x, 0, 0, m.r / 100, [&] {
                m.b.path("M-34,-52 L4,-52 L40,0 L4,52 L-34,52 L0,0 Z");
                // The fill comes after the line and covers the inner half of it, so only the outer
                // half stays as a rim.
                m.b.line(rgb(0x4a2408), 8);
                m.b.fillDown(GOLD_LIGHT, rgb(0xe08a24));
            });
        });
    }
}

// A hand that taps; its fingertip is in the middle, and the sleeve needs room below.
void finger(const Moment& m) {
    // The drawing reaches 126 units down. At this scale that is about 0.87 of `m.r`, before the
    // shift and the turn.
    const double r = m.r * 0.68;
    // The squared sine starts and ends at 0 and is 1 at t = 0.5, when the finger is down.
    const double press = std::pow(std::sin(m.t * M_PI), 2);
    for (int i = 0; i < 2; ++i) {
        // The first ring is at its smallest at t = 0.5, just when the finger touches. The second
        // runs 0.35 ahead and starts anew at t = 0.15.
        const double wave = std::fmod(m.t + 0.5 + i * 0.35, 1);
        m.b.circle(0, 0, r * (0.15 + 0.6 * wave));
        m.b.line(rgb(0xffe27a, 1 - wave), r * 0.06 * (1 - wave * 0.5));
        // `line` leaves the path in place, so it has to be dropped before the next shape begins.
        m.b.clear();
    }
    // At rest the hand stands a little to the right, lower and larger; pressed, its tip is exactly
    // at the middle and the scale is down to 0.96.
    m.b.at(r * 0.06 * (1 - press), r * 0.2 * (1 - press), -24, r / 100 * (1.02 - 0.06 * press), [&] {
        m.b.path("M-9,0 C-9,-10 9,-10 9,0 L9,34 C16,30 26,32 28,38 C36,35 44,38 45,45 C52,44 58,50 57,58 "
                 "L52,86 C50,98 44,104 40,108 L2,108 "
                 "C-8,98 -16,86 -26,74 C-34,64 -24,54 -14,61 L-9,66 Z");
        m.b.line(rgb(0x4a2a18), 7);
        m.b.fillDown(rgb(0xffe6cc), rgb(0xf2b98c));
        m.b.path("M9,36 L9,52 M28,40 L28,54 M45,47 L45,58");
        m.b.line(rgb(0xb87850), 2.6);
        m.b.path("M-2,106 L46,106 L48,126 L-4,126 Z");
        m.b.line(rgb(0x4a2a18), 5);
        m.b.fillDown(rgb(0x3f8f9a), rgb(0x1c4a54));
    });
}

// A blow: a flash, rays, flying sparks.
void burst(const Moment& m) {
    // `grow` is quick at first and then slows down: at t = 0.25 it is already 0.58. `fade` takes
    // strength, length and width from what has flown out.
    const double strong = 1 + 0.12 * m.power, grow = 1 - std::pow(1 - m.t, 3), fade = fadeOut(m.t);
    m.glow(0, 0, m.r * (0.35 + 0.5 * grow) * std::min(1.0, strong), m.light.alpha(0.75 * fade));
    const int rays = 9 + m.power * 2;
    int ray = 0;
    m.scatter(rays, [&](Chance& chance) {
        // Each ray has a sector of its own and strays over at most 0.7 of it, so that no two fall
        // together. With power 0 there are 9 rays in sectors of 40 degrees, and each is shifted by
        // up to 28.
        m.b.at(0, 0, (ray++ + chance.between(0, 0.7)) * 360 / rays, 1, [&] {
            const double from = m.r * (0.1 + 0.5 * grow), to = from + m.r * chance.between(0.2, 0.45) * fade,
                         wide = m.r * 0.045 * fade;
            // A thin rhombus that points straight up, widest halfway between `from` and `to`; the
            // turn around it gives it its direction.
            m.b.path("M0," + std::to_string(-from) + " L" + std::to_string(wide) + "," +
                     std::to_string(-(from + to) / 2) + " L0," + std::to_string(-to) + " L" +
                     std::to_string(-wide) + "," + std::to_string(-(from + to) / 2) + " Z");
            m.b.fill(lighter(m.light, 0.55).alpha(fade));
        });
    });
    m.scatter(22 + m.power * 6, [&](Chance& chance) {
        const double angle = chance.between(0, 2 * M_PI),
                     far = m.r * (0.12 + chance.between(0.35, 0.8) * grow);
        // The term with t squared pulls the sparks down like a weight, at the end by 0.2 of the
        // radius.
        m.b.circle(std::cos(angle) * far, std::sin(angle) * far + m.r * 0.2 * m.t * m.t,
                   m.r * chance.between(0.012, 0.034) * (0.4 + fade));
        m.b.fill(mix(m.light, rgb(0xffffff), chance.next() * 0.8).alpha(fade));
    });
    // A white core over everything else, which has shrunk to nothing at the end.
    m.glow(0, 0, m.r * 0.34 * (1 - m.t), rgb(0xffffff, 0.95 * fade));
}

// The trace of a blade.
void slash(const Moment& m) {
    // Power 0 gives one cut, and each step of power one more, up to four.
    for (int i = 0; i <= std::min(m.power, 3); ++i) {
        // Each cut starts 0.14 / 1.5, about 0.09 of the movement, after the one before it. The
        // first has run its course at t = 0.67, the fourth at 0.95, so all of them end in time. A
        // cut that has not begun gets fade 0 and stays unseen.
        const double at = std::clamp(m.t * 1.5 - i * 0.14, 0.0, 1.0), fade = at <= 0 ? 0 : fadeOut(at);
        m.b.at(0, 0, -35 + i * 62, m.r / 100, [&] {
            // The width of the window through which the cut is seen. It grows from the left and
            // has its full width when `at` is about 0.38; the rest of the time is for fading.
            const double reach = 190 * std::min(1.0, at * 2.6);
            m.b.box(-96, -100, reach, 200);
            // The box serves as a clip: the shape of the blade is whole from the start and is only
            // uncovered.
            m.b.inside([&] {
                m.b.path("M-96,18 C-50,-22 40,-34 96,-12 C42,-16 -34,-2 -96,18 Z");
                m.b.line(m.light.alpha(0.6 * fade), 12);
                m.b.fill(rgb(0xffffff, fade));
            });
        });
    }
    // The sparks wait until the first cut is uncovered, and `far` begins at 0 at that moment, so
    // they leave the line without a jump.
    if (m.t > 0.25)
        m.scatter(14, [&](Chance& chance) {
            const double x = chance.between(-0.8, 0.8), far = (m.t - 0.25) * chance.between(0.2, 0.7);
            // They start on a slanting line, higher on the right, and half of them on average fly
            // up from it, the others down.
            m.b.circle(m.r * x, m.r * (-0.25 * x + far * (chance.next() < 0.5 ? -1 : 1)), m.r * 0.02);
            m.b.fill(lighter(m.light, 0.4).alpha(fadeOut(m.t)));
        });
}

// Three layers of tongues lie over each other, from large and dark to small and pale, so that the
// heart of the fire is the brightest.
void flames(const Moment& m) {
    m.glow(0, m.r * 0.4, m.r * 0.7, m.light.alpha(0.35));
    for (int layer = 0; layer < 3; ++layer)
        m.scatter(9, [&](Chance& chance) {
            // Each tongue has its own offset in time and is born again below when its life is
            // over. It also draws in towards the middle as it climbs.
            const double life = std::fmod(m.t + chance.next(), 1),
                         x = m.r * chance.between(-0.42, 0.42) * (1 - life * 0.7);
            // A tongue is born at 0.71 of its size, is largest at life 0.25 and has dwindled to
            // nothing at 0.75, well before its life starts over. The layers measure 0.5, 0.37 and
            // 0.24 of the radius.
            const double size = m.r * (0.5 - layer * 0.13) * std::sin(std::min(1.0, life + 0.25) * M_PI) *
                                chance.between(0.7, 1);
            const Colour tone = layer == 0   ? mix(m.light, rgb(0xc02a10), 0.55)
                                : layer == 1 ? m.light
                                             : rgb(0xffeaa0);
            // The outer layer climbs from 0.62 of the radius below the middle to 0.48 above it;
            // the innermost climbs only 0.7 of the radius and stays low.
            m.b.at(x + m.r * 0.06 * std::sin(life * 8 + x), m.r * (0.62 - (1.1 - layer * 0.2) * life),
                   chance.between(-14, 14), size / 50, [&] {
                       m.b.path("M0,-56 C8,-26 30,-14 22,12 C16,32 -16,32 -22,12 C-28,-10 -6,-20 0,-56 Z");
                       m.b.fill(tone.alpha(0.8 * (1 - life)));
                   });
        });
}

// A swirl of water, leaves, stones or crystals, by the thing named as a look.
void whirl(const Moment& m) {
    // The rings and the pieces among them share this fade and go out together.
    const double fade = fadeOut(m.t);
    for (int ring = 0; ring < 3; ++ring) {
        m.b.at(0, m.r * (0.2 - ring * 0.16), m.t * 200 + ring * 70, 1, [&] {
            cairo_scale(m.b.cr, 1, 0.5);
            // `cairo_arc` draws a straight line from the current point to its beginning if there
            // is one, so the path must be empty here.
            m.b.clear();
            // The arc spans 4.2 radians, about 240 degrees. The gap that is left makes the turning
            // visible.
            cairo_arc(m.b.cr, 0, 0, m.r * (0.3 + 0.5 * m.t) * (1 - ring * 0.2), 0, 4.2);
            // The same arc is drawn twice, broad in the light's colour and then thin in white,
            // which gives it a shining core.
            m.b.line(m.light.alpha(0.75 * fade), m.r * 0.08 * fade);
            m.b.line(rgb(0xffffff, 0.8 * fade), m.r * 0.025 * fade);
        });
    }
    m.scatter(20, [&](Chance& chance) {
        const double angle = chance.between(0, 6.3) + m.t * 5,
                     far = m.r * (0.2 + m.t * chance.between(0.3, 0.7));
        // Half the height makes the circling look flat like the rings, and each piece also climbs
        // at its own speed.
        m.b.at(std::cos(angle) * far, std::sin(angle) * far * 0.5 - m.r * m.t * chance.between(0, 0.6),
               chance.between(0, 360) + m.t * 300, m.r / 100 * chance.between(0.7, 1.4), [&] {
                   m.b.path("M0,-9 C6,-3 6,4 0,9 C-6,4 -6,-3 0,-9 Z");
                   m.b.fillDown(lighter(m.light, 0.6).alpha(fade), m.light.alpha(fade));
               });
    });
}

// Light that runs around a frame.
void border(const Moment& m) {
    const double w = m.b.w / 2 - 14, h = m.b.h / 2 - 14, around = 4 * (w + h);
    // Turns a share of the way around into a point on the frame, clockwise from the upper left
    // corner: top, right, bottom, left. With w = 100 and h = 50 the way is 600 long, and 0.5 gives
    // 300, the lower right corner. Whole turns are dropped, so callers may go beyond 1.
    auto place = [&](double at) -> std::pair<double, double> {
        at = std::fmod(at, 1) * around;
        if (at < 2 * w) return {-w + at, -h};
        if (at < 2 * w + 2 * h) return {w, -h + at - 2 * w};
        if (at < 4 * w + 2 * h) return {w - (at - 2 * w - 2 * h), h};
        return {-w, h - (at - 4 * w - 2 * h)};
    };
    m.b.box(-w, -h, 2 * w, 2 * h, 8);
    m.b.line(m.light.alpha(0.35 + 0.15 * std::sin(m.t * 2 * M_PI)), 5);
    m.b.line(lighter(m.light, 0.6).alpha(0.6), 1.6);
    m.b.clear();
    // Two lights run half the way apart. Each is a row of 26 glows over 0.15 of the way, and the
    // foremost is the largest and strongest: radius 13.5 against 5 at the tail, alpha 0.55 against
    // 0.05.
    for (int head = 0; head < 2; ++head)
        for (int i = 0; i < 26; ++i) {
            const auto [x, y] = place(m.t + head * 0.5 + i * 0.006);
            m.glow(x, y, 5 + i * 0.34, lighter(m.light, i / 40.0).alpha(0.05 + i * 0.02));
        }
}

// A pillar of light with rising sparks, for everything that grows.
void rise(const Moment& m) {
    // Nothing is seen at t = 0, most at about 0.45, and nothing again from 0.91 on. This also
    // hides that the rings below do not end where they began.
    const double fade = std::sin(std::min(1.0, m.t * 1.1) * M_PI);
    cairo_pattern_t* across = cairo_pattern_create_linear(-m.r * 0.36, 0, m.r * 0.36, 0);
    // The light across the pillar, halfway to white, strongest in the middle and clear at both
    // sides.
    for (auto [at, a] : {std::pair{0.0, 0.0}, {0.3, 0.5}, {0.5, 0.85}, {0.7, 0.5}, {1.0, 0.0}})
        cairo_pattern_add_color_stop_rgba(across, at, (m.light.r + 1) / 2, (m.light.g + 1) / 2,
                                          (m.light.b + 1) / 2, a * fade);
    // It stands on the lowest ring and loses itself above.
    cairo_pattern_t* down = cairo_pattern_create_linear(0, -m.b.h * 0.62, 0, m.b.h * 0.42);
    for (auto [at, a] : {std::pair{0.0, 0.0}, {0.2, 0.3}, {0.5, 0.95}, {0.88, 1.0}, {1.0, 0.0}})
        cairo_pattern_add_color_stop_rgba(down, at, 0, 0, 0, a);
    // The mask takes only the alpha of `down`, so its black does not show. Both gradients end
    // clear, and cairo carries their end stops on outside, so nothing is painted beyond the
    // pillar.
    cairo_set_source(m.b.cr, across);
    cairo_mask(m.b.cr, down);
    // The context holds its own reference to its source; these calls give back the ones that were
    // made here.
    cairo_pattern_destroy(across);
    cairo_pattern_destroy(down);
    for (int i = 0; i < 3; ++i) {
        // The rings follow each other a third apart, growing wider and fainter as they rise, so
        // that each is gone when it starts again below.
        const double at = std::fmod(m.t * 1.4 + i / 3.0, 1);
        m.b.oval(0, m.b.h * (0.36 - 0.6 * at), m.r * (0.5 + 0.25 * at), m.r * 0.13);
        m.b.line(lighter(m.light, 0.3).alpha((1 - at) * fade), m.r * 0.035);
        m.b.clear();
    }
    m.scatter(30, [&](Chance& chance) {
        const double life = std::fmod(m.t + chance.next(), 1);
        m.glow(m.r * chance.between(-0.6, 0.6), m.b.h * (0.4 - 0.8 * life), m.r * chance.between(0.03, 0.08),
               lighter(m.light, 0.5).alpha((1 - life) * fade));
    });
}

// Falling petals, hearts or stars: the thing named as a look.
void shower(const Moment& m) {
    // Every piece falls the full height in its life and begins again at the top. Its alpha is a
    // sine over that life, 0 at both edges, which hides the jump.
    m.scatter(26, [&](Chance& chance) {
        const double life = std::fmod(m.t + chance.next(), 1),
                     x = m.b.w * chance.between(-0.46, 0.46) +
                         m.r * 0.1 * std::sin(life * 6.28 + chance.next() * 6);
        m.b.at(x, m.b.h * (life - 0.5), chance.between(0, 360) + life * 200,
               m.r / 100 * chance.between(0.8, 1.7), [&] {
                   m.b.path("M0,-8 C7,-8 8,3 0,9 C-8,3 -7,-8 0,-8 Z");
                   m.b.fillDown(lighter(m.light, 0.6).alpha(std::sin(life * M_PI)),
                                m.light.alpha(std::sin(life * M_PI)));
               });
    });
}

// Rays that turn behind a prize.
void rays(const Moment& m) {
    m.glow(0, 0, m.r * 0.9, m.light.alpha(0.5));
    // Twelve rays stand 30 degrees apart, so a turn of 30 degrees looks the same at the end as at
    // the beginning and the movement can loop.
    m.b.at(0, 0, m.t * 30, 1, [&] {
        for (int i = 0; i < 12; ++i)
            m.b.at(0, 0, i * 30, 1, [&] {
                m.b.path("M0,0 L" + std::to_string(-m.r * 0.1) + "," + std::to_string(-m.r) + " L" +
                         std::to_string(m.r * 0.1) + "," + std::to_string(-m.r) + " Z");
                // The colour is clear at the radius `m.r`, so the straight outer edges of the rays
                // do not show.
                m.b.fillRound(0, 0, m.r, lighter(m.light, 0.5).alpha(0.6), m.light.alpha(0));
            });
    });
}

// A word that strikes in, stands and fades.
void shout(const Moment& m, const std::string& text) {
    // The word comes in at 2.2 times its size and has settled to 1 at t = 0.25.
    const double in = std::min(1.0, m.t * 4), size = 2.2 - 1.2 * in;
    // The two parts meet at t = 0.8, where (1 - 0.8) * 5 is 1; at 0.9 half of it is left.
    const double fade = m.t > 0.8 ? (1 - m.t) * 5 : in;
    m.glow(0, 0, m.r * 0.95, m.light.alpha(0.6 * fade));
    m.b.faint(fade, [&] {
        m.b.at(0, 0, 0, size, [&] {
            write(m.b, text, 0, 0,
                  {.size = m.r * 0.8,
                   .top = rgb(0xfffbd0),
                   .bottom = m.light,
                   .outline = rgb(0x3a0a05),
                   .outlineWidth = m.r * 0.05,
                   .weight = m.r * 0.05},
                  m.b.w * 0.9);
        });
    });
}

// The sign of an element: it waits, flares up, and glows on.
void sign(const Moment& m, const std::string& text) {
    // `power` is the place of the movement in `moves=`. The first one waits, the second flares,
    // and those after it glow on, so their order there matters.
    const bool flares = m.power == 1, awake = m.power > 0;
    // The pulse is 0 at both ends, so that a movement can loop or pass into the next without a
    // jump in size.
    const double pulse = 0.5 - 0.5 * std::cos(m.t * 2 * M_PI),
                 size = m.r * (flares ? 0.6 + 0.25 * pulse : 0.6);
    m.glow(0, 0, m.r, m.light.alpha(awake ? 0.6 + 0.3 * pulse : 0.25 + 0.2 * pulse));
    if (flares) {
        m.b.circle(0, 0, m.r * (0.5 + 0.48 * m.t));
        m.b.line(lighter(m.light, 0.6).alpha(1 - m.t), m.r * 0.12 * (1 - m.t));
    }
    // Eight rays turn by 45 degrees, one step, and so close the loop. They come before the disc,
    // which covers their feet.
    for (int i = 0; awake && i < 8; ++i)
        m.b.at(0, 0, m.t * 45 + i * 45, 1, [&] {
            m.b.path("M" + std::to_string(-m.r * 0.08) + "," + std::to_string(-size) + " L0," +
                     std::to_string(-size * 1.45) + " L" + std::to_string(m.r * 0.08) + "," +
                     std::to_string(-size) + " Z");
            m.b.fill(lighter(m.light, 0.4));
        });
    m.b.circle(0, 0, size);
    m.b.line(rgb(0x1a1210), m.r * 0.1);
    m.b.fillDown(lighter(m.light, 0.15), darker(m.light, 0.55));
    m.b.goldLine(m.r * 0.06);
    m.b.clear();
    write(m.b, text, 0, 0,
          {.size = size * 1.15,
           .top = rgb(0xffffff),
           .bottom = lighter(m.light, 0.6),
           .outline = rgb(0x1a1210),
           .outlineWidth = m.r * 0.05});
}

// Two doors of light that open on a card.
void cardTurn(const Moment& m) {
    // The rays get a moment of their own with power 0 and are drawn first, behind the card.
    rays({m.b, m.t, m.r, m.light, m.seed, 0});
    // The card shows its full width at t = 0, 0.5 and 1 and stands on edge at 0.25 and 0.75.
    const double turn = std::abs(std::cos(m.t * M_PI * 2));
    m.b.at(0, 0, 0, 1, [&] {
        // Cairo cannot invert a scale of 0 and would put the context into an error state; the
        // lower bound also leaves a thin edge to see.
        cairo_scale(m.b.cr, std::max(0.04, turn), 1);
        const double w = m.r * 0.46, h = m.r * 0.66;
        m.b.box(-w, -h, 2 * w, 2 * h, m.r * 0.06);
        m.b.fillDown(rgb(0x2d6068), rgb(0x0f242c));
        m.b.goldLine(m.r * 0.035);
        drawThing(m.b, "yinyang", -w * 0.6, -w * 0.6, w * 1.2, GOLD);
    });
}

using Kind = void (*)(const Moment&);

// Maps each kind that needs no text to its drawing function and the light it has unless the piece
// sets `colour=`. The map is built at the first call. Kinds that write take a second argument and
// stand in `WRITING` in `saveEffect` instead.
const std::map<std::string, std::pair<Kind, uint32_t>>& kinds() {
    static const std::map<std::string, std::pair<Kind, uint32_t>> KINDS = {
        {"spinner", {spinner, 0xffd060}},
        {"arrows", {arrows, 0xffd060}},
        {"finger", {finger, 0xffd060}},
        {"burst", {burst, 0xffb040}},
        {"slash", {slash, 0x70c8ff}},
        {"flames", {flames, 0xff8a20}},
        {"whirl", {whirl, 0x58c0f0}},
        {"border", {border, 0xffc040}},
        {"rise", {rise, 0xffd870}},
        {"shower", {shower, 0xff9ab8}},
        {"rays", {rays, 0xffd060}},
        {"card", {cardTurn, 0xffd060}},
        {"metal", {metalBlow, 0xffdc70}},
        {"wood", {woodBlow, 0x58c850}},
        {"water", {waterBlow, 0x48a8ff}},
        {"fire", {fireBlow, 0xff7a20}},
        {"earth", {earthBlow, 0xd09848}},
        {"claws", {clawBlow, 0xe04868}},
        {"orb", {orb, 0xffd060}},
        {"storm", {storm, 0xffd060}},
        {"ice", {iceBlock, 0x98dcff}},
        {"shreds", {shreds, 0xff9ab0}},
        {"speed", {speedLines, 0xffffff}},
        {"tunnel", {tunnel, 0x60a0ff}},
        {"stroke", {brushStroke, 0x1c1410}},
        {"heartbeat", {heartbeat, 0xff5a7a}},
        {"quarrel", {quarrel, 0xffd060}},
        {"kiss", {kiss, 0xe04a60}},
        {"slap", {slap, 0xffd060}},
        {"butterfly", {butterfly, 0xf08a50}},
        {"hearts", {hearts, 0xff5a7a}}};
    return KINDS;
}

// Whether a picture ends before what is drawn on it does.
bool isSliced(const Surface& picture) {
    // Cairo may still hold back drawing; it must be flushed before the pixels are read directly.
    cairo_surface_flush(picture.get());
    const uint8_t* const data = cairo_image_surface_get_data(picture.get());
    const int width = cairo_image_surface_get_width(picture.get()),
              height = cairo_image_surface_get_height(picture.get()),
              stride = cairo_image_surface_get_stride(picture.get());
    // Only the rim is looked at: every pixel of the first and last row, but just the first and
    // last pixel of the rows between. With height 4, rows 0 and 3 give remainder 0 and go step by
    // step. Width and height must be at least 2, or the step or the divisor would be 0.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; x += y % (height - 1) ? width - 1 : 1)
            if (data[y * stride + x * 4 + 3] > 0) return true;
    return false;
}

} // namespace

// Finds the drawing function by kind, draws each movement frame by frame, and gathers the pictures
// for the sheet along with the JSON that lists them. Both are saved after the last frame, so an
// error while drawing leaves neither behind.
void saveEffect(const Piece& piece, const std::filesystem::path& folder) {
    // Those that write: the text of their movement, or the only one.
    static const std::map<std::string, std::pair<void (*)(const Moment&, const std::string&), uint32_t>>
        WRITING = {{"shout", {shout, 0xff6a20}},
                   {"sign", {sign, 0xffd060}},
                   {"feeling", {feeling, 0xe8a030}},
                   {"encounter", {encounter, 0xffa030}},
                   {"invitation", {invitation, 0xffd060}}};
    const auto found = kinds().find(piece.kind);
    const auto writing = WRITING.find(piece.kind);
    if (found == kinds().end() && writing == WRITING.end())
        throw ArtError(piece.place, "no effect is called " + piece.kind);
    if (piece.width == 0) throw ArtError(piece.place, "the size of " + piece.name + " is missing");
    // The last part of the name alone: a piece `a/b` goes into the folder `a/b`, with files that
    // begin with `b`.
    const std::string name = std::filesystem::path(piece.name).filename().string();
    const auto colour = piece.settings.find("colour");
    const Colour light =
        rgb(colour != piece.settings.end() ? static_cast<uint32_t>(std::stoul(colour->second, nullptr, 16))
            : found != kinds().end()       ? found->second.second
                                           : writing->second.second);
    // Without `moves=` there is one movement, named like the piece.
    std::istringstream moves(piece.settings.contains("moves") ? piece.settings.at("moves") : name);
    const int count = static_cast<int>(piece.number("frames", 16)),
              held = static_cast<int>(piece.number("hold", 0));
    const double start = piece.number("start", 0);
    nlohmann::ordered_json json = {{"size", {piece.width, piece.height}}};
    const double fine = piece.number("fine", 1);
    // The frame must come out in whole pixels: a width of 101 with fine 0.5 would be 50.5 and is
    // refused.
    for (const double side : {piece.width * fine, piece.height * fine})
        if (side != std::floor(side)) throw ArtError(piece.place, "fine= leaves half a pixel at the edge");
    // The factor that brings the frames back to their size on the screen, 2 for fine 0.5.
    if (fine != 1) json["scale"] = 1 / fine;
    // Sparks and dust fly beyond the size that an effect has on the screen: its frames are larger, and the
    // sheet leaves out what stays empty. Only what fills the screen, or a door, ends with its size.
    const bool fills = piece.kind == "speed" || piece.kind == "tunnel";
    // Half the longer side and one pixel more, in drawn pixels: 200 by 100 with fine 0.5 gives 51.
    const int rim = fills ? 0 : static_cast<int>(std::max(piece.width, piece.height) * fine / 2) + 1;
    std::vector<Drawn> frames;
    int power = 0;
    // `power` counts the movements, and the kinds take it as their strength or stage. Names are
    // used as they stand, so a space after a comma would become part of the name.
    for (std::string move; std::getline(moves, move, ','); ++power) {
        nlohmann::ordered_json movement = {{"fps", piece.number("fps", 24)}};
        for (int i = 0; i < count; ++i) {
            Brush brush(piece.width, piece.height, fine, rim);
            // The kinds draw around the middle, so the origin is moved there.
            cairo_translate(brush.cr, brush.w / 2, brush.h / 2);
            // Time never reaches 1: with 16 frames the last stands at 15/16, so a loop does not
            // show the same moment twice. `start` squeezes the frames into the rest of the time.
            // The seed changes with the movement but not with the frame, so what is drawn from it
            // stays the same throughout a movement.
            const Moment moment{brush,
                                start + (1 - start) * i / count,
                                std::min(brush.w, brush.h) / 2 - 2,
                                light,
                                piece.seed() + static_cast<uint32_t>(power),
                                power};
            // With several texts each movement takes the one at its own place, and `at` throws if
            // there are too few; a single text serves them all.
            if (writing == WRITING.end())
                found->second.first(moment);
            else
                writing->second.first(moment, piece.texts.size() > 1
                                                  ? piece.texts.at(static_cast<size_t>(power))
                                                  : piece.text());
            if (!fills && isSliced(brush.surface()))
                throw ArtError(piece.place, piece.name + " flies out of its frame and would be cut there");
            Piece frame;
            // Two digits at least, as in `slash/03.png`; the same name links the sheet and the
            // JSON.
            frame.name = move + "/" + (i < 10 ? "0" : "") + std::to_string(i) + ".png";
            frame.width = piece.width;
            frame.height = piece.height;
            // The middle one may stand for a while.
            for (int again = i == count / 2 ? held : 0; again >= 0; --again)
                movement["frames"].push_back(frame.name);
            // A held frame goes into the sheet once and is only listed again in the JSON: hold=3
            // names it four times.
            frames.push_back({frame, brush.surface()});
        }
        const auto event = piece.settings.find("at");
        if (event != piece.settings.end()) {
            // `8:hit` puts the event `hit` at frame 8, in each movement of the piece.
            const size_t colon = event->second.find(':');
            movement["events"][event->second.substr(0, colon)] = event->second.substr(colon + 1);
        }
        // Both sides list the same frames, so nothing is drawn twice. Here the movement is copied,
        // as it is needed two times.
        if (piece.is("sides"))
            for (const char* side : {"_left", "_right"}) json["movements"][move + side] = movement;
        else
            json["movements"][move] = std::move(movement);
    }
    saveSheet(std::move(frames), folder / piece.name / (name + "0"));
    saveText(json.dump(1) + "\n", folder / piece.name / (name + ".json"));
}
