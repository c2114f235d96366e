// Heads: a face with its moods between the hair behind it and the hair before it.

#include "person.h"

// Draws from back to front: neck, ears, the face, then what lies on the skin. Eyes, mouth and
// front hair come from `drawFace` and `drawHairFront`, which use the same `p.wide`; a change of
// the scale in one must be made in all three.
void drawHead(Brush& b, const Person& p) {
    const Colour skin = p.colours.at("skin");
    cairo_save(b.cr);
    cairo_scale(b.cr, p.wide, 1);
    drawPlace(b, p, Place::Neck);
    // Drawn before the face, which covers the inner edge.
    mirrored(b, [&] { part(b, "M20,-38 C27.6,-41 27.6,-26 20,-24 Z", skin, 0, 0.14); });
    const auto [cheek, corner, chin, end] = p.jaw;
    b.clear();
    // One closed outline, begun at the left temple. Each curve starts where the last one ended, so
    // the left side must come before the right, whose curves are the same ones mirrored and walked
    // backwards.
    cairo_move_to(b.cr, -22, -46);
    for (double side : {-1.0, 1.0}) {
        // Down the left cheek to the chin, and up the right one.
        if (side < 0) {
            cairo_curve_to(b.cr, -24, -36, -cheek, -24, -corner, -14.5);
            cairo_curve_to(b.cr, -corner + 4, -9.5, -chin, -end, 0, -end);
        } else {
            cairo_curve_to(b.cr, chin, -end, corner - 4, -9.5, corner, -14.5);
            cairo_curve_to(b.cr, cheek, -24, 24, -36, 22, -46);
        }
    }
    // Over the skull and back to the start. The control points at -68 bring the top of the head to
    // -62.5.
    cairo_curve_to(b.cr, 20, -68, -20, -68, -22, -46);
    b.line(darker(skin, 0.62), 1.5);
    b.fillDown(lighter(skin, 0.06), darker(skin, 0.05));
    // The shadow of the hair.
    if (!p.worn.contains("bald"))
        b.inside([&] {
            // The outline is the clip now, so a plain box is enough; its shade runs out at y =
            // -41.
            b.box(-26, -66, 52, 25);
            b.fillDown(darker(skin, 0.5).alpha(0.5), skin.alpha(0));
        });
    b.clear();
    drawPlace(b, p, Place::Skin);
    cairo_restore(b.cr);
}

// Draws one eye around the origin, with the outer corner on the right; `drawFace` mirrors it for
// the other side. A shut eye comes before any mood, and a happy one is just an arc, so both return
// before the state is saved.
static void drawEye(Brush& b, const Person& p, Mood mood, bool shut) {
    const Colour line = rgb(0x2a1a1c), iris = p.colours.at("eyes");
    if (shut || mood == Mood::Happy) {
        stroke(b, shut ? "M-5.6,-0.4 C-3,2.8 3,2.8 6.4,-1" : "M-5.6,1.6 C-3,-3.6 3,-3.8 6,1", line, 1.6);
        if (p.woman) stroke(b, "M5.4,0 L7.8,1", line, 0.9);
        return;
    }
    cairo_save(b.cr);
    cairo_scale(b.cr, p.eyes.width, p.eyes.height * (mood == Mood::Shy ? 0.82 : 1));
    b.path("M-5.8,0.4 C-4.4,-4.8 2.6,-5.8 5.8,-1.4 C5,3 2.6,4.6 -0.6,4.6 C-3.4,4.6 -5,3 -5.8,0.4 Z");
    b.fill(rgb(0xfdfdfb));
    // The white of the eye clips iris, pupil and lights, so the lids cut them off.
    b.inside([&] {
        b.oval(0.2, -0.2, 3.6, 4.8);
        b.fillDown(darker(iris, 0.6), lighter(iris, 0.3));
        b.line(darker(iris, 0.75), 0.7);
        b.oval(0.2, -0.4, 1.5, 2.2);
        b.fill(rgb(0x0c0a0c));
        b.circle(-1.1, -2.3, 1.25);
        b.fill(rgb(0xffffff));
        b.circle(1.5, 2.2, 0.7);
        b.fill(rgb(0xffffff, 0.75));
    });
    // The upper lid lies outside the clip and over the iris, so it hides the edge where the two
    // meet.
    b.path("M-6.6,0.8 C-4.8,-6 3,-7.2 7.4,-2.6 L6.2,-0.6 C2.6,-4.6 -3.4,-4 -5.6,0.6 Z");
    b.fill(line);
    b.clear();
    if (p.woman) stroke(b, "M6,-2.2 L8.8,-4 M5.2,-3.8 L7.4,-5.8", line, 0.9);
    stroke(b, "M-2.4,5 C0,5.6 2.4,5 4,3.4", line.alpha(0.45), 0.6);
    cairo_restore(b.cr);
}

