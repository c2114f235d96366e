/*
 * Plays a story as a loop over `lines`: popDialog() leaves the current line and enters the next,
 * until none is left and endStory() runs. Whatever takes time goes through hold(), which counts it
 * in `waiting` until its function is called; settle() then takes a step that fell due meanwhile. A
 * line may need several rounds to be left, and each comes back to popDialog() by goOn().
 * `hasEnded` shuts taps, timers and settle() out while the view waits to be closed.
 */
#include "game/story/story_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/common/town_music.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"
#include "game/story/intimacy.h"
#include "game/story/model_story.h"
#include "game/story/play_story.h"
#include "game/story/scene_dialog.h"
#include "game/story/story_pre_loader.h"
#include "game/text/texts.h"

static constexpr int SKIP_TICKET = 7123;
// Whoever taps while the server thinks about the end gets out after that long.
static constexpr double PATIENCE = 1.5;

// --- Beginning and end

StoryView* StoryView::play(Story story) {
    auto view = std::make_shared<StoryView>(std::move(story));
    openOverMask(view, {.opacity = 255});
    return view.get();
}

StoryView::StoryView(Story given)
    : BaseView(moduleName), story(std::move(given)), musicBefore(engine().audio->getMusic()) {
    // The layout's widgets are looked up below, so sheet and layout come first.
    loadSheet("story0");
    loadLayout("story");
    stage = getWidget("bg").add<StoryStage>(getWidget("rootPanel").getSize());
    panels = &getWidget("objPanel");
    Widget& place = getWidget("contentLabel");
    text = place.add<RichTextEX>(Value(), 24, place.getSize());
    auto butterfly = EffectMgr::getEffect("hudiedongtai", true);
    butterfly->setTimeScale(0.4f);
    // Taken before the move further down, which leaves `butterfly` empty.
    finished = butterfly.get();
    finished->setPosition(getWidget("finished").getSize().width / 2, 0);
    finished->setOpacity(0);
    getWidget("finished").addChild(std::move(butterfly));

    setHandle("rootPanel", [this] { onTap(); });
    setHandle("Button_Auto", [this] { setAutoPlay(true); });
    setHandle("Button_cancel", [this] { setAutoPlay(false); });
    setHandle("Button_Skip", [this] { onBtnSkip(); });
    // The setting holds two VIP levels: the first shows the button, the second, read in
    // onBtnSkip(), lets it work without a ticket. With "6:8", a player of level 7 who has no
    // ticket sees the button but gets only the message.
    const int freeFrom = splitText(TableMetaHelper::getSystemByKey("STORY_VIP"), ':')[0].integer();
    const bool hasBeenThere =
        story.chapter && !story.isReplay && model<ModelStory>().hasComeToEvent(*story.chapter);
    hasPaidSkip = hasBeenThere;
    const bool maySkip = hasPaidSkip || model<ModelUser>().getVipLevel() >= freeFrom ||
                         model<ModelProp>().getPropNum(SKIP_TICKET) > 0;
    setVisible("Button_Skip", maySkip && story.chapter && !story.isReplay);
    setVisible("Button_Auto", !model<ModelStory>().autoPlay);
    setVisible("Button_cancel", model<ModelStory>().autoPlay);

    listen(Event::STORY__CONTENT_HASSHOWALL, [this] { onShownAll(); });
    listen(model<ModelStory>(), ModelStory::STORYRESULT_CLOSE, [this] { exitStoryView(); });
    listen(model<ModelStory>(), ModelStory::STORY_TOTURN_PAGE, [this] {
        if (hasEnded) exitStoryView();
    });
    listen(Event::FIGHT_END, [this](const Value& end) { onFightEnd(end); });
    listen(model<Intimacy>(), Intimacy::SYSTEM_INTIMACYCHANGE, [this] {
        // Others may win hearts meanwhile, elsewhere.
        if (heart) heart->hasCome = true;
        settle();
    });

    // Stays last, for the first line is entered right here and needs the stage, the text and the
    // listeners set up above. An event that was reached before is skipped to without another
    // ticket, as `hasPaidSkip` is already set.
    updateDialogs(story.group);
    hasBeenThere ? skipStory() : popDialog();
}

void StoryView::exitStoryView() {
    if (isCleanup) return;
    // Copied before close(), after which the view and its story may be gone. Several events and a
    // late tap can lead here; once the view is being cleaned up, further calls do nothing.
    const auto ended = story.ended;
    close();
    if (ended) ended();
}

