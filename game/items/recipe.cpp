/*
 * Splits the row's "materials" at '#' into entries and each of those at ':' into an id and an
 * amount, then sets beside it how many the bag holds. The materials keep the order of the text.
 */
#include "game/items/recipe.h"

#include "game/items/model_prop.h"
#include "game/text/texts.h"

#include <algorithm>

std::vector<Material> Material::of(const Value& row) {
    std::vector<Material> materials;
    for (const Value& text : splitText(row["materials"], '#').items()) {
        const Value parts = splitText(text, ':');
        const int id = parts[0].integer(), needed = parts[1].integer();
        // Who needs the same once more leaves it what he needs himself.
        for (Material& before : materials)
            if (before.id == id) before.held = std::max(0, model<ModelProp>().getPropNum(id) - before.needed);
        materials.push_back({id, needed, model<ModelProp>().getPropNum(id)});
    }
    return materials;
}
