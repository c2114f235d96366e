// What happens in a story besides talking: fights, things that fly or are shown, a cure, a call, and hearts
// won.
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/battle/fights.h"
#include "game/common/jolt.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/story/cure_girl.h"
#include "game/story/intimacy.h"
#include "game/story/model_story.h"
#include "game/story/show_intimates.h"
#include "game/story/show_object.h"
#include "game/story/story_fight.h"
#include "game/story/story_phone.h"
#include "game/story/story_view.h"
#include "game/text/texts.h"

#include <algorithm>

// --- The events that follow a line, by their number

struct StoryEvents {
    using Event = void (StoryView::*)(const StoryLine&);
    static constexpr Event ALL[] = {&StoryView::fight, &StoryView::curveBall, &StoryView::appearDisppear,
                                    &StoryView::appearUndisppear, &StoryView::cureGirlGame};
};

void StoryView::carryOutEvent(StoryLine& line) {
    // It happens once, and the story goes on behind it.
    const auto event = static_cast<size_t>(*std::exchange(line.event, {}));
    hasMainEvent |= story.chapter && ModelStory::mainEventOf(*story.chapter)["id"] == line.id;
    if (event >= std::size(StoryEvents::ALL)) return goOn();
    (this->*StoryEvents::ALL[event])(line);
}

// --- Making room

void StoryView::buttonOut() {
    setVisible("controls", false);
}

void StoryView::buttonBack() {
    setVisible("controls", true);
    getLayout().play("back");
}

std::function<void()> StoryView::cover(std::function<void()> then) {
    buttonOut();
    return [this, then = std::move(then)] {
        panels->removeChildren();
        buttonBack();
        then();
    };
}

void StoryView::uiOutReady() {
    stage->rest();
    buttonOut();
    stage->roleOut();
}

void StoryView::clearForResult() {
    panels->removeChildren();
    getWidget("phonePanel").removeChildren();
    stage->hideBlackMask();
    stage->clear();
}

// --- Skipping

// The hearts that the rest of the chapter would have won.
void StoryView::winHearts(const StoryLine& from) {
    std::vector<StoryLine> due;
    for (const Value& row : TableMetaHelper::getStoryIntymacy(from.group, from.id).items())
        due.emplace_back(row);
    std::ranges::sort(due, {}, &StoryLine::id);
    for (const StoryLine& line : due)
        if (line.intimacy && line.id > model<ModelStory>().id)
            model<Intimacy>().updateIntimacy(*line.intimacy, line.id);
}

void StoryView::skipStory() {
    skipping = true;
    turn++;
    waiting = 0;
    isDue = false;
    heart.reset();
    advance.stop();
    model<Typewriter>().clean();
    clearForResult();

    const Value main = ModelStory::mainEventOf(*story.chapter);
    if (main.isNothing() || hasMainEvent) return endStory();
    updateDialogs(main["group"].integer());
    const auto found = std::ranges::find(lines, main["id"].integer(), &StoryLine::id);
    current = static_cast<size_t>(found - lines.begin());
    next = *current + 1;
    stage->showScene(lines[*current].scene);
    carryOutEvent(lines[*current]);
}

// --- A fight

void StoryView::fight(const StoryLine& line) {
    if (story.isReplay || model<ModelStory>().storyStatus != ModelStory::BEGUN) return endStory();
    const Value fields = splitText(line.eventParam, ',');
    const int enemy = fields[0].integer();
    uiOutReady();
    hold();
    stage->showBlackMask();
    ShowGirl& figure = stage->addRole(enemy, PLACE_MIDDLE);
    figure.showAngerFace();
    const Vec2 place = stage->getHome(figure, PLACE_MIDDLE);
    figure.setPosition(stage->getSize().width + 300, stage->getSize().height + 300);
    figure.run(sequence(delay(1.1), moveTo(0.2, place), call([this] { jolt(*this); })));

    model<ModelStory>().inFightStory = story.chapter;
    auto* prompt = panels->add<StoryFight>(storyName(enemy), fields[1].text(), stage->getSize());
    prompt->onCollision = [this] {
        engine().audio->stopSounds();
        engine().audio->stopMusic();
        shake(*this);
    };
    prompt->onChallenge = [this, prompt, lines = fields[2].integer()] { challenge(lines, *prompt); };
    prompt->onExit = [this] { exitStoryView(); };
}

// Who has waited so long for a battle doesn't get it any more.
static constexpr double BATTLE_IS_LOST = 6;

