#pragma once

#include "game/guide/guide_step.h"
#include "game/link/model.h"

#include <deque>
#include <optional>
#include <string_view>

// Guide 3 leads through the first two chapters of the story, guide 300 to the first box of the dungeon.
constexpr int STORY_GUIDE = 3, BOX_GUIDE = 300;

// How far the player is in the tutorial. The main line leads him through the first hours; branch guides show
// him what has just opened, one after the other, while the main line waits.
class ModelGuide : public Model {
public:
    ModelGuide();

    // The server wants this player to be guided.
    bool needGuide = false;

    // Where he is, as the server keeps it: guide and step done last, and the branches that run or wait,
    // "3:4#302:0,305:1".
    void readRecord(const Value& record);
    std::string getRecord() const;
    void saveRecord();

    // He hasn't done the story's first two chapters yet, in which he is led step by step.
    bool isBeginning() const;
    // The step that is due; nothing while it has to wait, or when there is none.
    const GuideStep* getCurrentGuide() const;
    // That step, which was due when it was shown, is done or left out.
    void complete(const GuideStep& step);
    // The step that is due can't be done: its guide goes on at the next one in the town, or is over.
    void passOver();
    // The branch that runs is over when the player has come too far for its next step.
    void dropLateBranch();
    // The player is on that screen. Says whether he has gone on by himself: into the next one, or out of one
    // that he would be shown the way out of.
    bool follow(std::string_view root);

    // Finds the way back to the step that is due, for somebody on that screen who was elsewhere when it was
    // interrupted. False when none leads there.
    bool recoverGuide(std::string_view root = TOWN);
    bool isRecovering() const { return replay.has_value(); }

    // --- Branch guides

    // Shows what has opened, from behind that step on.
    void checkGuildModuleOpen(int module, int seq);
    // Begins a guide, or has it wait for its turn.
    void checkGuildFightFailS1(int guide, int seq = 0);
    // A box of the dungeon can be opened.
    void checkGuildBranchCopyBox();
    // The dungeon goes on when the story has.
    void checkGuideCopyStoryLimited();

private:
    // The step done last.
    struct Position {
        int guide = 0, seq = 0;
        auto operator<=>(const Position&) const = default;
    };
    bool inBranch() const { return !branchSequence.empty(); }
    const GuideStep* candidate() const;
    const GuideStep* following() const;
    void moveTo(Position to);
    void passSecondTry();
    void finishBranch();
    bool enterChapterAgain();
    void showOpened(int module);
    void append(Position branch);
    void beginIfDue(Position branch);

    Position main;
    // The first one runs, and is at currentBranchSeq; the others wait.
    std::deque<Position> branchSequence;
    int currentBranchSeq = 0;

    // Steps that are shown once more; the position moves when the last one is done.
    struct Replay {
        int guide;
        Value steps;
        int next = 0;
    };
    std::optional<Replay> replay;
    // The last fight of the story was lost.
    bool hasLostChapter = false;
    // The record is on its way to the server, and has changed since.
    bool isSaving = false, isOutdated = false;
};
