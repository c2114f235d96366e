#pragma once

#include "engine/base/value.h"

// The binary form in which the game server reads and writes values.
namespace Amf3 {

// Lists become arrays, records become objects without a class. Fails with an Error on endless nesting.
std::string encode(const Value& value);
// Dates read as milliseconds, byte arrays as texts of bytes, objects and dictionaries as records. Fails with
// an Error on anything that is no whole value, nests too deeply or grows out of proportion.
Value decode(std::string_view bytes);

} // namespace Amf3
