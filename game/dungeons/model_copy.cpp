/*
 * Keeps three dungeons in step with the server, from request to answer to event and red point. A
 * battle starts in fight(), which remembers its asker in `fought`, and ends in onFightEnd();
 * whichever of the server's answer and the battle's end comes second hands the result to
 * takeOutcome(). Between the two, `challenging` holds back a second battle. Chests, sweeps, resets
 * and claims need no battle: they pass through change(), which notes the dungeon kind that
 * catchUp() loads again. Point and chapter numbers alone decide which dungeon is meant.
 */
#include "game/dungeons/model_copy.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/story/model_story.h"

#include <algorithm>

// The first number of each range belongs to the higher kind: point 4999 is normal, 5000 and 9999
// are elite, 10000 is hero. Chapters have limits of their own, so 600 is an elite chapter but a
// normal point.
static constexpr int FIRST_ELITE_CHAPTER = 500, FIRST_HERO_CHAPTER = 1000, FIRST_ELITE_POINT = 5000,
                     FIRST_HERO_POINT = 10000;

DungeonKind ModelCopy::kindOfPoint(int point) {
    return point < FIRST_ELITE_POINT  ? DungeonKind::Normal
           : point < FIRST_HERO_POINT ? DungeonKind::Elite
                                      : DungeonKind::Hero;
}

// Only for chapter numbers. Passing one to kindOfPoint() would pick the wrong dungeon, as every
// chapter below 5000 would count as normal there.
DungeonKind ModelCopy::kindOfChapter(int chapter) {
    return chapter < FIRST_ELITE_CHAPTER  ? DungeonKind::Normal
           : chapter < FIRST_HERO_CHAPTER ? DungeonKind::Elite
                                          : DungeonKind::Hero;
}

ModelCopy::ModelCopy() {
    listen(Event::FIGHT_END, [this](const Value& end) { onFightEnd(end); });
    // A new chapter of the story opens points.
    listen({Event::STORY_INFOBACK, Event::STORY_RESULTBACK}, [this] { updateRed(); });
}

int ModelCopy::getEliteFightsLeft() const {
    constexpr int ELITE_FIGHTS = 5;
    const int allowed = TableMetaHelper::getVipNum(ELITE_FIGHTS, model<ModelUser>().getVipLevel());
    // The allowance is looked up anew on each call, so a changed VIP level takes effect at once.
    // With 3 allowed and 4 fought the difference is -1, and 0 is returned.
    return std::max(0, allowed - eliteFightsToday);
}

bool ModelCopy::isOpenedByStory(const CopyPoint& point) const {
    // The story is compared for the newest point alone; any other point passes without a look at
    // it.
    return !get(kindOfPoint(point.id)).isNewest(point.id) || home.get<ModelStory>().story >= point.story;
}

// --- All of one kind

struct DataService {
    const char *service, *chapters, *last;
};
// The rows stand in the order of DungeonKind, which counts from 1: the kind minus 1 is the index
// here and in `dungeons`. A new kind needs its row at the same place in both.
static constexpr DataService DATA[] = {
    {"8.2", "duplicates", "lastItem"}, {"8.7", "elites", "lastElite"}, {"8.8", "difficults", "lastIndex"}};

void ModelCopy::reqCopyData(DungeonKind kind) {
    const int number = static_cast<int>(kind) - 1;
    const DataService& data = DATA[number];
    // The answer comes after this method has returned. Capturing `data` by reference is still
    // fine, because it points into the static table.
    send(data.service, {}, [this, kind, number, &data](const Value& answer) {
        if (!succeeded(answer)) return;
        // The lists are taken before any event is raised, so listeners to COPY_DATA_BACK find the
        // new points and chapters.
        dungeons[number].take(answer[data.chapters], answer[data.last]);
        // That counts the battle which is still being watched.
        if (kindOfPoint(fought["point"].integer()) == kind) fought.set("answer", {});
        // From here on each kind reads its own extra fields. The old value is passed as the
        // default, so a field that the answer leaves out changes nothing.
        if (kind == DungeonKind::Normal) {
            takeStory(answer);
            maxreset = answer["maxreset"].integer(maxreset);
        }
        if (kind == DungeonKind::Elite) {
            // The server's count replaces the one that takeOutcome() has been raising locally.
            eliteFightsToday = answer["totalCount"].integer(eliteFightsToday);
            raise(COPY_UPDATE_TOTALCOUNT);
        }
        if (kind == DungeonKind::Hero) {
            heroTotalCount = answer["totalCount"].integer(heroTotalCount);
            heroMaxCount = answer["maxCount"].integer(heroMaxCount);
        }
        // Adding 1 turns the index back into the number of the kind.
        raise(Event::COPY_DATA_BACK, Record{{"kind", number + 1}});
        updateRed();
    });
}

