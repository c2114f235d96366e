/*
 * Shows one place of the wheel in one of three states, which is fixed at construction and decides
 * which layer of the layout is seen. After that only the selection changes, through select.
 */
#include "game/lineup/embattle_preview_cell.h"

#include "game/account/model_user.h"
#include "game/lineup/half_portrait.h"
#include "game/partners/line_up_rules.h"

static constexpr float SMALL = 0.7f, BREATH = 0.85f;
static constexpr double BREATHES = 1.25;

EmbattlePreviewCell::EmbattlePreviewCell(State state, const Partner* partner,
                                         std::function<void()> openLineUp)
    : BaseView(moduleName), state(state), partner(partner) {
    loadLayout("embattlePreviewCellUI");
    setAnchor(0.5f, 0.5f);
    getWidget("frameLayer").setScale(SMALL);
    setVisible("nameLayer", state == Placed);
    setVisible("limitLayer", state == Locked);
    setVisible("addLayer", state == Free);
    if (state == Placed) {
        // A placed cell reads its partner without a check, so it must be given one; the other
        // states get by with nullptr.
        showHalfPortrait(getWidget("partnerLayer"), partner->base->half, 0.165f, 0.555f);
        setText("labName", partner->base->name);
    } else if (state == Locked) {
        const auto next = LineUpRules::getNextOpenLevel(model<ModelUser>().getLevel());
        setText("labLimt", next ? "Lv" + std::to_string(next->level) + "开启" : "");
    } else {
        for (const char* anywhere : {"btnAdd", "frameLayer"}) setHandle(anywhere, openLineUp);
    }
}

void EmbattlePreviewCell::select(bool on) {
    // Selecting twice changes nothing, so the breathing isn't interrupted.
    if (std::exchange(isSelected, on) == on) return;
    // The selected cell gets order 1, in front of its neighbours with 0, since it has grown to
    // full size.
    setOrder(on);
    setVisible("selected", on);
    getWidget("frameLayer").setScale(on ? 1 : SMALL);
    Widget& portrait = getWidget("partnerLayer");
    portrait.stopActions();
    // Stopping leaves the portrait somewhere between 0.85 and 1, so it starts again from 1.
    portrait.setScale(1);
    if (on) portrait.run(forever(sequence(scaleTo(BREATHES, BREATH), scaleTo(BREATHES, 1))));
}
