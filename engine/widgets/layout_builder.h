#pragma once

#include "engine/base/value.h"
#include "engine/widgets/widget.h"

class LayoutFiles;

// Makes the widgets that a layout's file describes; layout.h says how it is written.
class LayoutBuilder {
public:
    explicit LayoutBuilder(LayoutFiles& files) : files(files) {}

    // Gives a layout its size, looks and children. Fails with an Error that names the widget.
    void fill(Widget& layout, const Value& description, Size screen);

    // The fields of one widget: its own, and those of its style.
    struct Look {
        Value own, style;
        Value operator[](std::string_view field) const {
            Value value = own.get(field);
            return value.isNothing() && !style.isNothing() ? style.get(field) : value;
        }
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
    // A text with the number of the repeated widget in place of "{n}".
    std::string text(const Value& value) const;

    LayoutFiles& files;
    // Which widget is being made, for errors, and which of the repeated ones it is.
    const Value* current = nullptr;
    std::string repeated;
};
