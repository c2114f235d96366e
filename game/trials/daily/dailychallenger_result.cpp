/*
 * Shows the reward of a daily fight as a base count, an extra and their sum. The base comes from
 * the boss's row, the extra from the fight itself or, if that doesn't name one, from the report's
 * total.
 */
#include "game/trials/daily/dailychallenger_result.h"

#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/text/texts.h"
#include "game/trials/daily/model_daily.h"

DailychallengerResult::DailychallengerResult(const FightReport& report) : BaseView(moduleName) {
    constexpr int BY_ROUNDS = 2;
    loadSheet("daily_challenger0");
    loadLayout("challengeResult");
    // The battle may have come although the answer to its request was lost: then it says itself what it has
    // brought in all.
    const Value& fight = report.asker.isNothing() ? model<ModelDaily>().getLastFight() : report.asker;
    const Value boss = TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, fight["boss"]),
                base = splitText(boss["something"], ':');
    // The report counts everything, so the base is taken off: 1300 in all with a base of 1000
    // leaves 300. If the report has no count, the base stands in for it and the extra is 0.
    const double count = base[2].number(),
                 extra = fight.has("extra") ? splitText(fight["extra"], ':')[2].number()
                                            : splitText(report.something, ':')[2].number(count) - count;

    auto thing = std::make_shared<PropItem>(ModelAwardType::getAward(base[0], base[1]));
    // Taken before `thing` is moved into the layout, as the pointer is empty afterwards.
    const Value row = thing->config;
    getWidget("baseAward").addChild(std::move(thing));
    setText("baseCount", "x" + numberToString(count));
    setVisible("extraAward", extra > 0);
    setText("extraCount", "x" + numberToString(extra));
    setText("awardNum", row["name"].text() + "x" + numberToString(count + extra));
    getWidget("awardNum").setColor(ItemQuality::getQualityColor(row["quality"]));
    if (boss["type"] == BY_ROUNDS) setText("Lab_desc", "合理搭配伙伴阵容，坚持的回合数越多，奖励越丰厚哦！");
    Widget& light = getWidget("Img_bg");
    light.setScale(0.5f);
    // The light grows a little beyond its full size and settles there, while the second action
    // keeps turning it.
    light.run(sequence(delay(0.1), eased(ease::backOut(), scaleTo(1, 1))));
    light.run(forever(rotateBy(36, 3600)));
    setHandle("layer", [this] { close(); });
}
