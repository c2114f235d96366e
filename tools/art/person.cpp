// Who somebody is: what a line says of him, and the rest by lot.
#include "person.h"

#include <algorithm>
#include <map>

namespace {

// A table from the words that a line may use to their values. One word may stand in several tables
// with different values, as blue does for cloth, hair and eyes, so a name counts only in the table
// where it is looked up.
template <typename Value>
using Words = std::map<std::string, Value>;
using Lots = std::vector<std::string>;

// What a line says, and where it says nothing, one by lot.
class Description {
public:
    // The seed comes from the name or who=, so the pictures that share who=NAME get the same lots.
    // What a draw gives depends on the draws before it: moving one in Person changes everybody
    // whose line leaves things open. The piece is held by reference and has to outlive this.
    explicit Description(const Piece& piece) : piece(piece), chance(piece.seed()) {}

    // Gives a reference into lots. A list written inside a call lives until that whole statement
    // ends, so the result must not be kept longer. The list must not be empty.
    const std::string& draw(const Lots& lots) { return lots[chance.below(static_cast<int>(lots.size()))]; }

    // The value of the first word that names one.
    template <typename Value>
    Value choose(const Words<Value>& choices, const Lots& lots) {
        // Drawn before the words are searched, even if the lot is then not needed, so that a word
        // added for this choice leaves the later lots as they were.
        const std::string& lot = draw(lots);
        // The order of the line decides, not that of the table: "round lean" gives a round jaw.
        for (const auto& look : piece.looks)
            if (const auto found = choices.find(look); found != choices.end()) return found->second;
        // The lot has to be a word of the table, or at() throws.
        return choices.at(lot);
    }

    // The colour set with key=NAME.
    Colour dye(const std::string& key, const Words<uint32_t>& colours, const Lots& lots) {
        const std::string& lot = draw(lots);
        const auto set = piece.settings.find(key);
        const auto found = colours.find(set == piece.settings.end() ? lot : set->second);
        // Only a name from the line can fail here, because the lists of lots below hold names from
        // their own tables. New lots must keep to that: the message reads set, which points to
        // something only if the line has the key.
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
// Tan and dark are in no list of lots, so they come only from skin=.
const Words<uint32_t> SKIN = {
    {"fair", 0xfde6d6}, {"light", 0xfadcc4}, {"warm", 0xf3cba6}, {"tan", 0xdfa87c}, {"dark", 0xb97f58}};
const Words<uint32_t> EYES = {{"brown", 0x5a3520},  {"blue", 0x2f5a8a},  {"green", 0x3a6a4c},
                              {"violet", 0x6a4a82}, {"amber", 0xa06a1e}, {"grey", 0x56646e}};

// The numbers stand in the order of Jaw and are half widths: a heavy face is 52 across at the
// cheeks, a lean one 44.
const Words<Jaw> JAWS = {{"oval", {23, 13, 3.5, 6.6}}, {"pointed", {22.6, 10.6, 1.6, 5.6}},
                         {"round", {24.4, 15, 6, 8}},  {"square", {23.6, 17.6, 9, 5.6}},
                         {"lean", {22, 13.6, 5, 3}},   {"heavy", {26, 19.6, 10, 4}}};
const Words<Eyes> SHAPES = {{"open", {0, 1, 1}},        {"almond", {-5, 1.06, 0.84}},
                            {"narrow", {-3, 1.1, 0.6}}, {"sharp", {-10, 1.08, 0.76}},
                            {"gentle", {7, 1, 0.86}},   {"sleepy", {4, 1.06, 0.6}}};
// How broad somebody is, against the face as well.
const Words<double> BUILDS = {{"slim", 0.92}, {"fit", 1}, {"sturdy", 1.12}, {"stout", 1.26}};

// What else a portrait's line may say.
const std::set<std::string> OTHERS = {"man",   "woman", "head",  "half", "whole", "calm",
                                      "happy", "shy",   "angry", "sad",  "drawn"};

} // namespace

// The line's words are put on first, then lots fill the places still open. stand() comes last,
// when clothes, measures and colours are set.
Person::Person(const Piece& piece) : woman(piece.is("woman")) {
    Description says(piece);
    dress(piece);
    // Takes its lot even if the place is already filled, so the lots that follow don't depend on
    // whether the line names something here.
    const auto wearOne = [&](Place place, const Lots& women, const Lots& men) {
        const std::string& lot = says.draw(woman ? women : men);
        if (!wears(place)) worn.insert(lot);
    };
    wearOne(Place::Hair, {"parted", "fringe", "swept", "curtain", "wave"},
            {"swept", "bare", "parted", "wave"});
    wearOne(Place::Back, {"long"}, {"loose", "nape", "tail"});
    // With a hat on, no lot is drawn for the top.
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
    // The only lot is fit, which is 1, so without a word the sex alone sets the breadth. A sturdy
    // man has 1.12 * 1.06 = 1.187, which is above 1.15, and his face widens to 1.02 * 1.06 =
    // 1.081. A stout woman has 1.26 * 0.9 = 1.134 and keeps 0.97.
    broad = says.choose(BUILDS, {"fit"}) * (woman ? 0.9 : 1.06);
    wide = (woman ? 0.97 : 1.02) * (broad > 1.15 ? 1.06 : 1);

    // Robe, hair and accent are dyed ahead of the table because other colours are mixed from them.
    const Colour robe =
        says.dye("robe", CLOTH, {"teal", "jade", "red", "purple", "ink", "blue", "grey", "brown"});
    const Colour locks = says.dye("hair", LOCKS, {"black", "umber", "blue"});
    const Colour petal = says.dye("accent", CLOTH, {"red", "rose", "gold", "cream"});
    // A braced list is evaluated from first to last, so the lots for trim, metal, skin and eyes
    // are drawn in that order. A name listed twice has two lots: gold has two of three, brown eyes
    // two of six.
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
    // Needs the skin that the table has just set.
    colours["edge"] = darker(colours["skin"], 0.62);
    stand(piece,
          says.draw({"hanging", "hip", "folded", "behind", "belted", "offering", "hearted", "pondering"}));
}

// Puts on what the words name. A place that everybody has once goes to the first that draws there.
void Person::dress(const Piece& piece) {
    for (const std::string& word : piece.looks) {
        // Words for jaw, eyes, build, pose and the like need no entry in looks() to be known.
        bool isKnown = JAWS.contains(word) || SHAPES.contains(word) || BUILDS.contains(word) ||
                       isPose(word) || OTHERS.contains(word);
        bool isFree = true;
        for (const Look& look : looks()) {
            if (look.word != word) continue;
            isKnown = true;
            // A word may have several looks, and one taken place is enough to refuse it. Places
            // from Skin on can hold more than one thing, so the order of the Place values matters
            // here.
            isFree = isFree && (look.place >= Place::Skin || !wears(look.place));
        }
        if (!isKnown) throw ArtError(piece.place, "nobody looks " + word);
        // A known word that finds its place taken is dropped without an error. A word without a
        // look is free and goes into worn too.
        if (isFree) worn.insert(word);
    }
}

// Goes by the places of the worn words, so words without a look fill none.
bool Person::wears(Place place) const {
    return std::ranges::any_of(
        looks(), [&](const Look& look) { return look.place == place && worn.contains(look.word); });
}
