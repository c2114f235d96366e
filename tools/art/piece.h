#pragma once

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

// One line of an art file: what is drawn, how large, of which kind, and the words that shape it.
struct Piece {
    std::string name;
    int width = 0;
    int height = 0;
    std::string kind;
    std::vector<std::string> looks;
    std::vector<std::string> texts;
    std::map<std::string, std::string> settings;
    std::string place;

    // Whether the line holds this look.
    bool is(const std::string& look) const;
    // The first of the choices that the line holds, or the first choice of all.
    std::string oneOf(const std::vector<std::string>& choices) const;
    // The number set with key=..., or the fallback.
    double number(const std::string& key, double fallback) const;
    // All texts of the line, one below the other.
    std::string text() const;
    // A number that is the same for the same name at every build.
    uint32_t seed() const;
};

// A keyword line with the frames below it.
struct Entry {
    std::string keyword;
    Piece piece;
    std::vector<Piece> frames;
    // All its lines as written.
    std::string source;
};

// A fault in an art file; the message begins with file and line.
struct ArtError : std::runtime_error {
    ArtError(const std::string& place, const std::string& fault) : std::runtime_error(place + ": " + fault) {}
};

// Reads an art file's text; `file` stands in error messages.
std::vector<Entry> readArt(const std::string& content, const std::string& file);
