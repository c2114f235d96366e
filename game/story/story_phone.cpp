/*
 * Plays a phone call within a story. The constructor places the caller unseen, lets the phone ring
 * and, after 3.7 seconds, brings her up and reports that the call is answered. From then on
 * showContent and playSpeaker carry each line, until exit fades everything out and removes it.
 */
#include "game/story/story_phone.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/common/typewriter.h"
#include "game/story/show_girl.h"
#include "game/text/texts.h"

// The caller stands this high in the light, her head above its middle.
static constexpr float GIRL_SCALE = 0.62f;

// "character,picture"
static int callerOf(const StoryLine& line) {
    return splitText(line.eventParam, ',')[0].integer();
}

StoryPhone::StoryPhone(const StoryLine& line, Size room, std::function<void()> answered)
    : Cell("storyPhone", room), caller(callerOf(line)), greeting(line.content) {
    Widget& place = getWidget("callerWords");
    text = place.add<RichTextEX>(Value(), 26, place.getSize());
    setText("callerName", storyName(caller));
    if (const Value picture = splitText(line.eventParam, ',')[1]; !picture.isNothing())
        setPicture("Image_13", "res/img/storyicon/" + picture.text() + ".png");

    girl = getWidget("caller").add<ShowGirl>(caller);
    // She is there from the start, but tiny and clear, until the timer below grows her to
    // GIRL_SCALE.
    girl->setScale(0.01f);
    girl->setOpacity(0);
    girl->run(forever(sequence(moveBy(1, {0, 20}), moveBy(1, {0, -20}))));
    // Degrees in a second: 100 makes a full turn in 3.6 seconds, and -200 one the other way in
    // 1.8.
    const std::pair<const char*, float> TURNS[] = {{"ringUpper", 100}, {"ringLower", -200}, {"ringGlow", 50}};
    for (auto [ring, degrees] : TURNS) getWidget(ring).run(forever(rotateBy(1, degrees)));

    // It rings, and turns away.
    getWidget("phone").run(
        sequence(delay(1), repeat(15, sequence(rotateTo(0, 5), delay(0.02), rotateTo(0, -5), delay(0.02))),
                 rotateTo(0, 0), delay(0.2), orbitBy(0.5, 0, -350)));
    // The phone turns away after 1 + 15 * 0.04 + 0.2 = 1.8 seconds, and the rings go with it.
    getWidget("rings").run(sequence(delay(1.8), orbitBy(0.5, 0, -70)));
    engine().audio->playSound("res/sound/story/phone.mp3");
    getLayout().play("open");
    after(3.7, [this, answered = std::move(answered)] {
        girl->run(together(scaleTo(0.3, GIRL_SCALE), fadeIn(0.3)));
        answered();
    });
}

void StoryPhone::showContent(const std::string& content) {
    Widget& panel = getWidget("uiPanel");
    // Made clear before it is shown, or it would flash up at full strength.
    if (!panel.isVisible()) panel.run(sequence(fadeOut(0), show(), fadeIn(0.3)));
    model<Typewriter>().showRichTextContent(*text, content.empty() ? greeting : content);
}

void StoryPhone::hideContent() {
    setVisible("uiPanel", false);
}

void StoryPhone::playSpeaker(const StoryLine& line) {
    if (!line.face.empty()) girl->showFace(line.face);
    girl->showMood(line.mood, line.place);
    if (line.action) after(0.3, [this, effect = line.action->effect] { girl->showEffect(effect); });
}

void StoryPhone::exit(std::function<void()> ended) {
    // Whatever still runs on this node ends first, so that it cannot cut across the fade. The
    // callback comes before the removal, while the phone still exists.
    stopActions();
    run(sequence(fadeOut(0.5), call(std::move(ended)), removeSelf()));
}
