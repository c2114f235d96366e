// What windows are built of: frames, panels, buttons, tabs, inputs, bars, item slots.
#include <cmath>

#include "kinds.h"

namespace {

struct Lacquer {
    Colour top, bottom, text;
};

// Gold has no test of its own but is what remains at the end, so a look added to the list needs
// its own line here or it comes out gold.
Lacquer lacquer(const Piece& piece) {
    const std::string look =
        piece.oneOf({"gold", "jade", "red", "ink", "grey", "blue", "purple", "orange", "yellow"});
    if (look == "jade") return {rgb(0x4fb096), rgb(0x14534a), CREAM};
    if (look == "red") return {rgb(0xe0694a), rgb(0x7d1d17), CREAM};
    if (look == "ink") return {rgb(0x3d6470), rgb(0x112a33), CREAM};
    if (look == "grey") return {rgb(0x8b8b86), rgb(0x3f4142), rgb(0xdcdcd6)};
    if (look == "blue") return {rgb(0x5c9bd0), rgb(0x1c3f73), CREAM};
    if (look == "purple") return {rgb(0xa06fc4), rgb(0x452468), CREAM};
    if (look == "orange") return {rgb(0xff9a3c), rgb(0x9c3a0c), CREAM};
    if (look == "yellow") return {rgb(0xffe45c), rgb(0xa87f10), CREAM};
    return {rgb(0xf2c566), rgb(0x9c5a1c), rgb(0xfffbe0)};
}

// x and y are the middle. The square is turned by 45 degrees, so it spans its diagonal: size 10
// gives a diamond about 14 wide and high.
void smallDiamond(Brush& b, double x, double y, double size) {
    b.at(x, y, 45, 1, [&] {
        b.box(-size / 2, -size / 2, size, size);
        b.fillDown(GOLD_LIGHT, GOLD_DARK);
        b.line(rgb(0x2a1a08, 0.8), 0.8);
    });
}

} // namespace

// A window's frame: a title band above a body of dark silk, gold rims. Made to be stretched in its middle.
void paintWindow(Brush& b, const Piece& piece) {
    const double band = piece.number("band", 60);
    const bool paper = piece.is("paper");
    b.box(1, 1, b.w - 2, b.h - 2, 9);
    b.fillDown(paper ? rgb(0xf2e6c8) : rgb(0x1c414a), paper ? rgb(0xdcc8a0) : rgb(0x0f242c));
    b.inside([&] {
        // band=0 leaves the title out. Otherwise the gold line straddles the band's lower edge and
        // the shadow starts right below it: with band 60 the line runs from 59 to 61 and the
        // shadow from 61 to 71.
        if (band > 0) {
            b.box(0, 0, b.w, band);
            b.fillDown(paper ? rgb(0x5f3a22) : rgb(0x2d6068), paper ? rgb(0x3b2114) : rgb(0x143038));
            b.box(0, band - 1, b.w, 2);
            b.fill(GOLD);
            b.box(0, band + 1, b.w, 10);
            b.fillDown(rgb(0, 0.38), rgb(0, 0));
        }
        b.box(0, b.h - 26, b.w, 26);
        b.fillDown(rgb(0, 0), rgb(0, paper ? 0.12 : 0.3));
    });
    b.goldLine(3.4);
    b.box(6.5, 6.5, b.w - 13, b.h - 13, 5);
    b.line(GOLD.alpha(0.55), 1);
}

