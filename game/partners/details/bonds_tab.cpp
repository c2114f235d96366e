#include "game/partners/details/bonds_tab.h"

#include "game/common/head_item.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/model_role.h"
#include "game/stage/shader_util.h"
#include "game/text/texts.h"

static constexpr float FACE = 84, DARK = -0.7f;

// "攻击+7%", a line for each bonus.
static std::string bonusesOf(const Bond& bond) {
    std::string lines;
    for (const Value& addition : splitText(bond.additions, '#').items()) {
        const Value fields = splitText(addition, ':'), property = TableMetaHelper::getProperty(fields[0]);
        const int mode = fields[2].integer();
        if (property.isNothing() || mode > 1) continue;
        lines += (lines.empty() ? "" : "\n") + property["displayName"].text() + "+" + fields[1].text() +
                 (mode == 1 ? "%" : "");
    }
    return lines;
}

// A member's face, dark as long as he isn't in the line-up. Says whether he is.
static bool showMember(const Cell& cell, int number, int baseId) {
    const std::string place = std::to_string(number);
    const BasePartner& base = PartnerTables::getCharacterData(baseId);
    const Partner* partner = model<ModelRole>().getCharacterByBaseId(baseId);
    const bool isPlaced = partner && partner->isPlaced();
    auto* head = cell.getWidget("head" + place).add<HeadItem>(base.row);
    head->setScale(FACE / HeadItem::SIDE);
    if (!isPlaced) ShaderUtil::doBrights(*head, DARK);
    cell.setText("labelMember" + place, base.name);
    return isPlaced;
}

void CharacterTabComView::refresh() {
    const int id = getPartner().id;
    fillList("list", PartnerTables::getBonds(id), [id](Cell& cell, const Bond& bond) {
        cell.setText("labelName", bond.jointName);
        cell.setText("labelBonuses", bonusesOf(bond));
        bool isActive = showMember(cell, 1, id);
        // There is room for one more.
        if (!bond.otherKeys.empty()) isActive &= showMember(cell, 2, bond.otherKeys.front());
        cell.setVisible("tick", isActive);
    });
}
