// Pictures of people: a head for a frame, a half-length figure, a card.
#include <cmath>

#include "beasts.h"
#include "kinds.h"
#include "person.h"
#include "scenery.h"

namespace {

// A whole person, feet at (0, 0).
void drawPerson(Brush& b, const Person& p, Mood mood) {
    const Hold hold = holdOf(p);
    auto head = [&](auto draw) {
        b.at(0, -WAIST - NECK, 0, 1, [&] {
            cairo_scale(b.cr, HEAD_WIDTH, HEAD_HEIGHT);
            draw();
        });
    };
    auto thing = [&] {
        b.at(-SHOULDER_SIDE, -WAIST - SHOULDER, hold.arm, 1,
             [&] { b.at(HAND_X, HAND_Y, hold.thing - hold.arm, 1, [&] { drawProp(b, p); }); });
    };
    b.at(0, -WAIST, 0, 1, [&] { drawTrain(b, p); });
    if (hold.behind) thing();
    head([&] { drawHairBack(b, p); });
    b.at(0, -WAIST, 0, 1, [&] { drawSkirt(b, p); });
    b.at(0, -WAIST, 0, 1, [&] { drawChest(b, p); });
    b.at(SHOULDER_SIDE, -WAIST - SHOULDER, -6, 1, [&] {
        cairo_scale(b.cr, -1, 1);
        drawSleeve(b, p, false);
    });
    if (!hold.behind) thing();
    b.at(-SHOULDER_SIDE, -WAIST - SHOULDER, hold.arm, 1, [&] { drawSleeve(b, p, true); });
    head([&] {
        drawHead(b, p);
        drawFace(b, p, mood, false);
        drawHairFront(b, p);
    });
}

Mood moodOf(const Piece& piece) {
    if (piece.is("happy")) return Mood::Happy;
    if (piece.is("shy")) return Mood::Shy;
    if (piece.is("angry")) return Mood::Angry;
    if (piece.is("sad")) return Mood::Sad;
    return piece.is("calm") ? Mood::Calm : Mood::Smile;
}

void backdrop(Brush& b, const Piece& piece, const Person& p) {
    b.box(0, 0, b.w, b.h);
    const Colour tone = mix(p.robe, rgb(0x1f6a78), 0.45);
    b.fillDown(mix(tone, rgb(0xffe2a0), 0.22), darker(tone, 0.5));
    b.circle(b.w * 0.62, b.h * 0.34, b.w * 0.34);
    b.fillRound(b.w * 0.62, b.h * 0.34, b.w * 0.34, rgb(0xfff3cc, 0.7), rgb(0xfff3cc, 0.2));
    b.clear();
    Chance chance(piece.seed());
    b.faint(0.34, [&] {
        drawBamboo(b, b.w * (chance.next() < 0.5 ? 0.1 : 0.92), b.h * 1.1, b.h * 1.2, chance, rgb(0x1f4a44));
    });
}

} // namespace

// "man" or "woman", a robe's colour (teal jade red purple white ink gold rose blue grey), elder, monk or
// beard, what is carried (sword fan flute spear blade staff umbrella zither bow), a mood (calm happy shy
// angry sad), a mask (masked, of cloth; smiling, weeping or faceless, of porcelain). "head" shows the face,
// "half" the upper body on nothing, "whole" the figure on nothing, "card" the figure before a landscape.
// who=NAME: the same person again. beast= shows one of beasts.cpp in a person's place.
void paintPortrait(Brush& b, const Piece& piece) {
    Person p(piece);
    const Beast* beast = beastOf(piece);
    const auto someone = [&] { beast ? drawBeast(b, *beast) : drawPerson(b, p, moodOf(piece)); };
    const double face = beast ? beast->headHeight : WAIST + NECK + 27;
    const std::string cut = piece.oneOf({"head", "half", "whole", "card"});
    if (cut == "head") {
        if (p.prop == "umbrella") p.prop = "none";
        backdrop(b, piece, p);
        // Hair that is worn high needs its room.
        const bool isHigh = !beast && p.bun > 1;
        const double size = std::min(b.w, b.h) / (beast ? beast->headSize * 1.16 : isHigh ? 98 : 86);
        b.at(b.w / 2, b.h * (isHigh ? 0.58 : 0.52) + face * size, 0, size, someone);
    } else if (cut == "half") {
        const double size = b.h / (beast ? 290 : 194);
        b.at(b.w / 2, b.h + (beast ? -8 : WAIST - 32) * size, 0, size, someone);
    } else {
        if (cut == "card") backdrop(b, piece, p);
        const double size = b.h / 330;
        b.at(b.w / 2, b.h - 12 * size, 0, size, [&] {
            b.oval(0, 0, 60, 8);
            b.fillRound(0, 0, 60, rgb(0, 0.4), rgb(0, 0));
            someone();
        });
    }
}
