#pragma once

#include "engine/base/error.h"
#include "engine/base/events.h"
#include "engine/widgets/layout.h"
#include "game/session/messager_center.h"
#include "game/session/session.h"

#include <functional>
#include <initializer_list>
#include <ranges>
#include <string>
#include <type_traits>
#include <vector>

class Cell;
class ListView;

// What views, scenes and cells have in common: a layout with named widgets, the sheets it takes its pictures
// from, and callbacks that end with their owner.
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

    // Fills a list from records, a list of Values or any range of structs: each gets a cell with the layout
    // that the list names ("cell" in the layout), made when it comes into view. Called again with newer
    // records it stays where the player is; `.scrollTo(0)` behind the call goes to the top.
    //
    //     fillList("list", mails, [this](Cell& cell, const Value& mail) {
    //         cell.setText("labelTitle", mail["title"]);
    //         cell.setHandle("btnOpen", [this, mail] { open(mail); });
    //     });
    //
    // The function may also take the record's number, from 0. A cell with more behaviour is a class of its
    // own, and its show(record) takes the function's place: fillList<MailCell>("list", mails). Whatever else
    // is to stand in a list is returned: [](const Value& award) { return PropItem::ofAward(award); }.
    //
    // With a key behind the function, a field's name or a struct's member (&Mail::key), the list knows its
    // records again: those that are gone fade, the others close up or glide to their new place.
    struct ShowRecord {
        void operator()(auto& cell, const auto& record) const { cell.show(record); }
    };
    struct NoKey {};
    template <class C = Cell, class Records, class Fill = ShowRecord, class Key = NoKey>
    ListView& fillList(std::string_view name, Records&& records, Fill fill = {}, Key key = {}) const;

    // A button that rests, and is grey, until what it has asked for is answered: what this returns hears how
    // that went. `then` follows.
    //
    //     model<ModelHiddenFamily>().resetRun_REQ(untilAnswered("btnReset"));
    std::function<void(bool succeeded)> untilAnswered(std::string_view button,
                                                      std::function<void(bool succeeded)> then = {});
    // Buttons that rest for as long as their model says that what they ask for is under way. Where a list is
    // filled again meanwhile its new buttons rest as well.
    //
    //     cell.restWhile({"btnGive"}, friends, [=, &friends] { return friends.isGiving(key); });
    template <class M>
    void restWhile(const std::vector<std::string>& buttons, M& model, std::function<bool()> isUnderWay) {
        auto follow = [this, buttons, isUnderWay = std::move(isUnderWay)] { rest(buttons, isUnderWay()); };
        follow();
        listen(model, M::UNDER_WAY, std::move(follow));
    }

    // Calls back at every such event of the game, or at the news of a model, as long as this view, scene or
    // cell lives.
    //
    //     listen({Event::VIP_LEVEL_UP, Event::SHOW_RED_CIRCLE}, [this] { refresh(); });
    //     listen(model<ModelTask>(), ModelTask::TASKS_CHANGED, [this] { refresh(); });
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
    template <class F>
    void listen(std::initializer_list<Event> events, F callback) {
        for (Event event : events) listen(event, callback);
    }
    template <class M, class F>
    void listen(M& model, News news, F callback) {
        model.events.bind(news, node.lifetime(), std::move(callback));
    }
    template <class M, class F>
    void listen(M& model, std::initializer_list<News> news, F callback) {
        for (News one : news) listen(model, one, callback);
    }

protected:
    explicit LayoutOwner(Node& node) : node(node) {}

    // Loads a sheet until this is cleaned up: "alert0" is res/ui/alert0, "plist/common" stands elsewhere.
    void loadSheet(const std::string& name);
    // Loads res/ui/NAME.json and centres it on the screen.
    void loadLayout(const std::string& name);
    // Takes a layout that the node has already.
    void useLayout(Layout& own, std::string name);
    void unloadSheets();
    // Loads the sheets again for a view that is shown once more.
    void reloadSheets();

private:
    void rest(const std::vector<std::string>& buttons, bool on) const;
    // Makes the item of that number with the layout of the list's cells, in the room that each has.
    using ItemMaker = std::function<std::shared_ptr<Node>(int, const Value& cell, Size room)>;
    ListView& setItems(std::string_view list, size_t count, ItemMaker make,
                       std::vector<std::string> keys) const;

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

// One item of a list, or any small part of a view that has a layout of its own.
class Cell : public Node, public LayoutOwner {
public:
    // The layout as ListView::getCell gives it, and the room that the cell has.
    Cell(const Value& layout, Size room);

    using LayoutOwner::setHandle;
    using LayoutOwner::setVisible;
    using Node::setVisible;
    // For a tap anywhere on the cell.
    void setHandle(std::function<void()> tapped) {
        addWidgetTouchEventListener(getLayout(), std::move(tapped));
    }
};

template <class C, class Records, class Fill, class Key>
ListView& LayoutOwner::fillList(std::string_view name, Records&& records, Fill fill, Key key) const {
    // The cells still to be made show the records as they are now.
    auto kept = [&] {
        if constexpr (std::is_base_of_v<Value, std::remove_cvref_t<Records>>) {
            auto items = records.items();
            return std::vector<Value>(items.begin(), items.end());
        } else if constexpr (std::is_same_v<Records, std::vector<std::ranges::range_value_t<Records>>>) {
            return std::move(records);
        } else {
            return std::vector<std::ranges::range_value_t<Records>>(std::ranges::begin(records),
                                                                    std::ranges::end(records));
        }
    }();
    std::vector<std::string> keys;
    if constexpr (!std::is_same_v<Key, NoKey>) {
        for (const auto& record : kept) {
            if constexpr (std::is_convertible_v<Key, std::string_view>)
                keys.push_back(record[key].key());
            else
                keys.push_back(Value(std::invoke(key, record)).key());
        }
    }

    const size_t count = kept.size();
    auto make = [kept = std::move(kept), fill = std::move(fill)](int i, const Value& layout,
                                                                 Size room) -> std::shared_ptr<Node> {
        const auto& record = kept[static_cast<size_t>(i)];
        if constexpr (std::is_invocable_v<Fill, decltype(record)>) {
            return fill(record);
        } else if constexpr (!std::is_invocable_v<Fill, C&, decltype(record)> &&
                             !std::is_invocable_v<Fill, C&, decltype(record), int>) {
            return fill(record, i);
        } else {
            auto cell = std::make_shared<C>(layout, room);
            if constexpr (std::is_invocable_v<Fill, C&, decltype(record), int>)
                fill(*cell, record, i);
            else
                fill(*cell, record);
            return cell;
        }
    };
    return setItems(name, count, std::move(make), std::move(keys));
}
