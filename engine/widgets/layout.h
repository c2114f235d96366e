#pragma once

#include "engine/base/value.h"
#include "engine/widgets/widget.h"

#include <map>
#include <memory>
#include <string>

class LayoutAnimation;

// A window as its file describes it: res/ui/NAME.json, written by hand.
//
//   {"size": [860, 560], "style": "window", "children": [
//      {"style": "title", "text": "竞技场"},
//      {"style": "close", "name": "btnClose"},
//      {"kind": "list", "name": "list", "left": 40, "right": 40, "top": 90, "bottom": 110, "column": 8},
//      {"row": 24, "bottom": 28, "children": [
//         {"style": "jade", "name": "btnRank", "text": "排行"},
//         {"style": "gold", "name": "btnFight", "text": "挑战"}]}]}
//
// Place   left, right, top, bottom: how far that side is from the same side of the parent; two opposite ones
//         stretch the widget. margin: 30 says 30 for the sides that nobody names. x, y: where its middle
//         stands, from the parent's lower left corner. Nothing said: in the middle.
// Size    size: [width, height]. What is left out or 0 fits the picture, the text or the children; a panel
//         with none of them fills its parent.
// Order   row: GAP, column: GAP or grid: [COLUMNS, GAP] puts the children side by side, one below the other,
//         or both. repeat: [1, 9] makes nine of a widget; "{n}" in its texts and names is the number.
//         repeat: ["大厅", "成员"] makes one for each word, which "{word}" stands for.
// Looks   style: a name from res/ui/styles.json, whose fields count where the widget says nothing itself.
//         color: "f0c050", of the text if there is one. opacity, scale, rotation, anchor, order, visible.
//         touch: true keeps touches from what lies below, false lets them past a button.
// Kinds   picture  picture: "#common/star.png", a frame of a loaded sheet, or a file. cover: true keeps its
//                  shape where its place has another: what is too much is cut off. whole: true keeps
//                  it too, of every picture that is ever shown there, and shows all of it
//         text     text, textSize, align ("left", "center", "right"; "top left" for long texts), lineSpace,
//                  outline (its width). It wraps in the width that size or two sides give; oneLine: true
//                  lets it stay on one line, in smaller letters.
//         button   picture and the fields of a text. grows: true lets it grow under the finger
//         check    picture, ticked (the picture with the tick), checked: true
//         digits   strip (a picture of ten digits side by side), text, gap
//         bar      picture (the track), filling, inset (the track's rim), percent
//         slider   the same, and knob
//         input    picture, hint, limit (in characters), masked: true, and the fields of a text
//         scroll   direction ("vertical", "horizontal", "both"), content: [width, height]
//         list     row, column or grid; cell: the layout of the items that code adds, written like a
//                  widget, or the name of a file that holds it. A width of 0, in a row a height, is as much
//                  as the list has.
//                  Children are the first items.
//         Where there is a text, a picture or a cell the kind needn't be said; everything else is a panel.
//
// "animations" of the whole move named widgets in time:
//   "animations": {"open": {
//      "btnFight": {"move": [[0, 0, -80], [0.3, 0, 0]], "opacity": [[0, 0], [0.3, 255]]},
//      "star": {"scale": [[0, 2, "sine"], [0.2, 1]], "visible": [[0, false], [0.1, true]]}}}
// Each key is a time and its values; places and scales count from how the widget stands in the layout.
// Between two keys the change is even, or soft where the first ends in "sine".
class Layout : public Widget {
public:
    // Reads res/ui/NAME.json. Fails with an Error that names the file and the widget.
    explicit Layout(std::string_view name);
    // One that stands in another's file, like the cell of a list, or that file's name. It fills the room
    // where its size leaves it open; a room of 0 has no limit.
    Layout(const Value& description, Size room);

    // Plays one of its animations from the start, once or again and again, in place of the one before. The
    // callback follows the end of one that plays once.
    void play(std::string_view animation, bool loop = false, std::function<void()> ended = {});
    // Stops where it is.
    void stop() { playing.stop(); }

private:
    void build(const Value& description, Size room, const std::string& from);

    std::map<std::string, std::shared_ptr<LayoutAnimation>, std::less<>> animations;
    ActionHandle playing;
};
