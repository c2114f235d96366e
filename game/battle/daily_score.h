#pragma once

#include "game/battle/model_fight.h"

// What a daily challenge counts while it is fought, damage or rounds, and which reward that has reached.
class DailyScore : public Model {
public:
    // The boss that is challenged, or 0.
    void setDialyChallengeNPC(int boss);
    // "伤害:1200" and "金币:800"
    std::string getDtypeString() const;
    std::string getDtypeRewardString() const;

private:
    enum Type { FIGHT_DTYPE_NONE, FIGHT_DTYPE_DAMAGE, FIGHT_DTYPE_ROUND };
    double getScore() const;

    const ModelFight& fight = home.get<ModelFight>();
    Type type = FIGHT_DTYPE_NONE;
    double baseReward = 0;
    // The reward from each score on, ascending.
    std::vector<Value> bands;
};
