#pragma once

#include "engine/base/timers.h"
#include "engine/base/value.h"
#include "engine/scene/node.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// What the tutorial can point into: a view, a scene, a cell.
class Guided {
public:
    virtual ~Guided() = default;
    // The node that a step names, "btnEquip", or nothing.
    virtual Node* guideTarget(std::string_view name) = 0;
    // By what a step picks one of several views of a kind: "config.id" is a field of what the view shows. One
    // that holds a struct answers these names itself.
    virtual Value guideField(std::string_view path) const = 0;
};

// What a step of the tutorial points at: a node in a view of that module, or the view "self". Where there are
// several, the one whose field reads so, and another one as well if that is named.
struct GuideTarget {
    std::string view, node, field, value, otherField{}, otherValue{};
};

// What a room says of the steps that point into one of its views. Where nothing is to be done, for it has
// been done or can't be now, the tutorial goes on behind them:
//
//     rooms.offer(GuidedWork{PopCardsView::moduleName, [](GuideTarget&) { return !hasDrawn(); }});
struct GuidedWork {
    std::string view;
    // Whether there is something to do. It may say more closely at what the step points.
    std::function<bool(GuideTarget& target)> isDue;
};

// Which guide of the tutorial shows a module, from when it has opened. One that is called waits until its
// room raises GUIDE_BRANCH_CHECK_MODULE_OPEN.
//
//     rooms.offer(OpeningGuide{MODULE_ARENA, 301});
struct OpeningGuide {
    int module, guide;
    bool isCalled = false;
};

// The field at the end of a dotted path through records, or nothing.
Value fieldAt(Value record, std::string_view path);

// Knows which views are on stage, by module, so that the tutorial finds what it points at, and takes the step
// under way off the screen. It never keeps a view alive.
class GuideManager {
public:
    void addInstance(std::string_view moduleName, Node& view);
    void removeInstance(std::string_view moduleName, const Node& view);
    // The views of that module, the last one first. With a field, only those whose field reads so:
    // getInstances("game.views.copy.CopyItem", "config.id", 19).
    std::vector<Node*> getInstances(std::string_view moduleName, std::string_view field = {},
                                    const Value& value = {}) const;
    // The last one of them, or nothing.
    Node* getInstance(std::string_view moduleName, std::string_view field = {},
                      const Value& value = {}) const;

    // Gives up a step that is about to open, and takes away one that is open: before an effect that needs the
    // whole screen.
    void clearGuideDelay();
    void clearGuide();

    // The step under way, as the tutorial keeps it here: the timer and the blocker of one that is about to
    // open, and what shows an open one.
    Timers::Id handlerDelay = 0;
    Weak<Node> layerBg, currentGuideView, smallAssistant;

private:
    struct Entry {
        std::string moduleName;
        Weak<Node> view;
    };
    // In the order in which they came, and where each stands there: every face of a long list is one.
    std::map<uint64_t, Entry> instances;
    std::unordered_multimap<const Node*, uint64_t> places;
    uint64_t lastPlace = 0;
};
