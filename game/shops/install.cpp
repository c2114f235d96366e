#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installShops(Rooms&) {
    using ServiceMeta::add;
    const std::vector<AnswerField> shop{"message",
                                        listOf("mallOutfits", {"baseMallKey", "fatherKey", "limitCount",
                                                               "priceString", "stime", "etime", "haveCount"}),
                                        "lastTime", "moenyCount", "depleteCount"};
    add("16.0", "进入商店", {"mallType"}, shop);
    add("16.1", "购买商品", {"baseMallKey", "buyNnum"}, {"message"});
    add("16.2", "刷新商店", {"mallType"}, shop);
}
