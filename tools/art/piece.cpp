/*
 * Turns the text of an art file into entries and answers questions about the words of one piece.
 * readArt() goes line by line: a keyword at the margin begins an entry, while indented lines and
 * those with a bar add to the latest one, so the order of lines matters. split() cuts a line into
 * words and marks which are text, and readPiece() sorts them into name, size, kind, looks, texts
 * and settings. A person's line is rewritten as three ordinary ones that take the same path.
 * Faults found on the way are thrown as ArtError with file and line.
 */
#include "piece.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

bool Piece::is(const std::string& look) const {
    return std::find(looks.begin(), looks.end(), look) != looks.end();
}

// The line's order wins over that of the choices: for the choices a and b, the line "b a" gives b.
// The choices must not be empty, as the first is the fallback.
std::string Piece::oneOf(const std::vector<std::string>& choices) const {
    for (const auto& look : looks)
        if (std::find(choices.begin(), choices.end(), look) != choices.end()) return look;
    return choices.front();
}

double Piece::number(const std::string& key, double fallback) const {
    auto found = settings.find(key);
    if (found == settings.end()) return fallback;
    try {
        // stod() throws if the text doesn't begin with a number or the number doesn't fit a
        // double; both become an ArtError that names the key.
        return std::stod(found->second);
    } catch (const std::exception&) {
        throw ArtError(place, key + "= needs a number, not " + found->second);
    }
}

std::string Piece::text() const {
    std::string all;
    // The break goes before each text once there is something to part it from: "a" and "b" give
    // "a\nb".
    for (const auto& line : texts) all += (all.empty() ? "" : "\n") + line;
    return all;
}

// seed= comes before who=, and who= before the name. The products wrap at 32 bits, so seed=2 gives
// 1013904226.
uint32_t Piece::seed() const {
    if (settings.contains("seed")) return static_cast<uint32_t>(number("seed", 0)) * 2654435761u;
    const auto who = settings.find("who");
    uint32_t hash = 2166136261u;
    // This is the FNV-1a hash. Bytes are taken as unsigned so that letters beyond ASCII give the
    // same number on every platform. A change here would redraw everybody who has no seed=.
    for (unsigned char c : who == settings.end() ? name : who->second) hash = (hash ^ c) * 16777619u;
    return hash;
}

namespace {

// Words of a line: separated by blanks, "quoted ones" may hold blanks, # at a word's start ends the line.
std::vector<std::pair<std::string, bool>> split(const std::string& line, const std::string& place) {
    // The flag says that a word is text: it was quoted, or it begins with a byte beyond ASCII.
    std::vector<std::pair<std::string, bool>> words;
    for (size_t at = 0; at < line.size();) {
        // A carriage return counts as a blank, so Windows line ends leave no trace in the last
        // word.
        if (line[at] == ' ' || line[at] == '\t' || line[at] == '\r') {
            ++at;
        } else if (line[at] == '#') {
            break;
        } else if (line[at] == '"') {
            size_t end = line.find('"', at + 1);
            if (end == std::string::npos) throw ArtError(place, "a quote is not closed");
            words.emplace_back(line.substr(at + 1, end - at - 1), true);
            at = end + 1;
        } else {
            // Without a further blank the search gives npos, which min() cuts to the line's end. A
            // # or a quote inside a word is passed over here and stays part of it.
            size_t end = std::min(line.find_first_of(" \t\r", at), line.size());
            words.emplace_back(line.substr(at, end - at), static_cast<unsigned char>(line[at]) >= 0x80);
            at = end;
        }
    }
    return words;
}

// Takes the words in a fixed order from `at`: name, perhaps a size, kind, then the rest in any
// order.
Piece readPiece(const std::vector<std::pair<std::string, bool>>& words, size_t at, const std::string& place) {
    Piece piece;
    piece.place = place;
    if (at >= words.size()) throw ArtError(place, "a name is missing");
    piece.name = words[at++].first;
    if (piece.name.front() == '/' || piece.name.find("..") != std::string::npos)
        throw ArtError(place, "a name stays inside the resource folder: " + piece.name);
    int end = 0;
    // A digit in front marks a size. Without one, width and height stay 0, which readArt() relies
    // on for frames. An empty quoted word yields a null character here and is no digit.
    if (at < words.size() && std::isdigit(static_cast<unsigned char>(words[at].first[0]))) {
        const std::string& size = words[at++].first;
        // %n tells how far the scan came and isn't counted in the result. "140x140px" gives 2 as
        // well, but stops at 7 of 9 characters and is refused.
        if (std::sscanf(size.c_str(), "%dx%d%n", &piece.width, &piece.height, &end) != 2 ||
            end != static_cast<int>(size.size()) || piece.width < 1 || piece.height < 1 ||
            piece.width > 4096 || piece.height > 4096)
            throw ArtError(place, "a size is WIDTHxHEIGHT, up to 4096, not " + size);
    }
    if (at >= words.size() || words[at].second)
        throw ArtError(place, "the kind of " + piece.name + " is missing");
    piece.kind = words[at++].first;
    for (; at < words.size(); ++at) {
        const auto& [word, isText] = words[at];
        // Text is tested first, so a quoted "a=b" sets nothing. Otherwise the first = parts key
        // and value, and a later setting replaces an earlier one with the same key.
        size_t equals = word.find('=');
        if (isText)
            piece.texts.push_back(word);
        else if (equals != std::string::npos)
            piece.settings[word.substr(0, equals)] = word.substr(equals + 1);
        else
            piece.looks.push_back(word);
    }
    return piece;
}

// A person is three pictures: a head for frames and lists, a half-length figure and a skeleton. What follows
// the head's name says more of him.
void addPerson(std::vector<Entry>& entries, const std::vector<std::pair<std::string, bool>>& words,
               const std::string& line, const std::string& place) {
    const std::string &name = words[1].first, &head = words[words.size() > 2 ? 2 : 1].first;
    std::string looks = " who=" + name;
    for (size_t i = 3; i < words.size(); ++i) looks += " " + words[i].first;
    for (const auto& [keyword, drawn] : {std::pair("picture", "head/" + head + ".png 140x140 portrait head"),
                                         {"picture", "head/" + head + "_half.png 400x620 portrait half"},
                                         {"figure", name + " portrait"}})
        entries.push_back({keyword, readPiece(split(drawn + looks, place), 0, place), {}, line + "\n"});
}

} // namespace

