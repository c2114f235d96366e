#pragma once

#include "game/link/model.h"
#include "game/shops/goods.h"

#include <array>
#include <map>
#include <vector>

// A shop as the server has told of it: the one list of its goods, whichever window shows them.
struct Shop {
    std::vector<Goods> goods;
    // Two shops change their goods: when they do so next, by the server's clock in seconds; how many tokens
    // the player has that make them do it at once; and how often he has paid for it today.
    double changesAt = 0;
    int tokens = 0, paidChanges = 0;
};

// The shops, and what the player buys with diamonds: amounts of resources, of which each day allows only so
// many.
class ModelMall : public Model {
public:
    // --- Shops

    enum MallType { ArenaMall = 1, HiddenFamilyMall, MainSceneMall, SectMall };
    // What the server has told of it last; nothing before getOpen_REQ.
    const Shop& getShop(int mallType) const { return shops.at(mallType); }

    // Raised, with the server's answer, when it has told what a shop sells, has changed a shop's goods, and
    // has sold some.
    static constexpr const char *OPEN_ARENA_MALL = "OPEN_ARENA_MALL",
                                *OPEN_HIDEFAMILY_MALL = "OPEN_HIDEFAMILY_MALL",
                                *OPEN_MAINSCENE_MALL = "OPEN_MAINSCENE_MALL",
                                *OPEN_SECT_MALL = "OPEN_SECT_MALL",
                                *REFRESH_ARENA_MALL = "REFRESH_ARENA_MALL",
                                *REFRESH_HIDEFAMILY_MALL = "REFRESH_HIDEFAMILY_MALL",
                                *BUY_MALL_OUTFIT = "BUY_MALL_OUTFIT";

    // Asks what a shop sells: its OPEN event.
    void getOpen_REQ(int mallType);
    // Buys goods by their key, that many times: BUY_MALL_OUTFIT. When that fails the shop is asked how it
    // stands before `done` hears of it.
    void getbuyMallOutfit_REQ(int baseMallKey, int buyNnum, Done done = {});
    // Has a shop's goods changed: REFRESH_ARENA_MALL for that shop, REFRESH_HIDEFAMILY_MALL for the others.
    // It costs nothing when the shop is due, then a token, then diamonds.
    void refresh_REQ(int mallType, Done done = {});

    // --- Resources

    // One offer of the day for a resource: what the next purchase costs and brings, or several at once.
    struct Offer {
        int purchases = 0;
        double price = 0, amount = 0;
        // The resource that is paid with.
        int currency = 0;
    };
    // How often a resource was bought today, and how often the player's VIP level allows.
    int getBoughtToday(int resource) const;
    int getDayLimit(int resource) const;
    // Whether the day has a next purchase at all, at whatever VIP level.
    bool hasNext(int resource) const;
    // The next purchase; after the last one still the last.
    Offer getNext(int resource) const;
    // As many as can be bought at once, up to `most`.
    Offer getBatch(int resource, int most) const;

    // Buys a resource that often. The callback follows in any case; the amounts come by push.
    void getMallSpecial_REQ(int resource, int buyCount = 1, std::function<void()> callback = {});

private:
    void take(int mallType, const Value& answer);
    void catchUp() override;

    int getBought(int baseMallKey) const;

    std::array<Shop, SectMall + 1> shops;
    // By shop: what waits to hear whether something was bought there after all.
    std::map<int, std::vector<std::function<void()>>> doubts;
};
