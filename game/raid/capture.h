#pragma once

#include "engine/base/value.h"
#include "game/common/person.h"

#include <string>
#include <vector>

// What a stronghold brings in two ways, as requests and notes number them.
enum class RaidIncome { Exploring = 1, Defence = 2 };

// What happened at a stronghold, and what it brought.
struct RaidNote {
    RaidIncome eventType = RaidIncome::Exploring;
    int eventKey = 0;
    // In milliseconds.
    double noteTime = 0;
    // An award text.
    std::string something;
    bool operator==(const RaidNote&) const = default;

    static RaidNote read(const Value& note);
    // The story with "{0}" where that stands which it brought; empty for one that nobody knows.
    std::string getEventDicBuyId() const;
};

// A stronghold that somebody holds, as the server tells. Moments are those of the server's clock in seconds,
// 0 when there is none.
struct Capture {
    // The server's number for it, and who holds it.
    int64_t captureKey = 0, roleKey = 0;
    // Which stronghold it is.
    int fatherKey = 0;

    // Somebody was sent out to explore. The chest waits when he is back.
    bool isExplored = false;
    // The explorer by the server's number, or 0.
    int64_t heroKey = 0;
    bool hasChest() const { return isExplored && heroKey == 0; }
    // When he will be back, and when he finds something next.
    double endTimeXB = 0, endTimeNextXB = 0;
    // When the enemy comes next, and when the defence's income stops growing until it is claimed.
    double endTimeNextFS = 0, endOccupyTime = 0;

    // What troubles a friend there, so that he can be helped.
    enum Trouble { None = 0, Robbed = 1, Disheartened = 2 };
    int negative = None;
    std::vector<RaidNote> captureNotes;

    // For a friend's: who explores, by his row and quality, or 0; and who defends.
    int exploreKey = 0, exploreQuality = 0;
    struct Defender {
        int baseKey = 0, quality = 0;
    };
    std::vector<Defender> formations;

    // `now` is the server's time in seconds. What the record leaves out stays as it is known.
    static Capture read(const Value& record, double now, const Capture& known);
    // Those of a list that somebody holds, and the one of a stronghold among them, or nullptr.
    static std::vector<Capture> readAll(const Value& records, double now, const std::vector<Capture>& known);
    static const Capture* findIn(const std::vector<Capture>& captures, int stronghold);
    // Somebody sets out for so many hours.
    void sendOut(int64_t explorer, int hours, double now);
    // Takes over who explores, and how long.
    void readExploring(const Value& record);
    // Takes over when something comes next, in milliseconds from now: "lastExploreTime", "lastAttackTime".
    void readNext(const Value& record, double now);
    // Takes over the notes of an answer: there are no others.
    void readNotes(const Value& notes);
    // The player has taken what one income has brought.
    void claim(RaidIncome income, double now);
};

// A friend and how his valley stands.
struct RaidFriend {
    int64_t friendKey = 0;
    Person person;
    // Of his strongholds: all, those being explored and defended, those being robbed, and the disheartened.
    int haves = 0, explores = 0, defends = 0, onece = 0, twoce = 0;
    bool operator==(const RaidFriend&) const = default;
    bool needsHelp() const { return onece > 0 || twoce > 0; }

    static RaidFriend read(const Value& record);
};

// The notes of one income, oldest first.
std::vector<RaidNote> getSocketRewardByType(const std::vector<RaidNote>& notes, RaidIncome income);
// All that they have brought: see sumAwards.
Value getStatisticsReward(const std::vector<RaidNote>& notes);
