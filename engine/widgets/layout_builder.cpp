/*
 * Makes widgets from descriptions, going down the tree. For each child, lookOf() joins its own
 * fields with those of its style, make() creates the kind, and finish() sets looks and size and
 * does the same for the children inside; only then can the parent place it, as that needs its
 * size. fill() starts this on a layout that exists already, and partsOf() walks the descriptions
 * without making widgets. During a walk, current tells which widget an error belongs to, repeated
 * what stands for {n} and {word}, and depth how far down it is.
 */
#include "engine/widgets/layout_builder.h"

#include "engine/base/error.h"
#include "engine/base/utf8.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/input.h"
#include "engine/widgets/layout_files.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/text.h"

#include <algorithm>
#include <charconv>

// --- Reading single fields

static float number(const Value& value, float otherwise = 0) {
    return static_cast<float>(value.number(otherwise));
}

static Size sizeIn(const Value& value) {
    return {number(value[0]), number(value[1])};
}

static Color colorIn(const Value& value) {
    std::string_view digits = value.view();
    uint32_t code = 0;
    auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
    // The reading stops at the first character that is no hexadecimal digit, so it must also have
    // come to the end: "f0c05g" stops after five and is refused.
    if (digits.size() != 6 || problem != std::errc() || end != digits.data() + digits.size())
        throw Error("\"" + value.text() + "\" is no colour like f0c050");
    // The casts keep the lowest eight bits: f0c050 becomes 240, 192 and 80.
    return {static_cast<uint8_t>(code >> 16), static_cast<uint8_t>(code >> 8), static_cast<uint8_t>(code)};
}

// No screen is so large.
static constexpr double FARTHEST = 100000;

static void check(const Value& value, LayoutBuilder::Holds holds) {
    using Holds = LayoutBuilder::Holds;
    // Items of a list are checked as single numbers, so a list within a list is refused.
    const bool isList = holds == Holds::Numbers && value.isList();
    if (isList)
        for (const Value& item : value.items()) check(item, Holds::Number);
    else if ((holds == Holds::Number || holds == Holds::Numbers) &&
             (!value.isNumber() || std::abs(value.number()) > FARTHEST))
        throw Error("\"" + value.text() + "\" is no number");
    if (holds == Holds::Text && !value.isText() && !value.isNumber()) throw Error("a text expected");
    if (holds == Holds::Flag && !value.isFlag()) throw Error("true or false expected");
    // Read only for the error that it throws.
    if (holds == Holds::Color) colorIn(value);
}

std::string LayoutBuilder::text(const Value& value) const {
    std::string text = value.text();
    // Outside a repetition the braces stay in the text as they are.
    if (repeated.number.empty()) return text;
    // For the second of ["大厅", "成员"], "{n}. {word}" becomes "2. 成员".
    replaceAll(text, "{n}", repeated.number);
    replaceAll(text, "{word}", repeated.word);
    return text;
}

// --- Kinds

// How the letters of a text or an input look.
static void readLetters(auto& widget, const LayoutBuilder::Look& look) {
    // Starts from the style that the widget has, so fields that nobody names keep their values.
    TextStyle style = widget.getStyle();
    style.size = number(look["textSize"], style.size);
    style.outlineWidth = number(look["outline"], style.outlineWidth);
    style.lineSpace = number(look["lineSpace"], style.lineSpace);
    if (const Value& align = look["align"]; !align.isNothing()) {
        std::string_view words = align.view();
        // Only the end of the words counts here: "top left" is the same as "left", and make() asks
        // for the "top". Anything else is centred.
        style.align = words.ends_with("left")    ? TextStyle::Align::Left
                      : words.ends_with("right") ? TextStyle::Align::Right
                                                 : TextStyle::Align::Center;
    }
    widget.setStyle(style);
    if (const Value& color = look["color"]; !color.isNothing()) widget.setColor(colorIn(color));
}

