#include "game/battle/fight_controller.h"

#include "engine/base/error.h"
#include "engine/engine.h"
#include "game/account/level_news.h"
#include "game/battle/daily_score.h"
#include "game/battle/fight_view.h"
#include "game/battle/model_fight.h"
#include "game/battle/tuning.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"

#include <algorithm>
#include <set>

// The loading door stays closed at least that long, and at most this long by the clock: what is missing then
// is read as it is shown.
static constexpr double DOOR_CLOSED = 1.8, LONGEST_LOADING = 20;
// How long the report of a battle that the server has agreed to may take.
static constexpr double LONGEST_WAIT = 10;

void requestFight(FightRequest request) {
    model<FightController>().request(std::move(request));
}

FightController::FightController() : fight(home.get<ModelFight>()), score(home.get<DailyScore>()) {
    listen(Event::FIGHT_RESULT_CLOSE, [this] { leave(); });
    // Hears of every end, for what rooms show after it.
    home.get<LevelNews>();
}

// --- Asking

bool FightController::isAwaited(int cause) const {
    return std::ranges::any_of(requests,
                               [&](const auto& other) { return !other->isLost && other->cause == cause; });
}

void FightController::showComing() {
    constexpr double APPEARS = 0.3;
    const bool isComing = !fight.inFight && std::ranges::any_of(requests, [](const auto& one) {
        return !one->isLost && !one->isReplay;
    });
    if (isComing == static_cast<bool>(coming)) return;
    if (coming) return coming->remove();
    auto sign = std::make_shared<Cell>("fightComing", Size());
    const Size screen = engine().stage.getSize();
    sign->setAnchor(0.5f, 0.5f);
    sign->setPosition(screen.width / 2, screen.height / 2);
    sign->setOpacity(0);
    sign->run(fadeIn(APPEARS));
    coming = sign.get();
    viewsManager().addToStage(std::move(sign));
}

void FightController::request(FightRequest request) {
    if (isAwaited(request.cause)) {
        AlertView::showMessage("对战马上开始");
        return request.answered ? request.answered({}) : void();
    }
    fight.expChangeData = {};
    auto asked = std::make_shared<Asked>(std::move(request));
    requests.push_back(asked);
    if (asked->lookAgain) rooms[asked->cause] = asked->lookAgain;
    showComing();
    askFor(asked->service, asked->fields, [this, asked](const Value& answer) { answered(asked, answer); });
}

void FightController::answered(const std::shared_ptr<Asked>& asked, const Value& answer) {
    if (answer.isNothing()) {
        asked->isLost = true;
    } else if (!succeeded(answer)) {
        // No battle comes, and what the room shows may be outdated.
        std::erase(requests, asked);
        if (!asked->isReplay) lookAgain(asked->cause);
    } else {
        // None of an earlier one comes any more either, and some that were promised don't come.
        std::erase_if(requests,
                      [&](const auto& other) { return other->isLost && other->cause == asked->cause; });
        after(LONGEST_WAIT, [this, asked] { giveUp(asked); });
    }
    showComing();
    if (asked->answered) asked->answered(answer);
    if (asked->isLost) endUnseen(asked);
}

void FightController::giveUp(const std::shared_ptr<Asked>& asked) {
    if (std::ranges::count(requests, asked) == 0) return;
    tellEnd({asked, Record{{"fightCause", asked->cause}}, true});
    asked->isLost = true;
    showComing();
    if (!asked->isReplay) findOutThen([this, asked] { endUnseen(asked); });
}

// The room knows how things stand by now.
void FightController::endUnseen(const std::shared_ptr<Asked>& asked) {
    if (!asked->isWon || !asked->isWon() || std::erase(requests, asked) == 0) return;
    asked->isLost = false;
    const Battle battle{asked, Record{{"fightCause", asked->cause}, {"endType", 1}}, true};
    fight.inFight ? battles.push_back(battle) : tellEnd(battle);
}

void FightController::lookAgain(int cause) {
    if (auto room = rooms.find(cause); room != rooms.end()) quietly(room->second);
}

// There was no answer, or it came when nobody waited for it any more.
void FightController::catchUp() {
    std::set<int> causes;
    for (const auto& asked : requests)
        if (!asked->isReplay) causes.insert(asked->cause);
    for (int cause : causes) lookAgain(cause);
}

// The request that a report belongs to: the replay that names it, or else of its cause the one that is
// awaited, or one that nobody waits for any more: a battle sooner than a replay, which may come with a number
// of its own.
std::shared_ptr<const FightController::Asked> FightController::takeRequest(const Value& push) {
    enum { Named, NamedAndLost, Awaited, LostBattle, LostReplay, Other };
    const auto rank = [&](const auto& request) {
        if (request->isReplay && request->fields["reportId"].key() == push["reportId"].key())
            return request->isLost ? NamedAndLost : Named;
        if (push["fightCause"] != request->cause) return Other;
        return !request->isLost ? Awaited : request->isReplay ? LostReplay : LostBattle;
    };
    auto asked = std::ranges::min_element(requests, {}, rank);
    if (asked == requests.end() || rank(*asked) == Other) return {};
    auto taken = *asked;
    requests.erase(asked);
    return taken;
}

