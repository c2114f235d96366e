/*
 * Connects the draws to the game: the fields of their two requests, their window and red point,
 * what the tutorial may point at, and the moments when the model asks or counts anew.
 */
#include "game/draws/model_pop_card.h"
#include "game/draws/pop_cards_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

void installDraws(Rooms& rooms) {
    using ServiceMeta::add;
    add("15.0", "查询寻宝", {},
        {"message", "supers", "generals", "coolTime", "tickets", "activitys", "activityType"});
    // Names no activityType, so the model keeps the one from the last answer that told it.
    add("15.1", "寻宝", {"selectType", "selectCount"},
        {"message", "supers", "generals", "coolTime", "tickets", "selectCards", "converts", "activitys"});

    rooms.add({.number = MODULE_CARD, .open = PopCardsView::show, .building = 6, .redPoint = "hao_6"});
    // Diamonds, gold and energy.
    rooms.showBars(PopCardsView::moduleName, {.resource = {1, 2, 4}});
    // The tutorial shows the first draws, which cost nothing.
    rooms.offer(GuidedWork{PopCardsView::moduleName, [](GuideTarget& target) {
                               // Refuses only these two buttons, each once its own kind has been
                               // drawn; every other target passes.
                               const auto& draws = model<ModelPopCard>();
                               return !(target.node == "btnNOne" && draws.hasDrawn(ModelPopCard::Normal)) &&
                                      !(target.node == "btnOnePig" && draws.hasDrawn(ModelPopCard::Supreme));
                           }});
    rooms.onEnterGame(DataTurn::Draws, [] { model<ModelPopCard>().reqCardData(); });
    // Asks nothing of the server: it counts the tickets in the bag and looks at the clock.
    rooms.onRefreshRedPoints(RedPointTurn::Draws, [] { model<ModelPopCard>().updateTaskRed(); });
    // The bag has taken the push already.
    rooms.onPush("11.100", [](const Value&) { model<ModelPopCard>().updateTaskRed(); });
}
