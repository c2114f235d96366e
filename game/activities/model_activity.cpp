/*
 * Keeps the player's progress by baseKey and the server's activities by tabIndex, and derives from
 * both whether a row is waiting, claimable or taken. That state isn't stored but worked out at
 * each question. The answers to 20.3 and 20.4 replace what is held, while pushes and claims change
 * it in place; the events raised afterwards let listeners ask again. Presents, fund and gifts are
 * judged by what ModelUser and ModelFund hold.
 */
#include "game/activities/model_activity.h"

#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/activities/model_fund.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"

#include <algorithm>
#include <ranges>
#include <tuple>

std::span<const ActivityTab> ModelActivity::defineActivityBase() {
    // Marks the tabs that aren't the server's own activities. updateLoginPrizeTipData picks them
    // by a tabIndex below 0, so a server's tab needs a number from 0 up.
    constexpr int NONE = -1;
    static constexpr ActivityTab TABS[] = {
        {ActivityTab::LoginPrize, NONE, "qirili_biaoqianzi_qitianle", "qirili_icon1"},
        {ActivityTab::OpenFund, NONE, "qirili_biaoqianzi_kaifujijin", "qirili_icon2"},
        {ActivityTab::VipGifts, NONE, "jingcaihuodong_biaoqianzi_viplibao", "jingcaihuodong_icon5"},
        {ActivityTab::Change, NONE, "jingcaihuodong_fulidafangsong", "jingcaihuodong_icon13"},
        {ActivityTab::Stars, 1, "jingcaihuodong_biaoqianzi_fubenxingshu", "jingcaihuodong_icon4"},
        {ActivityTab::Combat, 2, "jingcaihuodong_biaoqianzi_zhanli", "jingcaihuodong_icon6"},
        {ActivityTab::Level, 3, "jingcaihuodong_biaoqianzi_dengji", "jingcaihuodong_icon7"},
        {ActivityTab::HiddenFamily, 4, "jingcaihuodong_biaoqianzi_yincang", "jingcaihuodong_icon8"},
        {ActivityTab::Arena, 5, "jingcaihuodong_biaoqianzi_jingjichang", "jingcaihuodong_icon10"},
        {ActivityTab::PayByDays, 6, "jingcaihuodong_biaoqianzi_meirishouchong", "jingcaihuodong_icon11"},
        {ActivityTab::PayByUsers, 7, "jingcaihuodong_biaoqianzi_quanmingshouchong", "jingcaihuodong_icon12"},
        {ActivityTab::Partners, 8, "jingcaihuodong_biaoqianzi_huoban", "jingcaihuodong_icon9"},
        {ActivityTab::GiftCode, NONE, "qirili_biaoqianzi_libao", "qirili_icon3"}};
    return TABS;
}

ModelActivity::ModelActivity() {
    auto update = [this] { updateLoginPrizeTipData(); };
    listen({Event::GET_LOGIN_PRIZE_SUC, Event::ACTIVITY_REWARD_SUCCESS, Event::VIP_LEVEL_UP}, update);
    // These two are raised by ModelFund itself and are heard there; the three above are general
    // events.
    listen(home.get<ModelFund>(), {ModelFund::ACTIVITY_FUND_DATA_READY, ModelFund::ACTIVITY_FUND_BUY_SUCCESS},
           update);
}

void ModelActivity::updateLoginPrizeTipData() {
    showRedPoint(MODULE_QIRI, std::ranges::any_of(defineActivityBase(), [this](const ActivityTab& tab) {
                     return tab.tabIndex < 0 && getActivityOperateState(tab);
                 }));
}

// --- How far the player is

void ModelActivity::reqCarnivalCompleteInfo() {
    send("20.3", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // The clock is set first, so that whoever hears the news below already has the server's
        // time.
        home.get<ModelUser>().setServerTime(answer["systemTime"].number());
        // The answer is the whole state: a key that it leaves out loses its value and its claimed
        // stages.
        progress.clear();
        for (const Value& entry : answer["completes"].items()) {
            Progress one{.complete = entry["complete"].number()};
            for (const Value& section : entry["sections"].items()) one.sections.push_back(section.integer());
            // Of two with the same key the later one counts.
            progress[entry["baseKey"].id()] = std::move(one);
        }
        // Set before the news, so that a listener who asks isProgressKnown is told true.
        known = true;
        raise(ACTIVITY_CARNIVAL_DATA_READY);
        raise(Event::ACTIVITY_CARNIVAL_DATA_UPDATE);
    });
}

