#include "game/activities/activity.h"
#include "game/activities/pages/pages.h"
#include "game/items/prop_item.h"
#include "game/session/def_modules.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

#include <algorithm>

// Side by side in the middle, each with its name; smaller when there are many.
static void showGifts(Widget& place, const Value& awards) {
    constexpr float STEP = 149;
    const float width = place.getSize().width, count = static_cast<float>(awards.size());
    const float step = std::min(STEP, width / std::max(count, 1.0f));
    float x = (width - step * (count - 1)) / 2;
    for (const Value& award : awards.items()) {
        auto thing = PropItem::ofAward(award, PropItem::Named::Yes);
        thing->setNumString("x" + numStringFormat(award[2], IN_TEN_THOUSANDS));
        thing->setAnchor(0.5f, 0);
        thing->setScale(step / STEP);
        thing->setPosition(std::exchange(x, x + step), 0);
        place.addChild(std::move(thing));
    }
}

PagePayByDays::PagePayByDays(const ActivityTab& tab)
    : BaseView(moduleName), rows(model<ModelActivity>().getActivityDatas(tab.tabIndex)) {
    loadLayout("activityDaily");
    setVisible("btnGet", !rows.empty());
    if (rows.empty()) return;
    setText("labelGoal", rows[0].dic["activityDes"]);
    showGifts(getWidget("awards"), sumAwards(rows[0].something));
    refresh();
    listen({Event::ACTIVITY_CARNIVAL_DATA_UPDATE, Event::ACTIVITY_REWARD_SUCCESS}, [this] { refresh(); });
}

// Whatever else the server asks for, here it only counts what was paid.
void PagePayByDays::refresh() {
    const auto& activity = model<ModelActivity>();
    const ActivityRow& row = rows[0];
    const bool isTaken = activity.isClaimed(row.baseKey, row.step),
               isPaid = activity.getComplete(row.baseKey) >= row.target;
    setText("btnGet", isTaken ? "已领取" : isPaid ? "可领取" : "充值");
    display::setBtnEnabled(getWidget("btnGet"), !isTaken);
    setHandle("btnGet", [this, isPaid, &row] {
        if (!isPaid) return goToModule(MODULE_PAY);
        model<ModelActivity>().getActivityReward(row.baseKey, row.step,
                                                 untilAnswered("btnGet", [this](bool) { refresh(); }));
    });
}
