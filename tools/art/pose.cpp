// The words for what people do with their legs, their arms and what they carry.
#include <algorithm>
#include <map>
#include <optional>

#include "person.h"

namespace {

// Being a std::map, such a list is walked in the alphabetical order of its keys, not in the order
// written below. Person::stand depends on that when it searches HOLDS.
template <typename Value>
using Words = std::map<std::string, Value>;

// What an arm does: whereto its hand reaches outwards and above the waist, whether the elbow points down, and
// how the hand is held. A wide shoulder reaches as far as a narrow one.
struct Reach {
    // A negative out is the opposite of outwards, as in folded and crossed-arms. Person::stand
    // looks at this sign to see whether the far arm is folded.
    double out, up;
    bool isElbowDown;
    Layer layer;
    std::string hand;
    // Below -30 the hand counts as hanging and out no longer matters: LOW with up at -32 gives
    // HANGING, while lifting with -22 is still worked out by reaching. broad changes only the
    // shoulder's distance, not out and up.
    Arm at(double broad) const {
        return up < -30 ? HANGING : reaching(out, up, SHOULDER_SIDE * broad, isElbowDown);
    }
};
// Each key is also a look that isPose accepts, so a new entry makes its name a pose on a line as
// well as a value for far=, near= and raises=.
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
    // Person::stand takes 180 off this for what is drawn upright: a staff at 176 is turned by -4,
    // a sword at 40 stays at 40.
    double points;
    bool isUpright, isBehind;
    // These become gripAside and grip of a Person. below gives way to that of a Way, if the Way
    // has one; aside stays the same however the thing is carried.
    double aside = 0, below = 0;
};
// LOW lies under the limit in Reach::at, so its arm simply hangs, and only its layer and hand
// still count.
const Reach LOW = {44, -32, false, Layer::Front, "hilt"}, BESIDE = {60, 26, true, Layer::Front, "hilt"},
            UP = {50, 42, true, Layer::Front, "hilt"}, BEFORE = {2, 6, false, Layer::Front, "fan"};
// The entry empty is needed by Person::stand: somebody who carries nothing must have that word
// among what he wears, or the search finds no entry to read. Values left out at the end of an
// entry are the zeros of Hold.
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
    // Takes the place of a Hold's hand, points and isBehind. Whether the thing is drawn upright
    // and how far aside it is gripped still come from the Hold.
    Reach hand;
    double points;
    bool isBehind;
    // Where the hand takes a sheath, and a weapon if not at its hilt.
    double sheath = 16;
    // Empty means that the thing's own grip holds, which wayOf then fills in. Zero is a real place
    // for a hand, so it can't stand for no answer.
    std::optional<double> below = {};
};
// points is counted as in HOLDS, before the half turn for upright things is taken off: guard at
// 136 turns a sword by 136 and a spear by -44.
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

// What a line says with key=NAME, or what is said otherwise.
template <typename Value>
Value named(const Piece& piece, const std::string& key, const Words<Value>& words,
            const std::string& otherwise) {
    const auto set = piece.settings.find(key);
    // Refers to the text in the piece or to the caller's fallback and copies neither. What is
    // returned lies in words, so it doesn't depend on how long this name lives.
    const std::string& name = set == piece.settings.end() ? otherwise : set->second;
    const auto found = words.find(name);
    // The fallback is looked up too, so an unknown one throws just like a wrong word on the line.
    // Callers that pass an empty fallback have checked for the key before, so it isn't used there.
    if (found == words.end()) throw ArtError(piece.place, "nobody's " + key + " is " + name);
    return found->second;
}

// Unlike named, this takes the line's word as it is and checks it against no list.
std::string handOf(const Piece& piece, const std::string& key, const Reach& arm) {
    const auto set = piece.settings.find(key);
    return set == piece.settings.end() ? arm.hand : set->second;
}

// How somebody carries his thing, his own way if the line names one. Empty hands have none.
Way wayOf(const Piece& piece, const Hold& hold, bool holds) {
    // For empty hands held= isn't even looked up, so a wrong name there raises no error.
    if (!holds || !piece.settings.contains("held"))
        return {hold.hand, hold.points, hold.isBehind, 16, hold.below};
    Way way = named(piece, "held", WAYS, "");
    // With this, each Way returned from here has a below, which Person::stand reads without
    // asking.
    if (!way.below) way.below = hold.below;
    return way;
}

} // namespace

// Also picks the pose out of a line's looks in Person::stand, where the first match counts.
bool isPose(const std::string& word) {
    return ARMS.contains(word);
}

// Works out two poses: home, and ready for somebody who fights. It reads worn and broad, so both
// must be set before. farLot names the far arm when the line says nothing about it, and must be a
// key of ARMS.
void Person::stand(const Piece& piece, const std::string& farLot) {
    // The first key in alphabetical order that is worn wins: with both a fan and a sword it is the
    // fan. Both names refer into HOLDS, so they stay valid throughout.
    const auto& [word, hold] =
        *std::ranges::find_if(HOLDS, [&](const auto& each) { return worn.contains(each.first); });
    holds = word != "empty";
    isUpright = hold.isUpright;
    isDrawn = piece.is("drawn");
    Way way = wayOf(piece, hold, holds);
    isBehind = way.isBehind;
    gripAside = hold.aside;
    grip = *way.below;
    sheath = way.sheath;

    // far=NAME goes before a pose among the looks, and that goes before farLot.
    const auto said = std::ranges::find_if(piece.looks, isPose);
    const Reach& other = named(piece, "far", ARMS, said == piece.looks.end() ? farLot : *said);
    // Empty hands are folded together.
    if (!holds)
        way.hand = named(piece, "near", ARMS, other.hand == "rest" && other.out < 0 ? "folded" : "hanging");
    // Read only now, since empty hands have just replaced way.hand. Their arm is folded if the far
    // one rests with a negative out, and hangs otherwise; near= overrules both, but is ignored
    // while something is held.
    nearLayer = way.hand.layer;
    farLayer = other.layer;
    nearHand = handOf(piece, "hand", way.hand);
    farHand = handOf(piece, "other", other);
    const double upright = isUpright ? 180 : 0;
    home = {named(piece, "stands", STANCES, "straight"), way.hand.at(broad), other.at(broad),
            way.points - upright};

    // Without fights= the two poses are equal, and raisedHand keeps what it had.
    ready = home;
    if (!piece.settings.contains("fights")) return;
    ready.stance = named(piece, "fights", STANCES, "");
    const Reach& raised = named(piece, "raises", ARMS, "signing");
    ready.far = raised.at(broad);
    raisedHand = raised.hand;
    // The near arm goes up only with a sheath or with guard=. Otherwise it and the thing stay as
    // in home, while stance and far arm change.
    if (!wears(Place::Sheath) && !piece.settings.contains("guard")) return;
    const Way& guard = named(piece, "guard", WAYS, "guard");
    ready.near = guard.hand.at(broad);
    // Only the arm's place and the angle come from the guard. Its hand, layer, isBehind and grip
    // are left out, so those set above serve both poses.
    ready.thing = guard.points - upright;
}
