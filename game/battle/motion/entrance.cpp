/*
 * Clears the stage of figures an action has no use for and brings on those it lacks. enter chooses
 * between a pair, a group and a healer alone; each way starts with clearStage, which leaves in
 * field.attacker and field.defenders the figures that can stay. comeOne then creates what is
 * missing and refreshes the sign, buffs and energy of old and new alike. The attacker speaks last,
 * when the moves of the entrance are over.
 */
#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"
#include "game/common/typewriter.h"

#include <algorithm>

// --- Leaving

// Back into the corner of his side.
static void leave(Battlefield& field, FightRole& figure) {
    const Camp camp = figure.fighter.camp;
    // An entrance still running would pull against the way back, and an attacker who is away may
    // be hidden.
    figure.stopActions();
    figure.setVisible(true);
    figure.run(sequence(together(moveTo(timeRoleBackToEmbattle, field.ground->getCorner(camp)),
                                 fadeOut(timeRoleBackToEmbattle)),
                        removeSelf()));
    // This empties the side's sign, so clearStage has to come before comeOne, or it would take the
    // newcomer's sign away.
    field.signs->hide(camp);
}

// Figures are matched by fighter and not by role. If A has struck B and now B strikes A, old holds
// B and A, stay finds both, and they swap roles without leaving.
void clearStage(Battlefield& field, const Fighter* attacker, const Fighter* target) {
    std::vector<FightRole*> old = std::exchange(field.defenders, {});
    if (field.attacker) old.push_back(std::exchange(field.attacker, nullptr));
    // A group goes with its areas, and nobody stays in the land of a close-up.
    std::erase_if(old, [&](FightRole* figure) {
        if (figure->getParent() == &field.ground->getArea(figure->fighter.camp)) return false;
        figure->isInGroup() ? figure->remove() : leave(field, *figure);
        return true;
    });
    // Takes the figure out of old, so that what remains there at the end has to leave. For a null
    // target it finds nobody.
    auto stay = [&](const Fighter* wanted) -> FightRole* {
        auto found = std::ranges::find(old, wanted, [](FightRole* figure) { return &figure->fighter; });
        if (found == old.end()) return nullptr;
        FightRole* figure = *found;
        old.erase(found);
        return figure;
    };
    field.attacker = stay(attacker);
    if (FightRole* figure = stay(target)) field.defenders = {figure};
    for (FightRole* figure : old) leave(field, *figure);
}

// --- Coming

// Out of the corner, a little too far, and back to the spot.
void come(Battlefield& field, FightRole& figure) {
    const Camp camp = figure.fighter.camp;
    // Too far means towards the middle, so the sign of the offset depends on the side.
    const Vec2 spot = field.ground->getSpot(camp),
               far{camp == Camp::Left ? offXRoleBounceOutFromEmbattle : -offXRoleBounceOutFromEmbattle, 0};
    figure.setPosition(field.ground->getCorner(camp));
    figure.setOpacity(0);
    figure.run(
        sequence(together(moveTo(timeRoleOutFromEmbattle, spot + far), fadeIn(timeRoleOutFromEmbattle)),
                 moveTo(timeRoleBounceOutFromEmbattle, spot)));
}

static bool hasStruck(Battlefield& field, const Fighter& fighter) {
    return field.fight.wxAttackHasDone.contains(fighter.number);
}

// Brings a fighter on his side's stage if he isn't there yet, and says whether he had to come.
static bool comeOne(Battlefield& field, FightRole*& figure, Fighter& fighter) {
    // An attacker of the right side has no mark at the end of a bar that is nearly empty.
    constexpr double NEARLY_EMPTY = 10;
    // The address tells which slot was passed: it matches when the caller hands over
    // field.attacker itself, and not for the local pointer enterPair uses for the target.
    const bool isNew = !figure,
               isMarkedLate = isNew && &figure == &field.attacker && fighter.camp == Camp::Right;
    if (isNew) {
        figure = field.ground->getArea(fighter.camp).add<FightRole>(fighter);
        come(field, *figure);
    }
    field.signs->show(fighter, hasStruck(field, fighter), isNew);
    field.view.refreshBuffs(fighter, fighter.camp, 1);
    field.view.showEnergy(fighter, isMarkedLate ? NEARLY_EMPTY : 0);
    return isNew;
}

