#pragma once

#include "engine/base/timers.h"
#include "engine/scene/typed_text.h"
#include "engine/widgets/text.h"
#include "game/stage/rich_text_ex.h"

#include <functional>
#include <string>

// Writes what people say character by character: in the story, the bubbles of dungeons and battles, the harem
// and by the small assistant. There is one in a session, model<Typewriter>(), and it writes one text at a
// time: a new one silently takes the place of the last. "{self}" stands for the player's name.
//
//     auto& typewriter = model<Typewriter>();
//     typewriter.showRichTextContent(*line, row["content"].text());
//     …
//     if (typewriter.isShowContent()) return typewriter.showAllRichContent();   // a tap while it writes
//
// Whenever it stops, STORY__CONTENT_HASSHOWALL is raised, save by clean().
class Typewriter {
public:
    enum Box { PLAIN = 0, BUBBLE = 1 };

    // Writes a plain text. The callback follows only when the end is reached by itself. The text that is
    // being written already goes on.
    void showContentController(Text& target, const std::string& content, int ctype = PLAIN,
                               std::function<void()> callback = {});
    // Writes a text with mark-up, in the widget's colour or in that one ("12100f") where the mark-up names
    // none. An empty text writes nothing.
    void showRichTextContent(RichTextEX& richText, const std::string& str, const std::string& color = {});

    bool isShowContent() const { return timer != 0; }
    // Shows the whole text at once. The first also lets a bubble with many lines rise.
    void showAllContent();
    void showAllRichContent();
    // Stops where it is, with the event, also when nothing is being written; or without it.
    void unscheduler();
    void clean();

private:
    void start(Node& node, TypedText& text, std::string content);
    void advance();

    // The text at hand, as a node that may vanish and as what is written.
    Weak<Node> target;
    TypedText* text = nullptr;
    std::string content;
    int box = PLAIN;
    std::function<void()> ended;
    Timers::Id timer = 0;
    double seenAt = 0, waited = 0;
    int written = 0;
};
