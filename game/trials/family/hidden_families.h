#pragma once

#include "game/data/properties.h"

#include <string>
#include <vector>

// What the tables say of the seven hidden families. Each has nine hosts, who are fought one after the other;
// 305 is the third family's fifth.
namespace HiddenFamilies {

constexpr int COUNT = 7;
constexpr int hostOf(int family, int index) {
    return family * 100 + index;
}
constexpr int familyOf(int host) {
    return host / 100;
}
constexpr int indexOf(int host) {
    return host % 100;
}

// The family's row (DIC_HIDDEN_FAMILY), and how many hosts it has.
Value getHiddenFamilyDicById(int family);
int countHosts(int family);
// The bonuses that can follow a family.
std::vector<Property> getBonuses(int family);

// The host's team (DIC_INSTANCE_NPC), the row of who leads it, and the awards in his chest.
Value getTeam(int host);
Value getNpcDic(int host);
Value getChestRewardList(int host);

// The family's name and a host's number, as pictures, and what stands for an attribute. Empty for what has
// none.
std::string getNamePicture(int family);
std::string getNumeral(int host);
std::string getAttributePhoto(int attribute);
// The family's name in the row of all seven, brighter for the one that is visited now.
std::string getShortName(int family, bool isCurrent);

} // namespace HiddenFamilies
