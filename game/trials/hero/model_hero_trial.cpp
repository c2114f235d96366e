/*
 * Keeps the trials as the server tells them and sends the requests for the list, the team and the
 * fight. Two answers change the list: that of 18.0 replaces it, that of a fight updates one entry.
 * Each then raises its news and works out the red point again. A line-up is a set of callbacks
 * bound to one trial and difficulty, through which its user reaches the team requests and the
 * fight.
 */
#include "game/trials/hero/model_hero_trial.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

#include <algorithm>

// --- The trials

void HeroTrial::setLevel(int reached) {
    // reached may lie one above the highest difficulty. With three of them, 3 gives level 3 and
    // beaten 2, while 4 gives level 3 and beaten 3, so beaten is what tells whether the last one
    // is won.
    const int highest = ModelHeroTrial::getDifficultyMax(id);
    level = std::min(reached, highest);
    beaten = std::min(reached - 1, highest);
}

void ModelHeroTrial::reqGetBaseInfo() {
    if (!home.get<ModelUser>().isModuleOpen(MODULE_HERO_TRIAL)) return;
    send("18.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // The new list is built aside because the old one is still searched for what an answer
        // leaves out. Trials that the answer doesn't name are gone afterwards.
        std::vector<HeroTrial> told;
        for (const Value& detail : answer["details"].items()) {
            const int id = detail["baseKey"].integer();
            // A known trial is copied, so its level, fights and release survive when the detail
            // lacks them. A new one starts from the defaults.
            const HeroTrial* known = getTrial(id);
            HeroTrial& trial = told.emplace_back(known ? *known : HeroTrial{.id = id});
            if (detail.has("level")) trial.setLevel(detail["level"].integer());
            trial.fights = detail["fights"].integer(trial.fights);
            if (detail.has("open")) trial.isReleased = detail["open"].isYes();
            trial.row = TableMetaHelper::getRow(DIC_HERO_TRIAL, id);
        }
        trials = std::move(told);
        // Sorted before the news is raised, as the listeners read the list at once.
        std::ranges::sort(trials, {}, &HeroTrial::id);
        raise(HERO_TRIAL_INIT);
        updateTipData();
    });
}

void ModelHeroTrial::getBaseInfo_REQ() {
    const auto& user = home.get<ModelUser>();
    const double now = user.getServerTime();
    const bool isNewDay = TimeUtil::getDaysPassed(refreshTime, now) >= 1;
    // An empty list is never fresh, so a request that failed at the start is repeated when a
    // screen opens next.
    const bool isFresh = !trials.empty() && user.getLevel() <= refreshLevel && !isNewDay;
    if (!user.isModuleOpen(MODULE_HERO_TRIAL) || isFresh) return;
    // Noted when asking, not when answered. Calls that go straight to reqGetBaseInfo leave both
    // marks as they are.
    refreshLevel = user.getLevel();
    refreshTime = now;
    reqGetBaseInfo();
}

const HeroTrial* ModelHeroTrial::getTrial(int id) const {
    auto found = std::ranges::find(trials, id, &HeroTrial::id);
    // The pointer leads into the vector and holds only until the next 18.0 answer replaces it, so
    // keep the number rather than the pointer across a request.
    return found == trials.end() ? nullptr : &*found;
}

bool ModelHeroTrial::isOpen(const HeroTrial& trial) const {
    constexpr int BY_LEVEL = 5;
    // A condition of "5:30" closes the trial below level 30. Conditions of another kind hold
    // nobody back here, and the server's release alone decides.
    const Value condition = splitText(trial.row["conditions"], ':');
    const bool isTooLow =
        condition[0] == BY_LEVEL && home.get<ModelUser>().getLevel() < condition[1].integer();
    return trial.isReleased && !isTooLow;
}

void ModelHeroTrial::updateTipData() {
    showRedPoint(MODULE_HERO_TRIAL, std::ranges::any_of(trials, [this](const HeroTrial& trial) {
                     return isOpen(trial) && trial.getFightsLeft() > 0;
                 }));
}

int ModelHeroTrial::getDifficultyMax(int trial) {
    // A trial without rows gives 0, which setLevel then uses as its upper bound.
    int highest = 0;
    for (const Value& row : TableMetaHelper::filterRows(DIC_HERO_TRIAL_DIFFICULTY, trial, "baseKey").items())
        highest = std::max(highest, row["levelKey"].integer());
    return highest;
}

Value ModelHeroTrial::getDifficultyData(int trial, int difficulty) {
    return TableMetaHelper::getRow(DIC_HERO_TRIAL_DIFFICULTY, trial, "baseKey", difficulty, "levelKey");
}

// --- A fight

SpecialLineUp ModelHeroTrial::getLineUp(int id, int difficulty) {
    return {.candidates =
                [this, id](auto take) {
                    // The request is kept together with its receiver, so that catchUp can repeat
                    // it after a change of the team went unanswered. A newer line-up takes its
                    // place.
                    askTeam = [this, id, take] { getCharacter_REQ(id, take); };
                    askTeam();
                },
            .change =
                [this, id](int64_t partner, int place, auto answered) {
                    askEach("18.2", Record{{"baseKey", id}, {"heroKey", partner}, {"position", place}}, {},
                            std::move(answered));
                },
            .fight = [this, id, difficulty](auto answered) { fight(id, difficulty, std::move(answered)); },
            .tips = TableMetaHelper::getRow(DIC_HERO_TRIAL, id)["herolimitsDetail"].text()};
}

void ModelHeroTrial::getCharacter_REQ(int id, const std::function<void(std::vector<LineUpMember>)>& take) {
    send("18.1", Record{{"baseKey", id}}, [take](const Value& answer) {
        if (!succeeded(answer)) return;
        std::vector<LineUpMember> members;
        for (const Value& partner : answer["allows"].items())
            members.push_back({.id = partner["heroKey"].id(),
                               .fatherid = partner["fatherId"].integer(),
                               .level = partner["level"].integer(),
                               .position = partner["position"].integer()});
        take(std::move(members));
    });
}

void ModelHeroTrial::fight(int id, int difficulty, Done done) {
    const HeroTrial* trial = getTrial(id);
    if (!trial) return done(false);
    // What the first victory brings is told with the fight that has won it.
    Value asker = Record{{"trial", id}};
    // canSkip compares with the next difficulty: at level 2 the first can be skipped and the
    // second can't.
    requestFight({.service = "18.3",
                  .fields = Record{{"baseKey", id}, {"level", difficulty}},
                  .cause = FIGHT_REASON_YINXIONGSHILIAN,
                  .asker = asker,
                  .map = trial->row["fightScene"].text(),
                  .canSkip = trial->level > difficulty,
                  .answered = lifetime().guard([this, id, asker, done](const Value& answer) mutable {
                      // The caller hears of success or failure first; after a failure the list,
                      // the news and the red point stay untouched.
                      done(succeeded(answer));
                      if (!succeeded(answer)) return;
                      // The asker shares its record with the one given to the fight, which is how
                      // showFirstAwards finds the awards at the end.
                      asker.set("firstSomething", answer["firstSomething"]);
                      // Searched again by number, since the list may have been replaced while the
                      // request was under way and the earlier pointer would then lead nowhere.
                      if (auto known = std::ranges::find(trials, id, &HeroTrial::id); known != trials.end()) {
                          known->fights = answer["fights"].integer(known->fights);
                          if (answer.has("level")) known->setLevel(answer["level"].integer());
                      }
                      raise(HERO_TRIAL_FIGHT);
                      updateTipData();
                  }),
                  .lookAgain = [this] { reqGetBaseInfo(); }});
}
