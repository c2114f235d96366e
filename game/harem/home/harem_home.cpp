/*
 * Runs a companion's home and the visits that the player pays from it to somebody else's. The
 * optional `visiting` decides which of the two is shown: shownGirl and addressed read it, and
 * showUiByType rebuilds the screen from it after each change. visit and goback set or clear it and
 * ask for the marks of the new place. Answers from the server arrive as events of the models,
 * which refresh red points, marks and the task panel. Gifts are left to GiftPanel, whose local
 * level is used here for her words and for the red point of the evening.
 */
#include "game/harem/home/harem_home.h"

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/common/keep_looking.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/backdrop.h"
#include "game/harem/capture/harem_capture.h"
#include "game/harem/capture/harem_capture_sign.h"
#include "game/harem/game/harem_ask_game.h"
#include "game/harem/harem_rules.h"
#include "game/harem/home/evening.h"
#include "game/harem/home/harem_intimacy.h"
#include "game/harem/home/journey.h"
#include "game/harem/tasks/harem_task.h"
#include "game/harem/tasks/harem_task_view.h"
#include "game/items/model_prop.h"
#include "game/lineup/special_embattle_view.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/stage/alert_view.h"
#include "game/stage/shader_util.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/text/game_color.h"

static constexpr double GUEST_GREETS = 2;
static constexpr int MARKS = 3;
static constexpr float MARK_STEP = 150, MARKS_FROM = 40, GUEST_MARKS_FROM = 170;
// What belongs to the player's own home, and what he finds where he visits.
static constexpr const char *AT_HOME[] = {"upIntymacyBtn", "btnAsk",     "btnIntymacy",       "btnDefend",
                                          "btnCatpure",    "btnExplore", "intyProgressPanel", "LabelPanel"},
                            *ON_VISIT[] = {"btnSign", "Image_9", "ownerPanel"};

// The order in which the members are declared matters: girl() looks up by beautyKey, and scene is
// found through row.
HaremHome::HaremHome(Value given)
    : BaseView(moduleName, std::move(given)),
      beautyKey(config["beautyKey"].integer()),
      row(girl().row),
      scene(TableMetaHelper::getRow(DIC_STARY_SCENE, row["scene"])) {
    loadSheet("harem0");
    loadLayout("haremHome");
    Widget& place = getWidget("contentLabel");
    // addGirl hands this text to each figure, so it has to exist before the first one is added.
    words = place.add<RichTextEX>("", 24.f, place.getSize(), RichTextOptions{.lineSize = 0});
    own = addGirl(row, false);
    // Both callbacks use gifts itself, which is ready only after emplace. That works because the
    // panel calls neither of them while it is being built.
    gifts.emplace(
        *this, beautyKey,
        [this] {
            // Further presses don't interrupt what she is saying.
            if (!own->isSpeaking()) own->findTheDialogData(Companion::GIFT, gifts->getLevel());
        },
        [this] { setRed(); });
    showRow();
    setHandles();
    listenToNews();
    // Others leave marks, and those fade.
    keepLooking(*this, [this] { model<ModelCapture>().reqSignData(addressed()); });
    // This reaches setRed by way of showSign, and so needs own and gifts to be there.
    showUiByType();
    // She knows the way already when the player wants to go.
    if (auto* way = app().rooms.offered<WayOut>()) way->ask();
}

// She is looked up anew at each call, so tasks, formations and times are those the model has now.
// Only her table row is kept.
const Girl& HaremHome::girl() const {
    return model<ModelHarem>().girlAt(beautyKey);
}

Companion* HaremHome::addGirl(const Value& whose, bool isGuest) {
    Widget& layer = getWidget("roleLayer");
    // The player's companion and a guest speak through the same bubble and the same text. That is
    // why one has to be silent before the other begins.
    auto* added = layer.add<Companion>(whose, getWidget("bubble"), *words, isGuest);
    added->setPosition(layer.getSize().width / 2, 0);
    return added;
}

void HaremHome::showRow() {
    // loveLimit is the level that setRed, too, demands before it marks the button for an evening.
    const Value level = TableMetaHelper::getRow(DIC_INTIMACY, row["loveLimit"]);
    setText("intyLabel", "从“" + level["name"].text() + "”起，可以一起出游");
    engine().audio->playMusic("res/sound/scene/" + scene["music"].text() + ".mp3");
}