void StoryView::onCleanup() {
    model<Typewriter>().clean();
    engine().audio->stopSounds();
    returnToMusic(musicBefore);
    BaseView::onCleanup();
    if (model<ModelUser>().isRole()) playTownMusic();
}

// --- From line to line

std::function<void()> StoryView::hold(std::function<void()> then) {
    // Each function given out must be called once: a second call would lower the count again, and
    // one never called would block the story. `then` runs before settle(), so it can take a new
    // hold or ask for the next step first. A function from an earlier turn leaves the count alone,
    // since that count belongs to the new turn.
    waiting++;
    return [this, began = turn, then = std::move(then)] {
        if (began != turn) return;
        waiting--;
        if (then) then();
        settle();
    };
}

void StoryView::goOn() {
    isDue = true;
    settle();
}

// Hearts come when nothing else moves or lies over the stage, and then the next step.
void StoryView::settle() {
    if (hasEnded) return;
    // A heart is itself one of the holds, so a count of 1 means that nothing else is going on.
    if (heart && heart->hasCome && waiting == 1) return showIntymacy();
    // canClick() is asked first, so a step that is due stays remembered while something holds. It
    // is cleared before popDialog(), which may make another one due.
    if (canClick() && std::exchange(isDue, false)) popDialog();
}

void StoryView::updateDialogs(int group) {
    lines = storyLines(group);
    StoryPreLoader::loadArmatures(lines);
    next = 0;
    // An index into the old list would make popDialog() leave a line of the new one that was never
    // shown.
    current.reset();
}

void StoryView::popDialog() {
    // A tap may come before the timer of auto play, which would then take a second step.
    advance.stop();
    if (current && leaveLine(lines[*current])) return;
    stage->rest();
    if (next >= lines.size()) return endStory();
    current = next++;
    enterLine();
}

// What a line leaves to do when the player moves on. Says whether that goes on by itself.
bool StoryView::leaveLine(StoryLine& line) {
    // After true, popDialog() comes back with the same line, so what was done here must no longer
    // apply by then, or the story would never get past it. `leaving` is emptied for that reason.
    if (line.zoom == 1 && stage->isZoomed()) {
        stage->scaleRoleBack(holdAndGoOn());
        return true;
    }
    for (int character : std::exchange(line.leaving, {})) stage->removeRole(character);
    if (line.event && *line.event < BEFORE_LINE) {
        carryOutEvent(line);
        return true;
    }
    if (line.sign == StoryLine::ENDS_CALL && phone) {
        closePhone();
        return true;
    }
    // A sign above ENDS_STORY is the group to go on with. ENDS_CALL is ruled out again because it
    // gets this far when no phone is open. `line` lies in the list that updateDialogs() replaces
    // and can't be used after it.
    if (line.sign > StoryLine::ENDS_STORY && line.sign != StoryLine::ENDS_CALL) {
        updateDialogs(*line.sign);
        goOn();
        return true;
    }
    return false;
}

void StoryView::enterLine() {
    const StoryLine& line = lines[*current];
    if (line.intimacy && !story.isReplay && line.id > model<ModelStory>().id) askForIntimacy(line);
    // The first place appears without clouds. Later a line with scene 0 stays where the story is.
    if (!stage->getScene()) stage->showScene(line.scene);
    if (line.scene && line.scene != stage->getScene()) {
        // What was said last was said elsewhere.
        setVisible("Panel_Bottom", false);
        return stage->changeScene(line.scene, hold([this] { enterNewPlace(); }));
    }
    present();
}

// Whoever leaves with a line that changes the place isn't seen in the new one any more.
void StoryView::enterNewPlace() {
    next = *current;
    if (leaveLine(lines[*current])) return;
    next++;
    present();
}

// Whoever comes in comes first, then the line is told.
void StoryView::present() {
    const StoryLine& line = lines[*current];
    if (line.shake) stage->playShake(*line.shake);
    if (line.event == PHONE) return openPhone(line);
    if (line.entries.empty()) {
        stage->move(line);
        if (!line.choices.empty()) return gotoStory(line);
        return setDialogFont();
    }
    const bool hasCar =
        std::ranges::any_of(line.entries, [](const StoryLine::Entry& entry) { return entry.entrance == 1; });
    if (hasCar) buttonOut();
    // The text waits for `done`, while the movements of the line start right away, beside those
    // who come in.
    stage->addRoles(line, hold([this, hasCar] {
                        if (hasCar) buttonBack();
                        setDialogFont();
                    }));
    stage->move(line);
}

