/*
 * Keeps each partner's places in a map by hero number and translates them from and to the server's
 * flat list. The place in the attacking team and the place at a stronghold are separate fields, so
 * one partner can have both. Placing, exploring and winning reach a stronghold through station(),
 * which hands out the joining order that inOrder() sorts the lists by.
 */
#include "game/raid/raid_partners.h"

#include <algorithm>

// How the server numbers what a partner does at a stronghold.
static constexpr int IDLE = 1, DEFENDS = 2, EXPLORES = 3;

int RaidPartner::placeIn(RaidTeam team, int stronghold) const {
    if (team == RaidTeam::Attack) return attackPlace;
    return fatherKey == stronghold ? position : 0;
}

void RaidPartners::station(RaidPartner& partner, int stronghold, int position) {
    // A new number is drawn only on the way from nowhere to a stronghold. Moving straight from one
    // to another keeps the old number, so he may be listed before those who stood there already.
    if (partner.fatherKey == 0 && stronghold > 0) partner.order = ++lastOrder;
    partner.fatherKey = stronghold;
    partner.position = position;
}

std::vector<RaidPartner> RaidPartners::inOrder() const {
    std::vector<RaidPartner> all;
    for (const auto& [heroKey, partner] : partners) all.push_back(partner);
    std::ranges::stable_sort(all, {}, &RaidPartner::order);
    return all;
}

RaidPartners RaidPartners::read(const Value& peoples) {
    RaidPartners all;
    for (const Value& record : peoples.items()) {
        const int64_t heroKey = record["heroKey"].id();
        RaidPartner& partner =
            all.partners.try_emplace(heroKey, RaidPartner{.heroKey = heroKey}).first->second;
        const int stronghold = record["fatherKey"].integer(), position = record["position"].integer();
        if (stronghold == 0 && position > 0) partner.attackPlace = position;
        // A record with a stronghold but neither a place nor the exploring state must not get
        // further: stationed with place 0, he would count as an explorer.
        if (stronghold == 0 || (position == 0 && !(record["fettle"] == EXPLORES))) continue;
        all.station(partner, stronghold, record["fettle"] == EXPLORES ? 0 : position);
    }
    return all;
}

Value RaidPartners::write() const {
    Value peoples = List();
    for (const RaidPartner& partner : inOrder()) {
        auto add = [&](int stronghold, int position, int fettle) {
            peoples.add(Record{{"heroKey", partner.heroKey},
                               {"fatherKey", stronghold},
                               {"fettle", fettle},
                               {"position", position}});
        };
        // Somebody with attack place 3 who defends stronghold 7 at place 5 gives two records, (0,
        // 3) and (7, 5). Somebody who stands nowhere still gives one, idle at place 0. An explorer
        // gives only the record of his stronghold.
        if (!partner.isExploring()) add(0, partner.attackPlace, partner.attackPlace > 0 ? DEFENDS : IDLE);
        if (partner.fatherKey > 0)
            add(partner.fatherKey, partner.position, partner.isExploring() ? EXPLORES : DEFENDS);
    }
    return peoples;
}

RaidPartner RaidPartners::get(int64_t heroKey) const {
    const auto found = partners.find(heroKey);
    return found != partners.end() ? found->second : RaidPartner{.heroKey = heroKey};
}

std::vector<RaidPartner> RaidPartners::getCaptureDefendersByBaseid(int stronghold) const {
    std::vector<RaidPartner> defenders = inOrder();
    std::erase_if(defenders, [=](const RaidPartner& partner) {
        return partner.fatherKey != stronghold || !partner.isDefending();
    });
    return defenders;
}

RaidPartner RaidPartners::getExplorer(int stronghold) const {
    for (const auto& [heroKey, partner] : partners)
        if (partner.fatherKey == stronghold && partner.isExploring()) return partner;
    return {};
}

void RaidPartners::place(int64_t heroKey, int position, RaidTeam team, int stronghold) {
    RaidPartner& moved = partners.try_emplace(heroKey, RaidPartner{.heroKey = heroKey}).first->second;
    const RaidPartner before = moved;
    // placeIn() is 0 for everybody outside the team, so without this check taking one partner out
    // would match all of those.
    if (position > 0)
        for (auto& [other, partner] : partners) {
            if (other == heroKey || partner.placeIn(team, stronghold) != position) continue;
            if (team == RaidTeam::Attack) {
                partner.attackPlace = before.attackPlace;
            } else {
                // A swap: when A goes from place 2 to place 5 of the same stronghold, B, who stood
                // at 5, gets 2. If A came from nowhere, B ends up nowhere.
                station(partner, before.fatherKey, before.position);
            }
        }
    if (team == RaidTeam::Attack) {
        moved.attackPlace = position;
    } else {
        // Leaving clears the stronghold along with the place; a stronghold with place 0 would mean
        // that he explores there.
        station(moved, position > 0 ? stronghold : 0, position);
    }
}

void RaidPartners::explore(int64_t heroKey, int stronghold) {
    RaidPartner& explorer = partners.try_emplace(heroKey, RaidPartner{.heroKey = heroKey}).first->second;
    explorer.attackPlace = 0;
    station(explorer, stronghold, 0);
}

std::vector<RaidPartner> RaidPartners::win(int stronghold) {
    std::vector<RaidPartner> moved;
    for (auto& [heroKey, partner] : partners) {
        if (partner.attackPlace == 0 || partner.isExploring()) continue;
        // Has to be noted before station() overwrites where he stood. Those who come from nowhere
        // aren't reported.
        if (partner.isDefending() && partner.fatherKey != stronghold) moved.push_back(partner);
        // The attack place stays set, so the same partners go on being the attacking team.
        station(partner, stronghold, partner.attackPlace);
    }
    return moved;
}

void RaidPartners::fall(int stronghold) {
    // Attack places are kept. The old order stays too, until station() draws a new one at his next
    // stronghold.
    for (auto& [heroKey, partner] : partners)
        if (partner.fatherKey == stronghold) partner.fatherKey = partner.position = 0;
}
