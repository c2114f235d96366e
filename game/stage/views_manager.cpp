/*
 * Keeps four layers of nodes for each scene name and decides which of them a new view or window
 * joins, what it hides meanwhile and what comes back when it closes. changeScene hangs the layers
 * into the scene that reports itself; without a scene there is no place, and what should open is
 * buried instead. addView and popup both end in add, which ties the node's GONE event to closed:
 * sound, guide, bars, then pictures. The number and the door that add gives each node are what
 * closeSince and isBelow go by later.
 */
#include "game/stage/views_manager.h"

#include "engine/base/error.h"
#include "engine/draw/textures.h"
#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/sound/audio.h"
#include "game/session/config.h"
#include "game/session/messager_center.h"
#include "game/session/session.h"

#include <algorithm>

static constexpr const char* OPEN_SOUND = "res/sound/normalSound/dakaijiemian.mp3";
static constexpr const char* CLOSE_SOUND = "res/sound/normalSound/guanbijiemian.mp3";
static constexpr const char* MAIN_SCENE = "game.scenes.MainScene";

static constexpr double CLEAN_UP_DELAY = 1;
// Half of a tiny excess would be a hairline: an excess of 1 gives 0.5, which is raised to 2.
static constexpr float LEAST_BAND = 2;

static std::shared_ptr<Node> makeLayer() {
    auto layer = std::make_shared<Node>();
    layer->setSize(engine().stage.getSize());
    return layer;
}

static void tellGuide(Event event, const std::string& root) {
    raise(event, Record{{"root", root}});
}

ViewsManager::ViewsManager() : layerSystem(makeLayer()) {
    Size screen = engine().stage.getSize();
    float excess = screen.height - CONFIG_SCREEN_ORIGINAL_HEIGHT;
    if (excess <= 0) return;
    // The excess is split evenly: with 100 too many, bands of 50 lie at 0 and at the original
    // height + 50, so that the upper one ends at the screen's edge.
    for (float y : {0.f, CONFIG_SCREEN_ORIGINAL_HEIGHT + excess / 2}) {
        auto band = std::make_shared<ColorLayer>(Color{0, 0, 0, 255},
                                                 Size{screen.width, std::max(excess / 2, LEAST_BAND)});
        band->setPosition(0, y);
        layerSystem->addChild(band, 2);
    }
}

// --- Scenes and their layers

static constexpr const char* BATTLE = "FightScene";

// Null for an unknown name, and for every name once the current scene has gone. Callers take null
// to mean that there is no place.
ViewsManager::Layers* ViewsManager::layersOf(const std::string& sceneName) {
    auto found = curScene ? scenes.find(sceneName) : scenes.end();
    return found == scenes.end() ? nullptr : &found->second;
}

// Where the rooms stand.
ViewsManager::Layers* ViewsManager::home() {
    // Null if the scene before the battle has no layers any more; then the battle's own layers
    // serve.
    Layers* below = curSceneName == BATTLE ? layersOf(preSceneName) : nullptr;
    return below ? below : current();
}

void ViewsManager::drop(const std::string& sceneName) {
    auto found = scenes.find(sceneName);
    if (found == scenes.end()) return;
    // Out of the map before anything is removed, so that whoever asks for these layers while they
    // go down finds none. clear() passes the map's own key as sceneName, which mustn't be read
    // after the erase.
    Layers layers = std::move(found->second);
    scenes.erase(found);
    dropping = true;
    for (auto& layer : layers.all()) {
        layer->removeChildren();
        layer->detach();
    }
    dropping = false;
}

