/*
 * Implements a value that holds nothing, a flag, a number, a text, a list or a record. The last
 * three lie in a counted block that copies share, so copying is cheap, but a change to a list or
 * record shows in its copies too; copy() makes separate ones. Code here tests for a block with
 * kind >= Kind::Text, so the order of the kinds matters. Reading from the wrong kind gives an
 * empty answer or the default, while adding to it throws unless it was nothing, which turns into
 * the list or record needed.
 */
#include "engine/base/value.h"

#include "engine/base/error.h"
#include "engine/base/read_fraction.h"
#include "engine/base/shared_value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

Value::Value(std::string_view text) : kind(Kind::Text) {
    shared = SharedText::make(text);
}

Value::Value(const Value& other) : kind(other.kind) {
    // The number shares its storage with the flag and the pointer, so this carries over whichever
    // is in use. Raising the count can be relaxed, because `other` keeps the block alive
    // meanwhile.
    numberValue = other.numberValue;
    if (kind >= Kind::Text) shared->refs.fetch_add(1, std::memory_order_relaxed);
}

Value::Value(Value&& other) noexcept : kind(other.kind) {
    numberValue = other.numberValue;
    // The count stays as it is: the block changes hands, and the source has nothing left to
    // release.
    other.kind = Kind::Nothing;
}

Value& Value::operator=(const Value& other) & {
    // The copy is made first and the old content goes last, so a list can be replaced by one of
    // its own items.
    return *this = Value(other);
}

// Swaps, so the old content lives on in `other` until that ends or is assigned anew.
Value& Value::operator=(Value&& other) & noexcept {
    std::swap(kind, other.kind);
    std::swap(numberValue, other.numberValue);
    return *this;
}

Value::~Value() {
    if (kind >= Kind::Text) release();
}

Value Value::fromNumber(double number) {
    Value value;
    value.kind = Kind::Number;
    value.numberValue = number;
    return value;
}

void Value::release() {
    // fetch_sub gives the count before, so 1 means that this was the last holder. The memory order
    // makes what other threads did with the block visible before it is freed.
    if (shared->refs.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    if (kind == Kind::Text) SharedText::free(&asText());
    if (kind == Kind::List) delete &asList();
    if (kind == Kind::Record) delete &asRecord();
}

// The whole text must be a number, apart from blanks around it and a plus in front, which
// readFraction refuses: " +12 " gives 12, "12a" fails.
static bool readNumber(std::string_view text, double& number) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t' || text.front() == '+'))
        text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t')) text.remove_suffix(1);
    auto [end, error] = readFraction(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

bool Value::isNumeric() const {
    double ignored;
    return kind == Kind::Number || (kind == Kind::Text && readNumber(view(), ignored));
}

double Value::number(double otherwise) const {
    if (kind == Kind::Number) return numberValue;
    double read;
    return kind == Kind::Text && readNumber(view(), read) ? read : otherwise;
}

// The largest ones leave room: whoever counts on from there doesn't leave the whole numbers.
int Value::integer(int otherwise) const {
    constexpr double LEAST = -2147483648.0, MOST = 2147483647.0, ROOM = 1'000'000;
    const double value = number(otherwise);
    // Clamped before the cast, which is undefined for a double outside the int range: 3000000000
    // gives 2146483647. NaN can't be clamped and is asked for first.
    return std::isnan(value) ? otherwise : static_cast<int>(std::clamp(value, LEAST + ROOM, MOST - ROOM));
}

int64_t Value::id(int64_t otherwise) const {
    if (!isNumeric()) return otherwise;
    int64_t whole = 0;
    const std::string_view digits = view();
    // Digits in a text are read as a whole number, so long ids such as "9007199254740995", which
    // the JSON reader keeps as texts, lose nothing. A number has an empty view and fails here; it
    // goes by way of the double, as does a text like "1.5e3", which gives 1500.
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), whole);
    if (error == std::errc() && end == digits.data() + digits.size() && !digits.empty()) return whole;
    constexpr double MOST = 9e18;
    const double value = number();
    return std::isnan(value) ? otherwise : static_cast<int64_t>(std::clamp(value, -MOST, MOST));
}

// Flags, lists, records and nothing give an empty text.
std::string Value::text() const {
    if (kind == Kind::Number) return shortNumber(numberValue);
    return std::string(view());
}

// Whole numbers keep all their digits here: 123456789012346 stays as it is, where text() gives
// 1.2345678901235e+14.
std::string Value::key() const {
    const bool isWhole = isNumber() && numberValue == std::trunc(numberValue);
    return isWhole ? numberToString(numberValue) : text();
}

// Points into the shared block, so it holds only as long as some Value keeps that block.
std::string_view Value::view() const {
    return kind == Kind::Text ? asText().view() : std::string_view();
}

size_t Value::size() const {
    if (kind == Kind::List) return asList().items.size();
    if (kind == Kind::Record) return asRecord().fields.size();
    return 0;
}

Value Value::operator[](int index) const {
    if (kind != Kind::List || index < 0 || static_cast<size_t>(index) >= asList().items.size()) return {};
    return asList().items[index];
}

Value Value::get(std::string_view name) const {
    if (kind == Kind::Record)
        if (auto* entry = asRecord().find(name)) return entry->value;
    // Also reached when this is no record at all.
    if (onMissing) onMissing(name);
    return {};
}

// Setting nothing removes the field. A field that exists keeps its place in the order.
void Value::set(std::string_view name, Value value) {
    becomeRecord();
    if (auto* entry = asRecord().find(name)) {
        if (value.isNothing()) return asRecord().remove(entry);
        entry->value = std::move(value);
    } else if (!value.isNothing()) {
        asRecord().fields.push_back({Value(name), std::move(value)});
    }
}

