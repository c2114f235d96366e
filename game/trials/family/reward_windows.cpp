/*
 * Three windows built on the same pattern: each takes the host as its config, fills itself from
 * the family that host belongs to or from the layout alone, and ends by closing and handing the
 * config on to FamilyRewards. The first waits for a button, the second for a timer, the third for
 * a tap and then a timer. The host is the one thing passed from step to step.
 */
#include "game/trials/family/reward_windows.h"

#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"
#include "game/trials/family/family_rewards.h"
#include "game/trials/family/hidden_families.h"

#include <algorithm>

using namespace HiddenFamilies;

// Qualities 1 to 4 choose from COLORS, so 3 gives COLORS[2]. Anything else, such as 0 or 5, gets
// the fallback colour instead of an index outside the array.
static Color colorOfName(const Value& quality) {
    static constexpr std::string_view COLORS[] = {color::_ffffff, color::_1ae032, color::_1cc2ee,
                                                  color::_c21ecc};
    const int which = quality.integer();
    return HEX2RGB(which >= 1 && which <= 4 ? COLORS[which - 1] : color::_60553b);
}

static void showReward(Cell& cell, const Value& award) {
    auto item = PropItem::ofAward(award);
    const Value row = item->config;
    cell.setText("labName", row["name"]);
    cell.getWidget("labName").setColor(colorOfName(row["quality"]));
    // Stars come from the partner's row, so an item without a peopleId gets none.
    if (const Value partner = row["peopleId"]; !partner.isNothing())
        item->setStarNum(TableMetaHelper::getRow(DIC_BASE_PARTNER, partner)["stars"].integer());
    cell.getWidget("mainLayer").addChild(std::move(item));
}

HiddenStromView::HiddenStromView(Value host) : BaseView(moduleName, std::move(host)) {
    loadLayout("hiddenStrom");
    const Value family = getHiddenFamilyDicById(familyOf(config.integer()));
    setText("labTitle", formatWithParamsEx("{0}的馈赠", family["name"]));
    const Value awards = listAwards(family["clearSomething"]);
    // A few stand in the middle.
    constexpr float EACH = 144, BETWEEN = 15;
    Widget& list = getWidget("cellListView");
    // There is one gap fewer than cells: three awards need 3 * 159 - 15 = 462. No awards would
    // give -15, which the clamp raises to one cell. The layout's own width is the upper bound and
    // must be at least EACH, as std::clamp needs ordered bounds.
    const float all = static_cast<float>(awards.size()) * (EACH + BETWEEN) - BETWEEN;
    list.setSize({std::clamp(all, EACH, list.getSize().width), list.getSize().height});
    fillList("cellListView", awards, showReward);
    setHandle("btnGet", [this] {
        close();
        model<FamilyRewards>().chooseBonus(config);
    });
}

HiddenFamilyPassText::HiddenFamilyPassText(Value host) : BaseView(moduleName, std::move(host)) {
    constexpr double STAYS = 1;
    loadSheet("hiddenfamily0");
    loadLayout("hiddenPassText");
    setPicture("imgFamily", getNamePicture(familyOf(config.integer())));
    after(STAYS, [this] {
        close();
        model<FamilyRewards>().bringChest(config);
    });
}

HiddenFamilyTreasure::HiddenFamilyTreasure(Value host) : BaseView(moduleName, std::move(host)) {
    loadSheet("hiddenfamily0");
    loadLayout("hiddenTreasure");
    setHandle("Panel_close", [this] { openChest(); });
}

void HiddenFamilyTreasure::openChest() {
    constexpr double STAYS = 0.8;
    // The flag is set and tested in one step, so a second tap during the 0.8 that the open chest
    // stays in view can't ask FamilyRewards again.
    if (std::exchange(isOpen, true)) return;
    setVisible("Panel_close", false);
    setVisible("Panel_open", true);
    after(STAYS, [this] { close(); });
    model<FamilyRewards>().openChest(config);
}
