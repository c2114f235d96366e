// The country that a chapter of the dungeons leads through, seen from a hill.
#include <algorithm>
#include <cmath>
#include <vector>

#include "kinds.h"
#include "landmarks.h"
#include "landscape.h"
#include "scenery.h"

namespace {

// Where the roads' points stand, in shares of the picture. What grows there stays low.
struct Place {
    double x, y;
};
// Nothing is drawn for these points here; room() measures against them to keep growth away. Moving
// one shifts what grow() accepts, and with it the random numbers that follow.
constexpr Place POINTS[] = {{0.1, 0.65},  {0.21, 0.44}, {0.33, 0.58}, {0.44, 0.39}, {0.55, 0.54},
                            {0.66, 0.68}, {0.77, 0.5},  {0.89, 0.35}, {0.1, 0.4},   {0.22, 0.57},
                            {0.33, 0.69}, {0.44, 0.53}, {0.56, 0.38}, {0.67, 0.51}, {0.78, 0.65},
                            {0.89, 0.49}, {0.2, 0.64},  {0.3, 0.44},  {0.41, 0.61}, {0.52, 0.4},
                            {0.62, 0.6},  {0.73, 0.43}};

// Paints one picture from back to front. A single random stream runs through folds, river, plants
// and branch, so one more draw from it anywhere changes whatever is painted later. Brush and piece
// are held by reference and must outlive the object.
class Country {
public:
    Country(Brush& brush, const Piece& piece)
        : b(brush),
          piece(piece),
          chance(piece.seed() + 3),
          light(lightOf(piece)),
          shore(b.h * piece.number("shore", 0.24)),
          ground(piece.is("sand")    ? rgb(0xd8b070)
                 : piece.is("earth") ? rgb(0x9a8058)
                 : piece.is("snow")  ? rgb(0xdfe9f0)
                                     : rgb(0x82b84e)) {}

    // The order is the depth: the folds cover the lower part of the landscape, the river cuts
    // through the folds, and growth stands on both banks.
    void paint() {
        paintLandscape(b, piece);
        for (int i = 0; i < FOLDS; i++) fold(i);
        if (piece.is("river")) river();
        grow();
        if (piece.is("blossom")) drawBranch(b, b.w * 1.01, b.h * 0.02, b.h * 0.8, chance, rgb(0xffb3c4));
        // The light of the hour lies over everything.
        b.box(0, 0, b.w, b.h);
        b.fill(light.horizon.alpha(light.night ? 0.04 : 0.08));
        b.clear();
    }

private:
    static constexpr int FOLDS = 6;

    // How far a height of the picture is from the horizon, 0, to the front, 1.
    double near(double y) const { return std::clamp((y - shore) / (b.h - shore), 0.0, 1.0); }
    // Distance fades into mist: the shaded colour weighs 0.45 at the horizon and reaches 1 about a
    // third of the way down, where 0.45 + 1.7 * 0.324 = 1.
    Colour lit(Colour colour, double y) const {
        const Colour shaded = light.night ? mix(colour, rgb(0x173f63), 0.56) : colour;
        return mix(light.mist, shaded, std::min(1.0, 0.45 + 1.7 * near(y)));
    }

    // The land lies in soft folds, each lit along its crest.
    void fold(int number) {
        // The power above 1 crowds the far folds and spreads the near ones: fold 0 starts at the
        // shore, fold 3 at 0.42 of the way down, fold 5 at 0.80. The waves grow from 6 to about 23
        // to match.
        const double top = shore + (b.h - shore) * std::pow(static_cast<double>(number) / FOLDS, 1.25),
                     wave = 6 + 20.0 * number / FOLDS, phase = chance.between(0, 6.28),
                     long_ = chance.between(1.2, 2.2);
        const auto crest = [&](double x) {
            const double at = x / b.w * 2 * M_PI;
            return top - wave * (std::sin(at * long_ + phase) + 0.5 * std::sin(at * 2.7 * long_ + phase * 2));
        };
        b.clear();
        cairo_move_to(b.cr, 0, b.h);
        // Runs one step past the right edge, since the width need not be a multiple of 8.
        for (double x = 0; x <= b.w + 8; x += 8) cairo_line_to(b.cr, x, crest(x));
        cairo_line_to(b.cr, b.w, b.h);
        cairo_close_path(b.cr);
        // Odd folds are darkened a little so that neighbours stand apart. The tone is taken once,
        // at the fold's top, and serves the whole fold.
        const Colour tone = lit(mix(ground, darker(ground, 0.3), number % 2 ? 0.28 : 0.0), top);
        b.fillDown(lighter(tone, 0.18), darker(tone, 0.22));
        b.inside([&] {
            // Patches of another green, and blades that catch the light.
            for (int i = 0; i < 26; i++) {
                const double x = chance.between(0, b.w),
                             y = chance.between(top, std::min(b.h, top + b.h * 0.26));
                // Patches grow from 0.4 of their drawn size at the horizon to 1.4 at the front.
                b.oval(x, y, chance.between(30, 110) * (0.4 + near(y)),
                       chance.between(4, 13) * (0.4 + near(y)));
                b.fill((i % 2 ? lighter(tone, 0.3) : darker(tone, 0.35)).alpha(0.16));
            }
            b.clear();
        });
        b.clear();
        // The crest is traced again as an open line, so the light falls on it and not on the sides
        // and bottom of the closed shape.
        for (double x = 0; x <= b.w + 8; x += 8) cairo_line_to(b.cr, x, crest(x) + 1);
        b.line(lighter(tone, 0.5).alpha(0.55), 1.6);
        b.clear();
    }

