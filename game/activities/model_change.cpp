/*
 * Holds the offers from 20.8 and how often each key has been exchanged. A successful exchange is
 * counted here at once, without asking for the list again.
 */
#include "game/activities/model_change.h"

#include "game/activities/activity.h"
#include "game/text/texts.h"

#include <algorithm>

void ModelChange::reqChangeInfo() {
    send("20.8", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        changeInfo = answer["converts"];
        // An answer without counts leaves the old ones standing; one that has them replaces them
        // all, so keys it doesn't name fall back to 0.
        if (!answer["counts"].isNothing()) changeCounts.clear();
        for (const Value& count : answer["counts"].items()) {
            const Value fields = splitText(count, ':');
            changeCounts[fields[0].id()] = fields[1].integer();
        }
        raise(CHANGES_LISTED);
    });
}

Value ModelChange::getChangeDatas() const {
    const Value first = changeInfo[0];
    // One offer with something left, such as 2 of 3 used, keeps the whole list, used-up offers
    // included.
    const bool isLeft = std::ranges::any_of(changeInfo.items(), [this](const Value& offer) {
        return getChangeCount(offer["convertKey"].id()) < offer["limitCount"].integer();
    });
    return isLeft && dayOfActivity(first["beginTime"]) <= first["finishDays"].number() ? changeInfo : Value();
}

int ModelChange::getChangeCount(int64_t convertKey) const {
    auto found = changeCounts.find(convertKey);
    return found == changeCounts.end() ? 0 : found->second;
}

void ModelChange::change(int64_t convertKey, Done done) {
    ask(
        "20.9", Record{{"convertKey", convertKey}, {"count", 1}},
        [this, convertKey](const Value&) { changeCounts[convertKey]++; }, std::move(done));
}
