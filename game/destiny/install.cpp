#include "game/destiny/destiny_main_view.h"
#include "game/destiny/model_destiny.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

void installDestiny(Rooms& rooms) {
    ServiceMeta::add("2.18", "点亮天命", {}, {"message", "skyfateIndex"});
    // An answer that was given up belongs to no request any more, and the star is lit all the same.
    rooms.onPush("2.18", [](const Value& answer) { model<ModelDestiny>().takeLit(answer); });
    rooms.onRefreshRedPoints(RedPointTurn::Destiny, [] { model<ModelDestiny>().updateRed(); });
    rooms.offer(OpeningGuide{MODULE_DESTINY, 312});
    // The way there stands in the story's book.
    rooms.add({.number = MODULE_DESTINY, .open = DestinyMainView::show, .redPoint = "btnStoryRed"});
}
