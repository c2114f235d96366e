/*
 * Leads through a round of questions as a small state machine: READY offers the ticket, ask()
 * enters CHOOSING, a first choice makes it CHOSEN, reveal() makes it BETWEEN, and a countdown
 * leads back to ask() until the quiz is over. One timer, counting, drives all the steps between
 * questions; a second, settling, holds the pause before the result is sent. Both finish() and an
 * early leave end in settle(), which reports the counts to the server and then opens the card game
 * or shows the reward. Taps are checked against the phase, since buttons can be touched at any
 * moment.
 */
#include "game/harem/game/harem_ask_game.h"

#include "engine/base/random.h"
#include "game/common/price.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/backdrop.h"
#include "game/harem/game/harem_game_exit.h"
#include "game/harem/game/harem_turn_card.h"
#include "game/harem/game/hostess.h"
#include "game/harem/harem_rules.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/prop_show_view.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/shader_util.h"

// The places are numbered 1 and 2 to match the widget names, and so that 3 minus one of them gives
// the other.
static constexpr int PLACES[] = {1, 2};
static constexpr double MOVES = 0.5;
static constexpr int TO_CHOOSE = 30, TO_THINK_AGAIN = 1, TO_REST = 1;
// The shop that is no other but hers.
static constexpr int SOLD_HERE = 0;
// What she says.
static constexpr int BEGINS = 1, MISSED = 2, GUESSED = 3;

static std::string named(const char* name, int number) {
    return name + std::to_string(number);
}

HaremAskGame::HaremAskGame(Value given)
    : BaseView(moduleName, std::move(given)), beautyKey(config["beautyKey"].integer()) {
    loadSheet("haremGame0");
    loadLayout("haremAskGame");
    showBackdrop(getWidget("bg"), "res/img/harem/dati-tu-changjing.jpg");
    girl = Hostess::stand(getWidget("rolePanel"), beautyKey);
    setText("contentLabel", TableMetaHelper::getDaTiDuiBai(BEGINS));

    setHandle("btnExit", [this] { leave(); });
    setHandle("btnBuyOrSong", [this] { start(); });
    setHandle("btnSureRight", [this] { bribe(); });
    for (int place : PLACES) setHandle(named("answer", place), [this, place] { choose(place); });
    for (int i = 1; i <= HaremRules::QUESTIONS; i++) setText(named("reward", i), HaremRules::answerReward());
    setVisible("askPanel", false);
    // Tickets come, and a new day offers another one.
    auto offer = [this] {
        // Once a game runs this must not happen: showReady() would overwrite the count of sweets,
        // which bribe() lowers here, with the number from the bag.
        if (phase == READY) showReady();
    };
    listen(Event::NOTIFY_PROP_UPDATE, offer);
    listen(model<ModelHarem>(), ModelHarem::REQHAREMDATABACK, offer);
    showReady();
    // The waiting game is copied, because begin() clears it in the model and then still reads the
    // questions. A round already under way thus skips the ticket.
    if (const auto game = model<ModelHarem>().waitingGame) begin(*game);
}

// --- Before it begins

void HaremAskGame::showReady() {
    const auto& harem = model<ModelHarem>();
    const int kind = HaremRules::ticket(), tickets = model<ModelProp>().getPropNum(kind);
    const bool canBuy = harem.ticketLimits > 0, canStart = tickets > 0 || canBuy;
    // Shops may sell it as well, at their own prices.
    const Value ticket = TableMetaHelper::getRow(DIC_PROP_COST, kind),
                offer =
                    TableMetaHelper::getRow(DIC_MALL_OUTFIT_CONFIG, kind, "fatherKey", SOLD_HERE, "mallType");
    Widget& place = getWidget("ticket");
    place.removeChildren();
    auto* cell = place.add<PropItem>(ticket);
    cell->setNumString("x" + std::to_string(tickets));
    cell->setTipsEnabled(true);
    if (!tickets) ShaderUtil::doGrays(*cell);
    setText("ticketName", ticket["name"]);
    // A paid game comes before everything else, then a ticket in the bag, and buying is the last
    // resort. With no ticket, nothing paid and 2 purchases left, the button reads as buying and
    // the price appears below.
    setText("btnBuyOrSong", harem.isGamePaid ? "继续谈心"
                            : tickets > 0    ? "递上" + ticket["name"].text()
                                             : "购买并开始");
    setVisible("price", !tickets && canBuy && !harem.isGamePaid);
    const Price price = Price::of(offer["priceString"]);
    setPicture("ticketPayImg", price.getIcon());
    setText("ticksPayLabel", "x" + shortNumber(price.amount));
    setVisible("canBuyWord", !canStart);
    setText("canBuyWord", "今日限购" + offer["limitString"].text() + "次");
    display::setBtnEnabled(getWidget("btnBuyOrSong"), canStart);
    sweets = model<ModelProp>().getPropNum(HaremRules::SWEETS);
    showSweets();
}

