#include "engine/widgets/layout.h"

#include "engine/base/error.h"
#include "engine/engine.h"
#include "engine/widgets/layout_animation.h"
#include "engine/widgets/layout_builder.h"

Layout::Layout(std::string_view name) {
    Value description = engine().layouts.get(name);
    auto during = [&](const char* what, auto step) {
        try {
            step();
        } catch (const std::exception& error) {
            throw Error("res/ui/" + std::string(name) + ".json, " + what + error.what());
        }
    };
    during("", [&] { LayoutBuilder(engine().layouts).fill(*this, description, engine().stage.getSize()); });
    LayoutAnimation::Actors actors;
    for (auto& animation : description["animations"].fields())
        during("animations: ", [&] {
            animations.emplace(animation.name(),
                               std::make_shared<LayoutAnimation>(*this, animation.value, actors));
        });
}

void Layout::play(std::string_view name, bool loop, std::function<void()> ended) {
    auto found = animations.find(name);
    if (found == animations.end()) throw Error("the layout has no animation " + std::string(name));
    auto animation = found->second;
    playing.stop();
    animation->show(0);
    Action once = tween(animation->getDuration(), {}, [animation](Node&, float progress) {
        animation->show(progress * animation->getDuration());
    });
    if (!ended) ended = [] {};
    playing = run(loop ? forever(std::move(once)) : sequence(std::move(once), call(std::move(ended))));
}
