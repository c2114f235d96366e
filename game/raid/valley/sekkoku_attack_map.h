#pragma once

#include "engine/scene/node.h"
#include "game/raid/stronghold.h"

#include <vector>

class SekkokuAttackStrongHoldCell;

// One valley with its strongholds. After a victory those who have won march to the stronghold that they
// defend now.
class SekkokuAttackMap : public Node {
public:
    SekkokuAttackMap(const Valley& valley, bool isFriends, Size room);
    // Brings the strongholds in, one after the other. Only the first call counts.
    void setCellsStart();

private:
    void addPicture(const std::string& file, Vec2 corner);
    void listenToNews();
    void addCell(const Stronghold& stronghold);
    SekkokuAttackStrongHoldCell* find(int stronghold) const;
    void refresh();
    void march();

    const int valley;
    const bool isFriends;
    // Strongholds lie in the middle of wide and high screens; what stands above them hides none of them.
    Node *ground, *above;
    std::vector<SekkokuAttackStrongHoldCell*> cells;
    bool isStarted = false;
    // The stronghold that was won, until everybody has arrived there.
    int won = 0;
};
