/*
 * Turns a server record into an Opponent with its fields typed and its face looked up, and keeps
 * the record itself for the line-up preview.
 */
#include "game/arena/opponent.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

Opponent::Opponent(const Value& record)
    : location(record["location"].integer()),
      name(record["name"].text()),
      level(record["level"].integer()),
      combat(record["combat"].number()),
      face(faceOf(record["basekey"], record["isnpc"] == 1)),
      record(record) {}

std::string combatText(const Value& combat) {
    return "战力：" + numStringFormat(combat, SEVEN_DIGITS);
}

Value faceOf(const Value& key, bool isNpc) {
    if (isNpc) return TableMetaHelper::getRow(DIC_BASE_NPC, key);
    const Value chosen = TableMetaHelper::getRow(DIC_HEAD_ICON, key);
    // The head icons come first; the partners' table is asked only for a key they lack.
    return chosen.isNothing() ? TableMetaHelper::getRow(DIC_BASE_PARTNER, key) : chosen;
}