static std::string_view kindOf(const LayoutBuilder::Look& look) {
    static constexpr std::string_view KINDS[] = {"panel", "text",   "button", "check",  "digits",
                                                 "bar",   "slider", "input",  "scroll", "list"};
    const Value& named = look["kind"];
    // A cell decides before a text does. A picture alone makes a panel, since a plain widget can
    // show one.
    if (named.isNothing()) return look.has("cell") ? "list" : look.has("text") ? "text" : "panel";
    if (named == "picture") return "panel";
    if (std::ranges::find(KINDS, named.view()) == std::end(KINDS))
        throw Error("unknown kind " + named.text());
    return named.view();
}

std::shared_ptr<Widget> LayoutBuilder::make(const Look& look) const {
    const std::string_view kind = kindOf(look);
    std::string picture = text(look["picture"]);

    if (kind == "panel") {
        auto made = std::make_shared<Widget>(picture);
        if (const Value& color = look["color"]; !color.isNothing()) made->setColor(colorIn(color));
        return made;
    }
    if (kind == "text") {
        auto made = std::make_shared<Text>();
        if (!picture.empty()) made->setPicture(picture);
        readLetters(*made, look);
        made->setFromTop(look["align"].view().starts_with("top"));
        made->setOneLine(look["oneLine"].isYes());
        made->setText(text(look["text"]));
        return made;
    }
    if (kind == "button") {
        auto made = std::make_shared<Button>(picture);
        made->setGrows(look["grows"].isYes());
        // getTitle() would make a title, so it is called only when there is something to write.
        if (look.has("text")) {
            readLetters(made->getTitle(), look);
            made->getTitle().setText(text(look["text"]));
        }
        return made;
    }
    if (kind == "check") {
        auto made = std::make_shared<CheckBox>(picture, text(look["ticked"]));
        made->setChecked(look["checked"].isYes());
        return made;
    }
    if (kind == "digits") {
        auto made = std::make_shared<Digits>(text(look["strip"]));
        made->setNumber(text(look["text"]), number(look["gap"]));
        return made;
    }
    if (kind == "bar" || kind == "slider") {
        std::string filling = text(look["filling"]);
        float inset = number(look["inset"]);
        std::shared_ptr<Bar> made;
        if (kind == "bar")
            made = std::make_shared<Bar>(picture, filling, inset);
        else
            made = std::make_shared<Slider>(picture, filling, text(look["knob"]), inset);
        made->setPercent(number(look["percent"]));
        return made;
    }
    if (kind == "input") {
        auto made = std::make_shared<Input>(picture);
        readLetters(*made, look);
        made->setHint(text(look["hint"]));
        // Must come before setText(), which cuts the text by the limit.
        made->setLimit(look["limit"].integer());
        made->setMasked(look["masked"].isYes());
        made->setText(text(look["text"]));
        return made;
    }
    if (kind == "scroll") {
        std::string_view way = look["direction"].view();
        return std::make_shared<ScrollView>(way == "horizontal" ? ScrollView::Direction::Horizontal
                                            : way == "both"     ? ScrollView::Direction::Both
                                                                : ScrollView::Direction::Vertical);
    }
    const Value &row = look["row"], &grid = look["grid"];
    const bool isRow = look.has("row"), isGrid = look.has("grid");
    auto made = std::make_shared<ListView>(isRow ? ScrollView::Direction::Horizontal
                                                 : ScrollView::Direction::Vertical);
    // The first of row, grid and column that is there gives the spacing; grid [4, 10] means four
    // lanes with 10 between them.
    made->setSpacing(number(isRow ? row : isGrid ? grid[1] : look["column"]));
    if (isGrid) made->setLanes(grid[0].integer());
    made->setCell(look["cell"]);
    return made;
}

// --- Place

