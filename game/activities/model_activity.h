#pragma once

#include "game/activities/activity.h"
#include "game/items/claims.h"
#include "game/link/model.h"

#include <map>
#include <span>
#include <string_view>
#include <vector>

// A tab of the activities' window.
struct ActivityTab {
    // What it leads to. The server's own activities are told apart by a number of theirs, `tabIndex`; the
    // others have none.
    enum Page {
        LoginPrize = 1,
        OpenFund,
        GiftCode,
        Stars,
        VipGifts,
        Combat,
        Level,
        HiddenFamily,
        Partners,
        Arena,
        PayByDays,
        PayByUsers,
        Change
    };
    Page index;
    int tabIndex;
    // The pictures of its words and its sign, in the window's sheet.
    std::string_view tabTitle, tabIcon;
};

// What the player can reach in the activities and in the carnival of his first days, how far he is, and what
// he has claimed. Both count in the same way: by a number, with stages from 1.
//
//     for (const ActivityRow& row : rows) show(row, activity.getActivityItemState(row));
class ModelActivity : public Model {
public:
    ModelActivity();
    // Raised when the server has told how far the player is in everything.
    static constexpr News ACTIVITY_CARNIVAL_DATA_READY{"ACTIVITY_CARNIVAL_DATA_READY"};
    // In the order of the window.
    static std::span<const ActivityTab> defineActivityBase();

    // --- How far the player is. Whoever shows it hears ACTIVITY_CARNIVAL_DATA_UPDATE when it has changed.

    // Asks for all of it: ACTIVITY_CARNIVAL_DATA_READY.
    void reqCarnivalCompleteInfo();
    // It has been told at least once.
    bool isProgressKnown() const { return known; }
    // The server says how far something is by now.
    void updateActivityComplete(const Value& changes);

    double getComplete(int64_t baseKey) const;
    bool isClaimed(int64_t baseKey, int step) const;
    // Whether a row's awards can be had.
    ClaimState getActivityItemState(const ActivityRow& row) const;
    // What can be had comes first, what was had last.
    void sortActivityDatas(std::vector<ActivityRow>& rows) const;

    // Takes a row's awards, which come by push: ACTIVITY_REWARD_SUCCESS with "id", its number, and "step".
    // Passed over while another reward is taken or shown.
    void getActivityReward(int64_t baseKey, int step, Done done = {});

    // --- The server's activities

    void reqActivityCompleteInfo();
    // The rows of a tab, sorted; none when it isn't offered or is over.
    std::vector<ActivityRow> getActivityDatas(int tabIndex) const;
    bool isOffered(int tabIndex) const { return !rowsOf(tabIndex).empty(); }
    // Whether something can be claimed behind a tab.
    bool getActivityOperateState(const ActivityTab& tab) const;
    // The same of any tab.
    bool hasSomething() const;
    // What has been paid in all, as the last payment has told. Only other screens may show it.
    double globalPays = 0;

    // --- A present for each of the first days on which the player comes

    static constexpr int LOGIN_DAYS = 7;
    ClaimState getLoginPrizeState(int day) const;

    // --- Gifts that each VIP level may buy once

    // Those to be had first, then by level.
    std::vector<Value> getVIPGiftBaseData() const;
    bool getVIPGiftState(int64_t id) const;
    // ACTIVITY_REWARD_SUCCESS follows a success, without a payload.
    void buyVIPGift(int64_t id, Done done = {});

private:
    struct Progress {
        double complete = 0;
        std::vector<int> sections;
    };
    void catchUp() override;
    // Lights the red points that presents, fund and gifts have in the town.
    void updateLoginPrizeTipData();
    // As the server listed them.
    const std::vector<ActivityRow>& rowsOf(int tabIndex) const;

    std::map<int64_t, Progress> progress;
    bool known = false;
    std::map<int, std::vector<ActivityRow>> tabs;
};
