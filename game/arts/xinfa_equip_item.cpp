/*
 * Shows what a partner carries in one art slot, and lets the player fill it. The slot item keeps
 * only the slot and looks its art up on each refresh, so news from the model is enough to bring it
 * up to date. A tap leads to the grow window when there is an art, and otherwise to the window
 * that lists the fitting ones. A pick there goes through equipXinfa() to the model, and the slot
 * hears of the result by XIN_FA_EQUIP_NOTIFY.
 */
#include "game/arts/xinfa_equip_item.h"

#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/arts/xinfa_grow_view.h"
#include "game/items/prop_item.h"
#include "game/session/def_modules.h"
#include "game/stage/alert_view.h"

static constexpr float ICON_SCALE = 0.82f;

XinfaEquipItem::XinfaEquipItem() : BaseView(moduleName) {
    loadSheet("charactersDetail0");
    loadLayout("xinfaSlot");
    cell = getWidget("cell").add<PropItem>();
    cell->setScale(ICON_SCALE);
    setHandle("slot", [this] { open(); });
    listen(model<ModelXinfa>(),
           {ModelXinfa::XIN_FA_EQUIP_NOTIFY, ModelXinfa::XIN_FA_UNEQUIP_NOTIFY,
            ModelXinfa::XIN_FA_LEVEL_UP_NOTIFY, ModelXinfa::XIN_FA_ADDED_NOTIFY},
           [this] { refresh(); });
}

// The slot must be set before refresh(), which finds the art by it.
void XinfaEquipItem::show(const ArtSlot& shown) {
    slot = shown;
    setPicture("slot", ModelXinfa::iconBgConfig(slot));
    refresh();
}

void XinfaEquipItem::refresh() {
    const auto& arts = model<ModelXinfa>();
    const bool isOpen = model<ModelUser>().isModuleOpen(MODULE_XIN_FA);
    const Art* art = arts.getXinfaInstance(slot);
    // An art stays visible even while the module is closed. Only the plus and the red point wait
    // for the opening.
    cell->setVisible(art);
    if (art) cell->setConfig(art->base->row);
    setVisible("level", art);
    setText("labelLevel", art ? Value(art->level) : Value(""));
    setVisible("iconAdd", isOpen && !art);
    setVisible("labelClosed", !isOpen);
    setVisible("red", isOpen && !art && !arts.getFitting(slot).arts.empty());
}

void XinfaEquipItem::open() const {
    const auto& arts = model<ModelXinfa>();
    if (!model<ModelUser>().isModuleOpen(MODULE_XIN_FA))
        return AlertView::showMessage(whenOpen(MODULE_XIN_FA, "{0}级开启心法"));
    if (const Art* art = arts.getXinfaInstance(slot)) return XinfaGrowView::open(art->wakeKey);
    // This asks for any unused art, not for a fitting one. When all of them have the wrong
    // element, the window opens and says so.
    if (arts.getXinfaInstanceUnused().empty()) return AlertView::showMessage("没有心法，请先获取");
    XinfaEquipChooseView::open(slot);
}

// --- Choosing

void XinfaEquipChooseView::open(const ArtSlot& slot, bool isChange) {
    openOverMask(std::make_shared<XinfaEquipChooseView>(slot, isChange), {.opacity = 204, .keepShown = true});
}

XinfaEquipChooseView::XinfaEquipChooseView(const ArtSlot& slot, bool isChange)
    : BaseView(moduleName), slot(slot), isChange(isChange) {
    loadSheet("xinfa0");
    loadLayout("xinfaChoose");
    setHandle("btnClose", [this] { close(); });
    showFitting();
    listen(model<ModelXinfa>(), ModelXinfa::XIN_FA_ADDED_NOTIFY, [this] { showFitting(); });
}

void XinfaEquipChooseView::showFitting() {
    // The list is worked out anew each time, as arts that come by push may fit as well.
    const ModelXinfa::Fitting fitting = model<ModelXinfa>().getFitting(slot, isChange);
    fillList(
        "list", fitting.arts,
        [this](const Art& art) { return std::make_shared<XinfaEquipPickItem>(art, *this); }, &Art::wakeKey);
    const bool isEmpty = fitting.arts.empty();
    // Element 0 means that no neighbour restricts the choice, so there is simply nothing to use.
    // If the neighbour has element 3 and the unused arts are all of element 2, the second text
    // explains the empty list.
    setText("labelEmpty", !isEmpty            ? ""
                          : fitting.five == 0 ? "无可用心法"
                                              : "同一技能装备的心法必须五行属性相同");
    setText("labelHint", isEmpty ? "" : "心法和伙伴五行相同，效果提升20%");
}

void XinfaEquipChooseView::equipXinfa(int64_t wakeKey) {
    // The window doesn't wait for the answer: whoever shows the slot listens for the news.
    model<ModelXinfa>().equipXinfa_REQ(slot, wakeKey);
    close();
}

XinfaEquipPickItem::XinfaEquipPickItem(const Art& art, XinfaEquipChooseView& window) : ArtCell(moduleName) {
    show(art);
    setVisible("btnUse", true);
    // The handler copies the number, because `art` is only lent to the constructor.
    setHandle("btnUse", [&window, key = art.wakeKey] { window.equipXinfa(key); });
}
