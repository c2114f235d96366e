/*
 * Stages a meeting as layers over the whole room, from the back to the front: darkness, a red
 * frame, the strip, the figure, and the prompt with his words. The prompt reports the challenge to
 * the caller, who decides when it is offered again.
 */
#include "game/exploration/encounter.h"

#include "engine/scene/color_layer.h"
#include "engine/scene/nine_slice.h"
#include "game/common/jolt.h"
#include "game/common/skeleton_animation.h"
#include "game/story/story_fight.h"

static constexpr uint8_t DARKNESS = 220;
// Where the top of his head comes to rest, below the screen's upper edge.
static constexpr float HEAD = 70;

Encounter::Encounter(const Value& foe, const std::string& words, Size room,
                     std::function<void()> onChallenge) {
    setSize(room);
    add<ColorLayer>(Color{0, 0, 0, DARKNESS}, room);
    auto* warning = add<NineSlice>("#story/duibaidaozhando_xueguang.png", room);
    warning->setPosition(room.width / 2, room.height / 2);
    warning->setOpacity(0);
    warning->run(fadeIn(0.1));
    addChild(upperStrip(room))->run(fadeIn(0.4));

    auto* figure = add<SkeletonAnimation>(foe);
    figure->setAnimation();
    figure->setPosition(room.width + 300, room.height + 300);
    // He waits beyond the upper right corner for 1.1 seconds and flies in within 0.2. The jolt
    // stands last in the sequence, so it comes when he arrives.
    figure->run(sequence(delay(1.1), moveTo(0.2, {room.width / 2, room.height - HEAD}),
                         call([this] { jolt(*this); })));

    prompt = add<StoryFight>(foe["name"].text(), words, room, StoryFight::Exit::No);
    prompt->onCollision = [this] { shake(*this); };
    prompt->onChallenge = std::move(onChallenge);
}

void Encounter::offerAgain() {
    prompt->offerAgain();
}
