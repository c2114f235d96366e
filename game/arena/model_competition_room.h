#pragma once

#include "game/arena/opponent.h"
#include "game/link/model.h"

#include <vector>

// The player's place on the arena's ladder: his rank, whom he may challenge, how often and when.
class ModelCompetitionRoom : public Model {
public:
    // Raised when the server has told how things stand, and when only the opponents are others.
    static constexpr News ENTER_COMPETITIONROOM{"ENTER_COMPETITIONROOM"},
        UPDATE_MATCH_LIST{"UPDATE_MATCH_LIST"};
    // Raised when the player's rank is another, with what it was "before" and is now, "current".
    static constexpr News UPDATE_ARENA_LOCATION{"UPDATE_ARENA_LOCATION"};
    // Raised when the player has seen all that a challenge has brought.
    static constexpr News NEWS_SEEN{"NEWS_SEEN"};

    // --- The ladder

    // Whether the server has told any of this yet.
    bool isEntered = false;
    // The player's rank. 0: he has none.
    int mySelfRank = 0;
    // The rank whose last digit this is wins a chest.
    int luckyNumber = 0;
    const std::vector<Opponent>& getMatches() const { return matches; }

    // Asks how things stand.
    void getEnter_REQ();
    // Asks for other opponents: UPDATE_MATCH_LIST.
    void getListMatchs_REQ(Done done = {});

    // --- Challenges

    // How many are left today, and when the next may begin, by the server's clock in seconds.
    int getFightsLeft() const { return lastFights + lastBuyFights; }
    double getFightsFrom() const { return fightsFrom; }
    // Challenges somebody. The battle follows, and its end, from which Duel::read() tells how it went. Or
    // `refused`, when there will be none.
    void getSettleFights_REQ(const Opponent& opponent, std::function<void()> refused);
    // Buys that many.
    void getbuyFights_REQ(int count, Done done = {});

    // Until when the list of opponents stays as it is, and whether the player has to pay to have it changed
    // before.
    double getCoolsUntil() const { return coolsUntil; }
    bool isCooling() const;
    // `answered` hears a refusal, too, and nothing without an answer: it may be over all the same.
    void clearCoolTime_REQ(Answered answered);

    // --- What was fought

    // The first of the ladder, and the player's last fights, newest first. `told` gets the list.
    using Told = std::function<void(const Value& rows)>;
    void getListRankDetails_REQ(Told told);
    void getFightRecords_REQ(Told told);
    // Shows one of them again.
    void fightPlayBack_REQ(const Value& reportId);

    // --- What the server tells by itself

    void updateLocation(const Value& push);
    void updateBest(const Value& push);
    // The player stands higher than ever: "before", "current", and what that has brought ("something"). It
    // waits until he has seen it.
    Value dataHistoryBreach;

    // Says whether challenges are left, and asks first where the server hasn't told yet.
    void resetShowExclamationMark();

private:
    void catchUp() override { getEnter_REQ(); }
    void take(const Value& answer);
    void showMark();

    std::vector<Opponent> matches;
    int lastFights = 0, lastBuyFights = 0;
    double fightsFrom = 0, coolsUntil = 0;
    bool mustPay = false;
};
