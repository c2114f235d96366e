#pragma once

#include "engine/base/value.h"

#include <map>
#include <vector>

// The teams that the player puts together: the one that attacks, and the defenders of each stronghold.
enum class RaidTeam { Attack, Defense };

// Where one of the player's partners stands in the valley.
struct RaidPartner {
    // The server's number for him.
    int64_t heroKey = 0;
    // His place in the team that attacks, 1 to 9, or 0. He may defend a stronghold at the same time.
    int attackPlace = 0;
    // The stronghold where he is, or 0, and his place among its defenders; without a place he explores there.
    int fatherKey = 0, position = 0;
    // Since when he is at a stronghold: those who stand there are listed in this order.
    int order = 0;

    bool isExploring() const { return fatherKey > 0 && position == 0; }
    bool isDefending() const { return fatherKey > 0 && position > 0; }
    // His place in the team that attacks, or in that which defends a stronghold; 0 when he isn't in it.
    int placeIn(RaidTeam team, int stronghold) const;
};

// Where all of them stand.
class RaidPartners {
public:
    // From the server's list, which names a partner once for each place that he has.
    static RaidPartners read(const Value& peoples);
    Value write() const;

    // The one with that number; somebody new stands nowhere.
    RaidPartner get(int64_t heroKey) const;
    // Those who defend a stronghold, and who explores there, or nobody (number 0).
    std::vector<RaidPartner> getCaptureDefendersByBaseid(int stronghold) const;
    RaidPartner getExplorer(int stronghold) const;

    // Gives a partner a place in a team, or takes him out with 0. Who stood there gets what he had.
    void place(int64_t heroKey, int position, RaidTeam team, int stronghold);
    // Sends him out to explore. He leaves both teams.
    void explore(int64_t heroKey, int stronghold);
    // The team that attacked stays at the stronghold that it has won, at the same places. Returns who came
    // along from where: those who had defended another one, as they stood before.
    std::vector<RaidPartner> win(int stronghold);
    // Everybody leaves a stronghold that has fallen.
    void fall(int stronghold);

private:
    // Sends him to a stronghold, or away from all with 0. Whoever was at none before comes last.
    void station(RaidPartner& partner, int stronghold, int position);
    std::vector<RaidPartner> inOrder() const;

    std::map<int64_t, RaidPartner> partners;
    int lastOrder = 0;
};