// --- The way in

static const FightKind* kindOf(const FightReport& report) {
    return app().rooms.offered<FightKind>(
        [&](const FightKind& kind) { return kind.cause == report.fightCause; });
}

void FightController::startFight(const Value& push) {
    const Battle& battle = battles.emplace_back(takeRequest(push), push, fight.inFight);
    if (fight.inFight) return;
    fight.inFight = true;
    showComing();
    attempt("the start of a battle", [&] {
        // Nobody asked for it here: what the team has gained before came from something else.
        if (!battle.request) fight.expChangeData = {};
        const FightRequest nobody{};
        const FightRequest& request = battle.request ? *battle.request : nobody;
        if (!request.map.empty()) fight.updateMapPath(request.map);
        fight.setCanSkip(request.canSkip);
        fight.init(FightReport(push));
        fight.data.asker = request.asker;
        fight.updateStory(request.story);
        score.setDialyChallengeNPC(request.dailyBoss);
        auto go = [this] { attempt("the scene of a battle", [] { app().pushScene("FightScene"); }); };
        const FightKind* kind = kindOf(fight.data);
        if (kind && kind->before)
            kind->before(request.asker, lifetime().guard(go));
        else
            go();
    });
}

// What can't be shown is dropped, and the player is where he was.
template <class F>
void FightController::attempt(const char* what, F&& step) {
    try {
        step();
    } catch (...) {
        reportCurrentError(what);
        battles.front().isDropped = true;
        leave();
    }
}

Script FightController::preLoad() {
    if (!fight.inFight) co_return;
    attempt("the loading of a battle", [this] { preLoader.loadRes(fight.data, fight.getMapPath()); });
    co_await DOOR_CLOSED;
    co_await until([this, latest = engine().steadyClock() + LONGEST_LOADING] {
        return preLoader.isReady() || engine().steadyClock() > latest;
    });
    openView();
}

void FightController::openView() {
    app().exitLoading();
    attempt("the screen of a battle", [this] {
        fightView = open<FightView>();
        fightView->onSkip = [this] { onParseEnd(); };
        fightView->initFightInfo([this] {
            // The loading door is gone.
            viewsManager().clearCache(true);
            fightView->run(perform(parseBouts()));
        });
    });
}

// --- Playing

// What follows an action of that bout and shows something.
static const FightAction* nextAfter(const Bout& bout, size_t index) {
    auto next = std::find_if(bout.actions.begin() + static_cast<long>(index) + 1, bout.actions.end(),
                             [](const FightAction& action) { return !action.showsNothing(); });
    return next == bout.actions.end() ? nullptr : &*next;
}

Script FightController::parseBouts() {
    for (const Bout& bout : fight.data.boutReports)
        for (size_t i = 0; i < bout.actions.size(); i++) {
            const FightAction& action = bout.actions[i];
            fight.begin(bout, action, nextAfter(bout, i));
            if (action.showsNothing()) continue;
            try {
                co_await atMost(timeLongestAction, fightView->play(action));
            } catch (...) {
                reportCurrentError("an action of a battle");
            }
        }
    co_await timeDelayAfterLastBout;
    onParseEnd();
}

// --- The way back

void FightController::onParseEnd() {
    if (fightView) fightView->end();
    engine().stage.setTimeScale(1);
    const FightKind* kind = kindOf(fight.data);
    if (!kind || !kind->showResult) return leave();
    try {
        kind->showResult(fight.data);
    } catch (...) {
        reportCurrentError("the result of a battle");
        leave();
    }
}

void FightController::leave() {
    if (!fight.inFight || std::exchange(isLeaving, true)) return;
    if (fightView) fightView->remove();
    fight.clear();
    preLoader.releaseResource();
    viewsManager().clearCache(true);
    after(0, [this] { tellEnds(); });
}

void FightController::tellEnds() {
    if (viewsManager().getCurrentSceneName() == "FightScene") engine().stage.pop();
    fight.inFight = isLeaving = false;
    fight.expChangeData = {};
    for (const Battle& battle : std::exchange(battles, {}))
        guarded("what follows a battle", [&] { tellEnd(battle); });
}

void FightController::tellEnd(const Battle& battle) {
    const auto& asked = battle.request;
    raise(Event::FIGHT_END, Record{{"fightCause", battle.push["fightCause"]},
                                   {"asker", asked ? asked->asker : Value()},
                                   {"isReplay", asked && asked->isReplay},
                                   {"endType", battle.push["endType"]},
                                   {"something", battle.push["something"]},
                                   {"isDropped", battle.isDropped}});
    if (!asked || asked->isLost) lookAgain(battle.push["fightCause"].integer());
}
