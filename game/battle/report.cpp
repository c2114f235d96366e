/*
 * Turns the server's push into the structs that the battle is played from. The fighters are read
 * and sorted first, because hits, buffs and actions then point into that vector and would dangle
 * or change their man if it grew or were reordered. Each action is read whole, perhaps turned into
 * a combo, and only then stored, since a pursuit counts on from the action stored before it.
 * Records that name no known fighter are dropped, so later code finds no null executor or target.
 */
#include "game/battle/report.h"

#include "engine/base/random.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>
#include <numeric>

// A befall effect by which the executor's element overcomes the target's.
static constexpr int effectTypeIdWXDamage = 1101;
static constexpr int HARM_TYPE_HEALING = 2;
static constexpr int COMBO_FINISHES = 1;
// A single energy blow becomes a combo of so many hits.
static constexpr int FEWEST_HITS = 2, MOST_HITS = 5;

std::string Fighter::getSign() const {
    static constexpr const char* wxAnim[] = {
        "", "effect_Gold", "effect_wood", "effect_water", "effect_fire", "effect_Earth"};
    // The bounds keep a category from the table, whatever it is, inside the array.
    return category >= 1 && category <= 5 ? wxAnim[category] : "";
}

// The sum starts from the hit's own value: -100 with elements of -5 and -10 gives -115.
double Hit::total() const {
    return std::accumulate(fiveValue.begin(), fiveValue.end(), effectValue);
}

// Each part but the last is drawn from what is left, and the last takes the rest, so the sum holds
// despite the rounding. For 100 in 3 parts the first lies between 33 and 66; if it is 50, the
// second lies between 16 and 33; if that is 20, the last is 30. Small totals give zeros: 1 in 5
// parts is 0, 0, 0, 0, 1.
std::vector<double> randomFromTotal(int count, double total) {
    std::vector<double> parts;
    double left = total;
    for (int i = 1; i < count; i++) {
        // Between one and two equal shares.
        constexpr int FINE = 1'000'000;
        const double least = std::floor(left / count), most = std::floor(2 * left / count);
        // The random fraction stays below 1, so the + 1 makes the upper bound reachable but never
        // passed: from 33 to 66 at one half, 34 * 0.5 = 17 gives 50.
        parts.push_back(least + std::floor((most - least + 1) * randomWhole(0, FINE - 1) / FINE));
        left -= parts.back();
    }
    parts.push_back(left);
    return parts;
}

// Divides the absolute value and puts the sign back on each part, so damage and healing are cut
// alike: -100 may become -50, -20, -30. Everything else is copied into every part, extraValue too,
// which is why turnIntoCombo() clears it beforehand.
std::vector<Hit> split(const Hit& hit, int parts) {
    if (hit.effectType == Hit::Kind::Dodge) return {hit};
    std::vector<Hit> hits;
    for (double part : randomFromTotal(parts, std::abs(hit.effectValue))) {
        Hit& next = hits.emplace_back(hit);
        next.effectValue = std::copysign(part, hit.effectValue);
        // The new part is already counted here, so the first keeps the elements and total() over
        // all parts still equals that of the whole hit.
        if (hits.size() > 1) next.fiveValue.clear();
    }
    return hits;
}

// --- Reading

static Value characterOf(int baseId) {
    // The partners are asked first; an id found in both tables is a partner.
    const Value partner = TableMetaHelper::getRow(DIC_BASE_PARTNER, baseId);
    return partner.isNothing() ? TableMetaHelper::getRow(DIC_BASE_NPC, baseId) : partner;
}

static Fighter readFighter(const Value& record) {
    Fighter fighter;
    fighter.number = record["number"].id();
    fighter.camp = record["camp"] == 2 ? Camp::Right : Camp::Left;
    fighter.position = std::clamp(record["position"].integer(), 1, 9);
    fighter.baseMemberId = record["baseMemberId"].integer();
    fighter.name = record["name"].text();
    // Read before initHp, which it bounds. Not below 0, since std::clamp needs its lower bound to
    // be no greater than its upper one.
    fighter.maxHp = std::max(0., record["maxHp"].number());
    fighter.initHp = std::clamp(record["initHp"].number(), 0., fighter.maxHp);
    fighter.power = record["power"].number();
    fighter.character = characterOf(fighter.baseMemberId);
    fighter.anim = fighter.character["anim"].text();
    fighter.icon = fighter.character["icon"].text();
    fighter.category = fighter.character["category"].integer();
    return fighter;
}

static Officer readOfficer(const Value& record) {
    const int avatar = record["avatar"].integer();
    const Value row =
        record["npc"] == 1 ? characterOf(avatar) : TableMetaHelper::getRow(DIC_HEAD_ICON, avatar);
    const std::string icon = row["icon"].text();
    // Without an icon the path stays empty, rather than naming the bare folder.
    return {record["name"].text(), icon.empty() ? "" : "res/head/" + icon};
}

