#pragma once

#include <string>
#include <vector>

#include "brush.h"

// One note of an instrument; fails with the unknown name.
std::vector<float> play(const std::string& instrument, double frequency, double seconds, Chance&);
// Whatever sounds has the same five notes, so that all fits together. This reads one, 1 2 3 5 or 6, as a step
// among them; ' after it is an octave up, a comma one down.
int readNote(const std::string& note);
// The frequency of a step.
double pitch(int step);
