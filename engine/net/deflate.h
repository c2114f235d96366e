#pragma once

#include <string>
#include <string_view>

// Unpacks a zlib stream. Fails with an Error when it is damaged, cut short, or grows beyond `largest` bytes.
std::string inflated(std::string_view packed, size_t largest);
// Packs bytes into a zlib stream.
std::string deflated(std::string_view bytes);
