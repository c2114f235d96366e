/*
 * Keeps two pictures of where the partners stand: `confirmed` as the server has them, and
 * `partners`, which is the same with the unanswered moves laid over it. formation_REQ adds a move
 * and shows it at once, and settle writes it into `confirmed` or drops it. What the server tells
 * goes into `confirmed` alone, so waiting moves outlast it. After each of these changes
 * showPartners has to run, since the lists for the windows read `partners`.
 */
#include "game/raid/model_raid_teams.h"

#include "game/partners/model_role.h"
#include "game/raid/model_sekkoku_attack.h"

#include <algorithm>
#include <tuple>

void ModelRaidTeams::catchUp() {
    // The places come with the answer to 22.0, which ModelSekkokuAttack requests and hands to
    // take.
    model<ModelSekkokuAttack>().reload();
}

// --- Who stands where

void ModelRaidTeams::showPartners() {
    // Built from the start each time, because a move may swap two partners and can't be undone by
    // itself. The moves are replayed in the order in which they were made; if the first of two is
    // refused, the second is laid over `confirmed` alone.
    partners = confirmed;
    for (const Move& move : moves) partners.place(move.heroKey, move.position, move.team, move.stronghold);
}

// The best first, within the groups of a list.
template <class GroupOf>
static std::vector<RaidPartner> inOrder(const RaidPartners& partners, GroupOf groupOf) {
    std::vector<const Partner*> all = model<ModelRole>().listCharacters();
    // The group decides first. Stars, quality and level are negated to bring the highest to the
    // front, and the id settles ties.
    std::ranges::sort(all, {}, [&](const Partner* partner) {
        return std::tuple(groupOf(partners.get(partner->id)), -partner->base->stars, -partner->quality,
                          -partner->level, partner->id);
    });
    std::vector<RaidPartner> found;
    for (const Partner* partner : all) found.push_back(partners.get(partner->id));
    return found;
}

std::vector<RaidPartner> ModelRaidTeams::getAllBattlePartner(RaidTeam team) const {
    return inOrder(partners, [=](const RaidPartner& partner) {
        // Group 0 is placed, 1 is free, 2 explores. A place in the attacking team counts just in
        // the window for an attack; exploring outweighs both.
        const bool isPlaced = partner.isDefending() || (team == RaidTeam::Attack && partner.attackPlace > 0);
        return partner.isExploring() ? 2 : isPlaced ? 0 : 1;
    });
}

std::vector<RaidPartner> ModelRaidTeams::getExplorersToChoose() const {
    return inOrder(partners, [](const RaidPartner& partner) {
        // Free partners lead here, as sending a defender away may leave his stronghold open.
        return partner.isExploring() ? 2 : partner.isDefending() ? 1 : 0;
    });
}

RaidPartner ModelRaidTeams::getMaxPartnerLv(int stronghold) const {
    RaidPartner strongest;
    // Lower than a real level, so the first defender known to ModelRole is taken. Among equal
    // levels the earlier one stays.
    int highest = -1;
    for (const RaidPartner& defender : partners.getCaptureDefendersByBaseid(stronghold))
        if (const Partner* partner = model<ModelRole>().getCharacter(defender.heroKey);
            partner && partner->level > highest) {
            strongest = defender;
            highest = partner->level;
        }
    return strongest;
}

// --- The player's moves

void ModelRaidTeams::formation_REQ(int64_t heroKey, int position, RaidTeam team, int stronghold, Done done) {
    // The number ties the answer to this one move, even if the same partner is moved again before
    // it comes.
    const int number = ++lastMove;
    moves.push_back({number, heroKey, position, team, stronghold});
    showPartners();
    askEach("22.1", Record{{"peopleKey", heroKey}, {"position", position}, {"baseKey", stronghold}}, {},
            [=, this, done = std::move(done)](bool isAllowed) {
                // Settled before `done` and the news, so that whoever hears them finds the final
                // places.
                settle(number, isAllowed);
                if (done) done(isAllowed);
                if (isAllowed) raise(SEKKOKU_FORMATIONSUCC_CAPTURE, Record{{"fatherKey", stronghold}});
            });
}

void ModelRaidTeams::settle(int move, bool isAllowed) {
    // The condition also does the work: an agreed move enters `confirmed` just before it is
    // erased. That happens once, since erase_if tests each element a single time.
    std::erase_if(moves, [&](const Move& one) {
        if (one.number == move && isAllowed)
            confirmed.place(one.heroKey, one.position, one.team, one.stronghold);
        return one.number == move;
    });
    showPartners();
}

// --- What the server tells

void ModelRaidTeams::take(const Value& peoples) {
    confirmed = RaidPartners::read(peoples);
    showPartners();
}

// The one who stands for those who have left a stronghold: the strongest.
static std::vector<RaidPartner> oneOfEach(std::vector<RaidPartner> moved) {
    // Sorted so that those from the same stronghold stand together, the strongest in front,
    // because unique keeps the first of each run. Of two who left stronghold 3 with levels 40 and
    // 35, the one with 40 stays. A partner unknown to ModelRole gets zeros and falls behind those
    // with a level.
    std::ranges::sort(moved, {}, [](const RaidPartner& one) {
        const Partner* partner = model<ModelRole>().getCharacter(one.heroKey);
        return partner ? std::tuple(one.fatherKey, -partner->level, -partner->quality, -partner->realm,
                                    partner->id)
                       : std::tuple(one.fatherKey, 0, 0, 0, one.heroKey);
    });
    const auto rest = std::ranges::unique(moved, {}, &RaidPartner::fatherKey);
    moved.erase(rest.begin(), rest.end());
    return moved;
}

void ModelRaidTeams::win(int stronghold) {
    flights = oneOfEach(confirmed.win(stronghold));
    showPartners();
}

void ModelRaidTeams::explore(int64_t heroKey, int stronghold) {
    // Read before explore changes it: this is the place that he leaves, and the news below is
    // about that one.
    const int from = confirmed.get(heroKey).fatherKey;
    // With number 0 the server has named nobody, and no place changes.
    if (heroKey > 0) confirmed.explore(heroKey, stronghold);
    showPartners();
    if (from > 0) raise(SEKKOKU_FORMATIONSUCC_CAPTURE, Record{{"fatherKey", from}});
}

void ModelRaidTeams::fall(int stronghold) {
    confirmed.fall(stronghold);
    showPartners();
}
