#pragma once

#include "engine/motion/skeleton.h"
#include "game/stage/base_view.h"

// The moment when a companion comes to stay: rings of light, her figure and her name. It ends by itself.
class ShowUnlock : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.story.ShowUnlock";
    explicit ShowUnlock(int beautyKey);
    // Shows it above everything in that view.
    static void show(int beautyKey, Node& over);

protected:
    void onCleanup() override;

private:
    void showRings();
    void bringHer(const std::string& name);

    Skeleton* girl;
};
