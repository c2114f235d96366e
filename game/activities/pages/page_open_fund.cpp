/*
 * Shows a fund that is bought once, with two lists of rewards, one on each tab. Choosing a tab
 * changes the banner, fills the list from ModelFund and goes back to the top, while fresh fund
 * data fills it again without scrolling. A tap on a reward only sends a request; the reward event
 * then marks the row as taken. Labels, pay button and red marks are drawn from the model by
 * showState, which also ends showRewards.
 */
#include "game/account/reward_gate.h"
#include "game/activities/pages/pages.h"
#include "game/activities/pages/parts.h"
#include "game/common/price.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/alert_view.h"
#include "game/stage/rich_text_ex.h"
#include "game/stage/shader_util.h"
#include "game/text/texts.h"

#include <ranges>

// What the fund pays back in all.
static constexpr int WHOLE_RETURN = 10000;

PageOpenFund::PageOpenFund() : BaseView(moduleName), rewards(*this) {
    loadLayout("activityTogether");
    setText("btnFirst", "开服基金");
    setText("btnSecond", "全民福利");
    setText("labelCaption", "已购买人数");
    setText("btnPay", "立即购买");
    setVisible("dates", false);
    setHandle("btnPay", [this] {
        auto& fund = model<ModelFund>();
        // A count above zero answers with a message, so no second purchase is asked for from here.
        fund.fundSelfCount > 0 ? AlertView::showMessage("您已购买~")
                               : fund.buyFund_REQ(untilAnswered("btnPay", [this](bool isBought) {
                                     if (!isBought) return;
                                     rewards.showTop();
                                     showState();
                                 }));
    });
    // The order of the buttons has to match the enum Tab: btnFirst is Own, 1, and btnSecond is
    // Everybody, 2.
    tabs.set(*this, {"btnFirst", "btnSecond"}, [this](int tab) {
        model<RewardGate>().open();
        setPicture("banner",
                   tab == Own ? "#activity/kaifujijin_shibeifl.png" : "#activity/kaifujijin_qumin.png");
        showRewards();
        rewards.showTop();
    });
    listen(model<ModelFund>(), {ModelFund::ACTIVITY_FUND_DATA_READY, ModelFund::ACTIVITY_FUND_BUY_SUCCESS},
           [this] { showRewards(); });
    listen(Event::ACTIVITY_REWARD_SUCCESS, [this](const Value& claim) {
        // This key must read like the one that showRewards gives the row, the reward's id as text,
        // or no cell is found to blink.
        rewards.take(claim["id"].key());
        // Taking redraws the rows alone; the sum paid back and the red marks need this call.
        showState();
    });
    model<ModelFund>().getFundInfo_REQ();
}

// The model keeps them for a list that begins at its lower end.
void PageOpenFund::showRewards() {
    const auto& fund = model<ModelFund>();
    std::vector<RewardList::Row> rows;
    // Each row holds a copy of its reward, so it can be drawn after the model's vectors have
    // changed. How the claim stands is asked of the model at each drawing.
    for (const FundReward& reward :
         std::views::reverse(tabs.getChosen() == Own ? fund.fundRewardSelf : fund.fundRewardAll))
        rows.push_back({std::to_string(reward.id), [this, reward](Cell& cell) { show(cell, reward); }});
    rewards.setRows(std::move(rows));
    showState();
}

void PageOpenFund::showState() {
    const auto& fund = model<ModelFund>();
    const int back = fund.getFundRewardBack();
    // With 3000 diamonds already paid back, the label tells of 10000 - 3000 = 7000 still to come.
    setText("labelState", fund.fundSelfCount <= 0 ? "VIP2以上可以购买"
                                                  : "您已领取了" + std::to_string(back) + "钻石,还可再领取" +
                                                        std::to_string(WHOLE_RETURN - back) + "钻石");
    // In diamonds. Where the parameter doesn't read as a price, only the server knows it.
    const double price = Price::of(TableMetaHelper::getSystemByKey("ACTIVITY_BUY_PRICE")).amount;
    setText("labelPrice",
            fund.fundSelfCount > 0 || price <= 0 ? "" : "花费" + numberToString(price) + "钻石");
    showCounter(*this, "res/ui/common/number/common-shuzi-2.png", fund.fundTotalCount);
    fund.fundSelfCount > 0 ? ShaderUtil::doGrays(getWidget("btnPay"))
                           : ShaderUtil::undoGrays(getWidget("btnPay"));
    tabs.setRedVisible(Own, fund.isAnyWaiting(fund.fundRewardSelf));
    tabs.setRedVisible(Everybody, fund.isAnyWaiting(fund.fundRewardAll));
}

// Puts colour marks around the needed count: for Story and 10 it gives
// "剧情达到#ef5e16*10章#1ae032*可领取#ef5e16". A kind without a case leaves the goal empty.
static std::string conditionOf(const FundReward& reward) {
    auto say = [&](const std::string& before, const std::string& unit) {
        return before + "#ef5e16*" + std::to_string(reward.needed) + unit + "#1ae032*可领取#ef5e16";
    };
    switch (reward.kind) {
    case FundReward::FundsSold:
        return say("购买人数达到", "");
    case FundReward::Story:
        return say("剧情达到", "章");
    case FundReward::TeamLevel:
        return say("达到", "级");
    default:
        return "";
    }
}

void PageOpenFund::show(Cell& cell, const FundReward& reward) {
    constexpr float LETTERS = 24;
    const auto& fund = model<ModelFund>();
    showThing(cell, splitText(reward.something, ':'));
    showLine(cell.getWidget("goal"), newRichText(conditionOf(reward), LETTERS));
    // Taken is asked first, so a reward already had isn't offered again.
    showClaim(cell, fund.isFundRewardGot(reward.id) ? ClaimState::Taken
                    : fund.isWaiting(reward)        ? ClaimState::Claimable
                                                    : ClaimState::Waiting);
    cell.setHandle("btnGet", [&cell, id = reward.id] {
        model<ModelFund>().getFundReward_REQ(id, cell.untilAnswered("btnGet"));
    });
}
