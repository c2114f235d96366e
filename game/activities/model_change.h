#pragma once

#include "game/link/model.h"

#include <map>

// Things that the player exchanges for others, each a number of times: those of the activities' window and
// the sales of the carnival, which count by the ids of their rows.
class ModelChange : public Model {
public:
    // Raised when it has been told what is offered, and how often the player has had it.
    static constexpr News CHANGES_LISTED{"CHANGES_LISTED"};

    // Asks what is offered, and how often the player has had it.
    void reqChangeInfo();
    // The server has told it.
    bool isKnown() const { return !changeInfo.isNothing(); }
    // What is offered now: "convertKey", "fromSomething", "toSomething", "limitCount", "beginTime" and
    // "finishDays", the first one's days counting for all. Nothing when it is over, or all is used up.
    Value getChangeDatas() const;
    int getChangeCount(int64_t convertKey) const;
    // Exchanges once. While the same is under way it isn't sent twice.
    void change(int64_t convertKey, Done done = {});

private:
    void catchUp() override { reqChangeInfo(); }

    Value changeInfo;
    std::map<int64_t, int> changeCounts;
};
