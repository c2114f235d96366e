/*
 * Makes the exchanges known to the session: the purchase service, the rooms for gold, stamina and
 * energy with their town buttons, the sale of skill points, and the answer to a lack of stamina.
 * The three rooms open through offer(), which shows a message instead when the day has no next
 * purchase.
 */
#include "game/exchanges/questions.h"
#include "game/exchanges/res_exchange_view.h"
#include "game/link/service_meta.h"
#include "game/partners/skills/detail_skill_item.h"
#include "game/session/def_resource.h"
#include "game/session/rooms.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"

// An open exchange window stays as it is, even if it shows another resource than the one asked for
// now.
static void showExchange(int resource) {
    if (viewsManager().isOpen(ResExchangeView::moduleName)) return;
    popup<ResExchangeView>(Record{{"resource", resource}});
}

static std::function<void()> offer(int resource) {
    return [resource] {
        // Asked at each opening and not at installation, because the count changes during the day.
        if (model<ModelExchange>().hasNext(resource)) return showExchange(resource);
        AlertView::showMessage("今日购买次数用完!");
    };
}

void installExchanges(Rooms& rooms) {
    // These field names have to match the record that ModelExchange sends with "16.3".
    ServiceMeta::add("16.3", "购买特殊商品", {"someType", "someKey", "buyCount"}, {"message"});
    rooms.add({.number = MODULE_CHANG_MONEY, .open = offer(RESOURCE_YOU_XI_BI), .button = "btnGetMoney"});
    rooms.add({.number = MODULE_CHANG_POWER, .open = offer(RESOURCE_TI_LI), .button = "btnGetPhysical"});
    rooms.add({.number = MODULE_CHANG_JINGLI, .open = offer(RESOURCE_JING_LI), .button = "btnGetJingli"});
    rooms.offer(SkillPointSale{
        [] { askForSkillPoints([] { model<ModelExchange>().getMallSpecial_REQ(RESOURCE_SKILL_POINT); }); }});
    // Whoever lacks stamina is shown what it costs, also when the day's purchases are used up.
    rooms.listenInTown(Event::NO_ENOUGH_PHYSICAL, [](const Value&) { showExchange(RESOURCE_TI_LI); });
}