// A field that holds content inside a window; a solid one hides what lies below.
void paintPanel(Brush& b, const Piece& piece) {
    const std::string look = piece.oneOf({"dark", "paper", "night", "glass", "red", "jade"});
    Colour top = rgb(0x0c1d24, 0.92), bottom = rgb(0x14323a, 0.92);
    if (look == "paper") top = rgb(0xfaf0d6), bottom = rgb(0xe6d4ac);
    if (look == "night") top = rgb(0x0a161b), bottom = rgb(0x0f242b);
    if (look == "glass") top = rgb(0x0a161b, 0.55), bottom = rgb(0x0a161b, 0.55);
    if (look == "red") top = rgb(0x561a16, 0.96), bottom = rgb(0x7d2a1e, 0.96);
    if (look == "jade") top = rgb(0x174d47, 0.96), bottom = rgb(0x23695c, 0.96);
    // Has to follow the choice of the look, since it replaces the opacity that the look brought
    // along, such as the 0.55 of glass.
    if (piece.is("solid")) top = top.alpha(1), bottom = bottom.alpha(1);
    const double radius = piece.number("round", 8);
    b.box(1.5, 1.5, b.w - 3, b.h - 3, radius);
    b.fillDown(top, bottom);
    b.inside([&] {
        b.soft(5, [&] {
            // A blurred stroke along the edge makes the field look sunken; b.inside keeps it off
            // the surroundings. The box goes one unit past the top and bottom, so the stroke
            // reaches 3.5 in from the sides but 2.5 from above and below.
            b.box(0, -1, b.w, b.h + 2, radius);
            b.line(rgb(look == "paper" ? 0x7a5526 : 0x000000, look == "paper" ? 0.4 : 0.6), 7);
        });
    });
    b.box(1.5, 1.5, b.w - 3, b.h - 3, radius);
    if (piece.is("plain")) {
        b.line(look == "paper" ? GOLD_DARK.alpha(0.6) : GOLD.alpha(0.35), 1.2);
        return;
    }
    b.goldLine(1.6);
    // This line lies 3.5 further in than the outer one, so its corners are 3 tighter to run
    // alongside; below round=5 they stay at 2.
    b.box(5, 5, b.w - 10, b.h - 10, std::max(2.0, radius - 3));
    b.line(GOLD.alpha(0.3), 0.8);
}

// A band that fades out at both ends, for short messages; a solid one hides what lies below. A shade
// falls from the edge under which a list goes on.
void paintStrip(Brush& b, const Piece& piece) {
    if (piece.is("shade")) {
        b.box(0, 0, b.w, b.h, 0);
        return b.fillDown(rgb(0x050d10, 0.9), rgb(0x050d10, 0));
    }
    const Colour body = piece.is("red") ? rgb(0x6d1b14) : piece.is("gold") ? rgb(0x8a5f22) : rgb(0x0b1a20);
    auto across = [&](double y, double height, Colour colour, double fade) {
        cairo_pattern_t* p = cairo_pattern_create_linear(0, 0, b.w, 0);
        // Seven stops on each side, mirrored, follow a cosine so that the fade starts and ends
        // gently: step 0 gives no opacity, step 3 half and step 6 all of it. With fade 0.34 and
        // width 300 the full colour runs from 102 to 198. A fade above 0.5 would make the two
        // sides cross.
        for (int i = 0; i <= 6; ++i) {
            const double at = fade * i / 6, eased = (1 - std::cos(M_PI * i / 6)) / 2;
            cairo_pattern_add_color_stop_rgba(p, at, colour.r, colour.g, colour.b, colour.a * eased);
            cairo_pattern_add_color_stop_rgba(p, 1 - at, colour.r, colour.g, colour.b, colour.a * eased);
        }
        // The cairo context takes its own reference to the pattern, so ours can be given up at
        // once.
        cairo_set_source(b.cr, p);
        cairo_pattern_destroy(p);
        cairo_rectangle(b.cr, 0, y, b.w, height);
        cairo_fill(b.cr);
    };
    // A solid strip is opaque over the middle 76 percent of its width, which is what hides the
    // things below; the other kind never passes 0.86 and is at its strongest over 32 percent.
    piece.is("solid") ? across(1, b.h - 2, body, 0.12) : across(1, b.h - 2, body.alpha(0.86), 0.34);
    across(1, 1.6, GOLD, 0.42);
    across(b.h - 2.6, 1.6, GOLD, 0.42);
    across(4, 0.8, GOLD.alpha(0.5), 0.46);
    across(b.h - 4.8, 0.8, GOLD.alpha(0.5), 0.46);
}

