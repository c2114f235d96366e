/*
 * Draws the arena from the shared ModelCompetitionRoom and turns the player's taps into requests
 * to it. New numbers and opponents don't come back through a request's callback: the model raises
 * news, and the listeners set up in the constructor redraw from its fields. `isBusy` is the state
 * that holds a challenge together: it is set before the request, ends with a refusal or with
 * NEWS_SEEN, and until then the regular asking pauses. Changing the opponents and ending the
 * cooling time borrow the same lock.
 */
#include "game/arena/competition_room_main_view.h"

#include "game/account/model_user.h"
#include "game/arena/arena_rules.h"
#include "game/arena/competition_room_battlefield_view.h"
#include "game/arena/competition_room_helper_view.h"
#include "game/arena/competition_room_rank_view.h"
#include "game/arena/duel.h"
#include "game/arena/model_competition_room.h"
#include "game/arena/opponent_row.h"
#include "game/arena/questions.h"
#include "game/arena/rank_news.h"
#include "game/common/countdown.h"
#include "game/common/keep_looking.h"
#include "game/data/table_meta_helper.h"
#include "game/items/claims.h"
#include "game/session/red_point.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/texture_loader.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/text/texts.h"

static constexpr const char* BACKDROP = "res/scene/jingjichang-beijingtu.jpg";
static constexpr double SAYS_AFTER = 0.8;

static ModelCompetitionRoom& arena() {
    return model<ModelCompetitionRoom>();
}

// Minutes and seconds, however many minutes.
static std::string minutes(double seconds) {
    // Fractions are cut off and hours stay minutes: 3725.9 seconds become 3725, which gives 62
    // minutes and 5 seconds.
    const auto whole = static_cast<long>(seconds);
    return TimeUtil::fillZeros(std::to_string(whole / 60)) + ":" +
           TimeUtil::fillZeros(std::to_string(whole % 60));
}

template <class... Params>
static void say(std::string_view tip, const Params&... params) {
    AlertView::showMessage(formatWithParamsEx(TableMetaHelper::getClientByKey(tip), params...));
}

void CompetitionRoomMainView::show() {
    // Whether there is a view to return to is asked only after loading. A call made while another
    // still loads can so find the view that the other has opened.
    session().get<TextureLoader>().loadArmature(
        {preloadImage(BACKDROP), preloadSheet("ui/CompetitionRoomUI0")}, [] {
            if (!viewsManager().returnTo(moduleName)) createWithMask<CompetitionRoomMainView>();
        });
}

CompetitionRoomMainView::CompetitionRoomMainView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("CompetitionRoomUI0");
    auto* scene = add<Sprite>(BACKDROP);
    loadLayout("CompetitionRoomMain");
    display::cover(*scene, *this);
    Widget& place = getWidget("mRightLayer");
    // The listeners and setBusy() use `row` without a check, so it has to exist before anything
    // can call them.
    row = place.add<OpponentRow>(place.getSize(), [this](const Opponent& opponent) { challenge(opponent); });

    setHandle("btnClose", [this] { close(); });
    setHandle("btnHelp", [] { CompetitionRoomHelperView::show(); });
    setHandle("btnRank", [] { popup<CompetitionRoomRankView>(); });
    setHandle("btnBattlefield", [] { popup<CompetitionRoomBattlefieldView>(); });
    setHandle("btnBattle", [] { goToModule(MODULE_EMBATTLE); });
    setHandle("btnMall", [this] { openShop(); });
    setHandle("btnAddCount", [this] { buyChallenge(); });
    setHandle("btnChangeCells", [this] { changeOpponents(); });

    // changeOpponents() sets `isBusy` for the very request that raises this, so the list is shown
    // without asking for it. A check as in the next listener could drop the new opponents.
    listen(arena(), ModelCompetitionRoom::UPDATE_MATCH_LIST, [this] {
        refresh();
        row->show(arena().getMatches());
    });
    // During a challenge the model may hold the next list already. The numbers follow at once, but
    // the row waits for NEWS_SEEN.
    listen(arena(), ModelCompetitionRoom::ENTER_COMPETITIONROOM, [this] {
        refresh();
        if (!isBusy) row->show(arena().getMatches());
    });
    // Of a better rank he hears after the battle.
    listen(arena(), ModelCompetitionRoom::UPDATE_ARENA_LOCATION, [this](const Value& change) {
        // hasFallen() compares the two ranks alone, so a Duel without a result will do: from 12 to
        // 15 is a fall, from 12 to 8 is not.
        const Duel duel{.before = change["before"].integer(), .now = change["current"].integer()};
        if (duel.hasFallen()) refresh();
    });
    // The lock ends even when the list is still the same. replace() does nothing then, and the old
    // cards need their buttons back.
    listen(arena(), ModelCompetitionRoom::NEWS_SEEN, [this] {
        setBusy(false);
        row->replace(arena().getMatches());
    });
    listen({Event::NOTIFY_RESOURCE_UPDATE, Event::NOTIFY_ROLE_COMBAT_UPDATE, Event::SHOW_RED_CIRCLE},
           [this] { showOwn(); });
    listen(Event::FIGHT_END, [this](const Value& end) { onFightEnd(end); });

    refresh();
    // An earlier answer fills the row at once. Without one it stays empty until
    // ENTER_COMPETITIONROOM.
    if (arena().isEntered) row->show(arena().getMatches());
    // Others move, too, and only who stands where he is listed can be challenged.
    keepLooking(*this, [this] {
        if (!isBusy) arena().getEnter_REQ();
    });
}

// --- Where the player stands

