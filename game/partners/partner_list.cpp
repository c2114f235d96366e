/*
 * Builds the two sides of the partner list and remembers their order as plain numbers. A step from
 * one partner to the next walks those numbers and makes a fresh entry from whatever it lands on.
 * The remembered order is used while the list is open and holds the partner; otherwise the list of
 * everybody is built first.
 */
#include "game/partners/partner_list.h"

#include "game/partners/model_role.h"

#include <algorithm>
#include <tuple>

PartnerEntry PartnerList::entryOf(const Partner& partner) {
    return {.id = partner.fatherid, .dicData = partner.base, .have = true, .data = &partner};
}

// data stays null here, so have must be looked at before data is read.
PartnerEntry PartnerList::entryOf(const BasePartner& base) {
    return {.id = base.id, .dicData = &base, .numPiece = model<ModelRole>().getCharacterPieceNum(base.id)};
}

Value PartnerEntry::write() const {
    Value record = Record{{"id", id}, {"dicData", dicData->row}};
    record.set("data", have ? data->write() : dicData->row);
    have ? record.set("have", true) : record.set("numPiece", numPiece);
    return record;
}

// By place in the line-up; then more stars, higher level, lower id.
static auto ownedOrder(const PartnerEntry& entry) {
    // Tuples compare from the left, and false sorts before true: place 2 gives (false, 2, ...) and
    // comes before anybody unplaced with (true, 0, ...). The minus signs put high stars and levels
    // first.
    const Partner& partner = *entry.data;
    return std::tuple(!partner.isPlaced(), partner.isPlaced() ? partner.position : 0, -entry.dicData->stars,
                      -partner.level, entry.id);
}

static auto missingOrder(const PartnerEntry& entry) {
    return std::tuple(-entry.dicData->stars, entry.id);
}

static auto shardOrder(const PartnerEntry& entry) {
    return std::tuple(-entry.numPiece, -entry.dicData->stars, entry.id);
}

PartnerList::Sides PartnerList::filterCharacterList(int tab) {
    auto& role = model<ModelRole>();
    const bool isAnyType = tab == All || tab == Shards;
    Sides sides;
    const auto& everybody = PartnerTables::listBaseCharacters();
    if (tab == Shards)
        role.hasNewPiece = false;
    else
        for (const Partner* partner : role.listCharacters())
            if (std::ranges::count(everybody, partner->base) && (isAnyType || partner->base->type == tab))
                sides.a.push_back(entryOf(*partner));
    // This sort comes before the ready ones are put in front, because ownedOrder reads data, which
    // they don't have.
    std::ranges::sort(sides.a, {}, ownedOrder);

    std::vector<PartnerEntry> missing;
    for (const BasePartner* base : everybody)
        if (!role.getCharacterByBaseId(base->id) && (isAnyType || base->type == tab))
            missing.push_back(entryOf(*base));
    if (tab == Shards)
        std::ranges::sort(missing, {}, shardOrder);
    else
        std::ranges::sort(missing, {}, missingOrder);

    // Whom the player can make comes before everybody else, the last of them first.
    auto& front = tab == Shards ? sides.b : sides.a;
    std::vector<PartnerEntry> ready;
    // With A, B and C missing and A and C ready, B goes to side b and the front begins with C, A.
    // On the tab of shards the front is side b itself, so they stand before B.
    for (const PartnerEntry& entry : missing) (role.canCompound(entry.id) ? ready : sides.b).push_back(entry);
    front.insert(front.begin(), ready.rbegin(), ready.rend());

    // The owned are kept by the server's number and the missing by base id. isListed and
    // getCharacterViewConfig have to search each list with its own kind of number.
    have.clear();
    haveNo.clear();
    for (const PartnerEntry& entry : sides.a)
        if (entry.have) have.push_back(entry.data->id);
    for (const PartnerEntry& entry : sides.b) haveNo.push_back(entry.id);
    isOpen = true;
    return sides;
}

// In a list of 4, 7, 9 the next after 9 is 4, and the one before 4 is 9. An id that isn't there
// comes back unchanged, which also keeps an empty list away from front and back.
template <class Id>
static Id neighbour(const std::vector<Id>& list, Id id, PartnerList::Direction direction) {
    auto found = std::ranges::find(list, id);
    if (found == list.end()) return id;
    if (direction == PartnerList::Next) return ++found != list.end() ? *found : list.front();
    return found != list.begin() ? *--found : list.back();
}

bool PartnerList::isListed(const PartnerEntry& entry) const {
    return entry.have ? std::ranges::count(have, entry.data->id) : std::ranges::count(haveNo, entry.id);
}

PartnerEntry PartnerList::getCharacterViewConfig(const PartnerEntry& shown, Direction direction) {
    // Whoever was missing may have come.
    const Partner* owned = model<ModelRole>().getCharacterByBaseId(shown.id);
    // Somebody who has joined since is looked for among the owned. The remembered list doesn't
    // have him there yet, so it is built anew below.
    const PartnerEntry entry = owned ? entryOf(*owned) : shown;
    if (!isOpen || !isListed(entry)) {
        filterCharacterList();
        // filterCharacterList has just set isOpen. Clearing it makes the next step build the list
        // afresh, as no window shows this one.
        isOpen = false;
    }
    if (!entry.have) return entryOf(PartnerTables::getCharacterData(neighbour(haveNo, entry.id, direction)));
    const Partner* partner = model<ModelRole>().getCharacter(neighbour(have, entry.data->id, direction));
    return partner ? entryOf(*partner) : entry;
}
