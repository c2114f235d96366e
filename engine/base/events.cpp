/*
 * Keeps a shared list of callbacks for a name and walks it on a trigger. Removing puts a changed
 * copy in the list's place, so a walk under way keeps what it holds, while binding appends in
 * place. An object that listens to another notes the binding on its own side, to undo it later.
 */
#include "engine/base/events.h"

#include <algorithm>
#include <iterator>
#include <sstream>

static std::vector<std::string> split(std::string_view names) {
    std::istringstream words{std::string(names)};
    return {std::istream_iterator<std::string>(words), {}};
}

Events::Binding Events::append(std::string_view names, Callback callback, bool once,
                               std::weak_ptr<void> owner) {
    static Binding last = 0;
    bool owned = !owner.expired();
    // One number serves all names of this call, and the counter is shared by all objects, so a
    // number never fits a binding made elsewhere.
    last++;
    for (const std::string& name : split(names)) {
        auto& list = lists[name];
        if (!list) list = std::make_shared<List>();
        const auto isOver = [](const Bound& bound) { return bound.isOver(); };
        if (std::ranges::any_of(*list, isOver)) {
            list = std::make_shared<List>(*list);
            std::erase_if(*list, isOver);
        }
        list->push_back({last, callback, once, owned, owner});
    }
    return last;
}

bool Events::trigger(std::string_view name, const Value& payload) {
    auto found = lists.find(name);
    if (found == lists.end()) return false;
    // A callback may unbind others: that makes a new list, and this walk goes on along the old one. A
    // callback that is bound meanwhile joins the walk.
    std::shared_ptr<List> list = found->second;
    for (size_t i = 0; i < list->size(); i++) {
        // A copy, because a callback that binds another may make the vector grow and move its
        // elements.
        Bound bound = (*list)[i];
        if (bound.isOver()) continue;
        // Undone before the call: if the callback triggers the same name again, it doesn't meet
        // itself.
        if (bound.once) unbind(bound.id);
        if (bound.callback(payload) == Go::Stop) return false;
    }
    return true;
}

void Events::remove(std::string_view name, Binding binding) {
    auto found = lists.find(name);
    if (found == lists.end()) return;
    auto rest = std::make_shared<List>(*found->second);
    if (std::erase_if(*rest, [binding](const Bound& bound) { return bound.id == binding; }))
        found->second = rest;
}

void Events::unbind(Binding binding) {
    for (auto& [name, list] : lists) remove(name, binding);
}

void Events::unbind(std::string_view names) {
    for (const std::string& name : split(names)) lists.erase(name);
}

void Events::stopListening() {
    for (auto& [other, binding] : std::exchange(listeningTo, {}))
        if (other) other->unbind(binding);
}

void Events::stopListening(Events& other, std::string_view names) {
    std::erase_if(listeningTo, [&](auto& record) {
        if (!(record.first == &other)) return false;
        if (names.empty()) other.unbind(record.second);
        for (const std::string& name : split(names)) other.remove(name, record.second);
        // With names the record stays, as the binding may live on under others: bound to "a b" and
        // stopped for "a", it still needs undoing for "b".
        return names.empty();
    });
}
