/*
 * Puts the battle on the screen: the frame with both sides' bars, the formations, the field with
 * its figures, and the buttons for speed and skipping. play() brings the round number and the
 * formation up to date and then leaves the action to the Battlefield. What happens there comes
 * back through calls such as calculateSingleHP(), setOnStage() and showEnergy(). A hit or new
 * energy is written into the battle's data first, and the widgets are then refreshed from it. Once
 * isOver is set, the buttons do nothing and the opening door starts nothing.
 */
#include "game/battle/fight_view.h"

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/text.h"
#include "game/account/model_user.h"
#include "game/battle/daily_score.h"
#include "game/battle/fight_buff_item.h"
#include "game/battle/fight_progress_bar.h"
#include "game/battle/hit_number.h"
#include "game/battle/motion/battlefield.h"
#include "game/battle/tuning.h"
#include "game/common/town_music.h"
#include "game/items/model_prop.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/stage/loading_view.h"

#include <utility>

static constexpr int SKIP_TICKET = 7124;
static constexpr int SKIP_VIP = 10;
// Who may speed a battle up: to the second step, and to the third.
static constexpr int LEVEL_SPEED_2 = 10, LEVEL_SPEED_3 = 38, VIP_SPEED_3 = 4;

FightView::FightView(Value given) : BaseView(moduleName, std::move(given)) {
    // The pictures of the frame, of the areas, of the seams between them, and of what moves.
    for (const char* sheet : {"fight0", "fight1", "fight2", "fight3"}) loadSheet(sheet);
    manners.inBattle = true;
    loadLayout("fight");
    const Size screen = engine().stage.getSize();
    setSize({screen.width, CONFIG_SCREEN_ORIGINAL_HEIGHT});
    // The view keeps its designed height and stands in the middle: a screen 100 higher moves it by
    // 50.
    setPosition(0, (screen.height - CONFIG_SCREEN_ORIGINAL_HEIGHT) / 2);
    field = add<Battlefield>(*this);
    layerAnim = add<Node>();
    // Both lie behind the layout, so the frame covers the figures and the flying numbers.
    for (Node* layer : {static_cast<Node*>(field), layerAnim}) {
        layer->setSize(getSize());
        layer->setOrder(-1);
    }
    // The layout stands in the middle; what belongs to the edges goes there.
    getLayout().setPosition((screen.width - getLayout().getSize().width) / 2, 0);
    // Needs the layout in its place, because makeSide() reads the free edge from its position.
    // initEmbattle() in turn needs the formations stored here.
    sides = {makeSide(Camp::Left), makeSide(Camp::Right)};
    initEmbattle();
    updateDailyChallengeInfo();
    setHandle("btnSpeed", [this] { changeSpeed(); });
    setHandle("btnSkip", [this] { skip(); });
    initSkip();
}

// --- The frame

FightView::Side FightView::makeSide(Camp camp) {
    const bool isLeft = camp == Camp::Left;
    const std::string side = isLeft ? "Left" : "Right", letter = isLeft ? "L" : "R";
    Widget &top = getWidget("layerTop" + side), &formation = getWidget("layerEmbattle" + side);
    // The free room on each side of the layout. With 100 there, the left panels move by -100 and
    // the right ones by 100; the bars grow by 100 and shift 50 back inwards.
    const float edge = getLayout().getPosition().x, outwards = isLeft ? -edge : edge;
    for (Widget* panel : {&top, &formation, &getWidget("stage" + side)})
        panel->setPosition(panel->getPosition() + Vec2{outwards, 0});
    // The bar takes the room that this leaves.
    for (Widget* panel : {&getWidget("imgHPT" + letter), &getWidget("total" + side)}) {
        panel->setSize({panel->getSize().width + edge, panel->getSize().height});
        panel->setPosition(panel->getPosition() - Vec2{outwards / 2, 0});
    }
    Widget& track = getWidget("total" + side);
    constexpr float RIM = 4;
    // Built after the track has been widened, since the bar takes its width from it, less a rim at
    // both ends.
    auto* total = track.add<FightProgressBar>(track.getSize().width - 2 * RIM, camp);
    total->setPosition(RIM, track.getSize().height / 2);

    const Officer& officer = fight.data.officers[camp];
    getWidget<Text>("labelNameT" + letter).setText(officer.name);
    showHead(getWidget("head" + side), officer.icon, isLeft);

    Side made{.total = total,
              .formation = &formation,
              .hp = &getWidget<Bar>("progressHPB" + letter),
              .mp = &getWidget<Bar>("progressMPB" + letter),
              .hpLabel = &getWidget<Text>("labelHPB" + letter),
              .mpFlag = &getWidget("flagMPB" + letter)};
    // The right side's bars fill from the right.
    if (!isLeft)
        for (Bar* bar : {made.hp, made.mp}) bar->setScale(-1, 1);
    return made;
}

