/*
 * Builds a column of tabs once, from the activities on offer, and swaps the single page beside it
 * whenever another tab is chosen. Each choice opens the RewardGate, redraws the tabs and then
 * makes the page, in that order. Red points are looked at again when a shown reward is closed, and
 * the arrows follow the scrolling.
 */
#include "game/activities/activity_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/reward_gate.h"
#include "game/activities/model_change.h"
#include "game/activities/pages/pages.h"

#include <algorithm>

// How far a finger that chooses a tab may move, also while it scrolls.
static constexpr float TAP_MOVES = 100;

// Changes are offered when their own model lists some; for the others a negative tabIndex means
// that nobody has to be asked.
static bool isOffered(const ActivityTab& tab) {
    if (tab.index == ActivityTab::Change) return !model<ModelChange>().getChangeDatas().empty();
    return tab.tabIndex < 0 || model<ModelActivity>().isOffered(tab.tabIndex);
}

ActivityView::ActivityView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("activity0");
    loadLayout("activity");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnTop", [this] { turnTabs(-1); });
    setHandle("btnBottom", [this] { turnTabs(1); });
    for (const ActivityTab& tab : ModelActivity::defineActivityBase())
        if (isOffered(tab)) {
            const bool hasSomething = model<ModelActivity>().getActivityOperateState(tab);
            tabs.push_back({tab, hasSomething, hasSomething});
        }
    getWidget<ListView>("layerMenu").setScrollHandler([this] { refreshArrows(); });
    // Fills the tab list too, so it has to come before the arrows are worked out from the list's
    // size.
    onTabSelected(tabs.front().what);
    refreshArrows();
    listen(Event::PROSHOWCLOSE, [this] {
        // A red point can go out here but not light up: without hadSomething the state isn't even
        // asked for.
        for (Tab& tab : tabs)
            tab.hasSomething = tab.hadSomething && model<ModelActivity>().getActivityOperateState(tab.what);
        refreshTabs();
    });
}

void ActivityView::onEnter() {
    BaseView::onEnter();
    model<ModelActivity>().reqActivityCompleteInfo();
    if (!model<ModelChange>().isKnown()) model<ModelChange>().reqChangeInfo();
}

void ActivityView::refreshTabs() {
    fillList("layerMenu", tabs, [this](Cell& cell, const Tab& tab) {
        const bool isChosen = tab.what.index == chosen;
        cell.setName(std::string(tab.what.tabIcon));
        auto picture = [](std::string_view name) { return "#activity/" + std::string(name) + ".png"; };
        cell.setPicture("btnTab", isChosen ? "#activity/qirili_biaoqiananniu1.png"
                                           : "#activity/qirili_biaoqiananniu2.png");
        cell.setPicture("icon", picture(tab.what.tabIcon));
        cell.setPicture("title", picture(tab.what.tabTitle));
        cell.setVisible("red", tab.hasSomething);
        // It grows, and what it stands on hears the tap.
        cell.getWidget("btnTab").setTouchEnabled(!isChosen);
        // The tap is heard by the cell's layout below, so the button must let it through.
        cell.getWidget("btnTab").setSwallowTouches(false);
        const auto tapped = [this, tab](const Touch&) {
            if (tab.what.index != chosen) onTabSelected(tab.what);
        };
        cell.addNodeTouchEventListener(cell.getLayout(), tapped)->slip = TAP_MOVES;
    });
}

void ActivityView::onTabSelected(const ActivityTab& tab) {
    // A reward still under way on the page that is left must not block the next page.
    model<RewardGate>().open();
    chosen = tab.index;
    refreshTabs();
    Widget& content = getWidget("layerContent");
    content.removeChildren();
    // The page may close the window, but through a callback tied to the window's lifetime.
    auto page = makeActivityPage(tab, lifetime().guard([this] { close(); }));
    page->setAnchor(0, 0);
    page->setPosition(0, 0);
    content.addChild(std::move(page));
}

// Each is there as long as there is more on its side.
void ActivityView::refreshArrows() {
    auto& list = getWidget<ListView>("layerMenu");
    const bool scrolls = list.getContent().getSize().height > list.getSize().height;
    setVisible("btnTop", scrolls && list.getPercent().y > 0);
    setVisible("btnBottom", scrolls && list.getPercent().y < 100);
}

// By as many tabs as are in sight.
void ActivityView::turnTabs(int by) {
    constexpr float TABS = 5;
    constexpr double SECONDS = 0.2;
    auto& list = getWidget<ListView>("layerMenu");
    // Scroll positions are percentages: with 20 tabs one turn moves by 25, and from 90 it goes
    // down only to 100.
    const float step = TABS * 100 / static_cast<float>(tabs.size());
    list.scrollTo(std::clamp(list.getPercent().y + static_cast<float>(by) * step, 0.0f, 100.0f), SECONDS);
}
