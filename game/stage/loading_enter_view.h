#pragma once

#include "game/stage/base_view.h"

// Covers the screen while a role enters the game: behind it the town's pictures are loaded and the game
// server is asked for what every screen needs. When both are there, it gives way to the town.
class LoadingEnterView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.LoadingEnterView";
    explicit LoadingEnterView(Value config = {});
    // Reads its pictures in the background, so that it stands at once when it is needed.
    static void readAhead();

    // The town's pictures are loaded.
    void setResMainState(bool) { mainResReady = true; }
    // Whether the server's answers are there.
    void setGameDataCacheState(bool ready) { gameDataCacheReady = ready; }
    // Everything is there.
    bool isDone() const { return mainResReady && gameDataCacheReady; }
    void hide() { close(); }

private:
    bool mainResReady = false, gameDataCacheReady = false;
    // The bar runs by the clock, but stops with the last picture.
    ActionHandle running;
};
