/*
 * Fills the cell of one art from the xinfaCell layout. The PropItem is made once and gets a new
 * thing with each show(); the version for an owned art goes through the general one and then
 * writes the level.
 */
#include "game/arts/art_cell.h"

#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/items/xinfa_details.h"

// A common, a power or a passive skill: 1 to 3.
static std::string skillSign(int type) {
    static constexpr const char* SIGNS[] = {"pu", "nu", "bei"};
    // Types count from 1 and the array from 0, so a type outside 1 to 3 must not get here.
    return std::string("#xinfa/xinfa_tu_") + SIGNS[type - 1] + ".png";
}

ArtCell::ArtCell(std::string moduleName) : BaseView(std::move(moduleName)) {
    loadLayout("xinfaCell");
    cell = getWidget("cell").add<PropItem>();
}

void ArtCell::show(const Art& art) {
    show(*art.base, art.base->row, art.level, art.stage);
    setText("labelLevel", "Lv." + std::to_string(art.level));
}

void ArtCell::show(const BaseArt& art, const Value& thing, int level, int stage) {
    cell->setConfig(thing);
    // Type 0 serves any skill and has no sign, hence no badge.
    const bool isOfOneSkill = art.type >= 1 && art.type <= 3;
    setVisible("badge", isOfOneSkill);
    if (isOfOneSkill) setPicture("badge", skillSign(art.type));
    ItemQuality::showName(getWidget("labelName"), thing);
    setText("labelEffect", getXinfaDetails(art.id, level, stage));
}
