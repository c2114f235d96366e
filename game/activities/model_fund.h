#pragma once

#include "game/link/model.h"

#include <string>
#include <vector>

// A reward of the opening fund.
struct FundReward {
    int64_t id = 0;
    // An award text: "1:1:500".
    std::string something;
    // What it waits for: how far the player is in the story or in levels, or how many funds are sold.
    // Nobody gets what waits for something else.
    enum Kind { FundsSold = -1, Story = 1, TeamLevel = 5 };
    int kind = FundsSold, needed = 0;
};

// The opening fund. Who buys it gets it back many times over as he rises; and with every one that is sold,
// there is more for all players of the server.
class ModelFund : public Model {
public:
    ModelFund();
    // Raised when it has been told how things stand, and when the player has bought the fund.
    static constexpr News ACTIVITY_FUND_DATA_READY{"ACTIVITY_FUND_DATA_READY"},
        ACTIVITY_FUND_BUY_SUCCESS{"ACTIVITY_FUND_BUY_SUCCESS"};

    // How many the server has sold, and how many of them to this player: none or one.
    int fundTotalCount = 0, fundSelfCount = 0;
    // What it brings those who have bought it, and what it brings everybody; nothing before the server has
    // told how things stand. What is taken comes first, then by falling id, as for a list that is laid out
    // from its lower end.
    std::vector<FundReward> fundRewardSelf, fundRewardAll;
    // The gift packages that the player has bought.
    std::vector<int64_t> vipPackages;

    bool isFundRewardGot(int64_t id) const;
    // It can be taken now.
    bool isWaiting(const FundReward& reward) const;
    bool isAnyWaiting(const std::vector<FundReward>& rewards) const;
    // How many diamonds the fund has brought the player so far.
    int getFundRewardBack() const;

    // Asks how things stand.
    void getFundInfo_REQ();
    void buyFund_REQ(Done done = {});
    // Takes a reward: ACTIVITY_REWARD_SUCCESS with its "id". Passed over while another one is taken or shown.
    void getFundReward_REQ(int64_t id, Done done = {});

private:
    void takeCounts(const Value& answer);
    void sortFundData();
    void catchUp() override { getFundInfo_REQ(); }

    std::vector<int64_t> fundRecord;
};
