#include "game/common/jolt.h"

#include "engine/scene/actions.h"

void jolt(Node& view) {
    std::vector<Action> steps;
    for (float by : {15, -20, 9, -8, 7, 0}) steps.push_back(moveTo(0.08, view.getPosition() + Vec2{0, by}));
    view.run(sequenceOf(std::move(steps)));
}

void shake(Node& view) {
    const Vec2 home = view.getPosition();
    ActionHandle shaking = view.eachFrame([&view, home, left = true](double) mutable {
        view.setPosition(home + (left ? Vec2{-10, -10} : Vec2{10, 10}));
        left = !left;
    });
    view.after(0.2, [&view, home, shaking]() mutable {
        shaking.stop();
        view.setPosition(home);
    });
}
