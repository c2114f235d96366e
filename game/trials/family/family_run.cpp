/*
 * Turns the server's answer into the state of a run and works out a member's health in percent.
 * The members and bonuses are replaced with each answer, while host and reset count fall back on
 * their old values.
 */
#include "game/trials/family/family_run.h"

#include "game/trials/family/hidden_families.h"

#include <algorithm>

int FamilyMember::getHealth() const {
    // At least 1 for whoever still stands: 1 of 5000 is 0.02 percent and shows as 1. A maximum of
    // 0 gives 0 and is never divided by.
    return isFallen() || maxhp <= 0 ? 0 : static_cast<int>(std::clamp(hp * 100 / maxhp, 1., 100.));
}

void FamilyRun::take(const Value& answer) {
    using namespace HiddenFamilies;
    // Both fallbacks are worked out from the old host before the new one is assigned.
    host =
        hostOf(answer["practiceId"].integer(familyOf(host)), answer["monsterIndex"].integer(indexOf(host)));
    schedule = answer["schedule"].integer();
    resetCount = answer["resetCount"].integer(resetCount);
    details.clear();
    for (const Value& one : answer["details"].items())
        details.push_back({.sequence = one["sequence"].id(),
                           .fatherId = one["fatherId"].integer(),
                           .level = one["level"].integer(),
                           .quality = one["quality"].integer(),
                           .position = one["position"].integer(),
                           .hp = one["hp"].number(),
                           .maxhp = one["maxhp"].number()});
    // Without this the bonuses of earlier answers would be added once more.
    additions.clear();
    for (const Value& bonus : answer["additions"].items())
        additions = addProperties(std::move(additions), readBonuses(bonus));
}

std::vector<Property> readBonuses(const Value& list) {
    std::vector<Property> bonuses = readProperties(list);
    for (Property& bonus : bonuses) bonus.isPercentage = true;
    return bonuses;
}
