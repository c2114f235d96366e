// Washed skies, mountains in mist, and the water or ground before them, pixel by pixel.
#include "landscape.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "noise.h"

namespace {

// The values in a row follow the order of Light's fields. The table is static because lightOf
// hands out references into it, and Landscape keeps one.
const std::map<std::string, Light>& lights() {
    static const std::map<std::string, Light> LIGHTS = {
        {"dusk",
         {rgb(0x17364f), rgb(0x6d7d92), rgb(0xf6b878), rgb(0xf0bb92), rgb(0x8291a6), rgb(0x10303b),
          rgb(0xffe7b0), false}},
        {"night",
         {rgb(0x06121d), rgb(0x113247), rgb(0x4a8492), rgb(0x5b93a0), rgb(0x2f6175), rgb(0x06181f),
          rgb(0xfaf5dc), true}},
        {"dawn",
         {rgb(0x5f9fb8), rgb(0xb9d4d2), rgb(0xffe6c2), rgb(0xfbecd2), rgb(0xa3c3c6), rgb(0x28595c),
          rgb(0xfff4d4), false}},
        {"day",
         {rgb(0x3690cc), rgb(0x97d0e6), rgb(0xf0f7ea), rgb(0xe9f4ee), rgb(0x8fbccd), rgb(0x256450),
          rgb(0xfffbe6), false}},
        {"autumn",
         {rgb(0x6b8d9a), rgb(0xdccda6), rgb(0xf9dfa8), rgb(0xf6e3ba), rgb(0xb3a88e), rgb(0x64401f),
          rgb(0xfff0c8), false}},
        {"snow",
         {rgb(0x7396b2), rgb(0xc3d5e1), rgb(0xf2f6f8), rgb(0xeef4f8), rgb(0xb7c9d6), rgb(0x3f5a6c),
          rgb(0xffffff), false}},
        {"ink",
         {rgb(0xe2d7bc), rgb(0xefe6d0), rgb(0xf7f1e1), rgb(0xf2ead7), rgb(0xb4b4aa), rgb(0x262b2d),
          rgb(0xc9432d), false}},
    };
    return LIGHTS;
}

struct Tone {
    float r, g, b;
};
Tone tone(Colour c) {
    return {static_cast<float>(c.r), static_cast<float>(c.g), static_cast<float>(c.b)};
}
Tone blend(Tone a, Tone b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t};
}
float smooth(float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// One range of mountains: its skyline, and how its folds turn to the light.
struct Range {
    // One entry for each column of the picture: the skyline's y, where smaller is higher; the
    // light, from about 0.9 towards the sun to -0.9 away from it; and the factor that turns a
    // vertical distance into one square to the slope.
    std::vector<float> ridge, side, steep;
    Tone ink;
    float foot, depth;
};

// Takes the tallest peak at each column as the skyline, roughens it, then softens the light. The
// draws from `chance` come in a fixed order, peaks first and then `shift`, so an added or moved
// draw changes this range and those raised after it.
Range raise(int width, double foot, double height, int peaks, double sunX, Chance& chance, const Noise& noise,
            double rough) {
    Range range;
    range.ridge.assign(width, static_cast<float>(foot));
    range.side.assign(width, 0);
    range.foot = static_cast<float>(foot);
    range.depth = static_cast<float>(height);
    struct Peak {
        double x, half, height;
    };
    std::vector<Peak> tops;
    for (int i = 0; i < peaks; ++i) {
        // Each peak stays in its own slot of the width: with 5 peaks on 1000 pixels, the third (i
        // = 2) lands between 410 and 590.
        const double x = width * ((i + chance.between(0.05, 0.95)) / peaks);
        const double edge = 0.55 + 0.45 * std::pow(std::abs(x / width - 0.5) * 2, 1.3);
        tops.push_back({x, width / static_cast<double>(peaks) * chance.between(0.5, 1.15),
                        height * edge * chance.between(0.5, 1)});
    }
    const float shift = static_cast<float>(chance.below(500));
    for (int x = 0; x < width; ++x) {
        const double warp = (noise.at(static_cast<float>(x) * 0.35f, shift) - 0.5) * rough * 2.4;
        double best = 0;
        for (const Peak& peak : tops) {
            const double at = (x + warp - peak.x) / peak.half;
            // Past the peak's foot, 1 - |at|^1.55 turns negative, and its power of 1.25 would be
            // NaN. Halfway down, with `at` 0.5, the slope still has 0.59 of the peak's height.
            if (std::abs(at) >= 1) continue;
            const double up = peak.height * std::pow(1 - std::pow(std::abs(at), 1.55), 1.25);
            // The tallest peak at a column also decides its light: the flank that faces sunX
            // counts as positive. Where no peak reaches, height and light stay 0.
            if (up > best) {
                best = up;
                range.side[x] = static_cast<float>((sunX < peak.x ? -at : at) * 0.9);
            }
        }
        const double crags = (noise.at(static_cast<float>(x) * 1.9f, shift + 77) - 0.5) * rough * 0.75 +
                             (noise.at(static_cast<float>(x) * 0.4f, shift + 140) - 0.4) * rough * 1.5;
        range.ridge[x] = static_cast<float>(foot - best - crags);
    }
    // Where two peaks meet, the light changes over a few pixels, not from one to the next.
    constexpr int BLEND = 14;
    // The mean needs the light as it was; read from range.side, it would mix in columns already
    // averaged.
    const std::vector<float> side = range.side;
    range.steep.assign(width, 1);
    for (int x = 0; x < width; ++x) {
        float sum = 0;
        for (int i = -BLEND; i <= BLEND; ++i) sum += side[std::clamp(x + i, 0, width - 1)];
        range.side[x] = sum / (2 * BLEND + 1);
        const float slope = (range.ridge[std::min(x + 1, width - 1)] - range.ridge[std::max(x - 1, 0)]) / 2;
        range.steep[x] = 1 / std::sqrt(1 + slope * slope);
    }
    return range;
}

class Landscape {
public:
    // The members are set in the order of their declaration, and some need earlier ones: orbSize
    // reads light, snowInLight reads starry. The orb's place comes from Chances of its own, so
    // giving orbx or orby doesn't change the draws that shape the mountains.
    Landscape(Brush& brush, const Piece& piece)
        : b(brush),
          light(lightOf(piece)),
          chance(piece.seed()),
          noise(piece.seed()),
          width(cairo_image_surface_get_width(b.surface().get())),
          height(cairo_image_surface_get_height(b.surface().get())),
          shore(piece.is("lake") || floorOf(piece) ? static_cast<int>(height * piece.number("shore", 0.7))
                                                   : height),
          orbX(width * piece.number("orbx", Chance(piece.seed() + 5).between(0.3, 0.82))),
          orbY(height * piece.number("orby", Chance(piece.seed() + 9).between(0.16, 0.32))),
          orbSize(height * piece.number("orb", light.night ? 0.085 : 0.07)),
          snowy(piece.is("snow")),
          starry(light.night),
          lake(piece.is("lake")),
          paved(piece.is("court")),
          earth(tone(floorOf(piece) ? *floorOf(piece) : light.near)),
          snowInLight(blend({1, 1, 1}, tone(light.horizon), starry ? 0.6f : 0.15f)),
          snowInShade(blend(snowInLight, tone(mix(light.far, light.near, 0.35)), 0.55f)) {
        for (int i = 0; i < RANGES; ++i) {
            const double near = i / (RANGES - 1.0);
            // Far ranges stand higher; the nearest reaches past the shore so that no sky shows
            // through there. With height 1000 and shore 700, the feet go from 614 to 704.
            const double foot = shore - (1 - near) * height * 0.09 + (shore < height ? 4 : height * 0.02);
            Range range = raise(width, foot, height * (0.46 - 0.21 * near) * piece.number("peaks", 1), 5 + i,
                                orbX, chance, noise, height * (0.035 + 0.02 * near));
            range.ink = tone(mix(light.far, light.near, std::pow(near, 1.25)));
            ranges.push_back(std::move(range));
        }
    }

    // Works on floats and turns them into bytes only at the end, so the many blends don't add up
    // rounding errors. Every pixel is replaced, so whatever else belongs in the picture has to be
    // drawn afterwards.
    void paint() {
        cairo_surface_t* surface = b.surface().get();
        cairo_surface_flush(surface);
        const int stride = cairo_image_surface_get_stride(surface);
        uint8_t* data = cairo_image_surface_get_data(surface);
        std::vector<Tone> canvas(static_cast<size_t>(width) * height);
        for (int y = 0; y < shore; ++y)
            for (int x = 0; x < width; ++x) canvas[static_cast<size_t>(y) * width + x] = airAndLand(x, y);
        // Must follow the rows above, since water() reads its mirror image from them. With shore
        // at height this loop doesn't run, so water() and floor() don't divide by a height - shore
        // of 0.
        for (int y = shore; y < height; ++y)
            for (int x = 0; x < width; ++x)
                canvas[static_cast<size_t>(y) * width + x] = lake ? water(canvas, x, y) : floor(x, y);
        for (int y = 0; y < height; ++y) {
            auto* row = reinterpret_cast<uint32_t*>(data + static_cast<size_t>(y) * stride);
            for (int x = 0; x < width; ++x) {
                const Tone& t = canvas[static_cast<size_t>(y) * width + x];
                auto byte = [](float v) {
                    return static_cast<uint32_t>(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f);
                };
                row[x] = 0xff000000u | byte(t.r) << 16 | byte(t.g) << 8 | byte(t.b);
            }
        }
        cairo_surface_mark_dirty(surface);
    }

private:
    static constexpr int RANGES = 5;

    // The colour of the ground that a line asks for, or nothing.
    static const Colour* floorOf(const Piece& piece) {
        static const std::map<std::string, Colour> FLOORS = {{"court", rgb(0xb5a98f)},
                                                             {"meadow", rgb(0x6f9a56)},
                                                             {"sand", rgb(0xd9b878)},
                                                             {"snowfield", rgb(0xe6eef4)},
                                                             {"earth", rgb(0x86705a)}};
        // The map is sorted by name, so a line that names both "court" and "sand" gets the court.
        // The pointer stays valid because the map is static.
        for (const auto& [name, colour] : FLOORS)
            if (piece.is(name)) return &colour;
        return nullptr;
    }

    // How dark the joints between slabs are there. One that is thinner than a pixel grows paler; it would
    // break into dots.
    static float joint(float at, float half, float pixel) {
        // A line widened to one pixel loses as much darkness as it gains in width: half 0.01 with
        // pixel 0.04 gives four times the width at a quarter of the strength.
        const float reach = std::max(half, pixel);
        return half / reach * std::max(0.0f, 1 - std::abs(at - std::round(at)) / reach);
    }

    // Level ground that runs to the horizon, paved with slabs or rough.
    Tone floor(int x, int y) const {
        // Perspective: `down` is 0 at the horizon and nears 1 at the front, while depth falls from
        // 16.7 to about 0.94. The 0.06 keeps it finite at the horizon.
        const float down = static_cast<float>(y - shore) / static_cast<float>(height - shore);
        const float depth = 1 / (down + 0.06f);
        const float across = static_cast<float>(x - width / 2) * depth * 0.012f, along = depth * 2.6f;
        const float rough = noise.at(across * 34, along * 46), broad = noise.at(across * 7 + 90, along * 9);
        Tone t = blend(earth, tone(light.near), 0.16f + 0.3f * broad);
        t = blend(t, tone(light.horizon), 0.2f * rough);
        if (paved) {
            const float shift = (static_cast<int>(std::floor(along)) & 1) != 0 ? 0.5f : 0.0f;
            // How far the next pixel is, on the floor.
            const float deeper = depth * depth / static_cast<float>(height - shore), aside = across / depth;
            // `deeper` is the change of 1 / (down + 0.06) over one row, depth squared / (height -
            // shore). With 300 rows of ground it grows from 0.003 at the front to 0.93 at the
            // horizon, where joints are far thinner than a pixel. The darker of the two joints
            // counts, so crossings don't add up.
            const float dark = std::max(joint(across + shift, 0.012f * depth * 0.4f + 0.008f,
                                              std::hypot(depth * 0.012f, aside * deeper)),
                                        joint(along, 0.02f + 0.004f * depth, deeper * 2.6f));
            t = blend(t, tone(darker(light.near, 0.2)), 0.55f * dark * std::min(1.0f, down * 9));
        } else {
            t = blend(t, tone(light.near), 0.42f * smooth((rough - 0.58f) * 4));
        }
        t = blend(t, tone(light.near), 0.45f * down * down);
        return blend(t, tone(light.mist), 0.8f * std::exp(-down * 8));
    }

    // `up` is 0 at the top and 1 at the horizon. Without water or ground, shore equals height, and
    // the sky reaches its horizon colour at 0.78 of the height instead.
    Tone sky(int x, int y) const {
        const float up =
            static_cast<float>(y) / static_cast<float>(std::min(shore, static_cast<int>(height * 0.78)));
        Tone t = up < 0.5f ? blend(tone(light.top), tone(light.middle), smooth(up * 2))
                           : blend(tone(light.middle), tone(light.horizon), smooth(up * 2 - 1));
        const float wisp = noise.at(static_cast<float>(x) * 0.16f + 40, static_cast<float>(y) * 0.62f);
        t = blend(t, tone(light.mist),
                  smooth((wisp - 0.5f) * 2.6f) * (0.2f + 0.45f * up) * (starry ? 0.5f : 1));
        const float dx = static_cast<float>(x - orbX), dy = static_cast<float>(y - orbY),
                    r = std::sqrt(dx * dx + dy * dy);
        const float size = static_cast<float>(orbSize);
        t = blend(t, tone(light.orb), 0.55f * std::exp(-r / (size * 3.2f)));
        const float disc = std::clamp(size - r + 0.5f, 0.0f, 1.0f);
        Tone face = tone(light.orb);
        if (starry) {
            const float spots = noise.at(dx * 1.3f + 300, dy * 1.3f + 90);
            face = blend(face, tone(rgb(0xcfd2b8)), smooth((spots - 0.45f) * 3) * 0.55f);
        }
        t = blend(t, face, disc * (1 - smooth((wisp - 0.55f) * 3) * 0.5f));
        if (starry && up < 0.8f) {
            const uint32_t dice =
                (static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(y) * 19349663u) * 2654435761u;
            // The hash of the coordinates puts the stars in the same places each time, without a
            // draw from `chance`. Its upper 24 bits pick about one pixel in 1500; the lower 8,
            // which took no part in that, set the brightness.
            if (dice >> 8 < 16777216 / 1500)
                t = blend(t, {1, 1, 0.92f}, (1 - up) * static_cast<float>(dice & 255) / 255);
        }
        return t;
    }

    Tone airAndLand(int x, int y) const {
        Tone t = sky(x, y);
        for (int i = 0; i < RANGES; ++i) {
            const Range& range = ranges[i];
            const float below = static_cast<float>(y) - range.ridge[x];
            // The distance to the skyline, square to the slope, plus half a pixel: exactly on the
            // ridge the cover is 0.5, which smooths the edge.
            const float cover = below * range.steep[x] + 0.5f;
            if (cover <= 0) continue;
            const float near = static_cast<float>(i) / (RANGES - 1);
            // The folds slant: each row down slides the pattern by up to 0.35 / 1.25 = 0.28
            // pixels, one way on the lit side and the other way on the shaded one.
            const float fold = noise.at(static_cast<float>(x) * 1.25f +
                                            below * 0.35f * std::clamp(range.side[x] * 3, -1.0f, 1.0f),
                                        static_cast<float>(y) * 0.33f + static_cast<float>(i) * 90);
            const float fine = noise.at(static_cast<float>(x) * 3.1f, static_cast<float>(y) * 1.3f + 200);
            // With both noises at 0.5, a side of 0.9 gives 0.78 and after smooth() 0.88; a side of
            // -0.9 gives 0.06 and then 0.01.
            float lit = 0.42f + 0.4f * range.side[x] + (fold - 0.5f) * 1.5f + (fine - 0.5f) * 0.35f;
            lit = smooth(lit);
            Tone stone = blend(range.ink, tone(light.horizon), lit * (0.34f - 0.1f * near));
            stone = blend(stone, {stone.r * 0.62f, stone.g * 0.68f, stone.b * 0.72f},
                          (1 - lit) * 0.75f * (0.4f + 0.6f * near));
            if (snowy) {
                // It lies on the heights, runs down the folds, and is as blue in the shade as the sky above.
                const float high = 1 - below / (range.depth * 0.8f);
                // With both noises at 0.5 the snow is full at the ridge, half gone at 0.4 of
                // range.depth below it and gone at 0.8. The folds shift that limit, so it doesn't
                // end in an even line.
                const float lies = smooth(high * 2 - 0.5f + (fold - 0.5f) * 1.8f + (fine - 0.5f) * 0.6f);
                stone = blend(stone, blend(snowInShade, snowInLight, lit), lies * 0.95f);
            }
            const float drift = (noise.at(static_cast<float>(x) * 0.3f + static_cast<float>(i) * 60,
                                          static_cast<float>(y) * 0.8f) -
                                 0.5f) *
                                0.5f;
            const float mist = smooth(below / (range.depth * (0.95f + 0.25f * near)) + drift * 0.7f);
            stone = blend(stone, tone(light.mist), mist * (0.93f - 0.3f * near));
            const float shoreMist =
                std::exp(-(range.foot - static_cast<float>(y)) /
                         (static_cast<float>(height) * (0.02f + 0.035f * (0.5f + drift))));
            // A far range goes on below its foot, behind the nearer ones. There the exponential
            // exceeds 1, and without the cap the blend would overshoot the mist's colour.
            stone = blend(stone, tone(light.mist), 0.7f * std::min(1.0f, shoreMist));
            t = blend(t, stone, std::min(cover, 1.0f));
        }
        return t;
    }

    Tone water(const std::vector<Tone>& canvas, int x, int y) const {
        const float down = static_cast<float>(y - shore) / static_cast<float>(height - shore);
        const float ripple = noise.at(static_cast<float>(x) * 0.3f,
                                      320 * std::log1p(static_cast<float>(y - shore) * 0.0125f)) -
                             0.5f;
        // The mirror image is squeezed: 1.25 rows up for each row down. With shore 700, y = 740
        // and no ripple, it reads row 649. The limit of shore - 1 keeps it out of the water's own
        // rows, which paint() is still filling.
        const int from = std::clamp(
            shore - 1 -
                static_cast<int>((static_cast<float>(y - shore) * 1.25f) + ripple * 30 * (0.15f + down)),
            0, shore - 1);
        const int fromX = std::clamp(x + static_cast<int>(ripple * 22 * (0.3f + down)), 0, width - 1);
        Tone t = canvas[static_cast<size_t>(from) * width + fromX];
        t = blend(t, tone(mix(light.near, light.middle, 0.35)), 0.26f + 0.34f * down);
        // The orb's path of light widens from 0.8 of orbSize at the shore to 2.9 at the front, and
        // breaks up where ripple is below -0.12.
        const float aside =
            std::abs(static_cast<float>(x - orbX)) / static_cast<float>(orbSize * (0.8 + 2.1 * down));
        const float glint = smooth((ripple + 0.12f) * 5) * std::exp(-aside * aside);
        t = blend(t, tone(light.orb), glint * 0.72f);
        return blend(t, tone(light.mist), 0.75f * std::exp(-down * 14));
    }

    Brush& b;
    const Light& light;
    Chance chance;
    const Noise noise;
    const int width, height, shore;
    const double orbX, orbY, orbSize;
    const bool snowy, starry, lake, paved;
    const Tone earth, snowInLight, snowInShade;
    std::vector<Range> ranges;
};

} // namespace

const Light& lightOf(const Piece& piece) {
    // at() throws for a name that the table lacks, so a name added here needs a row in lights() as
    // well.
    return lights().at(piece.oneOf({"dusk", "night", "dawn", "day", "autumn", "snow", "ink"}));
}

void paintLandscape(Brush& brush, const Piece& piece) {
    Landscape(brush, piece).paint();
}
