#pragma once

#include "engine/base/value.h"
#include "engine/scene/rich_text.h"
#include "engine/widgets/scroll_view.h"

#include <functional>
#include <vector>

// What the chat line shows: the latest messages of the world channel, oldest first. Each has "id", "roleName"
// and "msgContent", and "isVoice" if it is to be heard.
struct WorldMessages {
    std::function<Value()> get;
    // The town has come into sight.
    std::function<void()> townEntered = [] {};
};

// The corner of the town that shows the latest words of the world channel, the newest at the bottom.
class ChatLine {
public:
    // A tap on it calls back.
    ChatLine(ScrollView& view, std::function<void()> tapped);

    // Adds what isn't there yet of a list of messages, oldest first.
    void show(const Value& messages);

private:
    struct Line {
        Value id;
        RichText* text;
    };
    void add(const Value& message);
    void layOut();

    ScrollView& view;
    // Lies below the words and takes the taps.
    Widget* ground;
    // The newest last.
    std::vector<Line> lines;
};
