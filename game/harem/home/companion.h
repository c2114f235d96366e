#pragma once

#include "engine/motion/skeleton.h"
#include "game/stage/layout_owner.h"
#include "game/stage/rich_text_ex.h"

// A companion in her home: how she looks, and what she says when something happens.
class Companion : public Node {
public:
    // Takes her row of DIC_HAREM and the bubble in which her words appear, which is everybody's. A guest's
    // lines are others than those of the player's own.
    Companion(Value row, Widget& bubble, RichTextEX& words, bool isGuest);

    enum Situation { TAPPED = 1, AFTER_EVENING = 2, ENTERING = 3, GIFT = 4 };
    // Says something about that, as far as she does at that level of intimacy. False when she has nothing to
    // say.
    bool findTheDialogData(Situation situation, int level);
    // A tap: now and then she answers, unless she speaks already.
    void touch(int level);
    // Ends what she is saying.
    void fallSilent();
    bool isSpeaking() const { return speaking; }
    // For the time of an evening she has no ear for anything else.
    void setSpeaking(bool on) { speaking = on; }

    // Puts on what a fulfilled request has brought her.
    void changeCloth(const Value& task);
    // Her festive robe, and back to what she wears every day.
    void dressUp();
    void dressPlain();

protected:
    void onCleanup() override;

private:
    void showContent(std::vector<Value> newLines);
    void girlSpeakOneDialog();
    void showFace(const std::string& face);
    // Stands in those clothes and with that face.
    void pose(std::string_view skin, const std::string& animation);
    void idle();

    const Value row;
    const bool isGuest;
    Widget& bubble;
    RichTextEX& words;
    Skeleton* figure;
    // Which pictures come from a costume, and from which.
    std::vector<std::string> costumeSlots;
    std::string costume;

    bool speaking = false;
    std::vector<Value> lines;
    size_t dialogNum = 0;
    ActionHandle talking, resting;
    // The group of lines that was said last.
    int curNum = 1;
    std::vector<std::string> soundFiles;
};
