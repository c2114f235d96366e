#pragma once

#include "engine/motion/skeleton.h"
#include "engine/scene/sprite.h"
#include "game/story/story_line.h"

#include <memory>

class FrameAnimation;

// Somebody on the stage of a story: breathes, comes nearer to speak, feels and acts. Stands with the feet
// below the text's box and the head where heads are seen. A still picture begins where others have their
// middle.
class ShowGirl : public Node {
public:
    explicit ShowGirl(int character, int place = PLACE_MIDDLE);

    const int character, place;

    // Another speaks, or this one does.
    void gray();
    void ungray();
    // Plays a face once, "skin,animation", and keeps its skin.
    void showFace(const std::string& face);
    // Shows beside the head how somebody feels who speaks from that place, 1 to 11, and takes it away again.
    void showMood(int mood, int from);
    void hideDialogue();
    // A heartbeat, a quarrel, kisses or a slap, 1 to 4. A quarrel is fought out at that distance, to the left
    // below 0.
    void showEffect(int effect, float distance = 0);

    // How somebody looks who is about to fight, who is hurt, and who is well again.
    void showAngerFace();
    void showHurtFace();
    void showSmilingFace();

    // Where the top of the head is, above the feet's middle.
    static constexpr float HEAD = 610;

private:
    void idle();
    void dress(std::string_view skin);
    void growTo(float scale);
    void standAt(float scale);
    FrameAnimation* addEffect(const char* name, Vec2 at, bool loop = false);

    // Figures of ordinary people have one face only.
    bool isOrdinary = false;
    Node* figure = nullptr;
    Skeleton* skeleton = nullptr;
    float headHeight = 0, grown = 1;
    ActionHandle growing;
    Weak<Node> moodMark;
};
