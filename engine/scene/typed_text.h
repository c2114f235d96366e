#pragma once

// A text that can appear character by character, as if somebody were writing it. What isn't shown yet keeps
// its place, so nothing moves meanwhile. game/common/typewriter.h does the writing.
class TypedText {
public:
    virtual ~TypedText() = default;

    // Shows only the first so many characters; a picture counts as one. A new text is shown whole again.
    void showCharacters(int count) { shown = count; }
    void showAll() { shown = ALL; }
    virtual int countCharacters() const = 0;

protected:
    static constexpr int ALL = -1;
    int shown = ALL;
};
