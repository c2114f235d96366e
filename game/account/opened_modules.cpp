// Which modules of the game the server has opened for the role, and which come next.
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/text/texts.h"

#include <algorithm>

// A module that opens at a team level has that kind of condition: "5:13".
static constexpr int TEAM_LEVEL = 5;
static constexpr size_t SHOWN = 4;

// Both sides are compared through number(), so the list is searched by numeric value.
static bool holds(const Value& list, const Value& number) {
    return std::ranges::any_of(list.items(),
                               [&](const Value& item) { return item.number() == number.number(); });
}

bool ModelUser::isModuleOpen(const Value& moduleId) const {
    const Value opened = roleValues["openSystems"];
    if (!opened.isList() || moduleId.isNothing()) return false;
    // A module that the table doesn't list counts as open, but only once the role has its list:
    // before that the line above has already answered false.
    if (!TableMetaHelper::getData(DIC_MODULES).has(moduleId.text())) return true;
    return holds(opened, moduleId);
}

void ModelUser::setModuleOpenState(const Value& modules) {
    if (!isRole() || !modules.isList()) return;
    if (!roleValues["openSystems"].isList()) roleValues.set("openSystems", List());
    // The list grows within the loop, so a module that stands twice in one push is added and told
    // once. A push that brings nothing new raises no event.
    Value opened = roleValues["openSystems"];
    Value added = List();
    for (const Value& module : modules.items()) {
        if (holds(opened, module)) continue;
        opened.add(module);
        added.add(module);
    }
    if (!added.empty()) raise(Event::NOTIFY_MODULE_OPEN, added);
}

int ModelUser::getLevelModuleOpen(const Value& moduleId) const {
    const Value row = TableMetaHelper::getData(DIC_MODULES)[moduleId.text()];
    const Value condition = splitText(row["conditions"], ':');
    // "5:13" splits into 5 and 13 and gives 13; a condition that begins with another number gives
    // -1.
    return condition[0] == TEAM_LEVEL ? condition[1].integer() : -1;
}

std::string whenOpen(const Value& module, const char* words) {
    const int level = model<ModelUser>().getLevelModuleOpen(module);
    // Level 0 and -1 both end in the fixed text, as neither names a level worth waiting for.
    return level > 0 ? formatWithParamsEx(words, level) : "暂未开放";
}

Value ModelUser::getModuleOpenData() const {
    std::vector<Value> byLevel;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_MODULES).fields()) {
        const int level = getLevelModuleOpen(row.key);
        if (level >= 0)
            byLevel.push_back(Record{{"id", row.value["id"]},
                                     {"level", level},
                                     {"name", row.value["name"]},
                                     {"icon", row.value["icon"]}});
    }
    // The search below relies on rising levels. The id settles ties, so modules of one level keep
    // the same order at every call.
    std::ranges::sort(byLevel, {}, [](const Value& entry) {
        return std::pair(entry["level"].number(), entry["id"].number());
    });

    const int level = getLevel();
    Value shown = List();
    // Walks down from the highest level and stops at the first entry that it adds, so one opened
    // module at most leads the list. With modules at 5, 10 and 20 and a role of level 12, 20 is
    // passed over, 10 is taken as opened, and the loop below appends 20.
    for (size_t i = byLevel.size(); i-- > 0 && shown.empty();) {
        // The last one is news only at its own level.
        const bool isLast = i + 1 == byLevel.size();
        const double opensAt = byLevel[i]["level"].number();
        if (isLast ? opensAt == level : opensAt <= level)
            shown.add(Record{{"dic", byLevel[i]}, {"isOpened", true}});
    }
    // SHOWN counts the opened module too: behind one there is room for three more. The guild's
    // module is left out only here, among those still to come.
    for (const Value& entry : byLevel)
        if (entry["level"].number() > level && !(entry["id"] == MODULE_GUILD) && shown.size() < SHOWN)
            shown.add(Record{{"dic", entry}});
    return shown;
}
