/*
 * Holds the records of the strongholds in the player's valley and carries out what he does there:
 * attack, explore, claim and refresh. An answer changes `captures` first, then ModelRaidTeams
 * where partners move, and the closing news comes after both, so listeners find them in step.
 * `isKnown` turns true with the first valley that the server tells. A tick each second notices
 * explorers who are due back and defences that are full.
 */
#include "game/raid/model_sekkoku_attack.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/partners/model_role.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/red_point.h"

#include <algorithm>

// As the server numbers a stronghold that was won.
static constexpr int DEFENDED = 2;
// The server may see an explorer's return a little later: it is asked once more after so many seconds.
static constexpr double ASK_AGAIN = 10;

static double now() {
    return model<ModelUser>().getServerTime();
}

ModelSekkokuAttack::ModelSekkokuAttack() {
    every(1, [this] { tick(); });
    listen(home.get<ModelRole>(), ModelRole::LINE_UP_CHANGED, [this] { resetDefault22_0(); });
}

void ModelSekkokuAttack::catchUp() {
    reload();
}

void ModelSekkokuAttack::search_REQ(Done done) {
    // A request is needed just until the valley has been told once. After that `done` is called
    // before this method returns.
    if (!isKnown) return reload(std::move(done));
    if (done) done(true);
}

void ModelSekkokuAttack::reload(Done done) {
    if (!done) done = [](bool) {};
    send(
        "22.0", {},
        [this, done](const Value& answer) {
            if (succeeded(answer)) take(answer);
            // Reports whether the valley is known and not whether this answer was good: after a
            // refusal the one told earlier still serves.
            done(isKnown);
        },
        [done] { done(false); });
}

void ModelSekkokuAttack::take(const Value& answer) {
    isKnown = true;
    captures = Capture::readAll(answer["captures"], now(), captures);
    model<ModelRaidTeams>().take(answer["peoples"]);
    if (answer.has("helpCount")) model<ModelRaidFriends>().setHelpCount(answer["helpCount"].integer());
    raise(VALLEY_TOLD);
}

const Capture* ModelSekkokuAttack::getStrongHoldSocketDataById(int id) const {
    return Capture::findIn(captures, id);
}

// The record lies in this object's own vector and this method isn't const, so the cast is allowed.
// The pointer holds until `captures` grows, shrinks or is read anew, so callers look it up afresh
// when an answer arrives.
Capture* ModelSekkokuAttack::find(int id) {
    return const_cast<Capture*>(getStrongHoldSocketDataById(id));
}

// It is the player's now, with what the answer tells of it.
void ModelSekkokuAttack::keep(int stronghold, const Value& answer) {
    // The starting point for a stronghold that is new or was not the player's: owner and id,
    // nothing else. One that is his already starts from its own record instead.
    const Capture mine{.roleKey = model<ModelUser>().getId(), .fatherKey = stronghold};
    Capture* known = find(stronghold);
    if (!known) known = &captures.emplace_back(mine);
    *known = Capture::read(answer, now(), isMine(stronghold) ? *known : mine);
}

bool ModelSekkokuAttack::isMine(int id) const {
    const Capture* capture = getStrongHoldSocketDataById(id);
    return capture && capture->roleKey == model<ModelUser>().getId();
}

// The order of the checks decides. Say the player has level 30 and holds the stronghold before
// this one: at level 35 this one is LevelTooLow, at level 30 it is Attackable. One that he holds
// stays Held whatever its level, except the first of a row, where the level is checked earlier.
ModelSekkokuAttack::State ModelSekkokuAttack::getCaptureStateIndex(const Stronghold& stronghold) const {
    const bool isFirst = stronghold.beforeKey == 0,
               isTooHigh = stronghold.level > model<ModelUser>().getLevel();
    if (!isFirst && isMine(stronghold.id)) return State::Held;
    // Without any record of the one before, this wins over the level. If there is a record but it
    // isn't the player's, a level that is too low is told first.
    if (!isFirst && !getStrongHoldSocketDataById(stronghold.beforeKey)) return State::OutOfReach;
    if (isTooHigh) return State::LevelTooLow;
    if (isFirst) return isMine(stronghold.id) ? State::Held : State::Attackable;
    return isMine(stronghold.beforeKey) ? State::Attackable : State::OutOfReach;
}

