#pragma once

#include "engine/base/value.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// What an award names: the table row from which every screen shows the thing.
namespace ModelAwardType {
// The tables of each type of award. Of those that hold items, getModelPropTypeIndex names one.
extern const std::map<std::string_view, std::vector<int>> AWARD;
// The caller's own copy of that row, or nothing. The type is a text, as awardSplit gives it: "1" a resource,
// "2" an item, "3" a partner, "4" an art, "5" a divine equipment.
Value getAward(const Value& type, const Value& id);
// The small picture that stands beside an amount of it: its own without a frame, and of a thing that has none
// its usual one. "" for a resource that has none.
std::string getSmallPicture(const Value& type, const Value& id);
// Which kind of item an id names: 1 equipment, 2 harem gift, 3 partner shard, 4 consumable, 5 art piece,
// 6 divine equipment piece; 0 for none.
int getModelPropTypeIndex(const Value& id);
} // namespace ModelAwardType
