#pragma once

#include "game/partners/model_role.h"

#include <algorithm>

// Whom the tutorial points at in the windows of the partners.
namespace GuideMarks {

// The first of the line-up who passes a test, or nullptr.
template <class Test>
const Partner* firstPlaced(Test test) {
    auto placed = model<ModelRole>().getPlacedCharacters();
    std::ranges::sort(placed, {}, &Partner::position);
    auto found = std::ranges::find_if(placed, test);
    return found != placed.end() ? *found : nullptr;
}

inline const Partner* firstPlaced() {
    return firstPlaced([](const Partner*) { return true; });
}

// The first elixir that a partner could take, if only he had it; 0 when there is none.
inline int missingGear(const Partner& partner) {
    auto found = std::ranges::find(partner.equips, Gear::Missing, &Gear::state);
    return found != partner.equips.end() ? found->id : 0;
}

// The first of the line-up who lacks such an elixir.
inline const Partner* firstWhoLacksGear() {
    return firstPlaced([](const Partner* partner) { return missingGear(*partner) != 0; });
}

} // namespace GuideMarks
