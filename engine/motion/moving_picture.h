#pragma once

#include "engine/scene/drawable.h"

// A node whose picture moves by itself. stopActions() ends what is done with the node, never this movement;
// pause() holds both.
class MovingPicture : public Drawable {
public:
    // 2 moves twice as fast, 0 stands still.
    void setTimeScale(float factor) { timeScale = factor; }
    float getTimeScale() const { return timeScale; }

protected:
    void onEnter() override;
    // Time passes while the node is on the stage.
    virtual void advance(double seconds) = 0;

private:
    std::shared_ptr<RunningActions> clock;
    float timeScale = 1;
};
