/*
 * Shows the player's equipment, his pieces and the salvage panel under three tabs. The first two
 * share one list, which updateList fills from ModelEquipment; the third has a panel of its own.
 * The window changes no data itself: buttons send requests through the model or open another
 * window, and the model's notices bring the list or a single cell up to date.
 */
#include "game/equipment/equipment_view.h"

#include "engine/widgets/list_view.h"
#include "game/equipment/grow_view.h"
#include "game/equipment/model_equipment.h"
#include "game/equipment/recover_panel.h"
#include "game/items/fastget_view.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

static constexpr Color ENOUGH{25, 225, 49}, LACKING{241, 233, 129};
static constexpr double FRAME = 1. / 30;
// What each tab says when there is nothing in it.
static constexpr const char* NOTHING[] = {"", "还没有装备", "挑战英雄副本，便能得到装备碎片", ""};

EquipmentView::EquipmentView(Value config) : BaseView(moduleName, std::move(config)) {
    loadSheet("equipment0");
    loadLayout("equipment");
    setHandle("btnClose", [this] { close(); });
    tabs.set(*this, {"btnWhole", "btnPieces", "btnSalvage"}, [this](int tab) { onTabSelected(tab); });
    listen(model<ModelEquipment>(),
           {ModelEquipment::EQUIPMENT_ADDED_NOTIFY, ModelEquipment::EQUIPMENT_RECOVER_NOTIFY},
           [this] { updateList(); });
    // A change in the bag can alter the pieces on show, but not the list of whole equipment.
    listen(Event::NOTIFY_PROP_UPDATE, [this] {
        if (tabs.getChosen() == Pieces) updateList();
    });
    // The answer raises EQUIPMENT_ADDED_NOTIFY, which fills the list through the listener above.
    if (!model<ModelEquipment>().isKnown()) model<ModelEquipment>().getEquipmentInfo_REQ();
}

// The window and the things in it have a frame each, so that none takes long.
void EquipmentView::onEnter() {
    BaseView::onEnter();
    after(2 * FRAME, [this] { updateList(); });
}

void EquipmentView::onTabSelected(int tab) {
    // The panel is made when its tab is first opened, then kept and only shown or hidden. Until
    // then the pointer is null, hence the check in the next line.
    if (tab == Recover && !panelRecover) panelRecover = getWidget("recover").add<EquipmentRecoverPanel>();
    if (panelRecover) tab == Recover ? panelRecover->show() : panelRecover->hide();
    setVisible("list", tab != Recover);
    // Both lists use the same widget with keys of different kinds, panoplyKey and seq. Emptying it
    // first keeps a cell of one tab from being taken for one of the other.
    getWidget<ListView>("list").clear();
    updateList();
}

void EquipmentView::updateList() {
    // Tabs and notices can call this before the window is on the stage; the delayed call from
    // onEnter then does the filling.
    if (!isRunning()) return;
    const auto& all = model<ModelEquipment>();
    if (tabs.getChosen() == Whole) {
        // The cells keep a reference to the equipment itself. That works because the model never
        // drops a piece from its store, even a salvaged one.
        fillList(
            "list", all.getEquipmenList(),
            [](const Equipment* one) { return std::make_shared<EquipmentItem>(*one); },
            [](const Equipment* one) { return one->panoplyKey; });
    } else if (tabs.getChosen() == Pieces) {
        fillList(
            "list", all.getEquipmentPiece(),
            [this](const BagItem& item) { return std::make_shared<EquipmentPieceItem>(item, *this); },
            &BagItem::seq);
    }
    // Tabs count from 1, so the first entry of NOTHING only fills place 0.
    setText("labelEmpty", getWidget<ListView>("list").getItemCount() ? "" : NOTHING[tabs.getChosen()]);
}

// --- Equipment

EquipmentItem::EquipmentItem(const Equipment& equipment) : EquipmentCell(moduleName), equipment(equipment) {
    // Turning changes only this cell's flag; updateUI then picks between the properties and the
    // ways to grow.
    setHandle("btnTurn", [this] {
        showsWays = !showsWays;
        updateUI();
    });
    setHandle("btnLevelup", [this] { EquipmentGrowView::show(this->equipment, EquipmentGrowView::Enhance); });
    setHandle("btnStepup", [this] { EquipmentGrowView::show(this->equipment, EquipmentGrowView::Refine); });
    listen(model<ModelEquipment>(),
           {ModelEquipment::EQUIPMENT_QIANG_HUA_NOTIFY, ModelEquipment::EQUIPMENT_JING_LIAN_NOTIFY},
           [this](const Value& news) {
               // The notice goes to the cells of all equipment, so each looks for its own key.
               if (news["panoplyKey"] == this->equipment.panoplyKey) updateUI();
           });
    setVisible("btnTurn", true);
    updateUI();
}

void EquipmentItem::updateUI() {
    show(equipment);
    setText("labelLevel", "Lv." + std::to_string(equipment.stage));
    setText("labelUsed", whoWears(equipment));
    setVisible("properties", !showsWays);
    setVisible("ways", showsWays);
    // A negative width mirrors the arrow, so one picture serves both directions.
    getWidget("btnTurn").setScale(showsWays ? -1.f : 1.f, 1);
}

// --- Pieces

EquipmentPieceItem::EquipmentPieceItem(const BagItem& item, BaseView& window) : EquipmentCell(moduleName) {
    const EquipmentPiece* piece = EquipmentTables::getEquipmentPieceBaseData(item.baseId);
    // An item that the tables don't know leaves the cell bare, with its button still out of sight.
    if (!piece) return;
    showThing(piece->row);
    // Decides the colour, the hint, the button and what a tap does, so that they agree. With 30 of
    // 50 pieces the button leads to where more can be had; with 50 of 50 it makes the equipment.
    const bool isEnough = item.num >= piece->scrapCount;
    setVisible("pieces", true);
    setText("labelCount", std::to_string(item.num) + "/" + std::to_string(piece->scrapCount));
    getWidget("labelCount").setColor(isEnough ? ENOUGH : LACKING);
    setVisible("labelShort", !isEnough);
    setVisible("btnOperate", true);
    setText("btnOperate", isEnough ? "合成" : "获取");
    setPicture("btnOperate", isEnough ? "#common/button_gold_small.png" : "#common/button_ink_small.png");
    // `piece` points into the session's tables and may be kept. `window` is held by reference, so
    // it must outlive this cell.
    setHandle("btnOperate", [this, isEnough, piece, &window] {
        if (isEnough)
            return model<ModelEquipment>().newEquipment_REQ(piece->fatherKey, untilAnswered("btnOperate"));
        FastgetView::show(piece->row, &window);
        AlertView::showMessage("前往获取");
    });
}
