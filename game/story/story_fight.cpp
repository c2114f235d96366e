#include "game/story/story_fight.h"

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
        if (onCollision) onCollision();
    });
    getWidget("btnChallenge").run(forever(sequence(scaleTo(0.6, 1.06f), scaleTo(0.6, 1))));
    setHandle("btnChallenge", [this] {
        display::setBtnEnabled(getWidget("btnChallenge"), false);
        onChallenge();
    });
    setHandle("btnExit", [this] { onExit(); });
}

void StoryFight::offerAgain() {
    display::setBtnEnabled(getWidget("btnChallenge"), true);
}
