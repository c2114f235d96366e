#pragma once

#include "engine/scene/drawable.h"

// Shows one picture: a file ("res/img/sun.png") or a frame of a loaded sheet ("#common/star.png"). Takes the
// picture's size and stands by its centre; another size stretches the picture.
class Sprite : public Drawable {
public:
    Sprite() { setAnchor(0.5f, 0.5f); }
    explicit Sprite(std::string_view picture) : Sprite() { setPicture(picture); }
    explicit Sprite(Frame frame) : Sprite() { setFrame(std::move(frame)); }

    // Shows another picture, and takes its size.
    void setPicture(std::string_view name);
    virtual void setFrame(Frame to);
    const Frame& getFrame() const { return frame; }
    // Mirrors the picture, but not the children.
    void setFlipped(bool sideways, bool upsideDown = false);

protected:
    void draw(Renderer& renderer) override;
    // The stretch of the texture to show, mirrored if it has to be.
    Rect shownRect() const;

    Frame frame;

private:
    bool flippedX = false, flippedY = false;
};
