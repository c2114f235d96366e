#pragma once

#include "engine/base/value.h"
#include "game/stage/layout_owner.h"

#include <optional>
#include <string>

// Somebody else, as lists show him: friends, the sect, rankings, the arena, the valley.
struct Person {
    // The face that he has chosen, as the server tells it.
    Value avatar;
    std::string name;
    int level = 0;
    // For how many seconds he has been away; nothing while he is here.
    std::optional<double> away{};

    // Looks the same in a list.
    bool operator==(const Person& other) const;
};

// Fills what the layout has of "head", "labelName", "labelLevel" and "labelOnline"; the style "person" has
// them all.
void showPerson(const LayoutOwner& row, const Person& person);
// "在线", or "离线3小时".
std::string presenceOf(const Person& person);
