#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// What the server answers, what a table row holds, what configures a view: nothing, yes/no, a number, a text,
// a list or a record with named fields. Texts and numbers turn into each other freely. Lists and records are
// shared: a copy of a Value sees the same record, copy() makes a new one.
class Value {
public:
    struct Entry;

    Value() = default;
    // Exactly a bool: whatever else would turn into one, like an enum, is a number.
    template <std::same_as<bool> Flag>
    Value(Flag flag) : kind(Kind::Flag), flagValue(flag) {}
    template <class N>
    requires(std::is_convertible_v<N, double> && !std::is_class_v<N> && !std::is_same_v<N, bool>)
        Value(N number)
        : Value(fromNumber(static_cast<double>(number))) {
        if constexpr (std::is_integral_v<N> && sizeof(N) == sizeof(int64_t))
            if (id() != static_cast<int64_t>(number)) *this = Value(std::to_string(number));
    }
    Value(std::string_view text);
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other) &;
    Value& operator=(Value&& other) & noexcept;
    ~Value();

    bool isNothing() const { return kind == Kind::Nothing; }
    bool isFlag() const { return kind == Kind::Flag; }
    bool isNumber() const { return kind == Kind::Number; }
    bool isText() const { return kind == Kind::Text; }
    bool isList() const { return kind == Kind::List; }
    bool isRecord() const { return kind == Kind::Record; }
    // True for a number and for a text that reads as one ("12", " 3.5").
    bool isNumeric() const;
    // It says yes: true, or a number other than 0, also when that came as a text. Whether there is something
    // at all is asked with isNothing().
    bool isYes() const { return kind == Kind::Flag ? flagValue : number() != 0; }

    // The number, also when it came as a text; `otherwise` when there is none.
    double number(double otherwise = 0) const;
    // What leaves the whole numbers gives the largest or smallest.
    int integer(int otherwise = 0) const;
    // The number by which the server names somebody or something. It may have more digits than a double
    // holds; then it is a text, here and on its way back.
    int64_t id(int64_t otherwise = 0) const;
    // The text; a number in its shortest form with at most 14 significant digits; "" for everything else.
    std::string text() const;
    // What tells one thing from another: the text, and of a whole number, as ids are, all digits.
    std::string key() const;
    // The characters of a text without a copy, valid as long as this Value; "" for everything else.
    std::string_view view() const;

    // How many items or fields there are.
    size_t size() const;
    bool empty() const { return size() == 0; }

    // The field of that name, or nothing. A misspelt name reads as nothing, too; tests tell (onMissing).
    Value operator[](std::string_view name) const { return get(name); }
    Value operator[](const char* name) const { return get(name); }
    // The item at that place, counted from 0, or nothing.
    Value operator[](int index) const;
    Value get(std::string_view name) const;
    // Hears of every name that was asked for and wasn't there. The game itself leaves this empty.
    static inline void (*onMissing)(std::string_view name) = nullptr;
    // Writes a field; writing nothing removes it.
    void set(std::string_view name, Value value);
    // Adds a field that isn't there yet without looking for it, and shares the text of its name: for readers
    // of big answers.
    void append(const Value& name, Value value);
    // Makes room in a list or record for that many.
    void reserve(size_t size);
    bool has(std::string_view name) const { return !get(name).isNothing(); }
    void add(Value item);
    void setItem(size_t index, Value item);
    void removeItem(size_t index);
    // The list itself, for the standard algorithms: std::ranges::sort(mails.list(), {}, ...), std::erase_if.
    // Nothing turns into an empty list.
    std::vector<Value>& list();
    // The first item of a list whose field has that value, or nothing: friends.find("roleKey", key).
    Value find(std::string_view field, const Value& value) const;
    // Takes every field of another record over, replacing those of the same name.
    void merge(const Value& other);

    // The items of a list, or the fields of a record in the order in which they came. The list must not grow
    // or shrink during the walk.
    std::span<const Value> items() const&;
    std::span<const Entry> fields() const&;
    // A value that nobody keeps may take its list with it, so these give the items themselves:
    // for (const Value& award : awardSplit(text).items()) is safe.
    std::vector<Value> items() const&&;
    std::vector<Entry> fields() const&&;

    // A new list or record with the same content, to any depth.
    Value copy() const;

    // A number and a text are equal when their keys are, lists and records when all that they hold is.
    bool operator==(const Value& other) const;

private:
    friend class JsonReader;
    enum class Kind : uint8_t { Nothing, Flag, Number, Text, List, Record };
    struct Shared;
    struct SharedText;
    struct SharedList;
    struct SharedRecord;

    static Value fromNumber(double number);
    void release();
    SharedText& asText() const;
    SharedList& asList() const;
    SharedRecord& asRecord() const;

protected:
    void becomeList();
    void becomeRecord();

private:
    Kind kind = Kind::Nothing;
    union {
        bool flagValue;
        double numberValue = 0;
        Shared* shared;
    };
};

// One named field of a record.
struct Value::Entry {
    Value key;
    Value value;
    std::string_view name() const { return key.view(); }
};

// A record written in place: Record{{"name", name}, {"sex", 1}}.
class Record : public Value {
public:
    struct Pair {
        std::string_view name;
        Value value;
    };
    Record(std::initializer_list<Pair> fields = {});
};

// A list written in place: List{1, "two", third}.
class List : public Value {
public:
    List(std::initializer_list<Value> items = {});
    // To phones' compilers List{List{1}} is the inner list, so one of them is named a Value:
    // List{Value(List{1})}.
    List(std::initializer_list<List> lists) = delete;
};

// The whole part of a number in plain decimal digits, never in exponent form.
std::string numberToString(double number);
// A number as the client writes it everywhere else: at most 14 significant digits.
std::string shortNumber(double number);
