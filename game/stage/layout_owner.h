#pragma once

#include "engine/base/error.h"
#include "engine/widgets/layout.h"
#include "game/link/messager_center.h"
#include "game/start/session.h"

#include <string>
#include <vector>

// What views and scenes have in common: a layout with named widgets, the sheets it takes its pictures from,
// and callbacks that end with their owner.
class LayoutOwner {
public:
    virtual ~LayoutOwner();

    // Handlers of a named widget; those left out do nothing. An unknown name is an Error, no layout is fine.
    void setHandle(std::string_view name, std::function<void()> ended, std::function<void()> began = {},
                   std::function<void()> moved = {}, std::function<void()> cancelled = {});
    void addWidgetTouchEventListener(Widget& widget, std::function<void()> ended,
                                     std::function<void()> began = {}, std::function<void()> moved = {},
                                     std::function<void()> cancelled = {});
    // Handlers on any node. A touch must begin inside it and where it can be seen; one that ends outside is
    // cancelled. Under a tag a later listener takes the place of the earlier one.
    TouchListener* addNodeTouchEventListener(Node& node, std::function<void(const Touch&)> ended,
                                             std::function<void(const Touch&)> began = {},
                                             std::function<void(const Touch&)> moved = {},
                                             std::function<void(const Touch&)> cancelled = {},
                                             bool swallow = true, const std::string& tag = "NOTAG");
    void removeNodeTouchEventListenerByTag(const std::string& tag);

    // The widget of that name, of the wanted kind. Asking for one that isn't there is an Error; findWidget
    // gives nothing.
    template <class T = Widget>
    T& getWidget(std::string_view name) const {
        if (auto* found = dynamic_cast<T*>(findWidget(name))) return *found;
        throw Error("widget " + std::string(name) + " not exist in " + layoutName);
    }
    Node* findWidget(std::string_view name) const;

    // What a named widget shows. The text of a text, a button, an input or digits; numbers are texts as well:
    // setText("labelCount", mail["num"]), setText("labelLevel", 12).
    void setText(std::string_view name, const Value& text) const { getWidget(name).setText(text.text()); }
    void setPicture(std::string_view name, std::string_view picture) const {
        getWidget(name).setPicture(picture);
    }
    // Whether it is there at all: setVisible("btnGet", !isTaken).
    void setVisible(std::string_view name, bool on) const { getWidget(name).setVisible(on); }
    Layout& getLayout() const { return *layout; }

    // Calls back at every such event of the game, as long as this view or scene lives.
    template <class F>
    void listen(Event event, F callback) {
        session().get<MessagerCenter>().listen(event, node.lifetime(),
                                               [callback = std::move(callback)](const Value& payload) {
                                                   if constexpr (std::is_invocable_v<F, const Value&>)
                                                       callback(payload);
                                                   else
                                                       callback();
                                               });
    }

protected:
    explicit LayoutOwner(Node& node) : node(node) {}

    // Loads a sheet until this is cleaned up: "alert0" is res/ui/alert0, "plist/common" stands elsewhere.
    void loadSheet(const std::string& name);
    // Loads res/ui/NAME.json and centres it on the screen.
    void loadLayout(const std::string& name);
    void unloadSheets();
    // Loads the sheets again for a view that is shown once more.
    void reloadSheets();

private:
    struct Tagged {
        std::string tag;
        Weak<Node> node;
        TouchListener* listener;
    };
    Node& node;
    Layout* layout = nullptr;
    std::string layoutName;
    std::vector<std::string> sheets;
    bool sheetsLoaded = false;
    std::vector<Tagged> tagged;
};
