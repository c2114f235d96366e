/*
 * Centres one figure on a view as large as the stage, raising its head half its height above the
 * middle.
 */
#include "game/common/skeleton_view.h"

#include "engine/engine.h"

SkeletonView::SkeletonView(Value given) : BaseView(moduleName, std::move(given)) {
    setSize(engine().stage.getSize());
    auto* figure = add<SkeletonAnimation>(config);
    const float height = figure->animation->getBonePosition("zhxd").y;
    figure->setPosition(getSize().width / 2, (getSize().height + height) / 2);
    figure->setAnimation();
}
