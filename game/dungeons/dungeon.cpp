/*
 * Keeps the player's progress in one kind of dungeon. take rebuilds the points from the table and
 * lays the server's answer over them, clear moves on by one victory, and both end in goOn, which
 * settles what comes next. The newest point, the last fight and the chests ahead are all worked
 * out from lastPoint. Pointers into points hold only until the next take, and those into chapters
 * may be lost in clear as well.
 */
#include "game/dungeons/dungeon.h"

#include "game/data/table_meta_helper.h"

#include <algorithm>

struct Numbers {
    int table, point, chapter;
};
// In the order of DungeonKind, since numbersOf takes the kind less 1 as the index: Elite is 2 and
// finds the second entry.
static constexpr Numbers NUMBERS[] = {
    {DIC_COPY_POINT, 1, 1}, {DIC_COPY_ELITE, 5000, 500}, {DIC_COPY_HERO, 10001, 1001}};

static const Numbers& numbersOf(DungeonKind kind) {
    return NUMBERS[static_cast<int>(kind) - 1];
}

// Starts just before the first point, so that newest gives the first one: Elite begins with
// lastPoint 4999 and newest looks for 5000. firstPoint is declared before lastPoint and so is
// already set here.
Dungeon::Dungeon(DungeonKind kind)
    : kind(kind),
      pointTable(numbersOf(kind).table),
      firstPoint(numbersOf(kind).point),
      firstChapter(numbersOf(kind).chapter),
      lastPoint(firstPoint - 1),
      newChapter(firstChapter) {}

// Nobody's fame ends but by another's: what is left empty says nothing.
static void takeFight(FamousFight& fight, const Value& told, const std::string& which) {
    const std::string who = told[which + "Name"].text(), key = told[which + "ReportKey"].key();
    // A new name clears the whole record, so that the former winner's combat and report don't stay
    // beside it.
    if (!who.empty() && who != fight.name) fight = {.name = who};
    if (const double combat = told[which + "Combat"].number(); combat > 0) fight.combat = combat;
    if (!key.empty()) fight.reportKey = key;
}

void PointFame::take(const Value& told) {
    takeFight(first, told, "first");
    takeFight(risk, told, "risk");
}

static CopyPoint pointOf(const Value& row) {
    constexpr int BOX = 2;
    return {.id = row["id"].integer(),
            .chapter = row["duplicate"].integer(),
            .name = row["name"].text(),
            .isBox = row["copyType"] == BOX,
            .at = {static_cast<float>(row["x"].number()), static_cast<float>(row["y"].number())},
            .story = row["story"].integer(),
            .limits = row["limits"].integer(),
            .row = row,
            .fights = row["limits"].integer()};
}

static void takeProgress(CopyPoint& point, const Value& told, DungeonKind kind) {
    // With limits 5, a told 2 leaves 3 fights, while -1 leaves the 5 that pointOf has set.
    point.hasfights = told["fights"].integer();
    // Below 0 none of the day's fights is used up.
    if (point.hasfights >= 0) point.fights = point.limits - point.hasfights;
    if (kind == DungeonKind::Hero) {
        point.difficult = told["difficult"].integer();
    } else {
        point.starNum = told["maxStar"].integer();
        point.hasRecetNum = told["resets"].integer();
    }
    point.fame.take(told);
}

void Dungeon::take(const Value& told, const Value& last) {
    isKnown = true;
    std::vector<CopyPoint> fresh;
    // The old points stay in place during this loop, because find still looks up their fame in
    // them.
    for (const Value::Entry& row : TableMetaHelper::getData(pointTable).fields()) {
        fresh.push_back(pointOf(row.value));
        // What others have won there is none of the player's progress.
        if (const CopyPoint* before = find(fresh.back().id)) fresh.back().fame = before->fame;
    }
    points = std::move(fresh);
    // Has to come before the next find, which searches by halves and needs ascending ids.
    std::ranges::sort(points, {}, &CopyPoint::id);
    chapters.clear();
    for (const Value& chapter : told.items()) {
        chapters.push_back(
            {chapter["duplicate"].integer(), chapter["total"].integer(), chapter["receive"] == 1});
        for (const Value& one : chapter["items"].items())
            if (CopyPoint* point = find(one["baseKey"].integer())) takeProgress(*point, one, kind);
    }
    // Without a told value lastPoint stays. A told 0 is lifted to just before the first point,
    // 4999 for Elite.
    lastPoint = std::max(last.integer(lastPoint), firstPoint - 1);
    goOn();
}

void Dungeon::clear(int point) {
    // Winning an older point again changes nothing: with lastPoint 7 only 8 counts.
    if (!isNewest(point)) return;
    lastPoint = point;
    goOn();
}

// Passes the chest behind the last cleared fight, and knows the chapter that comes then. Behind the last
// point of all it stays in the last chapter.
void Dungeon::goOn() {
    // With fight 4 cleared and a chest at 5, lastPoint becomes 5 and newest gives 6. The chapter
    // is read after this step, or it would be the chest's.
    if (const CopyPoint* next = newest(); next && next->isBox && kind == DungeonKind::Normal) lastPoint++;
    if (const CopyPoint* at = newest() ? newest() : find(lastPoint)) newChapter = at->chapter;
    // The server may not have told of a chapter that was just reached, so it gets an entry with no
    // stars.
    if (!findChapter(newChapter)) chapters.push_back({.id = newChapter});
}

int Dungeon::lastFight() const {
    const CopyPoint* last = find(lastPoint);
    return last && last->isBox ? lastPoint - 1 : lastPoint;
}

CopyPoint* Dungeon::find(int point) {
    auto found = std::ranges::lower_bound(points, point, {}, &CopyPoint::id);
    return found != points.end() && found->id == point ? &*found : nullptr;
}

CopyChapter* Dungeon::findChapter(int chapter) {
    auto found = std::ranges::find(chapters, chapter, &CopyChapter::id);
    return found == chapters.end() ? nullptr : &*found;
}

template <class Test>
static const CopyPoint* firstOf(const std::vector<CopyPoint>& points, Test test) {
    auto found = std::ranges::find_if(points, test);
    return found == points.end() ? nullptr : &*found;
}

const CopyPoint* Dungeon::findNextBoxData() const {
    return firstOf(points, [&](const CopyPoint& point) { return point.isBox && point.id > lastPoint + 1; });
}

const CopyPoint* Dungeon::nearBox() const {
    // With lastPoint 7 this covers points 5 to 8, as far as they are unopened chests.
    constexpr int NEAR = 2;
    return firstOf(points, [&](const CopyPoint& point) {
        return point.isBox && !point.isOpened() && point.id <= lastPoint + 1 && point.id >= lastPoint - NEAR;
    });
}

const CopyPoint* Dungeon::findNotCompleteStarCopyPoint(int chapter) const {
    constexpr int ALL_STARS = 3;
    // A point that was never won counts too, with its 0 stars. The points ascend, so the lowest id
    // is found.
    return firstOf(points, [&](const CopyPoint& point) {
        return point.chapter == chapter && !point.isBox && point.starNum < ALL_STARS;
    });
}

bool Dungeon::isWaiting(const CopyChapter& chapter) {
    const Value row = TableMetaHelper::getRow(DIC_COPY_SECTION, chapter.id);
    // Without a table row there is no number of stars to reach, so such a chapter never waits.
    return !chapter.isClaimed && !row.isNothing() && chapter.stars >= row["maxStart"].integer();
}

bool Dungeon::hasWaitingBox() const {
    // Hero chapters have no boxes.
    return kind != DungeonKind::Hero && std::ranges::any_of(chapters, isWaiting);
}
