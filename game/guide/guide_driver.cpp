#include "game/guide/guide_driver.h"

#include "engine/engine.h"
#include "engine/widgets/button.h"
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/guide/guide_view.h"
#include "game/guide/model_guide.h"
#include "game/guide/reach.h"
#include "game/guide/small_assistant.h"
#include "game/lineup/embattle_guide_data.h"
#include "game/link/socket_controller.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/town/main_scene.h"

#include <algorithm>
#include <ranges>

// How often it looks around, and the least time from finding a target to pointing at it: a finger that still
// taps the last one meets nothing new.
static constexpr double LOOK = 0.1, OPENING = 0.3;
// How long the player may be elsewhere, and a target be missing, before the guide goes another way.
static constexpr double PATIENCE = 4, LONG_PATIENCE = 8;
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

void GuideDriver::look() {
    const std::string top = viewsManager().getCurrentModuleName().module;
    if (top != LINE_UP) home.get<EmbattleGuideData>() = {};
    if (tried && !hasEffect()) return;
    if (step)
        keepUp(top);
    else
        search(top);
}

void GuideDriver::search(const std::string& top) {
    guide.dropLateBranch();
    const GuideStep* due = guide.getCurrentGuide();
    const double now = home.timers.now();
    if (due != sought.step || top != sought.top) sought = {due, top, now, now, {}};
    // What the server hasn't told yet can't open.
    if (!socket.isConnected() || socket.isAwaited()) sought.since = now;
    if (!socket.isConnected() || socket.isBusy()) sought.toldSince = now;
    const double waited = now - sought.since, told = now - sought.toldSince;

    if (top == MainScene::moduleName && (!due || !due->isInTown())) {
        if (waited > PATIENCE) findBack();
    } else if (due && due->isInTown() && !isBuilt(*due)) {
        guide.passOver();
    } else if (due && top == due->root) {
        if (!pointAt(*due) && told > LONG_PATIENCE) guide.complete(*due);
    } else if (due && due->isInTown()) {
        // Over the dungeon the town's entries can be reached as well.
        if (top == DUNGEON_MAP) pointAt(*due);
        if (!step) guide.arriveAt(top);
    } else if (due && waited > PATIENCE) {
        guide.repeatStepOn(top);
    }
}

// Once for each step: who strays from it again wants to go elsewhere, unless it was the line's doing.
void GuideDriver::findBack() {
    const double now = sought.since = home.timers.now(), told = now - sought.toldSince;
    if (std::exchange(lostBefore, socket.changesLost) != socket.changesLost) strayed.clear();
    if (strayed.insert(guide.getRecord()).second || told < PATIENCE)
        guide.recoverGuide();
    else if (guide.getCurrentGuide())
        guide.passOver();
}

// --- What it points at

// For the moment, while something else is under way.
static bool isGreyed(const Node& node) {
    auto* button = dynamic_cast<const Button*>(&node);
    return button && !button->isTouchEnabled();
}

// Of several the first one that can be touched.
static Node* find(const GuideManager& manager, const GuideTarget& wanted) {
    Node* outOfReach = nullptr;
    const std::vector<Node*> views = manager.getInstances(wanted.view, wanted.field, wanted.value);
    for (Node* view : std::views::reverse(views)) {
        auto* guided = dynamic_cast<Guided*>(view);
        Node* node = wanted.node == "self" ? view : guided ? guided->guideTarget(wanted.node) : nullptr;
        if (!node || isGreyed(*node)) continue;
        if (reachOf(*node) == Reach::Free) return node;
        outOfReach = node;
    }
    return outOfReach;
}

static Vec2 placeOf(const Node& node) {
    return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
}

// As far as the room knows that it points into.
static bool isDue(GuideTarget& wanted) {
    auto* work =
        app().rooms.offered<GuidedWork>([&](const GuidedWork& one) { return one.view == wanted.view; });
    return !work || work->isDue(wanted);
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

// False when there is no such thing. What is there may take its time until it can be touched.
bool GuideDriver::pointAt(GuideStep due) {
    if (!isDue(due.targets[0])) {
        guide.passOver(&GuideStep::isOnScreen);
        return true;
    }
    target = find(manager, due.targets[0]);
    secondTarget = due.isDrag() ? find(manager, due.targets[1]) : nullptr;
    if (!target || (due.isDrag() && !secondTarget)) return false;
    if (!turnTownTo(*target)) return true;

    const Vec2 place = placeOf(*target);
    const bool isStill = (place - std::exchange(sought.place, place)).length() < STILL;
    if (isStill && canTouchTargets()) {
        step = std::move(due);
        open();
    }
    return true;
}

bool GuideDriver::canTouchTargets() const {
    return reachOf(*target) == Reach::Free && (!secondTarget || reachOf(*secondTarget) != Reach::Hidden);
}

// --- The step under way

void GuideDriver::open() {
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
    if (manager.smallAssistant) {
        if (view) view->setVisible(false);
        return;
    }
    const bool isThere = target && (!step->isDrag() || secondTarget) &&
                         (top == step->root || (top == DUNGEON_MAP && step->isInTown()));
    const bool isUnderWay = manager.handlerDelay || view;
    if (!isThere || !isUnderWay) return drop();
    const bool canTouch = canTouchTargets();
    if (view)
        view->setVisible(canTouch);
    else if (!canTouch)
        drop();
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
    if (!isLost && !(isRefused && strayed.insert(guide.getRecord()).second)) guide.complete(tried->step);
    tried.reset();
    completedAt = home.timers.now();
    return true;
}

void GuideDriver::drop() {
    step.reset();
    manager.clearGuideDelay();
    manager.clearGuide();
}
