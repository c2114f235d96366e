#include "game/stage/guide_manager.h"

void GuideManager::addInstance(std::string_view moduleName, Node& view) {
    removeInstance(moduleName, view);
    instances.push_back({std::string(moduleName), &view});
}

void GuideManager::removeInstance(std::string_view moduleName, const Node& view) {
    std::erase_if(instances, [&](const Entry& entry) {
        return !entry.view || (entry.view == &view && entry.moduleName == moduleName);
    });
}

Node* GuideManager::getInstance(std::string_view moduleName) const {
    for (size_t i = instances.size(); i-- > 0;)
        if (instances[i].view && instances[i].moduleName == moduleName) return instances[i].view.get();
    return nullptr;
}
