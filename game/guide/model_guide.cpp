#include "game/guide/model_guide.h"

#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/dungeons/model_copy.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/story/model_story.h"
#include "game/text/texts.h"

#include <algorithm>

// The steps of the guide through the story: into the first chapter, into the second, and there once more when
// the fight was lost.
static constexpr int INTO_FIRST = 2, INTO_SECOND = 3, ONCE_MORE = 4;
static constexpr int STORY_LIMIT_GUIDE = 317;

ModelGuide::ModelGuide() {
    listen({Event::STORY_RESULTBACK, Event::STORY_INFOBACK}, [this] { passSecondTry(); });
    listen(Event::FIGHT_END, [this](const Value& end) {
        if (end["fightCause"] == FIGHT_REASON_JUQING) hasLostChapter = !(end["endType"] == 1);
    });
    listen(Event::NOTIFY_MODULE_OPEN, [this](const Value& modules) {
        for (const Value& module : modules.items()) showOpened(module.integer());
    });
    listen(Event::GUIDE_BRANCH_CHECK_MODULE_OPEN, [this](const Value& opened) {
        checkGuildModuleOpen(opened["moduleId"].integer(), opened["seq"].integer());
    });
    listen(Event::GUIDE_BRANCH_CHECK_COPY_BOX, [this] { checkGuildBranchCopyBox(); });
    listen(Event::GUIDE_BRANCH_COPY_STORY_LIMITED, [this] { checkGuideCopyStoryLimited(); });
}

// --- The record

// "3:4". What hasn't begun is below 0.
static std::pair<int, int> positionIn(const Value& text) {
    const Value numbers = splitText(text, ':');
    return {std::max(0, numbers[0].integer()), std::max(0, numbers[1].integer())};
}

static std::string text(int guide, int seq) {
    return std::to_string(guide) + ":" + std::to_string(seq);
}

void ModelGuide::readRecord(const Value& record) {
    const Value parts = splitText(record, '#');
    const auto [guide, seq] = positionIn(parts[0]);
    main = {guide, seq};
    replay.reset();
    branchSequence.clear();
    if (!parts[1].text().empty())
        for (const Value& branch : splitText(parts[1], ',').items()) {
            const auto [id, done] = positionIn(branch);
            branchSequence.push_back({id, done});
        }
    currentBranchSeq = inBranch() ? branchSequence.front().seq : 0;
    while (inBranch() && !candidate()) finishBranch();
}

std::string ModelGuide::getRecord() const {
    std::string record = text(main.guide, main.seq);
    char mark = '#';
    for (const Position& branch : branchSequence) {
        record += mark + text(branch.guide, branch.seq);
        mark = ',';
    }
    return record;
}

// Steps that are done before the last one is saved go together: nothing else waits long behind them.
void ModelGuide::saveRecord() {
    if (std::exchange(isSaving, true)) {
        isOutdated = true;
        return;
    }
    auto saved = [this] {
        isSaving = false;
        if (std::exchange(isOutdated, false)) saveRecord();
    };
    send(
        "2.17", Record{{"guideString", getRecord()}}, [saved](const Value&) { saved(); }, saved);
}

// --- Which step is due

static int storyProgress() {
    const auto& story = model<ModelStory>();
    if (story.storyStatus != ModelStory::UNKNOWN) return story.getStoryProgress();
    auto& user = model<ModelUser>();
    const bool isAllDone = user.getRoleValue("storyStatus") == ModelStory::ALL_DONE;
    return user.getRoleValue("storyIndex").integer() - (isAllDone ? 0 : 1);
}

bool ModelGuide::isBeginning() const {
    return storyProgress() < 2;
}

static bool mayCome(const GuideStep& step) {
    constexpr int STORY = 1;
    return step.trigger[0] == STORY && storyProgress() >= step.trigger[1].integer();
}

static bool isTooLate(const GuideStep& step) {
    enum { STORY = 1, DUNGEON = 2, LEVEL = 3 };
    switch (step.skip[0].integer()) {
    case STORY:
        return storyProgress() > step.skip[1].integer();
    case DUNGEON:
        return model<ModelCopy>().get(DungeonKind::Normal).lastFight() > step.skip[1].integer();
    case LEVEL:
        return model<ModelUser>().getLevel() > step.skip[1].integer();
    default:
        return false;
    }
}

