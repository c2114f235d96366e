#pragma once

#include "engine/scene/sprite.h"

// A picture that stretches to any size while its borders keep theirs: windows, buttons, bars. The borders
// come with the picture, or are given.
class NineSlice : public Sprite {
public:
    using Sprite::Sprite;
    NineSlice(std::string_view picture, Size size) : Sprite(picture) { setSize(size); }

    // Replaces the picture's own borders until the next picture.
    void setBorders(Frame::Borders borders) { frame.borders = borders; }
    // Keeps the size that the node has, except for the first picture.
    void setFrame(Frame to) override;

protected:
    void draw(Renderer& renderer) override;
};
