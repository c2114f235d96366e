#pragma once

#include "game/dungeons/dungeon.h"
#include "game/stage/base_view.h"

// The window of one point, normal or elite: what it costs and brings, who has won here, and the ways to win.
class Challenge : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.Challenge";
    // Opens it for a point that the player has reached.
    static void show(int point);

    // Whether the story has come far enough for a point; the player is told when it hasn't.
    static bool isOpenedByStory(const CopyPoint& point);

    // The button of a point's window that begins the fight: it shines, or rests while one is under way.
    static void dressButton(BaseView& view);

    explicit Challenge(const CopyPoint& shown);

private:
    const CopyPoint& now() const;
    void showPoint();
    void showAttempts();
    void showTips();
    void setFirstKill();
    void onChallenge();
    void sweep(const char* button, int count);

    const int point;
};
