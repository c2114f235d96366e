#include "game/items/model_award_type.h"

#include "game/data/table_meta_helper.h"

static constexpr int CONSUMABLE = 4;
// Awards name consumables beyond those that lie in the bag.
static constexpr double FIRST_FURTHER = 10000, LAST_FURTHER = 20000;

int ModelAwardType::getModelPropTypeIndex(const Value& id) {
    const double number = id.number();
    if (number >= FIRST_FURTHER && number <= LAST_FURTHER) return CONSUMABLE;
    return TableMetaHelper::getModelPropTypeIndex(id);
}

Value ModelAwardType::getAward(const Value& type, const Value& id) {
    if (!type.isText()) return {};
    if (!(type == "2")) return TableMetaHelper::getPropData(id, "id", type);
    const int kind = getModelPropTypeIndex(id);
    if (kind == 0) return {};
    return kind == CONSUMABLE ? TableMetaHelper::getRow(DIC_PROP_COST, id) : TableMetaHelper::getPropData(id);
}
