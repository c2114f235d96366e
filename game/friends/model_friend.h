#pragma once

#include "game/common/person.h"
#include "game/link/model.h"

#include <string>
#include <vector>

// Another player: a friend, somebody who would be one, or one whom the player doesn't want to hear of.
struct Friend {
    static Friend read(const Value& record);

    int64_t roleKey = 0;
    std::string name;
    int avatar = 0, level = 0, vip = 0;
    double combat = 0;
    // His sect, if he has one.
    std::string organize{};
    bool isOnline = false;
    // When he left, in milliseconds.
    double offlineTime = 0;

    bool operator==(const Friend&) const = default;
    Person getPerson() const;
    // What tells him from others in a list.
    int64_t getKey() const { return roleKey; }
};

// A present that has come.
struct Handsel {
    static Handsel read(const Value& record);

    std::string fromName;
    // "1:5:2", as awards are written.
    std::string something;
    // In milliseconds.
    double handselTime = 0;

    bool operator==(const Handsel&) const = default;
    std::string getKey() const { return fromName + numberToString(handselTime); }
    // "2体力".
    std::string getThing() const;
};

// The player's friends, and everything between him and them. An answer changes whom its request named,
// whatever the player has begun since.
class ModelFriend : public Model {
public:
    // Raised at every change, and when those who could become friends have changed.
    static constexpr News UPDATE_FRIEND_VIEW{"UPDATE_FRIEND_VIEW"},
        UPDATE_RECOMMEND_FRIEND_VIEW{"UPDATE_RECOMMEND_FRIEND_VIEW"};

    void reqFriendData();
    // They have come once.
    bool isKnown() const { return hasLists; }
    // As the windows show them, from the bottom up.
    const std::vector<Friend>& getFriends() const { return friends; }
    // Nothing when he is none.
    const Friend* getFriend(int64_t roleKey) const;
    const std::vector<Friend>& getApplys() const { return applys; }
    const std::vector<Friend>& getBlackList() const { return blackList; }
    const std::vector<Handsel>& getDiary() const { return diary; }
    // How many friends the player may have.
    static int getFriendLimit();

    // --- Becoming friends

    void reqRecommendData();
    const std::vector<Friend>& getRecommends() const { return recommends; }
    // Asks a role to be a friend, by its number or its name.
    void applyFriend(int64_t roleKey, const std::string& name = {});
    bool isApplying(int64_t roleKey, const std::string& name = {}) const;
    // Everybody who is recommended.
    void applyAll() { applyFriend(0); }
    void handlerApply(int64_t roleKey, bool accept);
    bool isDeciding(int64_t roleKey) const;

    // --- Presents: how many the player has given to a friend, and got from him, today

    void givePresent(int64_t roleKey);
    bool isGiving(int64_t roleKey) const;
    int findGiveData(int64_t roleKey) const { return countFor(counts, roleKey); }
    int findBGiveData(int64_t roleKey) const { return countFor(becounts, roleKey); }

    // --- Parting

    void deleteFriend(int64_t roleKey);
    void addBlackFriend(int64_t roleKey);
    void removeBlackFriend(int64_t roleKey);
    bool isPardoning(int64_t roleKey) const;

    // --- What the server tells by itself

    void onNewFriend(const Value& push);
    void onFriendApply(const Value& push);
    void onFrienDairy(const Value& push);
    // Who asks to be a friend lights the red point.
    void updateRed();

protected:
    void catchUp() override { reqFriendData(); }

private:
    struct GiftCount {
        int64_t roleKey;
        int count;
        bool operator==(const GiftCount&) const = default;
    };
    using GiftCounts = std::vector<GiftCount>;
    static GiftCounts readCounts(const Value& list);
    static int countFor(const GiftCounts& counts, int64_t roleKey);
    static void raiseCount(GiftCounts& counts, int64_t roleKey);
    void sortFriends();
    // Friends can be talked with.
    void insertFriendMsg();

    std::vector<Friend> friends, applys, blackList, recommends;
    std::vector<Handsel> diary;
    GiftCounts counts, becounts;
    bool hasLists = false;
    // When the lists were told last, in minutes.
    double toldAt = 0;
};
