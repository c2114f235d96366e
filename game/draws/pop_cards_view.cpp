/*
 * Offers card draws at two doors and shows the results in the same window. A button calls
 * drawCards(), which locks the buttons and asks the model; the answer comes back as an event and
 * runs reveal(), which opens a door if the cards aren't in view yet and lays out a CardReveal.
 * When that ends, its callback unlocks the buttons and updateView() catches up with the model. The
 * flags showsCards, isDrawing, isMore and isLost carry the state between these steps.
 */
#include "game/draws/pop_cards_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/digits.h"
#include "game/common/countdown.h"
#include "game/draws/card_reveal.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"

static constexpr const char* SOUND = "res/sound/normalSound/chouka.mp3";
// Needed at once when the first card turns.
static constexpr const char* BURST = "effect_tianming_jihuo";
// Seconds from reveal() to the start of the sound, not its length.
static constexpr double SOUND_OF_ONE = 0.3, SOUND_OF_TEN = 0.5;
// How long a door takes: things wait for it.
static constexpr double DOOR_OPENS = 0.6, DOOR_MOVES = 0.5;
static constexpr double BACK_RESTS = 0.2, SHINING = 1;
static constexpr int FIVE_STARS = 1;
static constexpr const char* BUTTONS[] = {"btnNOne",   "btnNTen", "btnOnePig",
                                          "btnTenPig", "btnMore", "btnBack"};

static ModelPopCard& draws() {
    return model<ModelPopCard>();
}

void PopCardsView::show() {
    auto open = [] {
        if (!viewsManager().returnTo(moduleName))
            createWithMask<PopCardsView>({}, {.opacity = 200, .keepShown = true});
    };
    // Taken before the request, since the answer may make the data known. With data at hand the
    // window opens at once and the answer opens nothing; without it the answer opens the window,
    // unless it has been opened meanwhile.
    const bool isKnown = draws().isKnown();
    if (isKnown) open();
    draws().reqCardData([=](bool succeeded) {
        if (succeeded && !isKnown && !viewsManager().isOpen(moduleName)) open();
    });
}

PopCardsView::PopCardsView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("popCards0");
    loadLayout("popCards");
    ownSound(SOUND);
    EffectMgr::addArmatureFileInfo(BURST);
    normal.emplace(getWidget("cardNormal"), "chouka_a");
    supreme.emplace(getWidget("cardPig"), "chouka_c");
    setHandle("btnBack", [this] { goback(); });
    setHandle("btnNOne", [this] { drawCards(ModelPopCard::Normal, 1); });
    setHandle("btnNTen", [this] { drawCards(ModelPopCard::Normal, 10); });
    setHandle("btnOnePig", [this] { drawCards(ModelPopCard::Supreme, 1); });
    setHandle("btnTenPig", [this] { drawCards(ModelPopCard::Supreme, 10); });
    setHandle("btnMore", [this] { drawAgain(); });
    listen(draws(), {ModelPopCard::ONEPOPCARDS, ModelPopCard::TENPOPCARDS}, [this] { reveal(); });
    listen(draws(), ModelPopCard::ENABLED_TRUE_BUTTON, [this] { enabelBotton(true); });
    // Leaving is all that becomes possible here. isDrawing stays true, so changes in the model
    // aren't shown and the draw buttons stay locked until a reveal ends or ENABLED_TRUE_BUTTON
    // comes.
    listen(draws(), ModelPopCard::DRAW_LOST, [this] {
        isLost = true;
        display::setBtnEnabled(getWidget("btnBack"), true);
    });
    // A reveal shows what has changed when it ends.
    listen(draws(), ModelPopCard::CHANGED, [this] {
        if (!isDrawing) updateView();
    });
    updateView();
}

Node* PopCardsView::guideTarget(std::string_view name) {
    return BaseView::guideTarget(name == "_btnBack" ? "btnBack" : name);
}

// --- What is offered

void PopCardsView::updateView() {
    const ModelPopCard& model = draws();
    setVisible("btnNoneRed", model.tickets > 0);
    showTicketOrPrice("chouKa", "imgMoney", "oneNMoneyLabel");
    setText("tenNMoneyLabel", model.getPrice(ModelPopCard::Normal, 10).amount);
    setText("tenPMoneyLabel", model.getPrice(ModelPopCard::Supreme, 10).amount);
    showFreeDraw();
    setText("digitsNormal", model.getDrawsLeft(ModelPopCard::Normal));
    setText("digitsSuper", model.getDrawsLeft(ModelPopCard::Supreme));
    setPicture("wordImg", "#popCards/chouka_zi" + std::to_string(model.getWordType()) + ".png");
    // Comes after the digits and the word picture, because showAgain() copies them from the door's
    // widgets and not from the model.
    showAgain();
    if (model.getWordType() == FIVE_STARS) shine(showsCards ? "wordImgMore" : "wordImg");
}

void PopCardsView::showFreeDraw() {
    const double moment = draws().getFreeMoment();
    const bool isFree = moment == 0;
    setVisible("btnOnePigRed", isFree);
    setVisible("freeImg", isFree);
    setVisible("btnOnePigImg", !isFree);
    setVisible("timeBg", !isFree);
    setText("onePMoneyLabel", isFree ? Value("") : Value(draws().getPrice(ModelPopCard::Supreme, 1).amount));
    // The end of the countdown doesn't make the draw free by itself: the data is asked for again,
    // and the labels change once the model gives 0 as the moment.
    countDown(
        getWidget("cdLabel"), moment, [](double left) { return TimeUtil::formatHourTime(left) + " 后免费"; },
        [] { draws().reqCardData(); });
}

