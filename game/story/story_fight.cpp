/*
 * Fills in the encounter, plays its opening and passes the buttons on through callbacks that the
 * owner sets after construction. upperStrip() stands apart and only builds a node.
 */
#include "game/story/story_fight.h"

#include "engine/scene/nine_slice.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"

StoryFight::StoryFight(const std::string& name, const std::string& content, Size room, Exit exit)
    : Cell("storyFight", room) {
    setText("labelName", name);
    setText("labelContent", content);
    setVisible("btnExit", exit == Exit::Yes);
    getLayout().play("open");
    after(0.5, [this] {
        auto words = EffectMgr::getEffect("combat");
        words->run(sequence(delay(0.9), fadeOut(0.4), removeSelf()));
        getWidget("words").addChild(std::move(words));
    });
    after(0.75, [this] {
        // onCollision may stay unset; onChallenge and onExit must be set before the player can
        // tap.
        if (onCollision) onCollision();
    });
    getWidget("btnChallenge").run(forever(sequence(scaleTo(0.6, 1.06f), scaleTo(0.6, 1))));
    setHandle("btnChallenge", [this] {
        // Disabled before the call, so one offer gives one challenge until offerAgain().
        display::setBtnEnabled(getWidget("btnChallenge"), false);
        onChallenge();
    });
    setHandle("btnExit", [this] { onExit(); });
}

std::shared_ptr<Node> upperStrip(Size room) {
    constexpr float HEIGHT = 88;
    auto strip = std::make_shared<NineSlice>("#common/strip_gold.png", Size{room.width, HEIGHT});
    strip->setPosition(room.width / 2, room.height - HEIGHT / 2);
    strip->setScale(1, -1);
    // It starts out invisible, and whoever adds it has to run the fade.
    strip->setOpacity(0);
    return strip;
}

void StoryFight::offerAgain() {
    display::setBtnEnabled(getWidget("btnChallenge"), true);
}
