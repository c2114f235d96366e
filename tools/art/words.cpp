// Texts that are pictures: title words, labels on buttons, digit strips, long statements.
#include <cmath>

#include "kinds.h"

namespace {

struct Inks {
    Colour top, bottom, outline;
};

// Gold is what remains when no line matches. The callers unpack the result by position, so the
// order top, bottom, outline matters to them.
Inks inks(const Piece& piece) {
    const std::string look = piece.oneOf(
        {"gold", "cream", "red", "jade", "green", "blue", "purple", "orange", "white", "ink", "silver"});
    if (look == "cream") return {CREAM, rgb(0xf4e3ae), rgb(0x2b170c)};
    if (look == "red") return {rgb(0xffb08a), rgb(0xd3210f), rgb(0x380503)};
    if (look == "jade") return {rgb(0xd8fff0), rgb(0x3fb894), rgb(0x06302a)};
    if (look == "green") return {rgb(0xe6ffb4), rgb(0x4fbf2a), rgb(0x0d3206)};
    if (look == "blue") return {rgb(0xdff4ff), rgb(0x3f93e0), rgb(0x0a2348)};
    if (look == "purple") return {rgb(0xf6dcff), rgb(0xa24fd8), rgb(0x2c0a48)};
    if (look == "orange") return {rgb(0xfff0a0), rgb(0xff7d14), rgb(0x451602)};
    if (look == "white") return {rgb(0xffffff), rgb(0xd7dee4), rgb(0x1b2126)};
    if (look == "silver") return {rgb(0xf4f8fa), rgb(0x8fa3ae), rgb(0x1b2126)};
    if (look == "ink") return {rgb(0x3a2a20), rgb(0x15100e), rgb(0xf3e7c9, 0.9)};
    return {rgb(0xfffbd0), rgb(0xe79a2a), rgb(0x3a1a05)};
}

// A stroke of ink behind a title.
void inkStroke(Brush& b, Chance& chance, Colour ink) {
    // Each hair is one curve from left to right, and they spread from 0.2 to almost 0.8 of the
    // height. `middle` is 1 at hair 23 and 0.6 at hair 0, which makes the outermost hairs start
    // and end 0.04 of the width further in, so the stroke tapers.
    for (int hair = 0; hair < 46; ++hair) {
        const double y = b.h * (0.2 + 0.6 * hair / 46);
        const double middle = 1 - std::pow(std::abs(hair / 23.0 - 1), 3) * 0.4;
        cairo_move_to(b.cr, b.w * (0.03 + 0.07 * chance.next() + 0.1 * (1 - middle)),
                      y + chance.between(-1, 1));
        cairo_curve_to(b.cr, b.w * 0.3, y - b.h * 0.07, b.w * 0.7, y + b.h * 0.05,
                       b.w * (0.97 - 0.16 * chance.next() - 0.1 * (1 - middle)),
                       y - b.h * 0.03 * chance.next());
        // Hairs are 0.03 of the height thick but only 0.013 apart, so they overlap into one body
        // with uneven darkness.
        b.line(ink.alpha(0.34 + 0.4 * chance.next()), b.h * 0.03);
        b.clear();
    }
}

} // namespace

// Words in one of the inks; "title" is heavier and gilded, "brush" lies on a stroke of ink, "upright" runs
// down.
void paintWord(Brush& b, const Piece& piece) {
    const auto [top, bottom, outline] = inks(piece);
    const bool upright = piece.is("upright"), title = piece.is("title");
    size_t characters = 0;
    // Counts characters, not bytes: in UTF-8 each byte after a character's first has the form
    // 10xxxxxx and is skipped. The count has to be known not to be zero before `fit` divides by
    // it.
    for (char c : piece.text()) characters += (c & 0xC0) != 0x80;
    if (characters == 0) throw ArtError(piece.place, "a word needs its text, in quotes unless it is Chinese");
    const double fit =
        upright ? std::min(b.w * 0.8, b.h / (static_cast<double>(characters) * 1.22)) : b.h * 0.72;
    if (piece.is("brush")) {
        Chance chance(piece.seed());
        inkStroke(b, chance, piece.is("cinnabar") ? rgb(0x8f1d14) : rgb(0x0b1418));
    }
    // Outline and weight follow `fit`, the size that suits the picture, even where letters= sets
    // another size.
    Lettering look{.size = piece.number("letters", fit),
                   .top = top,
                   .bottom = bottom,
                   .outline = outline,
                   .outlineWidth = std::max(1.4, fit * (title ? 0.07 : 0.05)),
                   .weight = fit * (title && fit > 30 ? 0.055 : 0.02),
                   .upright = upright};
    const double room = upright ? 0 : b.w - look.outlineWidth * 2 - 2;
    // A title is written three times: a blurred shadow slightly lower, the word itself, and a
    // white shine slightly higher that fades downwards and has no outline.
    if (title) {
        Lettering shadow = look;
        shadow.top = shadow.bottom = shadow.outline = rgb(0, 0.75);
        b.soft(fit * 0.05, [&] { write(b, piece.text(), b.w / 2, b.h / 2 + fit * 0.06, shadow, room); });
    }
    write(b, piece.text(), b.w / 2, b.h / 2, look, room);
    if (title) {
        Lettering shine = look;
        shine.outlineWidth = shine.weight = 0;
        shine.top = rgb(0xffffff, 0.75);
        shine.bottom = rgb(0xffffff, 0);
        write(b, piece.text(), b.w / 2, b.h / 2 - fit * 0.012, shine, room);
    }
}

