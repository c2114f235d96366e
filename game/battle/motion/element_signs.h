#pragma once

#include "engine/motion/frame_animation.h"
#include "game/battle/report.h"

// The signs of the five elements in the upper corners: that of the fighter who was last seen on each side.
class ElementSigns : public Node {
public:
    explicit ElementSigns(Size size);

    // Shows a fighter's element at his side. A sign that is there already goes on; a new one slides in if it
    // is told to. Who has struck with his element has a sign that glows.
    void show(const Fighter& fighter, bool hasStruck, bool slides);
    void hide(Camp camp);
    // Flares up, and glows from then on.
    void burst(Camp camp);
    // Darkens the whole field but the sign of that side, until it is light again.
    void darken(Camp butFor, double seconds);
    void lighten(double seconds);
    // Where the sign of a side stands.
    Vec2 getPlace(Camp camp) const;

private:
    struct Sign {
        FrameAnimation* animation = nullptr;
        int element = 0;
    };
    ByCamp<Sign> signs;
    Weak<Node> dark;
};
