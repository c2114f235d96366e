/*
 * Gathers the art, its effect marked to be shown and the row for its step, then puts the computed
 * strength into the art's text. The art comes first because its quality picks the step's row; the
 * first row that is missing ends the search.
 */
#include "game/items/xinfa_details.h"

#include "game/data/table_meta_helper.h"
#include "game/items/xinfa_strength.h"
#include "game/text/texts.h"

std::string getXinfaDetails(const Value& artId, int level, int step) {
    const std::string id = ", 心法基础id=" + artId.text();
    const Value art = TableMetaHelper::getRow(DIC_XIN_FA_BASE, artId);
    if (art.isNothing()) return "心法基础信息不存在" + id;
    const Value effect = TableMetaHelper::getRow(DIC_XIN_FA_EFFECT, artId, "fatherKey", 1, "show");
    if (effect.isNothing()) return "心法可显示效果信息不存在" + id;
    const Value stepRow =
        TableMetaHelper::getRow(DIC_XIN_FA_STEP_CONFIG, step, "stageKey", art["quality"], "qualityKey");
    if (stepRow.isNothing()) return "心法升阶信息不存在" + id + ",心法等阶:" + std::to_string(step);

    return formatWithParamsEx(art["details"], xinfaStrength(effect, stepRow, level));
}
