/*
 * Hooks the carnival into the town: its button opens the window, and its red point is worked out
 * afresh at its refresh turn, on news of progress and after a claimed reward.
 */
#include "game/activities/carnival/carnival_view.h"
#include "game/session/rooms.h"

void installCarnival(Rooms& rooms) {
    rooms.onRefreshRedPoints(RedPointTurn::Carnival, Carnival::updateCarnivalTips);
    for (Event event : {Event::ACTIVITY_CARNIVAL_DATA_UPDATE, Event::ACTIVITY_REWARD_SUCCESS})
        rooms.listenInTown(event, [](const Value&) { Carnival::updateCarnivalTips(); });
    rooms.add({.number = MODULE_CARNIVAL,
               .open = [] { popup<CarnivalView>(); },
               .button = "btnCarnival",
               .redPoint = "btnCarnivalRed",
               .offered = Carnival::getCarnivalOpenState});
}
