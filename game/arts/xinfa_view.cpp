/*
 * Runs the main window of the arts, with tabs for those in use, the unused ones, the pieces and
 * the restoring. The first three share one list, which updateList() fills for the chosen tab, and
 * the last has a panel of its own. A change of tab empties the list before it is filled, while
 * news from the model only fills it again. The second window here just loads its layout and
 * closes.
 */
#include "game/arts/xinfa_view.h"

#include "engine/widgets/list_view.h"
#include "game/arts/xinfa_item.h"
#include "game/arts/xinfa_recover_panel.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

// What each tab says when there is nothing in it.
static constexpr const char* NOTHING[] = {"", "还没有伙伴带着心法，去他们的技能页装备吧", "没有闲置的心法",
                                          "外出探险，便能捡到心法残卷", ""};

XinfaView::XinfaView(Value config) : BaseView(moduleName, std::move(config)) {
    loadSheet("xinfa0");
    loadLayout("xinfa");
    setHandle("btnClose", [this] { close(); });
    tabs.set(*this, {"btnUsed", "btnUnused", "btnPieces", "btnRestore"},
             [this](int tab) { onTabSelected(tab); });
    listen(model<ModelXinfa>(),
           {ModelXinfa::XIN_FA_NEW_NOTIFY, ModelXinfa::XIN_FA_ADDED_NOTIFY, ModelXinfa::XIN_FA_EQUIP_NOTIFY,
            ModelXinfa::XIN_FA_UNEQUIP_NOTIFY, ModelXinfa::XIN_FA_RECOVER_NOTIFY},
           [this](const Value& news) {
               // A refused request has changed nothing, so the list can stay as it is.
               if (news["success"].isYes()) updateList();
           });
    listen(Event::NOTIFY_PROP_UPDATE, [this] {
        // Of the tabs with a list only the pieces depend on the bag.
        if (tabs.getChosen() == PIECES) updateList();
    });
    listen(Event::SHOW_RED_CIRCLE, [this] { showRed(); });
    showRed();
    // Arts that are known already aren't asked for again each time the window opens.
    if (!model<ModelXinfa>().isKnown()) model<ModelXinfa>().getXinfaInfo_REQ();
}

void XinfaView::onTabSelected(int tab) {
    // The panel is made on the first visit to its tab and kept from then on.
    if (tab == RECOVER && !panelRecover) {
        panelRecover = getWidget("recover").add<XinfaRecoverPanel>();
        panelRecover->setPosition(0, 0);
    }
    // Each change to another tab hides the panel, and with that the choice of arts is forgotten.
    if (panelRecover) tab == RECOVER ? panelRecover->show() : panelRecover->hide();
    auto& list = getWidget<ListView>("list");
    list.setVisible(tab != RECOVER);
    // The rows of the former tab must go first: arts are told apart by wakeKey and pieces by seq,
    // and the two could share a number.
    list.clear();
    updateList();
}

void XinfaView::showRed() {
    tabs.setRedVisible(PIECES, getModuleOperateState(MODULE_XIN_FA));
}

void XinfaView::updateList() {
    const auto& arts = model<ModelXinfa>();
    auto show = [](const Art& art) { return std::make_shared<XinfaItem>(art); };
    // RECOVER has no case here, so the list stays empty behind the panel.
    switch (tabs.getChosen()) {
    case USED:
        fillList("list", arts.getXinfaInstanceUsed(), show, &Art::wakeKey);
        break;
    case UNUSED:
        fillList("list", arts.getXinfaInstanceUnused(), show, &Art::wakeKey);
        break;
    case PIECES:
        fillList(
            "list", arts.getXinfaPiece(),
            [this](const ModelXinfa::Piece& piece) { return std::make_shared<XinfaPieceItem>(piece, *this); },
            [](const ModelXinfa::Piece& piece) { return piece.item.seq; });
    }
    // Who has none at all reads how to come by the first.
    const bool hasArts = !arts.getXinfaInstanceUsed().empty() || !arts.getXinfaInstanceUnused().empty();
    // A player without arts who opens the unused ones reads the text of PIECES, which sends him
    // exploring. If he has arts but all are in use, he reads that none is idle. RECOVER keeps its
    // own empty text, as the panel speaks for itself.
    const int tab = hasArts || tabs.getChosen() == RECOVER ? tabs.getChosen() : PIECES;
    setText("labelEmpty", getWidget<ListView>("list").getItemCount() ? "" : NOTHING[tab]);
}

XinfaAdditionView::XinfaAdditionView(Value config) : BaseView(moduleName, std::move(config)) {
    loadLayout("xinfaAddition");
    setHandle("btnClose", [this] { close(); });
}
