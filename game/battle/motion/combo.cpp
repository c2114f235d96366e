#include "engine/base/random.h"
#include "game/battle/fight_view.h"
#include "game/battle/motion/combo_orb.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

#include <algorithm>
#include <cmath>

static constexpr const char *MONSTER_BLOW = "effect_guaiwugongji", *BURSTS = "effect_qiangke_baodian";

// --- The hits

// What the effect of a hit plays: the first ones their own movements, the last one the last, and all between
// them the last but one.
static std::string movementOf(int hit, int hits, int movements) {
    if (hits > movements) hit = hit == hits ? movements : std::clamp(hit, 1, std::max(1, movements - 1));
    return "lianji_" + std::to_string(hit);
}

// The beasts' strike has a rhythm of its own: the blow falls in the middle of each beat, and stands still
// there.
static double beatOf(int hits) {
    return hits == 1 ? timeDuration / 2 : (timeDuration - timeDuration / hits) / hits;
}

// One strike lasts for the whole combo, and drags fading images of itself along.
static Weak<FrameAnimation> startMonsterBlow(Battlefield& field, const Skill& skill) {
    constexpr int IMAGES = 4;
    constexpr double FRAME = 1. / 30;
    FightRole& target = *field.defenders[0];
    Node& area = *target.getParent();
    auto play = [&field, &skill, &area, at = target.getHitPosition(), camp = target.fighter.camp] {
        return field.playBlow(skill, camp, area, at, MONSTER_BLOW);
    };
    for (int i = 1; i < IMAGES; i++)
        area.after(i * FRAME, [play, i] {
            auto image = play();
            image->setTimeScale(timeScaleAnimation);
            image->setOpacity(255 - 255.f * static_cast<float>(i) / IMAGES);
        });
    auto blow = play();
    blow->setTimeScale(2 * timeScaleAnimation);
    return blow;
}

// The state in which the new buffs leave the target.
static BuffType stateAfter(const FightAction& action, const Fighter& target) {
    for (const Buff& buff : action.newlyEffects)
        if (buff.target == &target)
            for (BuffType state : {BuffType::Baoyi, BuffType::Shihua, BuffType::Zhuoshao, BuffType::Bingdong})
                if (buff.effectTypeId == state) return state;
    return BuffType::None;
}

// A pursuit finds him in that state, without his having found his feet.
static bool isHeld(const Battlefield& field, const FightAction& action, int hit) {
    return hit == static_cast<int>(action.skillReports.size()) && field.fight.isPursuitNext() &&
           stateAfter(action, field.defenders[0]->fighter) != BuffType::None;
}

// The first hit takes its time, and each that follows is faster, but for the last.
static float speedOf(const Battlefield& field, const FightAction& action, int hit, float usual, float step) {
    if (hit == 1) return 0.8f;
    const bool isLast = hit == static_cast<int>(action.skillReports.size()) && !isHeld(field, action, hit);
    return isLast ? usual : usual + static_cast<float>(hit - 2) * step;
}

// Begins a hit of the combo, of which so many are shown. The blow of the one before may go on.
static void startBlow(Battlefield& field, const FightAction& action, Weak<FrameAnimation>& blow, int hit,
                      int shown, int shownOfAll) {
    FightRole& target = *field.defenders[0];
    const std::string& name = action.skill.hitEff;
    if (name == BURSTS) {
        const Vec2 beside{static_cast<float>(randomWhole(-100, 100)),
                          static_cast<float>(randomWhole(-100, 100))};
        blow = field.playEffect(*target.getParent(), "fight/" + name, name, target.getHitPosition() + beside);
        blow->setScale(static_cast<float>(randomWhole(50, 100)) / 100);
        blow->setTimeScale(timeScaleAnimation);
    } else if (name == MONSTER_BLOW) {
        if (blow)
            blow->setTimeScale(timeScaleAnimation);
        else
            blow = startMonsterBlow(field, action.skill);
    } else if ((blow = field.playBlow(action.skill, target))) {
        blow->playOnce(movementOf(shown, shownOfAll, blow->getMovementCount()));
        blow->setTimeScale(speedOf(field, action, hit, timeScaleAnimation, 0.05f));
    }
}

// The hits follow each other when their effects have played, or in a rhythm of their own.
static Script endBlow(Battlefield& field, const FightAction& action, Weak<FrameAnimation> blow, int shown,
                      int shownOfAll) {
    FightRole& target = *field.defenders[0];
    if (action.skill.hitEff == BURSTS) {
        co_await timeLumeiSpecialHitGap;
    } else if (action.skill.hitEff == MONSTER_BLOW) {
        field.playEffect(*target.getParent(), "fight/effect_guaiwugongji_baodian",
                         "effect_guaiwugongji_baodian", target.getHitPosition());
        target.setTimeScale(0);
        if (blow) blow->pause();
        co_await std::max(0.1, timeDurationBaodian - (shownOfAll - shown) * 0.06);
        target.setTimeScale(speedOf(field, action, shown - action.comboMaxLast, timeScaleFightRole, 0.04f));
        if (blow) blow->resume();
        co_await (beatOf(shownOfAll) / 2);
    } else {
        co_await gone(blow);
    }
}

