#pragma once

#include "engine/base/value.h"
#include "game/session/def_modules.h"

#include <algorithm>
#include <array>

// What a thing is for, as its table row says in the column `bag_type`. A new kind needs a line below, and is
// then known to the bag, the shops and the local server.
enum class ItemKind {
    None,
    Gift = 1,
    Shard = 2,
    Experience = 3,
    ForCompanions = 4,
    ForPartners = 5,
    ForDraws = 6,
    Voucher = 7,
    Piece = 8,
    Equipment = 9,
    TreasureBox = 10,
    ForStories = 11,
    ForFamilies = 12
};

// The tabs of the bag, in their order.
enum class BagTab { All, Equipment, Pieces, Shards, Consumables, TreasureBoxes };

struct ItemTraits {
    ItemKind kind = ItemKind::None;
    // Where the bag shows it. Its first tab has the kinds one after the other; those with the same place are
    // mixed.
    BagTab tab = BagTab::All;
    int place = 0;
    // Whether the bag sells it, and names the price.
    bool isSold = true, showsPrice = true;
    // The room where it is used.
    int module = 0;
};
inline constexpr std::array ITEM_KINDS{
    ItemTraits{ItemKind::TreasureBox, BagTab::TreasureBoxes, 0, false, false},
    ItemTraits{ItemKind::Shard, BagTab::Shards, 1, false, false},
    ItemTraits{ItemKind::Equipment, BagTab::Equipment, 2},
    ItemTraits{ItemKind::Piece, BagTab::Pieces, 3},
    ItemTraits{ItemKind::Gift, BagTab::Consumables, 4},
    ItemTraits{ItemKind::Experience, BagTab::Consumables, 5, true, true, MODULE_XUNLIAN},
    ItemTraits{ItemKind::ForCompanions, BagTab::Consumables, 6, true, true, MODULE_HAREM},
    ItemTraits{ItemKind::ForPartners, BagTab::Consumables, 7, true, true, MODULE_CHARACTER_LIST},
    ItemTraits{ItemKind::ForDraws, BagTab::Consumables, 8, false, false, MODULE_CARD},
    ItemTraits{ItemKind::Voucher, BagTab::Consumables, 9},
    ItemTraits{ItemKind::ForStories, BagTab::Consumables, 9, true, false, MODULE_STORY},
    ItemTraits{ItemKind::ForFamilies, BagTab::Consumables, 9, true, false, MODULE_HIDDENFAMILY}};

// The traits of the thing in that row; nullptr for what the bag doesn't show: pieces of arts and of divine
// equipment, partners, resources.
inline const ItemTraits* itemTraitsOf(const Value& row) {
    const auto kind = static_cast<ItemKind>(row["bag_type"].integer());
    auto found = std::ranges::find(ITEM_KINDS, kind, &ItemTraits::kind);
    return found == ITEM_KINDS.end() ? nullptr : &*found;
}
inline ItemKind itemKindOf(const Value& row) {
    const ItemTraits* traits = itemTraitsOf(row);
    return traits ? traits->kind : ItemKind::None;
}
