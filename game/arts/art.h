#pragma once

#include "engine/base/value.h"

#include <optional>
#include <string>

// An art as the tables describe it.
struct BaseArt {
    int id = 0;
    std::string name;
    // Which of a partner's skills it serves: 1 common, 2 power, 3 passive, or 0 for any.
    int type = 0;
    int quality = 0;
    // Metal, wood, water, fire, earth: 1 to 5.
    int five = 0;
    // The whole row, for cells that show any thing (PropItem).
    Value row;
};

// An art that the player owns. ModelXinfa alone writes into it.
struct Art {
    // The server's number for it.
    int64_t wakeKey = 0;
    const BaseArt* base = nullptr;
    int level = 1, stage = 1;
    // All the true qi that was poured into it since its first level.
    double vitality = 0;
    // The partner who carries it, by the id of his row, and in which of his slots: see ArtSlot.
    int ownerKey = 0, position = 0;

    bool isUsed() const { return ownerKey > 0; }
    bool hasGrown() const { return vitality > 0 || level > 1 || stage > 1; }
};

// Where a partner carries an art. Each of his skills has two slots, 1 and 2 for the first, and the arts in
// them share one element.
struct ArtSlot {
    int owner = 0, position = 0;

    int getSkillType() const { return (position + 1) / 2; }
    ArtSlot getNeighbour() const { return {owner, position % 2 ? position + 1 : position - 1}; }
    bool operator==(const ArtSlot&) const = default;
};

// What the tables tell of arts.
namespace ArtTables {

// Nothing for an id that they don't know.
const BaseArt* getXinfaBaseData(int id);
// The row of the pieces that an art is made of.
Value getXinfaPieceBaseData(int id);

// One level: how much true qi lies behind it and how much more fills it; and what it takes to rise from it.
struct Level {
    double behind = 0, need = 0;
    double gold = 0;
    int teamLevel = 0;
};
std::optional<Level> getXinfaLevelBaseData(int level, int quality);

// One stage: the pieces of the art and the award text of what else it takes to rise from it.
struct Stage {
    int scrapCount = 0;
    std::string something;
};
std::optional<Stage> getXinfaStepBaseData(int stage, int quality);

// What a stage adds to an art's effect, in words.
std::string getXinfaStepDetails(const BaseArt& art, int stage);

} // namespace ArtTables