// A lacquered button with its words or a sign.
void paintButton(Brush& b, const Piece& piece) {
    const Lacquer colours = lacquer(piece);
    const double edge = 3, notch = std::min(9.0, b.h * 0.14);
    const bool round = piece.is("round");
    // Lays the button's shape, drawn in by `inset`, as the path for the next fill or stroke; each
    // ring below asks for it anew. The shape sits one unit above the middle, which leaves room for
    // the shadow shifted down by 2.5. A round button of 60 by 60 gets radius 27.
    auto outline = [&](double inset) {
        if (round)
            b.circle(b.w / 2, b.h / 2 - 1, std::min(b.w, b.h) / 2 - edge - inset);
        else
            b.plaque(edge + inset, edge - 1 + inset, b.w - 2 * (edge + inset), b.h - 2 * (edge + inset) - 1,
                     notch);
    };
    b.soft(2.5, [&] {
        cairo_translate(b.cr, 0, 2.5);
        outline(0);
        b.fill(rgb(0, 0.55));
    });
    outline(0);
    b.fillDown(colours.top, colours.bottom);
    b.inside([&] {
        // The shine is the lower part of an oval centred above the button, so it ends in a curve
        // at 0.45 of the height.
        b.oval(b.w / 2, -b.h * 0.05, b.w * 0.62, b.h * 0.5);
        b.fillDown(rgb(0xffffff, 0.5), rgb(0xffffff, 0.06));
        b.soft(b.h * 0.12, [&] {
            b.oval(b.w / 2, b.h * 1.02, b.w * 0.36, b.h * 0.24);
            b.fill(lighter(colours.top, 0.45).alpha(0.75));
        });
    });
    outline(0);
    b.goldLine(2.6);
    outline(4.2);
    b.line(mix(colours.bottom, INK, 0.3).alpha(0.55), 1);
    outline(5.2);
    b.line(GOLD_LIGHT.alpha(0.38), 0.8);
    // The diamonds sit on the left and right rims, which a round button lacks and a short one has
    // no room for: at height 50 they appear above a width of 80.
    if (!round && b.w > b.h * 1.6) {
        smallDiamond(b, edge + 1, b.h / 2 - 1, b.h * 0.13);
        smallDiamond(b, b.w - edge - 1, b.h / 2 - 1, b.h * 0.13);
    }
    auto sign = piece.settings.find("sign");
    if (sign != piece.settings.end()) {
        // A sign takes 0.62 of the height when alone and 0.5 when there are words. drawThing
        // reports an unknown name by returning false, which becomes an error that tells the
        // piece's place.
        const double size = b.h * (piece.texts.empty() ? 0.62 : 0.5);
        if (!drawThing(b, sign->second, b.w / 2 - size / 2, b.h / 2 - size / 2 - 1, size, colours.text))
            throw ArtError(piece.place, "no sign is called " + sign->second);
    }
    Lettering look{.size = piece.number("letters", std::min(b.h * 0.44, 34.0)),
                   .top = colours.text,
                   .bottom = mix(colours.text, GOLD_LIGHT, 0.55),
                   .outline = mix(colours.bottom, INK, 0.62),
                   .outlineWidth = 2.2,
                   .weight = 0.5};
    write(b, piece.text(), b.w / 2, b.h / 2 - 1, look, b.w - 30);
}

