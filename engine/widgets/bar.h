#pragma once

#include "engine/widgets/widget.h"

// A track that fills from the left: experience, health, how much is loaded.
class Bar : public Widget {
public:
    explicit Bar(std::string_view track = {}, std::string_view filling = {}, float inset = 0);

    // The inset is the rim of the track that the filling leaves free.
    void setFilling(std::string_view picture, float newInset = 0);
    // From 0 to 100; what lies beyond counts as the end.
    void setPercent(float to);
    float getPercent() const { return percent; }
    void setSize(Size to) override;

protected:
    float getInset() const { return inset; }
    virtual void arrange();

private:
    NineSlice* filling;
    Frame whole;
    float inset = 0, percent = 0;
};

// A bar that the player sets by its knob, or by a touch anywhere on it.
class Slider : public Bar {
public:
    explicit Slider(std::string_view track = {}, std::string_view filling = {}, std::string_view knob = {},
                    float inset = 0);

    void setKnob(std::string_view picture);
    // Called while the player drags.
    void setChangeHandler(std::function<void(float percent)> handler) { changed = std::move(handler); }

protected:
    void arrange() override;
    // The knob is larger than the track.
    bool isHit(Vec2 point) const override { return containsPoint(point) || knob->containsPoint(point); }
    void onTouch(const Touch& touch, bool isOver) override;

private:
    Sprite* knob;
    std::function<void(float)> changed;
};
