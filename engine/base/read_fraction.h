#pragma once

#include <charconv>

#ifndef __cpp_lib_to_chars
#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <string>
#endif

// std::from_chars for fractions, which the standard library of some phones lacks.
inline std::from_chars_result readFraction(const char* first, const char* last, double& number) {
#ifdef __cpp_lib_to_chars
    return std::from_chars(first, last, number);
#else
    const auto isBehind = [](unsigned char c) {
        return c == 'x' || c == 'X' || !(std::isalnum(c) || c == '.' || c == '-' || c == '+');
    };
    const std::string written(first, std::find_if(first, last, isBehind));
    char* end;
    const double read = std::strtod(written.c_str(), &end);
    const char* after = first + (end - written.c_str());
    if (after == first || *first == '+') return {first, std::errc::invalid_argument};
    // "inf" is a number of its own; this one is too large.
    if (std::isinf(read) && !std::isalpha(static_cast<unsigned char>(after[-1])))
        return {after, std::errc::result_out_of_range};
    number = read;
    return {after, std::errc()};
#endif
}
