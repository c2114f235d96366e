#pragma once

#include "engine/base/value.h"

// Who was the first to win at a point of the dungeons, and who did so against the odds: two of the other
// players. Adds "firstName", "firstCombat" and "firstReportKey" to a record, and the same for "risk".
Value withFame(Value record, int point);
// Fills the keys by which 9.0 plays these fights again. They are fought when somebody asks for the first
// time.
Value withReports(Value record, int table, int point);