    // From the mountains to the front, wider and wider.
    void river() {
        const double middle = b.w * piece.number("river", 0.15);
        const auto x = [&](double y) {
            const double down = near(y);
            // The course swings by 24 at the horizon and up to 50 at the front. isWet() repeats
            // this formula, so the two must be changed together.
            return middle + std::sin(down * 5.4 + 0.7) * (24 + 26 * down);
        };
        const auto half = [&](double y) { return 5 + 34 * near(y); };
        // Goes down the left bank and back up the right one to make a single closed shape; more
        // widens it on both sides.
        const auto bank = [&](double more) {
            b.clear();
            for (double y = shore - 2; y <= b.h; y += 6) cairo_line_to(b.cr, x(y) - half(y) - more, y);
            for (double y = b.h; y >= shore - 2; y -= 6) cairo_line_to(b.cr, x(y) + half(y) + more, y);
            cairo_close_path(b.cr);
        };
        // The wider shape goes down first, and the water painted over it leaves a rim of 7 as the
        // shore.
        bank(7);
        b.fill(lit(isWinter ? rgb(0xb4cfe0) : rgb(0xcdb98a), b.h * 0.7).alpha(0.85));
        bank(0);
        const Colour water = light.night ? rgb(0x2a6688) : mix(rgb(0x4fb3cf), light.horizon, 0.15);
        b.fillDown(mix(water, light.mist, 0.5), darker(water, 0.25));
        b.inside([&] {
            for (int i = 0; i < 90; i++) {
                const double y = chance.between(shore, b.h), length = 6 + 26 * near(y);
                // Ripples start short of the right bank because they run to the right; what still
                // crosses it is cut off by the clip.
                const double from = x(y) + chance.between(-1, 0.8) * half(y);
                cairo_move_to(b.cr, from, y);
                cairo_curve_to(b.cr, from + length * 0.3, y - 2, from + length * 0.7, y + 2, from + length,
                               y);
                b.line(rgb(0xffffff, chance.between(0.12, 0.45)), 0.8 + near(y));
                b.clear();
            }
        });
        b.clear();
        // Being inside river(), the boat needs both looks. It sits on the middle of the stream at
        // four fifths of the height.
        if (piece.is("boat")) drawBoat(b, x(b.h * 0.8), b.h * 0.8, 34, rgb(0x6a4630));
    }
    bool isWet(double x, double y) const {
        if (!piece.is("river")) return false;
        const double down = near(y), middle = b.w * piece.number("river", 0.15) +
                                              std::sin(down * 5.4 + 0.7) * (24 + 26 * down);
        // Wider than the painted river: its half is 5 + 34 * down and its rim adds 7, so feet keep
        // 18 clear of the rim at the horizon and 28 at the front.
        return std::abs(x - middle) < 30 + 44 * down;
    }

    // How much room there is at a place before it hides a point: a point's figure rises above its foot.
    double room(double x, double y) const {
        double least = 1e9;
        for (const Place& point : POINTS) {
            const double dx = x - point.x * b.w, dy = y - point.y * b.h;
            // Things in front of a point rise towards it, so their distance counts for less: 100
            // below a point counts as 80, 100 above it as 140.
            least = std::min(least, std::hypot(dx, dy > 0 ? dy * 0.8 : dy * 1.4));
        }
        return least;
    }

    void grow() {
        struct Thing {
            double x, y;
            // A throw from 0 to 99 that draw() reads as a percentage.
            int kind;
        };
        std::vector<Thing> things;
        const int count = static_cast<int>(piece.number("count", 90));
        // Three tries for each thing wanted, so a land crowded by river and points ends with fewer
        // things instead of searching without end.
        for (int i = 0; i < count * 3 && static_cast<int>(things.size()) < count; i++) {
            // The power below 1 pushes things forward: a throw of 0.5 becomes 0.57. The range goes
            // slightly past the lower edge, so some feet lie out of sight.
            const double x = chance.between(0, b.w),
                         y = shore + (b.h * 1.02 - shore) * std::pow(chance.next(), 0.8);
            if (!isWet(x, y) && room(x, y) > 62) things.push_back({x, y, chance.below(100)});
        }
        // Far things first, so that nearer ones overlap them.
        std::ranges::sort(things, {}, &Thing::y);
        // The room is measured 40 above the foot, where the thing's body is. Halfway down the full
        // size is 26 + 46 = 72; with a room of 55 it shrinks to 72 * 0.5 = 36.
        for (const Thing& thing : things) {
            // What stands in front of a point must not reach up to it.
            const double size =
                (26 + 92 * near(thing.y)) * std::clamp(room(thing.x, thing.y - 40) / 110, 0.45, 1.0);
            shadow(thing.x, thing.y, size);
            draw(thing.x, thing.y, size, thing.kind);
        }
        b.clear();
    }