// The upper part of a head, as large as its frame. Without a picture of that name there is none.
void FightView::showHead(Widget& frame, const std::string& icon, bool looksRight) {
    Frame head = engine().pictures.find(icon).square();
    if (!head.texture) return;
    // Cuts the square head to the frame's proportions, so that it isn't squeezed. For a frame of
    // 80 by 60, a head of 160 loses 160 * (1 - 0.75) = 40 and keeps 120 in height.
    const float cut = head.rect.height * (1 - frame.getSize().height / frame.getSize().width);
    head.rect.height -= cut;
    auto* portrait = frame.add<Sprite>(head);
    portrait->setSize(frame.getSize());
    portrait->setPosition(frame.getSize().width / 2, frame.getSize().height / 2);
    portrait->setFlipped(looksRight);
}

void FightView::initEmbattle() {
    // Where the positions stand in the left formation; the right one mirrors it.
    constexpr float COLUMNS[] = {128, 68, 8}, ROWS[] = {165, 86, 7}, WIDTH = 192;
    for (const Fighter& fighter : fight.data.fighters) {
        auto* role = sides[fighter.camp].formation->add<FightEmbattleRole>(fighter);
        // Position 5 stands in column 1 and row 1, at 68, 86. Position 1 stands at 128 on the
        // left; on the right, with a role 56 wide, at 192 - 128 - 56 = 8.
        const float x = COLUMNS[(fighter.position - 1) / 3];
        const float mirrored = WIDTH - x - role->getSize().width;
        role->setPosition(fighter.camp == Camp::Left ? x : mirrored, ROWS[(fighter.position - 1) % 3]);
        // The fighter's address is the key, so the fighters must stay where they are in the
        // battle's data. Later lookups use the result unchecked and rely on each fighter having
        // his role here.
        rolesInEmbattle[&fighter] = role;
    }
}

void FightView::updateEmbattle(const FightAction& action) {
    using State = FightEmbattleRole::State;
    // Idle puts out the lights of the last action. The dead are left alone; it is refresh() that
    // brings them back.
    for (auto& [fighter, role] : rolesInEmbattle)
        if (role->getState() != State::Dead) role->setState(State::Idle);
    rolesInEmbattle[action.executor]->setState(State::Attacker);
    // Comes after the attacker, so one who is among his own targets ends as Defender.
    for (const Hit& hit : action.skillReports)
        if (!hit.target->isDead()) rolesInEmbattle[hit.target]->setState(State::Defender);
}

void FightView::updateRoundInfo() {
    auto& round = getWidget<Text>("imgRound");
    const std::string number = std::to_string(fight.boutIndex);
    // Called for each action, but a round has several; without this the number would jump in anew
    // each time.
    if (round.getText() == number) return;
    round.setText(number);
    round.setVisible(true);
    round.setOpacity(0);
    round.setScale(0.2f);
    round.stopActions();
    round.run(sequence(together(fadeIn(0.5), scaleTo(0.5, 1.3f)), scaleTo(0.1, 1)));
}

void FightView::updateDailyChallengeInfo() {
    if (fight.data.fightCause != FIGHT_REASON_RICHANGTIAOZHAN) return;
    getWidget("scores").setVisible(true);
    getWidget<Text>("dtypeLabel").setText(model<DailyScore>().getDtypeString());
    getWidget<Text>("dtypeRewardLabel").setText(model<DailyScore>().getDtypeRewardString());
}

// --- Speed and skip

void FightView::changeSpeed() {
    if (isOver) return;
    auto& user = model<ModelUser>();
    const int level = user.getRoleValue("level").integer(), vip = user.getUserValue("vipLv").integer();
    // Steps count from 1. At level 20 without VIP the button leads from 1 to 2, and then back to 1
    // with a message instead of to 3.
    int next = fight.fightSpeedStep + 1;
    if (next > static_cast<int>(std::size(speedForSteps))) {
        next = 1;
        // Back at the first step, players who could neither skip by VIP nor by ticket are told
        // about skipping.
        if (vip < SKIP_VIP && model<ModelProp>().getPropNum(SKIP_TICKET) == 0)
            AlertView::showMessage("VIP10开启战斗跳过");
    } else if (next == 2 && level < LEVEL_SPEED_2) {
        next = 1;
        AlertView::showMessage("等级10开启战斗2倍速");
    } else if (next == 3 && vip < VIP_SPEED_3 && level < LEVEL_SPEED_3) {
        next = 1;
        AlertView::showMessage("VIP4或等级38开启战斗3倍速");
    }
    fight.fightSpeedStep = next;
    setSlowMotion();
}

