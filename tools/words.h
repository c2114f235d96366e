#pragma once

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <vector>

constexpr size_t ANY_NUMBER = SIZE_MAX;

// Shows how a program is called, and ends it.
[[noreturn]] inline void showUsage(const char* usage, bool isAskedFor = false) {
    std::fprintf(isAskedFor ? stdout : stderr, "%s\n", usage);
    std::exit(isAskedFor ? 0 : 2);
}

// The words that a program was called with, at least and at most so many. Whoever asks for "--help", names an
// option that there isn't or gives another number of words is shown how the program is called.
inline std::vector<std::string> readWords(int count, char** given, const char* usage, size_t least,
                                          size_t most, std::string_view option = {}) {
    std::vector<std::string> words(given + 1, given + count);
    for (const std::string& word : words)
        if (word.starts_with('-') && word != option) showUsage(usage, word == "--help");
    if (words.size() < least || words.size() > most) showUsage(usage);
    return words;
}
