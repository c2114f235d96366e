/*
 * Builds two lists of rewards from the game's table and judges them by what the server tells: how
 * many funds are sold, whether the player has one and which rewards are taken. The answers to
 * asking, buying and claiming all pass through takeCounts, which renews the numbers and sorts the
 * lists before the news goes out.
 */
#include "game/activities/model_fund.h"

#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/alert_view.h"
#include "game/story/model_story.h"
#include "game/text/texts.h"

#include <algorithm>
#include <tuple>

ModelFund::ModelFund() {
    // Some rewards wait for a level. The news that follows the answer makes listeners judge them
    // again.
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] { getFundInfo_REQ(); });
}

// --- The rewards

// How many must be sold where the table names no number.
static constexpr int NEVER_SOLD = 9999;

// For everybody, and for those who have bought the fund.
enum Welfare { ForAll, ForBuyers };

static std::vector<FundReward> rewardsOf(Welfare welfareType) {
    std::vector<FundReward> rewards;
    for (const Value::Entry& entry : TableMetaHelper::getData(DIC_FUND).fields()) {
        const Value& row = entry.value;
        if (!(row["welfareType"] == welfareType)) continue;
        FundReward reward{.id = row["id"].id(), .something = row["something"].text()};
        const Value condition = splitText(row["conditions"], ':');
        // A condition "5:30" gives the kind TeamLevel and 30 as needed. Rewards for everybody keep
        // the kind FundsSold and take their number from conQF.
        if (welfareType == ForBuyers)
            reward.kind = condition[0].integer(), reward.needed = condition[1].integer();
        else
            reward.needed = row["conQF"].integer(NEVER_SOLD);
        rewards.push_back(std::move(reward));
    }
    return rewards;
}

void ModelFund::sortFundData() {
    // The table is read at the first answer; afterwards the lists are only sorted anew.
    if (fundRewardSelf.empty()) {
        fundRewardAll = rewardsOf(ForAll);
        fundRewardSelf = rewardsOf(ForBuyers);
    }
    for (auto* rewards : {&fundRewardSelf, &fundRewardAll})
        std::ranges::sort(*rewards, {}, [this](const FundReward& reward) {
            // Negated, so that taken ones give false and come first. With 2 and 5 taken out of 1,
            // 2, 5 and 7, the order is 5, 2, 7, 1.
            return std::tuple(!isFundRewardGot(reward.id), -reward.id);
        });
}

bool ModelFund::isFundRewardGot(int64_t id) const {
    return std::ranges::count(fundRecord, id) > 0;
}

bool ModelFund::isWaiting(const FundReward& reward) const {
    if (isFundRewardGot(reward.id)) return false;
    switch (reward.kind) {
    case FundReward::FundsSold:
        // This asks for no purchase of the player's own, unlike the two kinds below.
        return fundTotalCount >= reward.needed;
    case FundReward::Story:
        return fundSelfCount > 0 && home.get<ModelStory>().getStoryProgress() >= reward.needed;
    case FundReward::TeamLevel:
        return fundSelfCount > 0 && home.get<ModelUser>().getLevel() >= reward.needed;
    default:
        return false;
    }
}

bool ModelFund::isAnyWaiting(const std::vector<FundReward>& rewards) const {
    return std::ranges::any_of(rewards, [this](const FundReward& reward) { return isWaiting(reward); });
}

int ModelFund::getFundRewardBack() const {
    int sum = 0;
    // Only taken rewards count, each by the third field of its text: "1:1:500" adds 500.
    for (const FundReward& reward : fundRewardSelf)
        if (isFundRewardGot(reward.id)) sum += splitText(reward.something, ':')[2].integer();
    return sum;
}

// --- The server

static std::vector<int64_t> idsOf(const Value& list) {
    std::vector<int64_t> ids;
    for (const Value& id : list.items()) ids.push_back(id.id());
    return ids;
}

void ModelFund::takeCounts(const Value& answer) {
    // The present number is the fallback, so an answer that leaves a count out doesn't set it to
    // 0.
    fundTotalCount = answer["totalCount"].integer(fundTotalCount);
    fundSelfCount = answer["buyCount"].integer(fundSelfCount);
    if (answer.has("records")) fundRecord = idsOf(answer["records"]);
    // Comes last, because the order depends on the records just taken in.
    sortFundData();
}

void ModelFund::getFundInfo_REQ() {
    send("20.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        if (answer.has("packages")) vipPackages = idsOf(answer["packages"]);
        takeCounts(answer);
        raise(ACTIVITY_FUND_DATA_READY);
    });
}

void ModelFund::buyFund_REQ(Done done) {
    ask(
        "20.1", {},
        [this](const Value& answer) {
            AlertView::showMessage("购买成功");
            // Set before takeCounts, so that it holds when the answer has no buyCount, while a
            // buyCount that is sent prevails.
            fundSelfCount = 1;
            takeCounts(answer);
            raise(ACTIVITY_FUND_BUY_SUCCESS);
        },
        std::move(done));
}

void ModelFund::getFundReward_REQ(int64_t id, Done done) {
    const Done answered = home.get<RewardGate>().close(std::move(done));
    if (!answered) return;
    ask(
        "20.2", Record{{"welfareIndex", id}},
        [this, id](const Value& answer) {
            // Added before takeCounts, which sorts by it; records in the answer replace the list,
            // this id included.
            fundRecord.push_back(id);
            takeCounts(answer);
            raise(Event::ACTIVITY_REWARD_SUCCESS, Record{{"id", id}});
        },
        answered);
}
