// Who somebody is: what a line says of him, and the rest by lot.
#include "person.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>

#include "hand.h"

namespace {

template <typename Value>
using Words = std::map<std::string, Value>;
using Lots = std::vector<std::string>;

// What a line says, and where it says nothing, one by lot.
class Description {
public:
    explicit Description(const Piece& piece) : piece(piece), chance(piece.seed()) {}

    const std::string& draw(const Lots& lots) { return lots[chance.below(static_cast<int>(lots.size()))]; }

    // The value of the first word that names one.
    template <typename Value>
    Value choose(const Words<Value>& choices, const Lots& lots) {
        const std::string& lot = draw(lots);
        for (const auto& look : piece.looks)
            if (const auto found = choices.find(look); found != choices.end()) return found->second;
        return choices.at(lot);
    }

    // The colour set with key=NAME.
    Colour dye(const std::string& key, const Words<uint32_t>& colours, const Lots& lots) {
        const std::string& lot = draw(lots);
        const auto set = piece.settings.find(key);
        const auto found = colours.find(set == piece.settings.end() ? lot : set->second);
        if (found == colours.end()) throw ArtError(piece.place, "nobody's " + key + " is " + set->second);
        return rgb(found->second);
    }

private:
    const Piece& piece;
    Chance chance;
};

const Words<uint32_t> CLOTH = {
    {"teal", 0x2f7f8e},  {"jade", 0x3f9a78},  {"red", 0xb8423a},    {"purple", 0x7a5aa6}, {"white", 0xe2ddce},
    {"ink", 0x38465f},   {"gold", 0xd09a3e},  {"rose", 0xcf7090},   {"blue", 0x4f8cc4},   {"grey", 0x66727c},
    {"brown", 0x8a5c3c}, {"green", 0x6d8f3f}, {"orange", 0xd9733a}, {"sky", 0x9cc8de},    {"plum", 0x6a3350},
    {"cream", 0xf4ead2}, {"black", 0x2c2c36}, {"straw", 0xe6cf8a},  {"lilac", 0xb7a2d6},  {"pink", 0xf0b4c0}};
const Words<uint32_t> LOCKS = {{"black", 0x1e1d26},    {"blue", 0x25314e},   {"brown", 0x4a2f24},
                               {"chestnut", 0x74402a}, {"ginger", 0xa8522c}, {"grey", 0x8a8e92},
                               {"white", 0xe0dfda},    {"silver", 0xb9c4d4}, {"plum", 0x4a2a44},
                               {"umber", 0x33261f},    {"sand", 0xa88450}};
const Words<uint32_t> SKIN = {
    {"fair", 0xfde6d6}, {"light", 0xfadcc4}, {"warm", 0xf3cba6}, {"tan", 0xdfa87c}, {"dark", 0xb97f58}};
const Words<uint32_t> EYES = {{"brown", 0x5a3520},  {"blue", 0x2f5a8a},  {"green", 0x3a6a4c},
                              {"violet", 0x6a4a82}, {"amber", 0xa06a1e}, {"grey", 0x56646e}};

const Words<Jaw> JAWS = {{"oval", {23, 13, 3.5, 6.6}}, {"pointed", {22.6, 10.6, 1.6, 5.6}},
                         {"round", {24.4, 15, 6, 8}},  {"square", {23.6, 17.6, 9, 5.6}},
                         {"lean", {22, 13.6, 5, 3}},   {"heavy", {26, 19.6, 10, 4}}};
const Words<Eyes> SHAPES = {{"open", {0, 1, 1}},        {"almond", {-5, 1.06, 0.84}},
                            {"narrow", {-3, 1.1, 0.6}}, {"sharp", {-10, 1.08, 0.76}},
                            {"gentle", {7, 1, 0.86}},   {"sleepy", {4, 1.06, 0.6}}};
// How broad somebody is, against the face as well.
const Words<double> BUILDS = {{"slim", 0.92}, {"fit", 1}, {"sturdy", 1.12}, {"stout", 1.26}};

// What an arm does: whereto its hand reaches outwards and above the waist, whether the elbow points down, and
// how the hand is held. A wide shoulder reaches as far as a narrow one.
struct Reach {
    double out, up;
    bool isElbowDown;
    Layer layer;
    std::string hand;
    Arm at(double broad) const {
        return up < -30 ? HANGING : reaching(out, up, SHOULDER_SIDE * broad, isElbowDown);
    }
};
const Words<Reach> ARMS = {{"hanging", {45, -34, false, Layer::Front, "rest"}},
                           {"hip", {22, 2, false, Layer::Front, "fist"}},
                           {"folded", {-7, -10, false, Layer::Front, "rest"}},
                           {"behind", {14, -16, false, Layer::Behind, "rest"}},
                           {"crossed-arms", {-12, 16, false, Layer::Front, "rest"}},
                           {"greeting", {0, 26, false, Layer::Front, "fist"}},
                           {"pondering", {9, 52, true, Layer::Over, "point"}},
                           {"signing", {42, 50, true, Layer::Front, "sign"}},
                           {"pushing", {54, 36, true, Layer::Front, "open"}},
                           {"pointing", {66, 44, true, Layer::Front, "point"}},
                           {"offering", {60, -8, true, Layer::Front, "open"}},
                           {"hearted", {2, 24, false, Layer::Front, "open"}},
                           {"belted", {14, -4, false, Layer::Front, "fist"}},
                           {"waving", {44, 78, true, Layer::Front, "open"}},
                           {"threatening", {46, 72, true, Layer::Front, "fist"}},
                           {"spreading", {72, 20, true, Layer::Front, "open"}},
                           {"lifting", {34, -22, false, Layer::Front, "fist"}},
                           {"leaning", {10, -18, false, Layer::Front, "rest"}}};

// How a thing is carried: where the hand is, whereto its far end points (like an arm, 180 is up), whether it
// is drawn upright and lies behind the body, how the hand takes it and where: aside and below its middle.
struct Hold {
    Reach hand;
    double points;
    bool isUpright, isBehind;
    double aside = 0, below = 0;
};
const Reach LOW = {44, -32, false, Layer::Front, "hilt"}, BESIDE = {60, 26, true, Layer::Front, "hilt"},
            UP = {50, 42, true, Layer::Front, "hilt"}, BEFORE = {2, 6, false, Layer::Front, "fan"};
const Words<Hold> HOLDS = {{"empty", {{45, -34, false, Layer::Front, "rest"}, 0, false, false}},
                           {"sword", {LOW, 40, false, false, 0, -7}},
                           {"broken", {LOW, 40, false, false, 0, -7}},
                           {"blade", {LOW, 44, false, false, 0, -8}},
                           {"scimitar", {LOW, 44, false, false, 0, -8}},
                           {"stump", {LOW, 24, false, false, 0, -10}},
                           {"hammer", {{46, -26, false, Layer::Front, "hilt"}, 14, false, false}},
                           {"mallet", {{6, 4, false, Layer::Front, "ladle"}, 196, false, false, 0, -4}},
                           {"ladle", {{0, 14, false, Layer::Front, "ladle"}, 200, false, false, 0, -2}},
                           {"whip", {LOW, 12, false, false}},
                           {"lantern", {{60, -4, true, Layer::Front, "hilt"}, 0, false, false, 0, -10}},
                           {"gourd", {{10, 8, false, Layer::Front, "hilt"}, 0, false, false, 0, -2}},
                           {"abacus", {{0, 2, false, Layer::Front, "plate"}, 180, true, false, 0, 21}},
                           {"shield", {{44, -8, false, Layer::Front, "hilt"}, 0, false, false, 0, -34}},
                           {"trident", {BESIDE, 176, true, true, 0, -55}},
                           {"spear", {BESIDE, 176, true, true, 0, -55}},
                           {"staff", {BESIDE, 176, true, true, 0, -55}},
                           {"crook", {BESIDE, 177, true, true, 0, -26}},
                           {"broom", {BESIDE, 176, true, true, 0, -55}},
                           {"oar", {BESIDE, 176, true, true, 0, -55}},
                           {"umbrella", {{44, 44, true, Layer::Front, "fan"}, 216, true, true, 0, 8}},
                           {"fan", {BEFORE, 184, true, false, 0, 9}},
                           {"plume", {BEFORE, 184, true, false, 0, 10}},
                           {"flute", {{4, 4, false, Layer::Front, "fan"}, 118, true, false, 0, 12}},
                           {"zither", {{4, -8, false, Layer::Front, "plate"}, 258, true, false, -8, 10}},
                           {"bow", {{46, -20, false, Layer::Front, "hilt"}, 188, true, false, 17, 0}},
                           {"rocket", {UP, 188, true, false, 0, -6}},
                           {"silk", {{60, 34, true, Layer::Front, "fan"}, 180, true, false}},
                           {"book", {{4, 8, false, Layer::Front, "plate"}, 188, true, false, 0, 20}}};
// Other ways to carry what is long: held=NAME.
struct Way {
    Reach hand;
    double points;
    bool isBehind;
    // Where the hand takes a sheath, and a weapon if not at its hilt.
    double sheath = 16;
    std::optional<double> below = {};
};
const Words<Way> WAYS = {{"low", {LOW, 40, false}},
                         {"guard", {{61, 20, true, Layer::Front, "hilt"}, 136, false}},
                         {"high", {{46, 84, true, Layer::Front, "hilt"}, 228, true}},
                         {"shoulder", {{40, 50, true, Layer::Front, "hilt"}, 175, true}},
                         {"planted", {{3, -22, false, Layer::Front, "hilt"}, 0, false, -22, -22}},
                         {"slung", {{12, -20, false, Layer::Behind, "hilt"}, 34, true, 88}},
                         {"back", {{12, -8, false, Layer::Behind, "hilt"}, 214, true}},
                         {"hugged", {{-6, 8, false, Layer::Front, "hilt"}, 150, false}},
                         {"across", {{14, 0, false, Layer::Front, "hilt"}, 290, false}},
                         {"forward", {{58, 34, true, Layer::Front, "hilt"}, 124, false}},
                         {"beside", {BESIDE, 176, true}}};

// Where hips, knees and feet are, and how body and head follow.
const Words<Stance> STANCES = {{"straight", {0, 0, 0, 0, {0, 0}, {0, 0}}},
                               {"easy", {7, -4, -3, 3, {13, 12, -2}, {1, 1, 2}}},
                               {"rested", {-7, 4, 3, -3, {1, 1, 2}, {13, 12, -2}}},
                               {"aside", {4, -2, -10, -2, {10, 6, -2}, {-3, 6, 6, true}}},
                               {"askance", {-4, 2, 10, 3, {-3, 6, 6, true}, {10, 6, -2}}},
                               {"planted", {0, 0, 0, 0, {13, 20}, {13, 20}}},
                               {"guarding", {4, -6, -10, 5, {28, 24, -2}, {4, 30, 7, true}}},
                               {"waiting", {-3, 6, -8, -4, {6, 28, -3}, {24, 20, 5, true}}},
                               {"lunging", {-12, -11, -10, 8, {38, 32, -2}, {10, 52, 7, true}}},
                               {"riding", {0, 0, 0, 0, {36, 27}, {36, 27}}},
                               {"crossing", {8, -5, 3, 5, {4, -20, -4}, {2, 6, 2}}},
                               {"stooped", {4, -11, -5, 10, {14, 8}, {8, 3, 3}}},
                               {"proud", {-6, 7, 6, -8, {6, 22, -3}, {4, 8, 3}}},
                               {"swaying", {11, -12, 4, 13, {22, 8, -2}, {0, 18, 4}}},
                               {"stepping", {-6, -5, -9, 3, {22, 22, -3}, {-8, 6, 9, true}}}};

// What else a portrait's line may say.
const std::set<std::string> OTHERS = {"man",   "woman", "head",  "half", "whole", "calm",
                                      "happy", "shy",   "angry", "sad",  "drawn"};

} // namespace

