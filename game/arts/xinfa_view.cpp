#include "game/arts/xinfa_view.h"

#include "engine/widgets/list_view.h"
#include "game/arts/xinfa_item.h"
#include "game/arts/xinfa_recover_panel.h"
#include "game/partners/model_role.h"
#include "game/start/def_modules.h"

XinfaView::XinfaView(Value config) : BaseView(moduleName, std::move(config)) {
    loadSheet("xinfa0");
    loadLayout("xinfa");
    setHandle("btnClose", [this] { close(); });
    tabs.set(*this, {"btnUsed", "btnUnused", "btnPieces", "btnRestore"},
             [this](int tab) { onTabSelected(tab); });
    for (Event event : {Event::XIN_FA_NEW_NOTIFY, Event::XIN_FA_ADDED_NOTIFY, Event::XIN_FA_EQUIP_NOTIFY,
                        Event::XIN_FA_UNEQUIP_NOTIFY})
        listen(event, [this](const Value& news) {
            if (news["success"].isYes()) updateList();
        });
    listen(Event::NOTIFY_PROP_UPDATE, [this] {
        model<ModelXinfa>().updateRedPointState();
        if (tabs.getChosen() == PIECES) updateList();
    });
}

void XinfaView::onTabSelected(int tab) {
    if (tab == RECOVER && !panelRecover) {
        panelRecover = getWidget("recover").add<XinfaRecoverPanel>();
        panelRecover->setPosition(0, 0);
    }
    if (panelRecover) tab == RECOVER ? panelRecover->show() : panelRecover->hide();
    auto& list = getWidget<ListView>("list");
    list.setVisible(tab != RECOVER);
    list.clear();
    updateList();
}

void XinfaView::updateList() {
    const auto& arts = model<ModelXinfa>();
    tabs.setRedVisible(PIECES, model<ModelRole>().getModuleOperateState(MODULE_XIN_FA));
    auto show = [](const Art& art) { return std::make_shared<XinfaItem>(art); };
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
}