void FightView::setSlowMotion(float factor) {
    const int step = fight.fightSpeedStep;
    getWidget("btnSpeed").setPicture("#fight/zhandou-tu-kuaijin" + std::to_string(step) + ".png");
    // The factor multiplies the chosen step's speed instead of replacing it, so slow motion keeps
    // its proportion at each step. The table counts from 0, the steps from 1.
    engine().stage.setTimeScale(speedForSteps[step - 1] * factor);
}

void FightView::initSkip() {
    const bool isFree = model<ModelUser>().getUserValue("vipLv").integer() >= SKIP_VIP || fight.canSkip();
    // Tickets count only when skipping isn't free already, so nobody spends one without need.
    isTicketSkip = !isFree && model<ModelProp>().getPropNum(SKIP_TICKET) > 0;
    getWidget("btnSkip").setVisible(isFree || isTicketSkip);
}

void FightView::skip() {
    if (isOver) return;
    if (isTicketSkip) model<ModelProp>().useSomething_REQ(SKIP_TICKET);
    // The battle is halted before onSkip is told, so no script of the view or the field goes on
    // beneath what follows.
    onFightEndWithoutResultShow();
    if (onSkip) onSkip();
}

// --- Playing

void FightView::initFightInfo(std::function<void()> ready) {
    // An instance that is already there would keep its own settings, so it is replaced by one made
    // without the hint.
    LoadingView::destroyInstance();
    auto door = LoadingView::getInstance(Record{{"noHint", true}});
    // The door becomes a child of this view, and the view itself may be shifted. Taking its
    // position away leaves the door where it stood on the screen.
    door->setPosition(door->getPosition() - getPosition());
    addChild(door);
    // He may have skipped the battle before the door stood open.
    door->hide([this, ready = std::move(ready)] {
        if (!isOver) ready();
    });
}

Script FightView::play(const FightAction& action) {
    // Round and formation come first, so the attacker and his targets are lit before the field's
    // script begins.
    updateRoundInfo();
    updateEmbattle(action);
    return field->play(action);
}

void FightView::onFightEndWithoutResultShow() {
    end();
    stopActions();
    field->stop();
}

void FightView::onEnter() {
    BaseView::onEnter();
    setSlowMotion();
    // One of two pieces, when the player wants music.
    if (!engine().audio->isMusicOn()) return;
    // Remembered before the battle's piece starts, as onCleanup() goes back to it.
    musicBefore = engine().audio->getMusic();
    fightMusicName = "res/sound/battle/battle_pvp" + std::to_string(randomWhole(1, 2)) + ".mp3";
    engine().audio->setMusicVolume(1);
    engine().audio->playMusic(fightMusicName);
}

void FightView::onCleanup() {
    BaseView::onCleanup();
    // The former music returns first, and then the battle's piece is unloaded. Its name is empty
    // when music was off on entering, and there is nothing to unload.
    returnToMusic(musicBefore);
    if (!fightMusicName.empty()) engine().audio->unload(fightMusicName);
}

void FightView::setInterfaceVisible(bool on) {
    // A fade that still runs would go on changing the opacity, and a finished one may have left
    // the layout dark. Both are undone before it is shown or hidden.
    darkening.stop();
    getLayout().setOpacity(255);
    getLayout().setVisible(on);
}

void FightView::setInterfaceDark(bool on, double seconds) {
    constexpr float DARK = 55;
    // Ends the former fade, so that two of them don't pull at the same opacity.
    darkening.stop();
    darkening = getLayout().run(fadeTo(seconds, on ? DARK : 255));
}

// --- What the field reports

