#pragma once

#include "engine/base/value.h"

// Reads a JSON text. Fails with an Error that names `source` and the line.
Value readJson(std::string_view text, std::string_view source);
// The same for texts from outside: nothing when it is no JSON.
Value readJsonOrNothing(std::string_view text);
// Writes a value on one line.
std::string writeJson(const Value& value);
