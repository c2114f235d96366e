// Pictures of people: a head for a frame, a half-length figure, a card.
#include <cmath>
#include <functional>

#include "beasts.h"
#include "kinds.h"
#include "people.h"
#include "person.h"
#include "scenery.h"

namespace {

// A whole person, feet at (0, 0).
void drawPerson(Brush& b, const Person& p, Mood mood) {
    const auto head = [&](const std::function<void()>& draw) {
        b.at(0, -WAIST - NECK, 0, 1, [&] {
            cairo_scale(b.cr, HEAD_WIDTH, HEAD_HEIGHT);
            draw();
        });
    };
    // What hangs at the lower arm of either side: the near one is on the left.
    const auto atArm = [&](const Arm& arm, bool isNear, const std::function<void()>& upper,
                           const std::function<void()>& lower) {
        cairo_save(b.cr);
        if (!isNear) cairo_scale(b.cr, -1, 1);
        b.at(-SHOULDER_SIDE * p.broad, -WAIST - SHOULDER, arm.upper, 1, [&] {
            upper();
            b.at(0, ELBOW, arm.lower, 1, lower);
        });
        cairo_restore(b.cr);
    };
    const auto sleeve = [&](const Arm& arm, bool isNear) {
        atArm(
            arm, isNear, [&] { drawArm(b, p); }, [&] { drawPlace(b, p, Place::Forearm); });
    };
    const auto thing = [&] {
        atArm(
            p.near, true, [] {},
            [&] {
                b.at(0, HAND, p.thing - p.near.upper - p.near.lower, 1,
                     [&] { drawPlace(b, p, Place::Thing); });
            });
    };
    b.at(0, -WAIST, 0, 1, [&] { drawPlace(b, p, Place::Train); });
    if (p.isBehind) thing();
    head([&] { drawPlace(b, p, Place::Back); });
    if (p.isFarBehind) sleeve(p.far, false);
    b.at(0, -WAIST, 0, 1, [&] { drawSkirt(b, p); });
    b.at(0, -WAIST, 0, 1, [&] { drawChest(b, p); });
    if (!p.isFarBehind) sleeve(p.far, false);
    if (!p.isBehind) thing();
    sleeve(p.near, true);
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

void putDown(Person& p) {
    for (const Look& look : looks())
        if (look.place == Place::Thing) p.worn.erase(look.word);
    p.near = {13, 3};
}

void backdrop(Brush& b, const Piece& piece, const Person& p) {
    b.box(0, 0, b.w, b.h);
    const Colour tone = mix(p.colours.at("robe"), rgb(0x1f6a78), 0.45);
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
void paintPortrait(Brush& b, const Piece& line) {
    const Piece piece = described(line);
    Person p(piece);
    const Beast* beast = beastOf(piece);
    const auto someone = [&] { beast ? drawBeast(b, *beast) : drawPerson(b, p, moodOf(piece)); };
    const std::string cut = piece.oneOf({"head", "half", "whole", "card"});
    if (cut == "head") {
        backdrop(b, piece, p);
        putDown(p);
        // Room for what is worn on the head.
        const Extent air = extentOf([&](Brush& brush) {
            if (beast)
                drawBeastPart(brush, *beast, beast->head, -beast->headSize / 2, -beast->headSize / 2,
                              beast->headSize);
            else
                drawHairFront(brush, p);
        });
        if (beast) {
            const double size =
                std::min(b.w, b.h) / std::max(air.right - air.left, air.bottom - air.top) * 0.72;
            b.at(b.w / 2, b.h / 2 + (beast->headHeight - (air.top + air.bottom) / 2) * size, 0, size,
                 someone);
        } else {
            const double size = std::min(b.w, b.h) / std::max(80.0, 20 - air.top * HEAD_HEIGHT);
            b.at(b.w / 2, b.h + (WAIST + NECK - 15) * size, 0, size, someone);
        }
    } else if (cut == "half") {
        const auto reach = [&] {
            const Extent all = extentOf(
                [&](Brush& brush) { beast ? drawBeast(brush, *beast) : drawPerson(brush, p, Mood::Calm); });
            return std::max({-all.left, all.right, -all.top / 4.4});
        };
        double size = b.h / 204;
        if (beast) size = std::min(b.h / 290, b.w / 2.04 / reach());
        // What is too large for the picture is put down, and arms hang that reach out of it.
        if (!beast && reach() * size > b.w / 2) putDown(p);
        if (!beast && reach() * size > b.w / 2) p.far = p.near;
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