void ModelActivity::updateActivityComplete(const Value& changes) {
    for (const Value& change : changes.items()) {
        // "1203:5" sets the value of 1203 to 5, it doesn't add 5. Stages already claimed stay, and
        // a key not met before gets an entry with none claimed.
        const Value fields = splitText(change, ':');
        progress[fields[0].id()].complete = fields[1].number();
    }
    // Raised once after all changes, so that listeners don't see half of them.
    raise(Event::ACTIVITY_CARNIVAL_DATA_UPDATE);
}

double ModelActivity::getComplete(int64_t baseKey) const {
    auto found = progress.find(baseKey);
    // A key without progress counts as 0, which getActivityItemState takes for not begun.
    return found == progress.end() ? 0 : found->second.complete;
}

bool ModelActivity::isClaimed(int64_t baseKey, int step) const {
    auto found = progress.find(baseKey);
    return found != progress.end() && std::ranges::count(found->second.sections, step) > 0;
}

// Some awards are for those of a VIP level: "4:3".
static bool isAllowed(const Value& conditions) {
    constexpr int VIP_LEVEL = 4;
    const Value condition = splitText(conditions, ':');
    // With "4:3" a player of VIP level 2 is refused and one of level 3 passes. A condition that
    // begins with another number refuses nobody here.
    return !(condition[0] == VIP_LEVEL) || model<ModelUser>().getVipLevel() >= condition[1].number();
}

static bool isReached(const ActivityRow& row, double complete) {
    // How the player's value is compared with the target: a rank has to come down to it.
    constexpr int AT_MOST = 1, AT_LEAST = 2, EXACTLY = 3;
    // A row without compareType counts as AT_LEAST; a number not listed below is never reached.
    switch (row.dic["compareType"].integer(AT_LEAST)) {
    // With a target of 10, rank 7 passes and rank 15 doesn't.
    case AT_MOST:
        return complete <= row.target;
    case AT_LEAST:
        return complete >= row.target;
    case EXACTLY:
        return complete == row.target;
    default:
        return false;
    }
}

ClaimState ModelActivity::getActivityItemState(const ActivityRow& row) const {
    // Asked first, so that a claimed stage stays taken even if the value later moves away from the
    // target.
    if (isClaimed(row.baseKey, row.step)) return ClaimState::Taken;
    const double complete = getComplete(row.baseKey);
    // The value must be above 0 because of AT_MOST: a player without a rank has 0, which would
    // otherwise pass as better than 10.
    return complete > 0 && isReached(row, complete) && isAllowed(row.dic["conditions"])
               ? ClaimState::Claimable
               : ClaimState::Waiting;
}

// Works out each row's place once, before sorting, as every state needs lookups in the progress.
// False sorts before true: claimable rows begin with (false, false), waiting ones with (true,
// false), taken ones with (true, true). Within each group baseKey and then step decide.
void ModelActivity::sortActivityDatas(std::vector<ActivityRow>& rows) const {
    std::vector<std::pair<std::tuple<bool, bool, int64_t, int>, ActivityRow>> placed;
    placed.reserve(rows.size());
    for (ActivityRow& row : rows) {
        const ClaimState state = getActivityItemState(row);
        const std::tuple place(state != ClaimState::Claimable, state == ClaimState::Taken, row.baseKey,
                               row.step);
        // The row is moved only now, after its state, baseKey and step have been read.
        placed.emplace_back(place, std::move(row));
    }
    std::ranges::sort(placed, {}, [](const auto& one) { return one.first; });
    // There are as many places as rows, so the moved-out rows are refilled exactly.
    std::ranges::transform(placed, rows.begin(), [](auto& one) { return std::move(one.second); });
}

void ModelActivity::getActivityReward(int64_t baseKey, int step, Done done) {
    const Done answered = home.get<RewardGate>().close(std::move(done));
    // The gate gives back an empty function while another reward is under way; then nothing is
    // sent.
    if (!answered) return;
    ask(
        "20.5", Record{{"baseKey", baseKey}, {"rIndrx", step}},
        [this, baseKey, step](const Value&) {
            // Noted before the event, so that its listeners already find the stage taken without
            // asking the server again.
            progress[baseKey].sections.push_back(step);
            raise(Event::ACTIVITY_REWARD_SUCCESS, Record{{"id", baseKey}, {"step", step}});
        },
        answered);
}

// Renews progress and fund only; the list of activities from 20.4 stays as it was.
void ModelActivity::catchUp() {
    reqCarnivalCompleteInfo();
    home.get<ModelFund>().getFundInfo_REQ();
}

// --- The server's activities

