/*
 * Lets the player pick idle equipment, up to MOST_AT_ONCE pieces, and salvage it. The panel holds
 * the picked keys in `chosen`, filled by btnAuto or by the choosing window, which works on a copy
 * and hands it back when confirmed. updateUI() runs after a new selection, on show() and at each
 * equipment event; it drops the keys that no longer qualify and redraws the slots. That is also
 * how salvaged pieces leave, since sending the request doesn't touch `chosen`.
 */
#include "game/equipment/recover_panel.h"

#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "game/equipment/model_equipment.h"
#include "game/equipment/questions.h"
#include "game/items/prop_item.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"

#include <algorithm>

static constexpr const char* NOTHING_IDLE = "没有闲置的装备";

EquipmentRecoverPanel::EquipmentRecoverPanel() : BaseView(moduleName) {
    loadLayout("equipmentRecover");
    setAnchor(0, 0);
    setPosition(0, 0);
    for (size_t i = 1; i <= ModelEquipment::MOST_AT_ONCE; i++) {
        cells.push_back(getWidget("slot" + std::to_string(i)).add<PropItem>());
        setHandle("btnAdd" + std::to_string(i), [this] {
            // The window gets a copy of the selection, so closing it without confirming changes
            // nothing here. The callback is tied to the panel's lifetime because it writes to the
            // panel's members.
            EquipRecoverChooseView::show(chosen, lifetime().guard([this](const std::vector<int64_t>& keys) {
                chosen = keys;
                updateUI();
            }));
        });
    }
    setHandle("btnHelp", [] { AlertView::showMessage("伙伴穿着的装备不能分解"); });
    // Replaces the selection and doesn't fill it up: earlier picks are dropped, and of seven idle
    // pieces the first five in the model's order are taken.
    setHandle("btnAuto", [this] {
        chosen.clear();
        for (const Equipment* equipment : model<ModelEquipment>().getEquipmentInstanceUnused())
            if (chosen.size() < ModelEquipment::MOST_AT_ONCE) chosen.push_back(equipment->panoplyKey);
        if (chosen.empty()) AlertView::showMessage(NOTHING_IDLE);
        updateUI();
    });
    setHandle("btnRecover", [this] {
        // This has to come before chosen.front(), which is undefined for an empty vector.
        if (chosen.empty()) return AlertView::showMessage("没有选择装备哦~");
        askToSalvage(*model<ModelEquipment>().getEquipmentInstance(chosen.front())->kind, chosen.size(),
                     lifetime().guard([this] {
                         model<ModelEquipment>().recoverEquipment_REQ(chosen, untilAnswered("btnRecover"));
                     }));
    });
    listen(model<ModelEquipment>(), ModelEquipment::CHANGES, [this] { updateUI(); });
}

void EquipmentRecoverPanel::show() {
    setVisible(true);
    updateUI();
}

// The cells needn't be redrawn here, as show() runs updateUI() before the player can use them
// again.
void EquipmentRecoverPanel::hide() {
    setVisible(false);
    chosen.clear();
}

// What was salvaged, or is worn by now, has left its slot in a flash.
void EquipmentRecoverPanel::updateUI() {
    const auto& all = model<ModelEquipment>();
    // The model still returns a piece that the player no longer has, so a pointer alone proves
    // nothing: `have` and isWorn() decide.
    auto isGone = [&](int64_t key) {
        const Equipment* equipment = all.getEquipmentInstance(key);
        return !equipment || !equipment->have || equipment->isWorn();
    };
    // The flashes come before the erasing, while an index in `chosen` still matches its slot. With
    // keys 7, 8 and 9 and 8 gone, slot 2 flashes, and then 9 moves up from slot 3 to slot 2.
    for (size_t i = 0; i < chosen.size(); i++) {
        if (!isGone(chosen[i])) continue;
        EffectMgr::playOnce(getWidget("slot" + std::to_string(i + 1)), "hecheng_b");
    }
    std::erase_if(chosen, isGone);
    for (size_t i = 0; i < cells.size(); i++) {
        const bool isFilled = i < chosen.size();
        cells[i]->setVisible(isFilled);
        if (isFilled) cells[i]->setConfig(all.getEquipmentInstance(chosen[i])->kind->row);
        setVisible("btnAdd" + std::to_string(i + 1), !isFilled);
    }
}

// --- Choosing

void EquipRecoverChooseView::show(const std::vector<int64_t>& chosen, Chosen confirmed) {
    openOverMask(std::make_shared<EquipRecoverChooseView>(chosen, std::move(confirmed)),
                 {.opacity = 204, .keepShown = true});
}

EquipRecoverChooseView::EquipRecoverChooseView(std::vector<int64_t> before, Chosen confirmed)
    : BaseView(moduleName), chosen(std::move(before)) {
    loadLayout("equipmentChoose");
    setText("labelEmpty", NOTHING_IDLE);
    showIdle();
    listen(model<ModelEquipment>(), ModelEquipment::EQUIPMENT_ADDED_NOTIFY, [this] { showIdle(); });
    setHandle("btnClose", [this] { close(); });
    // The selection is handed over before the window that owns it closes.
    setHandle("btnConfirm", [this, confirmed = std::move(confirmed)] {
        confirmed(chosen);
        close();
    });
}

// Runs again when equipment is added while the window is open. The ticks survive because they are
// read from `chosen` and not from the old check boxes.
void EquipRecoverChooseView::showIdle() {
    const auto idle = model<ModelEquipment>().getEquipmentInstanceUnused();
    fillList(
        "list", idle,
        [this](const Equipment* equipment) {
            const bool isTicked = std::ranges::count(chosen, equipment->panoplyKey);
            return std::make_shared<EquipmentRecoverItem>(*equipment, isTicked, *this);
        },
        &Equipment::panoplyKey);
    setVisible("labelEmpty", idle.empty());
}

// Erasing first keeps a key from standing there twice: ticking a chosen one again only moves it to
// the end, even when the selection is full. With five others chosen, a sixth is refused and
// `chosen` stays as it was.
bool EquipRecoverChooseView::choose(int64_t panoplyKey, bool isTicked) {
    std::erase(chosen, panoplyKey);
    if (!isTicked) return true;
    if (chosen.size() == ModelEquipment::MOST_AT_ONCE) return false;
    chosen.push_back(panoplyKey);
    return true;
}

EquipmentRecoverItem::EquipmentRecoverItem(const Equipment& equipment, bool isTicked,
                                           EquipRecoverChooseView& window)
    : EquipmentCell(moduleName) {
    show(equipment);
    setText("labelLevel", "Lv" + std::to_string(equipment.level));
    auto& box = getWidget<CheckBox>("check");
    box.setVisible(true);
    // Set before the handler is attached, so that restoring a tick doesn't pass through choose().
    box.setChecked(isTicked);
    // A refused tick is taken back at once, so the box agrees with `chosen`. Should setChecked()
    // call this handler again, choose() returns true for an unticked box and it ends there.
    box.setChangeHandler([&window, &box, key = equipment.panoplyKey](bool isTicked) {
        if (window.choose(key, isTicked)) return;
        box.setChecked(false);
        AlertView::showMessage("一次最多分解" + std::to_string(ModelEquipment::MOST_AT_ONCE) + "件装备");
    });
}
