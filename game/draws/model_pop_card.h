#pragma once

#include "game/common/price.h"
#include "game/link/model.h"

#include <vector>

// One card that a draw has turned up, as its table describes it.
struct DrawnCard {
    bool isPartner = false;
    // The partner or the item.
    int selectKey = 0;
    // How many of the item, or of a partner's shards. Not every kind of card says so.
    int selectCount = 0;
    bool showsCount = false;
    // The light around it.
    int cardLv = 0;
    // The player has that partner already, and gets his shards.
    bool isConverted = false;
};

// The card draws as the server counts them, and the requests that draw. It decides what comes, what it costs
// and what is free.
class ModelPopCard : public Model {
public:
    enum Kind { Supreme = 1, Normal = 2 };
    // Raised when counts, tickets or the free draw have changed.
    static constexpr News CHANGED{"CHANGED"};
    // Raised when a card has been drawn, or ten, and when none could be.
    static constexpr News ONEPOPCARDS{"ONEPOPCARDS"}, TENPOPCARDS{"TENPOPCARDS"},
        ENABLED_TRUE_BUTTON{"ENABLED_TRUE_BUTTON"};
    // Raised when the server is asked what has become of a draw: nobody need wait in the window for it.
    static constexpr News DRAW_LOST{"DRAW_LOST"};

    ModelPopCard();

    // CHANGED follows.
    void reqCardData(Done done = {});
    // The server has told how things stand.
    bool isKnown() const { return hasState; }
    // Draws once or ten times: ONEPOPCARDS, TENPOPCARDS or ENABLED_TRUE_BUTTON follows.
    void reqPopCardData(Kind kind, int count);
    // Counts the tickets anew, and says whether a draw waits that costs nothing.
    void updateTaskRed();

    // What a draw costs, by what the player draws: ten at once are cheaper.
    Price getPrice(Kind kind, int count) const;
    // Seconds until a supreme draw is free, by the clock.
    double getPopCardTime() const;
    // The moment of the server's clock when it is; 0 when the server has said that it is free now. Who draws
    // too early pays.
    double getFreeMoment() const { return freeMoment; }
    // How many draws there still are up to the next that is sure to bring something rare, which is every
    // tenth.
    int getDrawsLeft(Kind kind) const { return 10 - (kind == Supreme ? superNum : normalNum) % 10; }
    bool hasDrawn(Kind kind) const { return (kind == Supreme ? superNum : normalNum) > 0; }
    // The words for what the next sure draw of the supreme kind brings: 1 a partner of five stars.
    int getWordType() const;

    // No screen of ours shows an activity's draws; only others may. How many were made, which kind runs, or
    // 0, and what one costs and ten do in tenths of ten times that.
    int activityCount = 0, activityType = 0;
    const double sysActivityMoney, sysActivityScale;
    // What the server reckons with, for whoever wants to explain it: the thing that is a ticket, how long
    // after a free draw the next comes, in seconds, and where the round of sure draws begins, of how many.
    const int sysTicketsId;
    const double sysSuperCoolTime;
    const int cirStartNum, circulationLen;

    int tickets = 0;
    // What was drawn last: of which kind, how many, and what came.
    Kind popType = Normal;
    int count = 1;
    std::vector<DrawnCard> selectCards;

private:
    void takeState(const Value& answer);
    void catchUp() override { reqCardData(); }
    void findOut() override {
        raise(DRAW_LOST);
        catchUp();
    }

    int superNum = 0, normalNum = 0;
    double freeMoment = 0;
    bool hasState = false;
    // Prices of one draw, and what ten cost in tenths of ten times that.
    struct Rate {
        Price single;
        double scale;
    };
    const Rate normal, supreme;
};
