/*
 * Holds the player's friends, applicants, blacklist, recommended roles and presents, and keeps
 * them in step with the server. Requests change nothing themselves: the lists change when an
 * answer arrives, or when the server pushes news to one of the on... handlers. A change is
 * followed by an event, on which windows can read the lists anew. The order of friends depends on
 * the counts of presents given, so counts must be current before sortFriends runs, and the red
 * point is worked out again once applys has changed.
 */
#include "game/friends/model_friend.h"

#include "game/account/model_user.h"
#include "game/chat/model_chat.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"
#include "game/raid/red_point.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>
#include <tuple>

Friend Friend::read(const Value& record) {
    return {.roleKey = record["roleKey"].id(),
            .name = record["name"].text(),
            .avatar = record["avatar"].integer(),
            .level = record["level"].integer(),
            .vip = record["viplv"].integer(),
            .combat = record["combat"].number(),
            .organize = record["organize"].text(),
            .isOnline = record["online"] == 1,
            .offlineTime = record["offlineTime"].number()};
}

Person Friend::getPerson() const {
    Person person{.avatar = avatar, .name = name, .level = level};
    // The server's time is in seconds and offlineTime in milliseconds: at 1000, somebody who left
    // at 940000 has been away for 60. For whoever is online, away keeps its default.
    if (!isOnline) person.away = model<ModelUser>().getServerTime() - offlineTime / 1000;
    return person;
}

Handsel Handsel::read(const Value& record) {
    return {record["fromName"].text(), record["something"].text(), record["handselTime"].number()};
}

std::string Handsel::getThing() const {
    // "1:5:2" splits into 1, 5 and 2. The first two find the award and its name, the third is the
    // number put before that name.
    const Value award = splitText(something, ':');
    return award[2].text() + ModelAwardType::getAward(award[0], award[1])["name"].text();
}

static std::vector<Friend> readList(const Value& records) {
    std::vector<Friend> list;
    for (const Value& record : records.items()) list.push_back(Friend::read(record));
    return list;
}

static auto find(auto& list, int64_t roleKey) {
    return std::ranges::find(list, roleKey, &Friend::roleKey);
}

// Takes out every entry with that key and does nothing when there is none, so callers needn't look
// first.
static void remove(std::vector<Friend>& list, int64_t roleKey) {
    std::erase_if(list, [=](const Friend& one) { return one.roleKey == roleKey; });
}

// Friends help each other there: who comes or goes may change whether somebody needs it.
static void lookAfterValley() {
    model<RaidRedPoint>().initRedPoint();
}

// --- The lists

void ModelFriend::reqFriendData() {
    send("21.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // std::tuple copies all six, so before stays as it was while the members are replaced
        // below. With std::tie it would hold references and compare equal to itself.
        auto everything = [this] { return std::tuple(friends, applys, blackList, diary, counts, becounts); };
        const auto before = everything();
        friends = readList(answer["friends"]);
        applys = readList(answer["applys"]);
        blackList = readList(answer["blacklist"]);
        diary.clear();
        for (const Value& gift : answer["handsels"].items()) diary.push_back(Handsel::read(gift));
        counts = readCounts(answer["counts"]);
        becounts = readCounts(answer["becounts"]);
        // Sorting comes after counts is read, as it goes by them, and before the comparison, so
        // that a mere difference in the server's order isn't taken for news.
        sortFriends();
        insertFriendMsg();
        updateRed();
        // An open window that looks again and again keeps still when it finds nothing new, but for the
        // minutes that somebody has been away.
        const double minute = std::floor(model<ModelUser>().getServerTime() / 60);
        // Stands on its own line so that toldAt is updated whatever the condition below finds
        // first. From 119 to 120 seconds the minute goes from 1 to 2, and the event is raised even
        // if the lists are equal.
        const bool isLater = std::exchange(toldAt, minute) != minute;
        if (!std::exchange(hasLists, true) || isLater || everything() != before) raise(UPDATE_FRIEND_VIEW);
    });
}