// A single normal draw takes a ticket as long as there are some.
void PopCardsView::showTicketOrPrice(const char* ticket, const char* money, const char* cost) {
    const int tickets = draws().tickets;
    setVisible(ticket, tickets > 0);
    setVisible(money, tickets == 0);
    setText(cost, tickets > 0 ? Value("x1(剩" + numStringFormat(tickets) + "个)")
                              : Value(draws().getPrice(ModelPopCard::Normal, 1).amount));
}

// The same draw once more: what it costs, and when it is sure to bring something rare, as its door says.
void PopCardsView::showAgain() {
    const ModelPopCard& model = draws();
    const bool isSupreme = model.popType == ModelPopCard::Supreme;
    setVisible("moreOneImg", model.count == 1);
    setVisible("moreTenImg", model.count != 1);
    setVisible("moreImgBaoShi", isSupreme);
    if (!isSupreme && model.count == 1) {
        showTicketOrPrice("moreChouKa", "moreImgMoney", "moreLabel");
    } else {
        setVisible("moreChouKa", false);
        setVisible("moreImgMoney", !isSupreme);
        setText("moreLabel", model.getPrice(model.popType, model.count).amount);
    }
    // reveal() gets here before updateView() does, so until the cards have been turned this is
    // still the number from before the draw.
    setText("digitsMore", getWidget<Digits>(isSupreme ? "digitsSuper" : "digitsNormal").getNumber());
    getWidget("wordImgMore").setFrame(getWidget(isSupreme ? "wordImg" : "wordXinImg").getFrame());
}

void PopCardsView::shine(const char* words) {
    // One still running from an earlier update is replaced. The effect itself would loop on, so
    // the sequence below ends it after SHINING seconds.
    if (shining) shining->remove();
    shining = EffectMgr::playForever(getWidget(words), "effect_wuxinghuoban");
    shining->run(sequence(delay(SHINING), removeSelf()));
}

// --- Drawing

void PopCardsView::enabelBotton(bool enabled) {
    isDrawing = !enabled;
    isLost = false;
    // isMore outlasts locking, because reveal() locks once more before it reads the flag to choose
    // the delay of the cards.
    if (enabled) isMore = false;
    for (const char* button : BUTTONS) display::setBtnEnabled(getWidget(button), enabled);
}

void PopCardsView::drawCards(ModelPopCard::Kind kind, int count) {
    enabelBotton(false);
    draws().reqPopCardData(kind, count);
}

void PopCardsView::drawAgain() {
    const ModelPopCard& model = draws();
    // A ticket pays for a single normal draw, so the price isn't checked then. Ten normal draws
    // need their price covered even with 30 tickets left.
    const bool takesTicket = model.popType == ModelPopCard::Normal && model.count == 1 && model.tickets > 0;
    const Price price = model.getPrice(model.popType, model.count);
    if (!takesTicket && !price.isCovered()) return AlertView::showMessage(price.getName() + "不足");
    drawCards(model.popType, model.count);
    isMore = true;
    if (cards) cards->remove();
}

void PopCardsView::reveal() {
    const ModelPopCard& model = draws();
    // One that was given up may come after all.
    enabelBotton(false);
    if (cards) cards->remove();
    showAgain();
    after(model.count == 1 ? SOUND_OF_ONE : SOUND_OF_TEN, [] { engine().audio->playSound(SOUND); });
    if (!showsCards) {
        showsCards = true;
        const bool isSupreme = model.popType == ModelPopCard::Supreme;
        const Size room = getWidget("doors").getSize();
        setVisible("Panel_Bottom", false);
        (isSupreme ? supreme : normal)->open({room.width / 2, room.height / 2});
        (isSupreme ? normal : supreme)->fade();
        // The flag is read when the time is up: whoever is back at the doors by then doesn't get
        // the layer over them.
        after(DOOR_MOVES, [this] { setVisible("layerMore", showsCards); });
    }
    // The cards wait 0.6 seconds for an opening door, and not at all when drawn again.
    cards = getWidget("layerCards").add<CardReveal>(model.selectCards, isMore ? 0 : DOOR_OPENS, [this] {
        enabelBotton(true);
        updateView();
    });
}

void PopCardsView::goback() {
    if (!showsCards) return close();
    showsCards = false;
    Widget& back = getWidget("btnBack");
    // Without this rest a quick second tap would find showsCards false and close the whole window.
    // Afterwards the button stays locked if a draw is under way, unless that draw was lost.
    display::setBtnEnabled(back, false);
    after(BACK_RESTS, [this, &back] { display::setBtnEnabled(back, !isDrawing || isLost); });
    if (cards) cards->remove();
    normal->close();
    supreme->close();
    setVisible("layerMore", false);
    setVisible("Panel_Bottom", true);
}

void PopCardsView::onCleanup() {
    // Gives back what the constructor added; the two calls must stay paired.
    EffectMgr::removeArmatureFileInfo(BURST);
    BaseView::onCleanup();
}
