// A person's parts and the joints that they hang on.
#include <functional>

#include "hand.h"
#include "person.h"

// Places are painted in the order given, so a later one covers an earlier one whatever the order
// of looks(). The bend function rewrites a look's path text for the stance before it is sketched;
// drawPlace() sketches the text as it stands.
static void drawBent(Brush& b, const Person& p, std::initializer_list<Place> places,
                     std::string (*bend)(const std::string&, const Stance&)) {
    const Stance& stance = p.home.stance;
    cairo_save(b.cr);
    cairo_scale(b.cr, p.broad, 1);
    for (const Place place : places)
        for (const Look& look : looks())
            if (look.place == place && p.worn.contains(look.word))
                sketch(b, bend(look.parts, stance), p.colours);
    cairo_restore(b.cr);
}

static void drawSkirt(Brush& b, const Person& p) {
    drawBent(b, p, {Place::Skirt, Place::OnSkirt}, striding);
}

static void drawChest(Brush& b, const Person& p) {
    // The skin goes down first so that the clothes cover it. It is drawn outside drawBent(), so
    // neither the person's breadth nor the stance changes it.
    part(b, "M-7,-78 L7,-78 C6.6,-66 9,-60 13,-54 L-13,-54 C-9,-60 -6.6,-66 -7,-78 Z",
         darker(p.colours.at("skin"), 0.16), 0, 0.06);
    drawBent(b, p, {Place::Chest, Place::OnChest, Place::Belt}, turned);
}

static void drawUpperArm(Brush& b, const Person& p) {
    // The side towards the body has no edge: it grows out of the chest.
    static const std::string SLEEVE = "M2,-11.6 C-7,-11.6 -10.4,-8 -9.8,4 C-10,18 -9.8,28 -9.8,38 C-9.8,50.6 "
                                      "9.8,50.6 "
                                      "9.8,38 C9.8,28 10,20 9.8,12";
    // The same curve is given twice, once closed with Z and once open. The open one leaves out the
    // straight piece from (9.8,12) back to (2,-11.6).
    sketch(b, "robe!: " + SLEEVE + " Z | robe-6/1: " + SLEEVE + " | >robe-3/1.1: M-1,16 L-2.4,32", p.colours);
    drawPlace(b, p, Place::OnArm);
}

// The arms are drawn as the near one, on the left.
static void mirroredArm(Brush& b, const std::function<void()>& draw) {
    cairo_save(b.cr);
    cairo_scale(b.cr, -1, 1);
    draw();
    cairo_restore(b.cr);
}

// A wide sleeve hangs down, also from a raised arm.
static void drawForearm(Brush& b, const Person& p, const Arm& arm) {
    cairo_save(b.cr);
    // The flip puts the hanging side of the sleeve on the other side of the arm. For the far arm
    // it comes on top of the flip in mirroredArm(), and the two cancel out.
    if (isRaised(arm)) cairo_scale(b.cr, -1, 1);
    drawPlace(b, p, Place::Forearm);
    cairo_restore(b.cr);
}

static void drawThing(Brush& b, const Person& p) {
    const bool isSheathed = !p.isDrawn && p.wears(Place::Sheath);
    cairo_save(b.cr);
    // Moves the point where the thing is held onto the origin, which is the joint of the "thing"
    // bone.
    cairo_translate(b.cr, -p.gripAside, isSheathed ? -p.sheath : -p.grip);
    drawPlace(b, p, isSheathed ? Place::Sheath : Place::Thing);
    cairo_restore(b.cr);
}

void drawFreeHand(Brush& b, const Person& p, const std::string& pose) {
    b.at(0, WRIST, 0, 1, [&] { drawHand(b, p, pose); });
}

static void drawNearHand(Brush& b, const Person& p) {
    // The angle for the grip is the opposite of the turn that bonesOf() gives the "thing" bone,
    // because partsOf() hangs a holding hand on that bone. With upper 30, lower 40 and thing 100
    // the bone turns by 30 and the grip gets -30.
    if (p.holds)
        drawGrip(b, p, p.nearHand, p.home.near.upper + p.home.near.lower - p.home.thing, p.isUpright);
    else
        drawFreeHand(b, p, p.nearHand);
}

