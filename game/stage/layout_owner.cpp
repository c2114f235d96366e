/*
 * Ties a node to its layout, its touch handlers and its picture sheets. A layout has to be set by
 * loadLayout or useLayout before widgets are looked up by name. Sheet names are kept when the
 * sheets are unloaded, so that reloadSheets can bring them back, and one flag tells whether the
 * whole list is loaded. Lists get a maker function that builds their cells on demand.
 */
#include "game/stage/layout_owner.h"

#include "engine/draw/textures.h"
#include "engine/engine.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list_view.h"
#include "game/stage/display.h"

LayoutOwner::~LayoutOwner() {
    // Does nothing if the sheets have been unloaded already, so none is given back twice.
    unloadSheets();
}

void LayoutOwner::setHandle(std::string_view name, std::function<void()> ended, std::function<void()> began,
                            std::function<void()> moved, std::function<void()> cancelled) {
    // Has to come before getWidget, which throws when there is no layout.
    if (!layout) return;
    addWidgetTouchEventListener(getWidget(name), std::move(ended), std::move(began), std::move(moved),
                                std::move(cancelled));
}

void LayoutOwner::addWidgetTouchEventListener(Widget& widget, std::function<void()> ended,
                                              std::function<void()> began, std::function<void()> moved,
                                              std::function<void()> cancelled) {
    // The handlers are passed by position, so their order here must be kept.
    widget.setTouchHandlers({std::move(ended), std::move(began), std::move(moved), std::move(cancelled)});
}

TouchListener* LayoutOwner::addNodeTouchEventListener(Node& target, std::function<void(const Touch&)> ended,
                                                      std::function<void(const Touch&)> began,
                                                      std::function<void(const Touch&)> moved,
                                                      std::function<void(const Touch&)> cancelled,
                                                      bool swallow, const std::string& tag) {
    // Only this listener is to react.
    if (auto* widget = dynamic_cast<Widget*>(&target)) widget->letTouchesPast();
    // Removal comes before the new record is added, or it would take the new listener away too. A
    // tag counts for the whole owner: using it on a second node ends the listener on the first.
    if (tag != "NOTAG") removeNodeTouchEventListenerByTag(tag);

    TouchListener listener;
    listener.swallow = swallow;
    listener.began = [&target, began = std::move(began)](const Touch& touch) {
        // Returning false turns the touch down, so a touch that starts outside or on a hidden part
        // never calls began.
        if (!target.containsPoint(touch.point) || !target.isPointVisible(touch.point)) return false;
        if (began) began(touch);
        return true;
    };
    listener.moved = std::move(moved);
    // Copied, not moved, because the ended handler below needs it as well.
    listener.cancelled = cancelled;
    listener.ended = [&target, ended = std::move(ended),
                      cancelled = std::move(cancelled)](const Touch& touch) {
        // A finger lifted outside the node counts as cancelled, so of the two callbacks one at
        // most runs.
        auto& callback = target.containsPoint(touch.point) ? ended : cancelled;
        if (callback) callback(touch);
    };
    auto* added = target.listenToTouches(std::move(listener));
    if (tag != "NOTAG") tagged.push_back({tag, &target, added});
    return added;
}

void LayoutOwner::removeNodeTouchEventListenerByTag(const std::string& tag) {
    std::erase_if(tagged, [&](const Tagged& known) {
        if (known.tag != tag) return false;
        // If the node has died its listener went with it, and just the record is dropped.
        if (known.node) known.node->stopListeningToTouches(known.listener);
        return true;
    });
}

Node* LayoutOwner::findWidget(std::string_view name) const {
    if (!layout) throw Error("widget not initialize!");
    // The layout answers to its own name before its contents are searched. An unknown name gives
    // null here, and getWidget turns that into an Error.
    return layout->getName() == name ? layout : layout->find(name);
}

std::function<void(bool)> LayoutOwner::untilAnswered(std::string_view name, std::function<void(bool)> then) {
    Widget& button = getWidget(name);
    display::setBtnEnabled(button, false);
    // The guard ties the answer to the node's lifetime, as the callback holds a plain reference to
    // the button.
    return node.lifetime().guard([&button, then = std::move(then)](bool succeeded) {
        // Comes before then, so that the follow-up can switch the button off again and have the
        // last word.
        display::setBtnEnabled(button, true);
        if (then) then(succeeded);
    });
}

void LayoutOwner::rest(const std::vector<std::string>& buttons, bool on) const {
    for (const std::string& button : buttons) display::setBtnEnabled(getWidget(button), !on);
}

void LayoutOwner::loadSheet(const std::string& name) {
    // A name with a slash is used as it stands; "alert0" becomes "ui/alert0". After unloadSheets
    // call reloadSheets before loading a further sheet, since the flag speaks for the whole list.
    sheets.push_back(name.find('/') == std::string::npos ? "ui/" + name : name);
    engine().pictures.loadSheet(sheets.back());
    sheetsLoaded = true;
}

void LayoutOwner::unloadSheets() {
    // The exchange clears the flag and tells whether it was set, so a second call in a row does
    // nothing.
    if (!std::exchange(sheetsLoaded, false)) return;
    for (auto& name : sheets) engine().pictures.unloadSheet(name);
}

void LayoutOwner::reloadSheets() {
    if (sheetsLoaded || sheets.empty()) return;
    for (auto& name : sheets) engine().pictures.loadSheet(name);
    sheetsLoaded = true;
}

void LayoutOwner::loadLayout(const std::string& name) {
    // Has to come before the centring, because useLayout moves the layout to 0, 0.
    useLayout(*node.add<Layout>(name), name);
    Size size = layout->getSize(), screen = engine().stage.getSize();
    // A layout of 960 x 640 on a screen of 1280 x 720 is placed at 160, 40. For a view this
    // becomes its position, which display::fitTargetScreen reads as the room beside it.
    Vec2 centred{(screen.width - size.width) / 2, (screen.height - size.height) / 2};
    // A scene fills the screen and its layout stands in the middle; a view is as large as its layout.
    if (dynamic_cast<Scene*>(&node)) return layout->setPosition(centred);
    node.setSize(size);
    node.setPosition(centred);
}

void LayoutOwner::useLayout(Layout& own, std::string name) {
    // The layout is not owned here: the node holds it, and it must stay there while widgets are
    // looked up. The name serves the error text of getWidget.
    layout = &own;
    layoutName = std::move(name);
    layout->setAnchor(0, 0);
    layout->setPosition(0, 0);
}

ListView& LayoutOwner::setItems(std::string_view name, size_t count, ItemMaker make,
                                std::vector<std::string> keys) const {
    auto& list = getWidget<ListView>(name);
    list.setItems(
        static_cast<int>(count),
        [&list, make = std::move(make)](int i) { return make(i, list.getCell(), list.getLaneSize()); },
        std::move(keys));
    return list;
}

// Node is the first base and is complete by now, so LayoutOwner can take a reference to it.
Cell::Cell(const Value& description, Size room) : LayoutOwner(static_cast<Node&>(*this)) {
    auto* own = add<Layout>(description, room);
    useLayout(*own, description.isText() ? description.text() : "the cell");
    // The cell takes the size that its layout came out with, which need not be the room it was
    // offered.
    setSize(own->getSize());
}
