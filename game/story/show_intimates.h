#pragma once

#include "engine/motion/skeleton.h"
#include "game/stage/layout_owner.h"
#include "game/story/story_line.h"

#include <vector>

// One stretch of the way from the old to the new intimacy, within one level.
struct IntimacySegment {
    int level = 1;
    // Counted from where the level begins, and how much it takes as a whole.
    float start = 0, stop = 0, range = 1;
};
// The way to a value at that level which has grown by `change`, level by level.
std::vector<IntimacySegment> intimacySegments(int level, int intimate, int change);

// The player has won a heart a little: she blows a kiss, and the bar grows to where they are now. Whoever
// shows it takes it away when it calls back.
class ShowIntimates : public Cell {
public:
    ShowIntimates(const StoryLine::Intimacy& won, Size room, std::function<void()> gone);

private:
    void showGirl(int character);
    void greet();
    void showBubbles();
    void label(const IntimacySegment& segment);
    void showExp(size_t number);
    void showLevelChange(size_t number);
    void exit();

    const std::function<void()> gone;
    const std::vector<IntimacySegment> segments;
    Skeleton* girl = nullptr;
    // One of them has a way of her own.
    bool isSpecial = false;
    Node* spark;
    ActionHandle growing;
};
