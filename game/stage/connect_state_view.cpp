/*
 * Shows a looping animation in the middle of the screen over a mask that can't be seen but takes
 * the touches. There is one sign at most: showing it again does nothing, and a single hide ends it
 * however often it was shown.
 */
#include "game/stage/connect_state_view.h"

#include "engine/engine.h"
#include "engine/motion/frame_animation.h"

ConnectStateView::ConnectStateView(Value config) : BaseView(moduleName, std::move(config)) {
    manners = {.opensSilently = true,
               .closesSilently = true,
               .keepsPictures = true,
               .staysAbove = true,
               .inBattle = true};
    Size screen = engine().stage.getSize();
    setSize(screen);
    auto* sign = add<FrameAnimation>("common/jiazai1");
    sign->setPosition(screen.width / 2, screen.height / 2);
    sign->play("jiazai1", true);
}

static Weak<ConnectStateView> sign;

void showConnectState() {
    // A sign already cleaned up counts as gone, even while something still holds it.
    if (sign && !sign->isCleanup) return;
    sign = createWithMask<ConnectStateView>({}, {.opacity = 0, .popup = true, .keepShown = true});
    // Rewards stay above as well, and may come later.
    constexpr int ABOVE_ALL = 100;
    // The order is set on the parent, the backdrop, since that is what lies among the other
    // windows.
    sign->getParent()->setOrder(ABOVE_ALL);
}

void hideConnectState() {
    if (sign && !sign->isCleanup) sign->close();
    sign = {};
}
