/*
 * Keeps the companions at home as the server last told them, and decides whether the harem's red
 * point shows. An answer to 10.0 rebuilds the whole list in take, which also hands the absences to
 * ModelCapture; other answers and pushes change single companions in place. Because of that
 * rebuilding, pointers to a companion hold only until the next list, so callbacks carry her key
 * and look her up again. Guards are kept twice, as places in each companion's formations and as
 * one set of busy partners, and placeGuard keeps the two in step.
 */
#include "game/harem/model_harem.h"

#include "game/account/model_user.h"
#include "game/common/price.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/harem_rules.h"
#include "game/harem/model_capture.h"
#include "game/items/model_prop.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"

#include <algorithm>

// Evenings, guests' time and energy can change without any answer arriving, so the red point is
// also looked at regularly.
static constexpr double LOOK_EVERY = 30;
// Who is met first stands first.
static constexpr int FIRST_MET = 3;
// A partner who guards somebody, in the texts "partner:state".
static constexpr int GUARDING = 2;

ModelHarem::ModelHarem() {
    every(LOOK_EVERY, [this] { updateRed(); });
}

const Girl* ModelHarem::getGirl(int beautyKey) const {
    auto found = std::ranges::find(girls, beautyKey, &Girl::beautyKey);
    return found == girls.end() ? nullptr : &*found;
}

const Girl& ModelHarem::girlAt(int beautyKey) const {
    // One shared companion with default values, so the reference stays valid even when the key
    // isn't in the list.
    static const Girl STRANGER{};
    const Girl* girl = getGirl(beautyKey);
    return girl ? *girl : STRANGER;
}

Girl* ModelHarem::find(int beautyKey) {
    // The cast is sound because this method isn't const, so the list behind it isn't either.
    return const_cast<Girl*>(getGirl(beautyKey));
}

const Girl* ModelHarem::getTaskGirl() const {
    const Girl* last = nullptr;
    for (const Girl& girl : girls)
        if (girl.hasTask()) last = &girl;
    return last;
}

// --- The list

static Girl readGirl(const Value& record) {
    Girl girl{.beautyKey = record["beautyKey"].integer(),
              .id = record["id"].id(),
              .row = TableMetaHelper::getRow(DIC_HAREM, record["beautyKey"]),
              .unlockStatus = record["unlockStatus"].integer(),
              .intimateLv = record["intimateLv"].integer(),
              .intimate = record["intimate"].integer(),
              .eveningTime = record["makeloveTime"].number(),
              .taskKey = record["taskKey"].integer(),
              .taskValue = record["taskValue"].integer(),
              .taskComplete = record["taskComplete"].integer()};
    for (const Value& guard : record["formations"].items()) {
        const Value fields = splitText(guard, ':');
        // "17:2" puts partner 17 in place 2. Should a partner be named twice, the later entry
        // counts.
        girl.formations[fields[0].id()] = fields[1].integer();
    }
    return girl;
}

void ModelHarem::reqHaremData() {
    send("10.0", {}, [this](const Value& answer) {
        // A failed answer leaves the old list standing.
        if (succeeded(answer)) take(answer);
    });
}

void ModelHarem::take(const Value& answer) {
    // When the answer doesn't name the limit, the present one is kept.
    ticketLimits = answer["ticketLimits"].integer(ticketLimits);
    const Price price = Price::of(answer["ticketPrice"]);
    // A price of 0 counts only together with a currency; without one, no price was told.
    isGamePaid = ticketLimits > 0 && price.currency && price.amount == 0;
    // The old list is kept aside until the new one is built, since guards may have to be carried
    // over from it.
    const std::vector<Girl> before = std::exchange(girls, {});
    for (const Value& record : answer["beautys"].items()) {
        girls.push_back(readGirl(record));
        // A server may leave out who guards her.
        auto known = std::ranges::find(before, girls.back().beautyKey, &Girl::beautyKey);
        // Only a missing field carries the old guards over. A field that is there but empty means
        // that nobody guards her.
        if (!record.has("formations") && known != before.end()) girls.back().formations = known->formations;
    }
    std::ranges::stable_sort(girls, {}, [](const Girl& girl) {
        // false sorts before true, so key 3 leads whatever her status; the others follow by rising
        // unlockStatus, and equals keep the server's order.
        return std::pair(girl.beautyKey != FIRST_MET, girl.unlockStatus);
    });
    // Done after sorting, so that the default is whoever stands first. A choice made earlier
    // outlives each new list.
    if (!curGirlId && !girls.empty()) curGirlId = girls.front().beautyKey;
    guards.clear();
    // "17:2" marks partner 17 as busy, "17:1" doesn't.
    for (const Value& people : answer["peoples"].items())
        if (const Value fields = splitText(people, ':'); fields[1] == GUARDING) guards.insert(fields[0].id());
    isListed = true;
    // Handed over before the news, so that whoever redraws on it already finds who is away.
    home.get<ModelCapture>().takeLog(answer["secretlies"]);
    raise(REQHAREMDATABACK);
    raise(Event::SHOW_MAINSCENE_TASKUI);
    updateRed();
}

