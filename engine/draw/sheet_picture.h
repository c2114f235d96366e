#pragma once

#include "engine/base/geometry.h"
#include "engine/base/value.h"

// Where a picture lies on its sheet, in pixels from the top left corner, as the sheet's file says it:
//   {"frames": {"hit/00.png": {"rect": [x, y, width, height], "cut": [left, top, right, bottom]}}}
// "cut" is for pictures whose empty rims were left out: how much of each side is missing. They show as if
// they were whole. An empty pixel must remain around what is drawn.
struct SheetPicture {
    explicit SheetPicture(const Value& frame);
    bool isCut() const { return !(whole == inked); }
    // Where it shows, seen from the middle of the whole picture, with y up.
    Rect around() const;

    // The whole picture, which reaches over its neighbours where it was cut, and what is there of it.
    Rect whole, inked;
};
