/*
 * Keeps the stack of scenes, leads from one to the next, and drives actions and drawing for the
 * topmost. replace(), push() and pop() each finish a running change, leave the outgoing scene or
 * null in the last place of the list, and hand over to changeTo(), which swaps in the new one.
 * From then on the change lives beside the list until its time is up. Scenes that leave are
 * buried, not dropped at once, because their own code may still be running; the next advance()
 * lets them go.
 */
#include "engine/scene/stage.h"

#include "engine/base/error.h"
#include "engine/draw/renderer.h"
#include "engine/engine.h"

#include <algorithm>

// A change of scenes that takes a while: both are on stage until it ends.
struct Stage::Change {
    std::shared_ptr<Scene> from, to;
    Transition transition;
    // True when the old scene is gone for good and gets cleaned up; false after a push, where it
    // stays covered in the list.
    bool fromIsOver;
    double passed = 0;
};

Scene::Scene() {
    // Read once at creation, so the stage needs its screen set before a scene is made.
    setSize(engine().stage.getSize());
}

// Defined here, where Change is a complete type, as the owning pointer to it requires.
Stage::Stage() = default;
Stage::~Stage() = default;

void Stage::setScreen(Size pixels, Size design) {
    // Screens that are narrower than the design fit its width, all others its height.
    bool fitWidth = pixels.width / pixels.height < design.width / design.height;
    // A design of 1000 x 600 on 800 x 600 pixels fits the width: the scale is 1.25, the size 1000
    // x 750 and `open` 1000 x 600.
    float scale = fitWidth ? design.width / pixels.width : design.height / pixels.height;
    size = {pixels.width * scale, pixels.height * scale};
    open = {size.width, std::min(size.height, design.height)};
    place = {0, 0, pixels.width, pixels.height};
}

void Stage::fitInto(Size pixels) {
    place = fitted(size, pixels);
    if (writer) writer->moved();
}

// --- Scenes

Scene* Stage::getScene() const {
    return scenes.empty() ? nullptr : scenes.back().get();
}

void Stage::replace(std::shared_ptr<Scene> scene, Transition transition) {
    finishChange();
    std::shared_ptr<Scene> old;
    if (!scenes.empty()) {
        old = std::move(scenes.back());
        scenes.pop_back();
    }
    // Goes back in as the placeholder that changeTo() swaps out; on an empty stage it is null.
    scenes.push_back(old);
    changeTo(std::move(scene), transition, true);
}

void Stage::push(std::shared_ptr<Scene> scene, Transition transition) {
    finishChange();
    // Doubles the top, so that one entry stays covered while the other is swapped: A becomes A, A
    // and then A, B.
    scenes.push_back(scenes.empty() ? nullptr : scenes.back());
    changeTo(std::move(scene), transition, false);
}

void Stage::pop(Transition transition) {
    finishChange();
    if (scenes.size() < 2) throw Error("there is no covered scene to go back to");
    auto below = scenes[scenes.size() - 2];
    // Takes out the covered entry, leaving the current scene last: A, B becomes B, and changeTo()
    // turns that into A.
    scenes.erase(scenes.end() - 2);
    changeTo(std::move(below), transition, true);
}

// The last place of the list still holds the old scene, or nothing, and takes the next.
void Stage::changeTo(std::shared_ptr<Scene> next, Transition transition, bool oldIsOver) {
    touchCancelled();
    auto old = std::exchange(scenes.back(), next);
    // Must stand before the scenes' own code runs, since that may ask for another change, which
    // has to finish this one first.
    change = std::make_unique<Change>(Change{old, next, transition, oldIsOver});
    if (old) guarded("leaving a scene", [&] { old->onExitTransitionStart(); });
    bool atOnce = transition.kind == Transition::Kind::None || !old;
    // Without a transition the old scene goes before the new one comes.
    if (atOnce && old) old->exit();
    next->enter();
    // Entering may itself have led to yet another scene.
    if (atOnce && change && change->to == next) finishChange();
}

void Stage::finishChange() {
    if (!change) return;
    // Taken out first, so that a scene asking for another change from here finds none running and
    // does not finish this one twice.
    auto done = std::move(change);
    if (done->from) {
        done->from->exit();
        if (done->fromIsOver) done->from->cleanUp();
        bury(done->from);
    }
    guarded("entering a scene", [&] { done->to->onEnterTransitionFinish(); });
}

void Stage::clear() {
    finishChange();
    while (!scenes.empty()) {
        auto scene = std::move(scenes.back());
        scenes.pop_back();
        scene->exit();
        scene->cleanUp();
        bury(std::move(scene));
    }
}

// --- Time

void Stage::bury(std::shared_ptr<Node> node) {
    buried.push_back(std::move(node));
}

void Stage::forgetBuried() {
    // What ends now may bury others.
    while (!buried.empty()) std::exchange(buried, {}).clear();
}

void Stage::animate(const std::shared_ptr<RunningActions>& actions) {
    // The flag keeps a set of actions from being listed, and so advanced, twice a frame.
    if (!std::exchange(actions->onStage, true)) moving.push_back(actions);
}

void Stage::advance(double seconds) {
    // Nothing of the frame before is still being called.
    forgetBuried();
    passed += seconds;

    // The count is fixed beforehand and places go by index, because an action may start others and
    // make the list grow. Newcomers wait for the next frame. The time scale applies to actions,
    // not to `passed` or transitions.
    for (size_t i = 0, count = moving.size(); i < count; i++)
        if (auto actions = moving[i].lock()) actions->advance(seconds * timeScale);
    std::erase_if(moving, [](auto& known) {
        auto actions = known.lock();
        // Clearing the flag along with the entry lets animate() list the same actions again later.
        if (actions) actions->onStage = !actions->empty();
        return !actions || actions->empty();
    });

    if (change && (change->passed += seconds) >= change->transition.seconds) finishChange();
}

// --- Drawing

void Stage::draw(Renderer& renderer) {
    if (!change) {
        if (Scene* scene = getScene()) scene->visit(renderer, {}, {}, 255);
        return;
    }
    auto t = static_cast<float>(change->passed / change->transition.seconds);
    auto at = [&](float x) { return Transform::translation({x * size.width, 0}); };
    // A change without an old scene is finished within changeTo(), so both are there by now.
    Scene &from = *change->from, &to = *change->to;
    switch (change->transition.kind) {
    case Transition::Kind::Fade: {
        (t < 0.5f ? from : to).visit(renderer, {}, {}, 255);
        // Rises to full cover at the half and falls again: 127 at t = 0.25, 255 at 0.5. The switch
        // of scenes happens behind the full colour.
        auto dark = static_cast<int>(255 * (1 - std::abs(2 * t - 1)));
        Color color = change->transition.color.withAlpha(dark);
        Vertex corners[] = {{0, 0, 0, 0, color},
                            {size.width, 0, 0, 0, color},
                            {size.width, size.height, 0, 0, color},
                            {0, size.height, 0, 0, color}};
        renderer.quads(nullptr, corners);
        break;
    }
    case Transition::Kind::CrossFade:
        from.visit(renderer, {}, {}, 255);
        to.visit(renderer, {}, {}, 255 * t);
        break;
    case Transition::Kind::SlideLeft:
        from.visit(renderer, at(-t), {}, 255);
        to.visit(renderer, at(1 - t), {}, 255);
        break;
    default:
        // Slides the other way: the old scene leaves to the right and the new one follows from the
        // left.
        from.visit(renderer, at(t), {}, 255);
        to.visit(renderer, at(t - 1), {}, 255);
    }
}
