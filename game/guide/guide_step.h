#pragma once

#include "engine/base/geometry.h"
#include "engine/base/value.h"
#include "game/stage/guide_manager.h"

#include <string>
#include <vector>

// Where the first screen is: the way to everything else.
constexpr const char* TOWN = "game.scenes.MainScene";

// One step of the tutorial: what the player is shown to do, and when.
struct GuideStep {
    // A guide's steps run in the order of their numbers. Those of the main line follow one another; a branch
    // begins with an event of the game.
    int guide = 0, seq = 0;
    bool isBranch = false;

    // The view that has to be on top.
    std::string root;
    // One to tap, or two to drag between.
    std::vector<GuideTarget> targets;
    bool isDrag() const { return targets.size() == 2; }
    // Seconds from the last step to this one, for what the game shows in between.
    double delay = 0;

    // What is said beside the target, where that stands from it, and who says it.
    std::string words;
    Vec2 wordsAt;
    bool hasSpeaker = false;
    Vec2 speakerAt;

    // "1,2": may come when so much of the story is done. In `skip`, not any more when more is done: of the
    // story (1), the dungeon (2) or the team's level (3).
    Value trigger, skip;
    // How somebody who has strayed gets back to this step: by the steps "1,4" once more, or on from behind
    // guide 1's step 6, "1#6".
    std::string recovery;

    explicit GuideStep(const Value& row);
    // What closes a screen, for whoever has lost his way; it is no step of any guide.
    static GuideStep wayOut(const std::string& root, const char* target);
    bool isWayOut() const { return guide == 0; }
    bool isInTown() const { return root == TOWN; }

    // Every step, a guide's together and in their order.
    static const std::vector<GuideStep>& all(bool branches);
};
