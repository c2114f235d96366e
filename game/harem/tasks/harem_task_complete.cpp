/*
 * Puts a banner with the companion's head and the name of her current task on the top layer, lets
 * it spring up, and removes it after three seconds.
 */
#include "game/harem/tasks/harem_task_complete.h"

#include "game/common/head_item.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"

static constexpr float HEAD = 100, BOTTOM = 55;
static constexpr double STAYS = 3;

void HaremTaskComplete::show(const Girl& girl) {
    viewsManager().addToTop(std::make_shared<HaremTaskComplete>(girl));
}

HaremTaskComplete::HaremTaskComplete(const Girl& girl) : BaseView(moduleName) {
    loadLayout("haremTaskComplete");
    setPosition(getPosition().x, BOTTOM);
    auto* head = getWidget("head").add<HeadItem>(TableMetaHelper::getRow(DIC_BASE_PARTNER, girl.beautyKey));
    // Brings the head to 100 units whatever its own side is: a side of 125 would give 0.8.
    head->setScale(HEAD / HeadItem::SIDE);
    setText("name", girl.getTask(girl.taskKey)["name"]);
    EffectMgr::playOnce(*this, "effect_tianming_jihuo");
    Layout& banner = getLayout();
    // With the anchor in its middle the banner grows from the centre, and the position makes up
    // for the moved anchor.
    banner.setAnchor(0.5f, 0.5f);
    banner.setPosition(getSize().width / 2, getSize().height / 2);
    banner.setScale(0.01f);
    banner.run(sequence(delay(0.2), scaleTo(0.1, 1)));
    run(sequence(delay(STAYS), removeSelf()));
}
