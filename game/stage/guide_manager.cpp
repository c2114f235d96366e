/*
 * Keeps a register of views by module and searches it for the tutorial. Each entry has a rising
 * number: instances maps the number to the view, and places maps the view's address back to its
 * numbers, so both must change together. Views are held weakly, and searches pass over those that
 * have died.
 */
#include "game/stage/guide_manager.h"

#include "engine/engine.h"

#include <ranges>
#include <utility>

Value fieldAt(Value record, std::string_view path) {
    while (!path.empty()) {
        const size_t dot = path.find('.');
        // For "config.id" the first round takes "config" and the second "id". Without a dot,
        // substr up to npos takes all that is left.
        record = record.get(path.substr(0, dot));
        path = dot == path.npos ? std::string_view() : path.substr(dot + 1);
    }
    return record;
}

// --- Views

void GuideManager::addInstance(std::string_view moduleName, Node& view) {
    // A view added again under the same module gets a new number, so it stands there once and
    // counts as the latest.
    removeInstance(moduleName, view);
    instances.emplace(++lastPlace, Entry{std::string(moduleName), &view});
    places.emplace(&view, lastPlace);
}

// Where a view has gone without a word, another may stand by now.
void GuideManager::removeInstance(std::string_view moduleName, const Node& view) {
    const auto [first, last] = places.equal_range(&view);
    for (auto place = first; place != last;) {
        const auto entry = instances.find(place->second);
        // A live view may be registered under several modules, and its other entries stay. An
        // entry whose view has died goes whatever its module, as it merely shares the address.
        if (entry->second.view && entry->second.moduleName != moduleName) {
            ++place;
            continue;
        }
        instances.erase(entry);
        place = places.erase(place);
    }
}

std::vector<Node*> GuideManager::getInstances(std::string_view moduleName, std::string_view field,
                                              const Value& value) const {
    std::vector<Node*> found;
    // The highest number came last, so walking backwards puts the latest view first, which
    // getInstance relies on.
    for (const auto& [place, entry] : instances | std::views::reverse) {
        Node* view = entry.view.get();
        if (!view || entry.moduleName != moduleName) continue;
        auto* guided = dynamic_cast<Guided*>(view);
        if (field.empty() || (guided && guided->guideField(field) == value)) found.push_back(view);
    }
    return found;
}

Node* GuideManager::getInstance(std::string_view moduleName, std::string_view field,
                                const Value& value) const {
    const std::vector<Node*> found = getInstances(moduleName, field, value);
    return found.empty() ? nullptr : found.front();
}

// --- The step under way

void GuideManager::clearGuideDelay() {
    // Setting the id to 0 keeps a later call from cancelling the same timer again.
    engine().timers.cancel(std::exchange(handlerDelay, 0));
    if (layerBg) layerBg->remove();
}

void GuideManager::clearGuide() {
    for (auto& shown : {currentGuideView, smallAssistant})
        if (shown) shown->remove();
}
