/*
 * Keeps the player's standing in the arena and talks to the server about it. Answers about it pass
 * through take(), which replaces just what they contain; then news is raised, and the views read
 * the fields. Fields are therefore set before raise(). The ladder's rows and the fight records
 * aren't kept, but go sorted to whoever asked.
 */
#include "game/arena/model_competition_room.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

#include <algorithm>
#include <cmath>

// The server tells how long something lasts, in milliseconds; here it ends with a whole second.
static double endOf(const Value& milliseconds) {
    // At a server time of 1000, 1500 milliseconds become 1.5, then 2 seconds, and so 1002. Zero or
    // less ends now.
    return model<ModelUser>().getServerTime() + std::ceil(std::max(0., milliseconds.number()) / 1000);
}

// Takes over what an answer tells; none tells everything.
void ModelCompetitionRoom::take(const Value& answer) {
    // The old value is the default, so an answer without the field changes nothing.
    mySelfRank = answer["location"].integer(mySelfRank);
    lastFights = answer["lastFights"].integer(lastFights);
    lastBuyFights = answer["lastBuyFights"].integer(lastBuyFights);
    // Times are told as what is left, so a missing one mustn't be read as 0: that would end the
    // wait at once.
    if (answer.has("lastFightTime")) fightsFrom = endOf(answer["lastFightTime"]);
    if (answer.has("coolTime")) coolsUntil = endOf(answer["coolTime"]);
    if (answer.has("cooling")) mustPay = answer["cooling"] == 1;
    // An empty list leaves the old opponents. Where an empty one is to count, as in getEnter_REQ()
    // and getListMatchs_REQ(), the list is cleared before the call.
    if (const Value told = answer["matchs"]; !told.empty()) {
        matches.clear();
        for (const Value& record : told.items()) matches.emplace_back(record);
    }
    showMark();
}

void ModelCompetitionRoom::getEnter_REQ() {
    send("12.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // Has to come before take(), whose showMark() does nothing until this is set.
        isEntered = true;
        luckyNumber = answer["luckyNumber"].integer(luckyNumber);
        matches.clear();
        take(answer);
        raise(ENTER_COMPETITIONROOM);
    });
}

void ModelCompetitionRoom::getListMatchs_REQ(Done done) {
    ask(
        "12.1", {},
        [this](const Value& answer) {
            matches.clear();
            take(answer);
            raise(UPDATE_MATCH_LIST);
        },
        std::move(done));
}

void ModelCompetitionRoom::showMark() {
    // Before the first answer both counts are 0, which would look like a day without fights left.
    if (isEntered) showRedPoint(MODULE_ARENA, getFightsLeft() > 0);
}

void ModelCompetitionRoom::resetShowExclamationMark() {
    if (!model<ModelUser>().isModuleOpen(MODULE_ARENA)) return;
    if (isEntered) return showMark();
    // The mark needs no step of its own here: the answer passes through take(), which shows it.
    byTheWay([this] { getEnter_REQ(); });
}

// --- Challenges

void ModelCompetitionRoom::getSettleFights_REQ(const Opponent& opponent, std::function<void()> refused) {
    // The rank is noted before sending, because take() overwrites it. Sent at 12 and answered with
    // 8, the record holds "before" 12 and "now" 8, which Duel::read() looks for.
    Value asker = Record{{"opponent", opponent.name}, {"before", mySelfRank}};
    requestFight({.service = "12.2",
                  .fields = Record{{"location", opponent.location}},
                  .cause = FIGHT_REASON_JINJICHANG,
                  .asker = asker,
                  .answered = lifetime().guard([this, asker, refused](const Value& answer) mutable {
                      if (!succeeded(answer)) return refused();
                      take(answer);
                      asker.set("now", mySelfRank);
                  }),
                  .lookAgain = [this] { catchUp(); }});
}

void ModelCompetitionRoom::getbuyFights_REQ(int count, Done done) {
    ask(
        "12.5", Record{{"count", count}},
        [this](const Value& answer) {
            take(answer);
            // Nobody has entered, but this news makes the main view redraw its numbers, the fights
            // left among them.
            raise(ENTER_COMPETITIONROOM);
        },
        std::move(done));
}

bool ModelCompetitionRoom::isCooling() const {
    // Both are needed: `mustPay` stays set when the time runs out, and at `coolsUntil` itself the
    // cooling is over.
    return mustPay && model<ModelUser>().getServerTime() < coolsUntil;
}

void ModelCompetitionRoom::clearCoolTime_REQ(Answered answered) {
    askFor("12.6", {}, [this, answered = std::move(answered)](const Value& answer) {
        if (succeeded(answer)) {
            // The state changes before `answered` is called, so the caller finds isCooling() false
            // already.
            coolsUntil = 0;
            raise(ENTER_COMPETITIONROOM);
        }
        answered(answer);
    });
}

// --- What was fought

void ModelCompetitionRoom::getListRankDetails_REQ(Told told) {
    send("12.3", {}, [told = std::move(told)](const Value& answer) {
        if (!succeeded(answer)) return;
        Value rows = answer["rankDetails"];
        std::ranges::stable_sort(rows.list(), {}, [](const Value& row) { return row["location"].number(); });
        told(rows);
    });
}

void ModelCompetitionRoom::getFightRecords_REQ(Told told) {
    send("12.4", {}, [told = std::move(told)](const Value& answer) {
        if (!succeeded(answer)) return;
        Value records = answer["records"];
        std::ranges::stable_sort(records.list(), std::greater(),
                                 [](const Value& record) { return record["ctime"].number(); });
        told(records);
    });
}

void ModelCompetitionRoom::fightPlayBack_REQ(const Value& reportId) {
    // The cause is that of a real challenge; `isReplay` is what makes Duel::read() pass over it.
    requestFight({.service = "9.0",
                  .fields = Record{{"reportId", reportId}},
                  .cause = FIGHT_REASON_JINJICHANG,
                  .isReplay = true});
}

// --- What the server tells by itself

void ModelCompetitionRoom::updateLocation(const Value& push) {
    if (!succeeded(push)) return;
    // Set before the news, since the ranking view reads the rank from here, not from the push.
    mySelfRank = push["current"].integer();
    raise(UPDATE_ARENA_LOCATION, push);
    // From there he meets others.
    if (isEntered) getEnter_REQ();
}

void ModelCompetitionRoom::updateBest(const Value& push) {
    // A failed push clears it, so that showDuelNews() has no best rank to show.
    dataHistoryBreach = succeeded(push) ? push : Value();
}
