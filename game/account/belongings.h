#pragma once

#include <functional>

// Who works out what can be done with what the player owns hears of it before everybody else, so that all who
// hear the news find that done. The partners offer it.
struct BelongingsWatch {
    std::function<void()> changed;
};
// Whoever changes resources or the bag calls this before he tells others.
void belongingsChanged();
