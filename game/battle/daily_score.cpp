/*
 * Turns the running state of a fight into two lines of text, the score and the reward it has
 * reached. setDialyChallengeNPC picks the boss's rules first; the getters then read the fight anew
 * at each call.
 */
#include "game/battle/daily_score.h"

#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>

void DailyScore::setDialyChallengeNPC(int boss) {
    // Cleared first, so that a boss without a row leaves no rules of the last one behind.
    type = FIGHT_DTYPE_NONE;
    bands.clear();
    const Value row = TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, boss);
    if (row.isNothing()) return;
    type = static_cast<Type>(row["type"].integer());
    // The third part counts: "1:2:500" gives 500.
    baseReward = splitText(row["something"], ':')[2].number();
    const Value rows = TableMetaHelper::filterRows(DIC_DAILY_CHANGE_PRIZE, boss, "bossKey");
    bands.assign(rows.items().begin(), rows.items().end());
    std::ranges::sort(bands, {}, [](const Value& band) { return band["capacity"].number(); });
}

double DailyScore::getScore() const {
    if (type == FIGHT_DTYPE_ROUND) return fight.boutIndex;
    return type == FIGHT_DTYPE_DAMAGE ? std::abs(fight.curTotalDamage) : 0;
}

std::string DailyScore::getDtypeString() const {
    if (type == FIGHT_DTYPE_ROUND) return "回合:" + numberToString(getScore());
    return type == FIGHT_DTYPE_DAMAGE ? "伤害:" + numberToString(getScore()) : "";
}

std::string DailyScore::getDtypeRewardString() const {
    if (bands.empty()) return "";
    const double score = getScore();
    // With bands from 100, 200 and 300, a score of 250 finds 300 and takes the one before it, 200.
    // A score of exactly 200 has reached that band. At 50 the first band lends only its name, and
    // the amount is baseReward alone.
    auto next =
        std::ranges::find_if(bands, [score](const Value& band) { return band["capacity"].number() > score; });
    const bool isReached = next != bands.begin();
    const Value award = splitText((isReached ? next[-1] : bands[0])["something"], ':');
    const Value thing = ModelAwardType::getAward(award[0], award[1]);
    return thing["name"].text() + ":" + numberToString((isReached ? award[2].number() : 0) + baseReward);
}