ModelSekkokuAttack::Tap
ModelSekkokuAttack::getStrongHoldClickControlIndex(const Stronghold& stronghold) const {
    // Attack goes before the record: a stronghold that can be attacked opens the attack even when
    // something is known of it.
    if (getCaptureStateIndex(stronghold) == State::Attackable) return Tap::Attack;
    return getStrongHoldSocketDataById(stronghold.id) ? Tap::Rewards : Tap::Closed;
}

bool ModelSekkokuAttack::isShowFSRewardByFatherKey(int id) const {
    const Capture* capture = getStrongHoldSocketDataById(id);
    // Three things must meet: there is a record, the strongholds behind it don't all belong to the
    // player, and the time of its defence has run out.
    return capture && !isSafeCapture(id) && capture->endOccupyTime <= now();
}

// Explorers come back, and defences gather all that they can, while the player looks on.
void ModelSekkokuAttack::tick() {
    // The span reaches from just after the last tick up to and including now. While time runs
    // forward, a moment is thus met once, even if ticks are late: with ticks at 100 and 103, an
    // end at 102 or 103 counts now, and one at 100 has counted before.
    const double time = now(), before = std::exchange(tickedAt, time);
    auto hasCome = [=](double moment) { return moment > before && moment <= time; };
    bool isBack = false, isFull = false;
    for (const Capture& capture : captures) {
        // Asks when the explorer is due and once more ASK_AGAIN later: for an end at 500, that is
        // at 500 and 510. If the first reload has brought the chest, the second is skipped.
        isBack |= capture.isExplored && !capture.hasChest() &&
                  (hasCome(capture.endTimeXB) || hasCome(capture.endTimeXB + ASK_AGAIN));
        isFull |= hasCome(capture.endOccupyTime);
    }
    if (isFull) raise(UPDATE_CAPTURE_RED);
    if (isBack) {
        // The red point waits for the reload, as it would otherwise be reckoned from the old
        // records. That covers a full defence as well, so the other branch isn't needed then.
        byTheWay([this] { reload([](bool) { model<RaidRedPoint>().initRedPoint(); }); });
    } else if (isFull) {
        model<RaidRedPoint>().initRedPoint();
    }
}

bool ModelSekkokuAttack::hasWork() const {
    // There is work where nobody explores, which heroKey 0 stands for, or where the defence has
    // something to collect. Strongholds that aren't the player's don't count.
    return std::ranges::any_of(captures, [this](const Capture& capture) {
        return isMine(capture.fatherKey) &&
               (capture.heroKey == 0 || isShowFSRewardByFatherKey(capture.fatherKey));
    });
}

// --- What the player does

void ModelSekkokuAttack::tellCapture(News event, int stronghold) {
    raise(event, Record{{"data", stronghold}});
}

// It had been done before, and the answer brings the stronghold's record.
static bool isAlready(const Value& answer) {
    return answer["message"] == RaidResult::ALREADY && answer["fatherKey"].isYes();
}

static Value naming(int stronghold) {
    return Record{{"fatherKey", stronghold}};
}

void ModelSekkokuAttack::captureAttack_RQE(int stronghold, Done done) {
    if (!done) done = [](bool) {};
    requestFight({.service = "22.2",
                  .fields = Record{{"baseKey", stronghold}},
                  .cause = FIGHT_REASON_XUEGUGONGFA,
                  .asker = naming(stronghold),
                  .map = "fight_xuegu.jpg",
                  .answered =
                      [this, stronghold, done](const Value& answer) {
                          // A good answer with another fettle leaves the records and teams as they
                          // are, yet `done` still hears true.
                          if (succeeded(answer) && answer["fettle"] == DEFENDED)
                              takeVictory(stronghold, answer);
                          // Nobody fights for what the player holds already: he just didn't know.
                          const bool isHeld = isAlready(answer);
                          if (isHeld) takeHeld(stronghold, answer);
                          done(succeeded(answer) || isHeld);
                      },
                  .lookAgain = [this] { catchUp(); }});
}