// A tab on a window's right edge.
void paintTab(Brush& b, const Piece& piece) {
    const bool chosen = piece.is("chosen");
    const double right = b.w - (chosen ? 4 : 14);
    // The shape starts at x -8, outside the picture, so its left rim is cut off and the tab seems
    // to grow out of the window. The right corners are cut by 16. A chosen tab reaches 10 further
    // right than the others.
    b.path("M-8,4 L" + std::to_string(right - 16) + ",4 L" + std::to_string(right) + ",20 L" +
           std::to_string(right) + "," + std::to_string(b.h - 20) + " L" + std::to_string(right - 16) + "," +
           std::to_string(b.h - 4) + " L-8," + std::to_string(b.h - 4) + " Z");
    if (chosen)
        b.fillDown(rgb(0x2d6068), rgb(0x10262e));
    else
        b.fillDown(rgb(0xe9d9b0), rgb(0xb79b66));
    b.goldLine(chosen ? 3 : 2);
    b.box(2, 10, right - 18, b.h - 20, 3);
    b.line(chosen ? GOLD.alpha(0.5) : GOLD_DARK.alpha(0.45), 1);
    const Colour ink = chosen ? rgb(0xffc45a) : rgb(0x60553b);
    write(b, piece.text(), right / 2, b.h / 2,
          {.size = piece.number("letters", 27),
           .top = ink,
           .bottom = ink,
           .outline = rgb(0x12100f, chosen ? 1 : 0),
           .outlineWidth = chosen ? 2.0 : 0.0,
           .weight = 0.6},
          right - 30);
}

void paintInput(Brush& b, const Piece& piece) {
    const bool paper = piece.is("paper");
    b.box(1.5, 1.5, b.w - 3, b.h - 3, 6);
    b.fillDown(paper ? rgb(0xe4d3ab) : rgb(0x061014, 0.9), paper ? rgb(0xf7ecd0) : rgb(0x12292f, 0.9));
    b.inside([&] {
        b.box(0, 0, b.w, 7);
        b.fillDown(rgb(0, 0.5), rgb(0, 0));
    });
    // The wider dark stroke goes first and the gold over it, which leaves 0.7 of dark on either
    // side of the gold.
    b.line(rgb(0x2a1a08, 0.9), 2.8);
    b.line(GOLD.alpha(0.85), 1.4);
}

// A bar's empty groove.
void paintTrack(Brush& b, const Piece&) {
    b.box(1, 1, b.w - 2, b.h - 2, b.h / 2);
    b.fillDown(rgb(0x05090b, 0.95), rgb(0x1c3339, 0.95));
    b.goldLine(std::min(2.0, b.h * 0.1));
}

// What fills a bar's groove.
void paintFilling(Brush& b, const Piece& piece) {
    const Lacquer colours = lacquer(piece);
    b.box(0.5, 0.5, b.w - 1, b.h - 1, b.h / 2);
    b.fillDown(lighter(colours.top, 0.25), mix(colours.top, colours.bottom, 0.6));
    b.inside([&] {
        b.box(3, b.h * 0.14, b.w - 6, b.h * 0.3, b.h * 0.15);
        b.fillDown(rgb(0xffffff, 0.65), rgb(0xffffff, 0.1));
    });
    b.line(darker(colours.bottom, 0.3).alpha(0.7), 0.8);
}

// The frame around an item, its colour the item's quality.
void paintSlot(Brush& b, const Piece& piece) {
    const std::string quality = piece.oneOf({"white", "green", "blue", "purple", "orange", "red", "empty"});
    // Has to hold each name that oneOf is given above, because colours.at throws for one that is
    // missing.
    const std::map<std::string, uint32_t> colours = {
        {"white", 0xb9b9ae},  {"green", 0x58b04c}, {"blue", 0x3f8fd8}, {"purple", 0xa35bd0},
        {"orange", 0xf09a34}, {"red", 0xdc4632},   {"empty", 0x5f7478}};
    const Colour colour = rgb(colours.at(quality));
    const double rim = std::max(3.0, b.w * 0.055);
    if (!piece.is("rim")) {
        b.box(1, 1, b.w - 2, b.h - 2, b.w * 0.09);
        b.fillRound(b.w / 2, b.h * 0.45, b.w * 0.75, mix(colour, NIGHT, 0.35), mix(colour, NIGHT, 0.84));
    }
    // The inset is half the width of the widest stroke below, so that stroke runs exactly from the
    // picture's edge to rim + 1.6 and nothing is cut off. The narrower strokes over it leave dark
    // lines on both sides of the colour.
    b.box(rim / 2 + 0.8, rim / 2 + 0.8, b.w - rim - 1.6, b.h - rim - 1.6, b.w * 0.08);
    b.line(rgb(0x12100f), rim + 1.6);
    b.line(darker(colour, 0.25), rim);
    b.line(lighter(colour, 0.45), rim * 0.34);
    const double corner = b.w * 0.11;
    // One corner is described and mirrored into the others: i % 2 picks the right side and i / 2
    // the lower one, so i = 3 moves to the lower right and flips both axes.
    for (int i = 0; i < 4; ++i)
        b.at(i % 2 ? b.w : 0, i / 2 ? b.h : 0, 0, 1, [&] {
            cairo_scale(b.cr, i % 2 ? -1 : 1, i / 2 ? -1 : 1);
            b.path("M1,7 Q1,1 7,1 L" + std::to_string(corner * 1.5) + ",1 Q" + std::to_string(corner * 0.6) +
                   "," + std::to_string(corner * 0.6) + " 1," + std::to_string(corner * 1.5) + " Z");
            b.fillDown(GOLD_LIGHT, rgb(0xa9752c));
            b.line(rgb(0x2a1a08, 0.8), 0.8);
        });
}

