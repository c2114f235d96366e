#include "game/story/model_story.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/story/story_line.h"

#include <tuple>
#include <utility>

ModelStory::ModelStory() {
    // A new level opens chapters.
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] { updateRed(); });
}

void ModelStory::take(const Value& answer) {
    story = answer["story"].integer(story);
    storyStatus = answer["storyStatus"].integer(storyStatus);
    auto& user = home.get<ModelUser>();
    user.setRoleValue("storyIndex", story);
    user.setRoleValue("storyStatus", storyStatus);
    updateRed();
}

void ModelStory::reqStoryInfo() {
    send("2.8", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        id = answer["talkIndex"].integer();
        take(answer);
        raise(Event::STORY_INFOBACK);
        if (!std::exchange(isResultLost, false)) return;
        // The server hasn't heard of the chapter's end, or only its answer was lost.
        if (!isDone(ending)) return askForResult();
        awaitsResult = false;
        // What its table row promises is his by now.
        resultAwards = TableMetaHelper::getRow(DIC_SECTION_DETAIL, ending)["outputs"].text();
        raise(Event::STORY_RESULTBACK);
    });
}

// A story's groups share all but the last two digits.
static int storyOf(const Value& line, std::string_view group = "group") {
    return line[group].integer() / 100;
}

// Of the chapter's own lines with a fight or a cure it is the one that its row names, or else its first
// fight, or its first cure.
Value ModelStory::mainEventOf(int chapter) {
    const Value section = TableMetaHelper::getRow(DIC_SECTION_DETAIL, chapter), name = section["gameNpc"];
    if (name.isNothing()) return {};
    const auto rank = [&](const Value& line) {
        return std::tuple(!(line["fightId"] == name), line["event"].integer(), line["id"].integer());
    };
    Value found;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_DUIBAI).fields()) {
        const Value& line = row.value;
        if (!(line["event"] == StoryLine::FIGHT || line["event"] == StoryLine::CURE)) continue;
        if (storyOf(line) != storyOf(section, "dialogId")) continue;
        if (found.isNothing() || rank(line) < rank(found)) found = line;
    }
    return found;
}

bool ModelStory::hasComeToEvent(int chapter) const {
    if (inFightStory == chapter) return true;
    const Value event = mainEventOf(chapter);
    return !event.isNothing() && id >= event["id"].integer() &&
           storyOf(TableMetaHelper::getRow(DIC_DUIBAI, id)) == storyOf(event);
}

void ModelStory::reqStoryResult() {
    if (std::exchange(awaitsResult, true)) return;
    ending = story;
    const auto& user = home.get<ModelUser>();
    levelBefore = user.getLevel();
    expsBefore = user.getRoleValue("exps").number();
    askForResult();
}

void ModelStory::askForResult() {
    askFor("2.9", {}, [this](const Value& answer) {
        isResultLost = answer.isNothing();
        // Without a line it is asked on the next one.
        if (!succeeded(answer)) quietly([this] { reqStoryInfo(); });
        if (isResultLost) return;
        awaitsResult = false;
        if (!succeeded(answer)) return raise(STORY_TOTURN_PAGE);
        resultAwards = answer["outputs"].text();
        take(answer);
        raise(Event::STORY_RESULTBACK);
    });
}

void ModelStory::reqStoryFight(int lines, std::function<void(bool)> answered) {
    requestFight({.service = "2.12",
                  .cause = FIGHT_REASON_JUQING,
                  .story = lines,
                  .answered =
                      [this, answered](const Value& answer) {
                          if (succeeded(answer)) take(answer);
                          answered(succeeded(answer));
                      },
                  .lookAgain = [this] { reqStoryInfo(); }});
}

// When all is read, there is nothing left to call the player to.
bool ModelStory::ifShowRed() const {
    const Value chapter = TableMetaHelper::getRow(DIC_SECTION_DETAIL, story);
    return storyStatus != ALL_DONE && !chapter.isNothing() &&
           model<ModelUser>().getLevel() >= chapter["power"].integer();
}

void ModelStory::updateRed() {
    showRedPoint(MODULE_STORY, ifShowRed());
}