void ModelCopy::takeStory(const Value& answer) {
    int& story = home.get<ModelStory>().story;
    // `story` is a reference into ModelStory, so this writes the shared progress that
    // isOpenedByStory() reads. An answer without the field keeps it.
    story = answer["story"].integer(story);
}

// --- Battles

void ModelCopy::setChallenging(bool isChallenging) {
    // Set before the event is raised, so a listener that asks isChallenging() gets the new state.
    challenging = isChallenging;
    raise(CHALLENGE_CHANGED);
}

static std::string fightSceneOf(const CopyPoint& point) {
    return TableMetaHelper::getRow(DIC_COPY_SECTION, point.chapter)["fightScene"].text();
}

// Common path of all challenges. `accepted` runs as soon as the server agrees, before `done`;
// stars and counts wait for the end of the battle.
void ModelCopy::fight(int id, std::string_view service, const Value& fields,
                      std::function<void(const Value&)> accepted, Done done) {
    const CopyPoint* point = find(id);
    // An unknown point or a battle under way ends here: `done` hears false, nothing is sent, and
    // the flag of the running battle stays as it is.
    if (!point || challenging) return done ? done(false) : void();
    setChallenging(true);
    // Lifts the flag again when the server says no. Without that, every later challenge would be
    // turned away at the check above.
    auto refused = [this, done] {
        setChallenging(false);
        if (done) done(false);
    };
    // The answer is added, and with it how often the point was fought today, or, below 0, how often it was
    // lost and never won.
    const bool isNewest = dungeonOf(id).isNewest(id);
    // Whether the point is the newest is settled before the battle, since winning it changes the
    // answer. onFightEnd() reads it from the asker to recognise a first victory.
    const Value asker = fought = Record{{"point", id}, {"isNewest", isNewest}};
    // `isWon` judges by lastPoint, which `lookAgain` has the server tell anew. That proves a
    // victory only for a point that was the newest: if lastPoint was 11 and is now 12, point 12
    // was won. For an older point lastPoint >= id held before the fight too, so `isNewest` must be
    // true as well.
    requestFight({.service = std::string(service),
                  .fields = fields,
                  .cause = FIGHT_REASON_FUBEN,
                  .asker = asker,
                  .map = fightSceneOf(*point),
                  .canSkip = point->starNum > 0,
                  .answered =
                      [this, id, accepted = std::move(accepted), told = asker, done,
                       refused](const Value& answer) mutable {
                          if (!succeeded(answer)) return refused();
                          told.set("fights", answer["fights"]);
                          // Kept with the asker so that onFightEnd() can count it. If the battle
                          // is over by now, that has already found no answer, and the outcome is
                          // taken below instead.
                          told.set("answer", answer);
                          accepted(answer);
                          // Nobody sees what a battle brings before it is over.
                          if (told["isOver"].isYes()) takeOutcome(id, answer);
                          if (done) done(true);
                      },
                  .lookAgain = [this, id] { reqCopyData(kindOfPoint(id)); },
                  .isWon = [this, id, isNewest] { return isNewest && dungeonOf(id).lastPoint >= id; }});
}

void ModelCopy::reqChallengeData(int id, Done done) {
    // The story's progress is taken as soon as the server agrees, as it may open points; stars and
    // fights follow in takeOutcome().
    auto accepted = [this](const Value& answer) {
        takeStory(answer);
        updateRed();
    };
    fight(id, "8.3", Record{{"baseItemId", id}}, accepted, std::move(done));
}

// How often a point was fought today. Below 0 it was never won, and its fights of the day aren't counted; so
// it is taken when the answer doesn't say.
static int fightsIn(const Value& answer) {
    // A missing count becomes -1, and callers leave the point's fights alone for anything below 0.
    return answer["fights"].integer(-1);
}