void paintCheck(Brush& b, const Piece& piece) {
    // "tick" paints the mark without its box and "empty" the box without its mark; with neither
    // word both are painted.
    if (!piece.is("tick")) {
        b.box(2, 2, b.w - 4, b.h - 4, 6);
        b.fillDown(rgb(0x061014, 0.95), rgb(0x1c3940, 0.95));
        b.goldLine(2);
    }
    if (piece.is("empty")) return;
    // The mark is laid out on a grid of 100 by 100 scaled by the width, so it fits a square
    // picture.
    b.at(0, 0, 0, b.w / 100, [&] {
        b.path("M22,52 L42,74 L80,24");
        b.line(rgb(0x12100f), 22);
        b.line(rgb(0x7ede5e), 13);
        b.line(rgb(0xe2ffc4), 4);
    });
}

// One even colour: colour=RRGGBB opacity=0..1, transparent without a colour; a box, round= its corners, a
// "circle", a "soft" one whose rim fades, or a "petal".
void paintPlain(Brush& b, const Piece& piece) {
    auto given = piece.settings.find("colour");
    if (given == piece.settings.end()) return;
    // The text is read as hexadecimal, so ff8000 becomes 0xff8000; std::stoul throws if it finds
    // no number at the start.
    const Colour colour =
        rgb(static_cast<uint32_t>(std::stoul(given->second, nullptr, 16)), piece.number("opacity", 1));
    // Here the grid of 100 follows the height, and the petal's axis is at x 50, so it is centred
    // when the picture is square.
    if (piece.is("petal"))
        return b.at(0, 0, 0, b.h / 100, [&] {
            b.path("M50,99 C16,70 18,22 42,2 L50,14 L58,2 C82,22 84,70 50,99 Z");
            b.fill(colour);
        });
    const double radius = std::min(b.w, b.h) / 2;
    if (piece.is("soft")) {
        b.circle(b.w / 2, b.h / 2, radius);
        // Even colour up to 0.8 of the radius, then a fade to nothing: with radius 50 it begins at
        // 40. The outer stop keeps the same red, green and blue, so that only the opacity changes
        // along the rim.
        cairo_pattern_t* rim =
            cairo_pattern_create_radial(b.w / 2, b.h / 2, radius * 0.8, b.w / 2, b.h / 2, radius);
        cairo_pattern_add_color_stop_rgba(rim, 0, colour.r, colour.g, colour.b, colour.a);
        cairo_pattern_add_color_stop_rgba(rim, 1, colour.r, colour.g, colour.b, 0);
        cairo_set_source(b.cr, rim);
        cairo_pattern_destroy(rim);
        cairo_fill(b.cr);
        return;
    }
    if (piece.is("circle"))
        b.circle(b.w / 2, b.h / 2, radius);
    else
        b.box(0, 0, b.w, b.h, piece.number("round", 0));
    b.fill(colour);
}
