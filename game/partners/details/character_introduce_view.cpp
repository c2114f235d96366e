/*
 * Opens the partner window with two tabs, where to get the partner and who he is. The second is
 * filled from the tables alone: the skill texts come from the partner's own row, the story from
 * that of his shard.
 */
#include "game/partners/details/character_introduce_view.h"

#include "game/data/table_meta_helper.h"
#include "game/partners/details/get_tab.h"

void CharacterIntroduceView::show(const PartnerEntry& partner) {
    openOverMask(std::make_shared<CharacterIntroduceView>(partner), {.popup = true});
}

CharacterIntroduceView::CharacterIntroduceView(const PartnerEntry& partner)
    : PartnerWindow(moduleName, partner,
                    {{1, "获取", tab<CharacterTabGetView>}, {2, "介绍", tab<CharacterTabIntroduceView>}}) {
    setVisible("btnWX", false);
    for (const char* caption : {"labelLeft", "labelRight"}) setVisible(caption, true);
}

CharacterTabIntroduceView::CharacterTabIntroduceView(PartnerWindow& window)
    : PartnerTab("game.views.characters.tabs.CharacterTabIntroduceView", window, "partnerIntroduction") {}

void CharacterTabIntroduceView::refresh() {
    const BasePartner& base = *getPartner().dicData;
    for (auto [text, column] : {std::pair{"labelCommon", "commonSkillDetail"},
                                {"labelPower", "powerSkillDetail"},
                                {"labelPassive", "passiveSkillDetail"}})
        setText(text, base.row[column]);
    // Looked up by the peopleId column, not by the row's own key; a partner without such a row
    // gets a text that says so.
    const Value shard = TableMetaHelper::getRow(DIC_PROP_PARTNER, base.id, "peopleId");
    setText("labelStory",
            shard.isNothing() ? Value("伙伴" + base.name + "的碎片信息未配置!") : shard["details"]);
}
