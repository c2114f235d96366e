/*
 * Writes values as AMF3 bytes and reads them back. Writer walks a value recursively and appends to
 * one string, putting each text and container in full rather than repeating an earlier one by
 * number. Reader eats its input from the front and must also follow such repeats, so it keeps
 * tables of texts, values and classes that have to be numbered just as the sender numbered them. A
 * limit on depth and a running weight bound what a small input can grow into; whatever breaks a
 * rule ends in an Error.
 */
#include "engine/net/amf3.h"

#include "engine/base/error.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <memory>
#include <vector>

namespace {

// The positions are the marker bytes of the format, from 0 to 17, so the order must not change.
enum Marker : unsigned char {
    UNDEFINED,
    NOTHING,
    NO,
    YES,
    INTEGER,
    DOUBLE,
    STRING,
    XML_DOCUMENT,
    DATE,
    ARRAY,
    OBJECT,
    XML,
    BYTES,
    INTEGERS,
    UNSIGNEDS,
    DOUBLES,
    OBJECTS,
    DICTIONARY
};

// Deeper nesting is no data of ours; the limit keeps hostile bytes from using up the stack.
constexpr int DEEPEST = 64;
// How many values one body may hold, those that it repeats by reference included.
constexpr size_t MOST_VALUES = 2'000'000;
// Room is made ahead for so many items: a claimed length may be a lie.
constexpr size_t MOST_RESERVED = 1024;
// Whole numbers outside this range are written as doubles.
constexpr double SMALLEST_INTEGER = -(1 << 28), LARGEST_INTEGER = (1 << 28) - 1;

class Writer {
public:
    std::string out;

    void value(const Value& value, int depth) {
        if (depth > DEEPEST) throw Error("AMF3: too deeply nested to send");
        if (value.isFlag()) {
            marker(value.isYes() ? YES : NO);
        } else if (value.isNumber()) {
            number(value.number());
        } else if (value.isText()) {
            marker(STRING);
            text(value.view());
        } else if (value.isList()) {
            marker(ARRAY);
            length(value.size());
            // The empty name ends the part with named items, which is not used here; the items by
            // place follow.
            text("");
            for (const Value& item : value.items()) this->value(item, depth + 1);
        } else if (value.isRecord()) {
            marker(OBJECT);
            // Traits in place: dynamic, no fixed fields, no class name.
            out += '\x0b';
            // The first empty text is the class name; the one after the fields ends them.
            text("");
            for (const Value::Entry& field : value.fields()) {
                text(field.name());
                this->value(field.value, depth + 1);
            }
            text("");
        } else {
            marker(NOTHING);
        }
    }

private:
    void marker(Marker marker) { out += static_cast<char>(marker); }

    void number(double number) {
        // NaN equals nothing and infinity is out of range, so both go out as doubles. -0.0 passes
        // as a whole number and becomes 0.
        if (number == std::trunc(number) && number >= SMALLEST_INTEGER && number <= LARGEST_INTEGER) {
            marker(INTEGER);
            // Keeps the low 29 bits in two's complement: -1 becomes 0x1fffffff, which Reader turns
            // back.
            return integer(static_cast<uint32_t>(static_cast<int32_t>(number)) & 0x1fffffff);
        }
        marker(DOUBLE);
        auto bits = std::bit_cast<uint64_t>(number);
        for (int shift = 56; shift >= 0; shift -= 8) out += static_cast<char>(bits >> shift);
    }

    // Seven bits to a byte, highest first, with 0x80 set while more follow: 300 becomes 0x82 0x2c.
    // A fourth byte carries eight bits, which makes 29 in all, so `value` must be below 2^29.
    void integer(uint32_t value) {
        if (value >= 0x200000) {
            out += {static_cast<char>(0x80 | (value >> 22)), static_cast<char>(0x80 | (value >> 15)),
                    static_cast<char>(0x80 | (value >> 8)), static_cast<char>(value)};
            return;
        }
        if (value >= 0x4000) out += static_cast<char>(0x80 | (value >> 14));
        if (value >= 0x80) out += static_cast<char>(0x80 | (value >> 7));
        out += static_cast<char>(value & 0x7f);
    }

    void length(size_t length) {
        if (length > LARGEST_INTEGER) throw Error("AMF3: too long to send");
        // The low bit says that the thing itself follows and not the number of an earlier one:
        // length 5 is written as 11. The limit above keeps the result within 29 bits.
        integer(static_cast<uint32_t>(length) << 1 | 1);
    }

    void text(std::string_view text) {
        length(text.size());
        out += text;
    }
};

class Reader {
public:
    explicit Reader(std::string_view bytes) : rest(bytes) {}