const GuideStep* ModelGuide::getCurrentGuide() const {
    const GuideStep* step = candidate();
    if (!step || !mayCome(*step) || isTooLate(*step)) return nullptr;
    const bool isSecondTry = Position{step->guide, step->seq} == Position{STORY_GUIDE, ONCE_MORE};
    return isSecondTry && !hasLostChapter && storyProgress() < 2 ? nullptr : step;
}

// The others would wait for it forever.
void ModelGuide::dropLateBranch() {
    const GuideStep* step = candidate();
    if (!inBranch() || !step || !isTooLate(*step)) return;
    replay.reset();
    finishBranch();
    saveRecord();
}

static const GuideStep* findStep(bool isBranch, int guide, int seq) {
    for (const GuideStep& step : GuideStep::all(isBranch))
        if (step.guide == guide && step.seq == seq) return &step;
    return nullptr;
}

// The main line goes on with the next guide, a branch ends with its own.
static const GuideStep* behind(const GuideStep* step) {
    if (!step || step == &GuideStep::all(step->isBranch).back()) return nullptr;
    return step->isBranch && step[1].guide != step->guide ? nullptr : step + 1;
}

// The step behind the position, whatever its conditions say.
const GuideStep* ModelGuide::candidate() const {
    if (replay) return findStep(inBranch(), replay->guide, replay->steps[replay->next].integer());
    const auto& steps = GuideStep::all(inBranch());
    if (!inBranch()) return main.guide ? behind(findStep(false, main.guide, main.seq)) : &steps.front();
    const int guide = branchSequence.front().guide;
    if (currentBranchSeq) return behind(findStep(true, guide, currentBranchSeq));
    auto first = std::ranges::find(steps, guide, &GuideStep::guide);
    return first != steps.end() ? &*first : nullptr;
}

// What comes when the step that is due is done.
const GuideStep* ModelGuide::following() const {
    if (!replay) return behind(candidate());
    const bool isLast = replay->next + 1 >= static_cast<int>(replay->steps.size());
    return isLast ? nullptr : findStep(inBranch(), replay->guide, replay->steps[replay->next + 1].integer());
}

// --- Going on

void ModelGuide::complete(const GuideStep& step) {
    // A branch has begun meanwhile.
    if (inBranch() && !step.isBranch) {
        main = std::max(main, {step.guide, step.seq});
        return saveRecord();
    }
    const bool isReplaying = replay && ++replay->next < static_cast<int>(replay->steps.size());
    if (!isReplaying) {
        replay.reset();
        moveTo({step.guide, step.seq});
        passSecondTry();
    }
    saveRecord();
}

// Who hasn't lost the second chapter's fight needs none.
void ModelGuide::passSecondTry() {
    if (main == Position{STORY_GUIDE, INTO_SECOND} && storyProgress() >= 2) main.seq = ONCE_MORE;
}

void ModelGuide::moveTo(Position to) {
    if (!inBranch()) {
        main = to;
        return;
    }
    currentBranchSeq = branchSequence.front().seq = to.seq;
    if (!candidate()) finishBranch();
}

void ModelGuide::passOver() {
    replay.reset();
    const GuideStep* next = candidate();
    if (!next) return;
    const int guide = next->guide;
    do {
        moveTo({next->guide, next->seq});
        next = candidate();
    } while (next && next->guide == guide && !next->isInTown());
    saveRecord();
}

// A window may hold now this, now that: only one that has what the step points at is the one that it means.
// What it lists comes later.
static bool isMeant(const GuideStep& step) {
    const GuideTarget& wanted = step.targets[0];
    if (wanted.view != step.root || wanted.node == "self") return true;
    auto* window = dynamic_cast<Guided*>(model<GuideManager>().getInstance(step.root));
    return window && window->guideTarget(wanted.node);
}

bool ModelGuide::follow(std::string_view root) {
    const GuideStep *due = getCurrentGuide(), *next = following();
    if (!due || due->root == root) return false;
    const bool isBelow = due->isInTown() || viewsManager().isOpen(due->root);
    if (isBelow ? !next || next->root != root || !isMeant(*next)
                : due->recovery.find('#') == std::string::npos)
        return false;
    complete(*due);
    return true;
}

