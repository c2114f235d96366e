/*
 * Shows one kind of pill with its count and a frame when it is the chosen one. Both count and
 * choice live in the shared `feeding`, so a tap changes nothing here directly, and refresh() has
 * to be called to show the new state.
 */
#include "game/practice/exercise_room_medicine_cell_render.h"

#include "game/data/table_meta_helper.h"
#include "game/items/fastget_view.h"
#include "game/items/prop_item.h"
#include "game/practice/pill_feeding.h"

static constexpr float SIDE = 108;

ExerciseRoomMedicineCellRender::ExerciseRoomMedicineCellRender(PillFeeding& feeding, int pill)
    : BaseView(moduleName), feeding(feeding), pill(pill) {
    setSize({SIDE, SIDE});
    chosen = add<Widget>("#ExerciseRoomUI/xunlian_xuanzekuang.png");
    chosen->setSize({SIDE, SIDE});
    chosen->setPosition(SIDE / 2, SIDE / 2);
    item = add<PropItem>(TableMetaHelper::getPropData(pill));
    // Half of what is left over on each side centres the item in the cell.
    item->setPosition((SIDE - PropItem::SIDE) / 2, (SIDE - PropItem::SIDE) / 2);
    addNodeTouchEventListener(*this, [this](const Touch&) { tapped(); });
    refresh();
}

void ExerciseRoomMedicineCellRender::refresh() {
    item->setNumString("x" + std::to_string(feeding.getCount(pill)));
    chosen->setVisible(feeding.getPill() == pill);
}

void ExerciseRoomMedicineCellRender::tapped() {
    // During a feeding the pill can't be changed. Otherwise a tap chooses a pill the player has,
    // or shows where to get one when the count is 0.
    if (feeding.isEating()) return;
    if (feeding.getCount(pill) > 0)
        feeding.take(pill);
    else
        FastgetView::show(item->config);
}

Value ExerciseRoomMedicineCellRender::guideField(std::string_view path) const {
    // 1 for the chosen pill, 0 for the others; unknown paths give an empty value.
    if (path == "guideMark") return int{feeding.getPill() == pill};
    return path == "config.BaseOutfitDic.id" ? Value(pill) : Value();
}
