#pragma once

#include "game/stage/base_view.h"

// One of a companion's requests: what is to be done, why, and what it brings.
class HaremTaskView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremTaskView";
    // The one that the player has taken on.
    static void showCurrent(int beautyKey, std::function<void()> closed = {});
    // The one that she would ask for next; he takes it on by closing the window.
    static void offerNext(int beautyKey, std::function<void()> closed);
    // In the town: the one that waits there, and whether he wants to see to it now.
    static void showInTown(std::function<void()> go);

    HaremTaskView(int beautyKey, bool isOffered, std::function<void()> closed);
};
