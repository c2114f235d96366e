#pragma once

#include "game/stage/layout_owner.h"

// Shows "btnLeft" and "btnRight" beside a list that was filled: each turns it by what is in sight, and is
// there as long as the list goes on on its side.
void showPageButtons(LayoutOwner& view, std::string_view list);