Person::Person(const Piece& piece) : woman(piece.is("woman")) {
    Description says(piece);
    dress(piece);
    const auto wearOne = [&](Place place, const Lots& women, const Lots& men) {
        const std::string& lot = says.draw(woman ? women : men);
        if (!wears(place)) worn.insert(lot);
    };
    wearOne(Place::Hair, {"parted", "fringe", "swept", "curtain", "wave"},
            {"swept", "bare", "parted", "wave"});
    wearOne(Place::Back, {"long"}, {"loose", "nape", "tail"});
    if (!wears(Place::Hat))
        wearOne(Place::Top, {"bun", "sidebun", "loops", "coil"}, {"topknot", "crown", "plain"});
    wearOne(Place::Brow, {"thin", "arched", "soft"}, {"keen", "thick", "level"});
    wearOne(Place::Nose, {"small"}, {"small", "straight", "broad"});
    wearOne(Place::Skirt, {"gown", "dress"}, {"gown"});
    wearOne(Place::Belt, {"sash"}, {"sash", "pendant", "belt"});
    wearOne(Place::Chest, {"crossed"}, {"crossed"});
    wearOne(Place::Forearm, {"wide"}, {"wide"});
    wearOne(Place::Thing, {"empty"}, {"empty"});

    jaw = says.choose(JAWS, woman ? Lots{"oval", "pointed", "round"} : Lots{"oval", "square", "lean"});
    eyes = says.choose(SHAPES, woman ? Lots{"open", "almond", "gentle"} : Lots{"open", "almond", "sharp"});
    broad = says.choose(BUILDS, {"fit"}) * (woman ? 0.9 : 1.06);
    wide = (woman ? 0.97 : 1.02) * (broad > 1.15 ? 1.06 : 1);

    const Colour robe =
        says.dye("robe", CLOTH, {"teal", "jade", "red", "purple", "ink", "blue", "grey", "brown"});
    const Colour locks = says.dye("hair", LOCKS, {"black", "umber", "blue"});
    const Colour petal = says.dye("accent", CLOTH, {"red", "rose", "gold", "cream"});
    colours = {
        {"robe", robe},
        {"trim", says.dye("trim", CLOTH, {"straw", "cream", "black", "orange", "sky"})},
        {"under", mix(rgb(0xfaf5e8), robe, 0.08)},
        {"petal", petal},
        {"silk", lighter(petal, 0.25).alpha(0.85)},
        {"cloak", darker(mix(robe, petal, 0.3), 0.25)},
        {"plate", mix(rgb(0x9aa8b0), robe, 0.2)},
        {"metal", says.dye("metal", {{"gold", 0xe8c060}, {"silver", 0xc9d6da}}, {"gold", "gold", "silver"})},
        {"locks", locks},
        {"hairy", darker(locks, 0.25)},
        {"stubble", locks.alpha(0.3)},
        {"skin", says.dye("skin", SKIN, woman ? Lots{"fair", "light"} : Lots{"light", "warm"})},
        {"blush", rgb(0xff7a80, 0.42)},
        {"eyes", says.dye("eyes", EYES, {"brown", "brown", "green", "blue", "amber", "grey"})}};
    colours["edge"] = darker(colours["skin"], 0.62);
    stand(piece,
          says.draw({"hanging", "hip", "folded", "behind", "belted", "offering", "hearted", "pondering"}));
}

