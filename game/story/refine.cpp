/*
 * Follows a touch with a straight line on one polygon and keeps finished lines on another. The
 * first is wiped at each move and at the end of the touch, the second is never wiped, so kept
 * lines add up.
 */
#include "game/story/refine.h"

static constexpr Size SCREEN{1080, 720};
static constexpr float PEN = 3;
static constexpr Color LIGHT_BLUE{128, 128, 255};

Refine::Refine() : Cell("storyRefine", SCREEN), drawn(add<Polygon>()), kept(add<Polygon>()) {
    drawn->setSize(SCREEN);
    const auto draw = [this](Polygon& on, const Touch& touch) {
        on.line(drawn->fromScreen(touch.start), drawn->fromScreen(touch.point), PEN, LIGHT_BLUE);
    };
    drawn->listenToTouches({.began = [](const Touch&) { return true; },
                            .moved =
                                [this, draw](const Touch& touch) {
                                    drawn->clear();
                                    draw(*drawn, touch);
                                },
                            .ended =
                                [this, draw](const Touch& touch) {
                                    drawn->clear();
                                    // Only the end point is tested; where the line began or what
                                    // it crossed doesn't matter.
                                    if (getWidget("bottle1").containsPoint(touch.point)) draw(*kept, touch);
                                },
                            .cancelled = [this](const Touch&) { drawn->clear(); }});
}
