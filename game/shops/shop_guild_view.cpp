/*
 * Runs one exchange shop in two guises, the arena's or the sect's, chosen by shopType. The
 * constructor wires the buttons, tabs and events, then asks the mall model for the shop's goods.
 * Later news mostly leads to refresh(), which rereads the models and fills the chosen tab's list
 * through showOne(). A cell's buy button opens a count chooser, whose answer goes to the mall
 * model as a request.
 */
#include "game/shops/shop_guild_view.h"

#include "engine/widgets/list_view.h"
#include "game/arena/model_competition_room.h"
#include "game/common/count_chooser.h"
#include "game/common/go_to_module.h"
#include "game/sect/model_guild.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/shops/model_mall.h"
#include "game/shops/model_shop_guild.h"
#include "game/shops/offer.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

static constexpr Color MET = HEX2RGB(color::_1ae032), UNMET = HEX2RGB(color::_ed1212);

// Reads config, since given has been moved into the base by then. The currency is worked out from
// shopType, so shopType must stay declared first in the class.
ShopGuildView::ShopGuildView(Value given)
    : BaseView(moduleName, std::move(given)),
      shopType(config["shopType"].integer()),
      currency{shopType == ModelMall::ArenaMall ? RESOURCE_RONG_YU : RESOURCE_GUILD} {
    const bool isArena = shopType == ModelMall::ArenaMall;
    loadLayout("shop");
    setText("labelTitle", isArena ? "荣誉商店" : "宗门秘宝");
    setPicture("iconImg", currency.getIcon());
    setHandle("btnClose", [this] { close(); });
    // Honour is won in the arena, and what a sect thanks for is done there.
    setHandle("btnAdd",
              [this, isArena] { goToModule(isArena ? MODULE_ARENA : MODULE_GUILD, [this] { close(); }); });
    // The number of the tab is compared with ModelShopGuild's Tab values, so the buttons must be
    // listed in the order of that enum.
    tabs.set(*this, {"btnDaoJu", "btnAward"}, [this](int tab) {
        setVisible("daoJuPanel", tab == ModelShopGuild::Props);
        setVisible("awardPanel", tab == ModelShopGuild::Rewards);
        refresh();
    });

    auto& mall = model<ModelMall>();
    listen(mall,
           {isArena ? ModelMall::OPEN_ARENA_MALL : ModelMall::OPEN_SECT_MALL, ModelMall::BUY_MALL_OUTFIT},
           [this] { refresh(); });
    // A changed balance touches only the label; the list isn't filled again.
    listen(Event::NOTIFY_RESOURCE_UPDATE, [this] { showOwned(); });
    // Whose rank changes, or whose sect grows or has just taken him in, may have other rewards.
    listen(model<ModelCompetitionRoom>(), ModelCompetitionRoom::UPDATE_ARENA_LOCATION, [this] { refresh(); });
    listen(Event::GUILD_EXPS_CHANGE, [this] { refresh(); });
    if (!isArena) {
        listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this] { refresh(); });
        listen(Event::GUILD_EXIT_GUILD, [this] { closeWithWindows(); });
    }
    // Asked for last, when the listeners that take the answer are in place.
    mall.getOpen_REQ(shopType);
}

// The sect itself keeps account of what its members have earned.
static double ownedOf(const Price& price) {
    // Without a sect the contribution counts as 0.
    if (price.currency != RESOURCE_GUILD) return price.getOwned();
    const Sect* sect = model<ModelGuild>().getSect();
    return sect ? sect->exploit : 0;
}

void ShopGuildView::showOwned() {
    setText("labelNum", numStringFormat(ownedOf(currency), SEVEN_DIGITS));
}

// May run before the shop has answered: the waiting label then stays visible over whatever goods
// the model gives.
void ShopGuildView::refresh() {
    setVisible("labelWaiting", !model<ModelMall>().getShop(shopType).isKnown);
    const auto& shop = model<ModelShopGuild>();
    const auto tab = static_cast<ModelShopGuild::Tab>(tabs.getChosen());
    fillList(tab == ModelShopGuild::Props ? "daoJuPanel" : "awardPanel", shop.getGoods(shopType, tab),
             [this](Cell& cell, const Goods& goods) { showOne(cell, goods); });
    // The mark on the rewards tab is worked out whichever tab is open.
    tabs.setRedVisible(ModelShopGuild::Rewards,
                       shopType == ModelMall::ArenaMall ? shop.checkRed() : shop.checkGuildRed());
    showOwned();
}

void ShopGuildView::showOne(Cell& cell, const Goods& goods) {
    showOffer(cell, goods);
    cell.setText("labelDetails", goods.thing[goods.thing.has("des") ? "des" : "details"]);

    const bool isMet = goods.condition.isMet();
    const std::string condition = goods.condition.getText();
    const bool isCounted = goods.isLimited() && !goods.isSoldOut();
    // A condition goes before the count. Without one, limited goods with 3 left read "今日可购买3次";
    // unlimited or sold out goods get an empty line.
    cell.setText("labelTerms", !condition.empty() ? condition + " 可购买"
                               : isCounted        ? "今日可购买" + std::to_string(goods.left) + "次"
                                                  : "");
    if (!condition.empty()) cell.getWidget("labelTerms").setColor(isMet ? MET : UNMET);
    auto& mall = model<ModelMall>();
    // isMet is copied as it stands now and changes only when the cell is filled again, while
    // isBuying() is asked anew.
    cell.restWhile({"btnBuy"}, mall, [=, &mall, key = goods.key] { return !isMet || mall.isBuying(key); });
    cell.setHandle("btnBuy", [goods] { buy(goods); });
}

// The money comes from the goods' own price, not from the shop's currency. Only limited goods set
// a highest count, the number left.
void ShopGuildView::buy(const Goods& goods) {
    CountChooser::Choice choice{.thing = goods.thing,
                                .count = "x" + std::to_string(goods.each),
                                .price = goods.price,
                                .money = ownedOf(goods.price),
                                .chosen = [key = goods.key](int count, CountChooser::Answer answer) {
                                    model<ModelMall>().getbuyMallOutfit_REQ(key, count, std::move(answer));
                                }};
    if (goods.isLimited()) choice.most = goods.left;
    CountChooser::choose(std::move(choice));
}
