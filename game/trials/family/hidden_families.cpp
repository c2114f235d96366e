/*
 * Turns the number of a host or a family into table rows and picture paths, and keeps no state. A
 * host's number is split first, so 305 becomes family 3 and index 5: the family finds the row, the
 * index the entry in it. The lookups build on one another, from the host to his team and from
 * there to the team's leader.
 */
#include "game/trials/family/hidden_families.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"
#include "game/trials/family/family_run.h"

#include <algorithm>
#include <array>

namespace HiddenFamilies {

// The pictures' names.
static constexpr std::array<std::string_view, COUNT> FAMILIES{"zhuang", "han",  "tang", "pi",
                                                              "you",    "zhao", "yu"};
static constexpr std::array<std::string_view, 10> NUMERALS{"yi",  "er", "san", "si",  "wu",
                                                           "liu", "qi", "ba",  "jiu", "shi"};

static std::string picture(std::string_view name) {
    return "#hiddenfamily/yincangshijia_" + std::string(name) + ".png";
}

// Its place in one of the lists above, counted from 1; "" outside.
template <size_t Size>
static std::string nameIn(const std::array<std::string_view, Size>& names, int place) {
    // Places count from 1 and the array from 0, so the range is tested before at(): place 5 of
    // NUMERALS is entry 4, "wu", while 0 and 11 give an empty text.
    return place >= 1 && place <= static_cast<int>(Size)
               ? std::string(names.at(static_cast<size_t>(place) - 1))
               : "";
}

Value getHiddenFamilyDicById(int family) {
    return TableMetaHelper::getRow(DIC_HIDDEN_FAMILY, family);
}

// ModelHiddenFamily compares this count with the index of a host to see whether a family is
// finished, so the rows have to match hosts numbered from 1 without gaps.
int countHosts(int family) {
    return static_cast<int>(TableMetaHelper::filterRows(DIC_BAG_TYPE, family, "familyKey").size());
}

std::vector<Property> getBonuses(int family) {
    return readBonuses(getHiddenFamilyDicById(family)["additions"]);
}

Value getTeam(int host) {
    return splitText(getHiddenFamilyDicById(familyOf(host))["monsters"], '#')[indexOf(host) - 1];
}

Value getNpcDic(int host) {
    const Value team = TableMetaHelper::getRow(DIC_INSTANCE_NPC, getTeam(host));
    // The leader's entry may have several parts divided by ':'; the first is the key of his own
    // row.
    return TableMetaHelper::getRow(DIC_BASE_NPC, splitText(team["leader"], ':')[0]);
}

Value getChestRewardList(int host) {
    return TableMetaHelper::getRow(DIC_BAG_TYPE, familyOf(host), "familyKey", indexOf(host),
                                   "levelKey")["something"];
}

std::string getNamePicture(int family) {
    // The empty name is caught here because picture() would make a path even of nothing.
    const std::string name = nameIn(FAMILIES, family);
    return name.empty() ? "" : picture(name + "jia_da");
}

std::string getNumeral(int host) {
    const std::string name = nameIn(NUMERALS, indexOf(host));
    return name.empty() ? "" : picture(name);
}

// Expects a family from 1 to COUNT, as the loop in showFamilies gives it.
std::string getShortName(int family, bool isCurrent) {
    return picture("zi_" + nameIn(FAMILIES, family) + (isCurrent ? "_2" : "_1"));
}

std::string getAttributePhoto(int attribute) {
    static constexpr std::pair<int, std::string_view> PHOTOS[] = {{1, "xue"}, {2, "gong"}, {5, "bao"},
                                                                  {6, "ren"}, {7, "shan"}, {8, "ming"}};
    auto found = std::ranges::find(PHOTOS, attribute, &std::pair<int, std::string_view>::first);
    return found == std::end(PHOTOS) ? "" : picture("tu_" + std::string(found->second));
}

} // namespace HiddenFamilies
