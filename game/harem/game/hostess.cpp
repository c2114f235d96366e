/*
 * Puts a companion into a panel, looping at half speed, and lets her rejoice once at full speed
 * before she loops again.
 */
#include "game/harem/game/hostess.h"

#include "game/data/table_meta_helper.h"
#include "game/stage/skeleton_manager.h"

static constexpr float CALM = 0.5f, HEAD = 610;

Skeleton* Hostess::stand(Node& panel, int beautyKey) {
    auto made =
        SkeletonManager::getSkeletonByName(TableMetaHelper::getRow(DIC_HAREM, beautyKey)["animition"].text());
    Skeleton* girl = made.get();
    panel.addChild(std::move(made));
    // Brings the bone zhxd to height 610 whatever the skeleton's size: with the bone at 580, the
    // figure stands at 30.
    girl->setPosition(0, HEAD - girl->getBonePosition("zhxd").y);
    girl->setSkin("skin_zhengchang");
    girl->setTimeScale(CALM);
    girl->play("anim_2", true);
    return girl;
}

void Hostess::rejoice(Skeleton& girl) {
    girl.setSkin("skin_kaixin");
    girl.setTimeScale(1);
    girl.play("anim_3", false);
    girl.onComplete = [&girl](const std::string&) {
        girl.onComplete = {};
        girl.setTimeScale(CALM);
        girl.play("anim_1", true);
    };
}
