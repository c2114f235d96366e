#pragma once

#include "engine/base/timers.h"
#include "engine/scene/stage.h"
#include "game/stage/stacked_node.h"

#include <map>
#include <string>

// Stacks every screen of the game. A scene has four layers in a fixed order: views, UI, popups and top. One
// system layer follows the running scene and holds alerts, the marquee and the black bands of tall screens.
// Opening and closing plays the sounds and brings the town's bars up to date.
//
// While a battle is on stage the rooms stand in the scene below it, and so does what they open: news may come
// at any time.
class ViewsManager {
public:
    static constexpr int zOrderViews = 1, zOrderUI = 2, zOrderPopUp = 3, zOrderTop = 4, zOrderSystem = 5;

    ViewsManager();

    // Every scene reports itself when it enters.
    void changeScene(const std::string& sceneName, Scene* scene);
    const std::string& getCurrentSceneName() const { return curSceneName; }

    // Puts a full-screen view on top. The views below are hidden, unless `keepShown`, or removed with
    // `clean`; windows wait until it closes.
    void addView(std::shared_ptr<StackedNode> view, bool clean = false, bool keepShown = false);
    // Puts a window over the views; earlier windows stay as they are, unless `clean`.
    void popup(std::shared_ptr<StackedNode> window, bool clean = false);
    // Closes the windows that have been opened since that view or window.
    void closeWindowsOver(const StackedNode& view);
    // Opens what a module opens; each has a door of its own. What came through it before and still lies below
    // isn't opened over itself: it is returned to.
    void enter(int door, const std::function<void()>& open);
    // Above the views, above everything in the rooms' scene or in the one on stage, and above every scene.
    // They need a scene on stage.
    void addUI(std::shared_ptr<Node> node);
    void addToTop(std::shared_ptr<Node> node);
    void addToStage(std::shared_ptr<Node> node);
    void addToSystem(std::shared_ptr<Node> node);
    void hideUI() { setUIVisible(false); }
    void showUI() { setUIVisible(true); }

    // The module on top, as "game.views.copy.CopyView", and whether it is a window.
    struct Top {
        std::string module;
        bool isPopup = false;
    };
    Top getCurrentModuleName() const;
    // The view on top, or the scene, whatever windows lie over it: its bars are shown.
    std::string getCurrentView() const;
    // Whether that module is open anywhere in the stack.
    bool isOpen(std::string_view module) const { return find(module) != nullptr; }
    // Leads back to that module if it is open somewhere below: what has been opened over it closes. A module
    // that opens later than it is entered, or through several doors, asks this first.
    bool returnTo(std::string_view module);

    // Drops pictures that nothing shows: at the next frame with noDelay, else in a second, and only when they
    // take much room.
    void clearCache(bool noDelay = false);
    // Forgets every scene's layers.
    void clear();

    // Lives through every change of scene: the home of movements that must outlive a view.
    Node& getSystemLayer() { return *layerSystem; }

    // The town, while it stands, shows its bars by the module on top and rests while something covers it.
    struct Town {
        std::function<void(const std::string& module)> refreshUIElement;
        std::function<void()> stopMainActions, recoverMainActions;
    };
    void setTown(Town newTown) { town = std::move(newTown); }

private:
    struct Layers {
        std::shared_ptr<Node> views, ui, popup, top;
        std::vector<std::shared_ptr<Node>> all() const { return {views, ui, popup, top}; }
    };
    Layers* layersOf(const std::string& sceneName);
    Layers* current() { return layersOf(curSceneName); }
    const Layers* current() const { return const_cast<ViewsManager*>(this)->current(); }
    Layers* home();
    const Layers* home() const { return const_cast<ViewsManager*>(this)->home(); }
    StackedNode* find(std::string_view module, int door = 0) const;
    void returnTo(const StackedNode& view);
    bool isBelow(const StackedNode& view);
    void drop(const std::string& sceneName);
    void setUIVisible(bool visible);
    void add(Node& layer, std::shared_ptr<StackedNode> view,
             std::function<void(const StackedNode& gone)> onClosed);
    void closed(const StackedNode& gone);
    void bringWindowsBack(const StackedNode& gone);
    void refreshBars();

    std::map<std::string, Layers> scenes;
    // The windows that each view has put aside until it closes.
    std::map<const Node*, std::vector<Weak<Node>>> windowsAside;
    std::shared_ptr<Node> layerSystem;
    std::string preSceneName, curSceneName;
    Weak<Scene> curScene;
    Town town;
    // How many have been opened so far, and through which door the next one comes.
    int opened = 0, door = 0;
    Timers::Id handleClearCache = 0;
    // While a scene's layers go down as a whole, nobody closes a view: no sounds, no news for the guide.
    bool dropping = false;
};

ViewsManager& viewsManager();
