#pragma once

#include "engine/base/value.h"
#include "engine/widgets/widget.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <string>

class LayoutFiles;

// Makes the widgets that a layout's file describes; layout.h says how it is written.
class LayoutBuilder {
public:
    explicit LayoutBuilder(LayoutFiles& files) : files(files) {}

    // Gives a layout its size, looks and children. Fails with an Error that names the widget.
    void fill(Widget& layout, const Value& description, Size screen);

    // Everything that the program may look for in a layout: its widgets with a name, also those in the cells
    // of its lists, and its animations, each with its kind. Fails with an Error where something can't be
    // made.
    using Parts = std::map<std::string, std::string, std::less<>>;
    Parts partsOf(const Value& description);

    // Every field that a widget may have, in alphabetical order, and what it holds.
    enum class Holds : char { Text, Number, Numbers, Flag, Color, Other };
    struct KnownField {
        std::string_view name;
        Holds holds;
    };
    static constexpr KnownField FIELDS[] = {
        {"align", Holds::Text},      {"anchor", Holds::Numbers},   {"animations", Holds::Other},
        {"bottom", Holds::Number},   {"cell", Holds::Other},       {"checked", Holds::Flag},
        {"children", Holds::Other},  {"color", Holds::Color},      {"column", Holds::Number},
        {"content", Holds::Numbers}, {"cover", Holds::Flag},       {"direction", Holds::Text},
        {"filling", Holds::Text},    {"gap", Holds::Number},       {"grid", Holds::Numbers},
        {"grows", Holds::Flag},      {"hint", Holds::Text},        {"inset", Holds::Number},
        {"kind", Holds::Text},       {"knob", Holds::Text},        {"left", Holds::Number},
        {"limit", Holds::Number},    {"lineSpace", Holds::Number}, {"margin", Holds::Number},
        {"masked", Holds::Flag},     {"name", Holds::Text},        {"oneLine", Holds::Flag},
        {"opacity", Holds::Number},  {"order", Holds::Number},     {"outline", Holds::Number},
        {"percent", Holds::Number},  {"picture", Holds::Text},     {"repeat", Holds::Other},
        {"right", Holds::Number},    {"rotation", Holds::Number},  {"row", Holds::Number},
        {"scale", Holds::Numbers},   {"size", Holds::Numbers},     {"strip", Holds::Text},
        {"style", Holds::Text},      {"text", Holds::Text},        {"textSize", Holds::Number},
        {"ticked", Holds::Text},     {"top", Holds::Number},       {"touch", Holds::Flag},
        {"visible", Holds::Flag},    {"whole", Holds::Flag},       {"x", Holds::Number},
        {"y", Holds::Number}};
    // The name of one of them, which the compiler looks up: a window asks for thousands.
    struct Field {
        size_t place;
        consteval Field(const char* name)
            : place(static_cast<size_t>(std::ranges::find(FIELDS, name, &KnownField::name) - FIELDS)) {
            if (place == std::size(FIELDS)) throw "no field of a widget";
        }
    };

    // The fields of one widget: its own, and those of its style where it says nothing itself.
    class Look {
    public:
        // Fails with an Error on an unknown field, or one that holds something else.
        Look(Value own, Value style);
        bool has(Field field) const { return !(*this)[field].isNothing(); }
        const Value& operator[](Field field) const { return *fields[field.place]; }
        Value own, style;

    private:
        std::array<const Value*, std::size(FIELDS)> fields;
    };

private:
    struct Child {
        std::shared_ptr<Widget> widget;
        Look look;
    };

    Look lookOf(const Value& description) const;
    // Calls back with each child's description, as often as it is repeated.
    template <class Callback>
    void eachChild(const Look& look, Callback callback);
    void collect(const Value& description, Parts& parts);
    // Takes a step for the widget that is described there, and names it in an Error.
    template <class Step>
    void during(const Value& description, Step step);
    std::shared_ptr<Widget> make(const Look& look) const;
    void finish(Widget& widget, const Look& look, Size parent);
    void addChildren(Widget& widget, const Look& look);
    Size arrange(const std::vector<Child>& children, const Look& look, Size room, bool fromTop) const;
    // A text with the number and the word of the repeated widget in place of "{n}" and "{word}".
    std::string text(const Value& value) const;

    LayoutFiles& files;
    // Which widget is being made, for errors, and which of the repeated ones it is.
    const Value* current = nullptr;
    int depth = 0;
    struct Repeated {
        std::string number, word;
    } repeated;
};