// The button is disabled until the answer comes, so a second tap can't ask for another game. If no
// questions arrive, showReady() sets the button afresh.
void HaremAskGame::start() {
    display::setBtnEnabled(getWidget("btnBuyOrSong"), false);
    model<ModelHarem>().reqProblemData(lifetime().guard(
        [this](const std::optional<ModelHarem::Questions>& asked) { asked ? begin(*asked) : showReady(); }));
}

void HaremAskGame::begin(const ModelHarem::Questions& asked) {
    // Cleared at the start, so that opening the view again doesn't begin the same waiting game a
    // second time.
    model<ModelHarem>().waitingGame.reset();
    for (int topic : asked.topics)
        quiz.questions.push_back(TableMetaHelper::getRow(DIC_HAREMQUESTION, topic));
    // From here on the count comes from the game itself and no longer from the bag.
    sweets = asked.bribes;
    showSweets();
    setVisible("askReadyPanel", false);
    setVisible("askPanel", true);
    setText("contentLabel", TableMetaHelper::getDaTiDuiBai(BEGINS));
    ask();
}

// --- Questions

void HaremAskGame::ask() {
    showProgress();
    // Every round passes through here, also after the last question, so this is where the game
    // ends. The progress is drawn before, to show the last result as well.
    if (quiz.isOver()) return finish();
    const Value& question = quiz.next();
    phase = CHOOSING;
    chosenPlace = 0;
    isBribed = false;
    // The right answer goes to place 1 or 2 at random, and the wrong one fills the other. The
    // place is kept, as choosing, bribing and revealing all compare with it.
    rightPlace = randomWhole(1, 2);
    setText("question", question["content"]);
    for (int place : PLACES) {
        setText(named("answerText", place), question[place == rightPlace ? "right" : "wrong"]);
        for (const char* sign : {"chosen", "light", "tick", "cross"}) setVisible(named(sign, place), false);
    }
    // If the time runs out without a choice, chosenPlace is still 0, which equals neither place,
    // and the question counts as wrong.
    countDown(TO_CHOOSE, "你还有", "秒选择答案", [this] { reveal(); });
}

// Says how many seconds are left, and calls back a second after it has said 0.
void HaremAskGame::countDown(int seconds, const std::string& before, const std::string& after,
                             std::function<void()> over) {
    // A single timer serves all countdowns, so starting one ends the one before. This is how a
    // choice cuts short the time to choose, and a bribe the time to think again.
    counting.stop();
    auto say = [this, before, after](int left) {
        setText("labelTime", before + std::to_string(left) + after);
    };
    say(seconds);
    // The starting number is said at once, then one less each second. From 1 it says 1, after a
    // second 0, and calls back after two seconds; from 30 it takes 31.
    counting = every(1, [this, say, over, seconds]() mutable {
        if (seconds > 0) return say(--seconds);
        // Copied out first, because stopping the timer may destroy this very function together
        // with what it has captured. The callback can also start a new countdown, so the old one
        // must be stopped before.
        const auto go = over;
        counting.stop();
        go();
    });
}

void HaremAskGame::choose(int place) {
    if (phase != CHOOSING && phase != CHOSEN) return;
    chosenPlace = place;
    for (int one : PLACES) setVisible(named("chosen", one), one == place);
    // Only the first choice starts the short countdown. Changing to the other answer afterwards
    // moves the sign but doesn't win more time, since the phase is already CHOSEN.
    if (std::exchange(phase, CHOSEN) == CHOOSING)
        countDown(TO_THINK_AGAIN, "", "秒后显示答案", [this] { reveal(); });
}

void HaremAskGame::bribe() {
    if (sweets <= 0) return AlertView::showMessage("答题棒棒糖不足");
    if (phase != CHOOSING && phase != CHOSEN) return AlertView::showMessage("还未出题");
    // Choosing the right place makes reveal() count the answer as correct, and the mark set next
    // makes it BRIBED rather than RIGHT. The countdown that choose() may start is replaced within
    // reveal().
    choose(rightPlace);
    isBribed = true;
    sweets--;
    showSweets();
    reveal();
}

void HaremAskGame::showSweets() {
    setText("sweets", sweets);
}

void HaremAskGame::reveal() {
    // Set first, so that neither a choice nor a bribe can change an answer that is already shown.
    phase = BETWEEN;
    setVisible(named("light", rightPlace), true);
    const bool isRight = chosenPlace == rightPlace;
    // The cross belongs to the wrong answer, also when nothing was chosen: with the right one at
    // place 1 it appears at 3 - 1 = 2.
    setVisible(isRight ? named("tick", rightPlace) : named("cross", 3 - rightPlace), true);
    // Exactly one result is added for each question, and showProgress() relies on it: the number
    // of results is the number of questions answered.
    quiz.results.push_back(!isRight ? Quiz::WRONG : isBribed ? Quiz::BRIBED : Quiz::RIGHT);
    setText("contentLabel", TableMetaHelper::getDaTiDuiBai(isRight ? GUESSED : MISSED));
    if (isRight) Hostess::rejoice(*girl);
    countDown(TO_REST, "", "秒后下一题", [this] { ask(); });
}

