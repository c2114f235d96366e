#pragma once

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

// How far the team is on its way from its level to the next, and how long that way is: nothing at the
// highest.
struct TeamProgress {
    double gained = 0, span = 0;

    std::string getText() const {
        return span > 0 ? numberToString(gained) + "/" + numberToString(span) : "已满级";
    }
};

inline TeamProgress teamProgress() {
    const auto& user = model<ModelUser>();
    const std::vector<double> ends = TableMetaHelper::getTeamValues();
    const auto level = static_cast<size_t>(user.getLevel());
    if (level < 1 || level > ends.size()) return {};
    const double begins = level > 1 ? ends[level - 2] : 0;
    return {user.getRoleValue("exps").number() - begins, ends[level - 1] - begins};
}
