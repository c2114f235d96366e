#pragma once

#include "game/link/model.h"
#include "game/raid/capture.h"
#include "game/raid/raid_partners.h"
#include "game/raid/stronghold.h"

#include <optional>
#include <vector>

// The raid in the snow valley: which strongholds the player holds, which partners defend them or explore from
// there, what that brings, and the friends who call for help.
class ModelSekkokuAttack : public Model {
public:
    // Raised when the own valley, or that of the friend, has been told anew: anything may have changed.
    static constexpr News VALLEY_TOLD{"VALLEY_TOLD"};
    // Raised with a stronghold's id as "data": there is news of its income, the friend who holds it was
    // helped.
    static constexpr News CAPTURE_TOLD{"CAPTURE_TOLD"};
    static constexpr News UPDATE_CAPTURN_HELPED{"UPDATE_CAPTURN_HELPED"};
    // Raised when a defence income was claimed, or can grow no more.
    static constexpr News UPDATE_CAPTURE_RED{"UPDATE_CAPTURE_RED"};
    // Raised when a stronghold is won, before its battle is shown: its id as "data". getFlights() tells who
    // moves there.
    static constexpr News SEKKOKU_ATTACKSUCC_NOTICE{"SEKKOKU_ATTACKSUCC_NOTICE"};
    // Raised when the friends are known: "data" is whether one of them needs help.
    static constexpr News UPDATE_REDPOINT_FORFRIENDS{"UPDATE_REDPOINT_FORFRIENDS"};
    // Raised with a stronghold as "fatherKey": its team has changed, somebody explores there, it has fallen.
    static constexpr News TEAM_CHANGED{"TEAM_CHANGED"}, SEKKOKU_XB_SUCC{"SEKKOKU_XB_SUCC"},
        SEKKOKE_CAPTURE_NPCOCCUPATION{"SEKKOKE_CAPTURE_NPCOCCUPATION"};

    ModelSekkokuAttack();

    // --- The own valley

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

    // --- Who stands where

    const RaidPartners& getPartners() const { return partners; }
    // All partners in the order in which the window of a team lists them, or that in which an explorer is
    // chosen.
    std::vector<RaidPartner> getAllBattlePartner(RaidTeam team) const;
    std::vector<RaidPartner> getExplorersToChoose() const;
    // The strongest defender of a stronghold, or nobody (number 0).
    RaidPartner getMaxPartnerLv(int stronghold) const;
    // Who moved to the stronghold that was won last: one from each that he left.
    const std::vector<RaidPartner>& getFlights() const { return flights; }

    // --- What the player does. `done` is called once, also when the server refuses, or can't be reached.
    // While the same is under way it isn't sent again, and fails at once.

    // Gives a partner a place in the team that attacks or defends a stronghold, 0 taking him out; who stood
    // there gets what he had. That shows at once, and is taken back when the server doesn't agree.
    void formation_REQ(double heroKey, int position, RaidTeam team, int stronghold, Done done = {});
    // Which strongholds the enemy takes back, one after the other, when the team that attacks stays at one
    // that it has won, or a partner leaves to explore. Those that nobody defends now aren't among them.
    std::vector<const Stronghold*> getLostByAttack(int stronghold) const;
    std::vector<const Stronghold*> getLostByExploring(double heroKey) const;
    // Attacks a stronghold: the battle follows. `done` hears whether the server has let it be fought, or the
    // stronghold was the player's already.
    void captureAttack_RQE(int stronghold, Done done = {});
    // Sends a partner out for 4, 8 or 12 hours.
    void explore_REQ(int stronghold, int hours, double heroKey, Done done = {});
    // How the server has answered. `Late` is when it had been done before. Without an answer nobody knows,
    // and the valley is asked for again.
    enum class Reply { Agreed, Late, Refused, None };
    // Claims what a stronghold has brought.
    void receive_REQ(int stronghold, RaidIncome income, std::function<void(Reply reply)> done = {});
    // Asks when the next income of an own stronghold comes, and for its notes, once the one before is due:
    // CAPTURE_TOLD follows.
    void refreshCapture_REQ(int stronghold, Done done = {});

    // --- Friends

    // Asks for them: UPDATE_REDPOINT_FORFRIENDS follows.
    void friendDetails_REQ(Done done = {});
    // Those who need help most come first.
    const std::vector<RaidFriend>& getFriends() const { return friends; }
    // How often the player may still help today.
    int getCanHelpingCount() const;

    // Asks for a friend's valley. Nobody's is known until it is there, nor after a refusal.
    void lookFriends_REQ(double friendKey, Done done = {});
    // Asks for that valley once more, when something there is due or may have changed.
    void lookAgain_REQ(Done done = {});
    // A stronghold of his; nullptr when he doesn't hold it.
    const Capture* getOtherCapturesByBassId(int id) const;
    // Helps him there, where somebody else may have been faster.
    void helpSomething_REQ(int stronghold, std::function<void(Reply reply)> done);

    // --- What the server and others tell

    void fallCapture(const Value& push);
    // The player's line-up has changed: as long as he holds nothing, that is the team that attacks.
    void resetDefault22_0();
    // Works out whether something waits in the valley or a friend needs help, and lights the red point. After
    // a visit to the valley a friend's need isn't remembered: the player has just seen it.
    void initRedPoint(bool isAfterVisit = false);
    // The same every now and then: what was last heard of the friends serves once more.
    void resetRedPoint();

protected:
    void catchUp() override;

private:
    // A change of the teams that the server may still refuse.
    struct Move {
        int number;
        double heroKey;
        int position;
        RaidTeam team;
        int stronghold;
    };
    // `late` is the code that says so.
    static Reply replyOf(const Value& answer, int late);
    Capture* find(int id);
    void keep(const Capture& capture);
    std::vector<const Stronghold*> getLost(const RaidPartners& then, int won) const;
    void take(const Value& answer);
    void showPartners();
    void settle(int move, bool isAllowed);
    void takeVictory(const Value& answer);
    void tellCapture(News event, int stronghold);
    void tick();
    bool hasWork() const;
    void takeExplorer(int stronghold, double heroKey, const Value& answer);
    void takeClaim(int stronghold, RaidIncome income);
    void takeHelp(double captureKey, const Value& answer);

    // What the player holds, once the server has told it.
    bool isKnown = false;
    std::vector<Capture> captures;
    // Where the server has the partners, and where they stand after the moves that wait for its answer.
    RaidPartners confirmed, partners;
    std::vector<Move> moves;
    int lastMove = 0;
    std::vector<RaidPartner> flights;
    // When the clock was last looked at, and when an explorer's return was last asked about.
    double tickedAt = 0, askedAt = 0;

    // The friend whose valley is looked at, and what he holds.
    double visited = 0;
    std::vector<Capture> friendsCaptures;
    std::vector<RaidFriend> friends;
    std::optional<bool> friendsNeed;
    int helpCount = 0;
};