void ViewsManager::changeScene(const std::string& sceneName, Scene* scene) {
    preSceneName = std::exchange(curSceneName, sceneName);
    // A scene that reports itself twice makes both names equal; only this tells it from a new
    // scene of the same name, whose predecessor's layers must go.
    bool sameScene = curScene == scene;
    curScene = scene;

    auto isStart = [](const std::string& name) { return name == "LoginScene" || name == "CreateScene"; };
    bool fromStart = isStart(preSceneName);
    // Going into a battle keeps the views for the way back: the town's, and the opening story's. A scene that
    // follows one of its own name begins anew.
    if (sceneName != BATTLE && (fromStart || isStart(sceneName) || sceneName == "MainScene"))
        if (preSceneName != sceneName || !sameScene) drop(preSceneName);
    if (!scenes.contains(sceneName)) scenes[sceneName] = {makeLayer(), makeLayer(), makeLayer(), makeLayer()};

    // all() lists the layers in the order of the zOrder constants, so counting up gives 1, 2, 3
    // and 4. Neither may change without the other.
    int order = zOrderViews;
    for (auto& layer : scenes[sceneName].all()) {
        if (layer->getParent() != scene) scene->addChild(layer, order);
        order++;
    }
    scene->addChild(layerSystem, zOrderSystem);

    if (!fromStart && !preSceneName.empty() && sceneName == "MainScene") {
        // After a battle the town's layers may still hold views. The popup layer comes second in
        // the loop, so a window wins over a view; with both empty, the root is the scene itself.
        const Layers& layers = *current();
        std::string root = MAIN_SCENE;
        for (auto& layer : {layers.views, layers.popup})
            if (!layer->getChildren().empty())
                if (auto* top = dynamic_cast<StackedNode*>(layer->getChildren().back().get()))
                    root = top->currentModuleName;
        tellGuide(Event::GUIDE_ROOT_VIEW_UPDATE, root);
    }
}

void ViewsManager::clear() {
    // Without a current name, current() and home() find nothing: a view that is opened by another
    // one's closing is buried, and doesn't land in a layer that is about to go.
    preSceneName.clear();
    curSceneName.clear();
    while (!scenes.empty()) drop(scenes.begin()->first);
    // Entries normally leave through bringWindowsBack, which drop() bypasses.
    windowsAside.clear();
}

// --- Views and windows

// Whoever waits until something else closes isn't on top.
static std::string topOf(const Node& layer) {
    auto children = layer.getChildren();
    for (size_t i = children.size(); i-- > 0;)
        if (auto* view = dynamic_cast<StackedNode*>(children[i].get());
            view && !view->isCleanup && view->isVisible())
            return view->currentModuleName;
    return {};
}

ViewsManager::Top ViewsManager::getCurrentModuleName() const {
    const Layers* layers = current();
    if (!layers) return {};
    if (auto window = topOf(*layers->popup); !window.empty()) return {window, true};
    return {getCurrentView(), false};
}

std::string ViewsManager::getCurrentView() const {
    const Layers* layers = current();
    if (!layers) return {};
    const std::string view = topOf(*layers->views);
    // For the town this gives the very text of MAIN_SCENE, with which closed() compares.
    return view.empty() ? "game.scenes." + curSceneName : view;
}

// Door 0 matches every door. Unlike topOf this also finds hidden nodes, since a covered view is
// just what one returns to. The scene on stage comes before the rooms' one, and windows before
// views.
StackedNode* ViewsManager::find(std::string_view module, int door) const {
    for (const Layers* layers : {current(), home()}) {
        if (!layers) continue;
        for (auto& layer : {layers->popup, layers->views})
            for (auto& child : layer->getChildren())
                if (auto* view = dynamic_cast<StackedNode*>(child.get()))
                    if (!view->isCleanup && view->currentModuleName == module &&
                        (!door || view->door == door))
                        return view;
    }
    return nullptr;
}

