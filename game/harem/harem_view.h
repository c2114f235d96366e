#pragma once

#include "game/harem/girl.h"
#include "game/harem/harem_girl.h"
#include "game/stage/base_view.h"

#include <vector>

// The companions side by side. The player drags the row; whoever stands in its middle says her name, and lets
// him in, or what it takes to get to know her.
class HaremView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremView";
    explicit HaremView(Value config = {});

protected:
    void onCleanup() override;

private:
    enum Direction { NONE, RIGHT, LEFT };

    void showGirls();
    void listenToDrags();
    void follow(float to);
    void showGirl(Direction direction);
    HaremGirl* chooseGirl(Direction direction) const;
    void focus(HaremGirl* girl);
    void showLight();

    void setLockView();
    void showAbsence(const Girl& girl);
    void showConditions(const Girl& girl);
    void celebrate(int beautyKey);
    void enterHome(Vec2 point);

    float middleOf(const HaremGirl& girl) const;
    const Girl* focusedGirl() const;

    // What the finger moves, and the screen behind it.
    Node *strip, *row;
    std::vector<HaremGirl*> figures;
    HaremGirl* focused = nullptr;
    float dragged = 0, begun = 0;
    ActionHandle revealing;
};
