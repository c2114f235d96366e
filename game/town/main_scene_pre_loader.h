#pragma once

#include "engine/base/lifetime.h"

#include <functional>

// Loads what the town shows while the player waits on the loading screen, and lets it go with the town. There
// is one in a session: session().get<MainScenePreLoader>().
class MainScenePreLoader {
public:
    ~MainScenePreLoader() { releaseResource(); }

    // Calls back once when everything is there. FIGHT_PROCESS tells meanwhile how far it is.
    void loadRes(std::function<void()> callback = {});
    // Whether everything is there: not yet, or no longer, after a release.
    bool isReady() const { return ready; }
    bool isLoading() const { return loading; }
    void releaseResource();

private:
    bool ready = false, loading = false;
    Lifetime life;
};
