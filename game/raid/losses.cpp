// The model's part for what the enemy takes back: who leaves a stronghold may open the way to it.
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"

#include <algorithm>
#include <set>

// The enemy comes from the strongholds behind it.
template <class IsHeld>
static bool isCovered(int id, IsHeld isHeld) {
    const auto behind = RaidTables::getStrongholdsAfter(id);
    // all_of is true for an empty list, so a stronghold with nothing behind it has to be ruled out
    // first: it always counts as uncovered.
    return !behind.empty() &&
           std::ranges::all_of(behind, [&](const Stronghold* next) { return isHeld(next->id); });
}

bool ModelSekkokuAttack::isSafeCapture(int id) const {
    return isCovered(id, [this](int next) { return isMine(next); });
}

// What falls opens the way to what it covered.
static std::set<int> fallen(const RaidPartners& partners, std::set<int> held) {
    std::set<int> lost;
    // Open means that nobody defends it and that something behind it isn't held, or that nothing
    // is behind it at all.
    auto isOpen = [&](int id) {
        return partners.getCaptureDefendersByBaseid(id).empty() &&
               !isCovered(id, [&](int next) { return held.contains(next); });
    };
    // Each fall may uncover another stronghold, so the search starts again from the smaller set.
    // Take 1, 2 and 3 in a row, all held and undefended: 3 falls, then 2, then 1. With a defender
    // at 2, just 3 falls, as 2 still covers 1.
    for (auto next = held.end(); (next = std::ranges::find_if(held, isOpen)) != held.end(); held.erase(next))
        lost.insert(*next);
    return lost;
}

std::vector<const Stronghold*> ModelSekkokuAttack::getLost(const RaidPartners& then, int won) const {
    std::set<int> held;
    for (const Capture& capture : captures)
        if (isMine(capture.fatherKey)) held.insert(capture.fatherKey);
    // What would fall even without the planned step is no consequence of it, and is left out of
    // the result. This has to be reckoned before `won` joins the held ones.
    const std::set<int> anyway = fallen(model<ModelRaidTeams>().getPartners(), held);
    if (won > 0) held.insert(won);
    std::vector<const Stronghold*> lost;
    for (int id : fallen(then, held))
        if (const Stronghold* row = RaidTables::getCaptureRowDicById(id); row && !anyway.contains(id))
            lost.push_back(row);
    return lost;
}

std::vector<const Stronghold*> ModelSekkokuAttack::getLostByAttack(int stronghold) const {
    // The victory is tried out on a copy, so the real teams stay untouched.
    RaidPartners then = model<ModelRaidTeams>().getPartners();
    then.win(stronghold);
    // After win the attackers stand here as defenders. If there are none, no team was placed, and
    // there is nothing to warn about.
    const bool isAttacked = !then.getCaptureDefendersByBaseid(stronghold).empty();
    return isAttacked ? getLost(then, stronghold) : std::vector<const Stronghold*>();
}

std::vector<const Stronghold*> ModelSekkokuAttack::getLostByExploring(int64_t heroKey) const {
    RaidPartners then = model<ModelRaidTeams>().getPartners();
    // Again on a copy. Where he goes doesn't matter here, just the gap that he leaves, hence
    // stronghold 0 and no stronghold won.
    then.explore(heroKey, 0);
    return getLost(then, 0);
}
