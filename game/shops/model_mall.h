#pragma once

#include "game/link/model.h"

// The goods of the shops, and what the player buys with diamonds: amounts of resources, of which each day
// allows only so many.
class ModelMall : public Model {
public:
    // --- Goods. Each answer is raised whole, also a refusal; Goods::of reads its "mallOutfits".

    enum MallType { ArenaMall = 1, HiddenFamilyMall = 2, MainSceneMall = 3 };
    static constexpr const char *OPEN_ARENA_MALL = "OPEN_ARENA_MALL",
                                *OPEN_HIDEFAMILY_MALL = "OPEN_HIDEFAMILY_MALL",
                                *OPEN_MAINSCENE_MALL = "OPEN_MAINSCENE_MALL",
                                *BUY_MALL_OUTFIT = "BUY_MALL_OUTFIT",
                                *REFRESH_ARENA_MALL = "REFRESH_ARENA_MALL",
                                *REFRESH_HIDEFAMILY_MALL = "REFRESH_HIDEFAMILY_MALL";
    // Asks what a shop sells: its OPEN event. Other shops have models of their own.
    void getOpen_REQ(int mallType);
    // Buys goods by their key, that many times: BUY_MALL_OUTFIT. The callback hears in any case whether that
    // went well, also when no answer comes.
    void getbuyMallOutfit_REQ(int baseMallKey, int buyNnum, std::function<void(bool isBought)> callback = {});
    // Asks for other goods: REFRESH_ARENA_MALL for that shop, REFRESH_HIDEFAMILY_MALL for the others.
    void refresh_REQ(int mallType);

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

    // Buys a resource that often. The callback follows the answer, whatever it is; the amounts come by push.
    void getMallSpecial_REQ(int resource, int buyCount = 1, std::function<void()> callback = {});
};
