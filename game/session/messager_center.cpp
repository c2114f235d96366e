/*
 * Keeps one list of listeners for each event and calls them in turn when the event is sent. A
 * registration counts as long as its owner can be reached, so stopping one only lets go of the
 * owner, and the entry itself is removed by a later listen() for the same event. raise() and
 * goToModule() go through the hub of the current session.
 */
#include "game/session/messager_center.h"

#include "engine/base/log.h"
#include "game/session/config.h"
#include "game/session/session.h"

MessagerCenter::Id MessagerCenter::listen(Event event, const Lifetime& owner, Callback callback) {
    auto& list = lists[static_cast<size_t>(event)];
    if (!list) list = std::make_shared<Listeners>();
    // Dead entries are swept only while no send() walks this list, since erasing one could destroy
    // the callback that is running or the entry the walk stands on.
    if (list->walks == 0)
        std::erase_if(list->entries, [](const Listener& listener) { return listener.owner.expired(); });
    // Ids start at 1 and run on across all events. An entry appended during a walk is still
    // reached by that walk.
    list->entries.push_back({++lastId, owner.watch(), std::move(callback)});
    return lastId;
}

void MessagerCenter::stop(Event event, Id id) {
    auto& list = lists[static_cast<size_t>(event)];
    if (!list) return;
    for (Listener& listener : list->entries)
        if (listener.id == id) listener.owner.reset();
}

void MessagerCenter::stopAll() {
    for (auto& list : lists) {
        if (!list) continue;
        // A walk still under way holds the list by its own pointer, so dropping the list isn't
        // enough: without owners, the remaining entries are passed over.
        for (Listener& listener : list->entries) listener.owner.reset();
        list.reset();
    }
}

void MessagerCenter::send(Event event, const Value& payload) {
    if (config().DEBUG > 1) logInfo("event:" + std::string(eventName(event)));
    // The hub itself may end during the walk.
    std::shared_ptr<Listeners> list = lists[static_cast<size_t>(event)];
    if (!list) return;
    // Counts nested sends of one event too: a callback that sends it again raises walks to 2. The
    // destructor counts down even when a callback throws; otherwise the list would never be swept
    // again.
    struct Walk {
        int& walks;
        explicit Walk(int& walks) : walks(walks) { walks++; }
        ~Walk() { walks--; }
    } walk(list->walks);
    for (Listener& listener : list->entries)
        if (!listener.owner.expired()) listener.callback(payload);
}

void raise(Event event, const Value& payload) {
    session().get<MessagerCenter>().send(event, payload);
}

void goToModule(const Value& module) {
    raise(Event::MODULE_GOTO, Record{{"moduleId", module}});
}