void FightView::calculateSingleHP(const Hit& hit, Node* figure, std::vector<MovingNumber>* group) {
    // The hit must reach the data first: the total, the role and the stage bar below all read
    // their values from there.
    fight.hurt(hit);
    sides[hit.target->camp].total->refresh();
    rolesInEmbattle[hit.target]->refresh();
    refreshStage();
    updateDailyChallengeInfo();
    // Without a figure there is no place for a number; the bars have been brought up to date all
    // the same.
    if (!figure) return;
    auto number = popNum(hit, fight.curAction && fight.curAction->skill.heals);
    if (!number) return;
    constexpr Vec2 BELOW{0, -200}, BESIDE{62, 180};
    // Beside a figure means outwards, 62 to the left for the left side and 62 to the right for the
    // other. Numbers of a group start 200 below their figures instead.
    const Vec2 beside = hit.target->camp == Camp::Left ? Vec2{-BESIDE.x, BESIDE.y} : BESIDE;
    const Vec2 at = figure->getPosition() + (group ? BELOW : beside);
    layerAnim->addChild(number);
    // The number of his last hit makes room. A wave on a group begins with all of them gone.
    Node* last = std::exchange(lastNumbers[hit.target], number.get()).get();
    // In a wave the old number goes at once; otherwise it drops its own motion and fades within a
    // tenth of a second.
    if (last && group) {
        last->remove();
    } else if (last) {
        last->stopActions();
        last->run(sequence(fadeOut(0.1), removeSelf()));
    }
    // Below the bars. A single number keeps clear of the elements' signs; those of a group, which has none,
    // stand close together.
    constexpr float BARS = 96, SCORES = 28, SIGN = 144;
    // In a view of 1000 by 640 with scores shown, a single number may move from 144 on, within 712
    // by 516. A group's may use the whole width.
    const float edge = group ? 0 : SIGN, above = BARS + (getWidget("scores").isVisible() ? SCORES : 0);
    // The figure's position belongs to its parent. It goes by way of the screen into the
    // coordinates of layerAnim, where the number lives.
    doDamageEffect(*number, layerAnim->fromScreen(figure->getParent()->toScreen()(at)),
                   {edge, 0, getSize().width - 2 * edge, getSize().height - above},
                   hit.effectType == Hit::Kind::Crit, group);
}

void FightView::setOnStage(std::vector<const Fighter*> fighters) {
    onStage = std::move(fighters);
    refreshStage();
}

void FightView::refreshStage() {
    for (Camp camp : {Camp::Left, Camp::Right}) {
        // Sums up those on stage, unlike the bar at the top, which covers the whole side. Two
        // fighters with 300 of 500 and 100 of 500 show 40 percent.
        double now = 0, most = 0;
        for (const Fighter* fighter : onStage)
            if (fighter->camp == camp) now += fighter->initHp, most += fighter->maxHp;
        // Nobody of that side is seen.
        sides[camp].hpLabel->setText(most > 0 ? numberToString(now) + "/" + numberToString(most) : "");
        sides[camp].hp->setPercent(most > 0 ? static_cast<float>(now * 100 / most) : 0);
    }
}

void FightView::updateFighterMP() {
    // Not each action brings a new value for rage. Without one the executor keeps what he has.
    if (!fight.curAction || !fight.curAction->power) return;
    // The report gives the new amount itself, not a change, so it replaces the old one.
    fight.curAction->executor->power = *fight.curAction->power;
    showEnergy(*fight.curAction->executor);
}

void FightView::showEnergy(const Fighter& fighter, double least) {
    rolesInEmbattle[&fighter]->refresh();
    const Side& side = sides[fighter.camp];
    // Set before the light is placed, because its position is worked out from the bar's
    // percentage.
    side.mp->setPercent(static_cast<float>(fighter.power));
    // A light stands where the bar ends.
    const float width = side.mp->getSize().width, reached = (side.mp->getPercent() / 100 - 0.5f) * width;
    const Vec2 middle = side.mp->getPosition();
    side.mpFlag->setPosition(middle.x + (fighter.camp == Camp::Left ? reached : -reached), middle.y);
    // Stays hidden with its bar, so that a change of rage doesn't bring the light back after
    // setEnergyVisible() has hidden both.
    side.mpFlag->setVisible(fighter.power > least && side.mp->isVisible());
}

void FightView::setEnergyVisible(Camp camp, bool on) {
    sides[camp].mp->setVisible(on);
    // An empty bar comes back without its light.
    sides[camp].mpFlag->setVisible(on && sides[camp].mp->getPercent() > 0);
}

void FightView::showHealing(const Fighter& fighter, double amount) {
    rolesInEmbattle[&fighter]->doJiaXueEffect(amount);
}

void FightView::refreshBuffs(const Fighter& fighter, Camp camp, int step) {
    constexpr float EDGE = 82, TOP = 448, GAP = 75;
    // Below them stands the formation.
    constexpr size_t ROWS = 3;
    auto& cells = sides[camp].buffs;
    const auto buffs = fight.getBuffByTargetId(fighter, step);
    // Makes just the cells that are lacking; those from earlier calls are used again. Buff number
    // 5 has i = 4, which is column 1 and row 1: 157 from the side's edge, at height 373.
    for (size_t i = cells.size(); i < buffs.size(); i++) {
        const float inside = EDGE + static_cast<float>(i / ROWS) * GAP;
        cells.push_back(field->buffs->add<FightBuffItem>(camp));
        cells.back()->setPosition(camp == Camp::Left ? inside : getSize().width - inside,
                                  TOP - static_cast<float>(i % ROWS) * GAP);
    }
    // Each cell is set anew, and those beyond the last buff get null, so that no expired buff is
    // left in them.
    for (size_t i = 0; i < cells.size(); i++) cells[i]->setConfig(i < buffs.size() ? buffs[i] : nullptr);
}
