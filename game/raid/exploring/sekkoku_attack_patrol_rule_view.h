#pragma once

#include "game/raid/stronghold.h"
#include "game/stage/base_view.h"

#include <functional>

// The kinds of patrol side by side: how often each finds something, and which VIP level opens it.
class SekkokuAttackPatrolRuleView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackPatrolRuleView";
    // A tap on an open one chooses it.
    using Chosen = std::function<void(const Patrol& patrol)>;
    explicit SekkokuAttackPatrolRuleView(const Chosen& chosen);
    static void show(const Chosen& chosen);
};

namespace PatrolRule {
bool isOpen(const Patrol& patrol);
// Which VIP level opens it, in green or red; nothing for one that is open to all.
void show(const LayoutOwner& view, std::string_view label, const Patrol& patrol);
} // namespace PatrolRule
