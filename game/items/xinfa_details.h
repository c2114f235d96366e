#pragma once

#include "engine/base/value.h"

#include <string>

// What an art does at that level and step, in words. Where the tables lack something, it says what.
std::string getXinfaDetails(const Value& artId, int level, int step);