void HaremAskGame::showProgress() {
    for (int i = 0; i < HaremRules::QUESTIONS; i++) {
        const bool isAnswered = i < static_cast<int>(quiz.results.size());
        const std::string number = std::to_string(i + 1);
        isAnswered ? ShaderUtil::undoGrays(getWidget("icon" + number))
                   : ShaderUtil::doGrays(getWidget("icon" + number));
        setVisible("mark" + number, isAnswered);
        // The way leads to a mark from the one before, so the first has none. After two answers,
        // marks 1 and 2 and way 2 are visible.
        setVisible("way" + number, isAnswered && i > 0);
        if (isAnswered)
            setPicture("mark" + number, quiz.results[static_cast<size_t>(i)] == Quiz::WRONG
                                            ? "#askGame/dati-icon-cuo.png"
                                            : "#askGame/dati-icon-dui.png");
    }
}

// --- The end

void HaremAskGame::finish() {
    phase = FINISHED;
    // Nobody has to be asked any more whether he really leaves.
    closeWindows();
    setVisible("askPanel", false);
    // She comes nearer to say how it went.
    getWidget("rolePanel")
        .run(eased(ease::sineOut(), together(moveTo(MOVES, {440, -100}), scaleTo(MOVES, 1.22f))));
    getWidget("talk").run(eased(ease::sineOut(), moveTo(MOVES, {620, 620})));
    // The same handle holds both pauses in turn, the move and the time to read. end() can
    // therefore tell by it whether the result is still waiting to be sent.
    settling = after(MOVES, [this] {
        setText("contentLabel", quiz.isFaultless() ? "太棒了！全部答对了~你获得了一次元宝翻倍的机会哦~"
                                                   : "答题全部完成！没有全部答对真可惜，再接再厉哦！");
        settling = after(1.5, [this] { settle(); });
    });
}

void HaremAskGame::leave() {
    if (phase == READY) return close();
    if (phase == FINISHED) return end();
    // In the middle of a game the player is asked first, with what he has won so far.
    openOverMask(std::make_shared<HaremGameExit>(quiz, lifetime().guard([this] { end(); })), {.popup = true});
}

// Nothing is lost by leaving before the end has been said, and nothing told twice.
void HaremAskGame::end() {
    counting.stop();
    setText("labelTime", "正在领取奖励……");
    // Leaving in the middle settles at once. After the last answer it settles only while the pause
    // still runs, just bringing it forward; later settle() has already been called, and nothing
    // more is sent.
    if (std::exchange(phase, FINISHED) != FINISHED || settling.isRunning()) settle();
}

// The server hears how it went, and the player gets what it has granted.
void HaremAskGame::settle() {
    // When end() comes before the pause is over, the waiting timer would otherwise settle a second
    // time.
    settling.stop();
    // Right and bribed answers are reported separately; wrong ones aren't mentioned.
    model<ModelHarem>().answerQuestion(quiz.count(Quiz::RIGHT), quiz.count(Quiz::BRIBED),
                                       lifetime().guard([this](bool succeeded) {
                                           if (!succeeded) return offerAgain([this] { settle(); });
                                           quiz.isFaultless() ? turnCard() : showReward();
                                       }));
}

// What was won isn't lost because the server didn't answer.
void HaremAskGame::offerAgain(std::function<void()> ask) {
    auto& box = *AlertView::confirm("奖励还没有领到，再试一次？");
    // Here ask is the parameter, the request to be repeated, and not the method that puts the next
    // question. It can fail again and lead back to this box until the player declines, which
    // closes the game.
    listen(box, AlertView::ALERT_EVENT_CONFIRM, std::move(ask));
    listen(box, AlertView::ALERT_EVENT_CANCEL, [this] { close(); });
}

void HaremAskGame::turnCard() {
    model<ModelHarem>().reqTurnCard(beautyKey, lifetime().guard([this](const ModelHarem::Cards& cards) {
        // The card view reads a multiplier for each card of the table, so a shorter list must not
        // reach it.
        if (cards.doubles.size() < CardTable::COUNT) return offerAgain([this] { turnCard(); });
        openOverMask(std::make_shared<HaremTurnCard>(beautyKey, cards, lifetime().guard([this] { close(); })),
                     {.popup = true, .noPopEffect = true});
    }));
}

void HaremAskGame::showReward() {
    // The amount follows from the number of right answers: 3 of them at 20 each make "1:1:60".
    const int amount = quiz.countRight() * HaremRules::answerReward();
    PropShowView::show("1:1:" + std::to_string(amount), lifetime().guard([this] { close(); }));
}