// What somebody carries, how his arms are held and how he stands.
void Person::stand(const Piece& piece, const std::string& farLot) {
    const auto named = [&](const char* key, const auto& words, const std::string& otherwise) -> const auto& {
        const auto set = piece.settings.find(key);
        const auto found = words.find(set == piece.settings.end() ? otherwise : set->second);
        if (found == words.end())
            throw ArtError(piece.place, "nobody's " + std::string(key) + " is " + set->second);
        return found->second;
    };
    const auto armOf = [&](const char* key, const std::string& otherwise) -> const Reach& {
        std::string word = otherwise;
        for (const std::string& look : piece.looks)
            if (ARMS.contains(look)) {
                word = look;
                break;
            }
        return named(key, ARMS, word);
    };
    const auto handOf = [&](const char* key, const std::string& otherwise) {
        const auto set = piece.settings.find(key);
        return set == piece.settings.end() ? otherwise : set->second;
    };
    const auto& [word, hold] =
        *std::ranges::find_if(HOLDS, [&](const auto& each) { return worn.contains(each.first); });
    holds = word != "empty";
    isUpright = hold.isUpright;
    gripAside = hold.aside;
    grip = hold.below;
    sheath = 16;
    Reach hand = hold.hand;
    double points = hold.points;
    isBehind = hold.isBehind;
    const bool isOwnWay = holds && piece.settings.contains("held");
    if (isOwnWay) {
        const Way& way = named("held", WAYS, "low");
        hand = way.hand;
        points = way.points;
        isBehind = way.isBehind;
        sheath = way.sheath;
        grip = way.below.value_or(grip);
    }
    const Reach& other = armOf("far", farLot);
    // Empty hands are folded together.
    if (!holds) hand = named("near", ARMS, other.hand == "rest" && other.out < 0 ? "folded" : "hanging");
    nearLayer = hand.layer;
    farLayer = other.layer;
    nearHand = handOf("hand", hand.hand);
    farHand = handOf("other", other.hand);

    const auto turn = [&](double way) { return way - (isUpright ? 180 : 0); };
    home = {named("stands", STANCES, "straight"), hand.at(broad), other.at(broad), turn(points)};
    ready = home;
    isDrawn = piece.is("drawn");
    if (!piece.settings.contains("fights")) return;
    ready.stance = named("fights", STANCES, "");
    const Reach& raised = named("raises", ARMS, "signing");
    ready.far = raised.at(broad);
    raisedHand = raised.hand;
    if (!wears(Place::Sheath) && !piece.settings.contains("guard")) return;
    const Way& guard = named("guard", WAYS, "guard");
    ready.near = guard.hand.at(broad);
    ready.thing = turn(guard.points);
}

