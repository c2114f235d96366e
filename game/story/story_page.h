#pragma once

#include "game/stage/base_view.h"

// One page of the book. A chapter has two: its picture, and what it is about with the way into it; or both on
// one.
class StoryPage : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.storybook.StoryPage";
    static constexpr Size SIZE{385, 553};
    // The award that wakes a partner's destiny.
    static constexpr int DESTINY_STONE = 7106;
    enum Part { ONLY = 0, FIRST = 1, SECOND = 2 };
    // Pages without the controls have no status.
    enum Status { NONE = 0, DONE = 1, CURRENT = 2, AHEAD = 3 };

    // What a page shows: a row of the chapters and which part of it. Without a row it is blank.
    struct Content {
        Value chapter;
        Part part = ONLY;
    };
    StoryPage(const Content& content, bool isLeft);

    Status status = NONE;
    std::function<void(const Value&chapter)> onInto, onReplay;

private:
    void showControls(const Value& chapter);
};
