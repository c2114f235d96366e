#pragma once

#include "engine/base/value.h"
#include "engine/widgets/widget.h"

#include <algorithm>
#include <array>
#include <iterator>

class LayoutFiles;

// Makes the widgets that a layout's file describes; layout.h says how it is written.
class LayoutBuilder {
public:
    explicit LayoutBuilder(LayoutFiles& files) : files(files) {}

    // Gives a layout its size, looks and children. Fails with an Error that names the widget.
    void fill(Widget& layout, const Value& description, Size screen);

    // Every field that a widget may have, in alphabetical order.
    static constexpr std::string_view FIELDS[] = {
        "align",    "anchor",   "animations", "bottom",    "cell",    "checked",   "children", "color",
        "column",   "content",  "cover",      "direction", "filling", "gap",       "grid",     "hint",
        "inset",    "kind",     "knob",       "left",      "limit",   "lineSpace", "margin",   "masked",
        "name",     "oneLine",  "opacity",    "order",     "outline", "percent",   "picture",  "repeat",
        "right",    "rotation", "row",        "scale",     "size",    "strip",     "style",    "text",
        "textSize", "ticked",   "top",        "touch",     "visible", "x",         "y"};
    // The name of one of them, which the compiler looks up: a window asks for thousands.
    struct Field {
        size_t place;
        consteval Field(const char* name)
            : place(static_cast<size_t>(std::ranges::find(FIELDS, name) - FIELDS)) {
            if (place == std::size(FIELDS)) throw "no field of a widget";
        }
    };

    // The fields of one widget: its own, and those of its style where it says nothing itself.
    class Look {
    public:
        // Fails with an Error on an unknown field.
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
    std::shared_ptr<Widget> make(const Look& look) const;
    void finish(Widget& widget, const Look& look, Size parent);
    void addChildren(Widget& widget, const Look& look);
    Size arrange(const std::vector<Child>& children, const Look& look, Size room, bool fromTop) const;
    // A text with the number and the word of the repeated widget in place of "{n}" and "{word}".
    std::string text(const Value& value) const;

    LayoutFiles& files;
    // Which widget is being made, for errors, and which of the repeated ones it is.
    const Value* current = nullptr;
    struct Repeated {
        std::string number, word;
    } repeated;
};
