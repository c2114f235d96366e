#pragma once

#include "game/items/item_kind.h"
#include "game/link/model.h"

#include <array>
#include <set>
#include <unordered_map>

// One stack of the bag. The server knows it by its number `seq`; `baseId` says what lies there.
struct BagItem {
    int64_t seq = 0;
    int baseId = 0;
    int64_t instanceId = 0;
    int64_t num = 0;
};

// The things that the player carries, as the server counts them. One kind may lie in several stacks.
class ModelProp : public Model {
public:
    // Raised with a list of the stacks that changed: records with "seq", "baseId", "instanceId" and "num".
    static constexpr News UPDATE_PROP_INFO{"UPDATE_PROP_INFO"};
    // Raised when some of a thing begins to be sold or used, and when the server has answered.
    static constexpr News LEAVING_CHANGED{"LEAVING_CHANGED"};

    // --- What there is

    // How many of a thing the player has, over all stacks, as far as an int can count. Costs next to nothing.
    int getPropNum(const Value& baseId) const;
    // Every stack, in the server's order.
    const std::vector<BagItem>& getItems() const { return items; }
    // The first stack of a thing; nullptr when there is none. Valid until the bag changes.
    const BagItem* getPropByBaseId(int baseId) const;
    // The stack of that number, and how it goes without a word of the server. Only other screens ask for
    // one.
    const BagItem* getPropBySeq(int64_t seq) const;
    void removePropBySeq(int64_t seq);
    // How many stacks the bag can hold, for them as well.
    int roleBagSizeMax = 0;
    // The stacks of pieces from which arts, and divine equipment, are made. No tab shows them.
    std::vector<BagItem> getPropXinfaPiece() const;
    std::vector<BagItem> getPropEquipmentPiece() const;

    // What a tab shows, the best quality first: each stack with its table row, which is shared and only read.
    struct Entry {
        BagItem item;
        Value row;
    };
    const std::vector<Entry>& getTab(BagTab tab) const { return tabs[static_cast<size_t>(tab)]; }

    // --- What the player does. Each request has its own callback, called once: also when the server refuses,
    // or can't be reached.

    // What it costs to make a thing, in gold; 0 when the server doesn't say.
    void lookProp_REQ(int baseId, std::function<void(double coins)> priced);
    // Makes a thing from what it is made of.
    void compoundProp_REQ(int baseId, Done done = {});
    // Sells some of a thing: BAG_SALE_PROP with "id" and "num" follows.
    void saleProp(int baseId, int count, Done done = {});
    // Uses some of a thing, and says so: BAG_USE_PROP with "id" and "num" follows. The second says nothing,
    // for treasure boxes, whose content shows itself.
    void useSomething_REQ(int baseId, int count = 1, Done done = {});
    void useSomething2_REQ(int baseId, int count = 1, Done done = {});
    // Some of it is being sold or used.
    bool isLeaving(int baseId) const { return leaving.contains(baseId); }

    // --- What the server says

    // Asks for everything that the player carries.
    void reqRolePropData();
    // The server has told it.
    bool isKnown() const { return isListed; }
    // Takes over changed stacks, each a text "seq:baseId:instanceId:num", and gives what has come and what
    // has changed. Then everybody hears of it: NOTIFY_CHARACTER_NUM_PIECE_UPDATE with the "baseId" of each
    // partner whose shards changed, and whether some "haveCome", and NOTIFY_PROP_UPDATE with "changes".
    struct Changes {
        std::vector<BagItem> added, changed;
    };
    Changes updateRolePropData(const Value& changes);
    // Says whether a treasure box waits.
    void updateBagTips();

private:
    // What the bag has to know of a thing, read once.
    struct Thing {
        Value row;
        int quality = 0;
        const ItemTraits* traits = nullptr;
    };
    const Thing& thingOf(int baseId);
    void sortPropList();
    std::vector<BagItem> itemsBetween(int first, int last) const;
    void use(const char* service, int baseId, int count, const std::string& says, Done done);
    void part(const char* service, int baseId, int count, Answered succeeds, Done done);
    void catchUp() override { reqRolePropData(); }

    std::vector<BagItem> items;
    std::unordered_map<int, int64_t> counts;
    std::unordered_map<int, Thing> things;
    std::array<std::vector<Entry>, 6> tabs;
    std::set<int> leaving;
    bool isListed = false;
};
