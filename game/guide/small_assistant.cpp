#include "game/guide/small_assistant.h"

#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/sound/audio.h"
#include "game/common/skeleton_animation.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/guide/model_guide.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"

// Where her head comes to stand, and how long she takes to get there.
static constexpr Vec2 HEAD{478, 630};
static constexpr double ENTRANCE = 0.6;
static constexpr float ENTRANCE_EASE = 5.5f;
// How long a character takes to be written, and the pauses behind a line and behind the last one.
static constexpr double CHARACTER = 0.05, PAUSE = 1, LAST_PAUSE = 2;
static constexpr float DESIGN_WIDTH = 1080, DARKNESS = 150;

// --- When she speaks

static void speakWhere(const std::string& trigger, const std::function<void()>& then) {
    const Value row = TableMetaHelper::filterRows(DIC_SMALL_ASSISTANT, trigger, "trigger")[0];
    // Whoever is shown a step once more has heard her.
    if (row.isNothing() || model<ModelGuide>().isRecovering()) {
        if (then) then();
        return;
    }
    auto assistant = std::make_shared<SmallAssistant>(row, then);
    model<GuideManager>().smallAssistant = assistant.get();
    viewsManager().popup(std::move(assistant));
}

static std::string triggerOf(int kind, int about, int number) {
    return std::to_string(kind) + ":" + std::to_string(about) + ":" + std::to_string(number);
}

void SmallAssistant::beforeStep(int guide, int seq, std::function<void()> then) {
    speakWhere(triggerOf(1, guide, seq), then);
}

void SmallAssistant::afterDefeat(int point, int defeats) {
    speakWhere(triggerOf(2, point, defeats), {});
}

void SmallAssistant::beforeFight(int point, std::function<void()> then) {
    speakWhere("3:" + std::to_string(point), then);
}

// --- Her appearance

SmallAssistant::SmallAssistant(const Value& row, std::function<void()> closed)
    : BaseView(moduleName),
      closed(std::move(closed)),
      lines(splitText(row["content"], '#')),
      gestures(splitText(row["face"], '#')),
      skins(splitText(row["skin"], '#')) {
    manners = {.closesSilently = true, .keepsPictures = true, .staysAbove = true, .inBattle = true};
    const Size screen = engine().stage.getSize();
    loadLayout("smallAssistant");
    addChild(std::make_shared<ColorLayer>(Color{0, 0, 0, 255}.withAlpha(DARKNESS), screen), -2);

    const float aside = (getSize().width - DESIGN_WIDTH) / 2;
    auto shown = std::make_shared<SkeletonAnimation>(Record{{"anim", row["spine"]}});
    figure = shown.get();
    figure->setPosition(0, HEAD.y);
    figure->setAnimation();
    addChild(std::move(shown), -1);
    figure->run(sequence(eased(ease::out(ENTRANCE_EASE), moveTo(ENTRANCE, HEAD + Vec2{aside, 0})),
                         call([this, sound = row["sound"].text()] {
                             setVisible("box", true);
                             speak();
                             gesture();
                             dress();
                             if (!sound.empty())
                                 engine().audio->playSound("res/sound/smallAssistant/" + sound + ".mp3");
                         })));
    listenToTouches({.ended = [this](const Touch&) { leave(); }});
}

void SmallAssistant::onCleanup() {
    BaseView::onCleanup();
    if (const auto then = std::exchange(closed, {})) then();
}

// To go on, as soon as a tap does so.
void SmallAssistant::invite() {
    setVisible("next", !isSpeaking && !isMoving);
}

void SmallAssistant::leave() {
    if (!isSpeaking && !isMoving) close();
}

// The typewriter may be called away by somebody else, so the pauses are counted from here.
void SmallAssistant::speak() {
    auto& words = getWidget<Text>("words");
    words.setText("");
    model<Typewriter>().showContentController(words, lines[static_cast<int>(line++)].text());
    const bool isLast = line >= lines.size();
    after(words.countCharacters() * CHARACTER + (isLast ? LAST_PAUSE : PAUSE), [this, isLast, &words] {
        words.showAll();
        if (!isLast) return speak();
        isSpeaking = false;
        invite();
    });
}

// "weixiao_yindao_1:0:0.5:2": a movement, for how long, how fast and how often; 0 times is again and again.
void SmallAssistant::gesture() {
    Skeleton& body = *figure->animation;
    body.clearTracks();
    body.setToSetupPose();
    isMoving = gestured < gestures.size();
    if (!isMoving) return invite();
    const Value step = splitText(gestures[static_cast<int>(gestured++)], ':');
    const double seconds = step[1].number();
    if (const double speed = step[2].number(); speed > 0) figure->setTimeScale(static_cast<float>(speed));
    repeats = step[3].integer();
    body.onComplete = [this](const std::string&) {
        if (repeats > 0 && --repeats == 0) after(0.01, [this] { gesture(); });
    };
    body.play(step[0].text(), repeats == 0);
    // A movement that she doesn't know.
    if (body.getAnimation().empty()) return gesture();
    for (int i = 1; i < repeats; i++) body.queue(step[0].text(), false);
    if (repeats > 0) return;
    // Without a number it is the last one.
    isMoving = seconds > 0 && !step[3].isNothing();
    if (isMoving) after(seconds, [this] { gesture(); });
    invite();
}

void SmallAssistant::dress() {
    if (dressed >= skins.size()) return;
    const Value step = splitText(skins[static_cast<int>(dressed++)], ':');
    figure->animation->setSkin(step[0].text());
    if (step[1].number() > 0) after(step[1].number(), [this] { dress(); });
}