const Friend* ModelFriend::getFriend(int64_t roleKey) const {
    auto found = find(friends, roleKey);
    return found != friends.end() ? &*found : nullptr;
}

// From the top: who has no present yet, who is here, who has come furthest.
void ModelFriend::sortFriends() {
    // Sorted upwards, so whoever belongs at the top of the window comes last. The count is negated
    // for that: one present gives -1, which sorts before the 0 of a friend without any. Equal
    // friends keep their order.
    std::ranges::stable_sort(friends, {}, [this](const Friend& one) {
        return std::tuple(-findGiveData(one.roleKey), one.isOnline, one.level);
    });
}

void ModelFriend::insertFriendMsg() {
    for (const Friend& one : friends) model<ModelChat>().addPartner({one.roleKey, one.name});
}

// "0:20#4:25#12:30": from which VIP level on how many.
int ModelFriend::getFriendLimit() {
    int limit = 0;
    const Value steps = splitText(TableMetaHelper::getSystemByKey("FRIEND_COUNTCONFIG"), '#');
    // The last step that is reached wins, so the steps have to be in rising order. With the
    // example above, VIP 5 takes 20, then 25, and fails at 12, which leaves 25. Below the first
    // step the limit stays 0.
    for (const Value& step : steps.items())
        if (const Value pair = splitText(step, ':'); model<ModelUser>().getVipLevel() >= pair[0].integer())
            limit = pair[1].integer();
    return limit;
}

// --- Becoming friends

void ModelFriend::reqRecommendData() {
    send("21.3", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        recommends = readList(answer["recommends"]);
        raise(UPDATE_RECOMMEND_FRIEND_VIEW);
    });
}

// Shared by the request and by isApplying, so that both describe the same application.
static Value application(int64_t roleKey, const std::string& name = {}) {
    return Record{{"toRoleKey", roleKey}, {"toName", name}};
}

void ModelFriend::applyFriend(int64_t roleKey, const std::string& name) {
    ask("21.1", application(roleKey, name), [this, roleKey](const Value&) {
        AlertView::showMessage("申请已提交，等待对方确认");
        // Somebody applied to by name, or from elsewhere, needn't be among the recommended, and
        // then their view has nothing to redraw.
        if (find(recommends, roleKey) == recommends.end()) return;
        remove(recommends, roleKey);
        raise(UPDATE_RECOMMEND_FRIEND_VIEW);
    });
}

bool ModelFriend::isApplying(int64_t roleKey, const std::string& name) const {
    return isUnderWay("21.1", application(roleKey, name));
}

static Value decision(int64_t roleKey, bool accept) {
    return Record{{"applyKey", roleKey}, {"accept", int{accept}}};
}

void ModelFriend::handlerApply(int64_t roleKey, bool accept) {
    ask("21.2", decision(roleKey, accept), [this, roleKey](const Value& answer) {
        // Removing before adding keeps one entry for each key, even if a push has already brought
        // this friend. An answer without friends only settles the application.
        for (const Friend& one : readList(answer["friends"])) {
            remove(friends, one.roleKey);
            friends.push_back(one);
        }
        insertFriendMsg();
        remove(applys, roleKey);
        updateRed();
        raise(UPDATE_FRIEND_VIEW);
        lookAfterValley();
    });
}

bool ModelFriend::isDeciding(int64_t roleKey) const {
    // Either decision counts, since the two requests differ in accept alone.
    return isUnderWay("21.2", decision(roleKey, true)) || isUnderWay("21.2", decision(roleKey, false));
}

// --- Presents

ModelFriend::GiftCounts ModelFriend::readCounts(const Value& list) {
    GiftCounts counts;
    // "20011:1", or the two by themselves.
    for (const Value& entry : list.items()) {
        const Value pair = entry.isList() ? entry : splitText(entry, ':');
        counts.push_back({pair[0].id(), pair[1].integer()});
    }
    return counts;
}

