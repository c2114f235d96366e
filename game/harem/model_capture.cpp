/*
 * Keeps the player's side of challenges between homes: rivals to challenge, guests won, own
 * companions who are away, and the marks in one home. Server answers replace or amend these lists,
 * and news is raised afterwards so that views read them again. A challenge won against guards has
 * a second step: its follow-up waits in afterFight until the battle's FIGHT_END arrives. The log
 * of absences isn't requested here; it comes with ModelHarem's list through takeLog. Start times
 * are kept in milliseconds while the server clock is compared in seconds, so Stay converts between
 * them.
 */
#include "game/harem/model_capture.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/harem/harem_rules.h"
#include "game/harem/model_harem.h"
#include "game/session/def_modules.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>

// Energy from which checkJIliRed reports that a challenge is possible.
static constexpr double LEAST_ENERGY = 2;
static constexpr size_t MOST_MARKS = 3;
// How a challenge ends: won without a fight, won against guards, lost.
static constexpr int UNGUARDED = 1, DEFENDED = 2, DEFEATED = 3;
// The answer's "message" that reqTobeFight treats as a return, not as a failure.
static constexpr int IS_BACK_ALREADY = 111002;

double ModelCapture::Stay::getEnd() const {
    // With a detention of 60 minutes, a since of 1000500 ms becomes 1000 s and the end 4600 s.
    return std::floor(since / 1000) + HaremRules::detentionMinutes() * 60;
}

int ModelCapture::Stay::minutesLeft() const {
    return toMinutes(getEnd() - model<ModelUser>().getServerTime());
}

int ModelCapture::Stay::toMinutes(double seconds) {
    // 61 seconds give 2 minutes and 0 give 0; a time that has passed gives 0 or less, so callers
    // test for more than 0. The upper bound keeps a start slightly ahead of the server clock from
    // showing more than the full detention.
    return static_cast<int>(std::min<double>(HaremRules::detentionMinutes(), std::ceil(seconds / 60)));
}

ModelCapture::ModelCapture() {
    listen(Event::FIGHT_END, [this](const Value& end) {
        // Other battles and replays return before afterFight is touched, so a waiting follow-up
        // survives them.
        if (!(end["fightCause"] == FIGHT_REASON_HOUGONGDUOAI) || end["isReplay"].isYes()) return;
        // Emptied before the call, so that the follow-up may itself start a challenge and leave a
        // new one here. Any other endType drops it for good.
        const auto go = std::exchange(afterFight, {});
        if (go && end["endType"] == 1) go();
    });
}

// --- What the server tells

void ModelCapture::takeRivals(const Value& objects) {
    rivals.clear();
    for (const Value& record : objects.items())
        rivals.push_back({.playerName = record["playerName"].text(),
                          .playerCombat = record["playerCombat"].number(),
                          .playerLevel = record["playerLevel"].integer(),
                          .beautyKey = record["beautyKey"].id(),
                          .fatherKey = record["fatherKey"].integer(),
                          .enemys = record["enemys"].integer()});
}

void ModelCapture::takeCoolTime(const Value& answer) {
    if (answer.has("coolTime"))
        coolEnd = home.get<ModelUser>().getServerTime() + std::floor(answer["coolTime"].number() / 1000);
    if (answer.has("cooling")) isCooling = answer["cooling"].isYes();
}

void ModelCapture::takeLog(const Value& records) {
    log.clear();
    for (const Value& record : records.items())
        log.push_back({.secretlyKey = record["secretlyKey"].key(),
                       .fatherKey = record["fatherKey"].integer(),
                       .complyName = record["complyName"].text(),
                       .stay = {record["complyTime"].number()},
                       .rescueTime = record["rescueTime"].number()});
    // Stable, so absences that began at the same moment keep the server's order.
    // searchBeCaptureGirl relies on the oldest coming first.
    std::ranges::stable_sort(log, {}, [](const Absence& absence) { return absence.stay.since; });
}

const std::vector<ModelCapture::Guest>& ModelCapture::getGuests() {
    // Guests leave only when somebody asks, which is why this getter isn't const. Code that reads
    // the guests directly may still meet some whose time is over.
    std::erase_if(guests, [](const Guest& guest) { return guest.stay.minutesLeft() <= 0; });
    return guests;
}

