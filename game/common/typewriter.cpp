#include "game/common/typewriter.h"

#include "engine/base/utf8.h"
#include "engine/engine.h"
#include "game/account/model_user.h"
#include "game/session/messager_center.h"

#include <cmath>

// Seconds from one character to the next.
static constexpr double showContentSpeed = 0.05;
static constexpr std::string_view SELF = "{self}";
// A bubble has room for five rows of seven Chinese characters and grows by the height of a row for each more.
static constexpr double ROW_BYTES = 21;
static constexpr int BUBBLE_ROWS = 5;
static constexpr float ROW_HEIGHT = 24;

void Typewriter::showContentController(Text& label, const std::string& said, int ctype,
                                       std::function<void()> callback) {
    if (target == &label && content == said) return;
    clean();
    std::string filled = said;
    replaceAll(filled, SELF, model<ModelUser>().getName());
    label.setText(filled);
    box = ctype;
    ended = std::move(callback);
    start(label, label, std::move(filled));
}

void Typewriter::showRichTextContent(RichTextEX& richText, const std::string& str, const std::string& color) {
    if (str.empty()) return;
    clean();
    if (!color.empty()) richText.setColor("#" + color);
    richText.setString(str);
    // The name is filled in behind the mark-up, which it can't be.
    richText.fillIn(SELF, model<ModelUser>().getName());
    if (richText.countCharacters() > 0) start(richText, richText, str);
}

void Typewriter::start(Node& node, TypedText& typed, std::string said) {
    target = &node;
    text = &typed;
    content = std::move(said);
    text->showCharacters(written = 0);
    waited = 0;
    seenAt = session().timers.now();
    timer = session().timers.every(0, [this] { advance(); });
}

// Writes in the time of the stage, which may run faster, but also while the view around the text is held.
void Typewriter::advance() {
    const double now = session().timers.now();
    waited += (now - std::exchange(seenAt, now)) * engine().stage.getTimeScale();
    if (!target) return unscheduler();
    const int due = static_cast<int>(waited / showContentSpeed + 1e-6);
    if (due == written) return;
    written = due;
    if (written < text->countCharacters()) return text->showCharacters(written);
    text->showAll();
    const auto callback = ended;
    unscheduler();
    if (callback) callback();
}

void Typewriter::showAllRichContent() {
    if (target) text->showAll();
    unscheduler();
}

void Typewriter::showAllContent() {
    const int rows = static_cast<int>(std::ceil(static_cast<double>(content.size()) / ROW_BYTES));
    if (target && box == BUBBLE && rows > BUBBLE_ROWS)
        target->run(moveBy(1, {0, static_cast<float>(rows - BUBBLE_ROWS) * ROW_HEIGHT}));
    showAllRichContent();
}

void Typewriter::clean() {
    session().timers.cancel(std::exchange(timer, 0));
    target = {};
    text = nullptr;
    content.clear();
    ended = {};
    box = PLAIN;
}

void Typewriter::unscheduler() {
    clean();
    raise(Event::STORY__CONTENT_HASSHOWALL);
}
