// The model's part for friends: their valleys, how they are helped, and the red point that tells of them.
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

#include <algorithm>
#include <tuple>

// The server's word for a friend whom somebody else has helped.
static constexpr int ALREADY_HELPED = 400004;

void ModelSekkokuAttack::friendDetails_REQ(Done done) {
    if (!done) done = [](bool) {};
    send(
        "22.8", {},
        [this, done](const Value& answer) {
            if (!succeeded(answer)) return done(false);
            friends.clear();
            for (const Value& record : answer["friends"].items()) friends.push_back(RaidFriend::read(record));
            std::ranges::sort(friends, {}, [](const RaidFriend& one) {
                return std::tuple(-one.onece - one.twoce, -one.haves, one.person.away.has_value(),
                                  -one.person.level, one.friendKey);
            });
            helpCount = answer["helpCount"].integer();
            raise(UPDATE_REDPOINT_FORFRIENDS,
                  Record{{"data", std::ranges::any_of(friends, &RaidFriend::needsHelp)}});
            done(true);
        },
        [done] { done(false); });
}

int ModelSekkokuAttack::getCanHelpingCount() const {
    return std::max(0, TableMetaHelper::getSystemByKey("CAPTURE_HELP_MAX").integer() - helpCount);
}

void ModelSekkokuAttack::lookFriends_REQ(double friendKey, Done done) {
    visited = friendKey;
    friendsCaptures.clear();
    lookAgain_REQ(std::move(done));
}

void ModelSekkokuAttack::lookAgain_REQ(Done done) {
    if (!done) done = [](bool) {};
    if (visited == 0) return done(false);
    send(
        "22.7", Record{{"friendKey", visited}},
        [this, done, friendKey = visited](const Value& answer) {
            // The player may be with somebody else by now.
            const bool isTold = succeeded(answer) && friendKey == visited;
            if (isTold) {
                friendsCaptures = Capture::readAll(answer["captures"], model<ModelUser>().getServerTime());
                raise(VALLEY_TOLD);
            }
            done(isTold);
        },
        [done] { done(false); });
}

const Capture* ModelSekkokuAttack::getOtherCapturesByBassId(int id) const {
    return Capture::findIn(friendsCaptures, id);
}

void ModelSekkokuAttack::helpSomething_REQ(int stronghold, std::function<void(Help)> done) {
    const Capture* capture = getOtherCapturesByBassId(stronghold);
    if (!capture) return done(Help::Refused);
    askFor("22.4", Record{{"captureKey", capture->captureKey}},
           [=, this, captureKey = capture->captureKey](const Value& answer) {
               const bool isGiven = succeeded(answer), isLate = answer["message"] == ALREADY_HELPED;
               if (isGiven) helpCount++;
               if (isGiven || isLate) takeHelp(captureKey, answer);
               done(isGiven ? Help::Given : isLate ? Help::Late : Help::Refused);
           });
}

void ModelSekkokuAttack::takeHelp(double captureKey, const Value& answer) {
    const auto helped = std::ranges::find(friendsCaptures, captureKey, &Capture::captureKey);
    if (helped == friendsCaptures.end()) return;
    helped->negative = Capture::None;
    if (answer.has("eventKey")) helped->captureNotes.push_back(RaidNote::read(answer));
    tellCapture(UPDATE_CAPTURN_HELPED, helped->fatherKey);
}

// --- The red point

// Somebody could explore, a chest waits, or all that a defence can gather.
bool ModelSekkokuAttack::hasWork() const {
    return std::ranges::any_of(captures, [this](const Capture& capture) {
        return isMine(capture.fatherKey) &&
               (capture.heroKey == 0 || isShowFSRewardByFatherKey(capture.fatherKey));
    });
}

void ModelSekkokuAttack::initRedPoint(bool isAfterVisit) {
    if (!model<ModelUser>().isModuleOpen(MODULE_SEKKOKU)) return;
    search_REQ([=, this](bool isThere) {
        if (!isThere) return;
        if (hasWork()) return showRedPoint(MODULE_SEKKOKU, true);
        friendsNeed.reset();
        friendDetails_REQ([=, this](bool isTold) {
            if (!isTold) return;
            const bool isNeeded = std::ranges::any_of(friends, &RaidFriend::needsHelp);
            if (!isNeeded || !isAfterVisit) friendsNeed = isNeeded;
            showRedPoint(MODULE_SEKKOKU, isNeeded);
        });
    });
}

void ModelSekkokuAttack::resetRedPoint() {
    if (!friendsNeed || !isKnown || hasWork()) return initRedPoint();
    showRedPoint(MODULE_SEKKOKU, *std::exchange(friendsNeed, {}));
}
