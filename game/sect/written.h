#pragma once

#include "engine/widgets/input.h"

// What members write for the sect. Both are for an input whose player has finished: they change what stands
// there and tell him why.

// A name with digits or words that nobody may use is taken away, and one that is too long is cut.
void tidyName(Input& input);
// A text is cut at a width, which counts 1 for a Chinese character, and such words are masked.
void tidyText(Input& input, int width);
