#pragma once

#include "game/partners/partner.h"
#include "game/partners/partner_tables.h"

#include <vector>

// A partner in the list of all partners, and what a window about one partner opens with.
struct PartnerEntry {
    // The base partner.
    int id = 0;
    const BasePartner* dicData = nullptr;
    // The player has it: then it has data, and otherwise shards.
    bool have = false;
    const Partner* data = nullptr;
    int numPiece = 0;

    // As the tutorial's table knows it: "id", "have", "numPiece", and "data" and "dicData" with their fields.
    Value write() const;
};

// What the tabs of the partner list show, and the way from one partner to the next.
// Ask for it as model<PartnerList>().
class PartnerList {
public:
    enum Tab { All, Defence, Attack, Support, Shards };
    struct Sides {
        // Those whom the player has, after those whom he can make; and those who are still missing.
        std::vector<PartnerEntry> a, b;
    };
    Sides filterCharacterList(int tab = All);

    // The entry of a partner whom the player has.
    static PartnerEntry entryOf(const Partner& partner);
    // The entry of one whom he lacks.
    static PartnerEntry entryOf(const BasePartner& base);

    // The one before or after a partner, going round at the ends: among those whom the player has, or among
    // the missing. That is the way of the list that was asked for last, as long as he stands in it, and past
    // everybody when that has closed.
    enum Direction { Next, Previous };
    PartnerEntry getCharacterViewConfig(const PartnerEntry& entry, Direction direction);
    void listClosed() { isOpen = false; }

private:
    bool isListed(const PartnerEntry& entry) const;

    // The server's numbers of those whom the player has, and the base partners who are missing.
    std::vector<int64_t> have;
    std::vector<int> haveNo;
    bool isOpen = false;
};
