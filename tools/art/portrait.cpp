// Pictures of people: a head for a frame, a half-length figure, a whole one.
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
    p.near = HANGING;
}

void backdrop(Brush& b, const Piece& piece, Colour colour) {
    b.box(0, 0, b.w, b.h);
    const Colour tone = mix(colour, rgb(0x1f6a78), 0.45);
    b.fillDown(mix(tone, rgb(0xffe2a0), 0.22), darker(tone, 0.5));
    b.circle(b.w * 0.62, b.h * 0.34, b.w * 0.34);
    b.fillRound(b.w * 0.62, b.h * 0.34, b.w * 0.34, rgb(0xfff3cc, 0.7), rgb(0xfff3cc, 0.2));
    b.clear();
    Chance chance(piece.seed());
    b.faint(0.34, [&] {
        drawBamboo(b, b.w * (chance.next() < 0.5 ? 0.1 : 0.92), b.h * 1.1, b.h * 1.2, chance, rgb(0x1f4a44));
    });
}

// A head with room for what is worn on it, and nothing else before the backdrop.
void paintHead(Brush& b, Person p, Mood mood) {
    putDown(p);
    const double top = -HEAD_HEIGHT * extentOf([&](Brush& air) { drawHairFront(air, p); }).top;
    const double size = std::min(b.w, b.h) / std::max(80.0, top + 20);
    b.at(b.w / 2, b.h + (WAIST + NECK - 15) * size, 0, size, [&] { drawPerson(b, p, mood); });
}

// Half a person. What is too large for the picture is put down, and an arm hangs that reaches out of it.
void paintHalf(Brush& b, Person p, Mood mood) {
    const double size = b.h / 204;
    const auto fits = [&] {
        const Extent all = extentOf([&](Brush& air) { drawPerson(air, p, mood); });
        return std::max(-all.left, all.right) * size <= b.w / 2 && -all.top < 284;
    };
    if (!fits()) putDown(p);
    if (!fits()) p.far = HANGING;
    b.at(b.w / 2, b.h + (WAIST - 32) * size, 0, size, [&] { drawPerson(b, p, mood); });
}

// A beast's face or, in a picture without a backdrop, all of it.
void paintBeast(Brush& b, const Beast& beast, bool isHead) {
    if (isHead) {
        const Extent& face = beast.face;
        const double size =
            std::min(b.w, b.h) / std::max(face.right - face.left, face.bottom - face.top) * 0.86;
        b.at(b.w / 2 + (120 - (face.left + face.right) / 2) * size,
             b.h / 2 + (275 - (face.top + face.bottom) / 2) * size, 0, size, [&] { drawBeast(b, beast); });
        return;
    }
    const Extent all = extentOf([&](Brush& air) { drawBeast(air, beast); });
    const double size = std::min(b.h / 290, b.w / 2.04 / std::max(-all.left, all.right));
    b.at(b.w / 2, b.h - 8 * size, 0, size, [&] { drawBeast(b, beast); });
}

} // namespace

// "head" shows a face before a backdrop, "half" the upper body on nothing, "whole" the figure on nothing;
// then a mood (calm happy shy angry sad). who=NAME says who of people.cpp it is; the words for somebody new
// stand in looks.cpp, clothes.cpp and person.cpp. beast= shows one of beasts.cpp.
void paintPortrait(Brush& b, const Piece& line) {
    const Piece piece = described(line);
    const Person person(piece);
    const Mood mood = moodOf(piece);
    const std::string cut = piece.oneOf({"head", "half", "whole"});
    if (cut == "head") backdrop(b, piece, person.colours.at("robe"));
    if (const Beast* beast = beastOf(piece)) return paintBeast(b, *beast, cut == "head");
    if (cut == "head") return paintHead(b, person, mood);
    if (cut == "half") return paintHalf(b, person, mood);
    const double size = b.h / 330;
    b.at(b.w / 2, b.h - 12 * size, 0, size, [&] {
        b.oval(0, 0, 60, 8);
        b.fillRound(0, 0, 60, rgb(0, 0.4), rgb(0, 0));
        drawPerson(b, person, mood);
    });
}
