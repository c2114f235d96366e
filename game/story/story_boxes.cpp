// How a line of a story is told: on black, over a call, or in the box below, by whoever says it.
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/common/typewriter.h"
#include "game/story/scene_dialog.h"
#include "game/story/story_goto.h"
#include "game/story/story_phone.h"
#include "game/story/story_view.h"

// --- The ways to tell a line, by its number

struct Boxes {
    using Box = void (StoryView::*)(const StoryLine&);
    static constexpr int NOWHERE = 0, ON_BLACK = 1, ON_PHONE = 2;
    // A line's box number is the index here, so the order must stay as the story data counts: 3 is
    // the player, 4 a character, 5 the narrator. Entry 0 has no function and must be tested for
    // before a call.
    static constexpr Box ALL[] = {nullptr,
                                  &StoryView::tellOnBlack,
                                  &StoryView::tellOnPhone,
                                  &StoryView::tellAsPlayer,
                                  &StoryView::tellAsCharacter,
                                  &StoryView::tellAsNarrator};
};

// May run twice for one line. If the speaker has to come near first, scaleRoleBig() gets a
// callback that starts this again, and the second run gets past the test only because the stage is
// zoomed by then.
void StoryView::setDialogFont() {
    const StoryLine& line = lines[*current];
    const bool comesNear = line.zoom == 0 && line.speaker && stage->getRole(*line.speaker);
    if (comesNear && !stage->isZoomed()) return stage->scaleRoleBig(line, hold([this] { setDialogFont(); }));
    finished->run(fadeOut(0.2));
    // Without words, or a place for them, a line is only acted. A call repeats its greeting.
    const bool hasWords = !line.content.empty() || line.box == Boxes::ON_PHONE;
    // The cast turns a negative number into a huge one, so the one comparison below catches both
    // ends. An unknown box just hides the panel.
    const auto box = static_cast<size_t>(hasWords ? line.box : Boxes::NOWHERE);
    if (box < std::size(Boxes::ALL) && Boxes::ALL[box])
        (this->*Boxes::ALL[box])(line);
    else
        setVisible("Panel_Bottom", false);
    if (box != Boxes::ON_BLACK) playSpeaker(line);
    // When no text is being typed, as with a line that is only acted, there is no end of typing to
    // wait for.
    if (!model<Typewriter>().isShowContent()) onShownAll();
}

void StoryView::tellOnBlack(const StoryLine& line) {
    setVisible("Panel_Bottom", false);
    // cover() hides the controls, and the callback it returns empties `panels`, so the dialog goes
    // when it calls back.
    narration = panels->add<SceneDialog>(line, stage->getSize(), cover(holdAndGoOn()));
}

void StoryView::tellOnPhone(const StoryLine& line) {
    setVisible("Panel_Bottom", false);
    if (phone) phone->showContent(line.content);
}

static constexpr const char* NARRATOR_NAME = "旁白";

// A line without a speaker is spoken by the player and gets his name.
std::string StoryView::speakerOf(const StoryLine& line) {
    if (!line.speaker) return model<ModelUser>().getName();
    return *line.speaker == StoryLine::NARRATOR ? NARRATOR_NAME : storyName(*line.speaker);
}

void StoryView::tellAsPlayer(const StoryLine& line) {
    bottomDialog(line, speakerOf(line), true);
}

void StoryView::tellAsCharacter(const StoryLine& line) {
    bottomDialog(line, speakerOf(line), false);
}

void StoryView::tellAsNarrator(const StoryLine& line) {
    bottomDialog(line, NARRATOR_NAME, false);
}

void StoryView::bottomDialog(const StoryLine& line, const std::string& name, bool hasPortrait) {
    if (phone) phone->hideContent();
    setVisible("Panel_Bottom", true);
    // Without the portrait the words have its room as well.
    static constexpr float PORTRAIT = 180;
    // Measured from the label, which keeps its size, so the widening doesn't add up from line to
    // line. For a label 600 wide the text gets 780 and starts at -180.
    const Size room = getWidget("contentLabel").getSize();
    const float wider = hasPortrait ? 0 : PORTRAIT;
    text->setPosition(-wider, 0);
    text->setFixedSize({room.width + wider, room.height});
    getWidget("plate").setPosition(-wider, 0);
    setVisible("roleImg", hasPortrait);
    setText("nameLabel", name);
    model<Typewriter>().showRichTextContent(*text, line.content);
}

void StoryView::playSpeaker(const StoryLine& line) {
    if (!line.speaker) return;
    // The caller is asked for first, so during a call her line goes to the phone and not to a
    // figure on the stage.
    if (phone && phone->caller == *line.speaker) return phone->playSpeaker(line);
    ShowGirl* speaker = stage->getRole(*line.speaker);
    // For somebody who isn't on the stage nothing is played, not even the sound.
    if (!speaker) return;
    speaker->ungray();
    speaker->setOrder(1);
    if (!line.face.empty()) speaker->showFace(line.face);
    if (!line.sound.empty()) engine().audio->playSound("res/sound/story/" + line.sound + ".mp3");
    stage->playAction(line);
    speaker->showMood(line.mood, line.place);
}

void StoryView::gotoStory(const StoryLine& line) {
    panels->add<StoryGoto>(line, stage->getSize(), [this, chosen = cover(holdAndGoOn())](int group) {
        // The lines of the chosen group must be in place before chosen() lets the story go on into
        // them.
        updateDialogs(group);
        chosen();
    });
}
