/*
 * Shows a companion in her home, makes her speak in timed lines and dresses her. findTheDialogData
 * picks a group of lines, showContent says them one by one on a timer, and each line may bring a
 * face and a sound. The flag speaking keeps taps away until a short rest after the last line. All
 * looks go through pose, which puts the costume's slots over the skin again each time, so a
 * costume outlasts changes of face.
 */
#include "game/harem/home/companion.h"

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/skeleton_manager.h"
#include "game/text/texts.h"

static constexpr const char *PLAIN = "skin_zhengchang", *FESTIVE = "skin_jieri", *IDLE = "anim_1";
static constexpr float CALM = 0.5f;
// Where the top of her head is, above the place where she stands.
static constexpr float HEAD = 600;
// Seconds between two lines, and the rest after the last bubble before a tap counts again.
static constexpr double LINE_EVERY = 2.5, QUIET = 1;

Companion::Companion(Value row, Widget& bubble, RichTextEX& words, bool isGuest)
    : row(std::move(row)), isGuest(isGuest), bubble(bubble), words(words) {
    // Needs the member, as the parameter of the same name has been moved from.
    auto made = SkeletonManager::getSkeletonByName(this->row["animition"].text());
    figure = made.get();
    addChild(std::move(made));
    figure->setTimeScale(CALM);
    idle();
    figure->setPosition(0, HEAD - figure->getBonePosition("zhxd").y);
    // A face lasts for one round of its movement.
    figure->onComplete = [this](const std::string& played) {
        // Put off a moment, so that the animation isn't changed inside the skeleton's own
        // callback. The idle loop needs no restart.
        if (played != IDLE) after(0.01, [this] { idle(); });
    };
}

void Companion::onCleanup() {
    Node::onCleanup();
    // Sounds are unloaded here, not after each line, because one may still be playing.
    for (const std::string& sound : soundFiles) engine().audio->unload(sound);
}

// --- What she says

// Groups of lines, each a list, that she knows for a situation at some level up to this one.
static Value groupsOf(int girl, int situation, int level, bool isGuest) {
    // A guest's lines don't depend on the level: ENTERING is type 23 here, and 13 for the player's
    // own.
    if (isGuest) return TableMetaHelper::getHaremDuiBaiByType(girl, 20 + situation);
    std::vector<Value> levels;
    for (int i = 1; i <= level; i++) {
        // Who is only touched says whatever comes to her mind.
        const Value groups = situation == Companion::TAPPED
                                 ? TableMetaHelper::getHaremDuiBai(girl, i)
                                 : TableMetaHelper::getHaremDuiBaiType(girl, i, 10 + situation);
        if (!groups.empty()) levels.push_back(groups);
    }
    if (levels.empty()) return {};
    // Each level that has lines is equally likely, however many groups it holds.
    return levels[static_cast<size_t>(randomWhole(0, static_cast<int>(levels.size()) - 1))];
}

bool Companion::findTheDialogData(Situation situation, int level) {
    const Value groups = groupsOf(row["id"].integer(), situation, level, isGuest);
    const int count = static_cast<int>(groups.size());
    if (!count) return false;
    int chosen = 1;
    // Avoids the number said last: of three groups after number 2, it is 1 or 3. A single group
    // must skip the loop, which would never end if its number were the last one.
    if (count > 1) do
            chosen = randomWhole(1, count);
        while (chosen == curNum);
    curNum = chosen;
    const auto said = groups[chosen - 1].items();
    showContent({said.begin(), said.end()});
    return true;
}

void Companion::touch(int level) {
    if (speaking || randomWhole(0, 1) == 0) return;
    // Stays false when she has nothing to say, so that the next tap can try again.
    speaking = findTheDialogData(TAPPED, level);
}

// One that begins while another is being said goes on at its beat.
void Companion::showContent(std::vector<Value> newLines) {
    // Needs at least one line, since the first is said at once.
    lines = std::move(newLines);
    dialogNum = 0;
    // The rest after earlier words would otherwise clear speaking in the middle of these.
    resting.stop();
    girlSpeakOneDialog();
    if (talking.isRunning()) return;
    // Two lines come at 0 and 2.5 seconds; the bubble goes at 5, and she can be tapped again at 6.
    talking = every(LINE_EVERY, [this] {
        if (dialogNum < lines.size()) return girlSpeakOneDialog();
        talking.stop();
        bubble.setVisible(false);
        resting = after(QUIET, [this] { speaking = false; });
    });
}

void Companion::girlSpeakOneDialog() {
    const Value& line = lines[dialogNum++];
    bubble.setVisible(true);
    model<Typewriter>().showRichTextContent(words, line["content"].text(), "12100f");
    // A line without a face leaves the one she has.
    if (const std::string face = line["skin"].text(); !face.empty()) showFace(face);
    if (const std::string sound = line["sound"].text(); !sound.empty()) {
        soundFiles.push_back("res/sound/story/" + sound);
        engine().audio->playSound(soundFiles.back());
    }
}

void Companion::fallSilent() {
    // In the rest after the last line the words are done, so just the timer and the flag are left
    // to reset.
    if (talking.isRunning()) {
        talking.stop();
        model<Typewriter>().clean();
        idle();
    }
    resting.stop();
    bubble.setVisible(false);
    speaking = false;
}

// --- How she looks

void Companion::pose(std::string_view skin, const std::string& animation) {
    // The order matters: the setup pose undoes earlier slots, then comes the skin, and the
    // costume's slots go over it. An empty skin keeps the present one.
    figure->setToSetupPose();
    if (!skin.empty()) figure->setSkin(skin);
    for (const std::string& slot : costumeSlots) figure->dressSlot(slot, costume);
    figure->play(animation, true);
}

void Companion::idle() {
    pose(PLAIN, IDLE);
}

// "anim_3", or "skin_kaixin,anim_3".
void Companion::showFace(const std::string& face) {
    const Value fields = splitText(face, ',');
    if (fields.size() > 1)
        pose(fields[0].view(), fields[1].text());
    else
        pose({}, face);
}

void Companion::changeCloth(const Value& task) {
    // A request without both fields brings no clothes, and she keeps what she wears.
    if (!task.has("skin") || !task.has("skinSlot")) return;
    costume = task["skin"].text();
    costumeSlots.clear();
    for (const Value& slot : splitText(task["skinSlot"], ':').items()) costumeSlots.push_back(slot.text());
    idle();
}

void Companion::dressUp() {
    costume = FESTIVE;
    costumeSlots = {"train", "skirt", "chest", "far", "farhand", "near", "nearhand", "thing"};
    pose(row["miniGameSkin"].view(), IDLE);
}

void Companion::dressPlain() {
    // With no slots listed, pose doesn't use the costume's name, so it may stay.
    costumeSlots.clear();
    idle();
}
