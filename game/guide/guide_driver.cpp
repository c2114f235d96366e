#include "game/guide/guide_driver.h"

#include "engine/engine.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/guide/guide_view.h"
#include "game/guide/model_guide.h"
#include "game/guide/reach.h"
#include "game/guide/small_assistant.h"
#include "game/lineup/embattle_guide_data.h"
#include "game/link/socket_controller.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/story/story_view.h"
#include "game/town/main_scene.h"

#include <algorithm>
#include <ranges>

// How often it looks around, and the least time from finding a target to pointing at it: a finger that still
// taps the last one meets nothing new.
static constexpr double LOOK = 0.1, OPENING = 0.3;
// How long the player does nothing, and sees nothing to do, before he is shown the way; longer where no guide
// has brought him, for he may be reading. And how often he is led back to the same step. After that he wants
// to go elsewhere, or it can't be done.
static constexpr double PATIENCE = 2, READING = 7;
static constexpr int MOST_LED = 3;
// What closes a screen.
static constexpr const char* WAYS_OUT[] = {"btnClose", "btn_close", "btnBack",  "Button_Back", "back",
                                           "btn_back", "Button_3",  "Button_5", "touch"};
// What moves faster from one look to the next is still on its way.
static constexpr float STILL = 4;

static constexpr const char* LINE_UP = "game.views.embattle.EmbattleView";

GuideDriver::GuideDriver()
    : manager(home.get<GuideManager>()),
      guide(home.get<ModelGuide>()),
      socket(home.get<SocketController>().socket) {}

void GuideDriver::begin() {
    const auto& user = home.get<ModelUser>();
    guide.needGuide = user.getRoleValue("needGuide").isYes();
    guide.readRecord(user.getRoleValue("guideString"));
    guide.recoverGuide();
    if (!guide.needGuide || timer) return;
    timer = every(LOOK, [this] { look(); });
}

// --- What is due

// Whether the player can enter what the town's step points at.
static bool isBuilt(const GuideStep& step) {
    constexpr std::string_view BUILDING = "build_";
    const std::string& name = step.targets[0].node;
    const Module* module = name.starts_with(BUILDING)
                               ? app().rooms.in(Value(name.substr(BUILDING.size())).integer())
                               : app().rooms.behind(name);
    return module && module->open && (!module->number || canEnter(module->number));
}

// Whether there is anything to do, as far as the room knows that it points into.
static bool hasWork(GuideTarget& wanted) {
    auto* work =
        app().rooms.offered<GuidedWork>([&](const GuidedWork& one) { return one.view == wanted.view; });
    return !work || work->isDue(wanted);
}

// Whether the guide that is due comes by that screen.
static bool leadsThrough(const GuideStep* due, const std::string& top) {
    return due && std::ranges::any_of(GuideStep::all(due->isBranch), [&](const GuideStep& step) {
               return step.guide == due->guide && step.root == top;
           });
}

// Not in a battle, nor in a story.
static bool isAtHome() {
    return viewsManager().getCurrentSceneName() == "MainScene" &&
           !viewsManager().isOpen(StoryView::moduleName);
}

void GuideDriver::look() {
    const std::string top = viewsManager().getCurrentModuleName().module;
    if (top != LINE_UP) home.get<EmbattleGuideData>() = {};
    if (tried && !hasEffect()) return;
    if (step)
        keepUp(top);
    else if (isAtHome())
        search(top);
    else
        rest();
}

// Nobody is led anywhere while he fights or reads.
void GuideDriver::rest() {
    sought = {};
    if (wayOut) wayOut->remove();
}

