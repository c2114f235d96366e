/*
 * Shows one partner in tabs, marks those where something can be done, and celebrates his changes.
 * Property news about him reaches celebrate(), which shows a change of combat at once and gathers
 * the changes in gains until a short timer floats them together. When the realm view is left,
 * showNewRealm() brings in the new sign and name.
 */
#include "game/partners/details/character_view.h"

#include "game/partners/details/bonds_tab.h"
#include "game/partners/details/gains.h"
#include "game/partners/details/get_tab.h"
#include "game/partners/details/realm_tab.h"
#include "game/partners/details/wx_rules.h"
#include "game/partners/gear/equip_tab.h"
#include "game/partners/model_role.h"
#include "game/partners/skills/skill_tab.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"

#include <algorithm>

// The tabs from the top. Between them stands the one that another room has offered.
static std::vector<PartnerWindow::Tab> listTabs() {
    // Number 5 is left free: an offered tab with that number lands between 羁绊 and 获取 once the list
    // is sorted.
    std::vector<PartnerWindow::Tab> tabs = {{1, "丹药", PartnerWindow::tab<CharacterTabEquipView>},
                                            {2, "境界", PartnerWindow::tab<CharacterTabJJView>},
                                            {3, "技能", PartnerWindow::tab<CharacterTabSkillView>},
                                            {4, "羁绊", PartnerWindow::tab<CharacterTabComView>},
                                            {6, "获取", PartnerWindow::tab<CharacterTabGetView>}};
    if (auto* offered = app().rooms.offered<PartnerWindow::Tab>()) tabs.push_back(*offered);
    std::ranges::sort(tabs, {}, &PartnerWindow::Tab::number);
    return tabs;
}

// Which tab shows that something can be done.
static constexpr struct {
    int tab;
    // Both places must be filled: a missing tip would become the enum's zero value, which
    // refresh() might find among the waiting ones. Hence a tab with a single tip names it twice.
    std::array<ModelRole::Tip, 2> tips;
} WAITING[] = {{1, {ModelRole::FillSlot, ModelRole::RaiseQuality}},
               {2, {ModelRole::RaiseRealm, ModelRole::RaiseRealm}},
               {3, {ModelRole::RaiseSkill, ModelRole::RaiseSkill}}};

// A change of this kind is celebrated elsewhere.
static constexpr int SILENT = 3;
static constexpr double FLOATS_AFTER = 1. / 30;

void CharacterView::show(const PartnerEntry& partner) {
    openOverMask(std::make_shared<CharacterView>(partner), {});
}

CharacterView::CharacterView(const PartnerEntry& partner) : PartnerWindow(moduleName, partner, listTabs()) {
    setHandle("btnWX", [] { WXRules::show(); });
    listen(Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, [this](const Value& news) {
        if (news["id"] == getPartner().data->id) celebrate(news);
    });
    listen(model<ModelRole>(), ModelRole::ROLE_JJ_UPLEVEL_VIEW_EXIT, [this] { showNewRealm(); });
}

void CharacterView::refresh() {
    PartnerWindow::refresh();
    const auto waiting = model<ModelRole>().getCharacterTipData(getPartner().data->id);
    for (auto& [tab, tips] : WAITING)
        setRedPoint(tab, std::ranges::find_first_of(waiting, tips) != waiting.end());
}

void CharacterView::celebrate(const Value& news) {
    const Value changes = news["changes"];
    // Stands before the SILENT check, so a change of combat is shown for that kind too; a change
    // of zero shows nothing.
    if (const int change = changes["combat"].integer()) showCombatChange(getPartner().data->combat, change);
    if (news["changeType"] == SILENT) return;
    for (const Value::Entry& change : changes.fields())
        gains.set(change.name(), gains[change.name()].number() + change.value.number());
    // Each piece of news starts the wait over, so several in quick succession are floated once: +5
    // and then +7 on one property make 12.
    floating.stop();
    floating = after(FLOATS_AFTER, [this] {
        // Emptied even when another window is on top, so that these gains don't turn up later
        // among the next ones.
        const Value risen = std::exchange(gains, Record());
        // A window over this one tells them itself.
        if (viewsManager().getCurrentModuleName().module == moduleName) floatGains(risen);
    });
}

// Its sign and its name fall into their place.
void CharacterView::showNewRealm() {
    for (const char* name : {"iconRealm", "imgRealmName"}) {
        Widget& sign = getWidget(name);
        // Each starts at ten times its size and unseen, and reaches plain size and full opacity
        // together after half a second.
        sign.setScale(10);
        sign.setOpacity(0);
        sign.run(together(scaleTo(0.5, 1), fadeIn(0.5)));
    }
}