// Puts on what the words name. A place that everybody has once goes to the first that draws there.
void Person::dress(const Piece& piece) {
    for (const std::string& word : piece.looks) {
        bool isKnown = JAWS.contains(word) || SHAPES.contains(word) || BUILDS.contains(word) ||
                       ARMS.contains(word) || OTHERS.contains(word);
        bool isFree = true;
        for (const Look& look : looks()) {
            if (look.word != word) continue;
            isKnown = true;
            isFree = isFree && (look.place >= Place::Skin || !wears(look.place));
        }
        if (!isKnown) throw ArtError(piece.place, "nobody looks " + word);
        if (isFree) worn.insert(word);
    }
}

bool Person::wears(Place place) const {
    return std::ranges::any_of(
        looks(), [&](const Look& look) { return look.place == place && worn.contains(look.word); });
}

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
    part(b, "M-7,-78 L7,-78 C6.6,-66 9,-60 13,-54 L-13,-54 C-9,-60 -6.6,-66 -7,-78 Z",
         darker(p.colours.at("skin"), 0.16), 0, 0.06);
    drawBent(b, p, {Place::Chest, Place::OnChest, Place::Belt}, turned);
}

static void drawUpperArm(Brush& b, const Person& p) {
    // The side towards the body has no edge: it grows out of the chest.
    static const std::string SLEEVE = "M2,-11.6 C-7,-11.6 -10.4,-8 -9.8,4 C-10,18 -9.8,28 -9.8,38 C-9.8,50.6 "
                                      "9.8,50.6 "
                                      "9.8,38 C9.8,28 10,20 9.8,12";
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
    if (isRaised(arm)) cairo_scale(b.cr, -1, 1);
    drawPlace(b, p, Place::Forearm);
    cairo_restore(b.cr);
}

