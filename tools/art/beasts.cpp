// Beasts: what fights and is no person.
#include "beasts.h"

#include <algorithm>

// Finds beasts by name and their parts by bone, and draws them with their feet at the origin. The
// table is built at the first call and lives until the program ends, so the pointers handed out
// stay valid.
const Beast* beastCalled(const std::string& name) {
    static const std::map<std::string, Beast> BEASTS = {
        {"wolf", wolf()},         {"ape", ape()},          {"apeking", apeKing()}, {"ox", ox()},
        {"lion", lion()},         {"python", python()},    {"dragon", dragon()},   {"crow", crow()},
        {"scorpion", scorpion()}, {"machine", automaton()}};
    const auto found = BEASTS.find(name);
    return found == BEASTS.end() ? nullptr : &found->second;
}

// A piece without the setting is no error and gives null; a setting with an unknown name throws.
const Beast* beastOf(const Piece& piece) {
    const auto set = piece.settings.find("beast");
    if (set == piece.settings.end()) return nullptr;
    const Beast* const beast = beastCalled(set->second);
    if (!beast) throw ArtError(piece.place, "no beast is called " + set->second);
    return beast;
}

const BeastPart* partOf(const Beast& beast, const std::string& bone) {
    // If several parts share a bone, the first one is found.
    const auto found = std::ranges::find(beast.parts, bone, &BeastPart::bone);
    return found == beast.parts.end() ? nullptr : &*found;
}

void drawBeastPart(Brush& b, const BeastPart& part) {
    // The shift puts the page's (120, 275), where the feet stand, at (0, 0).
    b.at(-120, -275, 0, 1, [&] { part.draw(b); });
}

void drawBeast(Brush& b, const Beast& beast) {
    for (const BeastPart& part : beast.parts) drawBeastPart(b, part);
}
