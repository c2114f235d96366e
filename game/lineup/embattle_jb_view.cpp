/*
 * Writes one line for each bond from the bottom up and measures while doing so. Panel and
 * background get their size only afterwards, when the widest line is known, and the view is
 * centred above the point.
 */
#include "game/lineup/embattle_jb_view.h"

#include "engine/scene/label.h"
#include "engine/scene/nine_slice.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/line_up_rules.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr float LINE = 31, GAP = 10, RIM = 25, INDENT = 20, RISE = 20, WIDTH = 350;
static constexpr TextStyle BOND_LETTERS{.size = 24, .outlineWidth = 2};

// A third part of 1 adds "%" to the amount; a property that the tables don't know is passed over.
static std::string describe(const Bond& bond) {
    std::string text = PartnerTables::getCharacterData(bond.owerKey).name + "： " + bond.jointName;
    for (const Value& addition : splitText(bond.additions, '#').items()) {
        const Value gain = splitText(addition, ':'), property = TableMetaHelper::getProperty(gain[0]);
        if (!property.isNothing())
            text += "  " + property["displayName"].text() + "+" + gain[1].text() + (gain[2] == 1 ? "%" : "");
    }
    return text;
}

EmbattleJBView::EmbattleJBView(Vec2 point) : BaseView(moduleName) {
    const auto bonds = LineUpRules::getPartnerOnBattleJBDic();
    auto* back = add<NineSlice>("#common/panel_night.png");
    float width = WIDTH, y = RIM;
    // Starts with the last bond, since y grows upwards and the first one ends on top.
    for (size_t i = bonds.size(); i-- > 0;) {
        auto* line = add<Label>(describe(*bonds[i]), BOND_LETTERS);
        line->setAnchor(0, 0.5f);
        line->setPosition(RIM + INDENT, y + LINE / 2);
        width = std::max(width, line->getSize().width + 2 * INDENT);
        y += LINE + GAP;
    }
    // Takes back the gap after the last line: two bonds give 25 + 31 + 10 + 31 + 25 = 122.
    setSize({width + 2 * RIM, y - GAP + RIM});
    back->setSize(getSize());
    back->setPosition(getSize().width / 2, getSize().height / 2);
    setAnchor(0.5f, 0);
    setPosition(point.x, point.y + RISE);
}
