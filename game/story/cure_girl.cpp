/*
 * Runs a small game of tapping: the two buttons take turns, each press adds A_PRESS, and a timer
 * takes 1 away every 0.1 seconds, down to 0 at the least. Both paths change value and then call
 * show, which sets the bar, buttons and hand from it. A win stops the timer and calls onWon.
 */
#include "game/story/cure_girl.h"

#include "engine/widgets/bar.h"
#include "game/common/typewriter.h"
#include "game/stage/effect_mgr.h"

#include <algorithm>

static constexpr int FULL = 100, A_PRESS = 20;

CureGirl::CureGirl(Size room) : Cell("storyCureGirl", room) {
    auto finger = EffectMgr::getEffect("effect_juqingwenzi", true);
    // Taken before finger is moved away into the widget.
    hand = finger.get();
    getWidget("buttons").addChild(std::move(finger), 1);
    getWidget("qipao").setOpacity(0);
    for (const char* button : {"leftBtn", "rightBtn"}) setHandle(button, [this] { press(); });
    sinking = every(0.1, [this] {
        value = std::max(0, value - 1);
        show();
    });
    show();
    setOpacity(0);
    run(fadeIn(0.5));
}

void CureGirl::show() {
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(value));
    setText("barLabel", std::to_string(value) + "/100");
    // Exactly 100 is no win yet: five quick presses from 0 reach it, and a sixth gives 120.
    const bool isWon = value > FULL;
    setVisible("leftBtn", isLeft && !isWon);
    setVisible("rightBtn", !isLeft && !isWon);
    setVisible("hint", !isWon);
    hand->setVisible(!isWon);
    const Widget& button = getWidget(isLeft ? "leftBtn" : "rightBtn");
    hand->setPosition(button.getPosition() + Vec2{24, -34});
}

void CureGirl::press() {
    value += A_PRESS;
    isLeft = !isLeft;
    show();
    if (value <= FULL) return;
    sinking.stop();
    onWon();
}

void CureGirl::speak(std::function<void()> spoken) {
    getWidget("qipao").run(fadeIn(0.2));
    model<Typewriter>().showContentController(getWidget<Text>("qipaoLabel"), "谢谢你治愈了我!",
                                              Typewriter::PLAIN, std::move(spoken));
}

void CureGirl::exit() {
    run(sequence(fadeOut(0.5), removeSelf()));
}