    Value whole() {
        Value read = value(0);
        if (!rest.empty()) fail("something follows the value");
        return read;
    }

private:
    // An object, array, date or byte array that may be repeated by its number. Weight 0: still being read.
    struct Known {
        Value value;
        size_t weight = 0;
    };
    struct Traits {
        bool dynamic = false;
        std::vector<Value> names;
    };

    [[noreturn]] static void fail(const char* reason) { throw Error(std::string("AMF3: ") + reason); }

    // The length is checked before anything is cut off. The view points into the input, which must
    // outlive it.
    std::string_view take(size_t length) {
        if (length > rest.size()) fail("ends too early");
        std::string_view taken = rest.substr(0, length);
        rest.remove_prefix(length);
        return taken;
    }
    unsigned char byte() { return static_cast<unsigned char>(take(1)[0]); }

    uint32_t integer() {
        uint32_t value = 0;
        for (int i = 0; i < 3; i++) {
            unsigned char part = byte();
            value = value << 7 | (part & 0x7f);
            if (part < 0x80) return value;
        }
        // A fourth byte has no continuation bit and gives all its eight bits.
        return value << 8 | byte();
    }

    uint64_t bigEndian(size_t length) {
        uint64_t value = 0;
        for (char c : take(length)) value = value << 8 | static_cast<unsigned char>(c);
        return value;
    }
    double real() { return std::bit_cast<double>(bigEndian(8)); }

    // How many items follow; each takes at least `itemSize` bytes, so a number beyond that is a lie.
    size_t count(uint32_t head, size_t itemSize = 1) {
        size_t items = head >> 1;
        // Dividing what is left, rather than multiplying the claimed number, can't overflow.
        if (items > rest.size() / itemSize) fail("ends too early");
        return items;
    }

    // Repeats are charged as well: lists that hold one another several times over would otherwise
    // multiply with each level, from very few bytes.
    void weigh(size_t weight) {
        values += weight;
        if (values > MOST_VALUES) fail("too many values");
    }

    Value text() {
        uint32_t head = integer();
        if (!(head & 1)) {
            if ((head >> 1) >= texts.size()) fail("repeats an unknown text");
            const Value& known = texts[head >> 1];
            // Long texts weigh more: what shares them may still be written out somewhere.
            weigh(known.view().size() / 64);
            return known;
        }
        Value read = take(head >> 1);
        // The empty text, with head 1, gets no number in the format. Entering it would shift the
        // numbers of all later texts.
        if (head > 1) texts.push_back(read);
        return read;
    }

    // Reads something that may be repeated later: either its number, or what `read` makes of the head.
    template <class F>
    Value shared(F read) {
        uint32_t head = integer();
        if (!(head & 1)) {
            if ((head >> 1) >= known.size()) fail("repeats an unknown value");
            const Known& earlier = known[head >> 1];
            if (earlier.weight == 0) fail("a value holds itself");
            weigh(earlier.weight);
            return earlier.value;
        }
        // The place is taken before the content is read, because an outer value is numbered before
        // those inside it. It is kept as an index, since reading may grow `known` and move its
        // entries.
        size_t place = known.size(), before = values;
        known.emplace_back();
        Value made = read(head);
        // The 1 stands for the value itself, which was weighed before `before` was noted: a list
        // of three numbers weighs 4. A finished entry thus never has the 0 that marks an
        // unfinished one.
        known[place] = {made, values - before + 1};
        return made;
    }

