#pragma once

#include "game/stage/layout_owner.h"

// Somebody is in the way: his name, what he says, and the button for the fight. Whoever shows it asks for the
// fight and takes it away.
class StoryFight : public Cell {
public:
    // Without an exit the player can only fight.
    enum class Exit { No, Yes };
    StoryFight(const std::string& name, const std::string& content, Size room, Exit exit = Exit::Yes);

    // The two words of the encounter hit each other.
    std::function<void()> onCollision;
    // The player fights. It is said once, until the fight is offered again.
    std::function<void()> onChallenge;
    std::function<void()> onExit;

    void offerAgain();
};

// The strip along the upper edge, behind whoever is in the way. It fades in.
std::shared_ptr<Node> upperStrip(Size room);
