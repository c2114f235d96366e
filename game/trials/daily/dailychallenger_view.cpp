/*
 * Holds the screen of the daily challenge and the window that leads into a fight. The screen takes
 * its counts from ModelDaily and redraws them on its news, so neither a purchase nor a fight has
 * to touch the labels. The carousel is built when the counts are first shown, and the front boss's
 * number is all that passes to the second window. That window lists his prize bands and sends the
 * fight.
 */
#include "game/trials/daily/dailychallenger_view.h"

#include "engine/scene/rich_text.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "game/trials/daily/boss_carousel.h"
#include "game/trials/daily/model_daily.h"
#include "game/trials/questions.h"

#include <algorithm>

DailychallengerView::DailychallengerView(Value given) : BaseView(moduleName, std::move(given)) {
    for (const char* sheet : {"daily_challenger0", "mainScene0"}) loadSheet(sheet);
    loadLayout("daily_challenger");
    setHandle("btn_back", [this] { close(); });
    setHandle("btn_challenger", [this] {
        // Nothing opens before the carousel is there or while it turns, because then no boss is in
        // front.
        if (const auto* boss = bosses ? bosses->getFront() : nullptr) popup<DailychallengerExp>(boss->id);
    });
    setHandle("btn_add1", [] {
        askForDailyAttempt(model<ModelDaily>().getBuyCount(),
                           [] { model<ModelDaily>().sendDailyBuyCount(); });
    });
    // Asks about the same request that the purchase above sends, so the button rests until that
    // one is settled.
    restWhile({"btn_add1"}, model<ModelDaily>(), [] { return model<ModelDaily>().isBuying(); });
    setHandle("btn_add2", [] { goToModule(MODULE_PAY); });
    Widget& place = getWidget("labelPower");
    // Rich text, because the two halves of the label can differ in colour.
    stamina = place.add<RichText>(TextStyle{.size = 23, .outlineWidth = 2});
    stamina->setAnchor(0.5f, 0.5f);
    stamina->setPosition(place.getSize().width / 2, place.getSize().height / 2);
    listen({Event::NOTIFY_RESOURCE_UPDATE, Event::NOTIFY_TROOPS_LEVEL_UPDATE}, [this] { showResources(); });
    showResources();
    listen(model<ModelDaily>(), {ModelDaily::DAY_BOSS_INIT, ModelDaily::BUYDALICOUNHT_BACK},
           [this] { showCounts(); });
    // The listener above is in place before the question goes out; the answer raises DAY_BOSS_INIT
    // and so leads to showCounts().
    model<ModelDaily>().isKnown() ? showCounts() : model<ModelDaily>().sendOpenBoss();
}

void DailychallengerView::showCounts() {
    setText("Label_num", "剩余挑战次数：" + std::to_string(model<ModelDaily>().getLastCount()));
    // The cost is read from the first boss's row, whoever stands in front.
    setText("Label_24", "体力消耗：" + TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, 1)["takeres"].text());
    // This runs again after each fight or purchase, and the check keeps it from adding a second
    // carousel.
    if (!bosses) bosses = getWidget("containLayer").add<BossCarousel>(getWidget("containLayer").getSize());
}

// More stamina than comes by itself is green.
void DailychallengerView::showResources() {
    constexpr Color PALE{255, 254, 220}, PLENTY{0, 255, 0};
    const auto& user = model<ModelUser>();
    const double power = user.getRoleResource(RESOURCE_TI_LI), most = user.getPhysicalMax();
    stamina->clear();
    // Only a value above the maximum is green: 130/120 is, 120/120 isn't.
    stamina->addText(numberToString(power), power > most ? PLENTY : PALE);
    stamina->addText("/" + numberToString(most), PALE);
    setText("labelGold", numStringFormat(user.getRoleResource(RESOURCE_YOU_XI_BI)));
    setText("labelStone", numStringFormat(user.getRoleResource(RESOURCE_CHONG_ZHI_BI), SEVEN_DIGITS));
}

DailychallengerExp::DailychallengerExp(Value boss) : BaseView(moduleName, std::move(boss)) {
    constexpr int BY_ROUNDS = 2;
    loadSheet("daily_challenger0");
    loadLayout("challengeExp");
    // Any number other than 1 and 2 gets the title with zhenqi.
    const char* title = config == 1 ? "jinbi" : config == 2 ? "jingyandan" : "zhenqi";
    setPicture("Image_9", std::string("#daily_challenger/richang_biaotizi_") + title + "tiaozhan.png");
    if (TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, config)["type"] == BY_ROUNDS)
        setText("lab_num", "坚持回合");

    const Value rows = TableMetaHelper::filterRows(DIC_DAILY_CHANGE_PRIZE, config, "bossKey");
    std::vector<Value> bands(rows.items().begin(), rows.items().end());
    // Sorted as numbers; as text, 1000 would come before 200.
    std::ranges::sort(bands, {}, [](const Value& band) { return band["capacity"].number(); });
    fillList("sv", bands, [](Cell& cell, const Value& band) {
        cell.setText("capacity", band["capacity"]);
        cell.setText("extra", splitText(band["something"], ':')[2]);
    });
    if (!bands.empty()) {
        // The label names the reward of the lowest band for the whole list, so it fits only if a
        // boss's bands all give the same thing.
        const Value extra = splitText(bands[0]["something"], ':');
        setText("lab_prize", "额外" + ModelAwardType::getAward(extra[0], extra[1])["name"].text() + "奖励");
    }
    setHandle("btn_close", [this] { close(); });
    setHandle("btn_challenge", [this] {
        // The fight is sent before the window closes, while its config is surely still there.
        model<ModelDaily>().sendDailyFight(config.integer());
        close();
    });
}
