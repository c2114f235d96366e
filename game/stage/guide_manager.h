#pragma once

#include "engine/scene/node.h"

#include <string_view>
#include <vector>

// Knows which views are on stage, by module, so that the tutorial finds what it points at. It never keeps a
// view alive.
class GuideManager {
public:
    void addInstance(std::string_view moduleName, Node& view);
    void removeInstance(std::string_view moduleName, const Node& view);
    // The view of that module that came last, or nothing.
    Node* getInstance(std::string_view moduleName) const;

private:
    struct Entry {
        std::string moduleName;
        Weak<Node> view;
    };
    std::vector<Entry> instances;
};