// Happy, angry, sad and shy have mouths of their own and return from the switch. The others go on
// to the closed mouth below, where only the line between the lips tells a smile from a calm face.
static void drawMouth(Brush& b, const Person& p, Mood mood) {
    const Colour skin = p.colours.at("skin"),
                 lips = p.woman ? mix(rgb(0xd0445a), skin, 0.12) : mix(rgb(0xa0483e), skin, 0.3);
    switch (mood) {
    case Mood::Happy:
        b.path("M-5.6,-17.6 C-3,-16.4 3,-16.4 5.6,-17.6 C4.4,-11 -4.4,-11 -5.6,-17.6 Z");
        b.fill(rgb(0x9a2f3a));
        b.line(rgb(0x2a1a1c), 0.8);
        b.clear();
        return;
    case Mood::Angry:
        return stroke(b, "M-3.8,-14.4 C-1.6,-16.6 1.6,-16.6 3.8,-14.4", darker(lips, 0.3), 1.3);
    case Mood::Sad:
        return stroke(b, "M-3.2,-14.8 C-1.2,-16 1.2,-16 3.2,-14.8", darker(lips, 0.2), 1.2);
    case Mood::Shy:
        b.oval(0, -15.4, 1.9, 1.5);
        b.fill(lips);
        return b.clear();
    default:
        break;
    }
    if (p.woman) {
        b.path(
            "M-3.6,-16.2 C-1.8,-17.4 -0.8,-16.8 0,-16.6 C0.8,-16.8 1.8,-17.4 3.6,-16.2 C1.8,-13.6 -1.8,-13.6 "
            "-3.6,-16.2 Z");
        b.fillDown(lips, lighter(lips, 0.3));
        b.clear();
    }
    stroke(b,
           mood == Mood::Smile ? "M-5,-16.8 C-2,-14.4 2,-14.4 5,-16.8"
                               : "M-4,-16.2 C-1.6,-15 1.6,-15 4,-16.4",
           darker(lips, 0.4), 1);
}

// What comes in pairs is drawn for one side and mirrored; nose and mouth lie in the middle and are
// drawn once.
void drawFace(Brush& b, const Person& p, Mood mood, bool shut) {
    cairo_save(b.cr);
    cairo_scale(b.cr, p.wide, 1);
    const double blush = mood == Mood::Shy ? 0.75 : p.woman ? 0.34 : 0.14;
    mirrored(b, [&] {
        b.oval(13.5, -22.5, 6.5, 4);
        // The blush is clear at the radius 6.5, so that it has no visible edge.
        b.fillRound(13.5, -22.5, 6.5, rgb(0xff7a70, blush), rgb(0xff7a70, 0));
        b.at(10.4, -31, p.eyes.tilt, p.woman ? 0.9 : 0.78, [&] { drawEye(b, p, mood, shut); });
        b.at(10.4, -40.6,
             mood == Mood::Angry ? 15
             : mood == Mood::Sad ? -15
                                 : p.eyes.tilt * 0.3,
             0.84, [&] { drawPlace(b, p, Place::Brow); });
    });
    drawPlace(b, p, Place::Nose);
    drawMouth(b, p, mood);
    cairo_restore(b.cr);
}

void drawHairFront(Brush& b, const Person& p) {
    cairo_save(b.cr);
    cairo_scale(b.cr, p.wide, 1);
    // The order is the layering: each place covers those before it, so a pin lies over the hat and
    // the hat over the hair.
    for (Place place : {Place::Over, Place::Top, Place::Hair, Place::Lock, Place::Hat, Place::Pin})
        drawPlace(b, p, place);
    cairo_restore(b.cr);
}
