#pragma once

#include "game/link/model.h"
#include "game/raid/raid_partners.h"

#include <vector>

// Which of the player's partners attack in the snow valley, and who defends or explores where.
class ModelRaidTeams : public Model {
public:
    // Raised with a stronghold as "fatherKey".
    static constexpr News SEKKOKU_FORMATIONSUCC_CAPTURE{"SEKKOKU_FORMATIONSUCC_CAPTURE"};

    const RaidPartners& getPartners() const { return partners; }
    // All partners in the order in which the window of a team lists them, or that in which an explorer is
    // chosen.
    std::vector<RaidPartner> getAllBattlePartner(RaidTeam team) const;
    std::vector<RaidPartner> getExplorersToChoose() const;
    // The strongest defender of a stronghold, or nobody (number 0).
    RaidPartner getMaxPartnerLv(int stronghold) const;
    // Who moved to the stronghold that was won last: one from each that he left.
    const std::vector<RaidPartner>& getFlights() const { return flights; }

    // Gives a partner a place in the team that attacks or defends a stronghold, 0 taking him out; who stood
    // there gets what he had. That shows at once, and is taken back when the server doesn't agree. `done` is
    // called once, also when the server refuses, or can't be reached.
    void formation_REQ(int64_t heroKey, int position, RaidTeam team, int stronghold, Done done = {});

    // What the server tells of the valley: where everybody stands; that the team which attacked has won a
    // stronghold and stays; that somebody explores, or nobody that it names (number 0); that one has fallen.
    void take(const Value& peoples);
    void win(int stronghold);
    void explore(int64_t heroKey, int stronghold);
    void fall(int stronghold);

protected:
    void catchUp() override;

private:
    // A change of the teams that the server may still refuse.
    struct Move {
        int number;
        int64_t heroKey;
        int position;
        RaidTeam team;
        int stronghold;
    };
    void showPartners();
    void settle(int move, bool isAllowed);

    // Where the server has the partners, and where they stand after the moves that wait for its answer.
    RaidPartners confirmed, partners;
    std::vector<Move> moves;
    int lastMove = 0;
    std::vector<RaidPartner> flights;
};
