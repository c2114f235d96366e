#pragma once

#include "game/lineup/model_embattle.h"
#include "game/link/model.h"
#include "game/trials/family/family_run.h"

#include <optional>
#include <vector>

// The player's way through the hidden families: his partners with their wounds, whom he fights next, and what
// he can buy there.
class ModelHiddenFamily : public Model {
public:
    // There is something new.
    static constexpr News RUN_CHANGED{"RUN_CHANGED"};
    // From the challenge, or the battle's beginning, until its rewards have been shown: what it has changed
    // isn't told before.
    bool isFighting() const { return fighting; }
    void setFighting(bool on);

    void getDetails_REQ();
    // Nothing before the server has told of it.
    const FamilyRun* getRun() const { return run ? &*run : nullptr; }
    // The partner of that row, as the last fight has left him.
    const FamilyMember* getPartner(int baseId) const;
    // All who may take part have fallen.
    bool isLost() const;

    // The last family of which the player has ever beaten every host; 0 for none.
    int getThroughedMaxDifficulty() const;
    // Those of them whose chest he hasn't bought yet.
    std::vector<int> getChests() const;
    // The last family that he has ever come to.
    int getFurthestFamily() const;

    // The team for the next fight.
    SpecialLineUp getLineUp();
    void resetRun_REQ(Done done = {});
    void chooseBonus_REQ(const Property& bonus, Done done);
    void buySomething_REQ(int family, Done done);

protected:
    void catchUp() override { getDetails_REQ(); }

private:
    void take(const Value& answer);
    std::vector<LineUpMember> getMembers() const;
    void changeEmbattle_REQ(int64_t sequence, int position, std::function<void(bool)> answered);
    void placePartner(int64_t sequence, int position);
    void fight(Done done);

    std::optional<FamilyRun> run;
    // The furthest host that was ever beaten.
    int history = 0;
    std::vector<int> buys;
    bool fighting = false;
    // The line-up that is open hears of what is new.
    std::function<void(std::vector<LineUpMember>)> showMembers;
};
