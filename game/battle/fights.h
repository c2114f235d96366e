#pragma once

#include "game/battle/report.h"
#include "game/link/game_socket.h"

#include <functional>
#include <optional>
#include <string>

class BaseView;

// Why a battle is fought, as the server numbers it.
constexpr int FIGHT_REASON_DEBUG = 0;
constexpr int FIGHT_REASON_FUBEN = 1;           // dungeon point
constexpr int FIGHT_REASON_JUQING = 2;          // story
constexpr int FIGHT_REASON_YINCANGSHIJIA = 3;   // hidden-family trial
constexpr int FIGHT_REASON_JINJICHANG = 4;      // arena
constexpr int FIGHT_REASON_RICHANGTIAOZHAN = 5; // daily challenge
constexpr int FIGHT_REASON_YINXIONGSHILIAN = 6; // hero trial
constexpr int FIGHT_REASON_XUEGUGONGFA = 7;     // snow-valley raid
constexpr int FIGHT_REASON_HOUGONGDUOAI = 8;    // harem capture
constexpr int FIGHT_REASON_GUILDBOSS = 9;       // sect boss
constexpr int FIGHT_REASON_EXPLORE = 10;        // exploration
constexpr int FIGHT_REASON_CREATE = 100;        // the battle right after a role was created

// How a room asks for a battle. The player reads that it is coming, while the server fights it and sends the
// report, which is played over whatever is on the screen:
//
//     requestFight({.service = "8.3", .fields = Record{{"baseKey", point}},
//                   .cause = FIGHT_REASON_FUBEN, .asker = Record{{"point", point}},
//                   .map = "fight_xiaozhen.jpg", .canSkip = stars == 3,
//                   .lookAgain = [this] { catchUp(); }});
//
// When the player is back, everybody hears FIGHT_END:
//     fightCause   why it was fought
//     asker        what was given here, or nothing when nobody asked for it
//     isReplay     it was a battle of the past: nothing was won
//     endType      1 is won; what 0 and 2 mean depends on the cause; nothing when no battle ever came
//     something    the award text
//     isDropped    it was never shown: another one was running, it couldn't be loaded, or the line took it
struct FightRequest {
    std::string service;
    Value fields;
    int cause = FIGHT_REASON_DEBUG;
    // By which the room knows its battle again.
    Value asker;
    bool isReplay = false;
    // A picture of res/scene/; "" leaves the last one. Some causes have one of their own.
    std::string map;
    // Whether the player may skip it, where the cause leaves that to the room.
    bool canSkip = false;
    // What the fighters say to each other: the group of their lines.
    int story = 0;
    // The boss of a daily challenge, which is scored.
    int dailyBoss = 0;
    // Hears the server's answer to the request, also a refusal, and nothing when there will be none. One of a
    // cause is played at a time, a battle or a replay: while it is awaited, another isn't asked for, and hears
    // nothing at once.
    Answered answered{};
    // Asks for the room's data. Follows a refusal, and whenever only the server knows what has become of a
    // battle: there was no answer, or one that nobody expected any more; the battle that it promised never
    // came, or one came that nobody here has asked for.
    std::function<void()> lookAgain{};
    // Whether that data says that the battle was won. Where nobody has seen it, its end is told all the same.
    std::function<bool()> isWon{};
};
void requestFight(FightRequest request);

// What a room hands over for the battles of its cause: rooms.offer(FightKind{...}).
struct FightKind {
    int cause = FIGHT_REASON_DEBUG;
    // Shows how it ended: a window of its own by openResult, or showChallengeResult with its own lines. A
    // battle of a cause without a result is over at once.
    std::function<void(const FightReport& report)> showResult;
    // Something that comes before the battle of that asker; it calls `go` when that may begin.
    std::function<void(const Value& asker, std::function<void()> go)> before;
};

// Opens the window that tells how a battle ended. The battle is over when that closes, however it does.
void openResult(const std::shared_ptr<BaseView>& view, float maskOpacity = 216);

// The windows of victory and defeat that most battles end with, and what a room says there in its own way.
struct ChallengeLines {
    // In place of the report's stars: a hero point has none.
    std::optional<int> stars;
    bool hasAwards = true;
    // What stands under a partner in place of the experience that he has gained.
    struct PartnerLine {
        std::string text;
        float percent = 0;
        bool isOut = false;
    };
    std::function<PartnerLine(int baseId)> partnerLine;
};
void showChallengeResult(const FightReport& report, const ChallengeLines& lines = {});
