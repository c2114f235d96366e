/*
 * Puts a character on the stage either as a still picture or as an animated skeleton, and lets it
 * grow, change its face and carry effects. Size goes through standAt(), which keeps the head at
 * one height; faces go through dress() and idle(). With a still picture `skeleton` stays null, and
 * the methods for faces then change nothing. Effects are children of the figure's node and are
 * placed from its middle.
 */
#include "game/story/show_girl.h"

#include "game/data/table_meta_helper.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/skeleton_manager.h"
#include "game/text/texts.h"

#include <cmath>

static constexpr float LISTENING = 1.1f, SPEAKING = 1.3f;
static constexpr double GROWING = 0.4;
static constexpr float CALM = 0.5f;
// The folder of each effect, by the number that lines name it by.
static constexpr const char* MOODS[] = {"happy", "pudency", "discovery", "rave",  "exclaim", "sweat",
                                        "drool", "weep",    "anger",     "query", "silent"};
// Beside the head, on the side where the others stand.
static constexpr Vec2 MOOD_PLACE{130, 590};
// The upper edge of a still picture.
static constexpr float PICTURE_TOP = 690;
// And what leads from the head to it, seen from its middle.
static constexpr Vec2 THOUGHT_PLACE{-36, -90};

ShowGirl::ShowGirl(int character, int place) : character(character), place(place) {
    const Value row = TableMetaHelper::getRow(DIC_DUIBAINPC, character);
    if (row.has("half")) {
        figure = add<Sprite>("res/img/half/" + row["half"].text() + ".png");
        figure->setAnchor(0, 1);
        figure->setPosition(0, PICTURE_TOP);
        setSize(figure->getSize());
    } else {
        const std::string name = row["animition"].text();
        // The prefix of the animation's name decides which skins and which idle animation may be
        // used later.
        isOrdinary = name.starts_with("npc");
        auto figured = SkeletonManager::getSkeletonByName(name);
        figure = skeleton = figured.get();
        addChild(std::move(figured));
        // Measured before standAt() scales the figure, which multiplies it by the scale itself.
        headHeight = skeleton->getBonePosition("zhxd").y;
        idle();
        // Who never says a word only stands by.
        if (TableMetaHelper::getRow(DIC_DUIBAI, character, "roleId").isNothing())
            skeleton->play("npc_daiji", true);
    }
    standAt(LISTENING);
}

// --- Coming nearer

// Whoever grows does so around the head, which stays in sight. A still picture looks the same way everywhere.
void ShowGirl::standAt(float scale) {
    grown = scale;
    // The picture hangs by its upper left corner, so scaling leaves its upper edge at PICTURE_TOP.
    if (!skeleton) return figure->setScale(scale);
    // A negative width mirrors whoever stands on the left.
    figure->setScale(place == PLACE_LEFT ? -scale : scale, scale);
    // With a head height of 500 the feet are at 610 - 550 = 60 for a listener, and at 610 - 650 =
    // -40 for a speaker; the head is at 610 both times.
    figure->setPosition(0, HEAD - headHeight * scale);
}

void ShowGirl::growTo(float scale) {
    growing.stop();
    // Starts from the scale reached so far, so a change of speaker in the middle of growing makes
    // no jump. The easing goes a little beyond the goal before it settles.
    growing =
        run(eased(ease::backOut(), tween(GROWING, {}, [this, from = grown, scale](Node&, float progress) {
                      standAt(from + (scale - from) * progress);
                  })));
}

void ShowGirl::gray() {
    // Only the skin is put back; the animation that is playing goes on.
    if (!isOrdinary) dress("skin_zhengchang");
    growTo(LISTENING);
}

void ShowGirl::ungray() {
    idle();
    growTo(SPEAKING);
}

// --- Faces

void ShowGirl::dress(std::string_view skin) {
    if (skeleton) skeleton->setSkin(skin);
}

void ShowGirl::idle() {
    if (!skeleton) return;
    if (!isOrdinary) dress("skin_zhengchang");
    // Drops what a face has left to do at its end, or it would break into the new animation later.
    skeleton->onComplete = {};
    skeleton->setTimeScale(CALM);
    skeleton->play(isOrdinary ? "npc_daiji" : "anim_1", true);
}

void ShowGirl::showFace(const std::string& face) {
    if (!skeleton) return;
    const Value fields = splitText(face, ',');
    // The pose is reset before the new skin is put on, so nothing of the last face is left over.
    skeleton->setToSetupPose();
    dress(fields[0].view());
    skeleton->setTimeScale(1);
    skeleton->play(fields[1].view(), false);
    skeleton->onComplete = [this](const std::string&) {
        skeleton->onComplete = {};
        skeleton->setTimeScale(CALM);
        skeleton->play("anim_1", true);
    };
}