void GuideDriver::search(const std::string& top) {
    guide.dropLateBranch();
    const GuideStep* due = guide.getCurrentGuide();
    const double now = home.timers.now();
    // What the server hasn't told yet can't open, and nobody is lost before a question.
    const bool isTold = socket.isConnected() && !socket.isAwaited(),
               isAsked = manager.getInstance(AlertView::moduleName);
    if (due != sought.step || top != sought.top || !isTold || isAsked) sought = {due, top, now, sought.place};
    const double patience = guide.isBeginning() || leadsThrough(due, top) ? PATIENCE : READING;
    const bool isLost = std::min(now - sought.since, engine().stage.getIdleTime()) > patience;
    if (!isLost && wayOut) wayOut->remove();

    if (due) {
        if (due->isInTown() && !isBuilt(*due)) return guide.passOver();
        // A screen that was there at the last look, too, and not just between two others.
        if (sought.since < now && guide.follow(top)) return;
        GuideStep wanted = *due;
        if (!hasWork(wanted.targets[0])) {
            // Perhaps it has yet to be told.
            if (!socket.isBusy()) guide.complete(*due);
            return;
        }
        // Over the dungeon the town's entries can be reached as well.
        if ((top == due->root || (top == DUNGEON_MAP && due->isInTown())) && pointAt(wanted)) return;
    }
    if (!isLost || wayOut) return;
    if (led.record != guide.getRecord()) led = {guide.getRecord()};
    if (led.times == MOST_LED) return guide.passOver();
    // Nothing leads out of the town: what doesn't show there for so long can't be done.
    const bool isMissing =
        due && due->isInTown() && top == due->root && !(target && reachOf(*target) == Reach::Covered);
    if (isMissing) sought.since = now;
    if (isMissing || guide.recoverGuide(top) || (due && showWayOut(top) && top == due->root)) led.times++;
}

// --- What it points at

// For the moment, while something else is under way.
static bool isGreyed(const Node& node) {
    auto* button = dynamic_cast<const Button*>(&node);
    return button && !button->isTouchEnabled();
}

static bool canTouch(const Node& node) {
    return !isGreyed(node) && reachOf(node) == Reach::Free;
}

// Of several the first one that can be touched.
static Node* find(const GuideManager& manager, const GuideTarget& wanted) {
    Node* outOfReach = nullptr;
    const std::vector<Node*> views = manager.getInstances(wanted.view, wanted.field, wanted.value);
    for (Node* view : std::views::reverse(views)) {
        auto* guided = dynamic_cast<Guided*>(view);
        if (!wanted.otherField.empty() &&
            !(guided && guided->guideField(wanted.otherField) == wanted.otherValue))
            continue;
        Node* node = wanted.node == "self" ? view : guided ? guided->guideTarget(wanted.node) : nullptr;
        if (node && canTouch(*node)) return node;
        if (node) outOfReach = node;
    }
    return outOfReach;
}

static Vec2 placeOf(const Node& node) {
    return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
}

// A building of the town has to be turned into sight. False while the island still rises.
static bool turnTownTo(const Node& target) {
    auto* building = dynamic_cast<const Building*>(&target);
    auto* town = dynamic_cast<MainScene*>(engine().stage.getScene());
    if (!building || !town) return true;
    if (!town->getWidget("layerRoleInfo").isVisible()) return false;
    town->turntoNpc(building->place.slot, {});
    return true;
}

// A finger may have dragged it out of its list's sight.
static void scrollTo(const Node& target) {
    if (!target.isRunning() || target.isPointVisible(placeOf(target))) return;
    for (Node* around = target.getParent(); around; around = around->getParent())
        if (auto* list = dynamic_cast<ScrollView*>(around))
            return list->showInMiddle(list->getContent().fromScreen(placeOf(target)));
}

// False when it can't be touched. What is still on its way there is waited for.
bool GuideDriver::pointAt(const GuideStep& due) {
    target = find(manager, due.targets[0]);
    secondTarget = due.isDrag() ? find(manager, due.targets[1]) : nullptr;
    if (!target || (due.isDrag() && !secondTarget)) return false;
    if (!turnTownTo(*target)) return true;
    if (!canTouchTargets()) {
        if (engine().stage.getIdleTime() > LOOK) scrollTo(*target);
        return false;
    }
    const Vec2 place = placeOf(*target);
    if ((place - std::exchange(sought.place, place)).length() >= STILL) return true;
    target = &answeringPartOf(*target);
    step = due;
    open();
    return true;
}

