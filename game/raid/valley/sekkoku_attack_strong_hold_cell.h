#pragma once

#include "game/raid/stronghold.h"
#include "game/stage/layout_owner.h"

class SekkokuAttackGarrisonCard;
struct Capture;

// A stronghold on the map: who holds it, what goes on there, and what a tap leads to.
class SekkokuAttackStrongHoldCell : public Cell {
public:
    // Its cards and signs stand in a layer above all strongholds. A tap counts while `isFree` says so.
    SekkokuAttackStrongHoldCell(const Stronghold& stronghold, bool isFriends, Node& above,
                                std::function<bool()> isFree);
    // Shows how things stand now.
    void update();

    int getId() const { return stronghold.id; }
    // Where the card of somebody who is there stands, by its lower edge.
    Vec2 getCardSpot() const;

private:
    void showOwn();
    void showFriends();
    void showName(const std::string& text, Color color);
    void showCard(int64_t heroKey);
    void showEffect(Node*& effect, bool on, const char* name, Node& place, Vec2 at);
    void breathe(const char* name, float to);
    void tap();

    const Stronghold& stronghold;
    const bool isFriends;
    Node& above;
    const std::function<bool()> isFree;
    SekkokuAttackGarrisonCard* card = nullptr;
    // Over what can be attacked, and around what is explored or has a chest.
    Node *attack = nullptr, *exploring = nullptr, *flash = nullptr;
};
