#include "game/account/model_user.h"
#include "game/link/service_meta.h"
#include "game/rewards/first_pay.h"
#include "game/session/rooms.h"

void installRewards(Rooms& rooms) {
    using ServiceMeta::add;
    add("19.3", "查询领奖大厅", {},
        {"message", listOf("gifts", {"giftKey", "giftName", "description", "modifyTime", "something"})});
    add("20.6", "领取首充礼包", {}, {"message"});

    auto isFirstPay = [](ModelUser::FirstPay state) {
        return model<ModelUser>().getFirstPayRewardState() == state;
    };
    rooms.add({.open = [] { createWithMask<FirstPay>({}, {.opacity = 200}); },
               .button = "btnFPay",
               .redPoint = "btnFPayRed",
               .waits = [=] { return isFirstPay(ModelUser::RewardWaits); },
               .offered = [=] { return !isFirstPay(ModelUser::RewardTaken); }});
}
