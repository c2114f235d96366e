#pragma once

#include "game/lineup/embattle_role.h"
#include "game/link/model.h"
#include "game/partners/line_up_moves.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// A line-up apart from the player's own: who fights a trial, who defends a girl of the harem. The room that
// it belongs to hands this over to SpecialEmbattleView::show().
struct SpecialLineUp {
    // Who could stand in it, and where he stands now. Handed to `take` at once, or when the server has
    // answered. Those whom the player has get their quality by themselves.
    std::function<void(std::function<void(std::vector<LineUpMember>)> take)> candidates{};
    // Tells the server of somebody's new place, 0 beside the board; who stood there gets his old one.
    // `answered` has to hear whether the server agreed, also when it says nothing.
    std::function<void(int64_t id, int place, std::function<void(bool agreed)> answered)> change{};
    // What the team is put together for. Without it there is no button to begin. `answered` has to hear
    // whether the server agreed, also when it says nothing.
    std::function<void(std::function<void(bool agreed)> answered)> fight{};
    // Who may take part, in words.
    std::string tips{};
    // What the player hears when a free place can't take one more; without it, such a place doesn't light up.
    // And when nobody would fight.
    std::string whenFull{}, whenEmpty = "当前无伙伴上阵!";
};

// The one such line-up that is being arranged. A change shows at once, and is taken back when the server
// refuses it or says nothing.
class ModelEmbattle : public Model {
public:
    // Raised when those who can join have come, and when the server has answered a change: the partner as
    // "heroKey", whether it was a "success", and in "needCheckJBan" whether he has just joined.
    static constexpr News HERO_TRIAL_EMBATTLE_READY{"HERO_TRIAL_EMBATTLE_READY"},
        HERO_TRIAL_EMBATTLE_RESULT{"HERO_TRIAL_EMBATTLE_RESULT"};
    // Raised for each partner, by his "baseId", who has just come into a bond; "trigger" for whoever joined.
    static constexpr News JIBAN_VALID_CHARACTER_IN_EMBATTLE{"JIBAN_VALID_CHARACTER_IN_EMBATTLE"};

    // Begins with another one. What the server still says of the last one is passed over.
    void initBaseInfo(SpecialLineUp lineUp);
    // Asks once more who could stand in it: HERO_TRIAL_EMBATTLE_READY follows when somebody has changed.
    void lookAgain();
    // HERO_TRIAL_EMBATTLE_RESULT follows.
    void changeEmbattle(int64_t id, int place);
    // Begins the fight.
    void embattleEnd(Done answered) { team->lineUp.fight(std::move(answered)); }

    // Those who stand there, by their places, then the others, the best first. Where wounds stay, the best
    // come first among both, and the fallen last.
    // HERO_TRIAL_EMBATTLE_READY follows when they have come.
    const std::vector<LineUpMember>& listCharacters() const { return team->members; }
    int numEmbattleCharacter() const;
    // Whether it is known who could stand there, even if nobody could.
    bool isKnown() const { return team->isKnown; }
    const SpecialLineUp& getLineUp() const { return team->lineUp; }

private:
    struct Team {
        SpecialLineUp lineUp;
        std::vector<LineUpMember> members;
        bool isKnown = false;
        LineUpMoves moves;
    };
    void setCharcterList(std::vector<LineUpMember> members);
    void showPlaces();

    std::shared_ptr<Team> team = std::make_shared<Team>();
};
