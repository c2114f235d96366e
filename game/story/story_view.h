#pragma once

#include "game/stage/base_view.h"
#include "game/story/story_stage.h"

class RichTextEX;
class SceneDialog;
class StoryFight;
class StoryPhone;

// Plays a story: the opening of the game, the chapters of the book, and whatever else is told in lines. It
// shows a line, waits for a tap or goes on by itself, and does what the line brings along. A new kind of line
// is one more function in one of the lists at the top of story_boxes.cpp and story_events.cpp.
class StoryView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.story.StoryView";
    struct Story {
        // The group of lines it begins with.
        int group = 0;
        // The chapter that it tells, if it does: the server hears of its end.
        std::optional<int> chapter;
        // It was told before: nothing is fought, won or changed.
        bool isReplay = false;
        // Follows when it has closed.
        std::function<void()> ended;
    };
    explicit StoryView(Story story);
    // Opens it over everything.
    static StoryView* play(Story story);

    void exitStoryView();

protected:
    void onCleanup() override;

private:
    // --- From line to line
    void popDialog();
    bool leaveLine(StoryLine& line);
    void updateDialogs(int group);
    void enterLine();
    void enterNewPlace();
    void present();
    void endStory();
    // Takes the taps away until the function that it gives is called, which then goes on with `then`. After a
    // skip those from before it do nothing.
    std::function<void()> hold(std::function<void()> then = {});
    std::function<void()> holdAndGoOn() {
        return hold([this] { goOn(); });
    }
    bool canClick() const { return waiting == 0; }
    // Takes the next step, or remembers it as long as something holds the story.
    void goOn();
    void settle();

    // --- Telling a line: story_boxes.cpp
    friend struct Boxes;
    void setDialogFont();
    static std::string speakerOf(const StoryLine& line);
    void tellOnBlack(const StoryLine& line);
    void tellOnPhone(const StoryLine& line);
    void tellAsPlayer(const StoryLine& line);
    void tellAsCharacter(const StoryLine& line);
    void tellAsNarrator(const StoryLine& line);
    void bottomDialog(const StoryLine& line, const std::string& name, bool hasPortrait);
    void playSpeaker(const StoryLine& line);
    void gotoStory(const StoryLine& line);

    // --- What the player does
    void onTap();
    void onShownAll();
    // The line can be left, and is left by itself after that long when stories go on by themselves.
    void invite(double pause);
    void setAutoPlay(bool on);
    void onBtnSkip();
    static void winHearts(const StoryLine& from);
    void skipStory();

    // --- Events of a line: story_events.cpp
    friend struct StoryEvents;
    // From here on events come before the line: a call is the only one.
    static constexpr int BEFORE_LINE = 100, PHONE = 101;
    void carryOutEvent(StoryLine& line);
    void fight(const StoryLine& line);
    void curveBall(const StoryLine& line);
    void appearDisppear(const StoryLine& line);
    void appearUndisppear(const StoryLine& line);
    void showObject(const StoryLine& line, bool untilTapped);
    void cureGirlGame(const StoryLine& line);
    void openPhone(const StoryLine& line);
    void closePhone();
    void askForIntimacy(const StoryLine& line);
    void showIntymacy();
    void challenge(int fightGroup, StoryFight& prompt);
    void onFightEnd(const Value& end);

    // --- The way is clear, or not
    void buttonOut();
    void buttonBack();
    void uiOutReady();
    void clearForResult();
    // Makes room for a panel. It has gone when the function that this gives is called, and `then` follows.
    std::function<void()> cover(std::function<void()> then);

    const Story story;
    const std::string musicBefore;
    StoryStage* stage;
    RichTextEX* text;
    Node* finished;
    // Everything that lies over the stage: a choice, an object, a fight.
    Node* panels;
    Weak<StoryPhone> phone;
    Weak<SceneDialog> narration;

    std::vector<StoryLine> lines;
    // The line that is shown, if there is one, and the one that comes next.
    std::optional<size_t> current;
    size_t next = 0;

    int waiting = 0, turn = 0;
    // The next step waits until nothing holds the story.
    bool isDue = false;
    // The chapter's main event has come, whether the player read or skipped to it.
    bool skipping = false, hasMainEvent = false, hasEnded = false;
    // One ticket skips a chapter, however often it goes on in between, or is entered again.
    bool hasPaidSkip = false;
    ActionHandle advance, patience;
    // One that was asked for, until it is shown or given up. It holds the story.
    struct Heart {
        int line = 0;
        StoryLine::Intimacy won;
        std::function<void()> goOn;
        bool hasCome = false;
    };
    std::optional<Heart> heart;
};
