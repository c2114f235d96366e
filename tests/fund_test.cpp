/*
 * Checks how the fund's model reads its record from the server, and how buying it and taking
 * rewards change that state. The first test gives a ready record and compares order, total and
 * what waits; the second buys the fund, takes a reward and compares the diamonds, letting time
 * pass after the requests so that their answers arrive.
 */
#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/activities/model_fund.h"
#include "game/session/def_resource.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

static std::vector<int> idsOf(const std::vector<FundReward>& rewards) {
    std::vector<int> ids;
    for (const FundReward& reward : rewards) ids.push_back(reward.id);
    return ids;
}

static std::vector<int> waitingOf(const std::vector<FundReward>& rewards) {
    std::vector<int> ids;
    for (const FundReward& reward : rewards)
        if (model<ModelFund>().isWaiting(reward)) ids.push_back(reward.id);
    return ids;
}

TEST(Fund, IsToldAtTheEntry) {
    Player player;
    // The records come as numbers and as text, 2 and "5", and both must be recognised: these two
    // stand first in the expected list, and neither of them waits.
    player.server.answer("20.0", Record{{"totalCount", 60}, {"buyCount", 1}, {"records", List{2, "5", 10}}});
    player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 35}});
    const auto& fund = model<ModelFund>();
    EXPECT_EQ(idsOf(fund.fundRewardSelf), (std::vector{5, 2, 6, 4, 3, 1}));
    EXPECT_EQ(fund.getFundRewardBack(), 3500);
    EXPECT_EQ(waitingOf(fund.fundRewardSelf), (std::vector{3, 1}));
    EXPECT_EQ(waitingOf(fund.fundRewardAll), std::vector{11});
}

TEST(Fund, IsBoughtOnceAndGivesBack) {
    Player player;
    player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 10}, {"vipLv", 2}});
    auto& fund = model<ModelFund>();
    const auto diamonds = [] { return model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI); };
    player.server.give("1:1:5000");
    player.pass(0.5);
    // Read after the gift has arrived, so the later sums hold just the price and the reward: -1000
    // after buying, then -1000 + 500 = -500.
    const double before = diamonds();
    EXPECT_EQ(waitingOf(fund.fundRewardSelf), std::vector<int>());
    fund.buyFund_REQ();
    fund.buyFund_REQ();
    player.pass(0.5);
    EXPECT_TRUE(player.reads("购买成功"));
    EXPECT_EQ(player.server.received("20.1").size(), 1u);
    EXPECT_EQ(diamonds(), before - 1000);
    EXPECT_EQ(waitingOf(fund.fundRewardSelf), std::vector{1});

    // One reward at a time; what was refused can be taken again.
    fund.getFundReward_REQ(2);
    fund.getFundReward_REQ(1);
    player.pass(0.5);
    EXPECT_FALSE(fund.isFundRewardGot(1));
    fund.getFundReward_REQ(1);
    player.pass(0.5);
    EXPECT_TRUE(fund.isFundRewardGot(1));
    EXPECT_EQ(diamonds(), before - 500);
    EXPECT_FALSE(model<RewardGate>().isActivityRewardAnimDone()) << "until it has been shown";
}
