/*
 * Shows one point of a normal or elite dungeon and starts fights, sweeps and resets there. The
 * window keeps the point's id and reads its data through now(), so after an event it is enough to
 * run the part that draws what changed: showAttempts(), showTips() or setFirstKill(). Requests go
 * to ModelCopy, and results come back as events or through callbacks tied to the window.
 * isOpenedByStory() and dressButton() are static because the window of hero points uses them too.
 */
#include "game/dungeons/challenge.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/drops.h"
#include "game/dungeons/model_copy.h"
#include "game/dungeons/questions.h"
#include "game/items/fastget_view.h"
#include "game/items/model_award_type.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

static constexpr int SWEEP_TICKET = 7125;
// Beside a name eight have room.
static constexpr double NINE_DIGITS = 1e8;

void Challenge::show(int point) {
    if (const CopyPoint* found = model<ModelCopy>().getCopyPointDataByCopyPointId(point))
        openOverMask(std::make_shared<Challenge>(*found), {.opacity = 200, .popup = true});
}

Challenge::Challenge(const CopyPoint& shown)
    : BaseView(moduleName, Record{{"id", shown.id}}), point(shown.id) {
    loadSheet("dungeon0");
    loadLayout("challenge");
    setHandle("back", [this] { close(); });
    setHandle("btnChallenge", [this] { onChallenge(); });
    setHandle("btnSweep", [this] { sweep("btnSweep", 1); });
    setHandle("btnSweepFive", [this] { sweep("btnSweepFive", 5); });
    // hasRecetNum is read through a copy of the id and so doesn't need the window, while the
    // request uses the window's button and is dropped by the guard once the window is gone.
    setHandle("btnReset", [this] {
        askToResetPoint(
            now().row,
            [id = point] { return model<ModelCopy>().getCopyPointDataByCopyPointId(id)->hasRecetNum; },
            lifetime().guard(
                [this] { model<ModelCopy>().reqRecoverData(point, untilAnswered("btnReset")); }));
    });
    setHandle("btnSeach", [this] { CompetitionRoomBattlePreView::showTeam(now().row["npcTeam"]); });
    setHandle("btnUp", [this] { model<ModelCopy>().reqFightData(now(), now().fame.first.reportKey); });
    setHandle("btnDown", [this] { model<ModelCopy>().reqFightData(now(), now().fame.risk.reportKey); });
    // A sweep, a reset and a change of props all touch what showAttempts() draws: the fights left
    // and the tickets.
    listen({Event::SWEEP_BACK, Event::RECOVER_SUCCESS, Event::NOTIFY_PROP_UPDATE},
           [this] { showAttempts(); });
    listen(Event::COPY_DATA_BACK, [this] {
        showAttempts();
        setFirstKill();
    });
    listen(model<ModelCopy>(), ModelCopy::REFRESH_FIRSTKILL, [this] { setFirstKill(); });
    listen(Event::VIP_LEVEL_UP, [this] { showTips(); });

    dressButton(*this);
    showPoint();
    model<ModelCopy>().reqOverWallData(point);
}

void Challenge::dressButton(BaseView& view) {
    Widget& button = view.getWidget("btnChallenge");
    EffectMgr::playForever(button, "tiaozhanUIanniu_effect");
    auto show = [&button] { display::setBtnEnabled(button, !model<ModelCopy>().isChallenging()); };
    view.listen(model<ModelCopy>(), ModelCopy::CHALLENGE_CHANGED, show);
    // The event tells of changes, so the state at opening has to be set by hand.
    show();
}

// A point never vanishes once it is known.
const CopyPoint& Challenge::now() const {
    return *model<ModelCopy>().getCopyPointDataByCopyPointId(point);
}

// "1-4" is the fourth section of the first chapter.
static std::string titleOf(const std::string& name) {
    const Value parts = splitText(name, '-');
    // A name without a dash is kept whole; "1-4" gives "第1章第4节".
    return parts.size() < 2 ? name : "第" + parts[0].text() + "章第" + parts[1].text() + "节";
}

void Challenge::showPoint() {
    const CopyPoint& shown = now();
    setText("npcName", titleOf(shown.name));
    for (int i = 1; i <= 3; i++) setVisible("star" + std::to_string(i), shown.starNum >= i);
    setText("expendPower", shown.row["power"]);
    const Drops drops = Drops::of(awardSplit(shown.row["outputs"]));
    setText("moneyLabel", drops.coins);
    setText("awardExp", drops.teamExp);
    fillList("awards", drops.things, [](const Value& award) { return PropItem::ofAward(award); });
    showAttempts();
    showTips();
    setFirstKill();
}