void ModelCapture::reqCaptureData() {
    send("10.14", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // Copied before both lists are rebuilt, to tell below whether anything differs. The order
        // of the entries counts too.
        const auto before = std::pair(rivals, guests);
        takeRivals(answer["objects"]);
        takeCoolTime(answer);
        guests.clear();
        for (const Value& record : answer["secretlies"].items())
            guests.push_back({.beautyKey = record["beautyKey"].id(),
                              .fatherKey = record["fatherKey"].integer(),
                              .enemyName = record["enemyName"].text(),
                              .enemyLevel = record["enemyLevel"].integer(),
                              .stay = {record["complyTime"].number()},
                              .eveningTime = record["makeloveTime"].number()});
        // With equal lists only the wait can be new, so the lighter news goes out and views
        // needn't rebuild their lists.
        raise(std::pair(rivals, guests) == before ? HAREM_CD_BACK : CAPTURE_DATA_BACK);
        home.get<ModelHarem>().updateRed();
    });
}

void ModelCapture::reqUpdateCaptureData(Done done) {
    ask(
        "10.8", {},
        [this](const Value& answer) {
            // Only rivals and the wait are renewed here; the guests stay as they are.
            takeRivals(answer["objects"]);
            takeCoolTime(answer);
            raise(CAPTURE_DATA_BACK);
        },
        std::move(done));
}

void ModelCapture::reqClearCdTime(Done done) {
    ask(
        "10.17", {},
        [this](const Value& answer) {
            takeCoolTime(answer);
            raise(HAREM_CD_BACK);
        },
        std::move(done));
}

void ModelCapture::catchUp() {
    // That list also tells who of the player's own is away.
    home.get<ModelHarem>().reqHaremData();
    reqCaptureData();
    // 0 means that no home's marks have been asked for yet.
    if (signsOf) reqSignData(signsOf);
}

// --- Challenges

void ModelCapture::reqCaptureFight(const Rival& rival, Won won, Done done) {
    // What was to follow a battle that never came doesn't follow this one.
    afterFight = {};
    // Holds its own copy of the rival: the caller's may be an element of the very list that
    // takeRivals clears below.
    auto fought = [this, rival, won](const Value& answer) {
        const int result = answer["secretlyResult"].integer();
        // The guest is added before the news and the red point, since both lead to a look at the
        // guests.
        if (result != DEFEATED) win(rival, answer);
        takeRivals(answer["objects"]);
        raise(CAPTURE_DATA_BACK);
        home.get<ModelHarem>().updateRed();
        const Visit visit{rival.beautyKey, rival.fatherKey, rival.playerName};
        if (result == UNGUARDED) won(visit, false);
        // The battle has yet to be played, so the visit waits for the listener in the constructor.
        // A defeat leaves nothing to follow.
        if (result == DEFENDED) afterFight = [won, visit] { won(visit, true); };
    };
    ask("10.9", Record{{"beautyKey", rival.beautyKey}}, fought, std::move(done));
}

void ModelCapture::win(const Rival& rival, const Value& answer) {
    // eveningTime stays 0, which makes checkIntimateSceneRed count her as not yet visited.
    guests.push_back({.beautyKey = rival.beautyKey,
                      .fatherKey = rival.fatherKey,
                      .enemyName = rival.playerName,
                      .enemyLevel = rival.playerLevel,
                      .stay = {answer["complyTime"].number()}});
}

void ModelCapture::reqOtherHaremIntimateScene(int64_t beautyKey,
                                              std::function<void(const Value& stamina)> done) {
    // Remembered for the case that the request fails: only an evening that appears after this
    // moment can be its result.
    const bool hadBefore = hadEvening(beautyKey);
    ask(
        "10.10", Record{{"beautyKey", beautyKey}},
        [this, beautyKey, done](const Value& answer) {
            for (Guest& guest : guests)
                if (guest.beautyKey == beautyKey)
                    guest.eveningTime =
                        answer["makeloveTime"].number(home.get<ModelUser>().getServerMilliseconds());
            home.get<ModelHarem>().updateRed();
            // The third part is the stamina: "a:b:50" gives "50".
            done(splitText(answer["loveSomething"], ':')[2].text());
        },
        [this, beautyKey, hadBefore, done](bool hasSucceeded) {
            // The guests may have been loaded anew while the request was open. If they now show an
            // evening today that wasn't there before, it did take place, and the caller gets an
            // empty text instead of nothing.
            if (!hasSucceeded) done(!hadBefore && hadEvening(beautyKey) ? Value("") : Value());
        });
}

