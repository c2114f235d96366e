#pragma once

#include "game/common/tabs.h"
#include "game/rankings/model_rank.h"
#include "game/stage/base_view.h"

// The server's boards, one a tab: the first three of each, everybody on it, and where the player stands. A
// tap on somebody shows his line-up.
class RankMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.rank.RankMainView";
    // Opens it when its pictures are there.
    static void show();
    explicit RankMainView(Value config = {});

private:
    void showBoard();
    void showOwn();
    void lookAt(const RankRow& player);

    Tabs tabs;
    // The chosen board hasn't been on show yet.
    bool isNew = false;
    bool isLooking = false;
    int64_t lookedAt = 0;
};
