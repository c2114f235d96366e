#pragma once

#include "engine/base/geometry.h"

#include <string_view>

// The colour of a text such as "#e5d996" or "#666", whatever stands before the digits. A text that is no
// colour gives white.
constexpr Color HEX2RGB(std::string_view text) {
    if (text.size() != 7 && text.size() != 4) return {};
    int digits[6]{};
    for (size_t i = 0; i < 6; i++) {
        char c = text[1 + i % (text.size() - 1)];
        if (c >= '0' && c <= '9')
            digits[i] = c - '0';
        else if (c >= 'a' && c <= 'f')
            digits[i] = c - 'a' + 10;
        else if (c >= 'A' && c <= 'F')
            digits[i] = c - 'A' + 10;
        else
            return {};
    }
    auto part = [&](int i) { return static_cast<uint8_t>(digits[i] * 16 + digits[i + 1]); };
    return {part(0), part(2), part(4)};
}

// The game's colours by their digits: as they are for mark-up, through HEX2RGB for everything else.
namespace color {
inline constexpr std::string_view
    // Texts.
    _f9970a = "#f9970a",
    _1ae032 = "#1ae032", _e5d996 = "#e5d996", _60553b = "#60553b", _f1e881 = "#f1e881", _ed1212 = "#ed1212",
    _fffddb = "#fffddb", _ffffff = "#ffffff", _2c281c = "#2c281c", _aa4e15 = "#aa4e15", _5b360f = "#5b360f",
    _1cc2ee = "#1cc2ee", _e4db95 = "#e4db95", _c21ecc = "#c21ecc", _dcb05a = "#dcb05a",
    // A red that is easy to read on the dark windows.
    _ff785f = "#ff785f",
    // Outlines, as _5b360f too.
    _12b543 = "#12b543", _701d00 = "#701d00", _455776 = "#455776", _714226 = "#714226", _12100f = "#12100f",
    _e7ef16 = "#e7ef16", _ef5e16 = "#ef5e16", _ef5e1f = "#ef5e1f", _aa3800 = "#aa3800";
} // namespace color
