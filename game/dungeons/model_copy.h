#pragma once

#include "game/dungeons/dungeon.h"
#include "game/link/model.h"

#include <string>

// The dungeons as the server tells them: normal, elite and hero. Every request, and every battle, carries
// what it is about, so that its answer or end lands there, whatever the player has opened since.
//
// The asker of its battles is a record of the "point", whether it "isNewest", and how many "fights" it has
// seen today: below 0 how often it was lost before the first victory.
class ModelCopy : public Model {
public:
    ModelCopy();

    // Raised when a battle is over and the player is back: "point", "isWon", and "isFirst" when the newest
    // point was won and the way goes on.
    static constexpr News POINT_FOUGHT{"POINT_FOUGHT"};
    // Raised when the number of the day's elite fights has changed, when a chapter's box and when a point's
    // famous victories have come, and when a chest on the way to the first points is open.
    static constexpr News COPY_UPDATE_TOTALCOUNT{"COPY_UPDATE_TOTALCOUNT"},
        COPYBOXGETAWARDBACK{"COPYBOXGETAWARDBACK"}, REFRESH_FIRSTKILL{"REFRESH_FIRSTKILL"},
        SHOW_COPY_ITME_FIGER{"SHOW_COPY_ITME_FIGER"};
    // Raised by windows that lead to a "chapter" of the map below them.
    static constexpr News GOTO_THE_MAP{"GOTO_THE_MAP"};

    // Which of them is on show; normal as long as their screen is closed.
    DungeonKind copysType = DungeonKind::Normal;

    const Dungeon& get(DungeonKind kind) const { return dungeons[static_cast<int>(kind) - 1]; }
    // The one on show.
    const Dungeon& shown() const { return get(copysType); }
    // The one that a point or a chapter belongs to, by its number.
    static DungeonKind kindOfPoint(int point);
    static DungeonKind kindOfChapter(int chapter);
    // Nothing for an unknown point.
    const CopyPoint* getCopyPointDataByCopyPointId(int point) const {
        return get(kindOfPoint(point)).find(point);
    }

    // How many elite fights are left today.
    int getEliteFightsLeft() const;
    // What the server tells besides, for other screens: how often it lets the normal points be bought back,
    // and how many hero fights there were today, of how many.
    int maxreset = 0, heroTotalCount = 0, heroMaxCount = 0;
    // Whether the story has come far enough for a point. Points that were won before are always open.
    bool isOpenedByStory(const CopyPoint& point) const;

    // Asks for all of one kind; COPY_DATA_BACK follows with its number as "kind".
    void reqCopyData(DungeonKind kind);
    // Fights a point, a hero point at that difficulty. One battle is fought at a time: another one isn't
    // asked for before it is over. `done` hears whether the server has agreed.
    void reqChallengeData(int point, Done done = {});
    void reqChanllgeHeroData(int point, int difficult, Done done = {});
    // From the challenge to the end of its battle; CHALLENGE_CHANGED tells when that changes.
    bool isChallenging() const { return challenging; }
    static constexpr News CHALLENGE_CHANGED{"CHALLENGE_CHANGED"};
    // Opens a chest; COPY_CHANLLGE_BACK follows with its "point".
    void openBox(int point, Done done = {});
    // Wins a point so many times without a fight; SWEEP_BACK follows with "point" and "results", an award
    // text for each time.
    void reqSweepData(int point, int count, Done done = {});
    // Buys a point's fights of the day back; RECOVER_SUCCESS follows.
    void reqRecoverData(int point, Done done = {});
    // Claims the box for a chapter's stars; COPYBOXGETAWARDBACK follows with its "chapter".
    void reqAwardData(int chapter, Done done = {});
    // Asks for a point's famous victories; REFRESH_FIRSTKILL follows, whatever the server says.
    void reqOverWallData(int point);
    // Plays a battle of the past, where it was fought.
    void reqFightData(const CopyPoint& point, const std::string& reportKey);
    // Keeps what was caught in the game of flowers after that point.
    void setFlowerData(int point, const std::string& awards);

    // The push about somebody's famous victory.
    void updateCopyData(const Value& push);

    // Tells the town whether something waits: a box, or a point that can be fought.
    void updateRed();

private:
    Dungeon& dungeonOf(int point) { return dungeons[static_cast<int>(kindOfPoint(point)) - 1]; }
    CopyPoint* find(int point) { return dungeonOf(point).find(point); }
    void fight(int point, std::string_view service, const Value& fields,
               std::function<void(const Value& answer)> accepted, Done done);
    void setChallenging(bool isChallenging);
    void takeStory(const Value& answer);
    // What the answer to a challenge says that it has won.
    void takeOutcome(int point, const Value& answer);
    void onFightEnd(const Value& end);
    // Asks the server to change something, in a dungeon of that kind.
    void change(DungeonKind kind, std::string_view service, const Value& fields, Answered succeeds,
                Done done);
    void catchUp() override { reqCopyData(changed); }
    void findOut() override;

    Dungeon dungeons[3] = {Dungeon(DungeonKind::Normal), Dungeon(DungeonKind::Elite),
                           Dungeon(DungeonKind::Hero)};
    int eliteFightsToday = 0;
    // Where the last change was asked for. When it is refused, things stand otherwise there.
    DungeonKind changed = DungeonKind::Normal;
    bool challenging = false;
    // Who asked for the last battle, with the answer until what it has won is counted.
    Value fought = Record();
};
