#pragma once

#include "engine/widgets/scroll_view.h"
#include "game/dungeons/chapter_strip.h"

class CloudBank;

// The map of one kind of dungeon: its chapters side by side up to the newest, where clouds hide what comes.
// The normal one is dragged freely, the others rest on whole chapters.
class ChapterMap : public ScrollView {
public:
    ChapterMap(DungeonKind kind, Size screen);

    // Called when another chapter lies in the middle.
    std::function<void()> onChapter;
    int getChapter() const { return chapter; }
    // Calls back, once, when the server has told of it and what can be seen has its pictures. It is asked for
    // what it hasn't told yet.
    void whenReady(std::function<void()> callback);

    // Goes to a chapter, and points at the first fight there that can bring more stars.
    void gotoTheMap(int chapter);
    void touchEnded(const Touch& touch) override;
    bool wheelTurned(Vec2 notches) override;

protected:
    void onEnter() override;
    void onScroll() override;

private:
    void onViewBack();
    void fightEnd(int point, bool isWon, bool isFirst);
    void boxBack(int point);
    void itemCallBack(int point);
    // Nothing where that point isn't on the map just now.
    CopyItem* find(int point) const;

    // --- Where things lie
    float leftOf(int chapter) const;
    int chapterAt(float x) const;
    bool isPaged() const { return dungeon.kind != DungeonKind::Normal; }
    // How wide the map is, up to what the player may see.
    float reach() const;
    // Where the content stands when that page rests.
    float restOf(int chapter) const;
    void turnTo(int chapter, double seconds);
    void showNewest(double seconds = 0);

    void loadNear();
    void loadPictures();
    void placeClouds(double seconds);
    void checkBoxGuide();

    const Dungeon& dungeon;
    // Ends what it hears from the model.
    Events events;
    Node* land;
    CloudBank* clouds;
    std::map<int, ChapterStrip*> strips;
    int chapter = 0;
    // The chapter that a paged map rests on, or is on its way to.
    int page = 0;
    // How far the player was when the newest point was shown last.
    int shownTo = -1;
    std::function<void()> ready;
};
