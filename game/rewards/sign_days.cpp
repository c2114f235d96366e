#include "game/rewards/sign_days.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

#include <algorithm>

// What the server says of today: it can be taken, or has been taken once of two times, or is done.
static constexpr int OPEN = 1, TAKEN_ONCE = 2, DONE = 3;

// The server counts on as soon as a day is taken.
static int nextDay() {
    return model<ModelUser>().getRoleValue("signs").integer();
}

SignDays::State SignDays::stateOf(int day) {
    const int status = model<ModelUser>().getRoleValue("signStatus").integer(), next = nextDay();
    if (status < OPEN || status > DONE || day > next || (day == next && status != OPEN)) return Ahead;
    if (day == next) return Open;
    if (day < next - 1 || status != TAKEN_ONCE) return Taken;
    return model<ModelUser>().getVipLevel() >= vipLevelOf(day) ? OpenAgain : NeedsVip;
}

int SignDays::getCount() {
    return model<ModelUser>().getRoleValue("monthDays").integer();
}

int SignDays::getTaken() {
    return std::max(0, nextDay() - 1);
}

Value SignDays::rowOf(int day) {
    return TableMetaHelper::getRow(DIC_DAILY_SIGN, day);
}

int SignDays::vipLevelOf(int day) {
    return rowOf(day)["viplv"].integer();
}

void SignDays::updateSignTipData() {
    const bool waits = stateOf(nextDay()) == Open || stateOf(getTaken()) == OpenAgain;
    showRedPoint(MODULE_SIGN, waits);
}