static void drawThing(Brush& b, const Person& p) {
    const bool isSheathed = !p.isDrawn && p.wears(Place::Sheath);
    cairo_save(b.cr);
    cairo_translate(b.cr, -p.gripAside, isSheathed ? -p.sheath : -p.grip);
    drawPlace(b, p, isSheathed ? Place::Sheath : Place::Thing);
    cairo_restore(b.cr);
}

void drawFreeHand(Brush& b, const Person& p, const std::string& pose) {
    b.at(0, WRIST, 0, 1, [&] { drawHand(b, p, pose); });
}

static void drawNearHand(Brush& b, const Person& p) {
    if (p.holds)
        drawGrip(b, p, p.nearHand, p.home.near.upper + p.home.near.lower - p.home.thing, p.isUpright);
    else
        drawFreeHand(b, p, p.nearHand);
}

std::vector<Bone> bonesOf(const Person& p) {
    const auto& [stance, near, far, thing] = p.home;
    const double side = SHOULDER_SIDE * p.broad;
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
            if (!p.isBehind) parts.push_back({"thing", "thing", drawThing});
            parts.push_back({"nearpalm", p.holds ? "thing" : "nearhand", drawNearHand});
            parts.push_back(
                {"nearhand", "nearhand", [](Brush& b, const Person& p) { drawForearm(b, p, p.home.near); }});
        }
    };
    parts.push_back({"train", "body", [](Brush& b, const Person& p) { drawPlace(b, p, Place::Train); }});
    if (p.isBehind) parts.push_back({"thing", "thing", drawThing});
    parts.push_back({"hairback", "hair", [](Brush& b, const Person& p) {
                         b.at(0, 40, 0, 1, [&] { drawPlace(b, p, Place::Back); });
                     }});
    arms(Layer::Behind);
    parts.push_back({"skirt", "hips", drawSkirt});
    parts.push_back({"chest", "body", drawChest});
    arms(Layer::Front);
    parts.push_back({"head", "head", drawHead});
    parts.push_back({"face", "head", nullptr});
    parts.push_back({"hairfront", "head", drawHairFront});
    arms(Layer::Over);
    return parts;
}

void drawPlace(Brush& b, const Person& p, Place place) {
    for (const Look& look : looks())
        if (look.place == place && p.worn.contains(look.word)) sketch(b, look.parts, p.colours);
}
