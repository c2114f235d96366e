/*
 * Keeps the player's divine equipment and sends his requests about it. `known` holds every piece
 * seen in the session, while `equipmentInfo` points to those he still has; `have` must agree with
 * that list. Records from the server go through take, which updates a piece in place, so that
 * views can hold on to it. The actions write their result first and raise a notice afterwards, so
 * listeners already see the new state.
 */
#include "game/equipment/model_equipment.h"

#include "game/account/model_user.h"
#include "game/stage/sounds.h"

#include <algorithm>

void ModelEquipment::getEquipmentInfo_REQ() {
    send("7.2", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        isListed = true;
        // Pieces are marked as gone instead of being deleted, because views may still refer to
        // them. The mark is also needed for the list: take adds only pieces that weren't marked as
        // had, so without it the emptied list would miss the old ones.
        for (auto& [key, equipment] : known) equipment.have = false;
        equipmentInfo.clear();
        addNewEquipmentInstance(answer["panoplys"]);
    });
}

void ModelEquipment::addNewEquipmentInstance(const Value& records) {
    for (const Value& record : records.items()) take(record);
    // One notice for the whole batch, and also for an empty one, so a waiting window learns that
    // the list has come.
    raise(EQUIPMENT_ADDED_NOTIFY, Record{{"success", true}});
}

// What the tables don't know can be neither shown nor worn.
void ModelEquipment::take(const Value& record) {
    const int64_t key = record["panoplyKey"].id();
    const Equipment* before = getEquipmentInstance(key);
    // A record may leave out the kind of a piece that is already known; it then keeps the one it
    // has.
    const EquipmentKind* kind = before && !record.has("fatherKey")
                                    ? before->kind
                                    : EquipmentTables::getEquipmentBaseData(record["fatherKey"].integer());
    // Must come before known[key], which would create an entry. This way each entry has a kind,
    // and the rest of the class uses it without checking for null.
    if (!kind) return;
    Equipment& equipment = known[key];
    // Only a piece that he didn't have goes into the list, so a repeated record makes no double.
    // One that was salvaged and comes again is listed anew.
    if (!std::exchange(equipment.have, true)) equipmentInfo.push_back(&equipment);
    equipment.panoplyKey = key;
    equipment.kind = kind;
    // What nobody can have would overflow where numbers are added up.
    constexpr int MOST = 1'000'000'000;
    // The present number is the fallback for a field that is missing, so a partial record changes
    // only what it names. The result is kept in range: -5 becomes 0, and 2,000,000,000 becomes
    // 1,000,000,000.
    for (auto [name, number] : {std::pair{"level", &Equipment::level},
                                {"stage", &Equipment::stage},
                                {"vitality", &Equipment::vitality},
                                {"combat", &Equipment::combat},
                                {"ownerKey", &Equipment::ownerKey}})
        equipment.*number = std::clamp(record[name].integer(equipment.*number), 0, MOST);
}

// --- What there is

const Equipment* ModelEquipment::getEquipmentInstance(int64_t panoplyKey) const {
    // Finds salvaged pieces too; whoever needs one that the player still has must look at `have`.
    auto found = known.find(panoplyKey);
    return found != known.end() ? &found->second : nullptr;
}

template <class Passes>
std::vector<const Equipment*> ModelEquipment::filter(Passes passes) const {
    std::vector<const Equipment*> found;
    std::ranges::copy_if(equipmentInfo, std::back_inserter(found), passes);
    // Best first: quality decides, then refining experience, then enhance level. Quality 4 without
    // any experience thus stands before quality 3 with 900. Equal pieces keep the order in which
    // they were listed.
    std::ranges::stable_sort(found, std::greater(), [](const Equipment* equipment) {
        return std::tuple(equipment->kind->quality, equipment->vitality, equipment->stage);
    });
    return found;
}

std::vector<const Equipment*> ModelEquipment::getEquipmenList() const {
    return filter([](const Equipment*) { return true; });
}

std::vector<const Equipment*> ModelEquipment::getEquipmentInstanceUnused(int position) const {
    return filter([position](const Equipment* equipment) {
        // Position 0 stands for any slot.
        return !equipment->isWorn() && (position == 0 || equipment->kind->position == position);
    });
}

std::vector<const Equipment*> ModelEquipment::getEquipmentInstanceUsed() const {
    return filter(&Equipment::isWorn);
}

ModelEquipment::Worn ModelEquipment::getEquipmentInstanceByOwnerkey(int ownerKey) const {
    // Starts with null in all places, so an empty slot can be told from a filled one. Place 0
    // stays null, since slots count from 1.
    Worn worn{};
    // The test of isWorn matters when 0 is asked for: without it, pieces that nobody wears would
    // count as his. The range check keeps a position outside the slots from reaching at(), which
    // would throw.
    for (const Equipment* equipment : equipmentInfo)
        if (const int place = equipment->kind->position; equipment->isWorn() &&
                                                         equipment->ownerKey == ownerKey && place > 0 &&
                                                         place <= EquipmentTables::SLOTS)
            worn.at(static_cast<size_t>(place)) = equipment;
    return worn;
}

std::map<int, int> ModelEquipment::getEquipmentSetInfoByOwnerkey(int ownerKey) const {
    std::map<int, int> sets;
    // Counts pieces by set: three of set 7 and one of set 9 give {7: 3, 9: 1}. Empty places are
    // null and are passed over.
    for (const Equipment* equipment : getEquipmentInstanceByOwnerkey(ownerKey))
        if (equipment) sets[equipment->kind->categoryKey]++;
    return sets;
}

