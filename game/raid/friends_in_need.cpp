// The model's part for friends: their valleys, and how they are helped.
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/result_codes.h"

#include <algorithm>
#include <tuple>

// A good answer replaces the whole list and helpCount; a failed one leaves both as they were. An
// empty done is swapped for one that does nothing, because calling an empty std::function throws.
void ModelSekkokuAttack::friendDetails_REQ(Done done) {
    if (!done) done = [](bool) {};
    send(
        "22.8", {},
        [this, done](const Value& answer) {
            if (!succeeded(answer)) return done(false);
            friends.clear();
            for (const Value& record : answer["friends"].items()) friends.push_back(RaidFriend::read(record));
            // Tuples sort upwards, so the negated fields put high values first: a sum of onece and
            // twoce of 3 comes before 1. On a tie haves decides, then friends without an away
            // value come first, then the higher level. friendKey settles what is left, so the
            // order doesn't jump between answers.
            std::ranges::sort(friends, {}, [](const RaidFriend& one) {
                return std::tuple(-one.onece - one.twoce, -one.haves, one.person.away.has_value(),
                                  -one.person.level, one.friendKey);
            });
            helpCount = answer["helpCount"].integer();
            // Raised after list and count are in place, so that listeners who read the model find
            // the new state.
            raise(UPDATE_REDPOINT_FORFRIENDS,
                  Record{{"data", std::ranges::any_of(friends, &RaidFriend::needsHelp)}});
            done(true);
        },
        [done] { done(false); });
}

int ModelSekkokuAttack::getCanHelpingCount() const {
    // Never below zero: with a maximum of 10 and a helpCount of 12 the result is 0, not -2.
    return std::max(0, TableMetaHelper::getSystemByKey("CAPTURE_HELP_MAX").integer() - helpCount);
}

// The former friend's captures are dropped before the request, so they can't pass for the new
// friend's while the answer is under way.
void ModelSekkokuAttack::lookFriends_REQ(double friendKey, Done done) {
    visited = friendKey;
    friendsCaptures.clear();
    lookAgain_REQ(std::move(done));
}

void ModelSekkokuAttack::lookAgain_REQ(Done done) {
    if (!done) done = [](bool) {};
    // Zero means that nobody is being visited; nothing is sent then.
    if (visited == 0) return done(false);
    send(
        "22.7", Record{{"friendKey", visited}},
        [this, done, friendKey = visited](const Value& answer) {
            // The player may be with somebody else by now.
            const bool isTold = succeeded(answer) && friendKey == visited;
            // An answer for friend 5 that comes while 8 is visited changes nothing and raises no
            // news; its caller is told false.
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

// The key is copied for the answer because the list may be replaced in the meantime, which would
// leave the capture pointer dangling.
void ModelSekkokuAttack::helpSomething_REQ(int stronghold, std::function<void(Reply)> done) {
    const Capture* capture = getOtherCapturesByBassId(stronghold);
    if (!capture) return done(Reply::Refused);
    askFor("22.4", Record{{"captureKey", capture->captureKey}},
           [=, this, captureKey = capture->captureKey](const Value& answer) {
               const Reply reply = replyOf(answer, RaidResult::HELPED_ALREADY);
               if (reply == Reply::Agreed) helpCount++;
               // A late help clears the trouble here as well, but just an agreed one counts
               // against the player's helps.
               if (reply == Reply::Agreed || reply == Reply::Late) takeHelp(captureKey, answer);
               done(reply);
           });
}

void ModelSekkokuAttack::takeHelp(double captureKey, const Value& answer) {
    const auto helped = std::ranges::find(friendsCaptures, captureKey, &Capture::captureKey);
    // The player may have moved on to another valley, so the capture is searched for again and may
    // be missing.
    if (helped == friendsCaptures.end()) return;
    helped->negative = Capture::None;
    if (answer.has("eventKey")) helped->captureNotes.push_back(RaidNote::read(answer));
    tellCapture(UPDATE_CAPTURN_HELPED, helped->fatherKey);
}
