#pragma once

#include "game/link/model.h"
#include "game/raid/capture.h"
#include "game/raid/result_codes.h"

#include <vector>

// The player's friends in the snow valley: who calls for help, and the valley of the one whom he visits.
class ModelRaidFriends : public Model {
public:
    // Raised when the friends are known: "data" is whether one of them needs help.
    static constexpr News UPDATE_REDPOINT_FORFRIENDS{"UPDATE_REDPOINT_FORFRIENDS"};
    // Raised when the valley of the one visited has been told anew, and when he was helped at a stronghold,
    // its id as "data".
    static constexpr News VALLEY_TOLD{"VALLEY_TOLD"}, UPDATE_CAPTURN_HELPED{"UPDATE_CAPTURN_HELPED"};

    // Asks for them: UPDATE_REDPOINT_FORFRIENDS follows.
    void friendDetails_REQ(Done done = {});
    // Those who need help most come first.
    const std::vector<RaidFriend>& getFriends() const { return friends; }
    // How often the player may still help today.
    int getCanHelpingCount() const;
    // The server has told how often he did.
    void setHelpCount(int count) { helpCount = count; }

    // Asks for a friend's valley. Nobody's is known until it is there, nor after a refusal.
    void lookFriends_REQ(int64_t friendKey, Done done = {});
    // A mere glance at it, which leaves the valley that is visited as it was: `looked` hears the answer. Only
    // other screens glance.
    void previewFriends_REQ(int64_t friendKey, Answered looked);
    // Asks for that valley once more, when something there is due or may have changed.
    void lookAgain_REQ(Done done = {});
    // A stronghold of his; nullptr when he doesn't hold it.
    const Capture* getOtherCapturesByBassId(int id) const;
    // Helps him there, where somebody else may have been faster.
    void helpSomething_REQ(int stronghold, std::function<void(RaidReply reply)> done);

protected:
    void catchUp() override;

private:
    void takeHelp(int64_t captureKey, const Value& answer);

    // The friend whose valley is looked at, and what he holds.
    int64_t visited = 0;
    std::vector<Capture> captures;
    std::vector<RaidFriend> friends;
    int helpCount = 0;
};
