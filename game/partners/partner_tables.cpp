/*
 * Reads the game's data tables into typed rows and finds them by their key numbers. Each table is
 * read when it is first needed and kept in the session's Tables, which the lookups share. They
 * hand out pointers into those maps, mostly null where there is no row; a map doesn't move its
 * entries when it grows, so the pointers hold as long as Tables does. The realm functions build on
 * one another by following nextKey from row to row.
 */
#include "game/partners/partner_tables.h"

#include "game/data/table_meta_helper.h"
#include "game/session/session.h"
#include "game/text/texts.h"

#include <algorithm>
#include <array>
#include <map>

// The chain of realms is walked on these rows, whatever the partner's stars.
static constexpr int CHAIN_STARS = 3;
// Realms are looked at up to this one, qualities up to this one.
static constexpr int LAST_REALM = 60, LAST_GEAR_QUALITY = 10;

namespace {

// The rows of a table by up to three of their numbers, read when somebody first asks.
template <class Row>
class Index {
public:
    using Key = std::array<int, 3>;
    using Reader = Row (*)(const Value& row);
    Index(int table, std::array<const char*, 3> columns, Reader read)
        : table(table), columns(columns), read(read) {}

    // Numbers left out are 0, as are the unused places of a stored key. An index over two columns
    // keeps the row of 1001 and 3 under {1001, 3, 0}, which is what find(1001, 3) looks for.
    const Row* find(int first, int second = 0, int third = 0) {
        auto found = all().find({first, second, third});
        return found != rows.end() ? &found->second : nullptr;
    }
    const std::map<Key, Row>& all() {
        // Being empty stands for not read yet, so a table that gave no rows is asked for again the
        // next time.
        if (!rows.empty()) return rows;
        const Value data = TableMetaHelper::getData(table);
        for (const Value::Entry& row : data.fields()) {
            Key key{};
            // The columns that an index doesn't name are null pointers, and the first of them ends
            // the key.
            for (size_t i = 0; i < 3 && columns[i]; i++) key[i] = row.value[columns[i]].integer();
            // Where two rows share a key, emplace keeps the first and drops the later one.
            rows.emplace(key, read(row.value));
        }
        return rows;
    }

private:
    int table;
    std::array<const char*, 3> columns;
    Reader read;
    std::map<Key, Row> rows;
};

std::vector<int> readNumbers(const Value& text, char separator) {
    std::vector<int> numbers;
    for (const Value& part : splitText(text, separator).items()) numbers.push_back(part.integer());
    return numbers;
}

Cost readCost(const Value& text) {
    const Value fields = splitText(text, ':');
    return {fields[0].integer(), fields[1].integer(), fields[2].integer()};
}

BasePartner readBase(const Value& row) {
    return {.id = row["id"].integer(),
            .name = row["name"].text(),
            .stars = row["stars"].integer(),
            .quality = row["quality"].integer(),
            .type = row["type"].integer(),
            .category = row["category"].integer(),
            .anim = row["anim"].text(),
            .icon = row["icon"].text(),
            .half = row["half"].text(),
            .row = row};
}

// needString holds several costs with '#' between them, each of three numbers with ':' between:
// "1:2:30#1:5:10" becomes two entries in needs.
Realm readRealm(const Value& row) {
    Realm realm{.fKey = row["fKey"].integer(),
                .sKey = row["sKey"].integer(),
                .name = row["name"].text(),
                .level = row["level"].integer(),
                .needScraps = row["needScraps"].integer(),
                .nextKey = row["nextKey"].integer(),
                .icon = row["icon"].text(),
                .iconName = row["iconName"].text()};
    for (const Value& cost : splitText(row["needString"], '#').items()) realm.needs.push_back(readCost(cost));
    return realm;
}

RealmGrowth readGrowth(const Value& row) {
    return {row["baseId"].integer(), row["reamIndex"].integer(), row["additions"].text(),
            row["unlockDetails"].text()};
}

QualityGear readGear(const Value& row) {
    QualityGear gear{row["baseId"].integer(), row["quality"].integer(), readNumbers(row["equips"], '#'),
                     row["additions"].text(), row["nextQuality"].integer()};
    // Rising ids, the order in which Partner::readEquips puts a partner's pieces, so that a slot
    // has the same place in both lists.
    std::ranges::sort(gear.equips);
    return gear;
}

// Making this reads nothing yet. The columns named here fix the order of the arguments to find:
// skillSteps wants type, level, stars.
struct Tables {
    Index<BasePartner> partners{DIC_BASE_PARTNER, {"id"}, readBase};
    Index<BasePartner> npcs{DIC_BASE_NPC, {"id"}, readBase};
    Index<Shard> shards{
        DIC_PROP_PARTNER, {"peopleId"}, [](const Value& row) -> Shard {
            return {row["id"].integer(), row["peopleId"].integer(), row["needCount"].integer()};
        }};
    Index<QualityGear> gear{DIC_UP_QUALITY, {"baseId", "quality"}, readGear};
    Index<Realm> realms{DIC_PARTNER_LEVEL, {"fKey", "sKey"}, readRealm};
    Index<RealmGrowth> growth{DIC_UP_JINGJIE, {"baseId", "reamIndex"}, readGrowth};
    Index<SkillStep> skillSteps{
        DIC_SKILL_UP_LEVEL, {"skillType", "level", "starKey"}, [](const Value& row) -> SkillStep {
            return {readCost(row["needSomething"]), row["heroLevel"].integer(), row["teamLevel"].integer()};
        }};
    Index<int> skillTypes{
        DIC_FIGHT_SKILL, {"id"}, [](const Value& row) { return row["skillType"].integer(); }};
    Index<int> levelEnds{
        DIC_LEVEL, {"level", "starKey"}, [](const Value& row) { return row["exp"].integer(); }};
    // These point into the rows of partners above, and must not outlive them.
    std::vector<const BasePartner*> allPartners;
    std::map<int, std::vector<Bond>> bonds;
};

Tables& tables() {
    return session().get<Tables>();
}

} // namespace