int ModelFriend::countFor(const GiftCounts& counts, int64_t roleKey) {
    auto found = std::ranges::find(counts, roleKey, &GiftCount::roleKey);
    return found == counts.end() ? 0 : found->count;
}

void ModelFriend::raiseCount(GiftCounts& counts, int64_t roleKey) {
    auto found = std::ranges::find(counts, roleKey, &GiftCount::roleKey);
    // Both branches of ?: must be void here, as push_back returns nothing, hence the cast.
    found == counts.end() ? counts.push_back({roleKey, 1}) : void(found->count++);
}

void ModelFriend::givePresent(int64_t roleKey) {
    ask("21.4", Record{{"friendKey", roleKey}}, [this, roleKey](const Value&) {
        AlertView::showMessage("赠送成功");
        // Counted before sorting: a first present turns the friend's sort key from 0 to -1 and
        // moves him down in the window.
        raiseCount(counts, roleKey);
        sortFriends();
        raise(UPDATE_FRIEND_VIEW);
    });
}

bool ModelFriend::isGiving(int64_t roleKey) const {
    return isUnderWay("21.4", Record{{"friendKey", roleKey}});
}

// --- Parting

void ModelFriend::deleteFriend(int64_t roleKey) {
    ask("21.5", Record{{"friendKey", roleKey}}, [this, roleKey](const Value&) {
        remove(friends, roleKey);
        raise(UPDATE_FRIEND_VIEW);
        lookAfterValley();
    });
}

// The server knows more than the player of somebody who was no friend.
void ModelFriend::addBlackFriend(int64_t roleKey) {
    ask("21.6", Record{{"oppositeKey", roleKey}}, [this, roleKey](const Value&) {
        auto found = find(friends, roleKey);
        if (found == friends.end()) return reqFriendData();
        // Copied before the erase, which invalidates found.
        blackList.push_back(*found);
        friends.erase(found);
        lookAfterValley();
        raise(UPDATE_FRIEND_VIEW);
    });
}

void ModelFriend::removeBlackFriend(int64_t roleKey) {
    ask("21.7", Record{{"oppositeKey", roleKey}}, [this, roleKey](const Value&) {
        remove(blackList, roleKey);
        model<ModelChat>().removeRole(roleKey);
        raise(UPDATE_FRIEND_VIEW);
    });
}

bool ModelFriend::isPardoning(int64_t roleKey) const {
    return isUnderWay("21.7", Record{{"oppositeKey", roleKey}});
}

// --- What the server tells

void ModelFriend::onNewFriend(const Value& push) {
    const Friend added = Friend::read(push);
    // A friend who is already listed is replaced by the newer record, not doubled.
    remove(friends, added.roleKey);
    friends.push_back(added);
    sortFriends();
    insertFriendMsg();
    // Both may have asked each other.
    remove(applys, added.roleKey);
    updateRed();
    AlertView::showMessage(added.name + "通过了你的好友请求");
    raise(UPDATE_FRIEND_VIEW);
    lookAfterValley();
}

void ModelFriend::onFriendApply(const Value& push) {
    const Friend asking = Friend::read(push);
    // Whoever applies again moves to the end with fresh data and still has one entry.
    remove(applys, asking.roleKey);
    applys.push_back(asking);
    updateRed();
    raise(UPDATE_FRIEND_VIEW);
}

void ModelFriend::onFrienDairy(const Value& push) {
    // A Handsel keeps the giver's name but not his key, so the count below takes the key from the
    // push itself.
    diary.push_back(Handsel::read(push));
    // The number of a gift that has come is that of its giver.
    raiseCount(becounts, push["handselKey"].id());
    raise(UPDATE_FRIEND_VIEW);
}

void ModelFriend::updateRed() {
    showRedPoint(MODULE_FRIEND, !applys.empty());
}
