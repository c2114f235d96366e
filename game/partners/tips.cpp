// What the player could do for his partners right now, and the red points that say so.
#include "game/account/model_user.h"
#include "game/items/model_prop.h"
#include "game/partners/line_up_rules.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

#include <algorithm>

// The highest quality has no more gear to complete.
static bool canRaiseQuality(const Partner& partner) {
    // A single piece that isn't worn is enough to say no. The table lookup gives nullptr where no
    // further step exists, which counts as no.
    return std::ranges::all_of(partner.equips, [](const Gear& gear) { return gear.state == Gear::Worn; }) &&
           PartnerTables::getCharacterQualityInfo(partner.fatherid, partner.quality);
}

static bool canRaiseRealm(const Partner& partner) {
    const Realm* next = PartnerTables::getCharacterJJBaseInfoNext(partner.realm, partner.base->stars);
    // A realm that lists no costs counts as out of reach here, and this check also makes needs[0]
    // below valid.
    if (!next || next->needs.empty() || partner.level < next->level) return false;
    // An item, then coins, whatever resource the table names for them.
    const std::vector<Cost>& needs = next->needs;
    if (needs.size() > 1 && model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI) < needs[1].num)
        return false;
    // The first cost is always counted as an item, whatever its type says. Shards are asked for
    // only when the realm takes some.
    return model<ModelProp>().getPropNum(needs[0].id) >= needs[0].num &&
           (next->needScraps == 0 ||
            model<ModelRole>().getCharacterPieceNum(partner.fatherid) >= next->needScraps);
}

// One skill that can be raised is enough. The points are checked first, as they are common to all
// skills and spare the search when there are none.
static bool canRaiseSkill(const Partner& partner) {
    const auto& user = model<ModelUser>();
    if (user.getRoleResource(RESOURCE_SKILL_POINT) <= 0) return false;
    return std::ranges::any_of(partner.skills, [&](const PartnerSkill& skill) {
        const SkillStep* step =
            PartnerTables::getSkillStep(skill.fatherKey, skill.level, partner.base->stars);
        // The tests run from left to right, so a skill at its top, whose step is nullptr, is never
        // looked into. The price is taken as a resource by its id.
        return step && step->heroLevel <= partner.level && step->teamLevel <= user.getLevel() &&
               step->cost.num <= user.getRoleResource(step->cost.id);
    });
}

std::vector<ModelRole::Tip> ModelRole::getCharacterTipData(int64_t id) const {
    // A partner without an entry gets an empty list, which is also how "nothing to do" is stored.
    auto found = tips.find(id);
    return found != tips.end() ? found->second : std::vector<Tip>();
}

void ModelRole::updateCharacterTipData() {
    // Everything is rebuilt from the present state, so whatever changes partners, items or
    // resources has to call this again for the tips to follow.
    tips.clear();
    for (const Partner* partner : characters) {
        std::vector<Tip> found;
        if (std::ranges::any_of(partner->equips, &Gear::isReady)) found.push_back(FillSlot);
        if (canRaiseQuality(*partner)) found.push_back(RaiseQuality);
        if (canRaiseRealm(*partner)) found.push_back(RaiseRealm);
        if (canRaiseSkill(*partner)) found.push_back(RaiseSkill);
        // Only partners with something to do are entered; the test on tips.empty() below relies on
        // it.
        if (!found.empty()) tips[partner->id] = std::move(found);
    }
    // With any tip at hand, the search through all partners for one that can be made is skipped.
    const bool waits =
        !tips.empty() || std::ranges::any_of(PartnerTables::listBaseCharacters(),
                                             [this](auto* base) { return canCompound(base->id); });
    showRedPoint(MODULE_CHARACTER_LIST, waits);
}

void ModelRole::updateBattleTipData() {
    const auto placed =
        std::ranges::count_if(characters, [](auto* partner) { return partner->position > 0; });
    const int allowed = LineUpRules::getBattleCountByRoleLv(home.get<ModelUser>().getLevel()).now;
    // The point shows on any difference: with 3 places allowed and 2 partners placed it is on,
    // with 3 placed it is off.
    showRedPoint(MODULE_EMBATTLE, placed != allowed);
}
