/*
 * Lists the gifts that a VIP level opens for purchase. The rows are made once from the base data;
 * show asks the models for level and purchase at each drawing, so the events need only a refresh.
 * No reward event is heard here: the answer to the purchase itself hands the gift to the reward
 * list.
 */
#include "game/account/model_user.h"
#include "game/activities/pages/pages.h"
#include "game/text/texts.h"

static constexpr double TEN_THOUSAND = 10000;

PageVIPGift::PageVIPGift() : BaseView(moduleName), rewards(*this) {
    loadLayout("activityGifts");
    std::vector<RewardList::Row> rows;
    for (const Value& gift : model<ModelActivity>().getVIPGiftBaseData())
        rows.push_back({gift["id"].key(), [this, gift](Cell& cell) { show(cell, gift); }});
    rewards.setRows(std::move(rows));
    listen(Event::VIP_LEVEL_UP, [this] { rewards.refresh(); });
    listen(model<ModelFund>(), {ModelFund::ACTIVITY_FUND_DATA_READY, ModelFund::ACTIVITY_FUND_BUY_SUCCESS},
           [this] { rewards.refresh(); });
}

void PageVIPGift::show(Cell& cell, const Value& gift) {
    constexpr Color HIGH_ENOUGH{25, 225, 49}, TOO_LOW{255, 60, 0};
    const int64_t id = gift["id"].id();
    const bool isBought = model<ModelActivity>().getVIPGiftState(id),
               isHighEnough = model<ModelUser>().getVipLevel() >= gift["viplv"].number();
    cell.setText("labelName", gift["des"]);
    cell.setText("labelBefore", gift["priceBefore"]);
    cell.setText("labelPrice", gift["price"]);
    cell.setText("labelVip", "VIP" + gift["viplv"].text() + "可购买");
    // A gift already bought keeps the green colour, whatever the level is.
    cell.getWidget("labelVip").setColor(isHighEnough || isBought ? HIGH_ENOUGH : TOO_LOW);
    showAwards(cell.getWidget("awards"), sumAwards(gift["something"]), TEN_THOUSAND);
    cell.setVisible("btnBuy", !isBought);
    cell.setVisible("stamp", isBought);
    // The id is copied for the answer, which comes later. As text it has to equal the key of the
    // gift's row, or the list won't find what to blink and move.
    cell.setHandle("btnBuy", [this, &cell, id] {
        model<ModelActivity>().buyVIPGift(id, cell.untilAnswered("btnBuy", [this, id](bool isBought) {
            if (isBought) rewards.take(std::to_string(id));
        }));
    });
}
