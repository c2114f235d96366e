/*
 * Darkens the screen, types a line in its middle and, once that is written, shows a blinking hint.
 * From then on it waits for finish(), which comes from outside or, with autoplay on, from its own
 * timer. The text and the black fade together, and the callback comes last.
 */
#include "game/story/scene_dialog.h"

#include "engine/scene/color_layer.h"
#include "game/common/typewriter.h"
#include "game/story/model_story.h"

static constexpr double DARKENING = 1, BRIGHTENING = 0.3;

SceneDialog::SceneDialog(const StoryLine& line, Size room, std::function<void()> closed)
    : black(add<ColorLayer>(Color{0, 0, 0, 255}, room)), closed(std::move(closed)) {
    setSize(room);
    TextStyle style = Text::PLAIN;
    style.size = 40;
    style.lineSpace = 12;
    style.align = TextStyle::Align::Left;
    label = add<Text>("", style);
    label->setSize({600, 200});
    label->setAnchor(0.5f, 0.5f);
    label->setPosition(room.width / 2, room.height / 2);

    black->setOpacity(0);
    // Until the black is full, `opened` stays false, so a finish() during the darkening does
    // nothing.
    black->run(sequence(fadeIn(DARKENING), call([this, content = line.contentWithName()] {
                            opened = true;
                            model<Typewriter>().showContentController(*label, content, Typewriter::PLAIN,
                                                                      [this] { showWayOn(); });
                        })));
}

void SceneDialog::showWayOn() {
    TextStyle style = Text::PLAIN;
    style.size = 22;
    auto* hint = label->add<Text>("点击继续", style);
    hint->setPosition(label->getSize().width / 2, -40);
    hint->setOpacity(0);
    hint->run(forever(sequence(fadeTo(0.8, 160), fadeTo(0.8, 40))));
    if (model<ModelStory>().autoPlay) after(ModelStory::READING, [this] { finish(); });
}

void SceneDialog::finish() {
    // The flag is taken back at once: a tap and the autoplay timer may both come here, but
    // `closed` runs once.
    if (!std::exchange(opened, false)) return;
    label->removeChildren();
    label->run(fadeOut(BRIGHTENING));
    black->run(sequence(fadeOut(BRIGHTENING), call(closed)));
}
