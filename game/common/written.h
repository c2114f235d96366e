#pragma once

#include "engine/widgets/input.h"

// What the player writes for others to read. Both are for an input that he has finished: they change what
// stands there and tell him why. Nothing is sent before he has seen it.

// A name with digits or words that nobody may use is taken away, and one that is too long is cut.
void tidyName(Input& input);
// A text is cut at a width, which counts 1 for a Chinese character, and such words are masked.
void tidyText(Input& input, int width);
