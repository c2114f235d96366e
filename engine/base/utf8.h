#pragma once

#include <string>
#include <string_view>

// What stands where a text holds bytes that are no character.
inline constexpr char32_t REPLACEMENT = 0xfffd;

// Takes the first character off a text that isn't empty. Bytes that are none give REPLACEMENT.
inline char32_t takeCharacter(std::string_view& text) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned first = byte(0);
    size_t length = first < 0x80         ? 1
                    : first >> 5 == 0x6  ? 2
                    : first >> 4 == 0xe  ? 3
                    : first >> 3 == 0x1e ? 4
                                         : 0;
    static constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000};
    char32_t character = length < 2 ? first : first & (0x7fu >> length);
    size_t taken = 1;
    while (taken < length && taken < text.size() && byte(taken) >> 6 == 2)
        character = character << 6 | (byte(taken++) & 0x3f);
    bool good = length && taken == length && character >= SMALLEST[length] && character <= 0x10ffff &&
                (character < 0xd800 || character > 0xdfff);
    text.remove_prefix(taken);
    return good ? character : REPLACEMENT;
}

// Puts a character at the end of a text.
inline void appendCharacter(std::string& text, char32_t character) {
    auto add = [&text](char32_t byte) { text += static_cast<char>(byte); };
    if (character < 0x80) return add(character);
    const int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    add((0xff << (7 - more) & 0xff) | character >> 6 * more);
    for (int i = more - 1; i >= 0; i--) add(0x80 | (character >> 6 * i & 0x3f));
}

// The characters of a text.
inline std::u32string charactersOf(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += takeCharacter(text);
    return characters;
}

// Some editors begin a text with a mark that names its encoding.
inline std::string_view withoutMark(std::string_view text) {
    constexpr std::string_view MARK = "\xef\xbb\xbf";
    return text.starts_with(MARK) ? text.substr(MARK.size()) : text;
}

// A byte that isn't the first of its character.
inline bool continuesCharacter(char byte) {
    return (byte & 0xc0) == 0x80;
}

// Where the character behind the one at that place begins, and the one before it.
inline size_t nextCharacter(std::string_view text, size_t at) {
    if (at < text.size()) at++;
    while (at < text.size() && continuesCharacter(text[at])) at++;
    return at;
}
inline size_t previousCharacter(std::string_view text, size_t at) {
    if (at > 0) at--;
    while (at > 0 && continuesCharacter(text[at])) at--;
    return at;
}

// Puts words in the place of a mark, wherever it stands in a text. The words themselves are left as they are.
inline void replaceAll(std::string& text, std::string_view mark, std::string_view words) {
    for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + words.size()))
        text.replace(at, mark.size(), words);
}