// Puts a widget where its fields say, in its parent or its cell of a grid.
static void put(Widget& widget, const LayoutBuilder::Look& look, const Rect& area) {
    using Field = LayoutBuilder::Field;
    // Does one axis, and gives the place at which the anchor must stand. In a room of 800, a
    // widget 200 wide with "right" 40 has its corner at 800 - 40 - 200 = 560 and, with its anchor
    // in the middle, stands at 660.
    auto along = [&](Field low, Field high, Field middle, float start, float room, float size, float& anchor,
                     bool grows) {
        const bool fromLow = look.has(low), fromHigh = look.has(high);
        // A text that changes grows away from the side by which it was placed.
        if (grows) anchor = fromLow && !fromHigh ? 0 : fromHigh && !fromLow ? 1 : 0.5f;
        // With both sides given the low one is enough, because finish() has already stretched the
        // size between them.
        float corner = fromLow            ? number(look[low])
                       : fromHigh         ? room - number(look[high]) - size
                       : look.has(middle) ? number(look[middle]) - size / 2
                                          : (room - size) / 2;
        return start + corner + anchor * size;
    };
    bool isText = dynamic_cast<Text*>(&widget);
    Vec2 anchor{0.5f, 0.5f};
    // An anchor that is written down is kept: with isText off, along() doesn't change it.
    if (const Value& given = look["anchor"]; !given.isNothing())
        anchor = {number(given[0]), number(given[1])}, isText = false;
    Size size = widget.getSize();
    // Distances count to the edges as they are seen. A scale of -0.5 mirrors a widget 200 wide,
    // which still takes 100.
    size = {size.width * std::abs(widget.getScaleX()), size.height * std::abs(widget.getScaleY())};
    float x = along("left", "right", "x", area.x, area.width, size.width, anchor.x, isText);
    float y = along("bottom", "top", "y", area.y, area.height, size.height, anchor.y, isText);
    widget.setAnchor(anchor.x, anchor.y);
    widget.setPosition(x, y);
}

// Puts children into rows and columns, each into a cell as wide as its column and as high as its row, and
// gives the room that they take. Where there is more room, a single row or column uses it all; others stand
// in the middle, or at the upper left corner.
Size LayoutBuilder::arrange(const std::vector<Child>& children, const Look& look, Size room,
                            bool fromTop) const {
    const Value &row = look["row"], &column = look["column"], &grid = look["grid"];
    size_t count = children.size();
    const bool isRow = look.has("row"), isColumn = look.has("column");
    // At least one column, since the rows are counted by dividing by this.
    size_t columns = isRow ? count : isColumn ? 1 : std::max(grid[0].integer(), 1);
    // A grid may give a third number for the gap between its rows; without it both gaps are the
    // same.
    float gapX = number(isRow ? row : grid[1]), gapY = isColumn ? number(column) : number(grid[2], gapX);
    // An empty row has no columns, so the division below must not be reached.
    if (count == 0) return {};

    // Rounded up: ten children in four columns need (10 + 3) / 4 = 3 rows. Three children in four
    // columns get only three widths, so that an empty column takes no room.
    std::vector<float> widths(std::min(columns, count)), heights((count + columns - 1) / columns);
    for (size_t i = 0; i < count; i++) {
        Rect box = children[i].widget->boundingBox();
        float &width = widths[i % columns], &height = heights[i / columns];
        width = std::max(width, box.width);
        height = std::max(height, box.height);
    }
    if (widths.size() == 1) widths[0] = std::max(widths[0], room.width);
    if (heights.size() == 1) heights[0] = std::max(heights[0], room.height);
    Size all{gapX * (widths.size() - 1), gapY * (heights.size() - 1)};
    for (float width : widths) all.width += width;
    for (float height : heights) all.height += height;

    float left = fromTop ? 0 : std::max(0.f, (room.width - all.width) / 2);
    // Heights count from below, so the rows go down from the top. In a room of 500, rows that take
    // 300 start at 400 and end at 100. If they take 600 they start at 600, not at 550, so that the
    // lowest row still ends at 0.
    float x = left, top = std::max(all.height, fromTop ? room.height : (room.height + all.height) / 2);
    for (size_t i = 0; i < count; i++) {
        float width = widths[i % columns], height = heights[i / columns];
        put(*children[i].widget, children[i].look, {x, top - height, width, height});
        x += width + gapX;
        if (i % columns == columns - 1) x = left, top -= height + gapY;
    }
    return all;
}

