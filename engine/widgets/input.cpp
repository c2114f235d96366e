/*
 * Keeps a line of UTF-8 text with a caret in it and shows it through a clipping window. Keys,
 * typed text and the input method's unfinished word change the text, the word, the caret or the
 * selection, and refresh() then lays the line out anew from these. The stage knows who is writing:
 * startWriting() enters this input there, and stopWriting() takes it out after the unfinished word
 * has gone into the text. finish() ends a line for the player and calls the end handler.
 */
#include "engine/widgets/input.h"

#include "engine/base/utf8.h"
#include "engine/engine.h"
#include "engine/scene/clip_node.h"
#include "engine/scene/color_layer.h"

#include <algorithm>
#include <utility>

static constexpr float PADDING = 12;
static constexpr float HINT_OPACITY = 130;
static constexpr double BLINK_SECONDS = 0.5;
static constexpr const char* DOT = "●";

// --- Characters of a text in UTF-8

static size_t countCharacters(std::string_view text) {
    return static_cast<size_t>(
        std::count_if(text.begin(), text.end(), [](char c) { return !continuesCharacter(c); }));
}

// As much of a text as fits on one line of that many characters.
static std::string fit(std::string_view text, size_t characters) {
    std::string fitting;
    for (size_t at = 0; at < text.size() && characters > 0;) {
        size_t end = nextCharacter(text, at);
        // Control characters are dropped and don't count: "a", a line break and "b" fit into two
        // characters as "ab". Without the cast, the first byte of a longer character could be
        // negative and would be dropped too.
        if (static_cast<unsigned char>(text[at]) >= ' ' && text[at] != 0x7f) {
            fitting += text.substr(at, end - at);
            characters--;
        }
        at = end;
    }
    return fitting;
}

// --- The line

Input::Input(std::string_view picture) : Widget(picture), window(add<ClipNode>(Size())) {
    selection = window->add<ColorLayer>(Color{90, 150, 220, 140}, Size());
    letters = window->add<Text>("", TextStyle());
    letters->setAnchor(0, 0.5f);
    underline = window->add<ColorLayer>(Color{255, 255, 255, 160}, Size());
    mark = window->add<ColorLayer>(Color{255, 255, 255, 220}, Size());
    mark->setVisible(false);
    setTouchEnabled(true);
    // The window has had no size so far. This gives it one and calls refresh(), which needs the
    // children made above.
    setSize(getSize());
}

void Input::setSize(Size to) {
    Widget::setSize(to);
    window->setPosition(PADDING, 0);
    window->setSize({std::max(0.f, to.width - 2 * PADDING), to.height});
    refresh();
}

void Input::setText(std::string_view to) {
    // Without a limit the number of bytes serves as one, since a text never has more characters
    // than bytes.
    text = fit(to, limit ? static_cast<size_t>(limit) : to.size());
    caret = text.size();
    word.clear();
    refresh();
}

void Input::setHint(std::string_view to) {
    hint = to;
    refresh();
}

void Input::setMasked(bool on) {
    isMasked = on;
    refresh();
}

void Input::setStyle(const TextStyle& style) {
    letters->setStyle(style);
    refresh();
}

std::string Input::masked(std::string_view part) const {
    if (!isMasked) return std::string(part);
    std::string dots;
    // One dot for a character, not for a byte, so that the caret, which is measured on the dots,
    // stands between two of them.
    for (size_t i = countCharacters(part); i > 0; i--) dots += DOT;
    return dots;
}

