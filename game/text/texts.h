#pragma once

#include "engine/base/value.h"

#include <array>
#include <span>
#include <string>

// What every room does with texts: the lists in the data tables, the width of what players type, filled-in
// templates, short numbers. All work on whole characters. A width counts 1 for a Chinese character and the
// narrow weight for a letter or digit.

// The text without the blanks, tabs and line breaks at both ends.
std::string trimmed(std::string_view text);

// The pieces between the separators as a list of texts; nothing for a text that isn't there.
Value splitText(const Value& text, char separator);

// An award text ("1:2:800#2:7001:2") as a list of entries, each the list of its fields: type, key, count. Of
// alternatives ("2:61:1$2:62:1") one is picked at random, the same wherever that text is split. An entry
// whose type and key came before is left out. Nothing for an empty text.
Value awardSplit(const Value& text);
// The same with every entry as it comes, also those of a thing that came before.
Value listAwards(const Value& text);
// All that an award text names in such a list, each thing once with its whole count, in the order in which
// they come first.
Value sumAwards(const Value& text);

// How wide a text is.
double findStrLen(const Value& text, double narrowWeight = 0.5);
// The piece of a text between two widths: subChina(name, 0, 6) is what fits in 6, and a letter that reaches
// beyond it.
std::string subChina(const Value& text, double start, double end, double narrowWeight = 0.5);
// The text with a word put in where its width reaches `position`. A shorter text stays as it is.
std::string insertWord(const Value& text, double position, std::string_view word);
// Breaks a text into lines, each after the character that makes it longer than `width`. Here a Chinese
// character counts 3 and a letter 1.
std::string formatStringFixWidth(const Value& text, int width);
// How many lines of that width a text takes.
int getTextLineLen(const Value& text, float width, float fontSize);

// Puts the parameters in place of "{0}", "{1}" and so on, up to the first that is nothing.
std::string fillPlaceholders(const Value& text, std::span<const Value> params);
template <class... Params>
std::string formatWithParamsEx(const Value& text, const Params&... params) {
    return fillPlaceholders(text, std::array<Value, sizeof...(params)>{Value(params)...});
}

// A count in few characters: from the limit on in ten thousands ("15万"), below it as it is.
std::string numStringFormat(const Value& number, double limit = 100000);
// Where six digits have room.
inline constexpr double SEVEN_DIGITS = 1000000;
