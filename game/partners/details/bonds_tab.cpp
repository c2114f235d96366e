/*
 * Lists the bonds of the chosen partner, each with its name, its bonuses and the faces of its
 * members. refresh() takes the bonds from the tables and fills a cell for each; showMembers() lays
 * out the faces and calls showMember() for each of them, which asks ModelRole whether that member
 * is placed. The answers come back as one bool that decides about the tick.
 */
#include "game/partners/details/bonds_tab.h"

#include "engine/engine.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/text.h"
#include "game/common/head_item.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/looks.h"
#include "game/partners/model_role.h"
#include "game/stage/shader_util.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr float FACE = 84, STEP = 118, ELEMENT = 50, DARK = -0.7f;
static const TextStyle NAME{.size = 19, .outlineWidth = 1, .align = TextStyle::Align::Center};

// "攻击+7%", a line for each bonus.
static std::string bonusesOf(const Bond& bond) {
    std::string lines;
    // Additions are joined by '#', and each holds property, amount and mode, split by ':'. With
    // "3:7:1#4:50:0" the first line ends in +7% and the second in +50; an unknown property or a
    // mode above 1 is left out.
    for (const Value& addition : splitText(bond.additions, '#').items()) {
        const Value fields = splitText(addition, ':'), property = TableMetaHelper::getProperty(fields[0]);
        const int mode = fields[2].integer();
        if (property.isNothing() || mode > 1) continue;
        lines += (lines.empty() ? "" : "\n") + property["displayName"].text() + "+" + fields[1].text() +
                 (mode == 1 ? "%" : "");
    }
    return lines;
}

// A member's face with his name, dark as long as he isn't in the line-up. Says whether he is.
static bool showMember(Node& place, int baseId) {
    const BasePartner& base = PartnerTables::getCharacterData(baseId);
    const Partner* partner = model<ModelRole>().getCharacterByBaseId(baseId);
    // The player may not have this partner at all; the null pointer then counts as not placed.
    const bool isPlaced = partner && partner->isPlaced();
    auto* head = place.add<HeadItem>(base.row);
    head->setScale(FACE / HeadItem::SIDE);
    head->setPosition(0, 40);
    // A face that nobody has drawn has no sign either.
    const bool isDrawn = !base.icon.empty() && engine().pictures.find("res/head/" + base.icon).texture;
    if (isDrawn && base.category) {
        auto* element = head->add<Sprite>("#common/wuxing_tu_dikuang.png");
        element->setSize({ELEMENT, ELEMENT});
        element->setPosition(ELEMENT / 3, HeadItem::SIDE - ELEMENT / 3);
        auto* glyph = element->add<Sprite>(PartnerLooks::elementGlyph(base.category));
        glyph->setSize({ELEMENT * 3 / 4, ELEMENT * 3 / 4});
        glyph->setPosition(ELEMENT / 2, ELEMENT / 2);
    }
    if (!isPlaced) ShaderUtil::doBrights(*head, DARK);
    auto* name = place.add<Text>(base.name, NAME);
    name->setSize({STEP - 12, 0});
    name->setOneLine(true);
    name->setPosition(FACE / 2, 20);
    return isPlaced;
}

// Side by side; more than two are smaller. Says whether all of them are in the line-up.
static bool showMembers(Widget& room, const std::vector<int>& members) {
    constexpr float GAP = STEP - FACE;
    // The last face needs no gap behind it, so one GAP is added to the width. In a room 202 wide,
    // two members get (202 + 34) / 236 = 1 and three get 236 / 354, about 0.67. The divisor is
    // never zero, as refresh() puts the partner himself first.
    const float scale =
        std::min(1.f, (room.getSize().width + GAP) / (STEP * static_cast<float>(members.size())));
    bool areAllPlaced = true;
    float x = 0;
    for (int member : members) {
        auto* place = room.add<Node>();
        place->setScale(scale);
        place->setPosition(x, (1 - scale) * room.getSize().height / 2);
        if (x > 0) place->add<Sprite>("#common/zhuangbei-icon-jiahao2.png")->setPosition(-GAP / 2, 82);
        // No short-circuit here: with && the faces after the first absent member would not be
        // drawn.
        areAllPlaced &= showMember(*place, member);
        x += STEP * scale;
    }
    return areAllPlaced;
}

void CharacterTabComView::refresh() {
    const int id = getPartner().id;
    const std::vector<Bond>& bonds = PartnerTables::getBonds(id);
    // So many don't fit.
    setVisible("shade", bonds.size() >= 4);
    auto& list = fillList("list", bonds, [id](Cell& cell, const Bond& bond) {
        cell.setText("labelName", bond.jointName);
        cell.setText("labelBonuses", bonusesOf(bond));
        std::vector<int> members{id};
        members.insert(members.end(), bond.otherKeys.begin(), bond.otherKeys.end());
        cell.setVisible("tick", showMembers(cell.getWidget("members"), members));
    });
    // Another partner starts at the top; a refresh for the same one doesn't scroll the list back.
    if (std::exchange(shown, id) != id) list.scrollTo(0);
}
