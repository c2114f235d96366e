#pragma once

#include "game/stage/base_view.h"

struct Opponent;
class OpponentRow;

// The arena: where the player stands, five opponents to challenge, and the ways to everything else about the
// ladder.
class CompetitionRoomMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.CompetitionRoomMainView";
    // Opens it when its pictures are there.
    static void show();
    explicit CompetitionRoomMainView(Value config = {});

private:
    void refresh();
    void showOwn();
    void showCooling();
    void showFightsLeft();
    void challenge(const Opponent& opponent);
    void onFightEnd(const Value& end);
    void buyChallenge();
    void changeOpponents();
    void openShop();
    void setBusy(bool on);

    OpponentRow* row;
    bool isBusy = false;
};
