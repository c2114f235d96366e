#pragma once

#include "game/data/properties.h"

// A kind of divine equipment, as the tables describe it.
struct EquipmentKind {
    int id = 0;
    std::string name;
    // The set to which it belongs, its quality from 1 to 5, and the slot of a partner that it fits, 1 to 6.
    int categoryKey = 0, quality = 0, position = 0;
    // What it gives, and what it gives more for each enhance level and each refine level after the first.
    std::vector<Property> attributes, stageString, levelString;
    // The whole row, for cells that show any thing (PropItem).
    Value row;
};

// A piece of divine equipment that the player has or had. ModelEquipment alone writes into it: whoever holds
// one sees every change, for as long as the session lasts.
struct Equipment {
    // The server's number for it.
    int64_t panoplyKey = 0;
    const EquipmentKind* kind = nullptr;
    // False once it was salvaged.
    bool have = false;
    // The enhance level is `stage`, the refine level is `level`; `vitality` is the experience of all
    // refining.
    int stage = 1, level = 1, vitality = 0;
    int combat = 0;
    // The base partner who wears it, or 0.
    int ownerKey = 0;
    bool isWorn() const { return ownerKey > 0; }

    // What it gives at its enhance level. Refining isn't part of it.
    std::vector<Property> getEquipmentQHProperties() const;
};

// What so many pieces of a set give together.
struct SetBonus {
    int secondKey = 0;
    std::string name;
    std::vector<Property> additions;
};

// From how many pieces a kind of equipment is made.
struct EquipmentPiece {
    int id = 0, scrapCount = 0, fatherKey = 0, quality = 0;
    Value row;
};

// A level of growth, and the team level that opens it. Enhancing from there costs so much gold; refining is
// through with it at so much experience.
struct EnhanceStep {
    double cost = 0;
    int teamlevel = 0;
};
struct RefineStep {
    int vitality = 0;
    int teamlevel = 0;
};

// What the data tables say of divine equipment. Rows stay where they are as long as the session.
namespace EquipmentTables {

constexpr int SLOTS = 6;

// nullptr for a kind that the tables don't know.
const EquipmentKind* getEquipmentBaseData(int baseId);
// The kinds of a set by their slots, from 1; nullptr where it has none. Place 0 stays empty.
std::vector<const EquipmentKind*> getEquipmentSet(int categoryKey);
// Its bonuses, the one for the fewest pieces first.
const std::vector<SetBonus>& getEquipmentSetInfo(int categoryKey);
// nullptr for an item that is no piece of equipment.
const EquipmentPiece* getEquipmentPieceBaseData(int item);

// nullptr behind the last level of that quality.
const EnhanceStep* getEquipmentStepBaseData(int stage, int quality);
const RefineStep* getEquipmentLevelBaseData(int level, int quality);
// How far a team of that level can grow equipment of that quality.
int getEquipmentCurStepMax(int quality, int teamLevel);
int getEquipmentCurLevelMax(int quality, int teamLevel);
// How gifted equipment of that quality is; 0 for white one.
int equipmentQualityConfig(int quality);

} // namespace EquipmentTables
