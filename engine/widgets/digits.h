#pragma once

#include "engine/widgets/widget.h"

// A number in drawn digits, cut from a picture that holds 0 to 9 side by side.
class Digits : public Widget {
public:
    explicit Digits(std::string_view strip);

    // Characters that are no digits leave their place empty. The gap between digits may be below 0.
    void setNumber(std::string_view digits, float gap = 0);
    void setText(std::string_view digits) override { setNumber(digits, gap); }
    const std::string& getNumber() const { return number; }

protected:
    void draw(Renderer& renderer) override;

private:
    std::vector<Frame> glyphs;
    std::string number;
    float gap = 0;
};
