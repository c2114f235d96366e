/*
 * Ties the reward hall, the daily sign, payment and the first purchase to the town: their buttons,
 * red points, module numbers and some of their server calls. installRewards() hands the same Rooms
 * to one function for each. What is registered are mostly small functions that run later, so they
 * read the models at the time of the call and not during the installation.
 */
#include "game/account/model_user.h"
#include "game/link/service_meta.h"
#include "game/rewards/first_pay.h"
#include "game/rewards/reward_hall_main_view.h"
#include "game/rewards/sign.h"
#include "game/rewards/sign_days.h"
#include "game/rewards/vip_view.h"
#include "game/session/red_point.h"
#include "game/session/rooms.h"
#include "game/start/native_bridge.h"

// The hall opens by its own button and number, and also in place of the offers where no payment is
// possible.
static void openHall() {
    createWithMask<RewardHallMainView>({}, {.opacity = 220, .popup = true});
}

static void installRewardHall(Rooms& rooms) {
    ServiceMeta::add(
        "19.3", "查询福利大厅", {},
        {"message", listOf("gifts", {"giftKey", "giftName", "description", "modifyTime", "something"})});
    ServiceMeta::add("19.4", "领取礼物", {"giftKey"}, {"message"});
    rooms.onEnterGame(DataTurn::RewardHall, [] { model<ModelRewardHall>().initDataForce(); });
    rooms.onRefreshRedPoints(RedPointTurn::RewardHall, [] { model<ModelRewardHall>().judgeRedNoneForce(); });
    rooms.add({.number = MODULE_REWARD_HALL,
               .open = openHall,
               .button = "btnReward",
               .redPoint = "btnRewardRed",
               .offered = [] { return getModuleOperateState(MODULE_REWARD_HALL); }});
}

static void installSign(Rooms& rooms) {
    rooms.onRefreshRedPoints(RedPointTurn::Payment, SignDays::updateSignTipData);
    // Signing and a higher VIP level both work out the sign's red point again, besides the usual
    // refresh above.
    for (Event event : {Event::DAY_SIGN_SUC, Event::VIP_LEVEL_UP})
        rooms.listenInTown(event, [](const Value&) { SignDays::updateSignTipData(); });
    rooms.add({.number = MODULE_SIGN,
               .open = [] { popup<Sign>(); },
               .button = "btnSign",
               .redPoint = "btnSignRed"});
}

// Whatever costs diamonds leads to the offers, the player's VIP badge to the privileges. Where nobody can
// pay, the presents in the hall count as that.
static void installPayment(Rooms& rooms) {
    rooms.add({.number = MODULE_PAY, .open = [] {
                   // This is asked at each opening. FirstPay comes here, too, when it sends the
                   // player to MODULE_PAY.
                   NativeBridge::takesPayment() ? VipView::show(VipView::Offers, true) : openHall();
               }});
    for (const char* button : {"btnChongzhi", "btnAddD"})
        rooms.add({.open = [] { VipView::show(VipView::Offers, false); }, .button = button});
    rooms.add({.open = [] { VipView::show(VipView::Privileges, false); }, .button = "btnVip"});
}

static void installFirstPay(Rooms& rooms) {
    // ModelFirstPay asks under this number, so the two must agree.
    ServiceMeta::add("20.6", "领取首充礼包", {}, {"message"});
    auto isFirstPay = [](ModelUser::FirstPay state) {
        return model<ModelUser>().getFirstPayRewardState() == state;
    };
    // Before the purchase the button is there without a red point, while the gift waits it has
    // one, and once that is taken the button is no longer offered. The conditions copy
    // `isFirstPay`, because they are called after this function has returned.
    rooms.add({.open = [] { createWithMask<FirstPay>({}, {.opacity = 200}); },
               .button = "btnFPay",
               .redPoint = "btnFPayRed",
               .waits = [=] { return isFirstPay(ModelUser::RewardWaits); },
               .offered = [=] { return !isFirstPay(ModelUser::RewardTaken); }});
}

void installRewards(Rooms& rooms) {
    installRewardHall(rooms);
    installSign(rooms);
    installPayment(rooms);
    installFirstPay(rooms);
}
