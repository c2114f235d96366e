/*
 * Works out levels and limits from a partner's total experience. Ladders sorts the level table by
 * stars and is fetched from the session, and the functions look their steps up there. Experience
 * is counted from the very beginning, so one level's share is the difference between two ends.
 */
#include "game/practice/trainee.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/session.h"

#include <algorithm>
#include <map>

namespace {
struct Step {
    int level;
    // The experience at which the level is complete, and the team level that has to be passed to go on.
    double exp;
    int teamLevel;
};

// The levels by stars, ascending.
struct Ladders {
    Ladders() {
        const Value rows = TableMetaHelper::getData(DIC_LEVEL);
        for (const Value::Entry& entry : rows.fields()) {
            const Value& row = entry.value;
            byStars[row["starKey"].integer()].push_back(
                {row["level"].integer(), row["exp"].number(), row["teamlevel"].integer()});
        }
        // The search for the limit takes the first match, and back() as the top, so the order must
        // be ascending.
        for (auto& [stars, steps] : byStars) std::ranges::sort(steps, {}, &Step::level);
    }
    std::map<int, std::vector<Step>> byStars;
};
} // namespace

static const std::vector<Step>& ladderOf(int stars) {
    // Unknown stars get an empty ladder, hence the callers' checks.
    return session().get<Ladders>().byStars[stars];
}

static double endOf(int level, int stars) {
    auto found = std::ranges::find(ladderOf(stars), level, &Step::level);
    // 0 means no such level: getPartnerLv then sees no next one.
    return found != ladderOf(stars).end() ? found->exp : 0;
}

double TraineeLevels::getFullExpsFromTeamLevel(int stars) {
    const auto& steps = ladderOf(stars);
    if (steps.empty()) return 0;
    const int team = model<ModelUser>().getLevel();
    // With team levels 10, 20 and 30 on the steps, a team at 20 stops at the second step, and at
    // 21 at the third.
    auto last = std::ranges::find_if(steps, [=](const Step& step) { return step.teamLevel >= team; });
    return last != steps.end() ? last->exp : steps.back().exp;
}

bool TraineeLevels::canGain(const Trainee& trainee) {
    return trainee.exps < getFullExpsFromTeamLevel(trainee.getStars());
}

int TraineeLevels::getPartnerLv(double exps, int level, int stars) {
    const double end = endOf(level, stars);
    // If level 1 ends at 100, somebody with exactly 100 rises to 2, unless 100 is also the team's
    // limit: then he stays at 1, full.
    const bool isFull = exps == end && exps >= getFullExpsFromTeamLevel(stars);
    return exps < end || isFull || endOf(level + 1, stars) == 0 ? level : level + 1;
}

void TraineeLevels::correct(Trainee& trainee) {
    trainee.level = getPartnerLv(trainee.exps, trainee.level, trainee.getStars());
}

TraineeLevels::Progress TraineeLevels::getRelativeExp(const Trainee& trainee) {
    const int stars = trainee.getStars();
    const double start = endOf(trainee.level - 1, stars);
    return {std::max(0., trainee.exps - start), endOf(trainee.level, stars) - start};
}