    void shadow(double x, double y, double size) {
        b.oval(x + size * 0.12, y, size * 0.42, size * 0.1);
        b.fill(rgb(0x0a1a1a, 0.22));
        b.clear();
    }

    // The first test that fits wins, so the limits are cumulative and the order matters. With
    // lanterns and bamboo, and nothing earlier asked for, kinds 12 to 45 are lanterns and 46 to 83
    // bamboo. A new test takes its share from those after it.
    void draw(double x, double y, double size, int kind) {
        const Colour green = lit(rgb(0x2f8052), y), stone = lit(isWinter ? rgb(0xb4c2cc) : rgb(0xa7a08e), y);
        if (kind < 12) return drawRock(b, x, y, size * 0.34, chance, stone);
        if (!known.empty() && kind < 34) {
            const Landmark& landmark = *known[kind % known.size()];
            // The veil of mist is the counterpart of lit(): 0.55 at the horizon and gone at the
            // height where lit() reaches the full colour.
            return drawLandmark(b, landmark, x, y, size * landmark.tall, chance,
                                light.mist.alpha(std::max(0.0, 0.55 - 1.7 * near(y))));
        }
        // Landmarks have already taken the kinds up to 33, so with them the limit rises to leave
        // houses 34 to 59 instead of 12 to 23.
        if (piece.is("houses") && kind < (known.empty() ? 24 : 60))
            return drawHall(b, x, y, size * 1.05, 1 + kind % 2, kind % 3 ? TEAL_TILES : RED_TILES);
        if (piece.is("banners") && kind < 30) return drawBanner(b, x, y, size * 0.9, lit(CINNABAR, y));
        if (piece.is("lanterns") && kind < 46) return drawLantern(b, x, y - size * 0.6, size * 0.2);
        if (piece.is("bamboo") && kind < 84) {
            for (int i = -1; i < 2; i++)
                drawBamboo(b, x + i * size * 0.2, y, size * 1.5, chance, lit(rgb(0x2f7a3e), y));
            return;
        }
        // In winter pines and a few red plums stand under their snow.
        if (isWinter)
            return piece.is("cherries") && kind < 30
                       ? drawBlossomTree(b, x, y, size * 1.05, chance, lit(rgb(0xc83a56), y), true)
                       : drawPine(b, x, y, size * 1.25, chance, lit(rgb(0x2c6259), y), true);
        // Winter has returned by now, so the rest is for other seasons. Where cherries and maples
        // are both asked for, maples keep just 58 to 65.
        if (piece.is("cherries") && kind < 58)
            return drawBlossomTree(b, x, y, size * 1.15, chance,
                                   lit(kind % 2 ? rgb(0xff9ab8) : rgb(0xffc9d8), y));
        if (piece.is("maples") && kind < 66)
            return drawBlossomTree(b, x, y, size * 1.15, chance,
                                   lit(kind % 2 ? rgb(0xd8672c) : rgb(0xe9a93c), y));
        // Bare land ends here with stones of many sizes, from 0.35 of the size at kind 12 to 0.70
        // at kind 99, and nothing green follows.
        if (piece.is("bare"))
            return drawRock(b, x, y, size * (0.3 + 0.004 * kind), chance, lit(rgb(0xc08a55), y));
        if (kind % 2) return drawPine(b, x, y, size * 1.25, chance, green);
        drawBlossomTree(b, x, y, size, chance, lit(rgb(0x6fae4c), y));
    }

    Brush& b;
    const Piece& piece;
    Chance chance;
    const Light& light;
    const double shore;
    const Colour ground;
    // Separate from the look "snow", which only whitens the ground; this one changes trees, stones
    // and river banks. It is declared after piece because members are set up in the order of
    // declaration.
    const bool isWinter = piece.is("snowfield");
    const std::vector<const Landmark*> known = landmarksOf(piece);
};

} // namespace

// looks: the hour and ground of landscape.h, then what the land holds: river (a number places it) with a
// boat, houses, cherries, maples, bamboo, banners, lanterns, bare, blossom, and landmarks; pines grow
// elsewhere. count= says how much.
void paintChapter(Brush& b, const Piece& piece) {
    Country(b, piece).paint();
}