void ViewsManager::addView(std::shared_ptr<StackedNode> view, bool clean, bool keepShown) {
    Layers* layers = view->manners.inBattle ? current() : home();
    // Its opener may still look at it in this frame.
    if (!layers || isBelow(*view)) return engine().stage.bury(std::move(view));
    // Before the list below is made, so that what is removed here isn't in it.
    if (clean) layers->views->removeChildren();
    // What is in sight now comes back when this one closes, whatever has closed in between.
    std::vector<Weak<Node>> hidden;
    for (auto& earlier : layers->views->getChildren())
        if (!keepShown && earlier->isVisible()) {
            earlier->setVisible(false);
            hidden.emplace_back(earlier.get());
        }
    // Windows would lie in front of it, also the one whose button has opened it.
    auto& aside = windowsAside[view.get()] = {};
    for (auto& child : layers->popup->getChildren())
        if (auto* window = dynamic_cast<StackedNode*>(child.get());
            window && window->isVisible() && !window->manners.staysAbove) {
            window->setVisible(false);
            aside.emplace_back(window);
        }
    // With A, B and C opened in turn, B has hidden A, and C only B. If B closes first, it shows A,
    // and C later skips a B that no longer exists.
    add(*layers->views, std::move(view), [this, hidden](const StackedNode& gone) {
        for (const Weak<Node>& below : hidden)
            if (below) below->setVisible(true);
        bringWindowsBack(gone);
        closed(gone);
    });
    // Only now does getCurrentView find the new view.
    refreshBars();
}

// They wait on when a later view still covers the place of the one that has closed.
void ViewsManager::bringWindowsBack(const StackedNode& gone) {
    const auto aside = windowsAside.extract(&gone);
    if (aside.empty() || !gone.getParent()) return;
    auto views = gone.getParent()->getChildren();
    const StackedNode* later = nullptr;
    // Walks down from the top and keeps the last one met, which is the nearest above the closed
    // one: with A, B, C, D and B gone, that is C. Its list takes the windows over, and they pass
    // on to D if C closes before D.
    for (size_t i = views.size(); i-- > 0 && views[i].get() != &gone;)
        if (auto* view = dynamic_cast<StackedNode*>(views[i].get()); view && !view->isCleanup) later = view;
    for (const Weak<Node>& window : aside.mapped())
        if (window && later)
            windowsAside[later].push_back(window);
        else if (window)
            window->setVisible(true);
}

void ViewsManager::popup(std::shared_ptr<StackedNode> window, bool clean) {
    Layers* layers = window->manners.inBattle ? current() : home();
    if (!layers || isBelow(*window)) return engine().stage.bury(std::move(window));
    if (clean) layers->popup->removeChildren();
    // A window hides nothing when it opens, so nothing has to be shown again.
    add(*layers->popup, std::move(window), [this](const StackedNode& gone) { closed(gone); });
}

void ViewsManager::add(Node& layer, std::shared_ptr<StackedNode> view,
                       std::function<void(const StackedNode& gone)> onClosed) {
    // Taken before the pointer is moved away. The handlers hang on the view's own events, so they
    // use it only while the view exists.
    const StackedNode& added = *view;
    view->events.bind(StackedNode::ENTERED,
                      [&added] { tellGuide(Event::GUIDE_ROOT_VIEW_IN, added.currentModuleName); });
    view->events.bind(StackedNode::GONE, [this, &added, onClosed = std::move(onClosed)] {
        if (!dropping) onClosed(added);
    });
    const StackedNode::Manners manners = view->manners;
    // Numbers grow across all scenes and layers, so the larger one was opened later, whatever the
    // order of the children. The door is 0 for what opens outside enter().
    view->number = ++opened;
    view->door = door;
    layer.addChild(std::move(view), manners.staysAbove ? 1 : 0);
    if (!manners.opensSilently && layer.isRunning()) engine().audio->playSound(OPEN_SOUND);
    if (town.stopMainActions) town.stopMainActions();
}

// Closes what has been opened since in a layer. One is heard for all.
static void closeSince(const Node& layer, const StackedNode& view) {
    // A copy, because dismiss may change the children during the loop; it also keeps each node
    // alive until its turn.
    const std::vector<std::shared_ptr<Node>> opened(layer.getChildren().begin(), layer.getChildren().end());
    for (size_t i = opened.size(); i-- > 0;) {
        auto* later = dynamic_cast<StackedNode*>(opened[i].get());
        if (!later || later->isCleanup || later->number <= view.number) continue;
        if (later->manners.staysAbove || later->manners.isNews) continue;
        // Makes closed() leave out CLOSE_SOUND.
        later->manners.closesSilently = true;
        later->dismiss();
    }
}