std::vector<Entry> readArt(const std::string& content, const std::string& file) {
    static const std::vector<std::string> KEYWORDS = {"sheet", "picture", "effect", "figure", "sound"};
    std::vector<Entry> entries;
    std::istringstream lines(content);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        const std::string place = file + ":" + std::to_string(number);
        const size_t start = line.find_first_not_of(" \t");
        const bool begins = start == 0 && line[0] != '|' && line[0] != '#';
        // Frames, texts, remarks and blank lines are kept with the entry above them; those before
        // the first entry are dropped.
        if (!begins && !entries.empty()) entries.back().source += line + "\n";
        if (start != std::string::npos && line[start] == '|') {
            if (entries.empty()) throw ArtError(place, "a text line belongs below a picture");
            Entry& last = entries.back();
            // Text belongs to the newest frame, or to the entry's own piece while it has none.
            Piece& owner = last.frames.empty() ? last.piece : last.frames.back();
            // This line never goes through split(), so # and quotes are plain text in it. A bar
            // alone adds an empty text.
            const size_t text = line.find_first_not_of(' ', start + 1);
            owner.texts.push_back(text == std::string::npos ? "" : line.substr(text));
            continue;
        }
        const auto words = split(line, place);
        if (words.empty()) continue;
        const std::string& first = words[0].first;
        if (start > 0) {
            if (entries.empty() || entries.back().keyword != "sheet")
                throw ArtError(place, "an indented line is a frame and belongs below a sheet");
            entries.back().frames.push_back(readPiece(words, 0, place));
            // readPiece() refuses sizes below 1, so 0 can only mean that none was given.
            if (entries.back().frames.back().width == 0)
                throw ArtError(place, "the size of " + first + " is missing");
        } else if (first == "sheet") {
            // A sheet has neither size nor kind, which readPiece() would demand, so its piece is
            // filled by hand.
            if (words.size() != 2) throw ArtError(place, "a sheet has one name");
            entries.push_back({first, {}, {}, line + "\n"});
            entries.back().piece.name = words[1].first;
            entries.back().piece.place = place;
        } else if (first == "person") {
            // addPerson() reads the second word without asking.
            if (words.size() < 2) throw ArtError(place, "a person has a name");
            // "person lin" becomes the pictures head/lin.png and head/lin_half.png and the figure
            // lin; a third word would replace lin in the two picture names. No entry has the
            // keyword person.
            addPerson(entries, words, line, place);
        } else if (std::find(KEYWORDS.begin(), KEYWORDS.end(), first) != KEYWORDS.end()) {
            // Starts at 1 to step over the keyword, where a frame's line starts at 0.
            entries.push_back({first, readPiece(words, 1, place), {}, line + "\n"});
        } else {
            throw ArtError(place, "a line begins with sheet, picture, effect, figure, person or sound, not " +
                                      first);
        }
    }
    return entries;
}