std::vector<BagItem> ModelEquipment::getEquipmentPiece() const {
    std::vector<BagItem> pieces = model<ModelProp>().getPropEquipmentPiece();
    std::ranges::stable_sort(pieces, std::greater(), [](const BagItem& item) {
        const EquipmentPiece* piece = EquipmentTables::getEquipmentPieceBaseData(item.baseId);
        // Those that suffice come first, then higher quality, then the larger number. So 50 of 50
        // at quality 2 stand before 49 of 50 at quality 5. Items that the tables don't know count
        // as insufficient, with quality 0.
        return piece ? std::tuple(item.num >= piece->scrapCount, piece->quality, item.num)
                     : std::tuple(false, 0, item.num);
    });
    return pieces;
}

// --- What the player does

void ModelEquipment::newEquipment_REQ(int baseId, Done done) {
    ask("7.8", Record{{"fatherKey", baseId}}, {}, std::move(done));
}

void ModelEquipment::grow(const char* service, const Value& fields, News says, const char* sound) {
    askEach(
        service, fields,
        [this, sound](const Value& answer) {
            // Only a known piece is updated; take alone would enter an unknown one as new.
            if (getEquipmentInstance(answer["panoplyKey"].id())) take(answer);
            playSound(sound);
        },
        [this, says, key = fields["panoplyKey"]](bool hasGrown) {
            // The key comes from the request, so listeners can tell which piece was meant even
            // when it failed.
            raise(says, Record{{"success", hasGrown}, {"panoplyKey", key}});
        });
}

void ModelEquipment::levelup_REQ(int64_t panoplyKey, int count) {
    grow("7.4", Record{{"panoplyKey", panoplyKey}, {"count", count}}, EQUIPMENT_QIANG_HUA_NOTIFY,
         "zhuangbeiqianghua");
}

void ModelEquipment::stepup_REQ(int64_t panoplyKey, int stone, int count) {
    grow("7.3", Record{{"panoplyKey", panoplyKey}, {"baseOutfitKey", stone}, {"count", count}},
         EQUIPMENT_JING_LIAN_NOTIFY, "jinglianshi");
}

void ModelEquipment::equipEquipment_REQ(int ownerKey, int64_t panoplyKey) {
    // The numbers are copied into the callback, because the answer comes after this method has
    // returned.
    ask("7.6", Record{{"ownerKey", ownerKey}, {"panoplyKey", panoplyKey}}, {}, [=, this](bool isWorn) {
        int position = 0;
        if (auto found = known.find(panoplyKey); isWorn && found != known.end()) {
            position = found->second.kind->position;
            // The answer to 7.6 carries only a message, so the change is made here. What he wore
            // in that slot comes off first; the other way round, this loop would take off the new
            // piece as well. If another partner wore the new piece, the new owner simply replaces
            // him.
            for (auto& [key, equipment] : known)
                if (equipment.ownerKey == ownerKey && equipment.kind->position == position)
                    equipment.ownerKey = 0;
            found->second.ownerKey = ownerKey;
            playSound("chuanzhuangbei");
        }
        // Raised after a failure too, with position 0, so that whoever waits for the outcome hears
        // of it.
        raise(EQUIPMENT_EQUIP_NOTIFY, Record{{"success", isWorn},
                                             {"pos", position},
                                             {"panoplyKey", panoplyKey},
                                             {"ownerKey", ownerKey}});
    });
}

void ModelEquipment::unEquip_REQ(int64_t panoplyKey, int ownerKey) {
    ask("7.7", Record{{"panoplyKey", panoplyKey}, {"ownerKey", ownerKey}}, {}, [=, this](bool isTakenOff) {
        int position = 0;
        // As with putting on, the owner changes only after a success, and only for a piece that is
        // known.
        if (auto found = known.find(panoplyKey); isTakenOff && found != known.end()) {
            position = found->second.kind->position;
            found->second.ownerKey = 0;
        }
        raise(EQUIPMENT_UNEQUIP_NOTIFY, Record{{"success", isTakenOff},
                                               {"pos", position},
                                               {"panoplyKey", panoplyKey},
                                               {"ownerKey", ownerKey}});
    });
}

void ModelEquipment::recoverEquipment_REQ(const std::vector<int64_t>& panoplyKeys, Done done) {
    // The server counts on one more than can be chosen.
    Value fields = Record();
    // Fills every field, unused ones with 0: for two keys, the first two fields carry them and the
    // rest are 0. Keys beyond MOST_AT_ONCE are left out.
    for (size_t i = 0; i <= MOST_AT_ONCE; i++)
        fields.set("panoplyKey" + std::to_string(i + 1),
                   i < std::min(panoplyKeys.size(), MOST_AT_ONCE) ? panoplyKeys[i] : 0);
    ask(
        "7.5", fields,
        [this](const Value& answer) {
            // The answer says which pieces are gone, not the request. They are marked first,
            // because the next step removes from the list what is no longer had; in `known` they
            // remain for those who still refer to them.
            for (const Value& key : answer["breaks"].items())
                if (auto found = known.find(key.id()); found != known.end()) found->second.have = false;
            std::erase_if(equipmentInfo, [](const Equipment* equipment) { return !equipment->have; });
        },
        [this, done = std::move(done)](bool isSalvaged) {
            // The notice goes out before the caller's own callback, which may be empty.
            raise(EQUIPMENT_RECOVER_NOTIFY, Record{{"success", isSalvaged}});
            if (done) done(isSalvaged);
        });
}
