/*
 * Shows the gifts of ModelRewardHall, one cell for each, and draws them anew on both of the
 * model's news. The constructor listens first and asks afterwards, because a list that is there
 * already raises its news at once. A claim goes to the model and comes back as news, so the window
 * keeps no list of its own.
 */
#include "game/rewards/reward_hall_main_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/long_text.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/stage/alert_view.h"
#include "game/start/native_bridge.h"
#include "game/text/time_util.h"

RewardHallMainView::RewardHallMainView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("RewardHallMainUI");
    setHandle("btnClose", [this] { close(); });
    auto& hall = model<ModelRewardHall>();
    listen(hall, ModelRewardHall::GET_REWARDHALL_GIFTS, [this] { refresh(); });
    listen(hall, ModelRewardHall::BACK_RECEIVE_GIFTS, [this](const Value& claim) {
        if (!succeeded(claim["data"]))
            if (const Value tip = TableMetaHelper::getClientByKey("RwardHall_Award_Fail"); !tip.isNothing())
                AlertView::showMessage(tip.text());
        refresh();
    });
    hall.giftCenter_REQ();
}

void RewardHallMainView::refresh() {
    const auto& gifts = model<ModelRewardHall>().getGifts();
    // Closes only after gifts have been seen: once the last of two is taken the window goes, but
    // one that opens on an empty hall stays.
    if (gifts.empty() && hasShownGifts) return close();
    hasShownGifts = !gifts.empty();
    // Where nobody can pay, goals that ask for it lead here, and an empty hall says when to come back.
    setVisible("labelNone", gifts.empty() && !NativeBridge::takesPayment());
    fillList("scrollLayer", gifts, show, &Gift::key);
}

void RewardHallMainView::show(Cell& cell, const Gift& gift) {
    constexpr Color WORDS{0xf3, 0xea, 0xd6};
    cell.setText("labelName", gift.name);
    auto words = std::make_shared<RichText>(TextStyle{.size = 20, .outlineWidth = 2});
    words->addText(gift.description, WORDS);
    growWithText(cell, "description", std::move(words));
    cell.setText("labelTime", TimeUtil::formatAgo(model<ModelUser>().getServerTime() - gift.time));
    cell.fillList("awards", gift.awards, [](const Value& award) { return PropItem::ofAward(award); });

    auto& hall = model<ModelRewardHall>();
    // The key is copied, since the gift itself lies in the model's list, which the next answer
    // replaces.
    cell.restWhile({"btnGet"}, hall, [&hall, key = gift.key] { return hall.isTaking(key); });
    cell.setHandle("btnGet", [&hall, key = gift.key] { hall.receiveGift_REQ(key); });
}

void RewardHallMainView::onCleanup() {
    BaseView::onCleanup();
    // Taking a gift sets no red point by itself. After the last one this puts it out, even if the
    // list asked for anew has not come.
    model<ModelRewardHall>().judgeRedNoneForce();
}
