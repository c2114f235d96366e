#pragma once

#include "game/link/model.h"

// The daily challenge: how often the player can still fight today, and what he does there.
class ModelDaily : public Model {
public:
    // Raised when the counts of the day have been told, and when a fight or a purchase has changed them.
    static constexpr News DAY_BOSS_INIT{"DAY_BOSS_INIT"}, BUYDALICOUNHT_BACK{"BUYDALICOUNHT_BACK"};

    ModelDaily();

    // Asks how often: DAY_BOSS_INIT follows.
    void sendOpenBoss();
    // Whether the server has told.
    bool isKnown() const { return known; }
    int getLastCount() const { return lastCount; }
    int getBuyCount() const { return buyCount; }
    // The red point: he can still fight today.
    void updateRed();

    // Fights a boss, by his row. BUYDALICOUNHT_BACK follows.
    void sendDailyFight(int boss);
    void sendDailyBuyCount();
    bool isBuying() const { return isUnderWay("17.3", Record{{"count", 1}}); }
    // The fight that was asked for last, as battles know it: "boss", and in "extra" what his result has
    // brought on top, as soon as the server has said it.
    const Value& getLastFight() const { return lastFight; }

protected:
    void catchUp() override;

private:
    void askCounts(std::function<void()> told);
    void changeCounts(int left, int bought);

    bool known = false;
    int lastCount = 0, buyCount = 0;
    Value lastFight;
};
