/*
 * Reads the destinies and their stars from two tables once, and derives the rest from one number
 * of the role, skyfateIndex: which star comes next, what the lit ones add up to and whether the
 * red point shows. An answer that lights a star ends in takeLit, which stores the new number
 * before it tells anyone, so listeners already read the new state.
 */
#include "game/destiny/model_destiny.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"

#include <algorithm>

static DestinyStar readStar(const Value& row) {
    // The first field of the cost is passed over: "1:500:3" means three of item 500.
    const Value cost = splitText(row["depleteString"], ':'), place = splitText(row["location"], ',');
    return {.id = row["id"].integer(),
            .destiny = row["destinyKey"].integer(),
            .fateType = row["fateType"] == 1 ? DestinyStar::Attributes : DestinyStar::Award,
            .something = row["something"].text(),
            .costItem = cost[1].integer(),
            .costCount = cost[2].integer(),
            .location = {static_cast<float>(place[0].number()), static_cast<float>(place[1].number())},
            .rewardTips = row["rewardTips"].text(),
            .hasLastingTip = row["isShow"] == 0,
            .showsHead = row["avatar"] == 1 && row["something"].view().find('$') == std::string_view::npos};
}

static std::vector<Destiny> readDestinies() {
    std::vector<Destiny> destinies;
    for (const Value& row : TableMetaHelper::getDataInArray(DIC_DESTINY_BASE).items())
        destinies.push_back({row["id"].integer(), row["iconPath"].text(), row["avatar"].text(), {}});
    std::ranges::sort(destinies, {}, &Destiny::id);
    for (Destiny& destiny : destinies) {
        for (const Value& row :
             TableMetaHelper::filterRows(DIC_DESTINY_CONFIG, destiny.id, "destinyKey").items())
            destiny.stars.push_back(readStar(row));
        // Stars come grouped by destiny, and by number within it; getDestinyAddtion adds them up
        // in this order.
        std::ranges::sort(destiny.stars, {}, &DestinyStar::id);
    }
    return destinies;
}

ModelDestiny::ModelDestiny() : destinies(readDestinies()) {
    // A change in the bag can make the next star affordable, or no longer so.
    listen(Event::NOTIFY_PROP_UPDATE, [this] { updateRed(); });
}

int ModelDestiny::getSkyfateIndex() const {
    return model<ModelUser>().getRoleValue("skyfateIndex").integer();
}

// Searches by number across all destinies, so star numbers must run on without a gap: after 12
// only 13 will do, and a missing 13 looks as if everything were lit.
const DestinyStar* ModelDestiny::getNextLightingDic75() const {
    for (const Destiny& destiny : getCatchDestinyList())
        for (const DestinyStar& star : destiny.stars)
            if (star.id == getSkyfateIndex() + 1) return &star;
    return nullptr;
}

int ModelDestiny::getNextLightingBaseIdIndex() const {
    const DestinyStar* next = getNextLightingDic75();
    // Gives a destiny's id, not a position counted from 0. With all stars lit it gives the size of
    // the list, which is the last id as long as ids count up from 1.
    return next ? next->destiny : static_cast<int>(getCatchDestinyList().size());
}

std::vector<Property> ModelDestiny::getDestinyAddtion() const {
    std::vector<Property> sum;
    // Stars that bring awards are left out, because only the other type keeps properties in its
    // text.
    for (const Destiny& destiny : getCatchDestinyList())
        for (const DestinyStar& star : destiny.stars)
            if (star.id <= getSkyfateIndex() && star.fateType == DestinyStar::Attributes)
                sum = addProperties(std::move(sum), readProperties(star.something));
    return sum;
}

bool ModelDestiny::isPromptRedPoint() const {
    const DestinyStar* next = getNextLightingDic75();
    // The test for a next star stands first, since its cost is read behind it.
    return next && model<ModelUser>().isModuleOpen(MODULE_DESTINY) &&
           model<ModelProp>().getPropNum(next->costItem) >= next->costCount;
}

void ModelDestiny::updateRed() const {
    showRedPoint(MODULE_DESTINY, isPromptRedPoint());
}

void ModelDestiny::strongSkyfate_RQE(std::function<void()> done) {
    ask(
        "2.18", {}, [this](const Value& answer) { takeLit(answer); },
        [done = std::move(done)](bool) {
            if (done) done();
        });
}

// Only the role's own record tells whether the star was lit all the same.
void ModelDestiny::findOut() {
    // The number is kept from before the question, so the news goes out only if the fresh record
    // differs: 12 before and 13 after raises it with 13.
    home.get<ModelUser>().lookAgain([this, before = getSkyfateIndex()] {
        updateRed();
        if (getSkyfateIndex() != before) raise(DESTINY_LIGHT_STAR, getSkyfateIndex());
    });
}

void ModelDestiny::takeLit(const Value& answer) {
    if (!succeeded(answer)) return;
    // An answer without the field keeps the present number; the news follows all the same.
    const int lit = answer["skyfateIndex"].integer(getSkyfateIndex());
    // Has to be stored before updateRed, which looks up the next star by it.
    model<ModelUser>().setRoleValue("skyfateIndex", lit);
    updateRed();
    raise(DESTINY_LIGHT_STAR, lit);
}
