/*
 * Reads numbers out of system parameters, which are texts split at '|' and, within a field, at ':'
 * or '-'. The free hours are also compared with the server's clock.
 */
#include "game/harem/harem_rules.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

// A field of a parameter, counted from 1.
static Value fieldOf(const char* parameter, int place) {
    // With "5|9|2", place 3 gives 2. The parameter must have at least that many fields.
    return splitText(TableMetaHelper::getSystemByKey(parameter), '|')[place - 1];
}

int HaremRules::ticket() {
    return fieldOf("BEAUTY_CONFIG_STRING", 1).integer();
}

int HaremRules::eveningItem() {
    return fieldOf("BEAUTY_CONFIG_STRING", 7).integer();
}

int HaremRules::answerReward() {
    return fieldOf("BEAUTY_CONFIG_STRING", 3).integer();
}

// "12-14:18-21", with both ends.
bool HaremRules::isEveningFree(double lastTime) {
    const auto& user = model<ModelUser>();
    const double now = user.getServerMilliseconds();
    const Value fields = splitText(TableMetaHelper::getSystemByKey("BEAUTY_CONFIG_STRING"), '|');
    // The windows are the parameter's last field, wherever that is.
    for (const Value& window : splitText(fields[static_cast<int>(fields.size()) - 1], ':').items()) {
        const Value hours = splitText(window, '-');
        const double begin = TimeUtil::getSecTime(hours[0].integer(), user.getServerTime()),
                     end = TimeUtil::getSecTime(hours[1].integer(), user.getServerTime());
        // At 13:00 in the window 12-14, an evening at 12:30 uses it up, while one from yesterday,
        // or 0 for never, leaves it free. Outside the windows nothing is free.
        if (now >= begin && now <= end) return lastTime <= begin || lastTime >= end;
    }
    return false;
}

bool HaremRules::isFirstToday(double lastTime) {
    return lastTime <= TimeUtil::getSecTime(0, model<ModelUser>().getServerTime());
}

int HaremRules::detentionMinutes() {
    return fieldOf("BEAUTY_SEIZE_CONFIG", 7).integer();
}

int HaremRules::markMinutes() {
    return fieldOf("BEAUTY_SEIZE_CONFIG", 9).integer();
}

int HaremRules::challengeCost() {
    // The cost is the third part of the field: "1:2:30" gives 30.
    return splitText(fieldOf("BEAUTY_SEIZE_CONFIG", 5), ':')[2].integer();
}

Value HaremRules::markLevel(int kind) {
    for (const Value& pair : splitText(TableMetaHelper::getSystemByKey("BEAUTY_MARK_CONFIG"), '|').items()) {
        const Value fields = splitText(pair, ':');
        // "1:0|2:3" gives 3 for kind 2; the first match wins.
        if (fields[0] == kind) return fields[1];
    }
    return {};
}
