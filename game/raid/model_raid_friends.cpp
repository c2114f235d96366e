/*
 * Keeps the list of friends, sorted by need, and the strongholds of the one friend who is visited.
 * lookFriends_REQ chooses him and lookAgain_REQ fetches his valley by the key in `visited`;
 * helpSomething_REQ then works on the strongholds found there. helpCount is told by the server,
 * here or through setHelpCount, and goes up by one with each help that was agreed to.
 */
#include "game/raid/model_raid_friends.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/raid/model_sekkoku_attack.h"

#include <algorithm>
#include <tuple>

// The player's own valley tells how often he has helped.
void ModelRaidFriends::catchUp() {
    model<ModelSekkokuAttack>().reload();
    lookAgain_REQ();
}

void ModelRaidFriends::friendDetails_REQ(Done done) {
    if (!done) done = [](bool) {};
    send(
        "22.8", {},
        [this, done](const Value& answer) {
            if (!succeeded(answer)) return done(false);
            // Emptied after the check, so a refused request leaves the last list in place.
            friends.clear();
            for (const Value& record : answer["friends"].items()) friends.push_back(RaidFriend::read(record));
            // Smaller tuples come first, so numbers that should lead when large are negated. A
            // friend with onece 1 and twoce 1 gives -2 and precedes one with 1 and 0, who gives
            // -1. On a tie more `haves` lead, then those without a value in `away`, then the
            // higher level; friendKey makes the order definite.
            std::ranges::sort(friends, {}, [](const RaidFriend& one) {
                return std::tuple(-one.onece - one.twoce, -one.haves, one.person.away.has_value(),
                                  -one.person.level, one.friendKey);
            });
            helpCount = answer["helpCount"].integer(helpCount);
            raise(UPDATE_REDPOINT_FORFRIENDS,
                  Record{{"data", std::ranges::any_of(friends, &RaidFriend::needsHelp)}});
            done(true);
        },
        [done] { done(false); });
}

int ModelRaidFriends::getCanHelpingCount() const {
    // Stays at 0 when more helps are counted than the table allows: with a maximum of 5, 2 helps
    // leave 3, and 6 leave 0.
    return std::max(0, TableMetaHelper::getSystemByKey("CAPTURE_HELP_MAX").integer() - helpCount);
}

void ModelRaidFriends::lookFriends_REQ(int64_t friendKey, Done done) {
    visited = friendKey;
    // Emptied before the request goes out, so the strongholds of the friend visited before can't
    // pass for this one's while the answer is on its way.
    captures.clear();
    lookAgain_REQ(std::move(done));
}

void ModelRaidFriends::previewFriends_REQ(int64_t friendKey, Answered looked) {
    send("22.7", Record{{"friendKey", friendKey}}, std::move(looked));
}

void ModelRaidFriends::lookAgain_REQ(Done done) {
    if (!done) done = [](bool) {};
    // catchUp and the start of the game also come here, when perhaps nobody has been visited yet.
    if (visited == 0) return done(false);
    send(
        "22.7", Record{{"friendKey", visited}},
        [this, done, friendKey = visited](const Value& answer) {
            // The player may be with somebody else by now.
            const bool isTold = succeeded(answer) && friendKey == visited;
            if (isTold) {
                captures = Capture::readAll(answer["captures"], model<ModelUser>().getServerTime(), captures);
                raise(VALLEY_TOLD);
            }
            // False also for a good answer that came too late, as its valley was not taken over.
            done(isTold);
        },
        [done] { done(false); });
}

const Capture* ModelRaidFriends::getOtherCapturesByBassId(int id) const {
    return Capture::findIn(captures, id);
}

void ModelRaidFriends::helpSomething_REQ(int stronghold, std::function<void(RaidReply)> done) {
    const Capture* capture = getOtherCapturesByBassId(stronghold);
    // The request needs the captureKey, which is known from the loaded valley alone. Without a
    // record nothing is sent.
    if (!capture) return done(RaidReply::Refused);
    // The key is captured and not the pointer: `captures` may be read anew before the answer
    // arrives, and the pointer would then be dangling.
    askFor("22.4", Record{{"captureKey", capture->captureKey}},
           [=, this, captureKey = capture->captureKey](const Value& answer) {
               const RaidReply reply = raidReplyOf(answer, RaidResult::HELPED_ALREADY);
               // When somebody else was faster, the stronghold is out of trouble all the same, so
               // the record changes below, but the player hasn't used up one of his helps.
               if (reply == RaidReply::Agreed) helpCount++;
               if (reply == RaidReply::Agreed || reply == RaidReply::Late) takeHelp(captureKey, answer);
               done(reply);
           });
}

void ModelRaidFriends::takeHelp(int64_t captureKey, const Value& answer) {
    const auto helped = std::ranges::find(captures, captureKey, &Capture::captureKey);
    // The player may have gone to another friend since he asked, and then there is no record left
    // to change.
    if (helped == captures.end()) return;
    helped->negative = Capture::None;
    // The answer has the note's fields at its top level and is therefore read as a note itself.
    // Without an eventKey there is none to add.
    if (answer.has("eventKey")) helped->captureNotes.push_back(RaidNote::read(answer));
    raise(UPDATE_CAPTURN_HELPED, Record{{"data", helped->fatherKey}});
}