void HaremHome::setHandles() {
    setHandle("btnBack", [this] { goback(); });
    setHandle("roleLayer", [this] { shownGirl().touch(gifts->getLevel()); });
    setHandle("btnIntimate", [this] { onIntimateSceneBtn(); });
    setHandle("btnAsk", [this] { open<HaremAskGame>(Record{{"beautyKey", beautyKey}}); });
    setHandle("btnIntymacy", [this] {
        createWithMask<HaremIntimacy>(Record{{"beautyKey", beautyKey}}, {.opacity = 204, .popup = true});
    });
    setHandle("btnDefend", [this] { openDefence(); });
    setHandle("btnCatpure", [this] { openModule(MODULE_CATPURE, [this] { openCapture(); }); });
    setHandle("btnExplore", [this] { openModule(MODULE_EXPLORE, [] { goToModule(MODULE_EXPLORE); }); });
    setHandle("btnSign", [this] { openSign(); });
    setHandle("Panel_Task",
              [this] { girl().taskIsCom() ? talkOfTask() : HaremTaskView::showCurrent(beautyKey); });
}

void HaremHome::listenToNews() {
    listen({Event::NOTIFY_PROP_UPDATE, Event::NOTIFY_RESOURCE_UPDATE}, [this] { setRed(); });
    listen(model<ModelCapture>(), ModelCapture::CAPTURE_DATA_BACK, [this] { setRed(); });
    listen(model<ModelHarem>(), ModelHarem::PROBLEMDATABACK, [this] { setRed(); });
    // followHer comes last because it may close this view.
    listen(model<ModelHarem>(), ModelHarem::REQHAREMDATABACK, [this] {
        setRed();
        followHer();
    });
    listen(model<ModelCapture>(), ModelCapture::CAPTURE_SIGN_BACK, [this] { showSign(); });
    listen(Event::SHOW_MAINSCENE_TASKUI, [this] { showTask(); });
    listen(Event::NOTIFY_MODULE_OPEN, [this] { checkModules(); });
}

// Whoever speaks first needs a home that is there.
void HaremHome::onEnter() {
    BaseView::onEnter();
    // hasGreeted keeps her from greeting again if the view is entered a second time.
    if (!std::exchange(hasGreeted, true)) checkTask();
}

void HaremHome::onCleanup() {
    // If the view goes while the gift button is held, the gifts given so far are sent from here.
    gifts->finish();
    own->fallSilent();
    model<Typewriter>().unscheduler();
    BaseView::onCleanup();
}

// --- Here and there

void HaremHome::showUiByType() {
    for (const char* name : AT_HOME) setVisible(name, !visiting);
    for (const char* name : ON_VISIT) setVisible(name, visiting.has_value());
    showBackdrop(getWidget("bg"),
                 "res/scene/" +
                     (visiting ? "queenHome" + std::to_string(randomWhole(1, 2)) : scene["img"].text()) +
                     ".jpg");
    // She is only hidden during a visit and would otherwise go on talking in the bubble that the
    // guest needs. A guest, in contrast, is removed and made anew each time.
    own->fallSilent();
    own->setVisible(!visiting);
    // A visit carries two keys: fatherKey finds the row in the table, while beautyKey is what the
    // requests about that place take.
    const Value whose = visiting ? TableMetaHelper::getRow(DIC_HAREM, visiting->fatherKey) : row;
    setPicture("rolename", "res/img/queenname/" + whose["nameImg2"].text() + ".png");
    if (guest) guest->remove();
    guest = nullptr;
    if (visiting) {
        guest = addGirl(whose, true);
        // The player may be home again before the two seconds are over, and then there is no guest
        // left to speak.
        after(GUEST_GREETS, [this] {
            if (guest) guest->findTheDialogData(Companion::ENTERING, 0);
        });
        setText("titleLabel", "来到" + visiting->ownerName + "家做客");
        setText("visitTip", "12-13点、18-19点来" + visiting->ownerName + "家，出游得到的体力加倍");
        setText("ownerLabel", visiting->ownerName + "的家");
    } else {
        setText("titleLabel", "陪她喝杯茶，说说话");
        // This must follow the loop over AT_HOME, which has just shown btnDefend even if the
        // module for it is still closed.
        checkModules();
    }
    showTask();
    showSign();
}

void HaremHome::visit(const ModelCapture::Visit& where) {
    // addressed() reads this, so it is set before the marks are asked for.
    visiting = where;
    model<ModelCapture>().reqSignData(addressed());
    showUiByType();
}

void HaremHome::goback() {
    if (!visiting) return close();
    // What is answered from now on belongs to a visit that is over.
    visiting.reset();
    // The guest stays in sight until the screen is dark, and only then is the home rebuilt. The
    // list from which visits start opens again on top of it.
    travel("正在回家…", lifetime().guard([this] {
        model<ModelCapture>().reqSignData(addressed());
        showUiByType();
        openCapture();
    }));
}

