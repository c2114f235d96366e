#pragma once

#include "game/shops/goods.h"
#include "game/stage/layout_owner.h"

// Shows goods in a shop's cell: the thing with its card, its name and price, and the button that buys it or
// the stamp that says it's sold. The layout has them as thing, labelName, iconPrice, labelPrice, btnBuy and
// stamp.
void showOffer(const LayoutOwner& cell, const Goods& goods);

// Whether the player may choose how many he buys. Who has bought some, and waits for the server's word, is
// told so instead.
bool mayChoose(const Goods& goods);
