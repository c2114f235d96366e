/*
 * Registers the bag with the rooms: how it opens, its button and red point, and its resource bars.
 */
#include "game/bag/bag_view.h"
#include "game/session/rooms.h"

void installBag(Rooms& rooms) {
    rooms.add({.number = MODULE_BAG,
               .open = [] { createWithMask<BagView>({}, {.opacity = 204, .keepShown = true}); },
               .button = "btnBag",
               .redPoint = "btnBagRed"});
    rooms.showBars(BagView::moduleName, {.resource = {1, 2, 3}});
}
