#pragma once

#include "game/link/model.h"
#include "game/raid/capture.h"
#include "game/raid/raid_partners.h"
#include "game/raid/result_codes.h"
#include "game/raid/stronghold.h"

#include <vector>

// The player's own snow valley: which strongholds he holds, what they bring, and what the enemy may take
// back. Who stands there is ModelRaidTeams', the friends are ModelRaidFriends', the door's red point
// RaidRedPoint's.
class ModelSekkokuAttack : public Model {
public:
    // Raised when the valley has been told anew: anything may have changed.
    static constexpr News VALLEY_TOLD{"VALLEY_TOLD"};
    // Raised with a stronghold's id as "data": there is news of its income.
    static constexpr News CAPTURE_TOLD{"CAPTURE_TOLD"};
    // Raised when a defence income was claimed, or can grow no more.
    static constexpr News UPDATE_CAPTURE_RED{"UPDATE_CAPTURE_RED"};
    // Raised when a stronghold is won, before its battle is shown: its id as "data".
    // ModelRaidTeams::getFlights() tells who moves there.
    static constexpr News SEKKOKU_ATTACKSUCC_NOTICE{"SEKKOKU_ATTACKSUCC_NOTICE"};
    // Raised with a stronghold as "fatherKey": somebody explores there, it has fallen.
    static constexpr News SEKKOKU_XB_SUCC{"SEKKOKU_XB_SUCC"},
        SEKKOKE_CAPTURE_NPCOCCUPATION{"SEKKOKE_CAPTURE_NPCOCCUPATION"};

    ModelSekkokuAttack();

    // Asks for it, unless it is known: VALLEY_TOLD follows. `done` hears whether it is known now.
    void search_REQ(Done done = {});
    // Asks in any case.
    void reload(Done done = {});
    // What the server has told of a stronghold; nullptr while nobody holds it.
    const Capture* getStrongHoldSocketDataById(int id) const;
    bool isMine(int id) const;

    enum class State { Held, Attackable, LevelTooLow, OutOfReach };
    State getCaptureStateIndex(const Stronghold& stronghold) const;
    // What a tap on it leads to; Closed says what opens it.
    enum class Tap { Closed, Attack, Rewards };
    Tap getStrongHoldClickControlIndex(const Stronghold& stronghold) const;
    // The enemy can't get there: the player holds every stronghold behind it.
    bool isSafeCapture(int id) const;
    // Its defence income has gathered for as long as it does.
    bool isShowFSRewardByFatherKey(int id) const;
    // Somebody could explore, a chest waits, or all that a defence can gather.
    bool hasWork() const;

    // --- What the player does. `done` is called once, also when the server refuses, or can't be reached.
    // While the same is under way it isn't sent again, and fails at once.

    // Which strongholds the enemy takes back, one after the other, when the team that attacks stays at one
    // that it has won, or a partner leaves to explore. Those that nobody defends now aren't among them.
    std::vector<const Stronghold*> getLostByAttack(int stronghold) const;
    std::vector<const Stronghold*> getLostByExploring(int64_t heroKey) const;
    // Attacks a stronghold: the battle follows. `done` hears whether the server has let it be fought, or the
    // stronghold was the player's already.
    void captureAttack_RQE(int stronghold, Done done = {});
    // Sends a partner out for 4, 8 or 12 hours.
    void explore_REQ(int stronghold, int hours, int64_t heroKey, Done done = {});
    // Claims what a stronghold has brought.
    void receive_REQ(int stronghold, RaidIncome income, std::function<void(RaidReply reply)> done = {});
    // Asks when the next income of an own stronghold comes, and for its notes, once the one before is due:
    // CAPTURE_TOLD follows.
    void refreshCapture_REQ(int stronghold, Done done = {});

    // --- What the server and others tell

    void fallCapture(const Value& push);
    // The player's line-up has changed: as long as he holds nothing, that is the team that attacks.
    void resetDefault22_0();

protected:
    void catchUp() override;

private:
    Capture* find(int id);
    void keep(int stronghold, const Value& answer);
    std::vector<const Stronghold*> getLost(const RaidPartners& then, int won) const;
    void take(const Value& answer);
    void takeVictory(int stronghold, const Value& answer);
    void takeHeld(int stronghold, const Value& answer);
    void tellCapture(News event, int stronghold);
    void tick();
    void takeExplorer(int stronghold, int64_t heroKey, const Value& answer);
    void takeClaim(int stronghold, RaidIncome income);

    // What the player holds, once the server has told it.
    bool isKnown = false;
    std::vector<Capture> captures;
    // When the clock was last looked at.
    double tickedAt = 0;
};
