/*
 * Works out a picture's whole rectangle from its cut rims, and where its inked part shows.
 */
#include "engine/draw/sheet_picture.h"

SheetPicture::SheetPicture(const Value& frame) {
    auto number = [](const Value& list, int i) { return static_cast<float>(list[i].number()); };
    const Value rect = frame["rect"], cut = frame["cut"];
    inked = {number(rect, 0), number(rect, 1), number(rect, 2), number(rect, 3)};
    const float left = number(cut, 0), top = number(cut, 1);
    whole = {inked.x - left, inked.y - top, inked.width + left + number(cut, 2),
             inked.height + top + number(cut, 3)};
}

Rect SheetPicture::around() const {
    // Whole {0, 0, 10, 10} with inked {2, 1, 4, 3} gives x = 2 - 5 = -3 and y = 5 - 1 - 3 = 1.
    return {inked.x - whole.x - whole.width / 2, whole.y + whole.height / 2 - inked.y - inked.height,
            inked.width, inked.height};
}