bool GuideDriver::canTouchTargets() const {
    return canTouch(*target) && (!secondTarget || reachOf(*secondTarget) != Reach::Hidden);
}

// Whoever only looks around there isn't kept from it: it is gone as soon as he touches anything.
bool GuideDriver::showWayOut(const std::string& top) {
    for (const char* name : WAYS_OUT) {
        Node* way = find(manager, {top, name});
        if (!way || !canTouch(*way)) continue;
        auto shown = std::make_shared<GuideView>(GuideStep::wayOut(top, name), *way);
        wayOut = shown.get();
        viewsManager().addToTop(std::move(shown));
        return true;
    }
    return false;
}

// --- The step under way

void GuideDriver::open() {
    if (wayOut) wayOut->remove();
    auto cover = std::make_shared<GuideCover>();
    cover->setSize(engine().stage.getSize());
    cover->listenToTouches({});
    manager.layerBg = cover.get();
    constexpr int ABOVE_ALL = 20;
    engine().stage.getScene()->addChild(std::move(cover), ABOVE_ALL);

    const double rest = guide.isRecovering() ? 0 : step->delay - (home.timers.now() - completedAt);
    manager.handlerDelay = engine().timers.after(std::max(OPENING, rest), lifetime().guard([this] {
        manager.clearGuideDelay();
        if (std::pair now{step->guide, step->seq}; std::exchange(spokenFor, now) == now) return show();
        SmallAssistant::beforeStep(step->guide, step->seq, lifetime().guard([this] { show(); }));
    }));
}

void GuideDriver::show() {
    if (!step || !target || (step->isDrag() && !secondTarget)) return drop();
    auto shown = std::make_shared<GuideView>(*step, *target, secondTarget.get(), [this] { completed(); });
    view = shown.get();
    manager.currentGuideView = shown.get();
    auto& hint = home.get<EmbattleGuideData>();
    hint = {};
    if (step->isDrag()) hint = {Value(step->targets[0].value).integer(), step->targets[1].node};
    viewsManager().addToStage(std::move(shown));
    // The story brings many pictures of its own.
    if (step->guide == STORY_GUIDE) viewsManager().clearCache(true);
}

// Whatever is in the way of the target, and whatever takes the guide away, leaves the player free.
void GuideDriver::keepUp(const std::string& top) {
    if (view && view->isHeld()) return;
    if (view) view->setVisible(!manager.smallAssistant);
    if (manager.smallAssistant) return;
    const bool isThere = target && (!step->isDrag() || secondTarget) &&
                         (top == step->root || (top == DUNGEON_MAP && step->isInTown()));
    const bool isUnderWay = manager.handlerDelay || view;
    if (!isThere || !isUnderWay || !canTouchTargets()) drop();
}

void GuideDriver::completed() {
    tried = Tried{*std::exchange(step, {}), socket.changesRefused, socket.changesLost};
    // What was touched hears of it next, and may ask whether it was guided.
    view->setVisible(false);
    view->run(removeSelf());
}

// The step is done when all that the player has asked for with it is done. When nobody knows, it is due again
// as soon as the room knows how things stand; when the server has refused, he tries once more.
bool GuideDriver::hasEffect() {
    const bool isLost = socket.changesLost != tried->lost,
               isRefused = socket.changesRefused != tried->refused;
    if (!socket.isConnected() || socket.isChanging() || (isLost && socket.isAwaited())) return false;
    const std::pair now{tried->step.guide, tried->step.seq};
    if (!isLost && !(isRefused && std::exchange(refused, now) != now)) guide.complete(tried->step);
    tried.reset();
    completedAt = home.timers.now();
    return true;
}

void GuideDriver::drop() {
    step.reset();
    manager.clearGuideDelay();
    manager.clearGuide();
}
