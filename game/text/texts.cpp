/*
 * Reads the small list language of the data tables, measures and cuts typed texts, and fills
 * templates. Award texts are split at '#' into entries, at '$' into alternatives and at ':' into
 * fields; the three award functions share readAward() and so agree on the alternative. The width
 * functions step through whole characters, so a cut never falls inside one.
 */
#include "game/text/texts.h"

#include "engine/base/random.h"
#include "engine/base/utf8.h"
#include "engine/engine.h"

#include <algorithm>
#include <cmath>

// Widths are sums of weights such as 2/3, which never come out quite even.
static constexpr double TOLERANCE = 0.001;
static constexpr double TEN_THOUSAND = 10000;

std::string trimmed(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r\n";
    const size_t first = text.find_first_not_of(BLANKS);
    if (first == text.npos) return "";
    return std::string(text.substr(first, text.find_last_not_of(BLANKS) + 1 - first));
}

// --- Lists

Value splitText(const Value& text, char separator) {
    // A missing text gives nothing, while an empty one gives a list with one empty piece. "a##b"
    // gives three pieces, the middle one empty.
    if (text.isNothing()) return {};
    Value pieces = List();
    std::string whole = text.text();
    std::string_view rest = whole;
    for (size_t end; (end = rest.find(separator)) != rest.npos; rest.remove_prefix(end + 1))
        pieces.add(rest.substr(0, end));
    pieces.add(rest);
    return pieces;
}

// Which of the alternatives counts: another with every start of the program, but the same wherever the text
// is split.
static const Value& chosenOf(const Value& choices, const Value& text) {
    // Drawn once per run and mixed with the hash of the text, so equal texts give the same index
    // without anything being stored. `choices` must not be empty, as its size is the divisor.
    static const auto start = static_cast<size_t>(randomWhole(0, 1 << 30));
    return choices.items()[(std::hash<std::string_view>()(text.view()) ^ start) % choices.size()];
}

// The fields of one award.
static Value readAward(const Value& piece) {
    // The list of alternatives is a temporary that lives to the end of this statement, long enough
    // for the reference into it.
    return splitText(chosenOf(splitText(piece, '$'), piece), ':');
}

Value listAwards(const Value& text) {
    if (text.text().empty()) return {};
    Value entries = List();
    for (const Value& piece : splitText(text, '#').items()) entries.add(readAward(piece));
    return entries;
}

Value awardSplit(const Value& text) {
    const Value all = listAwards(text);
    if (all.isNothing()) return {};
    Value entries = List();
    for (const Value& entry : all.items()) {
        bool known = false;
        // Compares type and key only, so the first entry keeps its own count: "1:2:800#1:2:50"
        // leaves 800, where sumAwards() gives 850.
        for (const Value& other : entries.items()) known |= other[0] == entry[0] && other[1] == entry[1];
        if (!known) entries.add(entry);
    }
    return entries;
}

Value sumAwards(const Value& text) {
    Value sums = List();
    for (const Value& entry : splitText(text, '#').items()) {
        const Value award = readAward(entry);
        // An entry without type and key is skipped, such as the single empty piece that an empty
        // text gives.
        if (award.size() < 2) continue;
        auto known = std::ranges::find_if(
            sums.list(), [&](const Value& sum) { return sum[0] == award[0] && sum[1] == award[1]; });
        if (known == sums.list().end())
            sums.add(award);
        else
            known->setItem(2, (*known)[2].number() + award[2].number());
    }
    return sums;
}

// --- Widths

static bool isWide(char32_t character) {
    // Everything beyond ASCII counts as wide, not only Chinese.
    return character >= 0x80;
}

double findStrLen(const Value& text, double narrowWeight) {
    int wide = 0, narrow = 0;
    for (char32_t character : charactersOf(text.text())) (isWide(character) ? wide : narrow)++;
    return wide + narrow * narrowWeight;
}

std::string subChina(const Value& text, double start, double end, double narrowWeight) {
    // A letter is narrower than 1, so a start of 1 would otherwise skip the first one.
    if (start <= 1) start = 0;
    std::string whole = text.text();
    std::string_view rest = whole;
    size_t from = whole.size();
    double width = 0;
    while (!rest.empty()) {
        size_t at = whole.size() - rest.size();
        width += isWide(takeCharacter(rest)) ? 1 : narrowWeight;
        // The piece begins with the character whose end reaches `start`. With letters of 0.5,
        // subChina("abcdef", 2, 3) begins at "d", where the width is 2, and ends with "f", where
        // it is 3. The size of the whole text means that no beginning has been found yet.
        if (from == whole.size() && width >= start - TOLERANCE) from = at;
        if (width >= end - TOLERANCE) break;
    }
    return whole.substr(from, whole.size() - rest.size() - from);
}

std::string insertWord(const Value& text, double position, std::string_view word) {
    std::string whole = text.text();
    if (static_cast<double>(whole.size()) < position) return whole;
    // The piece up to the position is measured in bytes, which is the index that insert() needs.
    return whole.insert(subChina(text, 0, position).size(), word);
}

std::string formatStringFixWidth(const Value& text, int width) {
    std::string whole = text.text(), lines;
    std::string_view rest = whole;
    int used = 0;
    while (!rest.empty()) {
        std::string_view from = rest;
        used += isWide(takeCharacter(rest)) ? 3 : 1;
        lines += from.substr(0, from.size() - rest.size());
        // No break is added after the last character, so the text doesn't end in an empty line.
        if (used <= width || rest.empty()) continue;
        lines += '\n';
        used = 0;
    }
    return lines;
}

int getTextLineLen(const Value& text, float width, float fontSize) {
    float whole = engine().typesetter.measure(text.text(), {.size = fontSize}).width;
    // A part of a line takes a whole one: 250 over a width of 100 gives 3.
    return static_cast<int>(std::ceil(whole / width));
}

// --- Templates and numbers

std::string fillPlaceholders(const Value& text, std::span<const Value> params) {
    std::string filled = text.text();
    for (size_t i = 0; i < params.size() && !params[i].isNothing(); i++) {
        std::string placeholder = "{" + std::to_string(i) + "}", value = params[i].text();
        // Goes on behind the inserted value; a value that contains its own placeholder would
        // otherwise be replaced without end.
        for (size_t at = 0; (at = filled.find(placeholder, at)) != filled.npos; at += value.size())
            filled.replace(at, placeholder.size(), value);
    }
    return filled;
}

std::string numStringFormat(const Value& number, double limit) {
    if (number.number() < limit) return number.text();
    // Cut off, not rounded: 159999 gives "15万".
    return shortNumber(std::trunc(number.number() / TEN_THOUSAND)) + "万";
}
