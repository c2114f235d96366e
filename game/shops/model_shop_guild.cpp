/*
 * Sorts the goods of the two exchange shops onto their tabs and lights a red point for each shop
 * where an earned reward waits. The goods and their counts stay in ModelMall, the player's
 * standing in the arena and sect models. News from any of these leads to updateRed(), which works
 * out both points afresh.
 */
#include "game/shops/model_shop_guild.h"

#include "game/arena/model_competition_room.h"
#include "game/sect/model_guild.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/shops/model_mall.h"

#include <algorithm>
#include <tuple>

ModelShopGuild::ModelShopGuild() {
    using Arena = ModelCompetitionRoom;
    auto update = [this] { updateRed(); };
    listen(model<ModelMall>(),
           {ModelMall::OPEN_ARENA_MALL, ModelMall::OPEN_SECT_MALL, ModelMall::BUY_MALL_OUTFIT}, update);
    listen(model<Arena>(), {Arena::ENTER_COMPETITIONROOM, Arena::UPDATE_ARENA_LOCATION}, update);
    listen(model<ModelGuild>(), {ModelGuild::GONE, ModelGuild::GUILD_DATA_BACK}, update);
    listen({Event::FIGHT_END, Event::GUILD_EXPS_CHANGE}, update);
}

static auto orderOf(const Goods& goods) {
    const auto& [kind, bound] = goods.condition;
    // Only goods with a condition move to the end when sold out; those without keep their place.
    const bool isDone = kind != Condition::None && goods.isSoldOut();
    // Tuples compare from left to right, and false comes before true. Rank bounds are negated
    // since a higher number is easier: 500 and 100 become -500 and -100, so 500 stands first,
    // while levels run upwards. The key settles ties, which the sort itself would leave in no
    // fixed order.
    return std::tuple(isDone, kind, kind == Condition::ArenaRank ? -bound : bound, goods.key);
}

std::vector<Goods> ModelShopGuild::getGoods(int mallType, Tab tab) const {
    std::vector<Goods> found;
    // Goods bound to a team level stand under Rewards too, although isReward() is false for them.
    for (const Goods& goods : model<ModelMall>().getShop(mallType).goods)
        if ((goods.condition.kind != Condition::None) == (tab == Rewards)) found.push_back(goods);
    std::ranges::sort(found, {}, orderOf);
    return found;
}

static bool waits(int mallType) {
    return std::ranges::any_of(model<ModelMall>().getShop(mallType).goods, [](const Goods& goods) {
        // Without the server's count a reward looks as if it had never been taken, with one left,
        // so isCounted keeps it from lighting the point.
        return goods.isCounted && goods.condition.isReward() && goods.condition.isMet() && !goods.isSoldOut();
    });
}

bool ModelShopGuild::checkRed() const {
    return waits(ModelMall::ArenaMall);
}

bool ModelShopGuild::checkGuildRed() const {
    return waits(ModelMall::SectMall);
}

void ModelShopGuild::updateRed() {
    showRedPoint(MODULE_SHOP_ARENA, checkRed());
    showRedPoint(MODULE_SHOP_GUILD, checkGuildRed());
}
