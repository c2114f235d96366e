/*
 * Holds the layers of the stage and moves picture, figures and lights on them. Most changes run as
 * timed actions and report through a callback when the next step may start. pictureAt and
 * pictureScale say where the picture rests: addPicture and moveEye set them, and tremble shakes
 * around them and returns to them. Whatever replaces or moves the picture therefore has to stop
 * the trembling first.
 */
#include "game/story/story_stage.h"

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/nine_slice.h"
#include "engine/sound/audio.h"
#include "game/data/table_meta_helper.h"
#include "game/story/story_fight.h"

#include <algorithm>

static constexpr float MASK = 220;

static Color white() {
    return {255, 255, 255, 255};
}

StoryStage::StoryStage(Size size) : middle{size.width / 2, size.height / 2} {
    setSize(size);
    places = add<Node>();
    mask = add<ColorLayer>(Color{0, 0, 0, 255}, size);
    mask->setOpacity(0);
    warning = add<NineSlice>("#story/duibaidaozhando_xueguang.png", size);
    warning->setPosition(middle);
    warning->setOpacity(0);
    strip = addChild(upperStrip(size));
    roles = add<Node>();
    roles->setSize(size);
    // Held by its middle, so that moveEye enlarges the figures around the centre of the screen.
    roles->setAnchor(0.5f, 0.5f);
    roles->setPosition(middle);
    lights = add<Node>();
}

// --- The place

Sprite* StoryStage::addPicture(int newScene) {
    scene = newScene;
    const Value row = TableMetaHelper::getRow(DIC_STARY_SCENE, newScene);
    auto* added = places->add<Sprite>("res/scene/" + row["img"].text() + ".jpg");
    const Size drawn = added->getSize();
    // The larger ratio fills both directions: a picture of 1024 x 720 on a stage of 1280 x 720 is
    // scaled by 1.25. One that is larger than the stage is not shrunk, and one without a size
    // leaves the last value standing.
    if (drawn.width > 0)
        covering = std::max({1.f, getSize().width / drawn.width, getSize().height / drawn.height});
    added->setPosition(pictureAt = middle);
    added->setScale(pictureScale = covering);
    return added;
}

void StoryStage::playSceneSound() const {
    const Value music = TableMetaHelper::getRow(DIC_STARY_SCENE, scene)["music"];
    if (!music.isNothing()) engine().audio->changeMusic("res/sound/scene/" + music.text() + ".mp3");
}

void StoryStage::showScene(int newScene) {
    // Scene 0 means no change. For the same scene the picture and its music just go on.
    if (!newScene || newScene == scene) return;
    places->removeChildren();
    picture = addPicture(newScene);
    playSceneSound();
}

void StoryStage::changeScene(int newScene, Done done) {
    static constexpr int CLOUDS = 5;
    if (car) car->remove();
    for (int i = 0; i < CLOUDS; i++) {
        auto* cloud = lights->add<Sprite>("#story/flyCloud.png");
        cloud->setPosition(middle);
        cloud->setOpacity(0);
        const float x = i % 2 ? getSize().width + 1300 : -2000;
        cloud->run(sequence(delay(i * 0.2), fadeIn(0.1), delay(0.9), fadeOut(0.2), removeSelf()));
        cloud->run(sequence(delay(i * 0.2), together(moveTo(0.2, {x, -500}), scaleTo(0.2, 3))));
    }
    // The new picture is added before the old one is handed out. One must have been shown before,
    // as the old one is animated away here.
    Sprite* old = std::exchange(picture, addPicture(newScene));
    old->stopActions();
    trembling.stop();
    old->run(eased(ease::sineIn(), scaleTo(1, 3 * covering)));
    // The new picture is fully there at 1.5 as well, so the old one leaves no gap, and the music
    // changes with it.
    old->run(sequence(delay(1.5), call([this] { playSceneSound(); }), removeSelf()));
    picture->setOpacity(0);
    picture->run(sequence(delay(1), fadeIn(0.5)));
    after(1.5, std::move(done));
}

void StoryStage::flash(double wait, double in, double stays, double out) {
    auto* light = lights->add<ColorLayer>(white(), getSize());
    light->setOpacity(0);
    light->run(sequence(delay(wait), fadeIn(in), delay(stays), fadeOut(out), removeSelf()));
}

