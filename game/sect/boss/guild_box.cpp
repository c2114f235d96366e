/*
 * Shows the chests of one fallen boss and draws them anew whenever ModelGuildBoss changes. The
 * constructor first draws what the model holds and then asks for newer data, whose arrival
 * refreshes the window.
 */
#include "game/sect/boss/guild_box.h"

#include "game/items/prop_item.h"
#include "game/text/texts.h"

void GuildBox::show(int boss) {
    openOverMask(std::make_shared<GuildBox>(boss), {.popup = true});
}

GuildBox::GuildBox(int boss) : BaseView(moduleName), boss(boss) {
    loadSheet("guild0");
    loadSheet("guildFight0");
    loadLayout("guildBox");
    setHandle("btnClose", [this] { close(); });
    listen(model<ModelGuildBoss>(), ModelGuildBoss::CHANGES, [this] { refresh(); });
    refresh();
    model<ModelGuildBoss>().reqGuildFightData();
}

void GuildBox::refresh() {
    const GuildBoss* found = model<ModelGuildBoss>().getBoss(boss);
    // At midnight he is back.
    if (!found || !found->isDown()) return closeWithWindows();
    fillList("ScrollView", found->boxes, [this](Cell& cell, const Value& award, int i) {
        // An empty text means that nobody has opened this chest yet.
        const bool isOpen = !award.text().empty();
        cell.setVisible("btnOpen", !isOpen);
        cell.setVisible("stamp", isOpen);
        if (isOpen) cell.getWidget("award").addChild(PropItem::ofAward(awardSplit(award)[0]));
        cell.setText("number", i + 1);
        cell.setHandle("btnOpen", [this, &cell, i] {
            // Cells count from 0, but chests from 1 for both player and server: the first cell
            // asks for chest 1.
            model<ModelGuildBoss>().reqGetBossBoxData(boss, i + 1, cell.untilAnswered("btnOpen"));
        });
    });
}
