#pragma once

#include "engine/scene/drawable.h"

#include <vector>

// Points of light that come and go by themselves, as on water. They stay on all the time and cost one batch.
class Glints : public Drawable {
public:
    struct Glint {
        Vec2 at;
        Size size;
        // When in its round it begins, from 0 to 1, and how long a round takes.
        float phase = 0, seconds = 3;
    };
    Glints(std::string_view picture, std::vector<Glint> glints);

protected:
    void draw(Renderer& renderer) override;

private:
    Frame picture;
    std::vector<Glint> glints;
    double passed = 0;
};
