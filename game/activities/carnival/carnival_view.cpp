/*
 * Shows the carnival as nested choices: a day, one of its tabs, and that tab's rows. Choosing a
 * day rebuilds the tabs and takes the first; choosing a tab fills either the layer of tasks or
 * that of the sale. Nothing is set up until the progress is known, so the constructor either
 * begins at once or asks and waits for the event. Later events refresh what is chosen, and the
 * RewardGate decides whether the rows may be sorted anew.
 */
#include "game/activities/carnival/carnival_view.h"

#include "engine/widgets/list_view.h"
#include "engine/widgets/text.h"
#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/activities/model_activity.h"
#include "game/activities/model_change.h"
#include "game/common/go_to_module.h"
#include "game/stage/alert_view.h"
#include "game/stage/rich_text_ex.h"
#include "game/tasks/model_task.h"
#include "game/text/texts.h"

// How long the row that was claimed takes to blink and to move: here the next one can be claimed sooner.
static constexpr double ROW_MOVES = 1.1;

static std::string dayButton(int day) {
    return "btnDay" + std::to_string(day);
}

CarnivalView::CarnivalView(Value given)
    : BaseView(moduleName, std::move(given)), tasks(*this, "layerScroll") {
    loadSheet("carnival0");
    loadLayout("carnival");
    // Opens a gate that another window may have left closed, and cancels a timer still running for
    // it.
    session().get<RewardGate>().open();
    setHandle("btnClose", [this] { close(); });
    listen(model<ModelActivity>(), ModelActivity::ACTIVITY_CARNIVAL_DATA_READY, [this] { begin(); });
    // What can be claimed by now comes first. While a reward is on its way its row keeps its place.
    listen(Event::ACTIVITY_CARNIVAL_DATA_UPDATE, [this] {
        session().get<RewardGate>().isActivityRewardAnimDone() ? showTasks() : tasks.refresh();
    });
    // Found by its key: keyOf joins id and step to the same text that the rows got in showTasks.
    listen(Event::ACTIVITY_REWARD_SUCCESS,
           [this](const Value& claim) { tasks.take(ActivityRow::keyOf(claim)); });
    listen(Event::PROSHOWCLOSE, [this] {
        refreshDots();
        session().get<RewardGate>().openIn(ROW_MOVES);
    });
    // A purchase without an answer may have come all the same.
    listen(model<ModelChange>(), ModelChange::CHANGES_LISTED, [this] { showSales(); });
    // The listeners above must stand before this, or an answer could come unheard.
    model<ModelActivity>().isProgressKnown() ? begin() : model<ModelActivity>().reqCarnivalCompleteInfo();
}

// Always with the first day; what is told anew later doesn't lead the player away from where he is, but a new
// day does.
void CarnivalView::begin() {
    // The exchange hands back the day it was last begun on: the same day only refreshes the rows,
    // a new one goes on and sets everything up again.
    if (std::exchange(begunOn, Carnival::today()) == Carnival::today()) return tasks.refresh();
    std::vector<std::string> names;
    for (int day = 1; day <= Carnival::DAYS; day++) names.push_back(dayButton(day));
    dottedDays.clear();
    days.set(*this, names, [this](int day) { chooseDay(day); });
    for (int day = 1; day <= Carnival::DAYS; day++) {
        setHandle(dayButton(day), [this, day] {
            // Asked at the tap, so a day that has come while the window was open can be entered.
            day <= Carnival::today() ? days.choose(day) : AlertView::showMessage("暂未开放");
        });
        // Only days in this set can get a dot in refreshDots: dots may go out later, but new ones
        // wait for the next full begin.
        if (Carnival::getCarnivalOperateState(day)) dottedDays.insert(day);
    }
    refreshDots();
}

// A day's groups of tasks, and behind them its sale.
void CarnivalView::chooseDay(int day) {
    tabs.clear();
    // The tabs point into the session's groups, so this must stay a reference; a copy would leave
    // them dangling.
    for (const Carnival::Group& group : Carnival::getGroups(day))
        tabs.push_back({group.name, &group, Carnival::getCarnivalOperateState(group)});
    // It has no group, which is how getGroup and chooseTab know a sale.
    if (!Carnival::getCarnivalSaleBaseData(day).empty()) tabs.push_back({"限时换购"});
    chooseTab(0);
    getWidget<ListView>("layerTabs").scrollTo({});
    showDates();
}

void CarnivalView::showTabs() {
    fillList("layerTabs", tabs, [this](Cell& cell, const Tab& tab, int number) {
        const auto at = static_cast<size_t>(number);
        for (const char* face : {"btnTab", "chosen"}) cell.setText(face, tab.name);
        cell.setVisible("chosen", at == chosen);
        // A sale has no group, so hadSomething must be tested before the pointer is used.
        cell.setVisible("red", tab.hadSomething && Carnival::getCarnivalOperateState(*tab.group));
        cell.setHandle("btnTab", [this, at] {
            if (at != chosen) chooseTab(at);
        });
    });
}