void Challenge::showAttempts() {
    const CopyPoint& shown = now();
    // At 0 of 3 fights a normal point is over: the count changes colour, the reset button appears
    // and sweeping goes. A point without a limit is never over, and an elite one offers neither
    // reset nor sweep.
    const bool isElite = ModelCopy::kindOfPoint(point) == DungeonKind::Elite, isLimited = shown.limits > 0,
               isOver = isLimited && shown.fights <= 0;
    setVisible("attempts", isLimited);
    // Held at zero, so a count of -1 still reads "0/3".
    setText("canChanllengeNum",
            std::to_string(std::max(0, shown.fights)) + "/" + std::to_string(shown.limits));
    getWidget("canChanllengeNum").setColor(HEX2RGB(isOver ? color::_ff785f : color::_e5d996));
    setVisible("btnReset", !isElite && isOver);
    const bool canSweep = !isElite && !isOver && shown.starNum >= shown.row["starts"].integer();
    setVisible("btnSweep", canSweep);
    setVisible("btnSweepFive", canSweep);
    const double tickets = model<ModelProp>().getPropNum(SWEEP_TICKET);
    setVisible("tickets", canSweep && tickets > 0);
    setPicture("sweepImg", ModelAwardType::getSmallPicture("2", SWEEP_TICKET));
    setText("sweepNum", "x" + numStringFormat(tickets));
}

static std::string storyNeeded(const CopyPoint& point) {
    return "游戏剧情达到第" + std::to_string(point.story) + "节开启";
}

// An elite point has no tip. Otherwise the first case that fits wins: story not far enough, newest
// point, too few stars, VIP level too low. With viplv 3 a player of level 2 reads "VIP3开启多次扫荡" and
// one of level 3 reads nothing, which is why the constructor listens for VIP_LEVEL_UP.
void Challenge::showTips() {
    const CopyPoint& shown = now();
    auto& dungeons = model<ModelCopy>();
    if (ModelCopy::kindOfPoint(point) == DungeonKind::Elite) return setText("tipsLabel", "");
    const std::string stars = shown.row["starts"].text(), vip = shown.row["viplv"].text();
    const bool hasStars = shown.starNum >= shown.row["starts"].integer(),
               isClosed = !dungeons.isOpenedByStory(shown);
    getWidget("tipsLabel").setColor(HEX2RGB(isClosed ? color::_ed1212 : color::_e5d996));
    if (isClosed)
        setText("tipsLabel", storyNeeded(shown));
    else if (dungeons.get(DungeonKind::Normal).isNewest(point))
        setText("tipsLabel", stars + "星通关开启扫荡功能");
    else if (!hasStars)
        setText("tipsLabel", stars + "星通关开启扫荡");
    else
        setText("tipsLabel",
                model<ModelUser>().getVipLevel() < Value(vip).number() ? "VIP" + vip + "开启多次扫荡" : "");
}

void Challenge::setFirstKill() {
    // There are three states: a first winner shows leftPanel, a known point without one shows
    // labelNobody, and as long as there is neither a name nor isKnown both stay hidden.
    const PointFame& fame = now().fame;
    setVisible("leftPanel", !fame.first.name.empty());
    setVisible("labelNobody", fame.isKnown && fame.first.name.empty());
    auto show = [this](const char* name, const char* combat, const char* row, const char* replay,
                       const FamousFight& fight) {
        setVisible(row, !fight.name.empty());
        // The names come with the map, the fights only now.
        display::setBtnEnabled(getWidget(replay), !fight.reportKey.empty());
        setText(name, fight.name);
        setText(combat, fight.combat > 0 ? "通关战力：" + numStringFormat(fight.combat, NINE_DIGITS) : "");
    };
    show("firstKillName", "battleLabel", "first", "btnUp", fame.first);
    show("crossName", "battleLabelDown", "risk", "btnDown", fame.risk);
}

// Does more than answer: on a refusal it shows a message and raises a guide event. Code that just
// wants to know, as showTips() does, asks the model directly.
bool Challenge::isOpenedByStory(const CopyPoint& point) {
    if (model<ModelCopy>().isOpenedByStory(point)) return true;
    AlertView::showMessage(storyNeeded(point));
    raise(Event::GUIDE_BRANCH_COPY_STORY_LIMITED);
    return false;
}

void Challenge::onChallenge() {
    if (!isOpenedByStory(now())) return;
    // The window stays open after a refusal, so the player can try again. The answer may come when
    // the window has already been closed by hand, hence the guard.
    model<ModelCopy>().reqChallengeData(point, lifetime().guard([this](bool isAccepted) {
        if (isAccepted) close();
    }));
}

void Challenge::sweep(const char* button, int count) {
    // Tickets aren't counted beforehand; they matter after a failure. Five sweeps that fail with 3
    // tickets open FastgetView, while with 5 tickets the cause lies elsewhere and nothing is
    // opened here.
    model<ModelCopy>().reqSweepData(
        point, count, untilAnswered(button, [this, count](bool hasSucceeded) {
            // Where more tickets come from.
            if (!hasSucceeded && model<ModelProp>().getPropNum(SWEEP_TICKET) < count)
                FastgetView::show(TableMetaHelper::getPropData(SWEEP_TICKET), this);
        }));
}
