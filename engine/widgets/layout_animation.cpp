/*
 * Reads keys into tracks, one for a widget and a field, and sets the widgets to their values for a
 * given time. It keeps no clock: show() gets the time from its caller and looks up the keys anew,
 * so time may also jump back. Tracks reach their widgets through actors, which remember the place
 * and scale from which moves and scales count.
 */
#include "engine/widgets/layout_animation.h"

#include "engine/base/error.h"

#include <algorithm>
#include <numbers>

LayoutAnimation::LayoutAnimation(const Node& layout, const Value& description, Actors& actors) {
    for (auto& [name, changes] : description.fields()) {
        auto& actor = actors[name.text()];
        if (!actor) actor = std::make_shared<Actor>(Actor{layout.find(name.view()), false, {}, {}});
        if (!actor->widget) throw Error("there is no widget " + name.text());
        for (auto& [field, list] : changes.fields()) {
            std::string_view word = field.view();
            Track track{actor, What::Move, {}};
            if (word == "scale")
                track.what = What::Scale;
            else if (word == "opacity")
                track.what = What::Opacity;
            else if (word == "visible")
                track.what = What::Visible;
            else if (word != "move")
                throw Error(name.text() + " can't change its " + field.text());
            for (const Value& key : list.items()) {
                double time = key[0].number();
                // A flag is kept as 1 or 0, so that visible can use the same keys as the others.
                float x = key[1].isFlag() ? key[1].isYes() : static_cast<float>(key[1].number());
                // One number scales both ways.
                float y = key[2].isNumber() ? static_cast<float>(key[2].number()) : x;
                // The last entry decides: [0, 2, "sine"] gives time 0, both scales 2 and a soft
                // way to the next key.
                track.keys.push_back({time, x, y, key[static_cast<int>(key.size()) - 1] == Value("sine")});
                duration = std::max(duration, time);
            }
            // valueAt() reads the first key without asking, so a track must have one.
            if (!track.keys.empty()) tracks.push_back(std::move(track));
        }
    }
}

Vec2 LayoutAnimation::Track::valueAt(double time) const {
    // Keys have to stand in the order of their times. Of two with the same time the later counts,
    // and the division below never meets a zero, since the next key is later than the time asked
    // for.
    auto next = std::find_if(keys.begin(), keys.end(), [=](const Key& key) { return key.time > time; });
    if (next == keys.begin()) return {next->x, next->y};
    const Key& from = *std::prev(next);
    // What shows and hides changes at its key, not on the way there.
    if (next == keys.end() || what == What::Visible) return {from.x, from.y};
    // From y -80 at 0 to y 0 at 0.3, a time of 0.15 gives half the way and -40. A soft start turns
    // a quarter of the way into about 0.15.
    auto part = static_cast<float>((time - from.time) / (next->time - from.time));
    if (from.soft) part = (1 - std::cos(part * std::numbers::pi_v<float>)) / 2;
    return {from.x + (next->x - from.x) * part, from.y + (next->y - from.y) * part};
}

void LayoutAnimation::show(double time) {
    for (Track& track : tracks) {
        Actor& actor = *track.actor;
        Node* widget = actor.widget.get();
        // The widget may have gone since the layout was built.
        if (!widget) continue;
        // Taken at the first show, not when the file is read, so that what code has moved until
        // then counts.
        if (!std::exchange(actor.started, true)) {
            actor.position = widget->getPosition();
            actor.scale = {widget->getScaleX(), widget->getScaleY()};
        }
        Vec2 value = track.valueAt(time);
        switch (track.what) {
        case What::Move:
            widget->setPosition(actor.position + value);
            break;
        case What::Scale:
            widget->setScale(actor.scale.x * value.x, actor.scale.y * value.y);
            break;
        case What::Opacity:
            // Set as written, not counted from what the widget had before.
            widget->setOpacity(value.x);
            break;
        case What::Visible:
            widget->setVisible(value.x > 0);
        }
    }
}
