#pragma once

#include "engine/base/value.h"

// What levels, realms, qualities, gear and skills make of a partner, by the tables: the attributes of its
// record ("hp", "attack", …), the "others" as an attribute list ("16:4#26:2.5") and "combat". Needs
// "fatherid", and reads "level", "realm", "quality", "equips" and "skills". `more` is an attribute list for
// what else strengthens it: "3:16#5:12".
Value attributesOf(const Value& partner, const Value& more = {});

// The record of a partner who has come to that level, as the answer to 2.4 lists it: the realm is the highest
// that the level allows, the skills are as good as they can be.
Value grownPartner(const Value& base, int level = 1, int quality = 1);

// Whether a partner of so many stars may rise from that level: there is another, and the team has come far
// enough.
bool mayRise(const Value& stars, int level, const Value& teamLevel);

// What the next level of a partner's skill costs and asks for, by the table; nothing at the highest.
Value nextSkillLevel(const Value& partner, const Value& skill);
// Whether there is one, and he and the team have come far enough.
bool isReadyFor(const Value& skillLevel, const Value& partner, const Value& teamLevel);

// How much an attribute list adds to the strength of who has it.
double strengthOf(const Value& attributes);
