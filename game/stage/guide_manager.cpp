#include "game/stage/guide_manager.h"

#include "engine/engine.h"

#include <utility>

Value fieldAt(Value record, std::string_view path) {
    while (!path.empty()) {
        const size_t dot = path.find('.');
        record = record.get(path.substr(0, dot));
        path = dot == path.npos ? std::string_view() : path.substr(dot + 1);
    }
    return record;
}

// --- Views

void GuideManager::addInstance(std::string_view moduleName, Node& view) {
    removeInstance(moduleName, view);
    instances.push_back({std::string(moduleName), &view});
}

void GuideManager::removeInstance(std::string_view moduleName, const Node& view) {
    std::erase_if(instances, [&](const Entry& entry) {
        return !entry.view || (entry.view == &view && entry.moduleName == moduleName);
    });
}

std::vector<Node*> GuideManager::getInstances(std::string_view moduleName, std::string_view field,
                                              const Value& value) const {
    std::vector<Node*> found;
    for (size_t i = instances.size(); i-- > 0;) {
        Node* view = instances[i].view.get();
        if (!view || instances[i].moduleName != moduleName) continue;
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
    engine().timers.cancel(std::exchange(handlerDelay, 0));
    if (layerBg) layerBg->remove();
}

void GuideManager::clearGuide() {
    for (auto& shown : {currentGuideView, smallAssistant})
        if (shown) shown->remove();
}