// --- Putting it together

LayoutBuilder::Look::Look(Value given, Value from) : own(std::move(given)), style(std::move(from)) {
    // Stands for each field that nobody wrote, so that a look can be asked for any field without a
    // test for null.
    static const Value NOTHING{};
    fields.fill(&NOTHING);
    // The style goes first, so that the widget's own fields replace it.
    for (const Value* record : {&style, &own})
        for (const Value::Entry& field : record->fields()) {
            // The search needs FIELDS sorted by name. A field's position there is also its
            // position in fields.
            auto known = std::ranges::lower_bound(FIELDS, field.name(), {}, &KnownField::name);
            if (known == std::end(FIELDS) || known->name != field.name())
                throw Error("unknown field " + std::string(field.name()));
            check(field.value, known->holds);
            fields[static_cast<size_t>(known - FIELDS)] = &field.value;
        }
    // Only after both records are read, so a side named in either of them wins: margin 30 with
    // left 10 gives 10 at the left and 30 at the other three.
    if (has("margin"))
        for (Field side : {Field("left"), Field("right"), Field("top"), Field("bottom")})
            if (!has(side)) fields[side.place] = fields[Field("margin").place];
}

LayoutBuilder::Look LayoutBuilder::lookOf(const Value& description) const {
    if (!description.isRecord()) throw Error("a widget is written in braces");
    Value style = description.get("style");
    return {description, !style.isNothing() ? files.style(style.view()) : Value()};
}

// Shows as much from the middle of a picture as has the widget's shape.
static void cover(Widget& widget) {
    Frame shown = widget.getFrame();
    const Size room = widget.getSize(), whole = shown.size();
    // Without a width and a height there is no shape to keep, and the lines below would divide by
    // 0.
    if (!room.width || !room.height) return;
    // For a picture of 1000 by 500 in a square room of 300 by 300 this gives min(1000, 500) = 500,
    // and the height stays 500. The part then starts 250 further in, which leaves as much out at
    // the left as at the right.
    shown.rect.width = std::min(whole.width, whole.height * room.width / room.height);
    shown.rect.height = std::min(whole.height, whole.width * room.height / room.width);
    shown.rect.x += (whole.width - shown.rect.width) / 2;
    shown.rect.y += (whole.height - shown.rect.height) / 2;
    widget.setFrame(std::move(shown));
}

