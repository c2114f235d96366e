/*
 * Keeps the state of one battle while it is played. init takes the report and adds up the hit
 * points of both sides, begin is called before each action and brings the buffs up to date, and
 * hurt books every hit on the fighter and on the totals. The background, the leave to skip and the
 * story are set separately, and init leaves the last two alone.
 */
#include "game/battle/model_fight.h"

#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/session/config.h"

#include <algorithm>

static constexpr const char* DEFAULT_MAP = "fight_menghuancunluo.jpg";

// --- Before the battle

void ModelFight::updateMapPath(const std::string& name) {
    const std::string path = "res/scene/" + name;
    // An empty name or a missing picture gives the default, not the last background.
    mapPath = !name.empty() && engine().files.exists(path) ? path : std::string("res/scene/") + DEFAULT_MAP;
}

bool ModelFight::canSkip() const {
    if (config().DEBUG == 1) return true;
    switch (data.fightCause) {
    case FIGHT_REASON_JINJICHANG:
    case FIGHT_REASON_HOUGONGDUOAI:
    case FIGHT_REASON_GUILDBOSS:
        return true;
    case FIGHT_REASON_FUBEN:
    case FIGHT_REASON_YINCANGSHIJIA:
    case FIGHT_REASON_YINXIONGSHILIAN:
        // Only for these causes does the room's setCanSkip count.
        return skippable;
    default:
        return false;
    }
}

void ModelFight::updateStory(int group) {
    story.clear();
    if (group == 0) return;
    const Value lines = TableMetaHelper::filterRows(DIC_DUIBAI, group, "group");
    story.assign(lines.items().begin(), lines.items().end());
    // Sorted downwards, so that the lowest seq stands last and can be popped: 1, 2, 3 are kept as
    // 3, 2, 1.
    std::ranges::sort(story, std::greater(), [](const Value& line) { return line["seq"].number(); });
}

Value ModelFight::getCurrentStory(Camp camp) {
    constexpr int LEFT = 0, RIGHT = 2;
    // Only the next line is looked at, so a side waits until the other has said what comes before.
    if (story.empty() || story.back()["rolePos"].integer() != (camp == Camp::Left ? LEFT : RIGHT)) return {};
    const Value line = story.back();
    story.pop_back();
    return line;
}

// --- The battle

void ModelFight::init(FightReport report) {
    clear();
    data = std::move(report);
    totalHPMax = curTotalHP = {};
    curTotalDamage = 0;
    wxAttackHasDone.clear();
    for (const Fighter& fighter : data.fighters) {
        totalHPMax[fighter.camp] += fighter.maxHp;
        // Fighters may enter hurt: 600 of 1000 hit points make the side begin at 60 percent.
        curTotalHP[fighter.camp] += fighter.initHp;
    }
    // These causes override the picture that the room has chosen.
    if (data.fightCause == FIGHT_REASON_JUQING) updateMapPath("fight_bingxuegucheng.jpg");
    if (data.fightCause == FIGHT_REASON_JINJICHANG) updateMapPath("fight_xiemogucha.jpg");
    if (data.fightCause == FIGHT_REASON_RICHANGTIAOZHAN) updateMapPath("fight_hanbingxiagu.jpg");
    if (mapPath.empty()) updateMapPath(DEFAULT_MAP);
}

void ModelFight::begin(const Bout& bout, const FightAction& action, const FightAction* next) {
    boutIndex = bout.boutIndex;
    // Kept as bare pointers, so the actions must outlive their turn.
    curAction = &action;
    nextAction = next;
    updateBuffDatas(action.newlyEffects, action.clearEffects);
}

void ModelFight::clear() {
    boutIndex = 0;
    curAction = nextAction = nullptr;
    buffs.clear();
}

double ModelFight::hurt(const Hit& hit) {
    Fighter& target = *hit.target;
    const double before = target.initHp;
    // initHp serves as the current hit points. With 300 left, a hit of -500 gives a change of
    // -300, while the damage of the right side still counts the full -500.
    target.initHp = std::clamp(before + hit.total(), 0., target.maxHp);
    const double change = target.initHp - before;
    curTotalHP[target.camp] = std::clamp(curTotalHP[target.camp] + change, 0., totalHPMax[target.camp]);
    if (target.camp == Camp::Right) curTotalDamage += hit.total();
    return change;
}

double ModelFight::getPercentCampTotalHP(Camp camp) const {
    return totalHPMax[camp] > 0 ? curTotalHP[camp] * 100 / totalHPMax[camp] : 0;
}

// --- Buffs

Value ModelFight::getEffectBaseData(int effect) {
    const Value row = TableMetaHelper::getRow(DIC_XIN_FA_EFFECT, effect);
    return row.isNothing() ? getBaseEffectData(effect) : row;
}

Value ModelFight::getBaseEffectData(int effect) {
    return TableMetaHelper::getRow(DIC_FIGHT_SKILL_BUFF, effect);
}

void ModelFight::updateBuffDatas(const std::vector<Buff>& added, const std::vector<Buff>& cleared) {
    for (const Buff& buff : added)
        buffs[{buff.target->number, buff.effectId}] = {buff, true, false, false,
                                                       getEffectBaseData(buff.effectId)};
    // Clearing comes after adding, so a buff that comes and goes in one action is marked too. It
    // is erased by a later update, once it has been shown.
    for (const Buff& buff : cleared)
        if (auto known = buffs.find({buff.target->number, buff.effectId}); known != buffs.end())
            known->second.toClear = true;
    std::erase_if(buffs, [](const auto& known) { return known.second.toClear && known.second.viewDone; });
}

std::vector<ModelFight::ShownBuff*> ModelFight::getBuffByTargetId(const Fighter& fighter, int step) {
    std::vector<ShownBuff*> shown;
    for (auto& [key, buff] : buffs) {
        if (key.first != fighter.number || buff.dicData.isNothing()) continue;
        if (buff.isNew && buff.sequence != step) continue;
        // Set after the check of the step, so a new buff whose step hasn't come isn't taken for
        // shown.
        if (buff.toClear) buff.viewDone = true;
        // Points into the map: valid until the entry is erased by updateBuffDatas or clear.
        shown.push_back(&buff);
    }
    return shown;
}