void ModelCopy::takeOutcome(int id, const Value& answer) {
    CopyPoint* point = find(id);
    // The answer is nothing if it hasn't come yet, or if reqCopyData() has cleared it because the
    // fresh lists already contain this battle. Going on in the second case would count it twice.
    if (!point || answer.isNothing()) return;
    if (kindOfPoint(id) == DungeonKind::Hero) {
        // A hero point that was lost and never won keeps both its fights and its difficulty.
        if (answer["fights"].integer() < 0) return;
        // `fights` holds what is left, while the answer tells what was used: with a limit of 3 and
        // 2 fought, 1 remains.
        if (fightsIn(answer) >= 0) point->fights = point->limits - fightsIn(answer);
        point->difficult = answer["difficult"].integer(point->difficult);
        return;
    }
    // A lost fight takes no stars away.
    const int more = std::max(0, answer["star"].integer() - point->starNum);
    point->starNum += more;
    if (CopyChapter* chapter = dungeonOf(id).findChapter(point->chapter)) chapter->stars += more;
    if (const int fights = fightsIn(answer); fights >= 0) {
        point->fights = point->limits - fights;
        point->hasfights = fights;
    }
    // An elite fight uses up the day's allowance only when it brought stars. This count is kept
    // here until the next full answer replaces it.
    if (kindOfPoint(id) == DungeonKind::Elite && answer["star"].integer() > 0) {
        eliteFightsToday++;
        raise(COPY_UPDATE_TOTALCOUNT);
    }
}

void ModelCopy::reqChanllgeHeroData(int id, int difficult, Done done) {
    // The first victory at the first hero point opens the way to divine equipment, also when its answer is
    // lost.
    const CopyPoint* point = find(id);
    // Must be settled before the fight: afterwards `difficult` may already be 1, and the first
    // victory couldn't be told from a later one.
    const bool isOpening = point && id == dungeonOf(id).firstPoint && point->difficult == 0;
    auto open = [this, isOpening](int reached) {
        if (isOpening && reached == 1)
            raise(Event::GUIDE_BRANCH_CHECK_MODULE_OPEN,
                  Record{{"moduleId", MODULE_EQUIPMENT_SPECIAL}, {"seq", 0}});
    };
    // Exactly one of the two callbacks can open the module. An accepted answer is read directly;
    // otherwise the point itself is asked, which may have been loaded again meanwhile. If nothing
    // was won its difficulty is still 0, so no event is raised.
    fight(
        id, "8.9", Record{{"baseKey", id}, {"difficult", difficult}},
        [open](const Value& answer) { open(answer["difficult"].integer()); },
        [this, id, open, done = std::move(done)](bool isAccepted) {
            if (const CopyPoint* told = find(id); told && !isAccepted) open(told->difficult);
            if (done) done(isAccepted);
        });
}

void ModelCopy::onFightEnd(const Value& end) {
    Value asker = end["asker"];
    // Replays from reqFightData() carry the same cause, so they must be sorted out before they end
    // a challenge or count as a victory.
    if (!(end["fightCause"] == FIGHT_REASON_FUBEN) || end["isReplay"].isYes()) return;
    // Lifted before the checks below, so that a battle without an asker or an end type doesn't
    // block the next one.
    setChallenging(false);
    if (asker.isNothing() || end["endType"].isNothing()) return;
    const int id = asker["point"].integer();
    // Marked before the outcome is taken: if the answer is still on its way, its handler in
    // fight() sees the mark and counts it then.
    asker.set("isOver", true);
    takeOutcome(id, asker["answer"]);
    const bool isWon = end["endType"] == 1, isFirst = isWon && asker["isNewest"].isYes();
    // Comes before updateRed(), which looks at the newest point, and before POINT_FOUGHT, whose
    // listeners may do the same.
    if (isFirst) dungeonOf(id).clear(id);
    updateRed();
    raise(POINT_FOUGHT, Record{{"point", id}, {"isWon", isWon}, {"isFirst", isFirst}});
}

void ModelCopy::change(DungeonKind kind, std::string_view service, const Value& fields, Answered succeeds,
                       Done done) {
    // Noted before the request goes out, because catchUp() loads this kind again. Only the latest
    // is remembered.
    changed = kind;
    ask(service, fields, std::move(succeeds), std::move(done));
}

void ModelCopy::findOut() {
    for (const Dungeon& dungeon : dungeons)
        if (dungeon.isKnown) reqCopyData(dungeon.kind);
}

// Sends no asker and leaves `challenging` alone, so a replay neither needs nor ends a challenge.
void ModelCopy::reqFightData(const CopyPoint& point, const std::string& reportKey) {
    requestFight({.service = "9.0",
                  .fields = Record{{"reportId", reportKey}},
                  .cause = FIGHT_REASON_FUBEN,
                  .isReplay = true,
                  .map = fightSceneOf(point),
                  .canSkip = true});
}

