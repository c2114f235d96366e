/*
 * Words the question asked before a friend is deleted.
 */
#pragma once

#include "game/common/consumption_tips.h"

inline void askToRemoveFriend(const std::string& name, std::function<void()> confirmed) {
    ConsumptionTips::ask({"确定删除好友" + name + "？"}, std::move(confirmed));
}
