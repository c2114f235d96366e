#pragma once

#include "game/partners/model_role.h"

#include <algorithm>
#include <tuple>

// The player's partners as the line-up lists them: those who stand in it, then the others, the best first.
inline std::vector<const Partner*> partnersInOrder() {
    auto partners = model<ModelRole>().listCharacters();
    std::ranges::stable_sort(partners, std::ranges::greater(), [](const Partner* partner) {
        return std::tuple(partner->isPlaced(), partner->base->stars, partner->quality, partner->level,
                          partner->fatherid);
    });
    return partners;
}
