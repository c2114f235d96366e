/*
 * Fills the bar's layout for one member: level, quality and the mark for being placed come from
 * the member itself, while face, element and stars come from the partner's base data.
 */
#include "game/lineup/embattle_list_role.h"

#include "game/lineup/half_portrait.h"
#include "game/partners/looks.h"
#include "game/partners/partner_tables.h"
#include "game/stage/display.h"

static constexpr float STAR_WIDTH = 25;

EmbattleListRole::EmbattleListRole(const LineUpMember& member)
    : BaseView(moduleName, Record{{"id", member.id}, {"fatherid", member.fatherid}}) {
    loadLayout("embattleRow");
    const BasePartner& base = PartnerTables::getCharacterData(member.fatherid);
    // Without a picture for this quality the layout keeps its own.
    if (const std::string bar = PartnerTables::getQualityImg(member.quality, 3); !bar.empty())
        setPicture("quality", "#" + bar);
    showHalfPortrait(getWidget("face"), base.half, 0.165f, 0.545f);
    setText("labelLevel", "Lv" + std::to_string(member.level));
    setPicture("imgElement", PartnerLooks::elementGlyph(base.category));
    Node& strip = getWidget("stars");
    // Aligned to the right: three stars begin 75 before the strip's end.
    strip.addChild(display::getStar(base.stars))
        ->setPosition(strip.getSize().width - STAR_WIDTH * static_cast<float>(base.stars), 0);
    setVisible("tagPlaced", member.isPlaced());
}
