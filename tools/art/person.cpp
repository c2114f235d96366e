// Who somebody is: what a line says of him, and the rest by lot.
#include "person.h"

#include <algorithm>
#include <map>

namespace {

template <typename Value>
using Words = std::map<std::string, Value>;

// The value that the first known of the words names, or one by lot.
template <typename Value>
Value choose(const Piece& piece, const Words<Value>& choices, const std::vector<std::string>& byLot,
             Chance& chance) {
    const std::string& lot = byLot[chance.below(static_cast<int>(byLot.size()))];
    for (const auto& look : piece.looks)
        if (const auto found = choices.find(look); found != choices.end()) return found->second;
    return choices.at(lot);
}

// The colour set with key=NAME, or one by lot.
Colour dye(const Piece& piece, const std::string& key, const Words<uint32_t>& colours,
           const std::vector<std::string>& byLot, Chance& chance) {
    const std::string& lot = byLot[chance.below(static_cast<int>(byLot.size()))];
    const auto set = piece.settings.find(key);
    const std::string& name = set == piece.settings.end() ? lot : set->second;
    const auto found = colours.find(name);
    if (found == colours.end()) throw ArtError(piece.place, "nobody's " + key + " is " + name);
    return rgb(found->second);
}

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

const Words<Arm> ARMS = {
    {"hanging", {13, 3}}, {"hip", {40, -52}}, {"folded", {12, -74}}, {"behind", {16, -26}}};

// How a thing is carried: by which arm, how it is turned, whether it is drawn upright and lies behind the
// body.
struct Hold {
    Arm arm;
    double turn;
    bool isUpright, isBehind;
};
const Words<Hold> HOLDS = {
    {"empty", {{13, 3}, 0, false, false}},     {"sword", {{14, 2}, 26, false, false}},
    {"broken", {{14, 2}, 26, false, false}},   {"blade", {{22, 140}, 164, false, true}},
    {"hammer", {{16, 6}, 10, false, false}},   {"mallet", {{14, -70}, 200, false, false}},
    {"ladle", {{14, -84}, 196, false, false}}, {"whip", {{14, 2}, 10, false, false}},
    {"lantern", {{16, -50}, 0, false, false}}, {"gourd", {{14, -76}, 0, false, false}},
    {"abacus", {{14, -80}, 0, false, false}},  {"shield", {{18, -30}, 0, false, false}},
    {"spear", {{24, 6}, -5, true, true}},      {"staff", {{24, 6}, -5, true, true}},
    {"crook", {{24, 6}, -3, true, true}},      {"broom", {{24, 6}, -5, true, true}},
    {"oar", {{24, 6}, -5, true, true}},        {"umbrella", {{20, 126}, 50, true, true}},
    {"fan", {{14, -96}, 4, true, false}},      {"plume", {{14, -96}, 4, true, false}},
    {"flute", {{16, -92}, -62, true, false}},  {"zither", {{16, -70}, 78, true, false}},
    {"bow", {{18, 6}, 8, true, false}},        {"rocket", {{16, 124}, 8, true, false}},
    {"silk", {{30, 50}, 0, true, false}},      {"book", {{14, -90}, 8, true, false}}};

// What else a portrait's line may say.
const std::set<std::string> OTHERS = {"man",  "woman", "head", "half",  "whole", "card",
                                      "calm", "happy", "shy",  "angry", "sad"};

} // namespace

