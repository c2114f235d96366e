#pragma once

#include "game/link/model.h"
#include "game/shops/goods.h"

#include <array>
#include <set>
#include <vector>

// A shop as the server has told of it: the one list of its goods, whichever window shows them.
struct Shop {
    // The server has told of it.
    bool isKnown = false;
    std::vector<Goods> goods;
    // Two shops change their goods: when they do so next, by the server's clock in seconds, and how often
    // the player has paid today to see that at once.
    double changesAt = 0;
    int paidChanges = 0;
};

// What the shops sell, and what the player buys there.
class ModelMall : public Model {
public:
    enum MallType { ArenaMall = 1, HiddenFamilyMall, MainSceneMall, SectMall };
    // What the server has told of it last; nothing before getOpen_REQ.
    const Shop& getShop(int mallType) const { return shops.at(mallType); }

    // Raised, with the server's answer, when it has told what a shop sells, has changed a shop's goods, and
    // has sold some.
    static constexpr News OPEN_ARENA_MALL{"OPEN_ARENA_MALL"}, OPEN_HIDEFAMILY_MALL{"OPEN_HIDEFAMILY_MALL"},
        OPEN_MAINSCENE_MALL{"OPEN_MAINSCENE_MALL"}, OPEN_SECT_MALL{"OPEN_SECT_MALL"},
        REFRESH_ARENA_MALL{"REFRESH_ARENA_MALL"}, REFRESH_HIDEFAMILY_MALL{"REFRESH_HIDEFAMILY_MALL"},
        BUY_MALL_OUTFIT{"BUY_MALL_OUTFIT"};

    // Asks what a shop sells: its OPEN event.
    void getOpen_REQ(int mallType);
    // Buys goods by their key, that many times: BUY_MALL_OUTFIT. One purchase of them at a time. Where no
    // answer comes `done` hears what the shop says afterwards.
    void getbuyMallOutfit_REQ(int64_t baseMallKey, int buyNnum, Done done = {});
    bool isBuying(int64_t baseMallKey) const { return buying.contains(baseMallKey); }
    // The same where a shop sells each of its goods once, however many the town's store would still sell.
    void buyOnce_REQ(int64_t baseMallKey);
    // Has a shop's goods changed: REFRESH_ARENA_MALL for that shop, REFRESH_HIDEFAMILY_MALL for the others.
    // It costs nothing when the shop is due, then a token, then diamonds.
    void refresh_REQ(int mallType);
    bool isChanging(int mallType) const { return isUnderWay("16.2", Record{{"mallType", mallType}}); }

private:
    void take(int mallType, const Value& answer);
    void takeCounts(int mallType, const Value& answer);
    void catchUp() override;

    const Goods* findGoods(int64_t baseMallKey) const;
    int getBought(int64_t baseMallKey) const;

    std::array<Shop, SectMall + 1> shops;
    // Goods that are being bought.
    std::set<int64_t> buying;
};
