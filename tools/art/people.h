#pragma once

#include "piece.h"

// The line with all that is known of its person, who=NAME or the one that it is named after. What the line
// says itself comes first.
Piece described(Piece);
