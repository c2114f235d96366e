/*
 * Shows a companion's figure beside a list of the intimacy levels, each with its picture, its name
 * and the tip that applies to her. Everything comes from tables, so no server is asked.
 */
#include "game/harem/home/harem_intimacy.h"

#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"

#include <algorithm>

HaremIntimacy::HaremIntimacy(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("haremIntymacy0");
    loadLayout("haremIntymacy");
    setHandle("btnBack", [this] { close(); });
    const Value girl = TableMetaHelper::getRow(DIC_HAREM, config["beautyKey"]);
    auto* figure = getWidget("rolePanel").add<SkeletonAnimation>(Record{{"anim", girl["animition"]}});
    figure->animation->play("anim_2", true);

    // Two people who have just met have no level yet.
    std::vector<Value> levels;
    for (const Value::Entry& level : TableMetaHelper::getData(DIC_INTIMACY).fields())
        if (level.value.has("intymacy")) levels.push_back(level.value);
    // Sorting by number puts level 10 after 9, where text would put it after 1.
    std::ranges::sort(levels, {}, [](const Value& level) { return level["id"].number(); });
    // The row is captured by value, so filling a cell doesn't depend on this constructor's local
    // variable.
    fillList("ScrollView", levels, [girl](Cell& cell, const Value& level) {
        cell.setPicture("img", "#haremIntymacy/" + level["intymacy"].text() + ".png");
        cell.setText("name", level["name"]);
        cell.setText("tips", TableMetaHelper::getRow(DIC_INTYMACY_TIPS, girl["id"], "haremId", level["id"],
                                                     "level")["tips"]);
    });
}
