/*
 * Lets the player choose grown arts and have them restored. Panel and choosing window work on one
 * list of numbers in the model: ticks change it at once, closing puts the former list back, and
 * confirming keeps it and tells the panel. updateUI() first drops what can no longer be restored
 * and then fills the slots from the rest. Hiding the panel empties the list.
 */
#include "game/arts/xinfa_recover_panel.h"

#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/arts/model_xinfa.h"
#include "game/items/prop_item.h"
#include "game/session/def_resource.h"
#include "game/stage/alert_view.h"

#include <algorithm>

// How many slots the layout has, and how many arts the automatic choice takes.
static constexpr size_t SLOTS = 5;
static constexpr const char* NOTHING_GROWN = "没有可以还原的心法";

// Gives the model's own list, not a copy: whatever is done to it here holds for panel, window and
// request alike.
static std::vector<int64_t>& choice() {
    return model<ModelXinfa>().tempXinfaRecover;
}

XinfaRecoverPanel::XinfaRecoverPanel() : BaseView(moduleName) {
    loadLayout("xinfaRecover");
    for (size_t i = 1; i <= SLOTS; i++) {
        cells.push_back(getWidget("slot" + std::to_string(i)).add<PropItem>());
        // The choosing window may confirm after the panel has gone, so its callback is guarded.
        setHandle("btnAdd" + std::to_string(i),
                  [this] { XinfaRecoverChooseView::open(lifetime().guard([this] { updateUI(); })); });
    }
    setHandle("btnHelp", [] { AlertView::showMessage("伙伴正在使用的心法不能还原"); });
    setHandle("btnAuto", [this] {
        // What was picked by hand is dropped first. The model lists the best arts first, so of
        // eight grown ones the best five are taken.
        choice().clear();
        for (const Art& art : model<ModelXinfa>().getXinfaInstanceCanRecover())
            if (choice().size() < SLOTS) choice().push_back(art.wakeKey);
        if (choice().empty()) AlertView::showMessage(NOTHING_GROWN);
        updateUI();
    });
    setHandle("btnRecover", [this] {
        if (choice().empty()) return AlertView::showMessage("没有选择心法哦~");
        model<ModelXinfa>().recoverXinfa_REQ(untilAnswered("btnRecover"));
    });
    listen(model<ModelXinfa>(), {ModelXinfa::XIN_FA_RECOVER_NOTIFY, ModelXinfa::XIN_FA_ADDED_NOTIFY},
           [this] { updateUI(); });
    // The true qi in labelQi is a resource and changes without any news of arts.
    listen(Event::NOTIFY_RESOURCE_UPDATE, [this] { updateUI(); });
}

void XinfaRecoverPanel::show() {
    setVisible(true);
    updateUI();
}

void XinfaRecoverPanel::hide() {
    setVisible(false);
    choice().clear();
}

void XinfaRecoverPanel::updateUI() {
    // What has been restored leaves its slot, also when its answer was lost. Who carries an art meanwhile
    // doesn't matter here: the server decides.
    std::erase_if(choice(), [](int64_t key) {
        const Art* art = model<ModelXinfa>().getXinfaInstance(key);
        return !art || !art->hasGrown();
    });
    setText("labelQi", "真气:" + numberToString(model<ModelUser>().getRoleResource(RESOURCE_ZHEN_QI)));
    // The widgets count from 1, the list from 0. The slots close up after the clearing above: if
    // the second of three arts leaves, the third moves from slot 3 to slot 2.
    for (size_t i = 0; i < SLOTS; i++) {
        const Art* art = i < choice().size() ? model<ModelXinfa>().getXinfaInstance(choice()[i]) : nullptr;
        cells[i]->setVisible(art);
        if (art) cells[i]->setConfig(art->base->row);
        setText("labelName" + std::to_string(i + 1), art ? art->base->name : "");
        setVisible("btnAdd" + std::to_string(i + 1), !art);
    }
}

// --- Choosing

void XinfaRecoverChooseView::open(std::function<void()> chosen) {
    openOverMask(std::make_shared<XinfaRecoverChooseView>(std::move(chosen)),
                 {.opacity = 204, .keepShown = true});
}

XinfaRecoverChooseView::XinfaRecoverChooseView(std::function<void()> chosen) : BaseView(moduleName) {
    loadLayout("xinfaRestore");
    showArts();
    listen(model<ModelXinfa>(), ModelXinfa::XIN_FA_ADDED_NOTIFY, [this] { showArts(); });
    // The list is copied here, before anything can be ticked, so closing undoes all ticks. The
    // panel needn't be told, as it still shows that former choice.
    setHandle("btnClose", [this, before = choice()] {
        choice() = before;
        close();
    });
    // The callback runs before close(), which may end the window that owns it.
    setHandle("btnConfirm", [this, chosen = std::move(chosen)] {
        chosen();
        close();
    });
}

void XinfaRecoverChooseView::showArts() {
    const std::vector<Art> arts = model<ModelXinfa>().getXinfaInstanceCanRecover();
    fillList(
        "list", arts, [](const Art& art) { return std::make_shared<XinfaRecoverItem>(art); }, &Art::wakeKey);
    setText("labelEmpty", arts.empty() ? NOTHING_GROWN : "");
}

XinfaRecoverItem::XinfaRecoverItem(const Art& art) : ArtCell(moduleName) {
    show(art);
    auto& box = getWidget<CheckBox>("check");
    box.setVisible(true);
    // The tick is read from the list, so it survives when new arts make the rows anew.
    box.setChecked(std::ranges::count(choice(), art.wakeKey));
    box.setChangeHandler([key = art.wakeKey](bool isTicked) {
        // Erasing first keeps a number from standing there twice. An art that is unticked and
        // ticked again goes to the end: 7, 9 becomes 9, 7, and the slots follow that order.
        std::erase(choice(), key);
        if (isTicked) choice().push_back(key);
    });
}
