#pragma once

#include "engine/scene/stage.h"
#include "engine/widgets/text.h"

// One line for the player to write into. A tap opens the keyboard and the input method, and a touch elsewhere
// ends the writing. Return confirms what is written, where there is something to confirm; else it goes on to
// the next input in sight, as Tab does.
class Input : public Widget, public Writer {
public:
    explicit Input(std::string_view picture = {});

    const std::string& getText() const { return text; }
    void setText(std::string_view to) override;
    // Shown faintly as long as nothing is written.
    void setHint(std::string_view to);
    // The longest text, in characters. 0 is no limit.
    void setLimit(int characters) { limit = characters; }
    // Shows dots, for passwords.
    void setMasked(bool on);
    // How the letters look.
    void setStyle(const TextStyle& style);
    const TextStyle& getStyle() const { return letters->getStyle(); }
    void setColor(Color to) override { letters->setColor(to); }
    void setSize(Size to) override;

    // Called when the player has finished writing, whatever the text is then.
    void setEndHandler(std::function<void()> handler) { ended = std::move(handler); }
    // For an end handler that has changed the text and said why. The tap or the Return that ended the writing
    // does nothing else: the player sees what stands there now, and decides again.
    void letPlayerLook() { isChanged = true; }
    // Called only when he has confirmed it with Return: for what is sent at once.
    void setReturnHandler(std::function<void()> handler) { confirmed = std::move(handler); }
    // The button beside it that sends what is written: neither a tap there nor Return ends the writing then,
    // and the next line can follow at once.
    void setSender(const Node& button) { sender = &button; }
    bool isWriting() const;
    void startWriting();
    void stopWriting();

    void typed(const std::string& typed) override;
    void composing(const std::string& word) override;
    void keepWord() override;
    void keyPressed(const std::string& key) override;
    bool touched(Vec2 point) override;
    void moved() override;

protected:
    void onTap() override { startWriting(); }
    void onExit() override;

private:
    void refresh();
    void insert(std::string_view written);
    std::string masked(std::string_view part) const;
    void select(bool everything);
    // The player has finished, and may go on with the next line. True when what stands there is what he has
    // written.
    bool finish(bool goesOn = false);
    Input* findNext(bool isRound);

    std::string text, hint;
    // The unfinished word of the input method, which stands at the caret.
    std::string word;
    // In bytes from the start of the text.
    size_t caret = 0;
    int limit = 0;
    bool isMasked = false;
    // Everything is selected: what comes next takes its place.
    bool isSelected = false;
    // The end handler has changed what he had written.
    bool isChanged = false;
    std::function<void()> ended, confirmed;
    const Node* sender = nullptr;

    Node *window, *selection;
    Text* letters;
    // The caret, and the line under an unfinished word.
    Node *mark, *underline;
};
