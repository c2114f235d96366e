/*
 * Keeps the day's counts of fights left and bought, and sends the requests that change them.
 * Fights and purchases both end in changeCounts(), which tells the views and sets the red point.
 */
#include "game/trials/daily/model_daily.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

ModelDaily::ModelDaily() {
    listen(Event::NOTIFY_MODULE_OPEN, [this] { updateRed(); });
}

// The red points of all rooms follow by themselves.
void ModelDaily::sendOpenBoss() {
    askCounts({});
}

void ModelDaily::catchUp() {
    askCounts([this] { updateRed(); });
}

void ModelDaily::askCounts(std::function<void()> told) {
    send("17.1", {}, [this, told = std::move(told)](const Value& answer) {
        // After a failure `known` stays as it was, so a view opened later asks again if nothing
        // has been told yet.
        if (!succeeded(answer)) return;
        known = true;
        // A count that the answer lacks keeps its old value.
        lastCount = answer["lastCount"].integer(lastCount);
        buyCount = answer["buyCount"].integer(buyCount);
        raise(DAY_BOSS_INIT);
        if (told) told();
    });
}

void ModelDaily::sendDailyFight(int boss) {
    Value fight = Record{{"boss", boss}};
    // The same record is kept here, handed to the battle as its asker and captured for the answer,
    // which adds the extra.
    lastFight = fight;
    requestFight({.service = "17.2",
                  .fields = Record{{"bossKey", boss}},
                  .cause = FIGHT_REASON_RICHANGTIAOZHAN,
                  .asker = fight,
                  .dailyBoss = boss,
                  .answered = lifetime().guard([this, fight](const Value& answer) mutable {
                      if (!succeeded(answer)) return;
                      fight.set("extra", answer["extraSomething"].text());
                      changeCounts(answer["lastCount"].integer(lastCount),
                                   answer["buyCount"].integer(buyCount));
                  }),
                  .lookAgain = [this] { catchUp(); }});
}

void ModelDaily::sendDailyBuyCount() {
    // The answer to a purchase brings no counts, so they are reckoned here: 0 left and 2 bought
    // become 1 and 3.
    ask("17.3", Record{{"count", 1}}, [this](const Value&) { changeCounts(lastCount + 1, buyCount + 1); });
}

void ModelDaily::changeCounts(int left, int bought) {
    lastCount = left;
    buyCount = bought;
    // Raised after both counts are set, since listeners read them at once.
    raise(BUYDALICOUNHT_BACK);
    updateRed();
}

void ModelDaily::updateRed() {
    // While the module is closed the point is left alone; the constructor's listener makes up for
    // it on opening.
    if (home.get<ModelUser>().isModuleOpen(MODULE_DAILY)) showRedPoint(MODULE_DAILY, lastCount > 0);
}
