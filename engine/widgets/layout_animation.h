#pragma once

#include "engine/base/value.h"
#include "engine/scene/node.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

// One named animation of a layout: how widgets move, grow, fade and show in time. layout.h says how it is
// written.
class LayoutAnimation {
public:
    // A widget, and how it stood before any animation changed it.
    struct Actor {
        Weak<Node> widget;
        bool started = false;
        Vec2 position, scale;
    };
    // All animations of a layout share its actors. Fails with an Error that says what is wrong.
    using Actors = std::map<std::string, std::shared_ptr<Actor>, std::less<>>;
    LayoutAnimation(const Node& layout, const Value& description, Actors& actors);

    double getDuration() const { return duration; }
    // Puts every widget where it is at that time.
    void show(double time);

private:
    struct Key {
        double time;
        float x, y;
        bool soft;
    };
    enum class What { Move, Scale, Opacity, Visible };
    struct Track {
        std::shared_ptr<Actor> actor;
        What what;
        std::vector<Key> keys;

        Vec2 valueAt(double time) const;
    };

    std::vector<Track> tracks;
    double duration = 0;
};