void ModelSekkokuAttack::takeVictory(int stronghold, const Value& answer) {
    // With no valley loaded, this one record would look like the whole of it, so everything is
    // fetched instead, the new stronghold included.
    if (!isKnown) return reload();
    keep(stronghold, answer);
    model<ModelRaidTeams>().win(stronghold);
    tellCapture(SEKKOKU_ATTACKSUCC_NOTICE, stronghold);
}

// The team goes there all the same, but without a battle nobody has to wait for its end.
void ModelSekkokuAttack::takeHeld(int stronghold, const Value& answer) {
    keep(stronghold, answer);
    model<ModelRaidTeams>().win(stronghold);
    raise(VALLEY_TOLD);
}

void ModelSekkokuAttack::explore_REQ(int stronghold, int hours, int64_t heroKey, Done done) {
    askFor("22.3", Record{{"baseKey", stronghold}, {"hours", hours}, {"peopleKey", heroKey}},
           [=, this, done = std::move(done)](const Value& answer) {
               Capture* capture = find(stronghold);
               // Notes what was asked for first. takeExplorer comes after it and reads the
               // server's own values into the same record.
               if (succeeded(answer) && capture) capture->sendOut(heroKey, hours, now());
               const bool isOut = succeeded(answer) || isAlready(answer);
               // After a success the partner who was asked for is the fallback. After ALREADY it
               // is 0, since whoever explores there needn't be him.
               if (isOut)
                   takeExplorer(stronghold, answer["heroKey"].id(succeeded(answer) ? heroKey : 0), answer);
               if (done) done(isOut);
           });
}

void ModelSekkokuAttack::takeExplorer(int stronghold, int64_t heroKey, const Value& answer) {
    if (Capture* capture = find(stronghold)) capture->readExploring(answer);
    model<ModelRaidTeams>().explore(heroKey, stronghold);
    raise(SEKKOKU_XB_SUCC, naming(stronghold));
}

void ModelSekkokuAttack::receive_REQ(int stronghold, RaidIncome income, std::function<void(RaidReply)> done) {
    askFor("22.5", Record{{"baseKey", stronghold}, {"etype", static_cast<int>(income)}},
           [=, this, done = std::move(done)](const Value& answer) {
               const RaidReply reply = raidReplyOf(answer, RaidResult::CLAIMED_ALREADY);
               // Refused and late claims reach `done` but leave the record alone.
               if (reply == RaidReply::Agreed) takeClaim(stronghold, income);
               if (done) done(reply);
           });
}

void ModelSekkokuAttack::takeClaim(int stronghold, RaidIncome income) {
    if (Capture* capture = find(stronghold)) capture->claim(income, now());
    // Income from the defence bears on the mark for full defences, for which tick raises the same
    // news. Income from exploring doesn't.
    if (income == RaidIncome::Defence) raise(UPDATE_CAPTURE_RED);
    tellCapture(CAPTURE_TOLD, stronghold);
}

void ModelSekkokuAttack::refreshCapture_REQ(int stronghold, Done done) {
    if (!done) done = [](bool) {};
    send(
        "22.6", Record{{"baseKey", stronghold}},
        [=, this](const Value& answer) {
            // Looked up now and not before sending, because the stronghold may have fallen in the
            // meantime. Then `done` hears false and no news is raised.
            Capture* capture = find(stronghold);
            if (!capture || !succeeded(answer)) return done(false);
            capture->readNext(answer, now());
            capture->readNotes(answer["captureNotes"]);
            tellCapture(CAPTURE_TOLD, stronghold);
            done(true);
        },
        [done] { done(false); });
}

// --- What the server and others tell

void ModelSekkokuAttack::fallCapture(const Value& push) {
    if (!succeeded(push)) return;
    const int fallen = push["fatherKey"].integer();
    // The record goes before the partners and the news, so isMine already denies the stronghold
    // when listeners ask. The red point comes last and is reckoned from what is left.
    std::erase_if(captures, [=](const Capture& capture) { return capture.fatherKey == fallen; });
    model<ModelRaidTeams>().fall(fallen);
    raise(SEKKOKE_CAPTURE_NPCOCCUPATION, naming(fallen));
    model<RaidRedPoint>().initRedPoint();
}

void ModelSekkokuAttack::resetDefault22_0() {
    // A changed line-up matters here just while the valley is known but empty. Once there are
    // records, they are left as they are.
    if (isKnown && captures.empty()) reload();
}
