/*
 * Turns the raid's table rows into structs and answers lookups on them. The session holds them in
 * one Tables object, and the lookups search its vectors from front to back. The pointers they
 * return lead into those vectors, so nothing may be added, removed or sorted there afterwards.
 */
#include "game/raid/stronghold.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/session.h"
#include "game/text/texts.h"

#include <algorithm>
#include <ranges>

// The condition of a patrol that names a VIP level: "4:9".
static constexpr int BY_VIP = 4;

static Vec2 pointOf(const Value& row, const char* x, const char* y) {
    return {static_cast<float>(row[x].number()), static_cast<float>(row[y].number())};
}

static Stronghold readStronghold(const Value& row) {
    // The level is the second part of lvLimit: "1:30" gives 30.
    Stronghold stronghold{.id = row["id"].integer(),
                          .name = row["name"].text(),
                          .baseId = row["baseId"].integer(),
                          .beforeKey = row["beforeKey"].integer(),
                          .level = splitText(row["lvLimit"], ':')[1].integer(),
                          .hourly = Price::of(row["depletes"]),
                          .finds = {},
                          .imgIcon = row["imgIcon"].text(),
                          .at = pointOf(row, "x", "y"),
                          .plate = pointOf(row, "offx", "offy")};
    // The column names are made from the hours: out4, out8 and out12 fill finds[0] to finds[2].
    for (size_t i = 0; i < EXPLORE_TIMER.size(); i++)
        stronghold.finds[i] = row["out" + std::to_string(EXPLORE_TIMER[i])].text();
    return stronghold;
}

static Valley readValley(const Value& row) {
    return {row["id"].integer(), row["map"].text()};
}

static Patrol readPatrol(const Value& row) {
    const Value condition = splitText(row["conditions"], ':');
    // "4:9" gives VIP level 9 and no lock. Another kind, such as "2:5", gives level 0 and a lock,
    // and a row without a condition is open to everybody.
    const bool isByVip = condition[0] == BY_VIP;
    return {.id = row["id"].integer(),
            .name = row["name"].text(),
            .nameImg = row["nameImg"].text(),
            .cycle = row["cycle"].integer(),
            .vipLevel = isByVip ? condition[1].integer() : 0,
            .isLocked = !row["conditions"].text().empty() && !isByVip};
}

template <class T>
static std::vector<T> readAll(int table, T (*read)(const Value&)) {
    std::vector<T> rows;
    for (const Value::Entry& row : TableMetaHelper::getData(table).fields()) rows.push_back(read(row.value));
    // getMaxPatrolDicRow() relies on rising ids, as do the lists by valley and by predecessor,
    // which keep this order.
    std::ranges::sort(rows, {}, &T::id);
    return rows;
}

namespace {
// Only those whose length is known.
std::vector<Patrol> readPatrols() {
    std::vector<Patrol> patrols = readAll(DIC_SEKKOKUATTACK_PATROLTYPE, readPatrol);
    // Patrol::getHours() reads EXPLORE_TIMER at id - 1 and would throw for an id outside 1 to 3.
    std::erase_if(patrols, [](const Patrol& patrol) {
        return patrol.id < 1 || patrol.id > static_cast<int>(EXPLORE_TIMER.size());
    });
    return patrols;
}

struct Tables {
    std::vector<Valley> valleys = readAll(DIC_SEKKOKUATTACK_BASE, readValley);
    std::vector<Stronghold> strongholds = readAll(DIC_SEKKOKUATTACK_STRONGHOLD, readStronghold);
    std::vector<Patrol> patrols = readPatrols();
};
} // namespace

const std::vector<Valley>& RaidTables::getBaseDicList() {
    return session().get<Tables>().valleys;
}

const std::vector<Patrol>& RaidTables::getCapturePatrolTypeDisList() {
    return session().get<Tables>().patrols;
}

const Patrol& RaidTables::getMaxPatrolDicRow() {
    const auto& patrols = getCapturePatrolTypeDisList();
    // Searched from the back, so the highest id that is open wins: with VIP level 3 and patrols
    // that need 0, 2 and 5, it is the second.
    const auto best = std::ranges::find_if(patrols | std::views::reverse, [](const Patrol& patrol) {
        return !patrol.isLocked && patrol.vipLevel <= model<ModelUser>().getVipLevel();
    });
    // When none is open the first one is returned all the same, so at least one patrol must have
    // been read.
    return best == patrols.rend() ? patrols.front() : *best;
}

const std::vector<Stronghold>& RaidTables::getStrongholds() {
    return session().get<Tables>().strongholds;
}

// The member pointer picks the column to compare, so one search serves valley, predecessor and id.
// Without a match the result is empty.
static std::vector<const Stronghold*> strongholdsWith(int Stronghold::*field, int value) {
    std::vector<const Stronghold*> found;
    for (const Stronghold& stronghold : RaidTables::getStrongholds())
        if (stronghold.*field == value) found.push_back(&stronghold);
    return found;
}

std::vector<const Stronghold*> RaidTables::getStrongHoldListByBaseId(int valley) {
    return strongholdsWith(&Stronghold::baseId, valley);
}

std::vector<const Stronghold*> RaidTables::getStrongholdsAfter(int id) {
    // With 0 this gives the strongholds that need no other before them.
    return strongholdsWith(&Stronghold::beforeKey, id);
}

const Stronghold* RaidTables::getCaptureRowDicById(int id) {
    const auto found = strongholdsWith(&Stronghold::id, id);
    return found.empty() ? nullptr : found[0];
}
