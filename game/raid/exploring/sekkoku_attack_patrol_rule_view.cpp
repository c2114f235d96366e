/*
 * Lists the kinds of patrol in a popup and hands the tapped one to the caller's callback before
 * closing itself.
 */
#include "game/raid/exploring/sekkoku_attack_patrol_rule_view.h"

#include "game/account/model_user.h"
#include "game/text/game_color.h"

// A locked patrol stays closed at any VIP level; otherwise reaching the level is enough, so
// vipLevel 3 opens at 3 and vipLevel 0 asks for nothing.
bool PatrolRule::isOpen(const Patrol& patrol) {
    return !patrol.isLocked && model<ModelUser>().getVipLevel() >= patrol.vipLevel;
}

void PatrolRule::show(const LayoutOwner& view, std::string_view label, const Patrol& patrol) {
    if (!patrol.vipLevel) return;
    view.setText(label, "(VIP" + std::to_string(patrol.vipLevel) + "开启)");
    view.getWidget(label).setColor(isOpen(patrol) ? HEX2RGB(color::_1ae032) : Color{255, 0, 0});
}

SekkokuAttackPatrolRuleView::SekkokuAttackPatrolRuleView(const Chosen& chosen) : BaseView(moduleName) {
    loadLayout("SekkokuAttackPatrolRule");
    setHandle("btnClose", [this] { close(); });
    fillList("layer", RaidTables::getCapturePatrolTypeDisList(), [=, this](Cell& cell, const Patrol& patrol) {
        cell.setPicture("imgName", "#sekkokuAttack/" + patrol.nameImg);
        cell.setText("labelCycle", std::to_string(patrol.cycle) + "分钟");
        PatrolRule::show(cell, "labelVip", patrol);
        // A closed patrol keeps its row and its red label but gets no handler, so a tap on it
        // chooses nothing.
        if (!PatrolRule::isOpen(patrol)) return;
        // The handler copies the callback and the patrol, since both are references that may be
        // gone by the time of the tap.
        cell.setHandle([=, this] {
            chosen(patrol);
            close();
        });
    });
}

void SekkokuAttackPatrolRuleView::show(const Chosen& chosen) {
    openOverMask(std::make_shared<SekkokuAttackPatrolRuleView>(chosen), {.opacity = 220, .popup = true});
}