void CarnivalView::chooseTab(size_t number) {
    // A claim under way in the old tab doesn't hold up the new one.
    session().get<RewardGate>().open();
    chosen = number;
    showTabs();
    const bool isSale = !getGroup();
    setVisible("layerScroll", !isSale);
    setVisible("layerSale", isSale);
    if (isSale) return showSales();
    showTasks();
    getWidget<ListView>("layerScroll").scrollTo({});
}

// The tasks that are chosen; nothing for a sale.
const Carnival::Group* CarnivalView::getGroup() const {
    // Until begin has run there are no tabs, and events that come early find nothing to show.
    return chosen < tabs.size() ? tabs[chosen].group : nullptr;
}

void CarnivalView::showTasks() {
    if (!getGroup()) return;
    // A copy, because sorting happens in place and the session's groups must keep the table's
    // order.
    std::vector<ActivityRow> rows = getGroup()->rows;
    model<ModelActivity>().sortActivityDatas(rows);
    std::vector<RewardList::Row> shown;
    for (const ActivityRow& row : rows)
        shown.push_back({row.key(), [this, row](Cell& cell) { showTask(cell, row); }});
    tasks.setRows(std::move(shown));
}

// As the day's first task says.
void CarnivalView::showDates() {
    // Sales and empty groups have no task to ask and leave the dates as they are.
    if (!getGroup() || getGroup()->rows.empty()) return;
    const Value begun = model<ModelUser>().getRoleValue("createTime"), task = getGroup()->rows.front().dic;
    setText("labelEndTime", dateOfActivity(begun, task["finishDays"]));
    setText("labelRewardEndTime", dateOfActivity(begun, task["disableDays"]));
}

void CarnivalView::refreshDots() {
    // A reward can be closed before the progress is known, when the day buttons aren't set up.
    if (!begunOn) return;
    for (int day = 1; day <= Carnival::DAYS; day++)
        days.setRedVisible(day, dottedDays.contains(day) && Carnival::getCarnivalOperateState(day));
    showTabs();
}

// --- The rows

void CarnivalView::showTask(Cell& cell, const ActivityRow& row) {
    constexpr Color REACHED{25, 225, 49}, UNDER_WAY{255, 254, 219};
    constexpr float LETTERS = 23;
    const ClaimState state = model<ModelActivity>().getActivityItemState(row);
    const Carnival::Goal goal = Carnival::goalOf(row);
    auto line = std::make_shared<RichTextEX>("", LETTERS);
    line->addText(goal.text);
    line->addText("(" + numberToString(goal.reached) + "/" + numberToString(goal.target) + ")",
                  state == ClaimState::Waiting ? UNDER_WAY : REACHED);
    showLine(cell.getWidget("goal"), std::move(line));
    showAwards(cell.getWidget("awards"), sumAwards(row.something), IN_TEN_THOUSANDS);
    showClaim(cell, state);
    cell.setHandle("btnGo", [this, place = row.dic["gotoModule"]] {
        goToModule(
            place, [this] { close(); }, ModelTask::checkModelOpen(place));
    });
    cell.setHandle("btnGet", [&cell, row] {
        model<ModelActivity>().getActivityReward(row.baseKey, row.step, cell.untilAnswered("btnGet"));
    });
}

void CarnivalView::showSales() {
    fillList("layerSale", Carnival::getCarnivalSaleBaseData(days.getChosen()), showSale);
}

void CarnivalView::showSale(Cell& cell, const Value& sale) {
    const int64_t id = sale["id"].id();
    cell.setText("labelName", sale["convertName"]);
    // The third part of the first award is its count: "1:2:200" shows 200.
    cell.setText("labelBefore", awardSplit(sale["something"])[0][2]);
    // Measured after the text is set, since the stroke is as wide as the number plus 8: 52 gives
    // 60.
    const float before = cell.getWidget<Text>("labelBefore").getTextSize().width;
    cell.getWidget("struck").setSize({before + 8, 4});
    cell.setText("labelPrice", awardSplit(sale["fromSomething"])[0][2]);
    cell.setVisible("badge", sale["discountIndex"] == 1);
    showAwards(cell.getWidget("awards"), sumAwards(sale["toSomething"]), IN_TEN_THOUSANDS);

    // The count is read anew on each call, so after a purchase it decides, not the answer's
    // success: with a limit of 3, 2 bought leave the button and 3 bring the stamp.
    auto showState = [&cell, id, limit = sale["limitCount"].integer()] {
        const bool isLeft = model<ModelChange>().getChangeCount(id) < limit;
        cell.setVisible("btnBuy", isLeft);
        cell.setVisible("stamp", !isLeft);
    };
    showState();
    cell.setHandle("btnBuy", [&cell, id, showState] {
        model<ModelChange>().change(id, cell.untilAnswered("btnBuy", [showState](bool) { showState(); }));
    });
}
