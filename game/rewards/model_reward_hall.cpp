/*
 * Keeps the player's waiting gifts in an optional list, so that "not told yet" differs from
 * "told". Command 19.3 fills it and a granted 19.4 takes one gift out. The windows and the red
 * point read it through getGifts, which gives an empty list in both cases.
 */
#include "game/rewards/model_reward_hall.h"

#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"

static std::vector<Gift> giftsOf(const Value& records) {
    std::vector<Gift> gifts;
    for (const Value& record : records.items())
        gifts.push_back({.key = record["giftKey"].id(),
                         .name = record["giftName"].text(),
                         .description = record["description"].text(),
                         .time = record["modifyTime"].number() / 1000,
                         .awards = sumAwards(record["something"])});
    return gifts;
}

void ModelRewardHall::list(std::function<void()> listed) {
    send("19.3", {}, [this, listed = std::move(listed)](const Value& answer) {
        if (!succeeded(answer)) return;
        gifts = giftsOf(answer["gifts"]);
        // Runs before the red point and the news, so that a list which the callback drops is
        // already gone when listeners read it.
        if (listed) listed();
        judgeRedNoneForce();
        raise(GET_REWARDHALL_GIFTS);
    });
}

// Where none waits, the window asks anew.
void ModelRewardHall::initDataForce() {
    list([this] {
        if (gifts->empty()) gifts.reset();
    });
}

void ModelRewardHall::giftCenter_REQ() {
    gifts ? raise(GET_REWARDHALL_GIFTS) : list();
}

const std::vector<Gift>& ModelRewardHall::getGifts() const {
    // Static, because the returned reference must outlive the call.
    static const std::vector<Gift> none;
    return gifts ? *gifts : none;
}

void ModelRewardHall::judgeRedNoneForce() {
    showRedPoint(MODULE_REWARD_HALL, !getGifts().empty());
}

void ModelRewardHall::receiveGift_REQ(int64_t giftKey) {
    const Value fields = Record{{"giftKey", giftKey}};
    askFor("19.4", fields, [this, giftKey, fields](const Value& answer) {
        // The gift goes before the news, so listeners draw the list without it. An answer of
        // nothing raises no news.
        if (succeeded(answer)) remove(giftKey);
        if (!answer.isNothing()) raise(BACK_RECEIVE_GIFTS, Record{{"data", answer}, {"sendData", fields}});
    });
}

void ModelRewardHall::remove(int64_t giftKey) {
    if (!gifts) return;
    std::erase_if(*gifts, [&](const Gift& gift) { return gift.key == giftKey; });
    if (!gifts->empty()) return;
    gifts.reset();
    initDataForce();
}
