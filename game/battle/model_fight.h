#pragma once

#include "game/battle/fights.h"
#include "game/link/model.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// The state of the battle that is being played. It belongs to the session, as the battle does.
class ModelFight : public Model {
public:
    // From the moment a report is taken until the player is back.
    bool inFight = false;

    // --- What rooms set before they ask for a battle; requestFight does it for them

    // A picture of res/scene/. The background stays from battle to battle, where the cause has none of its
    // own.
    void updateMapPath(const std::string& name);
    const std::string& getMapPath() const { return mapPath; }
    void setCanSkip(bool on) { skippable = on; }
    // Whether anybody may skip this battle, with no need of VIP or ticket.
    bool canSkip() const;
    // What the fighters say, by the group of their lines.
    void updateStory(int group);
    // The next line if it is that side's turn to speak, or nothing. It is said once.
    Value getCurrentStory(Camp camp);

    // --- The battle

    // Begins with a report.
    void init(FightReport report);
    // The last battle's stays until the next.
    FightReport data;

    // Takes over an action before it is played.
    void begin(const Bout& bout, const FightAction& action, const FightAction* next);
    // Forgets whose turn it is.
    void clear();
    int boutIndex = 0;
    const FightAction *curAction = nullptr, *nextAction = nullptr;
    bool isPursuitNext() const { return nextAction && nextAction->isPursuit(); }

    // Books a change of hit points and gives what has really changed.
    double hurt(const Hit& hit);
    ByCamp<double> totalHPMax, curTotalHP;
    // What the right side has suffered, below 0 as damage is.
    double curTotalDamage = 0;
    // How much of its hit points a side has left, in percent.
    double getPercentCampTotalHP(Camp camp) const;

    // What this battle has brought the team: the last push 2.103 since it was asked for, with "exps" and
    // "change". Nothing when it brought none.
    Value expChangeData;

    // Who has struck with his element already, by number.
    std::set<int64_t> wxAttackHasDone;

    // The step of the speed button, 1 to 3. It stays from battle to battle.
    int fightSpeedStep = 1;

    // --- Buffs

    struct ShownBuff : Buff {
        // Its coming hasn't been shown yet.
        bool isNew = true;
        // It has gone, is shown once more, and then no longer.
        bool toClear = false, viewDone = false;
        // The effect's row: "icon", "quality", "details".
        Value dicData;
    };
    void updateBuffDatas(const std::vector<Buff>& added, const std::vector<Buff>& cleared);
    // What to show of a fighter's buffs when he comes (step 1) or a blow falls (step 2), by effect.
    std::vector<ShownBuff*> getBuffByTargetId(const Fighter& fighter, int step);
    // An effect's row among those of the arts, or else among the buffs of battle skills; and only there.
    static Value getEffectBaseData(int effect);
    static Value getBaseEffectData(int effect);

private:
    std::string mapPath;
    bool skippable = false;
    // What is left to say, the next line last.
    std::vector<Value> story;
    // By fighter and effect.
    std::map<std::pair<int64_t, int>, ShownBuff> buffs;
};
