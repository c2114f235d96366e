#pragma once

#include "engine/base/value.h"

#include <functional>

class Files;

// Reads a JSON text. Fails with an Error that names `source` and the line.
Value readJson(std::string_view text, std::string_view source);
// The same for texts from outside: nothing when it is no JSON.
Value readJsonOrNothing(std::string_view text);
// The JSON in a file that must be there. Where the newest one is damaged, or `check` fails with an Error, an
// older one takes its place, which is logged: a bad update mustn't keep the game from starting.
Value requireJson(const Files& files, std::string_view name,
                  const std::function<void(const Value&)>& check = {});
// Writes a value on one line.
std::string writeJson(const Value& value);