Person::Person(const Piece& piece) {
    Chance chance(piece.seed());
    woman = piece.is("woman");

    // Each place that everybody has once takes the first word that draws there.
    std::set<Place> taken;
    const auto wear = [&](const std::string& word) {
        std::set<Place> needed;
        for (const Look& look : looks())
            if (look.word == word && look.place < Place::Skin) needed.insert(look.place);
        for (Place place : needed)
            if (taken.contains(place)) return;
        taken.merge(needed);
        worn.insert(word);
    };
    for (const auto& look : piece.looks) {
        const bool isWorn =
            std::any_of(looks().begin(), looks().end(), [&](const Look& l) { return l.word == look; });
        if (isWorn)
            wear(look);
        else if (!JAWS.contains(look) && !SHAPES.contains(look) && !BUILDS.contains(look) &&
                 !ARMS.contains(look) && !OTHERS.contains(look))
            throw ArtError(piece.place, "nobody looks " + look);
    }
    const auto byLot = [&](Place place, const std::vector<std::string>& women,
                           const std::vector<std::string>& men) {
        const auto& some = woman ? women : men;
        const std::string& lot = some[chance.below(static_cast<int>(some.size()))];
        if (!taken.contains(place)) wear(lot);
    };
    byLot(Place::Hair, {"parted", "fringe", "swept", "curtain", "wave"}, {"swept", "bare", "parted", "wave"});
    byLot(Place::Back, {"long"}, {"loose", "nape", "tail"});
    if (!taken.contains(Place::Hat))
        byLot(Place::Top, {"bun", "sidebun", "loops", "coil"}, {"topknot", "crown", "plain"});
    byLot(Place::Brow, {"thin", "arched", "soft"}, {"keen", "thick", "level"});
    byLot(Place::Nose, {"small"}, {"small", "straight", "broad"});
    byLot(Place::Skirt, {"gown", "dress"}, {"gown"});
    byLot(Place::Belt, {"sash"}, {"sash", "pendant", "belt"});
    byLot(Place::Chest, {"crossed"}, {"crossed"});
    byLot(Place::Forearm, {"wide"}, {"wide"});

    jaw = choose(piece, JAWS,
                 woman ? std::vector<std::string>{"oval", "pointed", "round"}
                       : std::vector<std::string>{"oval", "square", "lean"},
                 chance);
    eyes = choose(piece, SHAPES,
                  woman ? std::vector<std::string>{"open", "almond", "gentle"}
                        : std::vector<std::string>{"open", "almond", "sharp"},
                  chance);
    broad = choose(piece, BUILDS, {"fit"}, chance) * (woman ? 0.9 : 1.06);
    wide = (woman ? 0.97 : 1.02) * (broad > 1.15 ? 1.06 : 1);

    const Colour robe = dye(piece, "robe", CLOTH,
                            {"teal", "jade", "red", "purple", "ink", "blue", "grey", "brown"}, chance),
                 trim = dye(piece, "trim", CLOTH, {"straw", "cream", "black", "orange", "sky"}, chance),
                 locks = dye(piece, "hair", LOCKS, {"black", "umber", "blue"}, chance),
                 petal = dye(piece, "accent", CLOTH, {"red", "rose", "gold", "cream"}, chance);
    colours = {
        {"robe", robe},
        {"trim", trim},
        {"petal", petal},
        {"under", mix(rgb(0xfaf5e8), robe, 0.08)},
        {"locks", locks},
        {"hairy", darker(locks, 0.25)},
        {"stubble", locks.alpha(0.3)},
        {"blush", rgb(0xff7a80, 0.42)},
        {"skin",
         dye(piece, "skin", SKIN,
             woman ? std::vector<std::string>{"fair", "light"} : std::vector<std::string>{"light", "warm"},
             chance)},
        {"eyes", dye(piece, "eyes", EYES, {"brown", "brown", "green", "blue", "amber", "grey"}, chance)},
        {"metal",
         dye(piece, "metal", {{"gold", 0xe8c060}, {"silver", 0xc9d6da}}, {"gold", "gold", "silver"}, chance)},
        {"plate", mix(rgb(0x9aa8b0), robe, 0.2)},
        {"silk", lighter(petal, 0.25).alpha(0.85)},
        {"cloak", darker(mix(robe, petal, 0.3), 0.25)}};

    byLot(Place::Thing, {"empty"}, {"empty"});
    std::string held;
    for (const auto& [word, hold] : HOLDS)
        if (worn.contains(word)) held = word;
    const Hold& hold = HOLDS.at(held);
    near = hold.arm;
    thing = hold.turn;
    isUpright = hold.isUpright;
    isBehind = hold.isBehind;
    far = choose(piece, ARMS, {"hanging", "hip", "folded", "behind"}, chance);
    isFarBehind = far.lower == ARMS.at("behind").lower;
    if (held == "empty" && far.lower == ARMS.at("folded").lower) near = far;
}

void drawSkirt(Brush& b, const Person& p) {
    cairo_save(b.cr);
    cairo_scale(b.cr, p.broad, 1);
    for (Place place : {Place::Skirt, Place::OnSkirt}) drawPlace(b, p, place);
    cairo_restore(b.cr);
}

void drawChest(Brush& b, const Person& p) {
    part(b, "M-7,-78 L7,-78 C6.6,-66 9,-60 13,-54 L-13,-54 C-9,-60 -6.6,-66 -7,-78 Z",
         darker(p.colours.at("skin"), 0.16), 0, 0.06);
    cairo_save(b.cr);
    cairo_scale(b.cr, p.broad, 1);
    for (Place place : {Place::Chest, Place::OnChest, Place::Belt}) drawPlace(b, p, place);
    cairo_restore(b.cr);
}

void drawArm(Brush& b, const Person& p) {
    // The side towards the body has no edge: it grows out of the chest.
    static const std::string SLEEVE =
        "M2,-11.6 C-7,-11.6 -10.4,-8 -9.8,4 C-10,18 -9.8,28 -9.8,38 C-9.8,50.6 9.8,50.6 "
        "9.8,38 C9.8,28 10,20 9.8,12";
    sketch(b, "robe!: " + SLEEVE + " Z | robe-6/1: " + SLEEVE + " | >robe-3/1.1: M-1,16 L-2.4,32", p.colours);
    drawPlace(b, p, Place::OnArm);
}

void drawPlace(Brush& b, const Person& p, Place place) {
    for (const Look& look : looks())
        if (look.place == place && p.worn.contains(look.word)) sketch(b, look.parts, p.colours);
}