// --- Getting nearer

void ModelHarem::reqUnlockGril(int beautyKey, Done done) {
    ask(
        "10.6", Record{{"beautyKey", beautyKey}},
        [this, beautyKey](const Value&) {
            // She is looked up only now, as the list may have been replaced while the request was
            // open; the news goes out even if she is gone from it.
            if (Girl* girl = find(beautyKey)) girl->unlockStatus = Girl::UNLOCKED;
            raise(UNLOCKEDGIRL, Record{{"beautyKey", beautyKey}});
        },
        std::move(done));
}

void ModelHarem::reqAddIntymacy(int beautyKey, int item, int count, Done done) {
    // Each tap is a gift, also before the answer to the last.
    askEach("10.7", Record{{"targetKey", beautyKey}, {"baseOutfitId", item}, {"count", count}}, {}, done);
}

void ModelHarem::reqIntimateScene(int beautyKey, Evening done) {
    // Kept to recognise, after a failure, an evening that the server counted all the same.
    const double before = girlAt(beautyKey).eveningTime;
    ask(
        "10.1", Record{{"beautyKey", beautyKey}},
        [this, beautyKey, done](const Value& answer) {
            if (Girl* girl = find(beautyKey))
                girl->eveningTime = answer["makeloveTime"].number(girl->eveningTime);
            updateRed();
            done(splitText(answer["loveSomething"], ':')[2].text());
        },
        [this, beautyKey, before, done](bool hasSucceeded) {
            // A list loaded in the meantime may show a later evening than before, and then the
            // caller gets an empty text instead of nothing. If she has vanished, girlAt gives time
            // 0, which is never taken for a new evening.
            if (!hasSucceeded) done(girlAt(beautyKey).eveningTime > before ? Value("") : Value());
        });
}

void ModelHarem::updateLockGirlStatus(int beautyKey) {
    Girl* girl = find(beautyKey);
    // A late push mustn't turn an unlocked companion back into one who can merely be unlocked.
    if (!girl || girl->isUnlocked()) return;
    girl->unlockStatus = Girl::UNLOCKABLE;
    raise(GIRL_UNLOCKABLE);
}

void ModelHarem::updateIntimacyValue(const Value& push) {
    if (!succeeded(push)) return;
    if (Girl* girl = find(push["beautyKey"].integer())) {
        // Level and points are each kept when the push leaves them out. This is where the effect
        // of a gift from reqAddIntymacy arrives.
        girl->intimateLv = push["level"].integer(girl->intimateLv);
        girl->intimate = push["intimate"].integer(girl->intimate);
    }
    updateRed();
}

// --- The question game

void ModelHarem::reqProblemData(std::function<void(const std::optional<Questions>& questions)> begun) {
    // Looked up before asking, because the number of tickets may have changed by the time the
    // answer is here.
    const bool isBought = home.get<ModelProp>().getPropNum(HaremRules::ticket()) == 0;
    ask(
        "10.2", {},
        [this, isBought, begun](const Value& answer) {
            // Counted down locally; the next list brings the server's own number.
            if (isBought) ticketLimits--;
            Questions questions{.bribes = answer["bribes"].integer()};
            for (const Value& topic : answer["topics"].items()) questions.topics.push_back(topic.integer());
            // Stored before the caller is told, so that begun can clear it when it takes the game
            // up. Otherwise the questions stay here for later.
            waitingGame = questions;
            begun(questions);
            raise(PROBLEMDATABACK);
        },
        [begun](bool hasSucceeded) {
            if (!hasSucceeded) begun({});
        });
}

void ModelHarem::answerQuestion(int rights, int supers, Done done) {
    // What the next game costs has changed, and once more behind the cards.
    ask(
        "10.3", Record{{"rights", rights}, {"supers", supers}}, [this](const Value&) { reqHaremData(); },
        done);
}

void ModelHarem::reqTurnCard(int beautyKey, std::function<void(const Cards& cards)> drawn) {
    ask(
        "10.5", Record{{"beautyKey", beautyKey}},
        [this, drawn](const Value& answer) {
            // The reward may have changed what the list tells, so it is asked for again; the cards
            // don't wait for that.
            reqHaremData();
            Cards cards{.selected = answer["selected"].number()};
            for (const Value& times : answer["doubles"].items()) cards.doubles.push_back(times.number());
            drawn(cards);
        },
        [drawn](bool hasSucceeded) {
            // This gives an empty Cards, with no doubles and selected 0, whereas reqProblemData
            // reports failure with an empty optional.
            if (!hasSucceeded) drawn({});
        });
}

