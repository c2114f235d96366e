#pragma once

#include "engine/base/geometry.h"
#include "engine/base/value.h"

#include <string>
#include <vector>

// The three kinds of dungeon, as tables and server count them.
enum class DungeonKind { Normal = 1, Elite = 2, Hero = 3 };

struct FamousFight {
    std::string name;
    double combat = 0;
    std::string reportKey;
};

// The victories over a point that everybody hears of: the first one, and the riskiest.
struct PointFame {
    FamousFight first, risk;
    // The server has told of both: where a name is missing, nobody has won yet.
    bool isKnown = false;

    // Takes over what an answer or a push tells of them.
    void take(const Value& told);
};

// A point of a chapter map: what its table row says, and how far the player is with it.
struct CopyPoint {
    int id = 0, chapter = 0;
    // "1-4"; a chest has none.
    std::string name;
    // A chest is opened like a fight, but nobody fights.
    bool isBox = false;
    // From its chapter's lower left corner.
    Vec2 at;
    // How far the story has to be, and how often it can be fought a day: 0 for no limit.
    int story = 0, limits = 0;
    // The whole row, for those who show it.
    Value row;

    int starNum = 0;
    // What is left of the day's fights, and how many there were; below 0 as long as the point was never won.
    int fights = 0, hasfights = 0;
    // Resets bought today.
    int hasRecetNum = 0;
    // Of a hero point: the highest difficulty that was won, 0 to 3.
    int difficult = 0;
    PointFame fame;

    bool isOpened() const { return isBox && hasfights > 0; }
    // Flowers rain after its first victory.
    bool hasFlowers() const { return !row["flowerOutputs"].text().empty(); }
};

struct CopyChapter {
    int id = 0, stars = 0;
    // The box for all its stars has been claimed.
    bool isClaimed = false;
};

// One kind of dungeon with its chapters and points, as the server told them last.
class Dungeon {
public:
    explicit Dungeon(DungeonKind kind);

    const DungeonKind kind;
    const int pointTable, firstPoint, firstChapter;
    // False until the server has told of it.
    bool isKnown = false;
    // Ascending. The chapters are those that the player has reached.
    std::vector<CopyPoint> points;
    std::vector<CopyChapter> chapters;
    // The last point that was cleared. A chest right behind a cleared fight is passed with it.
    int lastPoint;
    // The chapter of the point that comes next.
    int newChapter;

    // Takes over an answer with all chapters. `last` is the last cleared point, 0 for none; nothing leaves it
    // as it was.
    void take(const Value& chapters, const Value& last);
    // The player has won the newest point.
    void clear(int point);

    CopyPoint* find(int point);
    const CopyPoint* find(int point) const { return const_cast<Dungeon*>(this)->find(point); }
    CopyChapter* findChapter(int chapter);
    const CopyChapter* findChapter(int chapter) const {
        return const_cast<Dungeon*>(this)->findChapter(chapter);
    }
    // The point that can be challenged now; nothing when all are cleared.
    const CopyPoint* newest() const { return find(lastPoint + 1); }
    // The last fight that was won, without the chest that is passed with it.
    int lastFight() const;
    bool isNewest(int point) const { return point == lastPoint + 1; }
    // The next chest on the road ahead; and one that waits close to where the player is.
    const CopyPoint *findNextBoxData() const, *nearBox() const;
    // The first fight of a chapter that has less than three stars.
    const CopyPoint* findNotCompleteStarCopyPoint(int chapter) const;

    // How a player counts the chapters: from 1.
    int ordinal(int chapter) const { return chapter - firstChapter + 1; }
    // Its star box can be claimed: the table says for how many stars, and the server goes by it.
    static bool isWaiting(const CopyChapter& chapter);
    bool hasWaitingBox() const;

private:
    void goOn();
};
