#pragma once

#include "engine/base/value.h"

// Who was the first to win at a point of the dungeons, and who did so against the odds: two of the other
// players. Adds "firstName" and "riskName" to a record, and that their fights aren't known yet.
Value withFamousNames(Value record, int table, int point);
// The same with the power of the teams that won there, "firstCombat" and "riskCombat", and the keys by which
// 9.0 plays these fights again. They are fought when somebody asks for the first time.
Value famousFights(int table, int point);
