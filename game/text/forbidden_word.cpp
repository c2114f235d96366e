/*
 * Masks listed words in what players write. ForbiddenWord() reads the list and hands it to
 * maskWords(), and checkStringLaw() refuses a text as soon as masking would change it.
 */
#include "game/text/forbidden_word.h"

#include "engine/base/utf8.h"
#include "engine/engine.h"

#include <sstream>
#include <vector>

static constexpr std::string_view MASK = "***";
static constexpr const char* WORDS_FILE = "res/text/forbidden_words.txt";

// Read each time: texts are seldom written, and an update may have brought other words. Some editors end
// lines with two characters.
static std::vector<std::string> readWords() {
    std::vector<std::string> words;
    std::istringstream lines{std::string(withoutMark(engine().files.require(WORDS_FILE)))};
    for (std::string word; std::getline(lines, word);) {
        if (word.ends_with('\r')) word.pop_back();
        // An empty word must not get into the list: find() would match it at every position, and
        // maskWords() would insert masks without end.
        if (!word.empty()) words.push_back(word);
    }
    return words;
}

std::string ForbiddenWord(std::string_view text) {
    return maskWords(std::string(text), readWords());
}

bool checkStringLaw(std::string_view text, bool refuseDigits) {
    return (refuseDigits && text.find_first_of("0123456789") != text.npos) || ForbiddenWord(text) != text;
}

std::string maskWords(std::string text, std::span<const std::string> words) {
    // The search goes on behind the mask just written, so a word made of asterisks can't match its
    // own replacement forever.
    for (const std::string& word : words)
        for (size_t at = 0; (at = text.find(word, at)) != text.npos; at += MASK.size())
            text.replace(at, word.size(), MASK);
    return text;
}