// Ten digits side by side in cells of one width, or the characters of the text instead.
void paintDigits(Brush& b, const Piece& piece) {
    const auto [top, bottom, outline] = inks(piece);
    std::vector<std::string> glyphs;
    // Both choices become a std::string, so the zero that ends the literal is not taken for an
    // eleventh glyph.
    for (char c : piece.texts.empty() ? "0123456789" : piece.text()) {
        // A byte that continues a character joins the glyph before it, so the text has to begin
        // with a whole character.
        if ((c & 0xC0) == 0x80)
            glyphs.back() += c;
        else
            glyphs.emplace_back(1, c);
    }
    const double cell = b.w / static_cast<double>(glyphs.size());
    for (size_t i = 0; i < glyphs.size(); ++i) {
        const double x = cell * (static_cast<double>(i) + 0.5);
        const double size = piece.number("letters", std::min(b.h * 0.98, cell * 1.5));
        // The cast is needed because a plain char may be signed and would then never reach 0x80.
        const bool chinese = static_cast<unsigned char>(glyphs[i][0]) >= 0x80;
        Lettering look{.size = size,
                       .top = top,
                       .bottom = bottom,
                       .outline = outline,
                       .outlineWidth = size * 0.055,
                       .weight = size * (chinese ? 0.035 : 0.075)};
        b.at(x, b.h / 2, 0, 1, [&] {
            cairo_matrix_t slant;
            // y grows downwards, so the negative factor leans the tops to the right: a point 10
            // above the middle moves by 1.6.
            cairo_matrix_init(&slant, 1, 0, piece.is("slanted") ? -0.16 : 0, 1, 0, 0);
            cairo_transform(b.cr, &slant);
            write(b, glyphs[i], 0, 0, look, cell - look.outlineWidth * 2);
            // The second pass is the shine and must come after the outlined digit. The outline is
            // now zero, so the room is worked out from the size instead: 0.11 is twice 0.055,
            // which gives both passes the same width.
            look.outlineWidth = look.weight = 0;
            look.top = rgb(0xffffff, 0.7);
            look.bottom = rgb(0xffffff, 0);
            write(b, glyphs[i], 0, -size * 0.01, look, cell - size * 0.11);
        });
    }
}

// A long text on nothing, one "|" line a paragraph; a line that begins with = is a heading.
void paintStatement(Brush& b, const Piece& piece) {
    double y = 8;
    for (const std::string& line : piece.texts) {
        const bool heading = !line.empty() && line[0] == '=';
        const double size = piece.number("letters", 24) * (heading ? 1.15 : 1);
        const Colour ink = heading ? rgb(0xf9d27a) : rgb(0xf7efd6);
        Lettering look{.size = size,
                       .top = ink,
                       .bottom = ink,
                       .outlineWidth = 0.8,
                       .width = b.w - 24,
                       .lineSpacing = size * 0.35,
                       .align = -1};
        const std::string text = heading ? line.substr(line.find_first_not_of("= ")) : line;
        // An empty line is measured as a space, so it keeps its height as a gap. write takes the
        // middle of a text, and adding half the measured width puts each left edge at 12.
        const auto [width, height] = measure(b, text.empty() ? " " : text, look);
        look.outline = rgb(0x12100f, 0.8);
        write(b, text, 12 + width / 2, y + height / 2, look);
        y += height + size * (heading ? 0.5 : 0.7);
    }
    // Tested after the last line, so that the message can name the whole height needed: an end at
    // 512.3 asks for 513.
    if (y > b.h)
        throw ArtError(piece.place, "the text needs a height of " + std::to_string(static_cast<int>(y) + 1));
}