// --- Requests

void ModelHarem::reqHaremTask(int beautyKey, Done done) {
    auto taken = [this, beautyKey](const Value& answer) {
        if (Girl* girl = find(beautyKey)) {
            // Each part that the answer leaves out keeps its value.
            girl->taskKey = answer["taskKey"].integer(girl->taskKey);
            girl->taskValue = answer["taskValue"].integer(girl->taskValue);
            girl->taskComplete = answer["taskComplete"].integer(girl->taskComplete);
        }
        raise(Event::SHOW_MAINSCENE_TASKUI);
    };
    ask("10.18", Record{{"beautyKey", beautyKey}}, taken, done);
}

void ModelHarem::reqUpHaremTask(int beautyKey, Done done) {
    auto ended = [this, beautyKey](const Value&) {
        // Set before the news, so that listeners who look her up find the request already over.
        if (Girl* girl = find(beautyKey)) girl->taskComplete = Girl::NO_TASK;
        raise(HAREM_TASK_HIDE, Record{{"beautyKey", beautyKey}});
        raise(Event::SHOW_MAINSCENE_TASKUI);
    };
    ask("10.19", Record{{"beautyKey", beautyKey}}, ended, done);
}

bool ModelHarem::updateGirlTask(const Value& change) {
    Girl* girl = find(change["beautyKey"].integer());
    if (!girl) return false;
    // Taken before the change, so that the result is true only for the push that completes the
    // request. A further push for a request already fulfilled returns false.
    const bool wasFulfilled = girl->taskIsCom();
    girl->taskKey = change["taskKey"].integer(girl->taskKey);
    girl->taskValue = change["taskValue"].integer(girl->taskValue);
    raise(Event::SHOW_MAINSCENE_TASKUI);
    return girl->taskIsCom() && !wasFulfilled;
}

// --- Guards

bool ModelHarem::isFreeFor(int beautyKey, int64_t partner) const {
    const Girl* girl = getGirl(beautyKey);
    // A partner who already guards this companion counts as free for her, so he can be moved among
    // her places.
    return !guards.contains(partner) || (girl && girl->formations.contains(partner));
}

// Expects a partner for whom isFreeFor holds: only this companion's formations are changed, so a
// place he had with another would remain.
void ModelHarem::placeGuard(Girl& girl, int64_t partner, int position) {
    // Creates an entry with place 0 when he is new here, so 0 stands for having had no place.
    const int before = girl.formations[partner];
    auto other = std::ranges::find_if(girl.formations, [&](const auto& guard) {
        return guard.first != partner && guard.second == position;
    });
    // With 7 in place 1 and 9 in place 2, moving 7 to 2 puts 9 in 1. If 7 is new, 9 gets 0 and is
    // removed below. For position 0 nobody has to give way.
    if (position && other != girl.formations.end()) other->second = before;
    girl.formations[partner] = position;
    std::erase_if(girl.formations, [&](const auto& guard) {
        // Whoever ends with place 0 leaves both the formations and the set of busy partners, be it
        // the one moved or the one he displaced.
        if (!guard.second) guards.erase(guard.first);
        return !guard.second;
    });
    if (position) guards.insert(partner);
}

void ModelHarem::changeEmbattle_REQ(int beautyKey, int64_t partner, int position, Done done) {
    auto placed = [this, beautyKey, partner, position](const Value&) {
        // Nothing moves before the server has agreed, so a refusal needs no undoing.
        if (Girl* girl = find(beautyKey)) placeGuard(*girl, partner, position);
    };
    ask("10.13", Record{{"beautyKey", beautyKey}, {"peopleKey", partner}, {"position", position}}, placed,
        done);
}

// --- What waits

bool ModelHarem::isEveningOpen(const Girl& girl) const {
    // Her level must reach the row's loveLimit in either case; beyond that, one item in stock or a
    // free evening is enough.
    return girl.intimateLv >= girl.row["loveLimit"].integer() &&
           (home.get<ModelProp>().getPropNum(HaremRules::eveningItem()) > 0 ||
            HaremRules::isEveningFree(girl.eveningTime));
}

void ModelHarem::updateRed() {
    // Before the first list has come, an empty one would say nothing about what waits, so the
    // point is left alone.
    if (!isListed) return;
    const auto& capture = home.get<ModelCapture>();
    // Called with false as well, which is how the point goes out again once nothing waits.
    showRedPoint(MODULE_HAREM,
                 std::ranges::any_of(
                     girls, [this](const Girl& girl) { return girl.isUnlocked() && isEveningOpen(girl); }) ||
                     capture.checkJIliRed() || capture.checkIntimateSceneRed());
}
