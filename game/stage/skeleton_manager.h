#pragma once

#include "engine/motion/skeleton.h"

// Where characters, heroines and other figures on bones come from.
namespace SkeletonManager {
// A new figure from res/animations/NAME/, to be added to a view; it ends with that view.
inline std::shared_ptr<Skeleton> getSkeletonByName(std::string_view name) {
    return std::make_shared<Skeleton>(name);
}
} // namespace SkeletonManager