namespace PartnerTables {

// Partners come before NPCs where both tables have the id. An id in neither gives one shared empty
// row with id 0, so the caller always gets something to read.
const BasePartner& getCharacterData(int baseId) {
    static const BasePartner unknown{};
    if (auto* partner = tables().partners.find(baseId)) return *partner;
    auto* npc = tables().npcs.find(baseId);
    return npc ? *npc : unknown;
}

// The order is by rising id, as the map keeps it. These are the same addresses that
// getCharacterData returns for partners, and PartnerList compares by address.
const std::vector<const BasePartner*>& listBaseCharacters() {
    auto& all = tables().allPartners;
    if (all.empty())
        for (auto& [key, partner] : tables().partners.all()) all.push_back(&partner);
    return all;
}

const Shard* getCharacterPieceDic(int baseId) {
    return tables().shards.find(baseId);
}

const QualityGear* getCharacterQualityInfo(int baseId, int quality) {
    return tables().gear.find(baseId, quality);
}

// Qualities without a row are skipped, so a place in the result doesn't tell the quality; the row
// itself does.
std::vector<const QualityGear*> getCharacterQualityInfo(int baseId) {
    std::vector<const QualityGear*> found;
    for (int quality = 1; quality <= LAST_GEAR_QUALITY; quality++)
        if (auto* gear = getCharacterQualityInfo(baseId, quality)) found.push_back(gear);
    return found;
}

// The groups end at 2, 4, 7 and 11: quality 5 with shape 2 gives
// "common/common_pinzhi_lanse2.png". Any other quality gives an empty text.
std::string getQualityImg(int quality, int shape) {
    if (quality < 1 || quality > 11) return {};
    const char* colour = quality <= 2 ? "baise" : quality <= 4 ? "lvse" : quality <= 7 ? "lanse" : "zise";
    return std::string("common/common_pinzhi_") + colour + std::to_string(shape) + ".png";
}

const Realm* getCharacterJJBaseInfo(int realm, int stars) {
    return tables().realms.find(realm, stars);
}

const Realm* getCharacterJJBaseInfoNext(int realm, int stars) {
    auto* present = getCharacterJJBaseInfo(realm, stars);
    // A nextKey of 0 marks the last realm of the chain.
    return present && present->nextKey ? getCharacterJJBaseInfo(present->nextKey, stars) : nullptr;
}

const RealmGrowth* getCharacterJJInfo(int baseId, int realm) {
    return tables().growth.find(baseId, realm);
}

// Only the key of the next realm is taken from the chain. The numbers have gaps, such as from 16
// to 21, so adding 1 to the realm would miss the next row.
const RealmGrowth* getCharacterJJNextInfo(int baseId, int realm) {
    auto* next = getCharacterJJBaseInfoNext(realm, CHAIN_STARS);
    return next ? getCharacterJJInfo(baseId, next->fKey) : nullptr;
}

const RealmGrowth* getCharacterJJNextUnlockInfo(int baseId, int realm) {
    auto* growth = getCharacterJJNextInfo(baseId, realm);
    // Each turn goes on from the realm of the row just found. It stops at the first row that
    // unlocks something, or with nullptr where the chain ends or the partner has no row for the
    // next realm. The chain must not lead back to an earlier realm, or this wouldn't end.
    while (growth && growth->unlockDetails.empty())
        growth = getCharacterJJNextInfo(baseId, growth->reamIndex);
    return growth;
}

std::vector<const RealmGrowth*> getCharacterJJUnlockInfo(int baseId) {
    std::vector<const RealmGrowth*> found;
    // Every number is tried, and those that are no realm simply find nothing. The result rises by
    // realm and leaves out realm 0.
    for (int realm = 1; realm <= LAST_REALM; realm++)
        if (auto* growth = getCharacterJJInfo(baseId, realm); growth && !growth->unlockDetails.empty())
            found.push_back(growth);
    return found;
}

const SkillStep* getUplevelConfig(int skillType, int level, int stars) {
    // A step is stored under the level that it leads to: a skill of level 4 needs row 5. At the
    // highest level there is no such row, and the result is nullptr.
    return tables().skillSteps.find(skillType, level + 1, stars);
}

const SkillStep* getSkillStep(int fatherKey, int level, int stars) {
    auto* type = tables().skillTypes.find(fatherKey);
    return type ? getUplevelConfig(*type, level, stars) : nullptr;
}

// A pointer tells a missing row, which is nullptr, from a row whose number is 0.
const int* getLevelEnd(int level, int stars) {
    return tables().levelEnds.find(level, stars);
}

const std::vector<Bond>& getBonds(int baseId) {
    auto& bonds = tables().bonds;
    // All owners are read and sorted in one go, so later calls only look up.
    if (bonds.empty()) {
        const Value rows = TableMetaHelper::getData(DIC_COMBINATION);
        for (const Value::Entry& entry : rows.fields()) {
            const Value& row = entry.value;
            bonds[row["owerKey"].integer()].push_back({row["id"].integer(), row["owerKey"].integer(),
                                                       readNumbers(row["otherKeys"], ':'),
                                                       row["jointName"].text(), row["additions"].text()});
        }
        for (auto& [owner, own] : bonds) std::ranges::sort(own, {}, &Bond::id);
    }
    // An owner without bonds gets an empty list of his own here, so there is always one to refer
    // to. Adding it leaves references to other lists valid.
    return bonds[baseId];
}

} // namespace PartnerTables