// Somebody has invited her out while the player sat with her. What he is doing he may end first.
void HaremHome::followHer() {
    const auto* absence = model<ModelCapture>().searchBeCaptureGirl(beautyKey);
    // He is busy while another module is in front, while a guide is running, or during an evening,
    // which onIntimateSceneBtn adds as a direct child of this view. In these cases nothing is
    // remembered: the question comes up again with the next REQHAREMDATABACK.
    const bool isBusy = viewsManager().getCurrentModuleName().module != moduleName ||
                        session().get<GuideManager>().currentGuideView ||
                        std::ranges::any_of(getChildren(), [](const std::shared_ptr<Node>& child) {
                            return dynamic_cast<Evening*>(child.get());
                        });
    if (!absence || visiting || isBusy) return;
    AlertView::showMessage(absence->complyName + "登门拜访，请" + row["name"].text() + "去喝茶了");
    close();
}

// --- What opens from here

// Two buttons move up while the player can't challenge anybody yet.
void HaremHome::checkModules() {
    if (visiting) return;
    const auto& user = model<ModelUser>();
    const bool hasCapture = user.isModuleOpen(MODULE_CATPURE);
    setVisible("btnDefend", hasCapture);
    auto place = [&](const char* button, const char* at) {
        getWidget(button).setPosition(getWidget(at).getPosition());
    };
    // While MODULE_CATPURE is closed, btnDefend is hidden, btnCatpure takes its place and
    // btnExplore takes that of btnCatpure. The positions come from placeholders in the layout, so
    // calling this repeatedly moves nothing further.
    place("btnCatpure", hasCapture ? "placeCapture" : "placeDefend");
    place("btnExplore", hasCapture ? "placeExplore" : "placeCapture");
    const std::pair<const char*, bool> buttons[] = {{"btnCatpure", hasCapture},
                                                    {"btnExplore", user.isModuleOpen(MODULE_EXPLORE)}};
    // Grey is only a look. The button still answers, and openModule then says from which level on
    // it opens.
    for (auto [button, isOpen] : buttons)
        isOpen ? ShaderUtil::undoGrays(getWidget(button)) : ShaderUtil::doGrays(getWidget(button));
}

void HaremHome::openModule(int module, const std::function<void()>& open) {
    if (model<ModelUser>().isModuleOpen(module)) return open();
    AlertView::showMessage(whenOpen(module, "{0}级以后开放"));
}

// Who is at home and guards nobody else can stay with her.
static std::vector<LineUpMember> getDefendCharacters(int beautyKey) {
    const auto& harem = model<ModelHarem>();
    // Partners who already guard her keep their place in the list, and the others get position 0.
    const auto& placed = harem.girlAt(beautyKey).formations;
    std::vector<LineUpMember> members;
    for (const Partner* partner : model<ModelRole>().listCharacters())
        if (harem.isFreeFor(beautyKey, partner->id))
            members.push_back({.id = partner->id,
                               .fatherid = partner->fatherid,
                               .level = partner->level,
                               .position = placed.contains(partner->id) ? placed.at(partner->id) : 0});
    return members;
}

void HaremHome::openDefence() {
    // The callbacks hold just her key and not this view. The candidates are gathered anew whenever
    // they are asked for, so they follow changes in the formations.
    SpecialEmbattleView::show({.candidates = [key = beautyKey](auto take) { take(getDefendCharacters(key)); },
                               .change =
                                   [key = beautyKey](int64_t partner, int place, auto answered) {
                                       model<ModelHarem>().changeEmbattle_REQ(key, partner, place, answered);
                                   },
                               .tips = row["embattleTips"].text()},
                              204);
}

void HaremHome::openCapture() {
    openOverMask(std::make_shared<HaremCapture>(
                     lifetime().guard([this](const ModelCapture::Visit& where) { visit(where); })),
                 {.keepShown = true});
}

void HaremHome::openSign() {
    // The red point serves as the state here: showSign shows it exactly when no mark bears the
    // player's name. Hiding it for another reason would also stop him from leaving a mark.
    if (!getWidget("btnSignRed").isVisible()) return AlertView::showMessage("已经留过名了");
    popup<HaremCaptureSign>(Record{{"beautyKey", addressed()}});
}

// --- An evening together

