/*
 * Builds a tree of widgets from a description, then its named animations, and plays one of these
 * at a time. The tree has to be there first, since the animations look up their widgets in it. An
 * error in either step is thrown again with its origin in front.
 */
#include "engine/widgets/layout.h"

#include "engine/base/error.h"
#include "engine/engine.h"
#include "engine/widgets/layout_animation.h"
#include "engine/widgets/layout_builder.h"

static std::string fileOf(std::string_view name) {
    return "res/ui/" + std::string(name) + ".json, ";
}

Layout::Layout(std::string_view name) {
    build(engine().layouts.get(name), engine().stage.getOpenSize(), fileOf(name));
}

Layout::Layout(const Value& description, Size room) {
    const bool isFile = description.isText();
    const Value own = isFile ? engine().layouts.get(description.view()) : description;
    // These sides go in before the description's own fields, which thus have the last word. A size
    // of [0, 60] in a room 400 wide and without a height gets left and right of 0, so it becomes
    // 400 by 60.
    Value whole = Record{};
    if (const Value size = own["size"]; size.isList()) {
        if (room.width > 0 && !size[0].isYes()) whole.merge(Record{{"left", 0}, {"right", 0}});
        if (room.height > 0 && !size[1].isYes()) whole.merge(Record{{"top", 0}, {"bottom", 0}});
    }
    whole.merge(own);
    build(whole, room, isFile ? fileOf(description.view()) : "cell, ");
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
    // With actors of its own, an animation played second would start from where the first had left
    // the widgets.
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
    // Shows the start at once, before the tween takes its first step.
    animation->show(0);
    Action once = tween(animation->getDuration(), {}, [animation](Node&, float progress) {
        animation->show(progress * animation->getDuration());
    });
    if (!ended) ended = [] {};
    // A loop has no end, so the callback is dropped there.
    playing = run(loop ? forever(std::move(once)) : sequence(std::move(once), call(std::move(ended))));
}