Skill readSkill(int id) {
    const Value row = TableMetaHelper::getRow(DIC_FIGHT_SKILL, id);
    const std::string staging = row["attEff"].text();
    Skill skill;
    skill.id = id;
    // The underscore is part of the test, so that "10" isn't taken for a kind of "1". "2_2" is
    // both a Flash and in waves.
    if (staging == "1" || staging.starts_with("1_")) skill.style = Skill::Style::CloseUp;
    if (staging == "2" || staging.starts_with("2_")) skill.style = Skill::Style::Flash;
    skill.inWaves = staging == "2_2";
    skill.heals = row["harmType"] == HARM_TYPE_HEALING;
    skill.hitEff = row["hitEff"].text();
    skill.hitEffSound = row["hitEffSound"].text();
    skill.explosionEff = row["explosionEff"].text();
    skill.textImg = row["textImg"].text();
    skill.comboEx = row["comboEx"].text();
    skill.comboExEffect = row["comboExEffect"].text();
    skill.comboExEffectSound = row["comboExEffectSound"].text();
    skill.comboFinishes = row["comboExType"] == COMBO_FINISHES;
    return skill;
}

// The caller has already looked up the target. The kind is cast straight from the server's number,
// so the order of Hit::Kind must stay: 0 Common, 1 Dodge, 2 Crit.
static Hit readHit(const Value& record, Fighter* target) {
    Hit hit{.target = target, .effectValue = record["effectValue"].number()};
    hit.effectType = static_cast<Hit::Kind>(record["effectType"].integer());
    hit.extraValue = record["extraValue"].number();
    for (const Value& value : record["fiveValue"].items()) hit.fiveValue.push_back(value.number());
    return hit;
}

// A blow of energy on one fighter is shown as a combo.
static void turnIntoCombo(FightAction& action) {
    if (!action.skill.inWaves || action.skill.heals || action.skillReports.size() != 1) return;
    Hit whole = action.skillReports[0];
    if (whole.effectType == Hit::Kind::Dodge) return;
    // Every part copies the kind, so a critical blow becomes a run of common hits.
    whole.effectType = Hit::Kind::Common;
    whole.extraValue = 0;
    action.skillReports = split(whole, randomWhole(FEWEST_HITS, MOST_HITS));
    action.actionType = FightAction::Type::Combo;
    // From here on it is staged as an ordinary combo, without flash or waves.
    action.skill.style = Skill::Style::Plain;
    action.skill.inWaves = false;
}

FightReport::FightReport(const Value& push)
    : fightCause(push["fightCause"].integer(-1)),
      endType(push["endType"].integer()),
      start(push["start"].integer()),
      something(push["something"]),
      harmTotals(push["harmTotals"]),
      reportId(push["reportId"].key()),
      officers{readOfficer(push["officers"][0]), readOfficer(push["officers"][1])} {
    for (const Value& record : push["fighters"].items()) fighters.push_back(readFighter(record));
    // Sorted before anybody takes a pointer. Fighters of both sides may share a position; a stable
    // sort leaves these in the order of the push.
    std::ranges::stable_sort(fighters, {}, &Fighter::position);
    auto named = [this](const Value& number) { return getFighterByNumber(number.id()); };
    auto readBuffs = [&](const Value& records) {
        std::vector<Buff> buffs;
        for (const Value& record : records.items())
            if (Fighter* target = named(record["targeterId"]))
                buffs.push_back({.target = target,
                                 .effectId = record["effectId"].integer(),
                                 .effectTypeId = static_cast<BuffType>(record["effectTypeId"].integer()),
                                 .sequence = record["sequence"].integer(),
                                 .effectValue = record["effectValue"]});
        return buffs;
    };

    for (const Value& bout : push["boutReports"].items()) {
        Bout& read = boutReports.emplace_back();
        read.boutIndex = bout["boutIndex"].integer();
        for (const Value& record : bout["actions"].items()) {
            Fighter* executor = named(record["executorId"]);
            // A skipped action leaves no gap: the next one follows the last that was stored.
            if (!executor) continue;
            FightAction action;
            action.actionType = static_cast<FightAction::Type>(record["actionType"].integer());
            action.executor = executor;
            action.skill = readSkill(record["baseSkillId"].integer());
            // The rage stands in the first hit's record and is taken even if that hit's target is
            // unknown. Without hits, power stays unset.
            if (const Value first = record["skillReports"][0]; !first.isNothing())
                action.power = first["power"].number();
            for (const Value& hit : record["skillReports"].items())
                if (Fighter* target = named(hit["targeterId"]))
                    action.skillReports.push_back(readHit(hit, target));
            for (const Value& effect : record["befallEffects"].items())
                if (Fighter* target = named(effect["targeterId"]);
                    target && effect["effectTypeId"] == effectTypeIdWXDamage && !action.elementHit)
                    action.elementHit = Hit{.target = target, .effectValue = effect["effectValue"].number()};
            action.newlyEffects = readBuffs(record["newlyEffects"]);
            action.clearEffects = readBuffs(record["clearEffects"]);
            // Has to come before the action is stored, as the next one asks whether this was a
            // combo and how many hits it had. After a combo of 4 a pursuit starts at 4; if that is
            // a combo of 3, a further pursuit starts at 7. Each bout counts afresh.
            turnIntoCombo(action);
            // A pursuit after a combo counts on.
            if (action.isPursuit() && !read.actions.empty() && read.actions.back().isCombo())
                action.comboMaxLast = read.actions.back().comboMaxLast +
                                      static_cast<int>(read.actions.back().skillReports.size());
            read.actions.push_back(std::move(action));
        }
    }
}

// Gives null for an unknown number. The pointer leads into fighters and outlives a move of the
// report, which hands over the vector's storage, but a copy's actions would still point into the
// old report.
Fighter* FightReport::getFighterByNumber(int64_t number) {
    auto found = std::ranges::find(fighters, number, &Fighter::number);
    return found == fighters.end() ? nullptr : &*found;
}
