#pragma once

#include "engine/scene/nine_slice.h"

#include <string_view>

// A node that answers touches: the base of every widget. By itself it is a plain panel, or a picture that
// stretches. A touch must begin where the widget can be seen, and one that is let go outside counts as
// cancelled.
class Widget : public NineSlice {
public:
    // "#common/star.png" is a frame of a loaded sheet, anything else a file; "" shows nothing.
    explicit Widget(std::string_view picture = {});

    // A widget that was given a size keeps it, whatever it shows; others take their picture's.
    void setSize(Size to) override;
    void setFrame(Frame to) override;
    // Shows every picture whole and in its own shape, in the middle, where this widget has another.
    void keepShapes() { keepsShapes = true; }
    // Shows that text. A widget that has no place for one, as this has none, fails with an Error.
    virtual void setText(std::string_view to);

    // What happens during a touch; those left out do nothing.
    struct TouchHandlers {
        std::function<void()> ended = {}, began = {}, moved = {}, cancelled = {};
    };
    // Replaces all earlier handlers.
    void setTouchHandlers(TouchHandlers newHandlers);

    // Whether this widget itself answers touches; its children decide for themselves. As long as nobody says,
    // one that has handlers does. One that is switched off rests: it does nothing, and what lies below it
    // doesn't hear of its touches all the same.
    bool isTouchEnabled() const {
        return answers == Answers::Always || (answers == Answers::WithHandlers && hasHandlers);
    }
    void setTouchEnabled(bool on);
    // Who taps a widget that rests has to pause before it answers him. Not here: whoever taps this one
    // quickly means each of his taps, as on a button that raises something step by step.
    void countEachTap();
    // Touches go past this widget, as if it were only painted there.
    void letTouchesPast();
    // Whether a touch that this widget takes is kept from those below it, as it is at first.
    void setSwallowTouches(bool on);

protected:
    void draw(Renderer& renderer) override;
    // Whether a touch there is meant for this widget.
    virtual bool isHit(Vec2 screenPoint) const { return containsPoint(screenPoint); }
    // The finger came down on this widget, or moved, and is over it or not.
    virtual void onTouch(const Touch&, bool) {}
    // The finger went up inside, just before the handler hears of it.
    virtual void onTap() {}
    // The touch is over, however it ended.
    virtual void onTouchOver() {}

private:
    void listen();
    TouchListener* makeListener();
    void notify(std::function<void()> TouchHandlers::*phase);

    TouchHandlers handlers;
    enum class Answers { WithHandlers, Always, Rests, Never } answers = Answers::WithHandlers;
    bool hasHandlers = false;
    bool swallow = true;
    bool hasOwnSize = false, keepsShapes = false;
    // It rested when the touch under way began.
    bool wasResting = false;
    TouchListener* listener = nullptr;
};