std::vector<Bone> bonesOf(const Person& p) {
    // The names bind to the members of home by position, so reordering those members would
    // silently swap the arms.
    const auto& [stance, near, far, thing] = p.home;
    const double side = SHOULDER_SIDE * p.broad;
    // A bone's parent stands before it in the list, and its place counts from that parent. The far
    // arm's turns are negated because it is drawn mirrored. The thing takes off both arm turns, so
    // that the sum along the arm is its own angle again: 30 + 40 + 30 = 100.
    return {{"root", "", 0, 0},
            {"hips", "root", stance.hips, WAIST},
            {"body", "hips", 0, 0, stance.lean},
            {"head", "body", 0, NECK, stance.nod, HEAD_WIDTH, HEAD_HEIGHT},
            {"hair", "head", 0, 40},
            {"zhxd", "head", 0, 70},
            {"hit", "body", 0, 20},
            {"far", "body", side, SHOULDER, -far.upper},
            {"farhand", "far", 0, -ELBOW, -far.lower},
            {"near", "body", -side, SHOULDER, near.upper},
            {"nearhand", "near", 0, -ELBOW, near.lower},
            {"thing", "nearhand", 0, -HAND, thing - near.upper - near.lower}};
}

// The list runs from back to front. The helper for the arms is called at three depths, and an arm
// joins only at the call that matches its own layer.
std::vector<BodyPart> partsOf(const Person& p) {
    std::vector<BodyPart> parts;
    const auto arms = [&](Layer layer) {
        if (p.farLayer == layer)
            for (const BodyPart& part : std::initializer_list<BodyPart>{
                     {"far", "far",
                      [](Brush&b, const Person&p) { mirroredArm(b, [&] { drawUpperArm(b, p); }); }},
                     {"farpalm", "farhand",
                      [](Brush&b, const Person&p) {
                          mirroredArm(b, [&] { drawFreeHand(b, p, p.farHand); });
                      }},
                     {"farhand", "farhand", [](Brush&b, const Person&p) {
                          mirroredArm(b, [&] { drawForearm(b, p, p.home.far); });
                      }}})
                parts.push_back(part);
        if (p.nearLayer == layer) {
            parts.push_back({"near", "near", drawUpperArm});
            // Thing, hand, sleeve is the stacking order: the fingers lie over what they hold and
            // the sleeve over the wrist. A thing carried behind the body has already been added
            // below.
            if (!p.isBehind) parts.push_back({"thing", "thing", drawThing});
            parts.push_back({"nearpalm", p.holds ? "thing" : "nearhand", drawNearHand});
            parts.push_back(
                {"nearhand", "nearhand", [](Brush& b, const Person& p) { drawForearm(b, p, p.home.near); }});
        }
    };
    parts.push_back({"train", "body", [](Brush& b, const Person& p) { drawPlace(b, p, Place::Train); }});
    if (p.isBehind) parts.push_back({"thing", "thing", drawThing});
    parts.push_back({"hairback", "hair", [](Brush& b, const Person& p) {
                         // The "hair" bone sits 40 from the head's joint; this shift takes that
                         // back, so both numbers must change together.
                         b.at(0, 40, 0, 1, [&] { drawPlace(b, p, Place::Back); });
                     }});
    arms(Layer::Behind);
    parts.push_back({"skirt", "hips", drawSkirt});
    parts.push_back({"chest", "body", drawChest});
    arms(Layer::Front);
    parts.push_back({"head", "head", drawHead});
    // This entry has no drawing function, so code that walks the list must check for null before
    // it calls one.
    parts.push_back({"face", "head", nullptr});
    parts.push_back({"hairfront", "head", drawHairFront});
    arms(Layer::Over);
    return parts;
}

void drawPlace(Brush& b, const Person& p, Place place) {
    for (const Look& look : looks())
        if (look.place == place && p.worn.contains(look.word)) sketch(b, look.parts, p.colours);
}
