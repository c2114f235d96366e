/*
 * Turns the data tables of divine equipment into ordered maps and answers lookups from them. One
 * Tables object, fetched through the session, reads the tables in its constructor; the lookups
 * only read it, so the pointers they hand out stay good as long as it does. Growth steps are keyed
 * by quality first and level second, so that the levels of one quality lie side by side and can be
 * walked in order.
 */
#include "game/equipment/equipment.h"

#include "game/data/table_meta_helper.h"
#include "game/session/session.h"
#include "game/text/texts.h"

#include <algorithm>
#include <map>

// Growth counts from the first level: at stage 1 the gains are multiplied by 0, at stage 4 by 3.
std::vector<Property> Equipment::getEquipmentQHProperties() const {
    std::vector<Property> gains;
    for (const Property& gain : kind->stageString) gains.push_back(gain * (stage - 1));
    return addProperties(kind->attributes, gains);
}

namespace {

// Level and quality, or the other way round where a quality's levels are walked along.
using Step = std::pair<int, int>;

struct Tables {
    Tables();

    std::map<int, EquipmentKind> kinds;
    std::map<int, std::vector<SetBonus>> sets;
    std::map<int, EquipmentPiece> pieces;
    std::map<Step, EnhanceStep> enhancing;
    std::map<Step, RefineStep> refining;
};

template <class Read>
void readTable(int table, Read read) {
    // Kept in a variable so that the rows live through the whole loop; a temporary in the loop's
    // head might not.
    const Value rows = TableMetaHelper::getData(table);
    for (const Value::Entry& row : rows.fields()) read(row.value);
}

Tables::Tables() {
    readTable(DIC_EQUIPMENT_BASE, [&](const Value& row) {
        kinds[row["id"].integer()] = {.id = row["id"].integer(),
                                      .name = row["name"].text(),
                                      .categoryKey = row["categoryKey"].integer(),
                                      .quality = row["quality"].integer(),
                                      .position = row["position"].integer(),
                                      .attributes = readProperties(row["attributes"]),
                                      .stageString = readProperties(row["stageString"]),
                                      .levelString = readProperties(row["levelString"]),
                                      .row = row};
    });
    readTable(DIC_EQUIPMENT_SET_CONFIG, [&](const Value& row) {
        // A set has a row for each of its bonuses, so these are gathered. In the other tables a
        // later row with the same key replaces the earlier one.
        sets[row["categoryKey"].integer()].push_back(
            {row["secondKey"].integer(), row["name"].text(), readProperties(row["additions"])});
    });
    // The rows come in the table's order, but getEquipmentSetInfo promises the bonus for the
    // fewest pieces first.
    for (auto& [key, bonuses] : sets) std::ranges::sort(bonuses, {}, &SetBonus::secondKey);
    readTable(DIC_PROP_EQUIPMENT_PIECE, [&](const Value& row) {
        pieces[row["id"].integer()] = {row["id"].integer(), row["scrapCount"].integer(),
                                       row["fatherKey"].integer(), row["quality"].integer(), row};
    });
    readTable(DIC_EQUIPMENT_QIANG_HUA_CONFIG, [&](const Value& row) {
        // The cost is the third part between colons: "1:2:300" would cost 300.
        enhancing[{row["qualityKey"].integer(), row["stageKey"].integer()}] = {
            splitText(row["something"], ':')[2].number(), row["teamlevel"].integer()};
    });
    readTable(DIC_EQUIPMENT_JING_LIAN_CONFIG, [&](const Value& row) {
        refining[{row["qualityKey"].integer(), row["levelKey"].integer()}] = {row["vitality"].integer(),
                                                                              row["teamlevel"].integer()};
    });
}

Tables& tables() {
    return session().get<Tables>();
}

template <class Row, class Key>
const Row* find(const std::map<Key, Row>& rows, const Key& key) {
    auto found = rows.find(key);
    return found != rows.end() ? &found->second : nullptr;
}

template <class Row>
int highestOpen(const std::map<Step, Row>& steps, int quality, int teamLevel) {
    int highest = 0;
    // Starts at the first level of this quality and stops where the next quality begins. With
    // levels 1, 2 and 3 opened by team levels 1, 10 and 20, a team of level 15 gets 2. If none is
    // open the result is 0.
    for (auto step = steps.lower_bound({quality, 0}); step != steps.end() && step->first.first == quality;
         ++step)
        if (step->second.teamlevel <= teamLevel) highest = step->first.second;
    return highest;
}

} // namespace

namespace EquipmentTables {

const EquipmentKind* getEquipmentBaseData(int baseId) {
    return find(tables().kinds, baseId);
}

std::vector<const EquipmentKind*> getEquipmentSet(int categoryKey) {
    // One place more than there are slots, so that a position is its own index. If two kinds of a
    // set fit the same slot, the one with the higher id stays, because the map is walked by id.
    std::vector<const EquipmentKind*> set(SLOTS + 1);
    for (auto& [id, kind] : tables().kinds)
        if (kind.categoryKey == categoryKey && kind.position >= 1 && kind.position <= SLOTS)
            set[static_cast<size_t>(kind.position)] = &kind;
    return set;
}

const std::vector<SetBonus>& getEquipmentSetInfo(int categoryKey) {
    // Outlives the call, since a reference to it is returned for a set without bonuses.
    static const std::vector<SetBonus> NONE;
    const auto* bonuses = find(tables().sets, categoryKey);
    return bonuses ? *bonuses : NONE;
}

const EquipmentPiece* getEquipmentPieceBaseData(int item) {
    return find(tables().pieces, item);
}

// The arguments come level first, but the key wants the quality first. Both are plain numbers, so
// the compiler wouldn't notice a swap.
const EnhanceStep* getEquipmentStepBaseData(int stage, int quality) {
    return find(tables().enhancing, {quality, stage});
}

const RefineStep* getEquipmentLevelBaseData(int level, int quality) {
    return find(tables().refining, {quality, level});
}

int getEquipmentCurStepMax(int quality, int teamLevel) {
    return highestOpen(tables().enhancing, quality, teamLevel);
}

int getEquipmentCurLevelMax(int quality, int teamLevel) {
    return highestOpen(tables().refining, quality, teamLevel);
}

int equipmentQualityConfig(int quality) {
    // Quality 2 gives 5 and quality 5 gives 20; 1 and anything below it give 0.
    constexpr int STEP = 5;
    return quality > 1 ? STEP * (quality - 1) : 0;
}

} // namespace EquipmentTables