void StoryView::challenge(int fightGroup, StoryFight& prompt) {
    // A challenge that got no answer may have been won.
    if (model<ModelStory>().storyStatus != ModelStory::BEGUN) return endStory();
    model<ModelStory>().reqStoryFight(fightGroup, prompt.lifetime().guard([this, &prompt](bool isAccepted) {
        if (!isAccepted) return prompt.offerAgain();
        hasEnded = true;
        clearForResult();
        patience = after(BATTLE_IS_LOST, [this] { exitStoryView(); });
    }));
}

void StoryView::onFightEnd(const Value& end) {
    if (!(end["fightCause"] == FIGHT_REASON_JUQING) || end["isReplay"].isYes() || !hasEnded) return;
    patience.stop();
    if (!(end["endType"] == 1)) return exitStoryView();
    model<ModelStory>().reqStoryResult();
}

// --- Things

void StoryView::curveBall(const StoryLine& line) {
    static constexpr int AT_THE_PLAYER = 1;
    const Value fields = splitText(line.eventParam, ',');
    const std::string thing = "res/img/storyicon/" + fields[1].text() + ".png";
    if (fields[0] == AT_THE_PLAYER) return stage->throwAtPlayer(thing, holdAndGoOn());
    stage->throwAt(line, thing, holdAndGoOn());
}

void StoryView::appearDisppear(const StoryLine& line) {
    showObject(line, false);
}

void StoryView::appearUndisppear(const StoryLine& line) {
    showObject(line, true);
}

void StoryView::showObject(const StoryLine& line, bool untilTapped) {
    panels->add<ShowObject>(line.eventParam, untilTapped, stage->getSize(), cover(holdAndGoOn()));
}

// --- A cure

void StoryView::cureGirlGame(const StoryLine& line) {
    if (story.isReplay) return goOn();
    const int patient = Value(line.eventParam).integer();
    uiOutReady();
    ShowGirl* girl = stage->getRole(patient);
    if (!girl) girl = &stage->addRole(patient, PLACE_MIDDLE);
    girl->setPosition(girl->getPosition().x, 0);
    girl->run(moveTo(0.2, stage->getHome(*girl, PLACE_MIDDLE)));
    girl->showHurtFace();

    auto* game = panels->add<CureGirl>(stage->getSize());
    // The player watches how she thanks him, and the story goes on behind the line that asked for it, also
    // when he had skipped to here: she is well.
    auto thanked = hold([this] {
        skipping = false;
        goOn();
    });
    auto leave = [this, game, girl, thanked] {
        game->exit();
        // In the middle she would stand in the way of who comes next.
        girl->run(moveTo(0.5, {stage->getPlaceX(girl->place), 0}));
        buttonBack();
        stage->look(StoryStage::FAR, thanked);
    };
    game->onWon = [this, game, girl, leave] {
        stage->look(StoryStage::CLOSE, [this, game, girl, leave] {
            girl->showSmilingFace();
            game->speak([this, leave] { after(1.5, leave); });
        });
    };
}

// --- A call

void StoryView::openPhone(const StoryLine& line) {
    for (const StoryLine::Entry& entry : line.entries) stage->addRole(entry.character, entry.place);
    stage->roleOut();
    stage->setMask(true);
    buttonOut();
    phone = getWidget("phonePanel").add<StoryPhone>(line, stage->getSize(), hold([this] {
                                                        buttonBack();
                                                        setDialogFont();
                                                    }));
}

void StoryView::closePhone() {
    phone->exit(holdAndGoOn());
    phone = {};
    stage->setMask(false);
    stage->roleBack();
}

// --- Hearts

// Seconds from a heart that was won to the next line when stories go on by themselves.
static constexpr double AFTER_HEARTS = 0.7;

void StoryView::askForIntimacy(const StoryLine& line) {
    heart = {line.id, *line.intimacy, hold([this] {
                 if (!model<Typewriter>().isShowContent()) invite(AFTER_HEARTS);
             })};
    const auto giveUp = lifetime().guard([this, id = line.id] {
        if (heart && heart->line == id && !heart->hasCome) std::exchange(heart, {})->goOn();
    });
    after(3, giveUp);
    model<Intimacy>().updateIntimacy(*line.intimacy, line.id, giveUp);
}

void StoryView::showIntymacy() {
    const Heart shown = *std::exchange(heart, {});
    model<Typewriter>().showAllRichContent();
    // She is seen in the panel, and not a second time behind it when that fades.
    stage->roleOut();
    const auto gone = cover([this, goOn = shown.goOn] {
        // During a call they stay away.
        if (!phone) stage->roleBack();
        goOn();
    });
    panels->add<ShowIntimates>(shown.won, stage->getSize(), gone);
}
