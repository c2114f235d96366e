#include "game/activities/carnival/carnival_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/activities/model_activity.h"
#include "game/activities/model_change.h"
#include "game/common/go_to_module.h"
#include "game/stage/alert_view.h"
#include "game/stage/rich_text_ex.h"
#include "game/text/texts.h"

static std::string dayButton(int day) {
    return "btnDay" + std::to_string(day);
}

CarnivalView::CarnivalView(Value given)
    : BaseView(moduleName, std::move(given)), tasks(*this, "layerScroll") {
    loadSheet("carnival0");
    loadLayout("carnival");
    session().get<RewardGate>().open();
    setHandle("btnClose", [this] { close(); });
    listen(model<ModelActivity>(), ModelActivity::ACTIVITY_CARNIVAL_DATA_READY, [this] { begin(); });
    listen(Event::ACTIVITY_CARNIVAL_DATA_UPDATE, [this] { tasks.refresh(); });
    listen(Event::ACTIVITY_REWARD_SUCCESS,
           [this](const Value& claim) { tasks.take(ActivityRow::keyOf(claim)); });
    listen(Event::PROSHOWCLOSE, [this] { refreshDots(); });
    // A purchase without an answer may have come all the same.
    listen(model<ModelChange>(), ModelChange::CHANGES_LISTED, [this] { showSales(days.getChosen()); });
    model<ModelActivity>().isProgressKnown() ? begin() : model<ModelActivity>().reqCarnivalCompleteInfo();
}

// Always with the first day; what is told anew later doesn't lead the player away from where he is, but a new
// day does.
void CarnivalView::begin() {
    if (std::exchange(begunOn, Carnival::today()) == Carnival::today()) return tasks.refresh();
    std::vector<std::string> names;
    for (int day = 1; day <= Carnival::DAYS; day++) names.push_back(dayButton(day));
    dottedDays.clear();
    days.set(*this, names, [this](int day) { chooseDay(day); });
    for (int day = 1; day <= Carnival::DAYS; day++) {
        setHandle(dayButton(day), [this, day] {
            day <= Carnival::today() ? days.choose(day) : AlertView::showMessage("暂未开放");
        });
        if (Carnival::getCarnivalOperateState(day)) dottedDays.insert(day);
    }
    refreshDots();
}

// A day's groups of tasks, and behind them its sale.
void CarnivalView::chooseDay(int day) {
    constexpr size_t MOST_GROUPS = 5;
    std::vector<std::string> words, names;
    dottedGroups.clear();
    for (const Carnival::Group& group : Carnival::getGroups(day)) {
        words.push_back(group.name);
        if (Carnival::getCarnivalOperateState(group)) dottedGroups.insert(static_cast<int>(words.size()));
    }
    if (!Carnival::getCarnivalSaleBaseData(day).empty()) words.push_back("限时换购");
    for (size_t i = 0; i < MOST_GROUPS; i++) {
        const std::string name = "btnGroup" + std::to_string(i + 1);
        setVisible(name, i < words.size());
        if (i >= words.size()) continue;
        names.push_back(name);
        for (Widget* face : {&getWidget(name), getWidget(name).find<Widget>("chosen")})
            face->setText(words[i]);
    }
    groups.set(*this, names, [this, day](int number) { chooseGroup(day, number); });
    refreshDots();
}

void CarnivalView::chooseGroup(int day, int number) {
    const auto& ofDay = Carnival::getGroups(day);
    const bool isSale = number > static_cast<int>(ofDay.size());
    session().get<RewardGate>().open();
    setVisible("layerScroll", !isSale);
    setVisible("layerSale", isSale);
    if (isSale) return showSales(day);
    std::vector<ActivityRow> rows = ofDay[static_cast<size_t>(number - 1)].rows;
    model<ModelActivity>().sortActivityDatas(rows);
    showDates(rows.front().dic);
    std::vector<RewardList::Row> shown;
    for (const ActivityRow& row : rows)
        shown.push_back({row.key(), [this, row](Cell& cell) { showTask(cell, row); }});
    tasks.setRows(std::move(shown));
    getWidget<ListView>("layerScroll").scrollTo({});
}

void CarnivalView::showDates(const Value& task) {
    const Value begun = model<ModelUser>().getRoleValue("createTime");
    setText("labelEndTime", dateOfActivity(begun, task["finishDays"]));
    setText("labelRewardEndTime", dateOfActivity(begun, task["disableDays"]));
}

void CarnivalView::refreshDots() {
    if (!begunOn) return;
    for (int day = 1; day <= Carnival::DAYS; day++)
        days.setRedVisible(day, dottedDays.contains(day) && Carnival::getCarnivalOperateState(day));
    int number = 0;
    for (const Carnival::Group& group : Carnival::getGroups(days.getChosen())) {
        number++;
        groups.setRedVisible(number,
                             dottedGroups.contains(number) && Carnival::getCarnivalOperateState(group));
    }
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
    showAwards(cell.getWidget("awards"), awardSplit(row.something), IN_TEN_THOUSANDS);
    showClaim(cell, state);
    cell.setHandle("btnGo", [this, row] { goToModule(row.dic["gotoModule"], [this] { close(); }); });
    cell.setHandle("btnGet", [&cell, row] {
        model<ModelActivity>().getActivityReward(row.baseKey, row.step, cell.untilAnswered("btnGet"));
    });
}

void CarnivalView::showSales(int day) {
    fillList("layerSale", Carnival::getCarnivalSaleBaseData(day), showSale);
}

void CarnivalView::showSale(Cell& cell, const Value& sale) {
    const int id = sale["id"].integer();
    cell.setText("labelName", sale["convertName"]);
    cell.setText("labelBefore", awardSplit(sale["something"])[0][2]);
    cell.setText("labelPrice", awardSplit(sale["fromSomething"])[0][2]);
    cell.setVisible("badge", sale["discountIndex"] == 1);
    showAwards(cell.getWidget("awards"), awardSplit(sale["toSomething"]), IN_TEN_THOUSANDS);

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
