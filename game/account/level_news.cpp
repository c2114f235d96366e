/*
 * Holds the celebration of a new level back while the screen that earned it is still open.
 * announce celebrates at once or puts the push in waiting, which SHOW_LEVEL_UP or the end of a
 * fight empties again. Taking the push clears it, so it isn't celebrated twice.
 */
#include "game/account/level_news.h"

#include "game/account/levelup_view.h"
#include "game/stage/loading_view.h"
#include "game/start/app.h"

#include <algorithm>

// What brings a level while its own result is still on the screen, as the push names it ("changeType").
static constexpr int SHOWN_LATER[] = {1013, 1014, 1015, 1020, 1026, 1028, 1030, 1033};
// Its screen says itself when the news may follow.
static constexpr int NOT_AFTER_FIGHT = 1013;
static constexpr double PAUSE = 0.2;

LevelNews::LevelNews() {
    listen(Event::SHOW_LEVEL_UP, [this] { showWaiting(); });
    listen(Event::FIGHT_END, [this](const Value& end) { after(PAUSE, [this, end] { onFightEnd(end); }); });
}

void LevelNews::onFightEnd(const Value& end) {
    auto closed = lifetime().guard([this] { after(PAUSE, [this] { showAfterFight(); }); });
    const bool isShowing =
        app().rooms.offered<AfterFight>([&](const AfterFight& room) { return room.show(end, closed); });
    // With no window open, closed would not be called, so the news follows directly.
    if (!isShowing) showAfterFight();
}

void LevelNews::showAfterFight() {
    if (std::exchange(showsAfterFight, false)) showWaiting();
}

static void celebrate(const Value& push) {
    afterLoading([push] { createWithMask<LevelupView>(push, {.opacity = 200, .popup = true}); });
}

void LevelNews::announce(const Value& push) {
    const int cause = push["changeType"].integer();
    // Cause 1013 leaves this false: the end of the fight passes over the news, which then waits
    // for SHOW_LEVEL_UP.
    showsAfterFight = cause != NOT_AFTER_FIGHT;
    if (std::ranges::find(SHOWN_LATER, cause) != std::end(SHOWN_LATER))
        waiting = push;
    else
        celebrate(push);
}

void LevelNews::showWaiting() {
    if (const Value push = std::exchange(waiting, {}); !push.isNothing()) celebrate(push);
}