static void comeAsGroup(Battlefield& field, const FightAction& action, bool rebounds) {
    constexpr int MOST = 5;
    const Camp camp = action.skillReports[0].target->camp;
    // Eight targets give five figures; the others still count as on stage in enterWithGroup. The
    // side is that of the first target and is taken to hold for all.
    const int count = std::min(MOST, static_cast<int>(action.skillReports.size()));
    field.ground->splitForGroup(camp, count, rebounds);
    field.view.setEnergyVisible(opposite(action.executor->camp), false);
    for (int i = 0; i < count; i++) {
        Fighter& fighter = *action.skillReports[static_cast<size_t>(i)].target;
        auto* figure = field.ground->addGroupArea(camp, count, i).add<FightRole>(fighter, true);
        const Vec2 spot = field.ground->getGroupSpot(camp, count, i);
        // They start on the side away from the attacker and close in towards him.
        const float beside = action.executor->camp == Camp::Left ? offXRoleBounceOutFromEmbattle
                                                                 : -offXRoleBounceOutFromEmbattle;
        figure->setPosition(spot + Vec2{beside, 0});
        figure->setOpacity(0);
        // Takes as long as the moves in come, so one wait serves the attacker and the group.
        figure->run(sequence(fadeIn(timeRoleOutFromEmbattle), moveTo(timeRoleBounceOutFromEmbattle, spot)));
        field.defenders.push_back(figure);
    }
}

// --- Talking

static Script say(Battlefield& field, const FightRole& figure) {
    const Camp camp = figure.fighter.camp;
    const Value line = field.fight.getCurrentStory(camp);
    if (line["content"].text().empty()) co_return;
    const bool isLeft = camp == Camp::Left;
    constexpr Vec2 BESIDE{150, 160}, LABEL{99, 71};
    constexpr Size LABEL_SIZE{141, 126};
    auto* bubble = field.overlay->add<Node>();
    auto* picture = bubble->add<Sprite>("#fight/zhandou-tu-qipao.png");
    const Size size = picture->getSize();
    picture->setFlipped(!isLeft);
    picture->setPosition(size.width / 2, size.height / 2);
    bubble->setSize(size);
    bubble->setAnchor(isLeft ? 0 : 1, 0.5f);
    bubble->setPosition(figure.getPosition() + Vec2{isLeft ? BESIDE.x : -BESIDE.x, BESIDE.y});
    auto* label = bubble->add<Text>("", TextStyle{.size = 18});
    label->setColor({0, 0, 0});
    label->setSize(LABEL_SIZE);
    label->setAnchor(0, 0);
    // Mirrored for the right side: in a bubble 300 wide the label starts at 300 - 99 - 141 = 60,
    // which leaves 99 free at its right.
    label->setPosition(isLeft ? LABEL.x : size.width - LABEL.x - LABEL_SIZE.width, LABEL.y);
    auto& typewriter = model<Typewriter>();
    typewriter.showContentController(*label, line["content"].text());
    co_await until([&typewriter] { return !typewriter.isShowContent(); });
    bubble->remove();
}

// --- The entrance

Script enterPair(Battlefield& field, Fighter& attacker, Fighter* target, bool rebounds) {
    clearStage(field, &attacker, target);
    field.ground->splitInTwo();
    field.view.setOnStage({&attacker});
    bool isNew = comeOne(field, field.attacker, attacker);
    // The ground bounces if everyone has to come; one figure that stayed is enough to prevent it.
    rebounds &= isNew;
    if (target) {
        field.view.setOnStage({&attacker, target});
        FightRole* figure = field.defenders.empty() ? nullptr : field.defenders[0];
        const bool isTargetNew = comeOne(field, figure, *target);
        field.defenders = {figure};
        rebounds &= isTargetNew;
        // With both on one side, the call below is the one bounce for it.
        if (rebounds && target->camp != attacker.camp) field.ground->bounce(target->camp);
        isNew |= isTargetNew;
    }
    if (rebounds) field.ground->bounce(attacker.camp);
    // When both were there already, the action goes on without a pause.
    if (isNew) co_await (timeRoleOutFromEmbattle + timeRoleBounceOutFromEmbattle);
}

static Script enterWithGroup(Battlefield& field, const FightAction& action) {
    clearStage(field, action.executor, nullptr);
    std::vector<const Fighter*> onStage = {action.executor};
    for (const Hit& hit : action.skillReports) onStage.push_back(hit.target);
    field.view.setOnStage(std::move(onStage));
    // Has to be asked before comeOne fills the slot.
    const bool rebounds = !field.attacker;
    comeAsGroup(field, action, rebounds);
    comeOne(field, field.attacker, *action.executor);
    if (rebounds) field.ground->bounce(action.executor->camp);
    // Waits even if the attacker stayed, since the group is always made anew.
    co_await (timeRoleOutFromEmbattle + timeRoleBounceOutFromEmbattle);
}

Script enter(Battlefield& field, const FightAction& action) {
    // A combo has several reports too, but they all strike one target, so it enters as a pair.
    // Unless it heals, an action needs at least one report here.
    const bool isGroup = action.skillReports.size() > 1 && !action.isCombo();
    if (action.skill.heals)
        co_await enterPair(field, *action.executor, nullptr);
    else if (isGroup)
        co_await enterWithGroup(field, action);
    else
        co_await enterPair(field, *action.executor, action.skillReports[0].target);
    co_await say(field, *field.attacker);
}