bool ModelCapture::hadEvening(int64_t beautyKey) const {
    return std::ranges::any_of(guests, [&](const Guest& guest) {
        return guest.beautyKey == beautyKey && !HaremRules::isFirstToday(guest.eveningTime);
    });
}

// --- The player's own, when they are away

const ModelCapture::Absence* ModelCapture::searchBeCaptureGirl(int fatherKey) const {
    const Absence* latest = nullptr;
    for (const Absence& absence : log)
        if (absence.fatherKey == fatherKey && absence.rescueTime < absence.stay.since &&
            absence.stay.minutesLeft() > 0 &&
            (!latest || absence.stay.minutesLeft() < latest->stay.minutesLeft()))
            latest = &absence;
    return latest;
}

void ModelCapture::release(const std::string& secretlyKey, double rescueTime) {
    // Searched by key, because the log may have been replaced since the request was sent.
    for (Absence& absence : log)
        if (absence.secretlyKey == secretlyKey) absence.rescueTime = rescueTime;
    raise(CAPTURE_TOBEFIGHT_BACK);
}

void ModelCapture::reqTobeFight(const Absence& absence, Done done) {
    // A visit left over from an earlier challenge mustn't open after this battle.
    afterFight = {};
    askFor("10.12", Record{{"secretlyKey", absence.secretlyKey}},
           [this, key = absence.secretlyKey, done = std::move(done)](const Value& answer) {
               if (answer["message"] == IS_BACK_ALREADY)
                   release(key, home.get<ModelUser>().getServerMilliseconds());
               else if (succeeded(answer) && answer["rescueTime"].number() > 0)
                   release(key, answer["rescueTime"].number());
               if (done) done(succeeded(answer));
           });
}

// --- Marks

void ModelCapture::reqSignData(int64_t beautyKey) {
    // Another home's marks go at once, so they are never shown as this one's. Asking again for the
    // same home keeps them until the answer.
    if (std::exchange(signsOf, beautyKey) != beautyKey) signs.clear();
    send("10.16", Record{{"beautyKey", beautyKey}}, [this, beautyKey](const Value& answer) {
        // An answer that comes after the player has turned to another home is dropped.
        if (!succeeded(answer) || signsOf != beautyKey) return;
        std::vector<Mark> now;
        for (const Value& record : answer["marks"].items())
            now.push_back({.noteKey = record["noteKey"].key(),
                           .markTime = record["markTime"].number(),
                           .markType = record["markType"].integer(),
                           .markName = record["markName"].text()});
        // The exchange stores the new marks and hands back the old ones, so equal lists raise
        // nothing.
        if (std::exchange(signs, now) != now) raise(CAPTURE_SIGN_BACK);
    });
}

void ModelCapture::reqCaptureSignFight(int64_t beautyKey, int markType) {
    ask("10.11", Record{{"beautyKey", beautyKey}, {"markType", markType}},
        [this, beautyKey](const Value& answer) {
            if (signsOf != beautyKey) return;
            const Mark mark{.markTime = answer["markTime"].number(),
                            .markType = answer["markType"].integer(),
                            .markName = home.get<ModelUser>().getName()};
            // With three marks the first is overwritten in place: A, B, C and a new D become D, B,
            // C. The new mark has no noteKey until reqSignData reads the list again.
            if (signs.size() < MOST_MARKS)
                signs.push_back(mark);
            else
                signs.front() = mark;
            raise(CAPTURE_SIGN_BACK);
        });
}

void ModelCapture::clearSignData(const std::string& noteKey) {
    ask("10.15", Record{{"noteKey", noteKey}}, [this, noteKey](const Value&) {
        std::erase_if(signs, [&](const Mark& mark) { return mark.noteKey == noteKey; });
        raise(CAPTURE_SIGN_BACK);
    });
}

// --- What waits

bool ModelCapture::checkJIliRed() const {
    const auto& user = home.get<ModelUser>();
    return user.isModuleOpen(MODULE_CATPURE) && user.getRoleResource(RESOURCE_JING_LI) >= LEAST_ENERGY;
}

bool ModelCapture::checkIntimateSceneRed() const {
    return std::ranges::any_of(
        guests, [](const Guest& guest) { return !guest.eveningTime && guest.stay.minutesLeft() > 0; });
}
