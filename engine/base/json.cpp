/*
 * Parses JSON with one cursor that runs once over the text, and writes values back in the same
 * syntax. read() looks at the first character and hands over to the reader for that kind; lists
 * and records call read() again one level deeper. A reader starts on the first character of its
 * piece and leaves the cursor just behind the last. Broken syntax throws an Error, which readJson
 * lets through, readJsonOrNothing turns into nothing and requireJson answers with the next file.
 */
#include "engine/base/json.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/read_fraction.h"
#include "engine/base/shared_value.h"
#include "engine/base/utf8.h"

#include <algorithm>
#include <charconv>
#include <cmath>

// Turns JSON straight into Values. Tables run to many megabytes and are read while the player waits, so
// nothing is built in between, and the column names of a table, the same in every row, are stored once.
class JsonReader {
public:
    // Both texts are only pointed at, so they must outlive the reader.
    JsonReader(std::string_view text, std::string_view source)
        : begin(text.data()), at(text.data()), end(text.data() + text.size()), source(source) {}

    Value whole() {
        Value value = read(0);
        skipBlanks();
        if (at != end) fail("something follows the end");
        return value;
    }

private:
    // Deeper nesting is no data of ours; the limit keeps hostile texts from using up the stack.
    static constexpr int DEEPEST = 200;

    [[noreturn]] void fail(const std::string& reason) {
        auto line = 1 + std::count(begin, std::min(at, end), '\n');
        throw Error(std::string(source) + ", line " + std::to_string(line) + ": " + reason);
    }

    void skipBlanks() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) at++;
    }

    // Without a match only blanks are passed, so the caller can try another character at the same
    // place.
    bool take(char wanted) {
        skipBlanks();
        if (at == end || *at != wanted) return false;
        at++;
        return true;
    }

    // The outermost value has depth 0, and a value at depth 200 is still read.
    Value read(int depth) {
        if (depth > DEEPEST) fail("too deeply nested");
        skipBlanks();
        if (at == end) fail("ends too early");
        switch (*at) {
        case '{':
            return readRecord(depth);
        case '[':
            return readList(depth);
        case '"':
            return readText();
        case 't':
            return word("true", true);
        case 'f':
            return word("false", false);
        case 'n':
            return word("null", {});
        default:
            return readNumber();
        }
    }

    // substr() stops at the end of the text, so a cut off "tru" fails instead of being read
    // beyond. What follows the word is left to the caller: in "truex" the x fails there.
    Value word(std::string_view expected, Value value) {
        if (std::string_view(at, static_cast<size_t>(end - at)).substr(0, expected.size()) != expected)
            fail("unknown word");
        at += expected.size();
        return value;
    }

    Value readNumber() {
        double number;
        auto [after, error] = readFraction(at, end, number);
        // The error is asked first, since a failed reading may leave the number unset. The second
        // test turns away "inf" and "nan", which readFraction accepts and JSON doesn't know.
        if (error != std::errc() || !std::isfinite(number)) fail("no value");
        const std::string_view digits(at, static_cast<size_t>(after - at));
        at = after;
        // A key with more digits than a number holds stays as it was written.
        constexpr double MOST_EXACT = 1ull << 53;
        // Only digits without a point or exponent count as a key. 9007199254740995 would turn into
        // 9007199254740996, so it stays a text, while 9007199254740994 is held exactly and becomes
        // a number.
        if (std::abs(number) > MOST_EXACT && digits.find_first_not_of("-0123456789") == digits.npos &&
            numberToString(number) != digits)
            return digits;
        return number;
    }

    Value readList(int depth) {
        at++;
        Value list = List();
        // The empty list is settled before the loop, so a value must follow each comma: "[1,]"
        // ends in "no value".
        if (take(']')) return list;
        do list.asList().items.push_back(read(depth + 1));
        while (take(','));
        if (!take(']')) fail("',' or ']' expected");
        return list;
    }

    // Fields are added without a search for the same name, which keeps long records fast. Of two
    // equal names both stay, and a look-up finds the first.
    Value readRecord(int depth) {
        at++;
        Value record = Record();
        auto& fields = record.asRecord().fields;
        if (take('}')) return record;
        if (size_t(depth) >= lastNames.size()) lastNames.resize(size_t(depth) + 1);
        // Records at one depth tend to be alike, so the names remembered there foretell the size.
        fields.reserve(lastNames[size_t(depth)].size());
        size_t place = 0;
        do {
            skipBlanks();
            // The place also counts fields that are dropped as null, so the guesses stay in step
            // with the text. The names are looked up by depth each time, because a nested record
            // may have made lastNames grow and move.
            Value name = readName(size_t(depth), place++);
            if (!take(':')) fail("':' expected");
            Value value = read(depth + 1);
            // A null is a field without a value, and such a field isn't there.
            if (!value.isNothing()) fields.push_back({std::move(name), std::move(value)});
        } while (take(','));
        if (!take('}')) fail("',' or '}' expected");
        return record;
    }

    // Rows of a table name the same columns in the same order, so the name at the same place of the row
    // before is the first guess.
    Value readName(size_t depth, size_t place) {
        if (at == end || *at != '"') fail("a name expected");
        auto& names = lastNames[depth];
        if (place < names.size()) {
            std::string_view guess = names[place].view();
            // With the guess "id" and the text "id":7 in its quotes, at[3] must be the closing
            // quote and the two characters before it must match; then the cursor moves 4 on, to
            // the colon. The length test comes first and keeps at[3] inside the text.
            if (size_t(end - at) > guess.size() + 1 && at[guess.size() + 1] == '"' &&
                std::string_view(at + 1, guess.size()) == guess) {
                at += guess.size() + 2;
                // This copy shares its characters with the remembered name; only a count goes up.
                return names[place];
            }
        }
        Value name = readText();
        // A record that serves as a table by key may have thousands of names that never come
        // again, so only the first 64 places are remembered.
        if (place < MOST_GUESSED) {
            if (place >= names.size()) names.resize(place + 1);
            names[place] = name;
        }
        return name;
    }

    // A text without escapes is taken from the input in one piece. At the first character that
    // needs a closer look, the loop below goes on with what was passed so far.
    Value readText() {
        const char* start = ++at;
        while (at != end && *at != '"' && *at != '\\' && static_cast<unsigned char>(*at) >= 0x20) at++;
        // at++ still yields the place of the quote, so the length leaves it out, while the cursor
        // ends behind it.
        if (at != end && *at == '"') return std::string_view(start, static_cast<size_t>(at++ - start));
        std::string text(start, at);
        while (true) {
            if (at == end) fail("a text has no end");
            char c = *at++;
            if (c == '"') return text;
            if (c == '\\')
                readEscape(text);
            else if (static_cast<unsigned char>(c) < 0x20)
                fail("a line break inside a text");
            else
                text += c;
        }
    }

    void readEscape(std::string& text) {
        if (at == end) fail("a text has no end");
        switch (char c = *at++) {
        case 'n':
            text += '\n';
            break;
        case 't':
            text += '\t';
            break;
        case 'r':
            text += '\r';
            break;
        case 'b':
            text += '\b';
            break;
        case 'f':
            text += '\f';
            break;
        case 'u':
            appendCharacter(text, readCharacter());
            break;
        case '"':
        case '\\':
        case '/':
            text += c;
            break;
        default:
            fail("unknown escape");
        }
    }

    unsigned readHex() {
        unsigned code = 0;
        // from_chars stops at the first character that is no hex digit, so "12G4" ends after two
        // and fails.
        if (end - at < 4 || std::from_chars(at, at + 4, code, 16).ptr != at + 4)
            fail("four hex digits expected");
        at += 4;
        return code;
    }

    unsigned readCharacter() {
        unsigned code = readHex();
        if (code < 0xD800 || code > 0xDFFF) return code;
        // Characters outside the common range come as two halves; a lone half stands for no character.
        if (code < 0xDC00 && end - at >= 6 && at[0] == '\\' && at[1] == 'u') {
            at += 2;
            unsigned low = readHex();
            if (low >= 0xDC00 && low <= 0xDFFF) return 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
        }
        return 0xFFFD;
    }

    static constexpr size_t MOST_GUESSED = 64;
    const char* begin;
    const char* at;
    const char* end;
    std::string_view source;
    // By depth, then by place in the record: the names read there last.
    std::vector<std::vector<Value>> lastNames;
};