    Value value(int depth) {
        if (depth > DEEPEST) fail("too deeply nested");
        weigh(1);
        switch (byte()) {
        case UNDEFINED:
        case NOTHING:
            return {};
        case NO:
            return false;
        case YES:
            return true;
        case INTEGER: {
            auto number = static_cast<int32_t>(integer());
            // The upper half of the 29-bit range is negative: 0x1fffffff less 2^29 is -1.
            return number > LARGEST_INTEGER ? number - (1 << 29) : number;
        }
        case DOUBLE:
            return real();
        case STRING:
            return text();
        case DATE:
            // A date uses its head for nothing but the repeat bit, yet it takes a number in
            // `known` like a list does.
            return shared([this](uint32_t) { return Value(real()); });
        case XML_DOCUMENT:
        case XML:
        case BYTES:
            return shared([this](uint32_t head) {
                // Long byte arrays weigh more, as long texts do when repeated.
                weigh((head >> 1) / 64);
                return Value(take(head >> 1));
            });
        case ARRAY:
            return shared([&](uint32_t head) { return array(head, depth); });
        case OBJECT:
            return shared([&](uint32_t head) { return object(head, depth); });
        case INTEGERS:
            return shared([this](uint32_t head) {
                return numbers(head, 4, [this] { return static_cast<int32_t>(bigEndian(4)); });
            });
        case UNSIGNEDS:
            return shared(
                [this](uint32_t head) { return numbers(head, 4, [this] { return bigEndian(4); }); });
        case DOUBLES:
            return shared([this](uint32_t head) { return numbers(head, 8, [this] { return real(); }); });
        case OBJECTS:
            return shared([&](uint32_t head) {
                // The flag and the class name are not used but must be read to reach the items;
                // text() also gives the name its number.
                byte();
                text();
                return items(head, depth);
            });
        case DICTIONARY:
            return shared([&](uint32_t head) {
                // A pair takes at least two bytes, a marker for the key and one for the value.
                size_t pairs = count(head, 2);
                byte();
                Value record = Record();
                for (size_t i = 0; i < pairs; i++) {
                    // The key is read in a statement of its own, as the order in which arguments
                    // are evaluated is not fixed.
                    Value key = value(depth + 1);
                    put(record, key.text(), value(depth + 1));
                }
                return record;
            });
        default:
            fail("unknown kind of value");
        }
    }

    Value items(uint32_t head, int depth) {
        Value list = List();
        size_t left = count(head);
        list.reserve(std::min(left, MOST_RESERVED));
        for (; left > 0; left--) list.add(value(depth + 1));
        return list;
    }

    template <class F>
    Value numbers(uint32_t head, size_t size, F read) {
        size_t items = count(head, size);
        byte();
        // These items have no markers and don't pass through value(), so they are weighed here,
        // before the list is built.
        weigh(items);
        Value list = List();
        for (; items > 0; items--) list.add(read());
        return list;
    }

    // An array with named items is a record; what it has without names follows under its places.
    Value array(uint32_t head, int depth) {
        // Named items come first. With a = 1 followed by the items 7 and 8, the result is a record
        // of a = 1, 0 = 7 and 1 = 8.
        Value name = text();
        if (name.view().empty()) return items(head, depth);
        Value record = Record();
        named(record, name, depth);
        const Value list = items(head, depth);
        for (size_t i = 0; i < list.size(); i++) put(record, std::to_string(i), list[static_cast<int>(i)]);
        return record;
    }

    Value object(uint32_t head, int depth) {
        // Holds the traits by a pointer of its own, since nested objects may add to `classes` and
        // move its entries.
        const std::shared_ptr<const Traits> traits = readTraits(head);
        Value record = Record();
        // Fixed fields come as bare values in the order of the class's names; the dynamic ones
        // after them bring their names along.
        for (const Value& name : traits->names) put(record, name.view(), value(depth + 1));
        if (traits->dynamic) named(record, text(), depth);
        return record;
    }

    // Reads named values up to the empty name.
    void named(Value& record, Value name, int depth) {
        for (; !name.view().empty(); name = text()) put(record, name.view(), value(depth + 1));
    }

    static void put(Value& record, std::string_view name, Value value) {
        // Writing nothing would remove a field, which is slow in a big record.
        if (!value.isNothing()) record.set(name, std::move(value));
    }

    // After the repeat bit that shared() has tested, bit 1 says that the class is described here,
    // bit 2 that it has its own format, bit 3 that dynamic fields follow; the rest counts the
    // fixed names. 0x23 is a class described here with two names and no dynamic fields.
    std::shared_ptr<const Traits> readTraits(uint32_t head) {
        if (!(head & 2)) {
            if ((head >> 2) >= classes.size()) fail("repeats an unknown class");
            return classes[head >> 2];
        }
        // The length of such an object can't be told from the bytes, so reading could not go on
        // behind it.
        if (head & 4) fail("a class with a form of its own");
        // The class name is dropped, but reading it keeps the numbering of texts right.
        text();
        auto traits = std::make_shared<Traits>();
        traits->dynamic = head & 8;
        size_t names = head >> 4;
        if (names > rest.size()) fail("ends too early");
        weigh(names);
        for (; names > 0; names--) traits->names.push_back(text());
        classes.push_back(traits);
        return traits;
    }

    std::string_view rest;
    size_t values = 0;
    std::vector<Value> texts;
    std::vector<Known> known;
    std::vector<std::shared_ptr<const Traits>> classes;
};

} // namespace

std::string Amf3::encode(const Value& value) {
    Writer writer;
    writer.value(value, 0);
    // A member is not moved out by a plain return, so without std::move the whole text would be
    // copied.
    return std::move(writer.out);
}

Value Amf3::decode(std::string_view bytes) {
    return Reader(bytes).whole();
}
