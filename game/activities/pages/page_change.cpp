/*
 * Lays out a cell for each offer with its price, its goods and how many exchanges are left. The
 * offers and counts come from ModelChange, and a press on a cell's button goes back to it; the
 * cell then renews its own count.
 */
#include "game/activities/model_change.h"
#include "game/activities/pages/pages.h"
#include "game/items/model_award_type.h"
#include "game/stage/alert_view.h"
#include "game/stage/interaction.h"
#include "game/text/texts.h"

PageChange::PageChange() : BaseView(moduleName) {
    loadLayout("activityChange");
    const Value offers = model<ModelChange>().getChangeDatas(), first = offers[0];
    // Holds the offers by value, because the listener runs it after the constructor has ended.
    auto refresh = [this, offers] {
        fillList("list", offers, [this](Cell& cell, const Value& offer) { show(cell, offer); });
    };
    refresh();
    listen(model<ModelChange>(), ModelChange::CHANGES_LISTED, refresh);
    setText("labelEnd",
            "活动结束时间 " +
                (first.isNothing() ? "" : dateOfActivity(first["beginTime"], first["finishDays"])));
}

// "钻石x100 兑换"
static std::string costIn(const Value& awards) {
    std::string text;
    for (const Value& award : awards.items())
        text += ModelAwardType::getAward(award[0], award[1])["name"].text() + "x" +
                numStringFormat(award[2], IN_TEN_THOUSANDS) + " ";
    return text + "兑换";
}

void PageChange::show(Cell& cell, const Value& offer) {
    constexpr double BETWEEN = 1;
    const int64_t key = offer["convertKey"].id();
    const int limit = offer["limitCount"].integer();
    const Value from = sumAwards(offer["fromSomething"]);
    cell.setName(std::to_string(key));
    cell.setText("labelCost", costIn(from));
    showAwards(cell.getWidget("from"), from, IN_TEN_THOUSANDS);
    showAwards(cell.getWidget("to"), sumAwards(offer["toSomething"]), IN_TEN_THOUSANDS);
    // Reads the count at every call, so it serves both the first layout and the time after an
    // exchange: a limit of 5 with 2 used shows 3/5.
    auto showRest = [&cell, key, limit] {
        const int left = limit - model<ModelChange>().getChangeCount(key);
        cell.setText("labelRest", "剩余次数:" + std::to_string(left) + "/" + std::to_string(limit));
    };
    showRest();
    cell.setHandle("btnChange", [=, &cell] {
        // Checked at the press, as the count may have grown since the cell was laid out.
        if (model<ModelChange>().getChangeCount(key) >= limit)
            return AlertView::showMessage("兑换次数已用完~");
        model<ModelChange>().change(key, cell.untilAnswered("btnChange", [=, &cell](bool) {
            // The result isn't looked at: after a failure the count is unchanged and showRest
            // writes the same number.
            interaction::cooldown(&cell.getWidget("btnChange"), BETWEEN);
            showRest();
        }));
    });
}
