#pragma once

#include "game/link/model.h"

#include <optional>
#include <string>
#include <vector>

// A gift that the server keeps for the player until he takes it.
struct Gift {
    int64_t key = 0;
    std::string name, description;
    // When it was put there, in seconds of the server's clock.
    double time = 0;
    // As sumAwards gives them.
    Value awards;
};

// The gifts that wait for the player.
class ModelRewardHall : public Model {
public:
    // Raised when the list has come or changed.
    static constexpr News GET_REWARDHALL_GIFTS{"GET_REWARDHALL_GIFTS"};
    // Raised when the server has answered a claim: "data" is what it said, "sendData" what it was asked.
    static constexpr News BACK_RECEIVE_GIFTS{"BACK_RECEIVE_GIFTS"};

    // Asks for the list.
    void initDataForce();
    // Says whether gifts wait: the town shows the way to them only then.
    void judgeRedNoneForce();

    // The list for the window: GET_REWARDHALL_GIFTS follows, at once when it is there already.
    void giftCenter_REQ();
    const std::vector<Gift>& getGifts() const;

    // Takes a gift. Several may be under way, each once.
    void receiveGift_REQ(int64_t giftKey);
    bool isTaking(int64_t giftKey) const { return isUnderWay("19.4", Record{{"giftKey", giftKey}}); }

private:
    void catchUp() override { initDataForce(); }
    void list(std::function<void()> listed = {});
    void remove(int64_t giftKey);

    // Nothing before the server has told.
    std::optional<std::vector<Gift>> gifts;
};
