#include "game/common/jolt.h"

#include "engine/scene/actions.h"

#include <algorithm>

namespace {

// A view that moves that far and still covers the screen: it is a little larger meanwhile.
struct Covering {
    Covering(const Node& view, float way) : home(view.getPosition()) {
        const Size size = view.getSize();
        const float shorter = std::min(size.width, size.height);
        if (shorter <= 0) return;
        scale = 1 + 2 * way / shorter;
        const Vec2 anchor = view.getAnchor();
        place = home + Vec2{(anchor.x - 0.5f) * size.width, (anchor.y - 0.5f) * size.height} * (scale - 1);
    }
    // Where it stands as it was, and grown around its middle.
    Vec2 home, place = home;
    float scale = 1;
};

} // namespace

void jolt(Node& view) {
    constexpr double STEP = 0.08;
    const Covering covering(view, 20);
    std::vector<Action> steps;
    for (float by : {15, -20, 9, -8, 7})
        steps.push_back(together(moveTo(STEP, covering.place + Vec2{0, by}), scaleTo(STEP, covering.scale)));
    steps.push_back(together(moveTo(STEP, covering.home), scaleTo(STEP, 1)));
    view.run(sequenceOf(std::move(steps)));
}

void shake(Node& view) {
    const Covering covering(view, 10);
    view.setScale(covering.scale);
    ActionHandle shaking = view.eachFrame([&view, covering, left = true](double) mutable {
        view.setPosition(covering.place + (left ? Vec2{-10, -10} : Vec2{10, 10}));
        left = !left;
    });
    view.after(0.2, [&view, covering, shaking]() mutable {
        shaking.stop();
        view.setScale(1);
        view.setPosition(covering.home);
    });
}
