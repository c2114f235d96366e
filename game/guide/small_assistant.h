#pragma once

#include "game/stage/base_view.h"

class SkeletonAnimation;
class Text;

// The tutorial's small assistant: she comes in from the side, speaks a few lines with gestures, and leaves at
// a tap when she has said everything.
class SmallAssistant : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.SmallAssistant";

    // She speaks where her table has something to say: before a step of the tutorial, before a fight in the
    // dungeon, or after so many defeats there. `then` follows when she has left, or at once.
    static void beforeStep(int guide, int seq, std::function<void()> then);
    static void beforeFight(int point, std::function<void()> then);
    static void afterDefeat(int point, int defeats);

    // A row of her table.
    SmallAssistant(const Value& row, std::function<void()> closed);

protected:
    void onCleanup() override;

private:
    void speak();
    void gesture();
    void dress();
    void invite();
    void leave();

    std::function<void()> closed;
    SkeletonAnimation* figure;
    // What is still to come.
    Value lines, gestures, skins;
    size_t line = 0, gestured = 0, dressed = 0;
    // How often she still repeats the gesture.
    int repeats = 0;
    bool isSpeaking = true, isMoving = true;
};
