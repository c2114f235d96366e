#pragma once

#include "engine/scene/clip_node.h"
#include "game/story/story_page.h"

#include <vector>

// The book of the story: two pages at a time, which the player turns. From here he enters the chapter at
// which he is, and reads the earlier ones again.
class StoryBookView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.storybook.StoryBookView";
    explicit StoryBookView(Value config = {});

private:
    // A page of which only a strip may be in sight.
    struct Sheet : ClipNode {
        Sheet(const StoryPage::Content& content, bool isLeft);
        // Stands there, and shows what lies between these distances from its left edge.
        void show(float x, float from, float to);
        StoryPage* page;
    };

    // --- What it shows
    void getForpage();
    void follow();
    void choose(const std::string& letter);
    void updateBook(int page);
    Sheet* addSheet(int page, bool isLeft);
    StoryPage::Content contentOf(int page) const;

    // --- Turning
    bool beginTurn(bool forward);
    // How far the finger has gone, from 0 to the width of a page.
    void turnBy(float by);
    void endTurn(bool isDone);
    void listenToDrags();
    void likeTurnPage();

    // --- Chapters
    void intoStory(const Value& chapter);
    void play(const Value& chapter, bool isReplay);
    void showResult(bool isReplay);
    void showTianMinMov(const Value& stone);

    Node* spread;
    // The letter of the part that is shown, and its pages.
    std::string part;
    std::vector<StoryPage::Content> pages;
    // The left page, from 1, and whether the player has chosen it.
    int currentPage = 1;
    bool hasTurned = false;
    // The newest chapter and its status, as the pages show them.
    std::pair<int, int> shown;
    Sheet *left = nullptr, *right = nullptr, *turning = nullptr;
    bool isForward = false, isMove = false, isDragged = false;
    ActionHandle byItself;
    // The chapter that was told last.
    int lastChapter = -1;
    Weak<Node> story, result;
};