void ViewsManager::closeWindowsOver(const StackedNode& view) {
    // Numbers count across scenes, so the search is for the one scene that holds the view; only
    // its windows close.
    for (const auto& [name, layers] : scenes)
        if (view.getParent() == layers.views.get() || view.getParent() == layers.popup.get())
            return closeSince(*layers.popup, view);
}

void ViewsManager::returnTo(const StackedNode& view) {
    // Not null here: both callers have just found the view in current() or home(). The copy shares
    // ownership, so the layers last through whatever the closings set off.
    const Layers layers = *home();
    for (auto& layer : {layers.popup, layers.views}) closeSince(*layer, view);
}

bool ViewsManager::returnTo(std::string_view module) {
    const StackedNode* view = find(module);
    if (view) returnTo(*view);
    return view;
}

void ViewsManager::enter(int through, const std::function<void()>& open) {
    // Putting the former door back lets calls nest: door 3 entered from within door 1 leaves 1
    // behind again. What opens after this call has returned gets no door.
    const int before = std::exchange(door, through);
    guarded("opening a module", open);
    door = before;
}

bool ViewsManager::isBelow(const StackedNode& view) {
    // If X came through door 4 and Y lies over it, opening X through door 4 again closes Y and
    // returns true; the caller then buries the new X.
    const StackedNode* earlier = door ? find(view.currentModuleName, door) : nullptr;
    if (earlier) returnTo(*earlier);
    return earlier;
}

void ViewsManager::closed(const StackedNode& gone) {
    if (!gone.manners.closesSilently) engine().audio->playSound(CLOSE_SOUND);
    Top top = getCurrentModuleName();
    tellGuide(Event::GUIDE_ROOT_VIEW_BACK_ENTER, top.module);
    refreshBars();
    // The town moves again only when neither a window nor a view is left over it.
    if (top.module == MAIN_SCENE && town.recoverMainActions) town.recoverMainActions();
    if (curSceneName != "CreateScene" && !gone.manners.keepsPictures) clearCache();
}

void ViewsManager::refreshBars() {
    if (town.refreshUIElement) town.refreshUIElement(getCurrentView());
}

void ViewsManager::addUI(std::shared_ptr<Node> node) {
    // Without a scene the node is simply let go.
    if (Layers* layers = home()) layers->ui->addChild(std::move(node));
}

void ViewsManager::addToTop(std::shared_ptr<Node> node) {
    if (Layers* layers = home()) layers->top->addChild(std::move(node));
}

void ViewsManager::addToStage(std::shared_ptr<Node> node) {
    if (Layers* layers = current()) layers->top->addChild(std::move(node));
}

void ViewsManager::addToSystem(std::shared_ptr<Node> node) {
    // This layer exists from the constructor on, so it takes nodes even before the first scene.
    layerSystem->addChild(std::move(node));
}

void ViewsManager::setUIVisible(bool visible) {
    if (Layers* layers = home()) layers->ui->setVisible(visible);
}

// --- Memory

void ViewsManager::clearCache(bool noDelay) {
    if (!noDelay && engine().pictures.megabytes() < config().SIZE_TEXTURE_CLEAN) return;
    // Several closings lead to one purge, counted from the last: at 0 s and 0.6 s, it comes at 1.6
    // s. A delayed request also replaces an immediate one that hasn't run yet.
    engine().timers.cancel(handleClearCache);
    handleClearCache = engine().timers.after(noDelay ? 0 : CLEAN_UP_DELAY, [] {
        // What has just closed shows nothing any more.
        engine().stage.forgetBuried();
        engine().pictures.purge();
    });
}
