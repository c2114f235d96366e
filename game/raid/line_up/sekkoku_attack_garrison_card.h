#pragma once

#include "engine/scene/node.h"

class HeadItem;

// The card of somebody at a stronghold: who explores there, its strongest defender, who marches to another
// one. It stands by the middle of its lower edge.
class SekkokuAttackGarrisonCard : public Node {
public:
    SekkokuAttackGarrisonCard();
    // One of the player's partners, by the server's number.
    void show(int64_t heroKey);
    // Anybody else, by his row and quality.
    void show(int baseKey, int quality);

private:
    HeadItem* head = nullptr;
};
