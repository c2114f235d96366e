/*
 * Works out from system parameters how many partners may stand in the line-up and which places are
 * open at a team level, and from the partners placed in ModelRole which bonds are complete.
 * Nothing is kept between calls: the parameters are split and the line-up is read anew each time.
 */
#include "game/partners/line_up_rules.h"

#include "game/data/table_meta_helper.h"
#include "game/partners/model_role.h"
#include "game/text/texts.h"

#include <algorithm>

namespace LineUpRules {

// The steps of a system parameter: "0:1#5:2" by team level, "0:1,2#12:3" with several places at one level.
struct Step {
    int level;
    std::vector<int> values;
};
static std::vector<Step> readSteps(const char* parameter) {
    std::vector<Step> steps;
    for (const Value& text : splitText(TableMetaHelper::getSystemByKey(parameter), '#').items()) {
        const Value fields = splitText(text, ':');
        // A step begins with its level alone and no values. The reference holds until the next
        // emplace_back, which comes in the next pass.
        Step& step = steps.emplace_back(fields[0].integer());
        for (const Value& value : splitText(fields[1], ',').items()) step.values.push_back(value.integer());
    }
    return steps;
}

Allowance getBattleCountByRoleLv(int teamLevel) {
    Allowance allowance;
    for (const Step& step : readSteps("FORMATION_LVNUM_LIMITS")) {
        // The steps must rise by level: "most" ends as the count of the last step, "now" as that
        // of the last step reached. With "0:1#5:2" a team of level 4 gets now 1 and most 2.
        allowance.most = step.values.at(0);
        if (step.level <= teamLevel) allowance.now = allowance.most;
    }
    return allowance;
}

std::optional<Opening> getNextOpenLevel(int teamLevel) {
    // The first step above the level is the nearest, again because they rise. With "0:1#5:2" level
    // 4 gives {5, 2}, and level 5 gives nothing.
    for (const Step& step : readSteps("FORMATION_LVNUM_LIMITS"))
        if (step.level > teamLevel) return Opening{step.level, step.values.at(0)};
    return {};
}

std::vector<Place> getBgCellsDataList(int teamLevel) {
    std::vector<Place> places;
    // With "0:1,2#12:3" a team of level 11 gets places 1 and 2 open, and place 3 closed with
    // openLV 12.
    for (const Step& step : readSteps("FORMATION_LV_LIMITS"))
        for (int place : step.values) places.push_back({place, step.level <= teamLevel, step.level});
    return places;
}

// --- Bonds

// The first bond of a partner that another one completes. Of several others each must be there; the first
// stands for all, so that the bond counts once.
static const Bond* bondBetween(const Partner& owner, const Partner& other,
                               const std::vector<const Partner*>& placed) {
    for (const Bond& bond : PartnerTables::getBonds(owner.fatherid))
        if (!bond.otherKeys.empty() && bond.otherKeys[0] == other.fatherid &&
            std::ranges::all_of(bond.otherKeys, [&](int key) {
                return std::ranges::find(placed, key, &Partner::fatherid) != placed.end();
            }))
            return &bond;
    return nullptr;
}

static bool areMirrors(const Bond& one, const Bond& other) {
    // A bond that needs two or more others has no mirror, since its otherKeys must be exactly the
    // one owner.
    return one.otherKeys == std::vector{other.owerKey} && other.otherKeys == std::vector{one.owerKey};
}

std::vector<const Bond*> getPartnerOnBattleJBDic() {
    const auto placed = model<ModelRole>().getPlacedCharacters();
    std::vector<const Bond*> bonds;
    // Each pair is tried both ways round, as either partner may own a bond that the other
    // completes.
    for (const Partner* owner : placed)
        for (const Partner* other : placed)
            if (owner->fatherid != other->fatherid)
                if (const Bond* bond = bondBetween(*owner, *other, placed)) bonds.push_back(bond);
    // Each bond is followed by its mirror.
    for (size_t i = 0; i + 1 < bonds.size(); i++) {
        // The mirror is swapped into the place right after its bond, and i steps over it so that
        // it isn't matched again. AB, AC, BA, CA becomes AB, BA, AC, CA. A bond without a mirror
        // is passed over.
        auto next = bonds.begin() + static_cast<ptrdiff_t>(i) + 1;
        auto mirror =
            std::find_if(next, bonds.end(), [&](auto* bond) { return areMirrors(*bonds[i], *bond); });
        if (mirror == bonds.end()) continue;
        std::iter_swap(next, mirror);
        i++;
    }
    return bonds;
}

int getPartnerOnBattleJBNum() {
    return static_cast<int>(getPartnerOnBattleJBDic().size());
}

} // namespace LineUpRules