// --- What goes without a battle

void ModelCopy::openBox(int id, Done done) {
    auto opened = [this, id](const Value&) {
        CopyPoint* point = find(id);
        if (!point) return;
        // For a chest, `hasfights` of 1 means opened. It is set before the events, so their
        // listeners see the chest open.
        point->hasfights = 1;
        // After the chests of the first chapters the next point is shown to the player.
        constexpr int FIRST_SHOWN = 11, LAST_SHOWN = 36;
        if (id >= FIRST_SHOWN && id <= LAST_SHOWN) raise(SHOW_COPY_ITME_FIGER);
        raise(Event::COPY_CHANLLGE_BACK, Record{{"point", id}});
        updateRed();
    };
    // The chest goes by the same service as a normal challenge, but through change(), as no battle
    // follows.
    change(kindOfPoint(id), "8.3", Record{{"baseItemId", id}}, opened, std::move(done));
}

void ModelCopy::reqSweepData(int id, int count, Done done) {
    auto swept = [this, id](const Value& answer) {
        // The remaining fights are corrected only if the answer brings a count. SWEEP_BACK is
        // raised in either case, so the results are shown.
        if (CopyPoint* point = find(id); point && fightsIn(answer) >= 0)
            point->fights = point->limits - fightsIn(answer);
        raise(Event::SWEEP_BACK, Record{{"point", id}, {"results", answer["results"]}});
        updateRed();
    };
    change(kindOfPoint(id), "8.4", Record{{"baseItemId", id}, {"count", count}}, swept, std::move(done));
}

void ModelCopy::reqRecoverData(int id, Done done) {
    auto reset = [this, id](const Value&) {
        CopyPoint* point = find(id);
        if (!point) return;
        // All fights are given back at once, and the reset is counted locally instead of loading
        // the dungeon again.
        point->fights = point->limits;
        point->hasRecetNum++;
        raise(Event::RECOVER_SUCCESS);
    };
    change(kindOfPoint(id), "8.6", Record{{"baseItemId", id}}, reset, std::move(done));
}

void ModelCopy::reqAwardData(int id, Done done) {
    auto claimed = [this, id](const Value&) {
        // Found by the chapter's range, not with dungeonOf(), which expects a point number.
        CopyChapter* chapter = dungeons[static_cast<int>(kindOfChapter(id)) - 1].findChapter(id);
        if (!chapter) return;
        chapter->isClaimed = true;
        raise(COPYBOXGETAWARDBACK, Record{{"chapter", id}});
        updateRed();
    };
    change(kindOfChapter(id), "8.5", Record{{"duplicateId", id}}, claimed, std::move(done));
}

void ModelCopy::setFlowerData(int point, const std::string& awards) {
    constexpr int AFTER_A_POINT = 1;
    const Value caught = Record{{"flowerType", AFTER_A_POINT}, {"itemKey", point}, {"flowerString", awards}};
    // The record is built beforehand and captured, so that what is sent on connection is what was
    // caught now.
    whenConnected([this, caught] { send("19.2", caught); });
}

// --- Famous victories

static void takeFame(CopyPoint* point, const Value& told) {
    // Both callers pass the result of find() unchecked, so an unknown point ends here.
    if (!point) return;
    point->fame.take(told);
    point->fame.isKnown = true;
}

void ModelCopy::reqOverWallData(int id) {
    send("8.10", Record{{"baseKey", id}}, [this, id](const Value& answer) {
        if (succeeded(answer)) takeFame(find(id), answer);
        // Raised outside the check, so a window waiting for the answer hears of a refusal too.
        raise(REFRESH_FIRSTKILL);
    });
}

void ModelCopy::updateCopyData(const Value& push) {
    takeFame(find(push["duplicateKey"].integer()), push);
}

// --- What waits

void ModelCopy::updateRed() {
    // All three dungeons are searched for a point to fight. One that hasn't been loaded, or has no
    // newest point, doesn't count.
    const bool canFight = std::ranges::any_of(dungeons, [&](const Dungeon& dungeon) {
        const CopyPoint* next = dungeon.newest();
        return dungeon.isKnown && next && isOpenedByStory(*next);
    });
    // The box, unlike the points, is looked for only in the dungeon on show.
    showRedPoint(MODULE_COPY, canFight || shown().hasWaitingBox());
}
