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

Capture Capture::read(const Value& record, double now) {
    Capture capture{.captureKey = record["captureKey"].number(),
                    .roleKey = record["roleKey"].number(),
                    .fatherKey = record["fatherKey"].integer(),
                    .endOccupyTime = record["occupyTime"].number() / 1000 + OCCUPY_TIME,
                    .exploreKey = record["exploreKey"].integer(),
                    .exploreQuality = record["exploreQuality"].integer()};
    capture.readExploring(record);
    capture.readNext(record, now);
    for (const Value& defender : record["formations"].items())
        capture.formations.push_back({defender["baseKey"].integer(), defender["quality"].integer()});
    return capture;
}

std::vector<Capture> Capture::readAll(const Value& records, double now) {
    std::vector<Capture> captures;
    for (const Value& record : records.items())
        if (!(record["fettle"] == FREE)) captures.push_back(read(record, now));
    return captures;
}

const Capture* Capture::findIn(const std::vector<Capture>& captures, int stronghold) {
    const auto found = std::ranges::find(captures, stronghold, &Capture::fatherKey);
    return found != captures.end() ? &*found : nullptr;
}

void Capture::readExploring(const Value& record) {
    isExplored = record["fettle"] == EXPLORED;
    heroKey = record["heroKey"].number();
    negative = record["negative"].integer();
    endTimeXB = record["velocity"].isYes()
                    ? record["beginTime"].number() / 1000 + record["totalTime"].number() * 3600
                    : 0;
    endTimeNextXB = 0;
    readNotes(record["captureNotes"]);
}

void Capture::readNext(const Value& record, double now) {
    auto moment = [&](const char* field) {
        const double wait = record[field].number();
        return wait > 0 ? now + wait / 1000 : 0;
    };
    endTimeNextXB = endTimeXB > 0 ? moment("lastExploreTime") : 0;
    endTimeNextFS = moment("lastAttackTime");
}

void Capture::readNotes(const Value& notes) {
    captureNotes.clear();
    for (const Value& note : notes.items()) captureNotes.push_back(RaidNote::read(note));
}

void Capture::claim(RaidIncome income, double now) {
    std::erase_if(captureNotes, [=](const RaidNote& note) { return note.eventType == income; });
    if (income == RaidIncome::Exploring)
        isExplored = false;
    else
        endOccupyTime = now + OCCUPY_TIME;
}

RaidFriend RaidFriend::read(const Value& record) {
    const double away = record["logouts"].number();
    return {.friendKey = record["friendKey"].number(),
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
    std::ranges::stable_sort(found, {}, &RaidNote::noteTime);
    return found;
}

Value getStatisticsReward(const std::vector<RaidNote>& notes) {
    std::string awards;
    for (const RaidNote& note : notes) awards += note.something + "#";
    return sumAwards(awards);
}
