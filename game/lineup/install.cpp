#include "game/lineup/embattle_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installLineup(Rooms& rooms) {
    using ServiceMeta::add;
    add("2.11", "调整站位", {"partnerId", "position"}, {"message"});
    rooms.add(
        {.number = MODULE_EMBATTLE,
         .open = [] { openOverMask(std::make_shared<EmbattleView>(), {.opacity = 220, .keepShown = true}); },
         .button = "btnEmbattle",
         .redPoint = "btnEmbattleRed"});
}
