/*
 * Keeps a role's progress in the normal, elite and hero dungeons and turns it into the chapters
 * that the client shows. The id of a point alone tells its dungeon, and with it the table and the
 * place of the last victory. Entries for single points are made when standing is first asked for
 * them, and are judged by the last victory at that moment. They share the stored record, so
 * callers change progress by setting fields on what they get. An entry must therefore exist before
 * setLast moves past its point, if the point isn't to count as already won.
 */
#include "localserver/dungeon_progress.h"

#include "game/data/tables.h"
#include "localserver/famous_fights.h"
#include "localserver/local_server.h"

#include <map>

int tableOf(int point) {
    return point < FIRST_ELITE ? DIC_COPY_POINT : point < FIRST_HERO ? DIC_COPY_ELITE : DIC_COPY_HERO;
}

Value deeds(Role& role) {
    Value deeds = role.own("dungeons");
    // "points" marks a record that has been set up, so the starting positions are worked out once,
    // from the level at that time.
    if (deeds.has("points")) return deeds;
    for (const char* kept : {"points", "claimed"}) deeds.set(kept, Record());
    // Who begins at a higher level has been there already.
    constexpr int ELITE_LEVEL = 22, HERO_LEVEL = 40;
    const int level = role["level"].integer();
    // Two levels count for one point: level 30 starts with 5000 + (30 - 22) / 2 = 5004 as the last
    // one won. Level 22 already has point 5000 behind it.
    deeds.set("elite", level < ELITE_LEVEL ? 0 : FIRST_ELITE + (level - ELITE_LEVEL) / 2);
    deeds.set("hero", level < HERO_LEVEL ? 0 : FIRST_HERO + (level - HERO_LEVEL) / 2);
    return deeds;
}

int lastOf(Role& role, int point) {
    return point < FIRST_ELITE  ? role["duplicateIndex"].integer()
           : point < FIRST_HERO ? deeds(role)["elite"].integer()
                                : deeds(role)["hero"].integer();
}

void setLast(Role& role, int point) {
    if (point < FIRST_ELITE)
        role.set("duplicateIndex", point);
    else
        deeds(role).set(point < FIRST_HERO ? "elite" : "hero", point);
}

Value standing(Role& role, int point) {
    Value points = deeds(role)["points"];
    const std::string key = std::to_string(point);
    if (points.has(key)) return points[key];
    constexpr int STARS_OF_A_FIGHT = 3;
    // A chest that was passed without an entry counts as opened, which its "fights" of 1 says. It
    // gets no stars, so it adds nothing to its chapter's total.
    const bool isBox = LocalServer::row(tableOf(point), point)["copyType"] == BOX,
               isWon = point <= lastOf(role, point);
    const Value entry = Record{{"maxStar", isWon && !isBox ? STARS_OF_A_FIGHT : 0},
                               {"difficult", isWon ? 1 : 0},
                               {"fights", isWon && isBox ? 1 : 0},
                               {"resets", 0},
                               {"losses", 0}};
    points.set(key, entry);
    return entry;
}

int fightsTold(const Value& entry) {
    const bool isNeverWon =
        !entry["maxStar"].isYes() && !entry["difficult"].isYes() && entry["losses"].isYes();
    // Three defeats without a victory are told as -3. After a victory the day's fights are told,
    // whatever losses are still noted.
    return isNeverWon ? -entry["losses"].integer() : entry["fights"].integer();
}

Value chapters(Role& role, int first) {
    const int table = tableOf(first), last = lastOf(role, first);
    // Ordered maps, so that points and chapters come out by rising id, in whatever order the table
    // holds them.
    std::map<int, Value> chapters, points;
    for (const Value::Entry& row : LocalServer::table(table).fields())
        points[row.value["id"].integer()] = row.value;
    for (const auto& [id, row] : points) {
        // Points beyond the last victory appear only if they have an entry, such as a waiting
        // chest or a fight that was lost.
        if (id > last && !deeds(role)["points"].has(std::to_string(id))) continue;
        const Value entry = standing(role, id), chapterId = row["duplicate"];
        Value& chapter = chapters[chapterId.integer()];
        if (chapter.isNothing())
            chapter = Record{{"duplicate", chapterId},
                             {"total", 0},
                             {"receive", deeds(role)["claimed"].has(chapterId.text()) ? 1 : 0},
                             {"items", List()}};
        // Hero points are measured by difficulty and not by stars, so the total of their chapters
        // stays 0.
        if (table != DIC_COPY_HERO)
            chapter.set("total", chapter["total"].number() + entry["maxStar"].number());
        Value told = Record{{"baseKey", id}};
        if (table == DIC_COPY_HERO)
            told.set("difficult", entry["difficult"]);
        else
            told.merge(Record{{"maxStar", entry["maxStar"]}, {"resets", entry["resets"]}});
        told.set("fights", fightsTold(entry));
        chapter["items"].add(withFamousNames(told, table, id));
    }
    Value list = List();
    for (auto& [id, chapter] : chapters) list.add(chapter);
    return list;
}
