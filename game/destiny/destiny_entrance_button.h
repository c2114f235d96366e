#pragma once

#include "game/stage/base_view.h"

// The way to the star map, as the story's book shows it: locked, with what opens it, or alight, with a red
// point when the next star can be lit.
class DestinyEntranceButton : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.destiny.render.DestinyEntranceButton";
    DestinyEntranceButton();

private:
    void updateUI();
    void open() const;
};
