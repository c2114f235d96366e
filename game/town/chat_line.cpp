/*
 * Keeps the last few messages as text nodes in a scroll view. Each show() adds the messages whose
 * id isn't there yet, drops the oldest beyond the limit and then places all anew, since wrapped
 * texts differ in height. The view's content owns the text nodes; the list only points at them, so
 * a node is removed together with its entry.
 */
#include "game/town/chat_line.h"

#include "game/stage/rich_text_ex.h"
#include "game/text/game_color.h"

#include <algorithm>

static constexpr size_t MOST_LINES = 5;
static constexpr float LETTERS = 20;

ChatLine::ChatLine(ScrollView& view, std::function<void()> tapped)
    : view(view), ground(view.getContent().add<Widget>()) {
    ground->setAnchor(0, 0);
    ground->setSize(view.getSize());
    ground->setTouchHandlers({.ended = std::move(tapped)});
}

void ChatLine::show(const Value& messages) {
    const size_t count = messages.size();
    // Of eight messages only the indices 3 to 7 are looked at.
    for (size_t i = count > MOST_LINES ? count - MOST_LINES : 0; i < count; i++) {
        const Value message = messages[static_cast<int>(i)];
        if (std::ranges::find(lines, message["id"], &Line::id) == lines.end()) add(message);
    }
    while (lines.size() > MOST_LINES) {
        lines.front().text->remove();
        lines.erase(lines.begin());
    }
    layOut();
}

// Names and words are players' own and never mark-up.
void ChatLine::add(const Value& message) {
    auto line = std::make_shared<RichText>(
        TextStyle{.size = LETTERS, .outlineWidth = 2, .wrapWidth = view.getSize().width});
    std::string words = message["msgContent"].text();
    const bool isVoice = message["isVoice"].isYes();
    line->addText(message["roleName"].text() + (isVoice ? "：" : ":"), HEX2RGB(color::_1ae032));
    if (isVoice) {
        line->addPicture("res/img/mainscene/yuyin.png");
    } else {
        // Searching from the front again also catches a pair that a removal has just joined.
        for (size_t at; (at = words.find(" \n")) != words.npos;) words.erase(at, 2);
        line->addText(words, Color());
    }
    lines.push_back({message["id"], line.get()});
    view.getContent().addChild(std::move(line));
}

// The view ends with as many messages as it has room for; one that is longer is read from its start.
void ChatLine::layOut() {
    if (lines.empty()) return;
    auto heightOf = [](const Line& line) { return line.text->getTextSize().height; };
    const float room = view.getSize().height, newest = heightOf(lines.back());
    float whole = 0;
    for (size_t i = lines.size(); i-- > 0 && whole + heightOf(lines[i]) <= room;) whole += heightOf(lines[i]);

    // With room for 100 and heights of 40, 50 and 30, the last two fill 80, so the stack starts at
    // 20 and no message is cut at the top.
    float height = newest > room ? 0 : room - whole;
    for (size_t i = lines.size(); i-- > 0;) {
        lines[i].text->setPosition(0, height);
        height += heightOf(lines[i]);
    }
    view.setContentSize({view.getSize().width, height});
    ground->setSize(view.getContent().getSize());
    const float hidden = height - room;
    // In percent from the top: a newest message of 120 after one of 40 gives 100 * 40 / 60, about
    // 67, which shows its start.
    view.scrollTo(hidden > 0 ? 100 * (height - std::max(room, newest)) / hidden : 0);
}
