#pragma once

#include "engine/motion/skeleton.h"
#include "game/harem/girl.h"

// One companion in the row of those who live here. She moves when she is looked at, and then the guide can
// point at her if she may be visited.
class HaremGirl : public Node {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremGirl";
    explicit HaremGirl(const Girl& girl);

    const int beautyKey;
    void showMoive(bool canBeVisited);
    void closeMoive();
    bool getIsShow() const { return isShow; }

private:
    Skeleton* figure;
    bool isShow = false;
};