Value readJson(std::string_view text, std::string_view source) {
    return JsonReader(text, source).whole();
}

// A text that says null gives the same nothing as a broken one.
Value readJsonOrNothing(std::string_view text) {
    try {
        return readJson(text, "");
    } catch (const Error&) {
        return {};
    }
}

// Tries the files in the order of findAll() and returns the first that can be read and passes the
// check. Only the first failure is kept, to be logged when a later file serves or thrown when none
// does.
Value requireJson(const Files& files, std::string_view name, const std::function<void(const Value&)>& check) {
    std::string damage;
    for (const std::string& path : files.findAll(name)) {
        bool isRead = false;
        try {
            Value found = readJson(Files().require(path), path);
            isRead = true;
            if (check) check(found);
            if (!damage.empty()) logError(damage + "; an older file takes its place");
            return found;
        } catch (const Error& error) {
            // Errors of readJson name the path already; a check sees only the value, so the path
            // is put in front for it.
            if (damage.empty()) damage = (isRead ? path + ": " : "") + error.what();
        }
    }
    throw Error(damage.empty() ? "file missing: " + std::string(name) : damage);
}

// Escapes only quotes, backslashes and control characters; UTF-8 passes through as it is.
static void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (char c : text) {
        if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (static_cast<unsigned char>(c) < 0x20) {
            char escape[8];
            std::snprintf(escape, sizeof escape, "\\u%04x", c);
            out += escape;
        } else {
            out += c;
        }
    }
    out += '"';
}

// Infinite numbers and NaN have no form in JSON. They fall through to null, so a record that is
// read back lacks that field.
static void write(std::string& out, const Value& value) {
    if (value.isText()) {
        writeText(out, value.view());
    } else if (value.isNumber() && std::isfinite(value.number())) {
        // Ids need all their digits, and a reader must get the very number back.
        char digits[32];
        // Without a precision, to_chars gives the shortest digits that read back as the same
        // double, which fit the buffer.
        out.append(digits, std::to_chars(digits, digits + sizeof digits, value.number()).ptr);
    } else if (value.isFlag()) {
        out += value.isYes() ? "true" : "false";
    } else if (value.isList()) {
        out += '[';
        for (const Value& item : value.items()) {
            // A written item ends in a quote, a digit, a letter or a closing bracket, so '[' at
            // the end means that none has been written yet. Records do the same with '{'.
            if (out.back() != '[') out += ',';
            write(out, item);
        }
        out += ']';
    } else if (value.isRecord()) {
        out += '{';
        for (const Value::Entry& field : value.fields()) {
            if (out.back() != '{') out += ',';
            writeText(out, field.name());
            out += ':';
            write(out, field.value);
        }
        out += '}';
    } else {
        out += "null";
    }
}

std::string writeJson(const Value& value) {
    std::string out;
    write(out, value);
    return out;
}
