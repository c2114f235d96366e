/*
 * Turns the server's records of strongholds, notes and friends into structs and keeps a
 * stronghold's state between answers. Capture::read lays a record over what was known, and
 * readExploring, readNext and readNotes can each take over a part alone. sendOut and claim change
 * the same fields without a record. The server's milliseconds become seconds for the moments in
 * Capture, while the notes keep milliseconds.
 */
#include "game/raid/capture.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

// As the server numbers the states of a stronghold: nobody holds it, and somebody was sent out to explore.
static constexpr int FREE = 1, EXPLORED = 3;
// How long the defence's income grows, in seconds.
static constexpr double OCCUPY_TIME = 12 * 3600;

RaidNote RaidNote::read(const Value& note) {
    return {note["eventType"] == 2 ? RaidIncome::Defence : RaidIncome::Exploring, note["eventKey"].integer(),
            note["noteTime"].number(), note["something"].text()};
}

std::string RaidNote::getEventDicBuyId() const {
    return TableMetaHelper::getRow(DIC_SEKKOKUATTACK_EVENTNOTE, static_cast<int>(eventType), "type", eventKey,
                                   "typeId")["mess"]
        .text();
}

Capture Capture::read(const Value& record, double now, const Capture& known) {
    Capture capture = known;
    capture.captureKey = record["captureKey"].id(known.captureKey);
    capture.roleKey = record["roleKey"].id(known.roleKey);
    capture.fatherKey = record["fatherKey"].integer(known.fatherKey);
    // occupyTime is the start in milliseconds: 1000000 gives 1000 + 43200 = 44200. Without it a
    // known end stays, and the 12 hours run from now if there is none.
    if (record.has("occupyTime"))
        capture.endOccupyTime = record["occupyTime"].number() / 1000 + OCCUPY_TIME;
    else if (known.endOccupyTime == 0)
        capture.endOccupyTime = now + OCCUPY_TIME;
    // Unlike the keys above, exploreKey, exploreQuality, the notes and the formations aren't
    // carried over from known: without them in the record they are 0 or empty.
    capture.exploreKey = record["exploreKey"].integer();
    capture.exploreQuality = record["exploreQuality"].integer();
    capture.captureNotes.clear();
    capture.formations.clear();
    capture.readExploring(record);
    // Must follow readExploring, because it looks at the endTimeXB that is set there.
    capture.readNext(record, now);
    for (const Value& defender : record["formations"].items())
        capture.formations.push_back({defender["baseKey"].integer(), defender["quality"].integer()});
    return capture;
}

std::vector<Capture> Capture::readAll(const Value& records, double now, const std::vector<Capture>& known) {
    std::vector<Capture> captures;
    for (const Value& record : records.items()) {
        if (record["fettle"] == FREE) continue;
        // Matched by stronghold; one that wasn't known starts from an empty Capture.
        const Capture* before = findIn(known, record["fatherKey"].integer());
        captures.push_back(read(record, now, before ? *before : Capture()));
    }
    return captures;
}

const Capture* Capture::findIn(const std::vector<Capture>& captures, int stronghold) {
    const auto found = std::ranges::find(captures, stronghold, &Capture::fatherKey);
    // Points into the given vector, so it holds while that lives unchanged.
    return found != captures.end() ? &*found : nullptr;
}

void Capture::sendOut(int64_t explorer, int hours, double now) {
    isExplored = true;
    // While this isn't 0, hasChest stays false though isExplored is set.
    heroKey = explorer;
    endTimeXB = now + hours * 3600;
    endTimeNextXB = 0;
}

void Capture::readExploring(const Value& record) {
    if (record.has("fettle")) isExplored = record["fettle"] == EXPLORED;
    // If the record names nobody, the known explorer stays as long as the exploring lasts and
    // becomes 0 otherwise. So isExplored has to be settled first.
    heroKey = record["heroKey"].id(isExplored ? heroKey : 0);
    negative = record["negative"].integer(negative);
    // The start is in milliseconds and the length in hours: 7200000 and 4 give 7200 + 14400 =
    // 21600.
    if (record["velocity"].isYes() && record.has("beginTime") && record.has("totalTime"))
        endTimeXB = record["beginTime"].number() / 1000 + record["totalTime"].number() * 3600;
    else if (!isExplored || record["velocity"] == 0)
        endTimeXB = 0;
    if (record.has("captureNotes")) readNotes(record["captureNotes"]);
}

void Capture::readNext(const Value& record, double now) {
    auto read = [&](const char* field, double& moment) {
        if (!record.has(field)) return;
        const double wait = record[field].number();
        // A wait of 5000 at now = 100 gives 105. A wait of 0 or less clears the moment, and a
        // missing field leaves it alone.
        moment = wait > 0 ? now + wait / 1000 : 0;
    };
    read("lastExploreTime", endTimeNextXB);
    read("lastAttackTime", endTimeNextFS);
    // With no return to wait for, no next find is due either.
    if (endTimeXB == 0) endTimeNextXB = 0;
}

void Capture::readNotes(const Value& notes) {
    captureNotes.clear();
    for (const Value& note : notes.items()) captureNotes.push_back(RaidNote::read(note));
}

void Capture::claim(RaidIncome income, double now) {
    std::erase_if(captureNotes, [=](const RaidNote& note) { return note.eventType == income; });
    if (income == RaidIncome::Defence) {
        // The next 12 hours start at the claim. Exploring isn't touched.
        endOccupyTime = now + OCCUPY_TIME;
        return;
    }
    isExplored = false;
    // All three go together with isExplored, so hasChest turns false and no old time is left.
    heroKey = endTimeXB = endTimeNextXB = 0;
}

RaidFriend RaidFriend::read(const Value& record) {
    const double away = record["logouts"].number();
    return {.friendKey = record["friendKey"].id(),
            .person = {.avatar = record["avatar"],
                       .name = record["name"].text(),
                       .level = record["level"].integer(),
                       .away = away > 0 ? std::optional(away / 1000) : std::nullopt},
            .haves = record["haves"].integer(),
            .explores = record["explores"].integer(),
            .defends = record["defends"].integer(),
            .onece = record["onece"].integer(),
            .twoce = record["twoce"].integer()};
}

std::vector<RaidNote> getSocketRewardByType(const std::vector<RaidNote>& notes, RaidIncome income) {
    std::vector<RaidNote> found;
    std::ranges::copy_if(notes, std::back_inserter(found),
                         [=](const RaidNote& note) { return note.eventType == income; });
    // Stable, so notes of the same moment keep the order in which they came.
    std::ranges::stable_sort(found, {}, &RaidNote::noteTime);
    return found;
}

Value getStatisticsReward(const std::vector<RaidNote>& notes) {
    std::string awards;
    // Each text ends with "#", so the awards of neighbouring notes don't run together.
    for (const RaidNote& note : notes) awards += note.something + "#";
    return sumAwards(awards);
}