// A guide that begins with the way into the dungeon or out of it begins behind that where it isn't needed.
static int firstStepOf(int guide) {
    const auto& steps = GuideStep::all(true);
    const auto first = std::ranges::find(steps, guide, &GuideStep::guide);
    if (first == steps.end()) return 0;
    const bool isInDungeon = viewsManager().isOpen(DUNGEON_MAP);
    const bool leadsOut = first->root == DUNGEON_MAP,
               leadsIn = first->isInTown() && first + 1 != steps.end() && first[1].root == DUNGEON_MAP;
    return (leadsOut && !isInDungeon) || (leadsIn && isInDungeon) ? first->seq : 0;
}

void ModelGuide::finishBranch() {
    branchSequence.pop_front();
    if (inBranch()) currentBranchSeq = firstStepOf(branchSequence.front().guide);
}

// Whoever has left a chapter of the story before its end enters it again, if need be when the branches are
// done.
bool ModelGuide::enterChapterAgain() {
    if (replay || main.guide != STORY_GUIDE || main.seq < INTO_FIRST || main.seq > ONCE_MORE) return false;
    if (main.seq == INTO_FIRST ? storyProgress() >= 1 : storyProgress() >= 2) return false;
    if (main.seq == INTO_SECOND && hasLostChapter) return false;
    const auto& story = model<ModelStory>();
    if (story.storyStatus != ModelStory::UNKNOWN && !story.ifShowRed()) return false;
    main.seq = main.seq == INTO_FIRST ? INTO_FIRST - 1 : INTO_FIRST;
    return true;
}

bool ModelGuide::recoverGuide(std::string_view root) {
    const bool isChanged = enterChapterAgain();
    const GuideStep* step = getCurrentGuide();
    if (!step) return isChanged;
    const Value jump = splitText(step->recovery, '#');
    if (!replay && jump.size() == 2) {
        if (root == TOWN) moveTo({jump[0].integer(), jump[1].integer()});
        return root == TOWN || isChanged;
    }
    // What lies over its screen has only to be closed.
    if (step->root != root && viewsManager().isOpen(step->root)) return isChanged;
    const Value way = replay ? replay->steps : splitText(step->recovery, ',');
    for (int i = way.size(); i-- > 0;) {
        const GuideStep* earlier = findStep(inBranch(), step->guide, way[i].integer());
        if (!earlier || earlier->seq >= step->seq || earlier->root != root) continue;
        replay = Replay{step->guide, way, i};
        return true;
    }
    return isChanged;
}

// --- Branch guides

static const OpeningGuide* guideOf(int module) {
    return app().rooms.offered<OpeningGuide>([=](const OpeningGuide& one) { return one.module == module; });
}

void ModelGuide::showOpened(int module) {
    const OpeningGuide* opening = guideOf(module);
    if (opening && !opening->isCalled) checkGuildModuleOpen(module, firstStepOf(opening->guide));
}

void ModelGuide::checkGuildModuleOpen(int module, int seq) {
    if (const OpeningGuide* opening = guideOf(module)) append({opening->guide, inBranch() ? 1 : seq});
}

void ModelGuide::checkGuildFightFailS1(int guide, int seq) {
    if (guide && !(inBranch() && branchSequence.front().guide == guide)) append({guide, seq});
}

void ModelGuide::append(Position branch) {
    if (!needGuide) return;
    if (!inBranch()) {
        replay.reset();
        currentBranchSeq = branch.seq;
    }
    branchSequence.push_back(branch);
    saveRecord();
}

void ModelGuide::checkGuildBranchCopyBox() {
    constexpr int AT_THE_MAP = 1;
    if (inBranch()) {
        const bool isRunning = branchSequence.front().guide == BOX_GUIDE;
        if (!isRunning || currentBranchSeq == AT_THE_MAP) return;
        branchSequence.pop_front();
    }
    beginIfDue({BOX_GUIDE, AT_THE_MAP});
}

// Nobody is led to a chapter that is still too hard for him.
void ModelGuide::checkGuideCopyStoryLimited() {
    if (!inBranch() && model<ModelStory>().ifShowRed()) beginIfDue({STORY_LIMIT_GUIDE, 0});
}

// A guide that points at something on the screen begins only when it can.
void ModelGuide::beginIfDue(Position branch) {
    if (!needGuide) return;
    replay.reset();
    branchSequence.push_front(branch);
    currentBranchSeq = branch.seq;
    if (getCurrentGuide()) return saveRecord();
    branchSequence.pop_front();
}
