/*
 * Works out from a report which pictures and animations its battle needs, loads them in the
 * background and gives them back afterwards. getPreloadData() gathers names in sets, so that
 * shared ones load once, and turns them into entries. loadRes() keeps these entries and hands them
 * to the TextureLoader; its guarded callback then reads the skeletons and sets ready.
 * releaseResource() undoes this from the kept entries, and runs before a new load as well as in
 * the destructor.
 */
#include "game/battle/fight_pre_loader.h"

#include "engine/engine.h"
#include "game/session/session.h"
#include "game/stage/skeleton_manager.h"

#include <algorithm>
#include <set>

// The frame's pictures, and the field's.
static constexpr const char* SHEETS[] = {"ui/fight0", "ui/fight1", "ui/fight2", "ui/fight3"};
// Where the effects lie: those of every battle, those of skills, and those of a combo's extra hits.
static constexpr const char *COMMON = "commonFight/", *SKILLS = "fight/", *EXTRA_HITS = "fight/comboEx/";
static constexpr const char* CAST = "dazhaoshifa_";

namespace {

// The names of effects, each once.
class Effects {
public:
    // Empty names are dropped here, so callers can pass a skill's fields unchecked, or "" for an
    // effect that doesn't apply.
    void add(const char* folder, std::initializer_list<std::string> effects) {
        for (const std::string& name : effects)
            if (!name.empty()) names.insert(folder + name);
    }
    const std::set<std::string>& get() const { return names; }

private:
    std::set<std::string> names;
};

} // namespace

// Types without a case add nothing. A buff that gets an effect of its own needs its names here, or
// they are not loaded ahead.
static void addBuff(Effects& effects, BuffType type) {
    switch (type) {
    case BuffType::Baoyi:
        return effects.add(COMMON, {"baoyi"});
    case BuffType::Bingdong:
        return effects.add(COMMON, {"effect_lianji2_bing_bingdong"});
    case BuffType::Shihua:
        return effects.add(COMMON, {"effect_lianji7_tubaodian", "effect_lianji7_tu_tengfei"});
    case BuffType::Zhuoshao:
        return effects.add(COMMON, {"effect_lianji5_huo_zhuoshao", "effect_lianji5_huobaodian2"});
    default:
        return;
    }
}

static void addCombo(Effects& effects, const FightAction& combo) {
    const Skill& skill = combo.skill;
    effects.add(COMMON, {"lianjiguangxiao"});
    // One hit with an extra value is enough to need the extra effects. A combo that finishes
    // passes "" in place of comboExEffect, which add() skips.
    if (std::ranges::any_of(combo.skillReports, [](const Hit& hit) { return hit.extraValue != 0; }))
        effects.add(EXTRA_HITS, {skill.comboEx, skill.comboFinishes ? "" : skill.comboExEffect});
    for (const Buff& buff : combo.newlyEffects) addBuff(effects, buff.effectTypeId);
}

// What it shows, and nothing else: some effects take as much memory as five figures.
static void addAction(Effects& effects, const FightAction& action) {
    const Skill& skill = action.skill;
    effects.add(SKILLS, {skill.explosionEff});
    if (action.elementHit && !action.isPursuit()) {
        effects.add(SKILLS, {"effect_qiangke_baodian"});
        effects.add(COMMON, {"effect_KO"});
    }
    // Without hits the explosion and the signs above are all that is needed.
    if (action.skillReports.empty()) return;
    // The order of the cases counts. A pursuit is asked first, so its skill's healing or style no
    // longer matters. Healing returns at once and therefore adds neither the hit effect nor a
    // combo's; the other cases go on to both.
    if (action.isPursuit())
        effects.add(COMMON, {"F_zuijis", "effect_chufa_2", "effect_chufa_2_a", CAST});
    else if (skill.heals)
        return effects.add(COMMON, {"shouji_jiaxue", CAST});
    else if (skill.style == Skill::Style::CloseUp)
        effects.add(COMMON, {"F_dazhaoguangxian", "F_dazhaoguangxian_0"});
    else if (skill.style == Skill::Style::Flash)
        effects.add(COMMON, {CAST});
    effects.add(SKILLS, {skill.hitEff});
    if (action.isCombo()) addCombo(effects, action);
}