// Gives a widget its name, looks, size and children.
void LayoutBuilder::finish(Widget& widget, const Look& look, Size parent) {
    if (const Value& name = look["name"]; !name.isNothing()) widget.setName(text(name));
    if (const Value& opacity = look["opacity"]; !opacity.isNothing()) widget.setOpacity(number(opacity));
    if (const Value& rotation = look["rotation"]; !rotation.isNothing()) widget.setRotation(number(rotation));
    if (const Value& scale = look["scale"]; !scale.isNothing()) {
        if (scale.isList())
            widget.setScale(number(scale[0]), number(scale[1]));
        else
            widget.setScale(number(scale));
    }
    // Asked for a flag, so that a widget without the field stays as it is, rather than being
    // hidden.
    if (const Value& visible = look["visible"]; visible.isFlag()) widget.setVisible(visible.isYes());
    if (const Value& touch = look["touch"]; touch.isFlag())
        touch.isYes() ? widget.setTouchEnabled(true) : widget.letTouchesPast();

    // The own size is what the widget has before anything is set, such as that of its picture.
    Size size = sizeIn(look["size"]), own = widget.getSize();
    // Two opposite sides win over the size: in a parent 860 wide, 40 on either side leaves 780.
    // Sides that meet or cross leave 0.
    if (look.has("left") && look.has("right"))
        size.width = std::max(0.f, parent.width - number(look["left"]) - number(look["right"]));
    if (look.has("top") && look.has("bottom"))
        size.height = std::max(0.f, parent.height - number(look["top"]) - number(look["bottom"]));
    bool scrolls = dynamic_cast<ScrollView*>(&widget);
    // In a scroll view or a list these fields order what moves inside, so they say nothing about
    // its own size.
    bool fitsChildren = !scrolls && (look.has("row") || look.has("column") || look.has("grid"));
    // Nothing of its own to measure and no children to fit, so what is left open comes from the
    // parent.
    bool fills = !fitsChildren && !own.width && !own.height;
    if (fills && !size.width) size.width = parent.width;
    if (fills && !size.height) size.height = parent.height;
    if (size.width || size.height) {
        // A text fits itself into the width and height that are left open.
        bool fits = dynamic_cast<Text*>(&widget) || fitsChildren;
        // A picture of 64 by 64 with the size [100, 0] becomes 100 by 64. For a text or a panel
        // that fits its children the 0 is passed on, and addChildren() later fills in what the
        // panel's children take.
        if (!fits && !size.width) size.width = own.width;
        if (!fits && !size.height) size.height = own.height;
        widget.setSize(size);
    }
    // Needs the final size, whose shape decides what is cut off.
    if (look["cover"].isYes()) cover(widget);
    if (look["whole"].isYes()) widget.keepShapes();
    // Comes last, because the children are measured and placed by the size set above.
    addChildren(widget, look);
}

// Calls back for the children of the style first, then for the widget's own. One with a repeat
// comes once for each number or word, with repeated set for that turn.
template <class Callback>
void LayoutBuilder::eachChild(const Look& look, Callback callback) {
    // More of them go in a circle, or fill no screen.
    constexpr int DEEPEST = 50, MOST_REPEATED = 1000;
    // A style whose children have that same style would otherwise go down without an end.
    if (++depth > DEEPEST) throw Error("too many widgets inside each other");
    for (const Value& from : {look.style.get("children"), look.own.get("children")})
        for (const Value& description : from.items()) {
            const Value range = description.get("repeat");
            if (range.isNothing()) {
                callback(description);
                continue;
            }
            // Put back afterwards, so that siblings and an outer repetition find their own number
            // and word again.
            const Repeated before = repeated;
            const bool hasWords = range[0].isText();
            const int first = hasWords ? 1 : range[0].integer();
            // Both ends count: [1, 9] makes nine, and [5, 3] none. Words are numbered from 1.
            const int last = hasWords ? static_cast<int>(range.size()) : range[1].integer();
            // Subtracted in 64 bits, as the distance between two ints may not fit into an int.
            if (static_cast<int64_t>(last) - first > MOST_REPEATED)
                throw Error("a widget is repeated too often");
            for (int i = first; i <= last; i++) {
                // Within a repetition by words, one by numbers replaces {n} but leaves {word} as
                // it was outside.
                repeated = {std::to_string(i), hasWords ? range[i - 1].text() : before.word};
                callback(description);
            }
            repeated = before;
        }
    depth--;
}