// What a hit does to its target.
static void applyHit(Battlefield& field, const FightAction& action, int hit) {
    const Hit& report = action.skillReports[static_cast<size_t>(hit - 1)];
    FightRole& target = *field.defenders[0];
    const int count = static_cast<int>(action.skillReports.size());
    const bool endsWell = hit == count && !isHeld(field, action, hit);
    field.ground->rushSpeed = deltaComboX + static_cast<float>(hit - 1) * 8;
    target.setTimeScale(speedOf(field, action, hit, timeScaleFightRole, 0.04f));
    if (hit == 1)
        target.flinch(endsWell ? FightRole::Flinch::Only : FightRole::Flinch::First);
    else
        target.flinch(endsWell ? FightRole::Flinch::Last : FightRole::Flinch::Next);
    target.flash();
    target.throwBack(static_cast<float>(30 + 10 * hit));
    target.showCombo(hit + action.comboMaxLast);
    field.playSound(action.skill.hitEffSound);
    field.shake(hit == count ? Battlefield::Shaking::Group : Battlefield::Shaking::Blow);
    field.view.calculateSingleHP(report, &target);
}

// --- What bursts afterwards

using Orbs = std::vector<FightComboEffectEx*>;

// An extra value floats around the target, as one orb or two. Without a picture it counts all the same.
static void addOrbs(Battlefield& field, const Skill& skill, const Hit& hit, Orbs& orbs) {
    const double share = std::round(std::abs(0.22 * hit.effectValue)), extra = std::abs(hit.extraValue);
    const int count = extra > share ? 2 : extra == share ? 1 : 0;
    for (int i = 0; i < count; i++) {
        FightRole& target = *field.defenders[0];
        auto* orb = target.add<FightComboEffectEx>(
            skill, Hit{.target = hit.target, .effectValue = hit.extraValue / count});
        const Size box = target.getSize();
        orb->setPosition(box.width / 2, box.height / 2);
        const float x = static_cast<float>(randomWhole(15, 85)) / 100,
                    y = static_cast<float>(randomWhole(25, 80)) / 100;
        orb->run(moveTo(0.5, {box.width * x, box.height * y}));
        orbs.push_back(orb);
    }
}

static Script burstOrbs(Battlefield& field, Orbs orbs) {
    Weak<FrameAnimation> burst;
    while (!orbs.empty()) {
        co_await (effectExShake.duration + 0.01);
        FightRole& target = *field.defenders[0];
        FightComboEffectEx* orb = orbs.back();
        orbs.pop_back();
        field.view.calculateSingleHP(orb->value, &target);
        field.shake(Battlefield::Shaking::Extra);
        target.playHitAnimation();
        target.flash();
        burst = orb->explode(field);
    }
    co_await gone(burst);
}

// One great movement ends the combo; the values fall while it plays, and what is left with its end.
static Script playFinish(Battlefield& field, const Skill& skill, std::vector<Hit> values) {
    constexpr double FIRST = 1.2, NEXT = 0.2;
    FightRole& target = *field.defenders[0];
    auto storm = field.playEffect(*field.effects, "fight/comboEx/" + skill.comboEx, skill.comboEx,
                                  target.getHitPosition());
    for (double passed = 0; storm; passed += NEXT) {
        co_await NEXT;
        if (!storm) break;
        target.flinch(FightRole::Flinch::Next);
        target.throwBack(24);
        if (passed + NEXT < FIRST || values.empty()) continue;
        field.view.calculateSingleHP(values.back(), &target);
        field.shake(Battlefield::Shaking::Extra);
        target.flash();
        values.pop_back();
    }
    target.playHitAnimation();
    if (values.empty()) co_return;
    Hit rest = values.back();
    rest.effectValue = 0;
    for (const Hit& value : values) rest.effectValue += value.effectValue;
    field.view.calculateSingleHP(rest, &target);
}

// --- The combo

Script combo(Battlefield& field, const FightAction& action) {
    FightRole& target = *field.defenders[0];
    const int hits = static_cast<int>(action.skillReports.size());
    field.ground->rush(action.executor->camp, target.fighter.camp, action.isPursuit());
    Orbs orbs;
    std::vector<Hit> values;
    Weak<FrameAnimation> blow;
    int hit = 0;
    // Also whom the first one fells is struck twice.
    while (hit < hits && (hit < 2 || !target.fighter.isDead())) {
        const Hit& report = action.skillReports[static_cast<size_t>(hit)];
        hit++;
        const int shown = hit + action.comboMaxLast, shownOfAll = hits + action.comboMaxLast;
        startBlow(field, action, blow, hit, shown, shownOfAll);
        if (action.skill.hitEff == MONSTER_BLOW) co_await (beatOf(shownOfAll) / 2);
        applyHit(field, action, hit);
        if (hit == hits) {
            field.sendBack(timeDelayAfterCombo * (1 - (hit - 1) * 0.05));
            co_await field.holdBreath(0.12);
        }
        if (report.extraValue != 0 && !target.fighter.isDead()) {
            if (action.skill.comboFinishes)
                values.push_back({.target = report.target, .effectValue = report.extraValue});
            else
                addOrbs(field, action.skill, report, orbs);
        }
        co_await endBlow(field, action, blow, shown, shownOfAll);
    }
    // Nobody sees the rest, but it counts.
    for (; hit < hits; hit++)
        field.view.calculateSingleHP(action.skillReports[static_cast<size_t>(hit)], nullptr);

    if (target.fighter.isDead()) {
        for (FightComboEffectEx* orb : orbs) orb->remove();
    } else {
        if (!orbs.empty()) co_await burstOrbs(field, std::move(orbs));
        if (!values.empty()) co_await playFinish(field, action.skill, std::move(values));
        const BuffType state = stateAfter(action, target.fighter);
        if (state != BuffType::None && !target.fighter.isDead()) co_await befall(field, target, state);
    }
    field.ground->stopRush();
    if (!field.fight.isPursuitNext()) target.clearComboState();
}