void HaremHome::onIntimateSceneBtn() {
    // This is remembered to find out, when the answer comes, whether the player is still in the
    // same place.
    const int64_t where = addressed();
    const auto wake = untilAnswered("btnIntimate");
    // wake is called before anything is checked, so it also hears of answers that bring nothing or
    // come too late.
    auto begin = lifetime().guard([this, where, wake](const Value& stamina) {
        wake(true);
        // Whoever has left meanwhile has it all the same, but doesn't see it.
        if (stamina.isNothing() || where != addressed()) return;
        setRed();
        const Evening::Home home{getWidget("room"), getWidget("uiPanel"), shownGirl(),
                                 visiting ? visiting->fatherKey : beautyKey};
        add<Evening>(getSize(), home, stamina,
                     [this] { shownGirl().findTheDialogData(Companion::AFTER_EVENING, gifts->getLevel()); });
    });
    // At home the request takes beautyKey, not `where`, which is her id there and serves only for
    // the comparison above.
    if (visiting)
        model<ModelCapture>().reqOtherHaremIntimateScene(where, begin);
    else
        model<ModelHarem>().reqIntimateScene(beautyKey, begin);
}

// --- What waits

void HaremHome::setRed() {
    const auto& capture = model<ModelCapture>();
    // The other buttons marked below belong to the player's own home and are hidden during a
    // visit, so this one is enough.
    if (visiting) return setVisible("btnIntimateRed", !capture.hadEvening(visiting->beautyKey));
    const bool isFree = model<ModelProp>().getPropNum(HaremRules::eveningItem()) > 0 ||
                        HaremRules::isEveningFree(girl().eveningTime);
    // Both conditions are needed: with loveLimit 3, an item in the bag marks nothing at level 2.
    // The level is the one GiftPanel shows, so a gift that reaches 3 lights the point before the
    // server has answered.
    setVisible("btnIntimateRed", isFree && gifts->getLevel() >= row["loveLimit"].integer());
    setVisible("btnAskRed",
               model<ModelProp>().getPropNum(HaremRules::ticket()) > 0 || model<ModelHarem>().isGamePaid);
    setVisible("btnCatpureRed", model<ModelUser>().isModuleOpen(MODULE_CATPURE) &&
                                    (capture.checkJIliRed() || capture.checkIntimateSceneRed()));
}

void HaremHome::showSign() {
    setRed();
    const auto& signs = model<ModelCapture>().getSigns();
    setVisible("btnSignRed", std::ranges::none_of(signs, [](const ModelCapture::Mark& mark) {
                   return mark.markName == model<ModelUser>().getName();
               }));
    Widget& layer = getWidget("signs");
    layer.removeChildren();
    // The first mark stands highest and the rest go down from there: at home at 340, 190 and 40,
    // on a visit at 470, 320 and 170. Marks beyond the third aren't drawn.
    float y = (visiting ? GUEST_MARKS_FROM : MARKS_FROM) + (MARKS - 1) * MARK_STEP;
    for (size_t i = 0; i < signs.size() && i < MARKS; i++, y -= MARK_STEP)
        layer.add<HaremCaptureSignItem>(signs[i], !visiting)->setPosition(0, y);
}

// --- Her requests

void HaremHome::checkTask() {
    // A finished request or a new offer goes before the usual greeting, and talkOfTask handles
    // both.
    if (girl().taskIsCom() || !girl().getOfferedTask().isNothing())
        talkOfTask();
    else
        own->findTheDialogData(Companion::ENTERING, gifts->getLevel());
}

// She asks for something, or hears that it is done.
void HaremHome::talkOfTask() {
    own->fallSilent();
    if (girl().taskIsCom()) own->changeCloth(girl().getTask(girl().taskKey));
    // What stands about makes room for her words.
    Widget& controls = getWidget("uiPanel");
    controls.run(fadeOut(0.2));
    auto* talk = createWithMask<HaremTask>(Record{{"beautyKey", beautyKey}},
                                           {.opacity = 0, .popup = true, .noPopEffect = true});
    // The controls belong to this view, so the binding is tied to its lifetime and the reference
    // isn't used after it.
    talk->events.bind(GONE, lifetime(), [&controls] { controls.run(fadeIn(0.2)); });
}

void HaremHome::showTask() {
    const Value task = girl().getTask(girl().taskKey);
    // A task key without a row in the table also hides the panel, so the texts below always have a
    // row to read.
    const bool isShown = !visiting && girl().hasTask() && !task.isNothing();
    setVisible("Panel_Task", isShown);
    if (!isShown) return;
    setText("taskRoleName", task["name"]);
    setText("taskLabel", task["taskObj"]);
    setText("taskCount", "(" + std::to_string(girl().taskValue) + "/" +
                             std::to_string(girl().taskGoal(girl().taskKey)) + ")");
    getWidget("taskCount").setColor(HEX2RGB(girl().taskIsCom() ? "#1ae032" : "#fffddb"));
    setVisible("taskDone", girl().taskIsCom());
}