void Input::refresh() {
    // The line is masked in three pieces, because the widths up to the word and up to the caret
    // are measured from them below.
    std::string before = masked(std::string_view(text).substr(0, caret));
    std::string unfinished = masked(word), after = masked(std::string_view(text).substr(caret));
    bool empty = text.empty() && word.empty();
    letters->setText(empty ? hint : before + unfinished + after);
    letters->setOpacity(empty ? HINT_OPACITY : 255);

    auto width = [&](const std::string& part) {
        // A blank at the end counts only with something behind it.
        auto& typesetter = engine().typesetter;
        return typesetter.measure(part + "|", getStyle()).width - typesetter.measure("|", getStyle()).width;
    };
    float wordStart = width(before), at = width(before + unfinished);
    // A text longer than the line moves along, so that the caret can be seen.
    Size room = window->getSize();
    // In a room of 200 with letters 300 wide and the caret at 250, the shift is 200 - 250 - 2 =
    // -52, and the caret just fits at the right edge. The lower bound, here -102, keeps the end of
    // the text from leaving a hole at the right; it is never above 0, as clamp needs.
    float shift =
        std::clamp(room.width - at - 2, std::min(0.f, room.width - letters->getSize().width - 2), 0.f);
    // Without a caret to follow, the line shows its start.
    if (!isWriting()) shift = 0;
    float height = getStyle().size * 1.15f, middle = room.height / 2;
    letters->setPosition(shift, middle);
    mark->setSize({2, height});
    mark->setPosition(shift + at, middle - height / 2);
    selection->setSize({isSelected ? at + width(after) : 0, height});
    selection->setPosition(shift, middle - height / 2);
    underline->setSize({at - wordStart, word.empty() ? 0.f : 2.f});
    underline->setPosition(shift + wordStart, middle - height / 2 - 2);
}

// --- Writing

// The unfinished word that was kept last, as far as it may still come: some input methods hand it over when
// they end.
static std::string kept;

bool Input::isWriting() const {
    return engine().stage.getWriter() == this;
}

void Input::startWriting() {
    if (isWriting()) return;
    // The stage must know the writer before refresh() runs, which asks isWriting() whether the
    // line may move along.
    engine().stage.setWriter(this);
    moved();
    engine().window.startTextInput(isMasked);
    refresh();
    mark->setVisible(true);
    mark->run(forever(sequence(delay(BLINK_SECONDS), hide(), delay(BLINK_SECONDS), show())));
}

void Input::moved() {
    const Transform place = toScreen();
    const Vec2 low = place({0, 0}), high = place({getSize().width, getSize().height});
    const Stage& stage = engine().stage;
    // From units of the stage to pixels of the window: at half a unit per pixel the scale is 2,
    // and an input 100 wide covers 200 pixels.
    const float scale = 1 / stage.unitsPerPixel();
    engine().window.placeTextInput({stage.getPlace().x + low.x * scale, stage.getPlace().y + low.y * scale,
                                    (high.x - low.x) * scale, (high.y - low.y) * scale});
}

void Input::stopWriting() {
    if (!isWriting()) return;
    // Comes first, so that the word is in the text before the end handler can read it.
    keepWord();
    engine().stage.setWriter(nullptr);
    engine().window.stopTextInput();
    mark->stopActions();
    mark->setVisible(false);
    // The stage has let go of the writer by now, so the refresh() in here also moves a long line
    // back to its start.
    select(false);
}

bool Input::finish(bool goesOn) {
    // An input method forgets its unfinished word only when it ends.
    if (!goesOn || !word.empty()) stopWriting();
    // If the writing wasn't stopped above, startWriting() returns at once and only the selection
    // goes.
    if (goesOn) startWriting(), select(false);
    // Cleared before the call, so that the answer depends only on whether this end handler calls
    // letPlayerLook().
    isChanged = false;
    if (auto handler = ended) handler();
    return !isChanged;
}

void Input::select(bool everything) {
    isSelected = everything;
    refresh();
}

void Input::onExit() {
    stopWriting();
    Widget::onExit();
}

// After a kept "nihao", a late "ni" and then "hao" are each taken off its front and not written
// again. Anything that doesn't continue it is new and goes into the text.
void Input::typed(const std::string& typed) {
    // A long one comes in pieces.
    if (kept.starts_with(typed)) return void(kept.erase(0, typed.size()));
    kept.clear();
    insert(typed);
}

void Input::insert(std::string_view written) {
    // What is selected will make room, so it doesn't count: of a limit of 10 with 8 characters
    // written 2 are left, but all 10 if they are selected. The min keeps the subtraction from
    // wrapping round when the text is longer than a limit set later.
    const size_t taken = isSelected ? 0 : countCharacters(text);
    const size_t room = limit ? static_cast<size_t>(limit) - std::min<size_t>(limit, taken) : written.size();
    const std::string fitting = fit(written, room);
    // If nothing is left to write, the selected text stays, though it is no longer selected.
    if (isSelected && !fitting.empty()) {
        text.clear();
        caret = 0;
    }
    text.insert(caret, fitting);
    caret += fitting.size();
    word.clear();
    select(false);
}

