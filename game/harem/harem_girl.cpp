/*
 * Shows one companion in one of two looping animations. The constructor ends in closeMoive, so she
 * starts at rest; after that the flag, the animation and the guide's entry change together.
 */
#include "game/harem/harem_girl.h"

#include "game/session/session.h"
#include "game/stage/guide_manager.h"
#include "game/stage/skeleton_manager.h"

// Where she can be touched, and how high above that the top of her head is.
static constexpr Size BODY{420, 650};
static constexpr float HEAD = 645;
static constexpr float CALM = 0.5f;

HaremGirl::HaremGirl(const Girl& girl) : beautyKey(girl.beautyKey) {
    auto made = SkeletonManager::getSkeletonByName(girl.row["animition"].text());
    figure = made.get();
    addChild(std::move(made));
    figure->setSkin("skin_zhengchang");
    figure->setTimeScale(CALM);
    figure->setPosition(BODY.width / 2, HEAD - figure->getBonePosition("zhxd").y);
    setSize(BODY);
    // Anchored at the middle of her lower edge, she keeps her feet in place when the row scales
    // her.
    setAnchor(0.5f, 0);
    closeMoive();
}

void HaremGirl::showMoive(bool canBeVisited) {
    if (canBeVisited) session().get<GuideManager>().addInstance(moduleName, *this);
    isShow = true;
    figure->play("anim_1", true);
}

void HaremGirl::closeMoive() {
    session().get<GuideManager>().removeInstance(moduleName, *this);
    isShow = false;
    figure->play("anim_0", true);
}
