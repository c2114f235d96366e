#pragma once

#include "game/equipment/equipment.h"
#include "game/items/model_prop.h"
#include "game/link/model.h"

#include <array>
#include <map>

// The player's divine equipment, as the server tells it: made of pieces, enhanced with gold, refined with
// stones, worn by partners, salvaged. What can be read from the data tables alone stands in equipment.h.
//
// Each request raises its event in any case, with "success". Those that name a piece tell its "panoplyKey".
class ModelEquipment : public Model {
public:
    static constexpr News EQUIPMENT_ADDED_NOTIFY{"EQUIPMENT_ADDED_NOTIFY"},
        EQUIPMENT_QIANG_HUA_NOTIFY{"EQUIPMENT_QIANG_HUA_NOTIFY"},
        EQUIPMENT_JING_LIAN_NOTIFY{"EQUIPMENT_JING_LIAN_NOTIFY"},
        EQUIPMENT_EQUIP_NOTIFY{"EQUIPMENT_EQUIP_NOTIFY"},
        EQUIPMENT_UNEQUIP_NOTIFY{"EQUIPMENT_UNEQUIP_NOTIFY"},
        EQUIPMENT_RECOVER_NOTIFY{"EQUIPMENT_RECOVER_NOTIFY"};
    // Each of them may change what a window shows.
    static constexpr std::initializer_list<News> CHANGES = {
        EQUIPMENT_ADDED_NOTIFY, EQUIPMENT_QIANG_HUA_NOTIFY, EQUIPMENT_JING_LIAN_NOTIFY,
        EQUIPMENT_EQUIP_NOTIFY, EQUIPMENT_UNEQUIP_NOTIFY,   EQUIPMENT_RECOVER_NOTIFY};

    // Asks for everything.
    void getEquipmentInfo_REQ();
    // The server has told it.
    bool isKnown() const { return isListed; }

    // --- What there is. Equipment lives as long as the session and changes under its holder's eyes.

    // nullptr for one that was never there.
    const Equipment* getEquipmentInstance(int64_t panoplyKey) const;
    // All of it, what only lies around, and of that what fits a slot: the best first.
    std::vector<const Equipment*> getEquipmenList() const;
    std::vector<const Equipment*> getEquipmentInstanceUnused(int position = 0) const;
    // What is worn. Only other screens ask for it.
    std::vector<const Equipment*> getEquipmentInstanceUsed() const;
    // What a base partner wears, by slot from 1; nullptr in an empty one. Place 0 stays empty.
    using Worn = std::array<const Equipment*, EquipmentTables::SLOTS + 1>;
    Worn getEquipmentInstanceByOwnerkey(int ownerKey) const;
    // How many pieces of each set that is, by the set's number.
    std::map<int, int> getEquipmentSetInfoByOwnerkey(int ownerKey) const;
    // The pieces in the bag of which equipment is made: those that are enough first, then the best.
    std::vector<BagItem> getEquipmentPiece() const;

    // --- What the player does

    // Makes a kind of equipment from its pieces, which comes by push.
    void newEquipment_REQ(int baseId, Done done = {});
    // Raises the enhance level, for gold: EQUIPMENT_QIANG_HUA_NOTIFY.
    void levelup_REQ(int64_t panoplyKey, int count = 1);
    // Feeds refining stones, which raise the refine level: EQUIPMENT_JING_LIAN_NOTIFY.
    void stepup_REQ(int64_t panoplyKey, int stone, int count = 1);
    // Lets a base partner wear it in place of what he has there, or takes it off. EQUIPMENT_EQUIP_NOTIFY and
    // EQUIPMENT_UNEQUIP_NOTIFY tell the "ownerKey" and the slot ("pos", 0 when it didn't succeed) as well.
    void equipEquipment_REQ(int ownerKey, int64_t panoplyKey);
    void unEquip_REQ(int64_t panoplyKey, int ownerKey);
    // Salvages up to so many at once: EQUIPMENT_RECOVER_NOTIFY.
    static constexpr size_t MOST_AT_ONCE = 5;
    void recoverEquipment_REQ(const std::vector<int64_t>& panoplyKeys, Done done = {});

    // --- What the server tells by itself

    void addNewEquipmentInstance(const Value& records);

private:
    void catchUp() override { getEquipmentInfo_REQ(); }
    void take(const Value& record);
    void grow(const char* service, const Value& fields, News says, const char* sound);
    // Those that the player has and that pass.
    template <class Passes>
    std::vector<const Equipment*> filter(Passes passes) const;

    // Everything that was ever there, by the server's number, and in which order it came.
    std::map<int64_t, Equipment> known;
    std::vector<const Equipment*> equipmentInfo;
    bool isListed = false;
};