void LayoutBuilder::addChildren(Widget& widget, const Look& look) {
    auto* scroll = dynamic_cast<ScrollView*>(&widget);
    auto* list = dynamic_cast<ListView*>(&widget);
    if (scroll && look.has("content")) scroll->setContentSize(sizeIn(look["content"]));
    // Children of a scroll view count from the content that moves, not from the part that is seen.
    Size room = scroll ? scroll->getContent().getSize() : widget.getSize();
    std::vector<Child> children;
    children.reserve(look["children"].size());
    eachChild(look, [&](const Value& description) {
        // Put back only when the child is done. If it throws, current stays at the innermost
        // widget, and during() names that one.
        const Value* before = std::exchange(current, &description);
        Look childLook = lookOf(description);
        auto child = make(childLook);
        finish(*child, childLook, room);
        // The look goes along, since the child is placed only when the sizes of the others are
        // known too.
        children.push_back({std::move(child), std::move(childLook)});
        current = before;
    });

    if (!list && (look.has("row") || look.has("column") || look.has("grid"))) {
        Size taken = arrange(children, look, room, scroll);
        if (scroll) {
            // The first pass finds out how much room the children take. Places count from below,
            // so they are worked out again for the height that the content has then.
            scroll->setContentSize(taken);
            arrange(children, look, scroll->getContent().getSize(), true);
        } else if (!room.width || !room.height) {
            // Only the open side takes the measure of the children; one that is given stays. The
            // places depend on the size, hence the second pass.
            widget.setSize({room.width ? room.width : taken.width, room.height ? room.height : taken.height});
            arrange(children, look, widget.getSize(), false);
        }
    } else if (!list) {
        // With no order among them, each child has the whole room to itself and they may overlap.
        for (Child& child : children) put(*child.widget, child.look, {0, 0, room.width, room.height});
    }
    Node& inside = scroll ? scroll->getContent() : widget;
    // Only now do the children join the tree, with their places set. A list gets them in the order
    // of the file and places them itself.
    for (Child& child : children) {
        if (list)
            list->addItem(child.widget);
        else
            inside.addChild(child.widget, child.look["order"].integer());
    }
}

// Runs a step and puts the name of the widget at which it failed in front of the error, as in
// "widget btnClose: unknown field widht".
template <class Step>
void LayoutBuilder::during(const Value& description, Step step) {
    try {
        current = &description;
        step();
    } catch (const std::exception& error) {
        std::string widget;
        // The first of these that isn't empty names the widget. The test for a record is needed
        // because the error may be just that the description is none.
        for (const char* field : {"name", "text", "picture", "style", "kind"})
            if (widget.empty() && current->isRecord()) widget = current->get(field).text();
        throw Error(std::string("widget ") + (widget.empty() ? "without a name" : widget) + ": " +
                    error.what());
    }
}

void LayoutBuilder::fill(Widget& layout, const Value& description, Size screen) {
    during(description, [&] {
        Look look = lookOf(description);
        // Set before finish(), which takes the size of the picture where the description gives
        // none. make() isn't called, as the layout is there already.
        if (const Value& picture = look["picture"]; !picture.isNothing()) layout.setPicture(text(picture));
        finish(layout, look, screen);
    });
}

// --- What a layout has

LayoutBuilder::Parts LayoutBuilder::partsOf(const Value& description) {
    Parts parts;
    during(description, [&] { collect(description, parts); });
    // Checked after the walk, when the names of the widgets are known.
    for (const Value::Entry& animation : description["animations"].fields()) {
        for (const Value::Entry& moved : animation.value.fields())
            if (!parts.contains(moved.name())) throw Error("there is no widget " + std::string(moved.name()));
        // The word in front keeps an animation apart from a widget of the same name.
        parts.emplace("animation " + std::string(animation.name()), "");
    }
    return parts;
}

void LayoutBuilder::collect(const Value& description, Parts& parts) {
    const Value* before = std::exchange(current, &description);
    const Look look = lookOf(description);
    const std::string_view kind = kindOf(look);
    if (const Value& name = look["name"]; !name.isNothing()) parts.emplace(text(name), kind);
    // Goes through repetitions as building does: "btn{n}" with repeat [1, 3] enters btn1, btn2 and
    // btn3.
    eachChild(look, [&](const Value& child) { collect(child, parts); });
    // A cell given as text is the name of another layout, so its widgets aren't entered here.
    if (const Value& cell = look["cell"]; cell.isRecord()) collect(cell, parts);
    current = before;
}
