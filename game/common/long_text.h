#pragma once

#include "engine/scene/rich_text.h"
#include "game/stage/layout_owner.h"

#include <memory>
#include <string_view>

// Texts whose length nobody knows before they are there: letters, rules, news. newRichText
// (game/stage/rich_text_ex.h) makes one from mark-up.

// Shows a text in a scroll view, from its top on.
void showLongText(const LayoutOwner& view, std::string_view scroll, std::shared_ptr<RichText> text);

// Writes a text into a panel of a cell and makes both as high as it needs: the line of a log. What stands
// below the panel makes room.
void growWithText(Cell& cell, std::string_view panel, std::shared_ptr<RichText> text);