void StoryView::endStory() {
    // Set first, so that nothing called from here on can start another line.
    hasEnded = true;
    buttonOut();
    clearForResult();
    engine().audio->stopMusic();
    auto& progress = model<ModelStory>();
    // Without a chapter there is no result to wait for. Otherwise the view stays open until the
    // result is closed or the page is turned.
    if (!story.chapter) return exitStoryView();
    if (!story.isReplay && progress.storyStatus != ModelStory::ALL_DONE) return progress.reqStoryResult();
    raise(Event::STORY_RESULTBACK, Record{{"isReplay", 1}});
}

// --- What the player does

void StoryView::onTap() {
    if (model<ModelStory>().isReadyForResult()) {
        // Asked again when the time is up: if the answer came within these 1.5 seconds, the tap no
        // longer closes the view.
        after(PATIENCE, [this] {
            if (model<ModelStory>().isReadyForResult()) exitStoryView();
        });
        return;
    }
    // It hears of taps from here: whoever reads quickly taps one and the same thing.
    if (narration) return narration->finish();
    if (!canClick() || hasEnded) return;
    auto& typewriter = model<Typewriter>();
    // The first tap completes the text, the next one moves on.
    if (typewriter.isShowContent()) return typewriter.showAllRichContent();
    popDialog();
}

void StoryView::onShownAll() {
    invite(ModelStory::READING);
}

void StoryView::invite(double pause) {
    if (!canClick() || hasEnded) return;
    finished->run(fadeIn(0.2));
    if (!model<ModelStory>().autoPlay) return;
    advance = after(pause, [this] { popDialog(); });
}

void StoryView::setAutoPlay(bool on) {
    model<ModelStory>().autoPlay = on;
    setVisible("Button_Auto", !on);
    setVisible("Button_cancel", on);
    advance.stop();
    // A text already shown in full won't report that again, so the story moves on here. One still
    // being written goes on through onShownAll().
    if (on && canClick() && !hasEnded && !model<Typewriter>().isShowContent()) popDialog();
}

// A ticket flies up to the button.
static void showTicket(const Node& button) {
    auto ticket = PropItem::ofAward(List{"2", SKIP_TICKET, 1});
    ticket->setScale(0.6f);
    // The 0.6 is the scale set above and has to change with it. The ticket starts below the button
    // and rises by 50.
    ticket->setPosition(button.toScreen()({0, -PropItem::SIDE * 0.6f - 56}));
    ticket->run(sequence(moveBy(1, {0, 50}), removeSelf()));
    auto* label = ticket->add<Label>("剧情跳过卷 -1",
                                     TextStyle{.size = 48, .color = {0xe5, 0xd9, 0x96}, .outlineWidth = 2});
    label->setAnchor(1, 0.5f);
    label->setPosition(-12, PropItem::SIDE / 2);
    viewsManager().addToTop(std::move(ticket));
}

void StoryView::onBtnSkip() {
    if (skipping || hasEnded) return;
    const int freeFrom = splitText(TableMetaHelper::getSystemByKey("STORY_VIP"), ':')[1].integer();
    const bool hasTicket = model<ModelProp>().getPropNum(SKIP_TICKET) > 0;
    if (!hasPaidSkip && !hasTicket && model<ModelUser>().getVipLevel() < freeFrom)
        return AlertView::showMessage("VIP等级8开启跳过功能");
    // First, for whoever has used a ticket doesn't come by them again.
    if (current) winHearts(lines[*current]);
    // `hasPaidSkip` is touched only when there is a ticket, and a second skip in the same story
    // finds it set and uses none.
    if (hasTicket && !std::exchange(hasPaidSkip, true)) {
        showTicket(getWidget("Button_Skip"));
        model<ModelProp>().useSomething_REQ(SKIP_TICKET);
    }
    skipStory();
}

// Has no chapter, so there is no skip button, no result is asked for, and `ended` follows as soon
// as the lines run out.
void playStory(int group, std::function<void()> ended) {
    StoryView::play({.group = group, .ended = std::move(ended)});
}