void ShowGirl::showAngerFace() {
    standAt(1);
    idle();
    // Comes after idle(), which puts the plain skin back on.
    if (!isOrdinary) dress("skin_shengqi");
}

void ShowGirl::showHurtFace() {
    idle();
    dress("skin_baoyi");
    if (!skeleton || !isOrdinary) return;
    // Ordinary people have no hurt animation here: the idle one just started is taken off again,
    // and they stand still.
    skeleton->clearTrack();
    skeleton->setToSetupPose();
}

void ShowGirl::showSmilingFace() {
    idle();
    dress(isOrdinary ? "default" : "skin_weixiao");
}

// --- Moods

void ShowGirl::hideDialogue() {
    if (moodMark) moodMark->remove();
    moodMark = {};
}

void ShowGirl::showMood(int mood, int from) {
    // Comes before the check of the number, so a mood of 0 only takes the old mark away.
    hideDialogue();
    if (mood < 1 || mood > static_cast<int>(std::size(MOODS))) return;
    const float side = from == PLACE_LEFT ? 1.f : -1.f;
    // Moods count from 1: 3 is MOODS[2], "discovery". For a speaker on the left the mark is 130 to
    // the right of the middle, for others 130 to the left.
    moodMark = addEffect(MOODS[mood - 1], {side * MOOD_PLACE.x, MOOD_PLACE.y});
    auto* thought = moodMark->add<Sprite>("#story/thought.png");
    thought->setFlipped(side < 0);
    const Size size = moodMark->getSize();
    // The offset is mirrored with the side, so the thought leads back towards the head.
    thought->setPosition(size.width / 2 + side * THOUGHT_PLACE.x, size.height / 2 + THOUGHT_PLACE.y);
}

// --- Acting

FrameAnimation* ShowGirl::addEffect(const char* name, Vec2 at, bool loop) {
    auto effect = EffectMgr::getEffect(name, loop);
    // `at` counts from the middle of the node: on a picture 400 wide, an x of 0 becomes 200.
    effect->setPosition(getSize().width / 2 + at.x, at.y);
    auto* shown = effect.get();
    addChild(std::move(effect), 1);
    return shown;
}

static void heartbeat(Node& effect) {
    // The effect loops, so it has to be taken away by hand, here after 1.7 seconds.
    effect.run(sequence(delay(1.2), fadeOut(0.5), removeSelf()));
}

// A cloud of dust that rolls to and fro between two who quarrel.
static void quarrel(Node& effect, float distance) {
    const Vec2 middle = effect.getPosition();
    const float reach = std::abs(distance) / 2;
    std::vector<Action> steps;
    // At a distance of 300 the cloud starts 300 from the middle and sways 150 to each side,
    // between 450 and 150. Six moves take 1.8 seconds, and it is gone after 2.
    for (int i = 0; i < 6; i++) steps.push_back(moveTo(0.3, middle + Vec2{i % 2 ? -reach : reach, 0}));
    effect.setScale(1.3f);
    effect.run(sequenceOf(std::move(steps)));
    effect.run(sequence(delay(1.5), fadeOut(0.5), removeSelf()));
}

void ShowGirl::showEffect(int effect, float distance) {
    switch (effect) {
    case 1:
        return heartbeat(*addEffect("xintiao", {0, HEAD - 230}, true));
    case 2:
        return quarrel(*addEffect("fight", {distance, 280}, true), distance);
    case 3: {
        struct Kiss {
            Vec2 at;
            float turn, scale;
        };
        static constexpr Kiss KISSES[] = {
            {{-40, 470}, 0, 1}, {{0, 570}, -20, 0.7f}, {{50, 500}, 30, 0.5f}, {{0, 400}, -40, 0.8f}};
        static constexpr double GONE = 1.5;
        double at = 0;
        for (const Kiss& kiss : KISSES) {
            // The table is static, so the reference to a kiss still holds when the delayed call
            // runs.
            run(sequence(delay(at), call([this, &kiss, at] {
                             auto* mark = addEffect("Kiss", kiss.at);
                             mark->setRotation(kiss.turn);
                             mark->setScale(kiss.scale);
                             // Kisses come at 0, 0.3, 0.6 and 0.9 seconds but go together at 1.5:
                             // the last one stays for 0.6.
                             mark->run(sequence(delay(GONE - at), removeSelf()));
                         })));
            at += 0.3;
        }
        return;
    }
    case 4: {
        auto* slap = addEffect("dalian", {0, HEAD - 60}, true);
        slap->setTimeScale(1.5f);
        slap->run(sequence(delay(0.8), fadeOut(0.5), removeSelf()));
        return;
    }
    default:
        return;
    }
}
