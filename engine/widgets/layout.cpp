#include "engine/widgets/layout.h"

#include "engine/base/error.h"
#include "engine/engine.h"
#include "engine/widgets/layout_animation.h"
#include "engine/widgets/layout_builder.h"

static std::string fileOf(std::string_view name) {
    return "res/ui/" + std::string(name) + ".json, ";
}

Layout::Layout(std::string_view name) {
    build(engine().layouts.get(name), engine().stage.getSize(), fileOf(name));
}

Layout::Layout(const Value& description, Size room) {
    if (description.isText())
        build(engine().layouts.get(description.view()), room, fileOf(description.view()));
    else
        build(description, room, "cell, ");
}

void Layout::build(const Value& description, Size room, const std::string& from) {
    auto during = [&](const char* what, auto step) {
        try {
            step();
        } catch (const std::exception& error) {
            throw Error(from + what + error.what());
        }
    };
    during("", [&] { LayoutBuilder(engine().layouts).fill(*this, description, room); });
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