void StoryStage::playShake(int kind) {
    static constexpr int TREMBLE = 0, RED = 1, WHITE = 11;
    if (kind == TREMBLE) {
        tremble();
    } else if (kind == RED) {
        warning->run(sequence(fadeIn(1), fadeOut(1)));
    } else if (kind == WHITE) {
        flash(0, 0, 0.5, 0.2);
    }
}

void StoryStage::tremble() {
    if (!picture) return;
    // A little larger, the picture never shows its edge.
    trembling.stop();
    // On a stage of 1280 x 720, 3 percent add about 19 at the sides and 10.8 above and below, just
    // more than the 10 it may be shifted.
    picture->setScale(pictureScale * 1.03f);
    trembling = picture->eachFrame([this](double) {
        picture->setPosition(pictureAt + Vec2{static_cast<float>(randomWhole(-10, 10)),
                                              static_cast<float>(randomWhole(-10, 10))});
    });
    picture->after(0.3, [this] {
        trembling.stop();
        picture->setPosition(pictureAt);
        picture->setScale(pictureScale);
    });
}

// --- The eye

void StoryStage::moveEye(float nearer, Vec2 rolesBy, float larger, Vec2 pictureBy, Done done) {
    static constexpr double TAKES = 0.5;
    if (car) car->remove();
    // What trembles does so when the eye has come to rest.
    const bool isShaken = trembling.isRunning();
    trembling.stop();
    roles->run(together(scaleTo(TAKES, nearer), moveTo(TAKES, middle + rolesBy)));
    // Stored before the move starts, so that a shake resumed at its end goes around the new
    // resting place.
    pictureAt = middle + pictureBy;
    pictureScale = covering * larger;
    if (picture) {
        // This may cut off the fade with which changeScene brings the picture in, so fadeIn(0)
        // below makes it whole at once.
        picture->stopActions();
        picture->run(together(scaleTo(TAKES, pictureScale), moveTo(TAKES, pictureAt), fadeIn(0)));
    }
    after(TAKES, [this, isShaken, done = std::move(done)] {
        if (isShaken) tremble();
        done();
    });
}

// The line needs a speaker, and one who is on the stage.
void StoryStage::scaleRoleBig(const StoryLine& line, Done done) {
    static constexpr float NEARER = 1.2f;
    ShowGirl* speaker = getRole(*line.speaker);
    zoomed = true;
    for (auto& [character, girl] : girls)
        if (girl != speaker) girl->run(fadeOut(0.3));
    speaker->setOrder(1);
    const float side = line.place == PLACE_LEFT ? 1.f : line.place == PLACE_RIGHT ? -1.f : 0.f;
    // The way to the middle is multiplied because the layer grows too: 400 wide at -100 on a stage
    // of 1280, she moves (440 + 100) * 1.2 = 648.
    moveEye(NEARER, {(getHome(*speaker, PLACE_MIDDLE).x - speaker->getPosition().x) * NEARER, -78}, 3,
            {side * 300, -100}, std::move(done));
}

void StoryStage::scaleRoleBack(Done done) {
    zoomed = false;
    // The others come back only when the eye has come to rest.
    look(FAR, [this, done = std::move(done)] {
        for (auto& [character, girl] : girls) girl->run(fadeIn(0.3));
        done();
    });
}

void StoryStage::look(Distance distance, Done done) {
    // Both are counted from the resting view, not from the present one, so either can follow any
    // other.
    if (distance == CLOSE) return moveEye(2, {0, -290}, 3, {}, std::move(done));
    moveEye(1, {}, 1, {}, std::move(done));
}

// --- What lies over the place

void StoryStage::setMask(bool on) {
    mask->run(fadeTo(0.2, on ? MASK : 0));
}

void StoryStage::showBlackMask() {
    setMask(true);
    strip->run(fadeIn(0.4));
    // Stays lit until hideBlackMask, whereas playShake lets the same warning fade by itself.
    warning->run(fadeIn(0.5));
}

void StoryStage::hideBlackMask() {
    setMask(false);
    strip->run(fadeOut(0.2));
    warning->run(fadeOut(0.2));
}
