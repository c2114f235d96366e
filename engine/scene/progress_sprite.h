#pragma once

#include "engine/scene/sprite.h"

// A picture that shows only as much of itself as has been reached: a bar that fills from one side, or a disc
// that fills around its centre from the top.
class ProgressSprite : public Sprite {
public:
    enum class Fill { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };
    explicit ProgressSprite(std::string_view picture, Fill fill = Fill::FromLeft)
        : Sprite(picture), fill(fill) {}
    explicit ProgressSprite(Frame frame, Fill fill = Fill::FromLeft) : Sprite(std::move(frame)), fill(fill) {}

    // From 0 to 100; what lies beyond counts as the end.
    void setPercent(float to);
    float getPercent() const { return percent; }

protected:
    void draw(Renderer& renderer) override;

private:
    void drawDisc(Renderer& renderer, float part) const;

    Fill fill;
    float percent = 100;
};
