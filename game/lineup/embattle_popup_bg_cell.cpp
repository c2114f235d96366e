/*
 * Draws one place of the board in one of two forms, fixed when it is built. An open place has a
 * hidden glow that updateState turns on and off; a closed one has a picture with its level, which
 * updateResetLockShow redraws. Each of the two methods ignores the other form, so a caller may run
 * through all cells without asking.
 */
#include "game/lineup/embattle_popup_bg_cell.h"

#include "game/stage/digit_pictures.h"

static constexpr float CENTRE = EmbattlePopupBgCell::SIDE / 2, GLOW = 133, SWELL = 1.25f, QUIET = 90;

EmbattlePopupBgCell::EmbattlePopupBgCell(const LineUpRules::Place& place, std::function<void(int)> tapped)
    : place(place) {
    setSize({SIDE, SIDE});
    setAnchor(0.5f, 0.5f);
    picture = add<Sprite>();
    picture->setPosition(CENTRE, CENTRE);
    if (place.isOpen) {
        picture->setPicture("res/img/battlecommon/buzhen-guang1.png");
        picture->setSize({GLOW, GLOW});
        picture->setVisible(false);
        // An open place is finished here and doesn't listen to touches.
        return;
    }
    showLevel();
    listenToTouches({.began = [this](const Touch& touch) { return containsPoint(touch.point); },
                     .ended =
                         [this, tapped = std::move(tapped)](const Touch& touch) {
                             // A second tap reports 0, which the board's speakUp matches to no
                             // place, so the cell falls quiet again.
                             if (containsPoint(touch.point)) tapped(isLoud ? 0 : this->place.location);
                         },
                     .swallow = false});
}

void EmbattlePopupBgCell::updateState(bool isShow) {
    // The board calls this at each movement of the finger; without the comparison the swelling
    // would start afresh every time.
    if (!place.isOpen || isShow == isGlowing) return;
    isGlowing = isShow;
    picture->setVisible(isShow);
    picture->stopActions();
    // The swelling may have been stopped halfway, so the size is set back.
    picture->setScale(1);
    if (isShow) picture->run(forever(sequence(scaleTo(1, SWELL), scaleTo(1, 1))));
}

void EmbattlePopupBgCell::updateResetLockShow(bool isShow) {
    if (place.isOpen || isShow == isLoud) return;
    isLoud = isShow;
    showLevel();
}

void EmbattlePopupBgCell::showLevel() {
    picture->setPicture(isLoud ? "res/img/battlecommon/buzhen-tu-jiesuo2.png"
                               : "res/img/battlecommon/buzhen-tu-jiesuo1.png");
    picture->setSize({SIDE, SIDE});
    picture->setOpacity(isLoud ? 255 : QUIET);
    if (digits) digits->remove();
    digits = addChild(getFontNum(isLoud ? "res/ui/common/number/buzhen-shuzi-da.png"
                                        : "res/ui/common/number/buzhen-shuzi-xiao.png",
                                 place.openLV));
    digits->setAnchor(0.5f, 0.5f);
    digits->setPosition(CENTRE, CENTRE);
}
