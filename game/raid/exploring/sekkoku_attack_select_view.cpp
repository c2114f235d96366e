/*
 * Lets the player pick a partner for exploring and reports the choice as a heroKey. The raid teams
 * model gives the list, while name, quality, combat and realm of a partner come from the role
 * model by the same key. A tap runs the callback and then closes the window.
 */
#include "game/raid/exploring/sekkoku_attack_select_view.h"

#include "game/items/item_quality.h"
#include "game/partners/looks.h"
#include "game/raid/line_up/raid_member.h"
#include "game/raid/model_raid_teams.h"
#include "game/text/texts.h"

SekkokuAttackSelectView::SekkokuAttackSelectView(Chosen given)
    : BaseView(moduleName), chosen(std::move(given)) {
    loadSheet("SekkokuAttackWindows0");
    loadLayout("SekkokuAttackSelect");
    setHandle("btnClose", [this] { close(); });
    // How far a finger that chooses may move.
    getWidget<ListView>("scroll").setTapDistance(41.75f);
    fillList("scroll", model<ModelRaidTeams>().getExplorersToChoose(),
             [this](Cell& cell, const RaidPartner& partner) { showPartner(cell, partner); });
}

SekkokuAttackSelectView* SekkokuAttackSelectView::show(Chosen chosen) {
    auto view = std::make_shared<SekkokuAttackSelectView>(std::move(chosen));
    openOverMask(view, {.opacity = 220, .popup = true});
    // The pointer gives no ownership: the caller must not keep the view alive or delete it through
    // this.
    return view.get();
}

void SekkokuAttackSelectView::showPartner(Cell& cell, const RaidPartner& partner) {
    const Partner* known = model<ModelRole>().getCharacter(partner.heroKey);
    // A partner whom the role model doesn't know leaves an empty cell without a handler.
    if (!known) return;
    cell.getWidget("head").addChild(EmbattleRole::inList(raidMember(partner)));
    cell.setText("labelName", known->base->name);
    cell.getWidget("labelName").setColor(PartnerQuality::getQualityColor(known->quality));
    cell.setText("labelCombat", "战力: " + numStringFormat(known->combat, SEVEN_DIGITS));
    const Realm* realm = PartnerTables::getCharacterJJBaseInfo(known->realm, known->base->stars);
    if (realm && !realm->iconName.empty()) PartnerLooks::showIcon(cell.getWidget("iconRealm"), realm->icon);
    // Whoever is exploring already is shown in full but can't be tapped. The handler keeps just
    // the key, so it doesn't depend on the partner record staying in place.
    if (partner.isExploring()) return;
    cell.setHandle([this, heroKey = partner.heroKey] {
        chosen(heroKey);
        close();
    });
}
