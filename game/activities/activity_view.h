#pragma once

#include "game/activities/model_activity.h"
#include "game/stage/base_view.h"

#include <vector>

// The activities of the game, each behind a tab: presents, gifts, goals and whatever else runs on this
// server. Tabs and their red points stay as they are while the window is open.
class ActivityView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.ActivityView";
    explicit ActivityView(Value config = {});

private:
    struct Tab {
        ActivityTab what;
        // It had something to give when the window opened, and has now.
        bool hadSomething, hasSomething;
    };
    void onEnter() override;
    void refreshTabs();
    void onTabSelected(const ActivityTab& tab);
    void refreshArrows();
    void turnTabs(int by);

    std::vector<Tab> tabs;
    ActivityTab::Page chosen = ActivityTab::LoginPrize;
};
