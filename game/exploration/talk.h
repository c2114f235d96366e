#pragma once

#include "game/stage/layout_owner.h"
#include "game/stage/rich_text_ex.h"

#include <functional>
#include <vector>

class SkeletonAnimation;

// Somebody says a few words on the way. Each tap goes on.
class Talk : public Cell {
public:
    // Takes how the speaker looks, and by which number her lines are known.
    Talk(const std::string& figure, int speaker, Size room, std::function<void()> over);

private:
    void next();

    std::vector<Value> lines;
    size_t said = 0;
    SkeletonAnimation* figure;
    RichTextEX* words;
    const std::function<void()> over;
};