void ModelActivity::reqActivityCompleteInfo() {
    send("20.4", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        home.get<ModelUser>().setServerTime(answer["systemTime"].number());
        // References that rowsOf gave out earlier into these lists end here, so they mustn't be
        // kept across an answer.
        tabs.clear();
        for (const Value& activity : answer["dynamics"].items()) {
            if (activity["tabIndex"].isNothing()) continue;
            // Activities with the same tabIndex share a tab: their stages are added one after
            // another.
            auto& rows = tabs[activity["tabIndex"].integer()];
            for (ActivityRow& stage : stagesOf(activity, activity["baseKey"].id()))
                rows.push_back(std::move(stage));
        }
        raise(Event::ACTIVITY_CARNIVAL_DATA_UPDATE);
    });
}

const std::vector<ActivityRow>& ModelActivity::rowsOf(int tabIndex) const {
    // Static, because a reference to it is returned and has to outlive the call.
    static const std::vector<ActivityRow> NONE;
    auto found = tabs.find(tabIndex);
    if (found == tabs.end() || found->second.empty()) return NONE;
    const Value& first = found->second.front().dic;
    // The first row speaks for the whole tab. With disableDays 7 the rows are still given on day 7
    // and withheld from day 8 on.
    return dayOfActivity(first["beginTime"]) > first["disableDays"].number() ? NONE : found->second;
}

std::vector<ActivityRow> ModelActivity::getActivityDatas(int tabIndex) const {
    // A copy is sorted, so that the tab keeps the server's order, on whose first row rowsOf
    // relies.
    std::vector<ActivityRow> rows = rowsOf(tabIndex);
    sortActivityDatas(rows);
    return rows;
}

bool ModelActivity::getActivityOperateState(const ActivityTab& tab) const {
    const auto& fund = home.get<ModelFund>();
    switch (tab.index) {
    case ActivityTab::LoginPrize:
        // The upper end of iota is left out, hence the 1 added: days 1 to 7.
        return std::ranges::any_of(std::views::iota(1, LOGIN_DAYS + 1), [this](int day) {
            return getLoginPrizeState(day) == ClaimState::Claimable;
        });
    case ActivityTab::OpenFund:
        return fund.isAnyWaiting(fund.fundRewardSelf) || fund.isAnyWaiting(fund.fundRewardAll);
    case ActivityTab::VipGifts:
        return std::ranges::any_of(getVIPGiftBaseData(), [this](const Value& gift) {
            return gift["viplv"].number() <= home.get<ModelUser>().getVipLevel() &&
                   !getVIPGiftState(gift["id"].id());
        });
    // GiftCode and Change come here too. Their tabIndex is -1, under which rowsOf finds nothing
    // unless the server lists such a tab.
    default:
        return std::ranges::any_of(rowsOf(tab.tabIndex), [this](const ActivityRow& row) {
            return getActivityItemState(row) == ClaimState::Claimable;
        });
    }
}

bool ModelActivity::hasSomething() const {
    return std::ranges::any_of(defineActivityBase(),
                               [this](const ActivityTab& tab) { return getActivityOperateState(tab); });
}

ClaimState ModelActivity::getLoginPrizeState(int day) const {
    const auto& user = home.get<ModelUser>();
    const Value taken = user.getRoleValue("sevenDays");
    // With createDays 3 and only day 1 taken, day 1 is taken, days 2 and 3 are claimable and day 4
    // waits. A day that was passed over can still be had later.
    return std::ranges::count(taken.items(), day)             ? ClaimState::Taken
           : day <= user.getRoleValue("createDays").integer() ? ClaimState::Claimable
                                                              : ClaimState::Waiting;
}

// --- Gifts

std::vector<Value> ModelActivity::getVIPGiftBaseData() const {
    std::vector<Value> gifts;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_VIP_GIFT).fields())
        gifts.push_back(row.value);
    // getVIPGiftState is false for a gift not yet bought, and false sorts first.
    std::ranges::sort(gifts, {}, [this](const Value& gift) {
        return std::pair(getVIPGiftState(gift["id"].id()), gift["viplv"].number());
    });
    return gifts;
}

bool ModelActivity::getVIPGiftState(int64_t id) const {
    // ModelFund holds the bought packages because they arrive with its answer to 20.0.
    return std::ranges::count(home.get<ModelFund>().vipPackages, id) > 0;
}

void ModelActivity::buyVIPGift(int64_t id, Done done) {
    const Done answered = home.get<RewardGate>().close(std::move(done));
    if (!answered) return;
    ask(
        "20.7", Record{{"packageKey", id}},
        [this, id](const Value&) {
            home.get<ModelFund>().vipPackages.push_back(id);
            // This model hears the event as well and works out the town's red point again, now
            // without this gift.
            raise(Event::ACTIVITY_REWARD_SUCCESS);
        },
        answered);
}
