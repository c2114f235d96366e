#pragma once

#include "game/lineup/model_embattle.h"
#include "game/link/model.h"

#include <string>
#include <vector>

// One of the hero trials.
struct HeroTrial {
    int id = 0;
    // The difficulty that comes next, or the highest when all are beaten; and the last one that is beaten.
    int level = 1, beaten = 0;
    int fights = 0;
    // Whether the server has opened it; see ModelHeroTrial::isOpen.
    bool isReleased = false;
    // Its row: name, rules, and how often it can be fought a day.
    Value row;

    void setLevel(int reached);
    int getFightsLeft() const { return row["limits"].integer() - fights; }
};

// The hero trials: how far the player has come in each, and the team that he puts together for it.
class ModelHeroTrial : public Model {
public:
    // Raised when the trials have been told, and when a fight has been agreed to.
    static constexpr News HERO_TRIAL_INIT{"HERO_TRIAL_INIT"}, HERO_TRIAL_FIGHT{"HERO_TRIAL_FIGHT"};

    // Asks for them: HERO_TRIAL_INIT follows.
    void reqGetBaseInfo();
    // The same for a screen that opens: only when there are none, or the team has a new level or a day has
    // begun since it last asked.
    void getBaseInfo_REQ();
    // By their numbers; none before the server has told of them.
    const std::vector<HeroTrial>& getTrials() const { return trials; }
    const HeroTrial* getTrial(int id) const;
    // Whether the player may fight there, by his level and by what the server says.
    bool isOpen(const HeroTrial& trial) const;
    // The red point: in one of them he can still fight today.
    void updateTipData();

    static int getDifficultyMax(int trial);
    static Value getDifficultyData(int trial, int difficulty);

    // The team for a fight at that difficulty. HERO_TRIAL_FIGHT follows when the server has agreed to it.
    SpecialLineUp getLineUp(int trial, int difficulty);

protected:
    // Only the team's changes go unanswered: where does everybody stand now?
    void catchUp() override { askTeam(); }

private:
    void getCharacter_REQ(int trial, const std::function<void(std::vector<LineUpMember>)>& take);
    void fight(int trial, int difficulty, Done done);

    std::vector<HeroTrial> trials;
    int refreshLevel = 0;
    double refreshTime = 0;
    // Asks for the team that is being put together.
    std::function<void()> askTeam;
};
