#pragma once

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

// How far a team is on its way from its level to the next, and how long that way is: nothing at the end of
// the highest.
struct TeamProgress {
    double gained = 0, span = 0;

    std::string getText() const {
        return span > 0 ? numberToString(gained) + "/" + numberToString(span) : "已满级";
    }
    float getPercent() const { return span > 0 ? static_cast<float>(gained * 100 / span) : 100; }
};

// Of one with so much experience at that level.
inline TeamProgress teamProgress(int level, double experience) {
    const std::vector<double> ends = TableMetaHelper::getTeamValues();
    const auto last = static_cast<int>(ends.size());
    if (level < 1 || level > last || (level == last && experience >= ends.back())) return {};
    const double begins = level > 1 ? ends[static_cast<size_t>(level) - 2] : 0;
    return {experience - begins, ends[static_cast<size_t>(level) - 1] - begins};
}

// Of the player's.
inline TeamProgress teamProgress() {
    const auto& user = model<ModelUser>();
    return teamProgress(user.getLevel(), user.getRoleValue("exps").number());
}
