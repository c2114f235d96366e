#pragma once

#include "engine/motion/skeleton.h"
#include "game/harem/game/quiz.h"
#include "game/harem/model_harem.h"
#include "game/stage/base_view.h"

// A companion asks five questions, each with two answers. Every right one brings diamonds, and five of them a
// card that multiplies the reward. Takes her "beautyKey".
class HaremAskGame : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremAskGame";
    explicit HaremAskGame(Value config);

private:
    enum Phase { READY, CHOOSING, CHOSEN, BETWEEN, FINISHED };

    void showReady();
    void start();
    void begin(const ModelHarem::Questions& asked);
    void ask();
    void choose(int place);
    void bribe();
    void reveal();
    void countDown(int seconds, const std::string& before, const std::string& after,
                   std::function<void()> over);
    void showSweets();
    void showProgress();

    void finish();
    void leave();
    void end();
    void settle();
    void offerAgain(std::function<void()> ask);
    void turnCard();
    void showReward();

    const int beautyKey;
    Skeleton* girl;
    Phase phase = READY;
    Quiz quiz;
    // Above or below; 0 is none.
    int rightPlace = 0, chosenPlace = 0;
    bool isBribed = false;
    int sweets = 0;
    ActionHandle counting, settling;
};
