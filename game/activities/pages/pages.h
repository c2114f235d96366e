#pragma once

#include "game/activities/model_activity.h"
#include "game/activities/model_fund.h"
#include "game/activities/reward_list.h"
#include "game/common/tabs.h"

#include <functional>
#include <memory>

// What stands behind the tabs of the activities' window, made anew each time that a tab is chosen. `leave`
// closes the window, for a page that leads the player elsewhere.
using Leave = std::function<void()>;
std::shared_ptr<BaseView> makeActivityPage(const ActivityTab& tab, Leave leave);

// A present for each of the first seven days on which the player comes.
class PageSevenDaysLogin : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PageSevenDaysLogin";
    PageSevenDaysLogin();

private:
    void showDays();
    RewardList rewards;
};

// The opening fund: what it pays back to those who buy it, and what everybody gets as more are sold.
class PageOpenFund : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PageOpenFund";
    PageOpenFund();

private:
    enum Tab { Own = 1, Everybody };
    void showRewards();
    void showState();
    void show(Cell& cell, const FundReward& reward);

    RewardList rewards;
    Tabs tabs;
};

// The player types a code and gets what it is worth.
class PageGiftCode : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PageGiftCode";
    PageGiftCode();
};

// Goals in one part of the game, each with a way there: stars, strength, levels, families, arena, partners.
class PageTargets : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PageTargets";
    PageTargets(const ActivityTab& tab, Leave leave);

private:
    void show(Cell& cell, const ActivityRow& row);

    const Leave leave;
    RewardList rewards;
};

// What each VIP level may buy once, for much less than it is worth.
class PageVIPGift : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PageVIPGift";
    PageVIPGift();

private:
    void show(Cell& cell, const Value& gift);
    RewardList rewards;
};

// Thanks for the first purchase of diamonds on a day.
class PagePayByDays : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PagePayByDays";
    explicit PagePayByDays(const ActivityTab& tab);

private:
    void refresh();
    std::vector<ActivityRow> rows;
};

// The more players of the server have bought diamonds, the more everybody gets, and VIPs more than that.
class PagePayByUsers : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PagePayByUsers";
    explicit PagePayByUsers(const ActivityTab& tab);

private:
    // The rows of a tab, by the name that the server gives them.
    using Rows = std::vector<ActivityRow>;
    void showRows();
    void refresh();
    void show(Cell& cell, const ActivityRow& row);

    Rows lists[2];
    RewardList rewards;
    Tabs tabs;
};

// Things that are exchanged for others, a few times each.
class PageChange : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.pages.PageChange";
    PageChange();

private:
    void show(Cell& cell, const Value& offer);
};
