/*
 * Makes the line-up known to the rest of the game: the server request that moves a partner, the
 * guide's check of whom it may point at, and the room with its button, red point and view.
 */
#include "game/lineup/embattle_list_role.h"
#include "game/lineup/embattle_view.h"
#include "game/link/service_meta.h"
#include "game/partners/model_role.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

void installLineup(Rooms& rooms) {
    using ServiceMeta::add;
    add("2.11", "调整站位", {"partnerId", "position"}, {"message"});
    // Nobody is led to place a partner who stands there already.
    rooms.offer(GuidedWork{EmbattleListRole::moduleName, [](GuideTarget& target) {
                               // A base id without a partner is turned down too.
                               const int baseId = Value(target.value).integer();
                               const Partner* partner = model<ModelRole>().getCharacterByBaseId(baseId);
                               return partner && !partner->isPlaced();
                           }});
    rooms.add(
        {.number = MODULE_EMBATTLE,
         .open = [] { openOverMask(std::make_shared<EmbattleView>(), {.opacity = 220, .keepShown = true}); },
         .button = "btnEmbattle",
         .redPoint = "btnEmbattleRed"});
}