static std::set<std::string> effectsOf(const FightReport& report) {
    Effects effects;
    // The first three are the lights that FightEmbattleRole::setState() plays from the same
    // folder; the names must agree in both places.
    effects.add(COMMON, {"F_zhenxingfangshou", "F_zhenxingjingong", "F_zhenxingjingong_start_hong",
                         "effect_chufa_buff_a", "effect_chufa_buff_b_green", "effect_chufa_buff_b_blue",
                         "effect_chufa_buff_b_gold"});
    for (const Fighter& fighter : report.fighters) effects.add(COMMON, {fighter.getSign()});
    for (const Bout& bout : report.boutReports)
        for (const FightAction& action : bout.actions) addAction(effects, action);
    // Returned as a copy, because the collection itself ends with this function.
    return effects.get();
}

// The seams between the areas of groups, one sheet for each number of them.
static std::set<std::string> seamsOf(const FightReport& report) {
    constexpr size_t MOST = 5;
    std::set<std::string> sheets;
    // Only an ordinary attack on several targets has seams. Two hits ask for fightSeam2, and seven
    // are held at fightSeam5; a single hit asks for none.
    for (const Bout& bout : report.boutReports)
        for (const FightAction& action : bout.actions)
            if (const size_t count = std::min(MOST, action.skillReports.size());
                count > 1 && !action.isCombo() && !action.isPursuit() && !action.skill.heals)
                sheets.insert("ui/fightSeam" + std::to_string(count));
    return sheets;
}

// Fighters with the same figure share one name. The set serves twice: for the pictures to load,
// and for the skeletons to read once they are there.
static std::set<std::string> figuresOf(const FightReport& report) {
    std::set<std::string> names;
    for (const Fighter& fighter : report.fighters)
        if (!fighter.anim.empty()) names.insert(fighter.anim);
    return names;
}

std::vector<PreloadEntry> getPreloadData(const FightReport& report, const std::string& map) {
    std::vector<PreloadEntry> files = {preloadImage(map)};
    for (const char* sheet : SHEETS) files.push_back(preloadSheet(sheet));
    for (const std::string& seam : seamsOf(report)) files.push_back(preloadSheet(seam));
    for (const std::string& effect : effectsOf(report)) files.push_back(preloadAnimation(effect));
    for (const std::string& figure : figuresOf(report))
        files.push_back(preloadImage(MotionFiles::sheetOf(figure)));
    // A missing file has no size.
    std::erase_if(files, [](const PreloadEntry& entry) { return entry.size == 0; });
    // Comes after the missing files are gone, so the mark goes on exactly the entries that are
    // returned.
    for (PreloadEntry& entry : files) entry.needRetain = true;
    // Stable, so files of equal size keep the order in which they were gathered above.
    std::ranges::stable_sort(files, std::greater(), &PreloadEntry::size);
    return files;
}

void FightPreLoader::loadRes(const FightReport& report, const std::string& map) {
    // Gives back what an earlier call took. Once files is overwritten, those entries could no
    // longer be let go.
    releaseResource();
    files = getPreloadData(report, map);
    // Holds its own copy of the names, so it doesn't need the report when the loading ends later
    // on.
    auto finish = [this, figures = figuresOf(report)] {
        // Reads their files, so that no entrance has to wait.
        for (const std::string& figure : figures) SkeletonManager::getSkeletonByName(figure);
        // Set last, so that isReady() doesn't answer yes before the skeletons have been read.
        ready = true;
    };
    session().get<TextureLoader>().loadArmature(files, life.guard(std::move(finish)));
}

void FightPreLoader::releaseResource() {
    ready = false;
    // Ends the guard on the loading callback before the pictures go.
    life.end();
    // Empties files while walking through the old entries. A second call, such as the destructor's
    // after an explicit release, finds nothing to let go twice.
    for (const PreloadEntry& entry : std::exchange(files, {}))
        if (entry.sheet.empty())
            engine().pictures.letGo(entry.imgPath);
        else
            engine().pictures.unloadSheet(entry.sheet);
}