// Skips the search that set() makes, so the caller must see to it that the name is new; of two
// equal names a look-up finds the first.
void Value::append(const Value& name, Value value) {
    becomeRecord();
    if (!value.isNothing()) asRecord().fields.push_back({name, std::move(value)});
}

void Value::reserve(size_t size) {
    if (kind == Kind::List) asList().items.reserve(size);
    if (kind == Kind::Record) asRecord().fields.reserve(size);
}

void Value::add(Value item) {
    becomeList();
    asList().items.push_back(std::move(item));
}

void Value::setItem(size_t index, Value item) {
    becomeList();
    // The gap is filled with nothings: item 3 set in a list of one leaves 1 and 2 empty.
    if (index >= asList().items.size()) asList().items.resize(index + 1);
    asList().items[index] = std::move(item);
}

void Value::removeItem(size_t index) {
    if (kind == Kind::List && index < asList().items.size())
        asList().items.erase(asList().items.begin() + static_cast<ptrdiff_t>(index));
}

std::vector<Value>& Value::list() {
    becomeList();
    return asList().items;
}

// Compares with ==, so the number 7 also finds an item whose field holds the text "7".
Value Value::find(std::string_view field, const Value& value) const {
    for (const Value& item : items())
        if (item.get(field) == value) return item;
    return {};
}

// Goes one level deep: a nested record replaces the one under the same name. Anything but a record
// changes nothing.
void Value::merge(const Value& other) {
    for (const Entry& field : other.fields()) set(field.name(), field.value);
}

std::span<const Value> Value::items() const& {
    return kind == Kind::List ? std::span<const Value>(asList().items) : std::span<const Value>();
}

std::span<const Value::Entry> Value::fields() const& {
    return kind == Kind::Record ? std::span<const Entry>(asRecord().fields) : std::span<const Entry>();
}

// A temporary may take its block with it when it ends, so it gives out a vector of its own instead
// of a span.
std::vector<Value> Value::items() const&& {
    return kind == Kind::List ? asList().items : std::vector<Value>();
}

std::vector<Value::Entry> Value::fields() const&& {
    return kind == Kind::Record ? asRecord().fields : std::vector<Entry>();
}

// Lists and records are copied all the way down. Names and texts stay shared, since their
// characters aren't changed in place.
Value Value::copy() const {
    if (kind == Kind::List) {
        Value made = List();
        made.asList().items.reserve(size());
        for (const Value& item : items()) made.asList().items.push_back(item.copy());
        return made;
    }
    if (kind == Kind::Record) {
        Value made = Record();
        made.asRecord().fields.reserve(size());
        for (const Entry& field : fields()) made.asRecord().fields.push_back({field.key, field.value.copy()});
        return made;
    }
    return *this;
}

bool Value::operator==(const Value& other) const {
    if (kind == other.kind) {
        switch (kind) {
        case Kind::Nothing:
            return true;
        case Kind::Flag:
            return flagValue == other.flagValue;
        case Kind::Number:
            return numberValue == other.numberValue;
        case Kind::Text:
            return view() == other.view();
        case Kind::List:
            return shared == other.shared || std::ranges::equal(asList().items, other.asList().items);
        case Kind::Record:
            // The order of fields doesn't matter: with equal sizes, it is enough to find each
            // field in the other record.
            return shared == other.shared ||
                   (size() == other.size() && std::ranges::all_of(fields(), [&](const Entry& field) {
                        const Entry* same = other.asRecord().find(field.name());
                        return same && same->value == field.value;
                    }));
        }
    }
    // A number equals a text that is written like its key: 7 equals "7" but not "7.0".
    bool scalars = (isNumber() && other.isText()) || (isText() && other.isNumber());
    return scalars && key() == other.key();
}

void Value::becomeList() {
    if (kind == Kind::List) return;
    if (kind != Kind::Nothing) throw Error("an item can't be added to what is no list");
    kind = Kind::List;
    shared = new SharedList;
}

// Only nothing can turn into a record. Copies taken before that stay nothing, as there was no
// block to share yet.
void Value::becomeRecord() {
    if (kind == Kind::Record) return;
    if (kind != Kind::Nothing) throw Error("a field can't be written into what is no record");
    kind = Kind::Record;
    shared = new SharedRecord;
}

Record::Record(std::initializer_list<Pair> fields) {
    becomeRecord();
    // Through set(), so a field with nothing is left out and the later of two equal names wins.
    for (const Pair& field : fields) set(field.name, field.value);
}

List::List(std::initializer_list<Value> items) {
    becomeList();
    for (const Value& item : items) add(item);
}

// Fourteen digits round away the noise of binary fractions: 0.1 + 0.2 gives 0.3. The limit on
// whole numbers also keeps the cast in range.
std::string shortNumber(double number) {
    char text[32];
    if (number == std::trunc(number) && std::abs(number) < 1e14) {
        auto end = std::to_chars(text, text + sizeof text, static_cast<long long>(number)).ptr;
        return std::string(text, end);
    }
    return std::string(text, static_cast<size_t>(std::snprintf(text, sizeof text, "%.14g", number)));
}

std::string numberToString(double number) {
    // The largest double has 309 digits, which fit with a sign and the closing zero.
    char text[352];
    return std::string(text,
                       static_cast<size_t>(std::snprintf(text, sizeof text, "%.0f", std::trunc(number))));
}
