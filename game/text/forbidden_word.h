#pragma once

#include <span>
#include <string>
#include <string_view>

// Keeps insults, swindles and false staff out of what players write for each other: names, notices, chat.
// The words stand in res/text/forbidden_words.txt, one a line, and are masked in that order; a word that
// contains another must come first.

// The text with each such word replaced by "***".
std::string ForbiddenWord(std::string_view text);
// True when a name can't be taken: it holds such a word or, if digits are refused, a digit.
bool checkStringLaw(std::string_view text, bool refuseDigits = false);

// The same for any list of words.
std::string maskWords(std::string text, std::span<const std::string> words);
