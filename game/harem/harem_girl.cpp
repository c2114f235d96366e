#include "game/harem/harem_girl.h"

#include "game/stage/skeleton_manager.h"

// How high all heads are above the place where she stands in the row.
static constexpr float HEAD = 370;
static constexpr float CALM = 0.5f;

HaremGirl::HaremGirl(const Girl& girl) : beautyKey(girl.beautyKey) {
    auto made = SkeletonManager::getSkeletonByName(girl.row["animition"].text());
    figure = made.get();
    addChild(std::move(made));
    figure->setSkin("skin_zhengchang");
    figure->setTimeScale(CALM);
    figure->setPosition(0, HEAD - figure->getBonePosition("zhxd").y);
    closeMoive();
}

void HaremGirl::showMoive() {
    isShow = true;
    figure->play("anim_1", true);
}

void HaremGirl::closeMoive() {
    isShow = false;
    figure->play("anim_0", true);
}
