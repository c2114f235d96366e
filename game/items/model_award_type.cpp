/*
 * Finds the table row and the small picture for an award given by type and id. The type selects a
 * list of tables; only type "2" has several, and there the id decides which one.
 */
#include "game/items/model_award_type.h"

#include "engine/engine.h"
#include "game/data/table_meta_helper.h"

// A place counted from 1 in the list of type "2" below, where the fourth is DIC_PROP_COST.
// Reordering that list breaks this.
static constexpr int CONSUMABLE = 4;
// Awards name consumables beyond those that lie in the bag.
static constexpr double FIRST_FURTHER = 10000, LAST_FURTHER = 20000;

const std::map<std::string_view, std::vector<int>> ModelAwardType::AWARD = {
    {"1", {DIC_AWARD}},
    {"2",
     {DIC_PROP_EQUIPMENT, DIC_HAREM_PROP, DIC_PROP_PARTNER, DIC_PROP_COST, DIC_PROP_XIN_FA_PIECE,
      DIC_PROP_EQUIPMENT_PIECE}},
    {"3", {DIC_BASE_PARTNER}},
    {"4", {DIC_XIN_FA_BASE}},
    {"5", {DIC_EQUIPMENT_BASE}}};

int ModelAwardType::getModelPropTypeIndex(const Value& id) {
    const double number = id.number();
    // Both ends belong to the range, so 10000 and 20000 count as consumables too.
    if (number >= FIRST_FURTHER && number <= LAST_FURTHER) return CONSUMABLE;
    return TableMetaHelper::getModelPropTypeIndex(id);
}

Value ModelAwardType::getAward(const Value& type, const Value& id) {
    const auto tables = AWARD.find(type.view());
    if (tables == AWARD.end()) return {};
    // Places count from 1, and 0 means that no table fits and gives an empty value.
    const int place = type == "2" ? getModelPropTypeIndex(id) : 1;
    return place ? TableMetaHelper::getRow(tables->second[static_cast<size_t>(place - 1)], id) : Value();
}

std::string ModelAwardType::getSmallPicture(const Value& type, const Value& id) {
    const Value row = getAward(type, id);
    const std::string own = row["noBgIcon"].text(), icon = row["icon"].text();
    if (!own.empty()) return "res/icon/" + own;
    if (type == "1" || icon.empty()) return "";
    // Partners, and the shards that summon them, have a face instead.
    const std::string usual = "res/icon/" + icon, face = "res/head/" + icon;
    // The face is used only when it exists and the usual icon doesn't; with neither, the usual
    // path is returned.
    return !engine().files.exists(usual) && engine().files.exists(face) ? face : usual;
}
