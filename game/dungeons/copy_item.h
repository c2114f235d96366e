#pragma once

#include "game/dungeons/dungeon.h"
#include "game/stage/base_view.h"

#include <functional>

// A point on a chapter map: a fight, the face of who waits there, or a chest. The newest one has an arrow
// over it.
class CopyItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.CopyItem";
    CopyItem(const CopyPoint& point, std::function<void()> tapped);

    const int point;
    // The picture of who waits there, or "" where the point doesn't show him.
    static std::string portraitOf(const CopyPoint& point);
    // Shows how the point stands now.
    void refresh();
    // Jumps out of the ground, with its arrow.
    void growUp();
    // A finger says for a moment that this one waits to be tapped.
    void showFinger();

private:
    void listenToTaps(std::function<void()> tapped);
    void showFlag(const CopyPoint& shown);
    void showPortrait(const CopyPoint& shown);
    void setBox(const CopyPoint& shown);
    void setStar(int count);
    void setArrow(bool on);
    bool wantsFinger() const;

    Widget* figure;
    ActionHandle pressing;
    Node* arrow = nullptr;
    Weak<Node> finger;
    int stars = -1;
    // How much higher its arrow stands than usual.
    float rise = 0;
};