void Input::composing(const std::string& unfinished) {
    if (!unfinished.empty()) {
        kept.clear();
        // As every letter does, it takes the place of what is selected.
        if (std::exchange(isSelected, false)) text.clear(), caret = 0;
    }
    // The word stands beside the text and isn't held to the limit yet; insert() cuts it when it is
    // finished.
    word = unfinished;
    refresh();
}

void Input::keepWord() {
    if (word.empty()) return;
    // What the player sees is what he has written.
    kept = word;
    // Not by typed(), which would find the word in kept and swallow it.
    insert(kept);
}

void Input::keyPressed(const std::string& key) {
    // They belong to the input method until the word is finished.
    if (!word.empty()) return;
    // After a key, what is typed is new, even if it begins like the kept word.
    kept.clear();
    const bool isReturn = key == "Return" || key == "Keypad Enter";
    if (isReturn && (confirmed || sender)) {
        // With a sender the writing goes on after Return. The handler is copied before finish()
        // calls the end handler, and is left out if that one wants the player to look again.
        if (auto handler = confirmed; finish(sender) && handler) handler();
        return;
    }
    if (isReturn || key == "Tab") {
        // Held weakly, because finish() calls the end handler, which may remove the next input.
        const Weak<Input> following = findNext(!isReturn);
        if (following == this) return;
        if (!finish() || !following) return;
        following->startWriting();
        return following->select(true);
    }
    if (key == "Select") return select(true);
    if (key == "Paste") return insert(engine().window.getClipboard());
    if (key == "Copy" || key == "Cut") {
        // Nobody reads a password there.
        if (!isSelected || isMasked) return;
        engine().window.setClipboard(text);
        if (key == "Copy") return;
    }

    // What lies between the two is erased, and for keys that erase nothing they stay equal.
    // Backspace behind the "b" of "abc" gives 1 and 2, which leaves "ac" with the caret at 1.
    size_t from = caret, to = caret;
    if (key == "Backspace") from = previousCharacter(text, caret);
    if (key == "Delete") to = nextCharacter(text, caret);
    if (isSelected && (key == "Backspace" || key == "Delete" || key == "Cut")) from = 0, to = text.size();
    text.erase(from, to - from);
    caret = from;
    if (key == "Left") caret = previousCharacter(text, caret);
    if (key == "Right") caret = nextCharacter(text, caret);
    if (key == "Home") caret = 0;
    if (key == "End") caret = text.size();
    // Ctrl and other keys that do nothing here leave it selected.
    const bool moves = key == "Left" || key == "Right" || key == "Home" || key == "End";
    select(isSelected && !moves && from == to);
}

// In the order in which they are laid out.
static void collectInputs(Node& node, std::vector<Input*>& found) {
    if (!node.isVisible()) return;
    if (auto* input = dynamic_cast<Input*>(&node)) found.push_back(input);
    for (auto& child : node.getChildren()) collectInputs(*child, found);
}

// The one behind this; behind the last nothing, or the first again. What something else covers is out of
// reach.
Input* Input::findNext(bool isRound) {
    const Stage& stage = engine().stage;
    std::vector<Input*> inputs;
    collectInputs(*stage.getScene(), inputs);
    // An input counts only if a touch on its middle would reach it.
    std::erase_if(inputs, [&](const Input* input) {
        const Size size = input->getSize();
        return stage.findTouched(input->toScreen()({size.width / 2, size.height / 2})) != input;
    });
    // If this one is covered itself it isn't found; going round then starts at the first.
    auto following = std::ranges::find(inputs, this);
    if (following != inputs.end()) following++;
    if (following != inputs.end()) return *following;
    if (!isRound) return nullptr;
    return inputs.empty() ? this : inputs.front();
}

bool Input::touched(Vec2 point) {
    // A touch on the sender finishes the line but lets the writing go on.
    if (!containsPoint(point)) return finish(sender && engine().stage.findTouched(point) == sender);
    engine().window.showKeyboard();
    select(false);
    return true;
}
