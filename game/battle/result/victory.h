#pragma once

#include "engine/widgets/widget.h"

// The sign of a victory: wings, swords and a shield come together in front of a turning light. Its pictures
// are in the sheet "challenge0".
void showVictory(Widget& place);
