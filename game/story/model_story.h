#pragma once

#include "game/link/model.h"

#include <functional>
#include <optional>
#include <string>

// How far the player is in the story that the book tells, chapter by chapter, as the server says.
class ModelStory : public Model {
public:
    ModelStory();
    // Raised when a chapter has no result to show, and when the window with its result has closed.
    static constexpr News STORY_TOTURN_PAGE{"STORY_TOTURN_PAGE"}, STORYRESULT_CLOSE{"STORYRESULT_CLOSE"};

    // The newest chapter, and how it stands: it has begun, its fight is won, or it was the last one and all
    // are done.
    int story = 0;
    enum Status { UNKNOWN = 0, BEGUN = 1, WON = 2, ALL_DONE = 3 };
    int storyStatus = UNKNOWN;
    // The last line that has brought somebody nearer. Earlier ones don't do so again.
    int id = 0;
    // What the last chapter brought, as an award text, and the team's level and experience before that.
    std::string resultAwards;
    int levelBefore = 0;
    double expsBefore = 0;

    bool isDone(int chapter) const {
        return chapter < story || (chapter == story && storyStatus == ALL_DONE);
    }
    // The last chapter that is done; -1 before the first.
    int getStoryProgress() const { return storyStatus == ALL_DONE ? story : story - 1; }

    // Stories go on by themselves, so many seconds behind a finished line, until the player stops that.
    bool autoPlay = false;
    static constexpr double READING = 1;
    // The chapter whose fight has been offered.
    std::optional<int> inFightStory;
    // The line with what a chapter is about, its fight or a cure; nothing where there is none.
    static Value mainEventOf(int chapter);
    // Whether the player has come that far, now or, as the server knows, before: who enters the chapter again
    // goes straight there.
    bool hasComeToEvent(int chapter) const;

    // Asks how far the player is. STORY_INFOBACK follows.
    void reqStoryInfo();
    // Ends the newest chapter, however often the line breaks meanwhile. STORY_RESULTBACK follows, or
    // STORY_TOTURN_PAGE when the server refuses.
    void reqStoryResult();
    bool isReadyForResult() const { return awaitsResult; }
    // Asks for the fight of the newest chapter, in which those lines are said.
    void reqStoryFight(int lines, std::function<void(bool isAccepted)> answered);

    // Tells the town whether the next chapter can be read.
    void updateRed();
    bool ifShowRed() const;

private:
    void take(const Value& answer);
    void askForResult();

    bool awaitsResult = false, isResultLost = false;
    // The chapter whose result is awaited.
    int ending = 0;
};