void CompetitionRoomMainView::refresh() {
    showRank(getWidget("layRank"), arena().mySelfRank);
    const Value awards = ArenaRules::getRankAwards(arena().mySelfRank, 3);
    showAwards(getWidget("awards"), awards);
    setVisible("labNoAwards", awards.empty());
    setText("labLuckNum", arena().luckyNumber);
    showOwn();
    showFightsLeft();
    showCooling();
}

void CompetitionRoomMainView::showOwn() {
    const auto& user = model<ModelUser>();
    setText("labPhysical", combatText(user.getCombat()));
    setText("labGlory", user.getRoleResource(RESOURCE_RONG_YU));
    setVisible("btnMallRed", getModuleOperateState(MODULE_SHOP_ARENA));
}

void CompetitionRoomMainView::showFightsLeft() {
    setText("labCount", "挑战次数：" + std::to_string(arena().getFightsLeft()));
}

// Tells three cases apart. While time runs and a change costs something, the text is red and the
// button offers to end the cooling; while time merely runs, it is white and a change is free;
// afterwards it is hidden. With the server's clock at 1000 and the end at 1090, 90 seconds are
// left, 1 minute and 30 seconds.
void CompetitionRoomMainView::showCooling() {
    constexpr Color PAYS{237, 18, 18}, WAITS{255, 255, 255};
    const bool isCooling = arena().isCooling(),
               isWaiting = arena().getCoolsUntil() > model<ModelUser>().getServerTime();
    setText("btnChangeCells", isCooling ? "清除冷却" : "换一批");
    // Before the first answer the model's end is 0, which looks like no cooling at all, so
    // `isEntered` has to hold the button back.
    display::setBtnEnabled(getWidget("btnChangeCells"), arena().isEntered && !isBusy);
    Widget& text = getWidget("labDownCount");
    text.setVisible(isWaiting);
    text.setColor(isCooling ? PAYS : WAITS);
    const std::string prefix = isCooling ? "冷却时间:" : "剩余时间:";
    // At its end the countdown comes back here, since the button's words and the text's visibility
    // depend on the time and no news is raised for that.
    countDown(
        text, arena().getCoolsUntil(), [prefix](double seconds) { return prefix + minutes(seconds); },
        [this] { showCooling(); });
}

// --- A challenge

void CompetitionRoomMainView::challenge(const Opponent& opponent) {
    // The lock is tested first and set last, so a challenge turned down for time or count leaves
    // nothing to undo. A `wait` of 0 or less means that the next fight may begin.
    if (isBusy) return AlertView::showMessage("请稍候~");
    const double wait = arena().getFightsFrom() - model<ModelUser>().getServerTime();
    if (wait > 0) return say("Arena_CantDekaronForTimer_OnFight", minutes(wait));
    if (arena().getFightsLeft() <= 0) return say("Arena_BuyDekaronCount_OnFight");
    setBusy(true);
    // This callback frees the row after a refusal only. When the battle takes place,
    // showDuelNews() triggers NEWS_SEEN, and that listener does it.
    arena().getSettleFights_REQ(opponent, lifetime().guard([this] { setBusy(false); }));
}

// From a challenge until its news have been seen nobody else is challenged, and the list stays as it is.
void CompetitionRoomMainView::setBusy(bool on) {
    // The flag goes first: showCooling() reads it for the button that changes the opponents.
    isBusy = on;
    row->setResting(on);
    showCooling();
}

void CompetitionRoomMainView::onFightEnd(const Value& end) {
    // Other battles and replays end with the same event; read() gives nothing for them.
    const auto duel = Duel::read(end);
    if (!duel) return;
    refresh();
    // The message is empty for a rise, which showDuelNews() tells in a view of its own, and for a
    // battle that never came.
    if (const std::string message = duel->getMessage(); !message.empty())
        after(SAYS_AFTER, [message] { AlertView::showMessage(message); });
}

// --- What is bought

void CompetitionRoomMainView::buyChallenge() {
    // Only the words of success are said here. The new count reaches "labCount" through
    // ENTER_COMPETITIONROOM, which the model raises on the answer.
    askForChallenge(lifetime().guard([this] {
        arena().getbuyFights_REQ(1, untilAnswered("btnAddCount", [](bool succeeded) {
                                     if (succeeded) say("Arena_Succ_BuyDekaronCount", 1);
                                 }));
    }));
}

void CompetitionRoomMainView::changeOpponents() {
    // Without cooling, one tap fetches new opponents. With it, the tap only leads to ending the
    // cooling; the list stays, and a further tap changes it.
    if (!arena().isCooling()) {
        setBusy(true);
        return arena().getListMatchs_REQ(lifetime().guard([this](bool) { setBusy(false); }));
    }
    askToEndCooling(lifetime().guard([this] {
        // Whoever has thought about it until it was over keeps his diamonds.
        if (!arena().isCooling()) return;
        setBusy(true);
        arena().clearCoolTime_REQ(lifetime().guard([this](const Value& answer) {
            setBusy(false);
            // Without an answer it isn't known whether the cooling has ended, so neither success
            // nor failure is claimed. The lock is lifted in either case.
            if (!answer.isNothing())
                say(succeeded(answer) ? "Arena_Succ_CleanCoolingTimer" : "Arena_Fail_CleanCoolingTimer");
        }));
    }));
}

void CompetitionRoomMainView::openShop() {
    // Both an unknown module and one without an `open` function end in the message below.
    const Module* shop = app().rooms.find(MODULE_SHOP_ARENA);
    if (shop && shop->open) return shop->open();
    AlertView::showMessage("模块未开放");
}
