// Pictures of people: a head for a frame, a half-length figure, a whole one.
#include <cmath>
#include <functional>
#include <map>
#include <set>

#include "beasts.h"
#include "kinds.h"
#include "people.h"
#include "person.h"
#include "scenery.h"

namespace {

// Goes through the parts of a person whose feet are at (0, 0), each at its place.
void eachPart(Brush& b, const Person& p, const std::function<void(const BodyPart&)>& draw) {
    std::map<std::string, cairo_matrix_t> joints;
    for (const Bone& bone : bonesOf(p)) {
        cairo_matrix_t& place = joints[bone.name];
        cairo_matrix_init_translate(&place, bone.x, -bone.y);
        cairo_matrix_rotate(&place, bone.turn * M_PI / 180);
        cairo_matrix_scale(&place, bone.wide, bone.high);
        if (!bone.parent.empty()) cairo_matrix_multiply(&place, &place, &joints.at(bone.parent));
    }
    for (const BodyPart& part : partsOf(p)) {
        cairo_save(b.cr);
        cairo_transform(b.cr, &joints.at(part.bone));
        draw(part);
        cairo_restore(b.cr);
    }
}

void drawPart(Brush& b, const Person& p, const BodyPart& part, Mood mood) {
    part.draw ? part.draw(b, p) : drawFace(b, p, mood, false);
}

void drawPerson(Brush& b, const Person& p, Mood mood) {
    eachPart(b, p, [&](const BodyPart& part) { drawPart(b, p, part, mood); });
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
    p.holds = p.isBehind = false;
    p.nearLayer = Layer::Front;
    p.nearHand = "rest";
    p.home.near = HANGING;
}

void hangFarArm(Person& p) {
    p.farLayer = Layer::Front;
    p.farHand = "rest";
    p.home.far = HANGING;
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
    hangFarArm(p);
    p.home.stance = {};
    const double top = -HEAD_HEIGHT * extentOf([&](Brush& air) { drawHairFront(air, p); }).top;
    const double size = std::min(b.w, b.h) / std::max(80.0, top + 20);
    b.at(b.w / 2, b.h + (WAIST + NECK - 15) * size, 0, size, [&] {
        static const std::set<std::string> BELOW = {"skirt", "nearhand", "nearpalm", "farhand", "farpalm"};
        eachPart(b, p, [&](const BodyPart& part) {
            if (!BELOW.contains(part.slot)) drawPart(b, p, part, mood);
        });
    });
}

// Half a person. An arm hangs that reaches out of the picture, and what is too large for it is put down.
// Whoever is still too broad stands in its middle, and no larger than it.
void paintHalf(Brush& b, const Person& p, Mood mood) {
    double size = b.h / 204;
    Person resting = p, empty = p;
    hangFarArm(resting);
    putDown(empty);
    Person plain = resting;
    putDown(plain);
    const auto reachOf = [](const Person& shown) {
        static const std::set<std::string> ARMS = {"near", "nearhand", "far", "farhand", "thing"};
        return extentOf([&](Brush& air) {
            eachPart(air, shown, [&](const BodyPart& part) {
                if (ARMS.contains(part.slot)) part.draw(air, shown);
            });
        });
    };
    const auto fits = [&](const Person& shown) {
        const Extent all = reachOf(shown);
        return std::max(-all.left, all.right) * size <= b.w / 2 && -all.top < 284;
    };
    const Person* shown = &p;
    for (const Person* next : {&resting, &empty, &plain})
        if (!fits(*shown)) shown = next;
    double middle = 0;
    if (!fits(*shown)) {
        const Extent all = reachOf(*shown);
        middle = (all.left + all.right) / 2;
        size = std::min(size, (b.w - 4) / (all.right - all.left));
    }
    b.at(b.w / 2 - middle * size, b.h + (WAIST - 32) * size, 0, size, [&] { drawPerson(b, *shown, mood); });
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

// "head" shows a face before a backdrop (size=0.5 half as large, in its middle), "half" the upper body on
// nothing, "whole" the figure on nothing; then a mood (calm happy shy angry sad). who=NAME says who of
// people.cpp it is; the words for somebody new stand in looks.cpp, clothes.cpp and person.cpp. beast= shows
// one of beasts.cpp.
void paintPortrait(Brush& b, const Piece& line) {
    const Piece piece = described(line);
    const Person person(piece);
    const Mood mood = moodOf(piece);
    const std::string cut = piece.oneOf({"head", "half", "whole"});
    if (cut == "head") backdrop(b, piece, person.colours.at("robe"));
    const Beast* beast = beastOf(piece);
    if (cut == "head") {
        const double size = piece.number("size", 1);
        return b.at(b.w * (1 - size) / 2, b.h * (1 - size) / 2, 0, size,
                    [&] { beast ? paintBeast(b, *beast, true) : paintHead(b, person, mood); });
    }
    if (beast) return paintBeast(b, *beast, false);
    if (cut == "half") return paintHalf(b, person, mood);
    const double size = b.h / 330;
    b.at(b.w / 2, b.h - 12 * size, 0, size, [&] {
        b.oval(0, 0, 60, 8);
        b.fillRound(0, 0, 60, rgb(0, 0.4), rgb(0, 0));
        drawPerson(b, person, mood);
    });
}
