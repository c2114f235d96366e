#include "game/trials/family/reward_windows.h"

#include "game/items/prop_item.h"
#include "game/text/texts.h"
#include "game/trials/family/family_rewards.h"
#include "game/trials/family/hidden_families.h"

using namespace HiddenFamilies;

HiddenStromView::HiddenStromView(Value host) : BaseView(moduleName, std::move(host)) {
    loadLayout("hiddenStrom");
    const Value family = getHiddenFamilyDicById(familyOf(config.integer()));
    setText("labTitle", formatWithParamsEx("{0}的馈赠", family["name"]));
    fillList("cellListView", awardSplit(family["clearSomething"]),
             [](const Value& award) { return PropItem::ofAward(award, PropItem::Named::Yes); });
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
    if (std::exchange(isOpen, true)) return;
    setVisible("Panel_close", false);
    setVisible("Panel_open", true);
    after(STAYS, [this] { close(); });
    model<FamilyRewards>().openChest(config);
}
