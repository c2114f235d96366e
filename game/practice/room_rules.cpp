/*
 * Reads the rules of the practice rooms from the data tables: grades, experience by time, the
 * offer for the next room, and the pills. Nothing is kept here, so each call looks its row up
 * again.
 */
#include "game/practice/room_rules.h"

#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>

RoomRules::Grade RoomRules::getPracticeDic(int siteKey) {
    const Value row = TableMetaHelper::getData(DIC_PARTNER_PRACTICE)[std::to_string(siteKey)];
    const Value color = splitText(row["color"], ',');
    auto part = [&](int i) { return static_cast<uint8_t>(color[i].number(255)); };
    // A row without nextKey is the highest grade and has no growths.
    const bool isHighest = row["nextKey"].text().empty();
    return {.siteName = row["siteName"].text(),
            .image = "res/icon/" + (row["image"].text().empty() ? "xunlian_kuang.png" : row["image"].text()),
            .color = {part(0), part(1), part(2)},
            .growths = isHighest ? std::nullopt : std::optional(Price::of(row["growths"]))};
}

double RoomRules::getExpChangesByTimes(int siteKey, int minutes) {
    const Value row = TableMetaHelper::getData(DIC_PARTNER_PRACTICE)[std::to_string(siteKey)];
    // unitTime is brought to minutes, and whole periods alone count: with unitTime 600 and speed
    // 5, 60 minutes make 6 periods and 30 experience, and so do 65. A period of 0 gives 0 instead
    // of a division by zero.
    const double period = row["unitTime"].number() / 60;
    return period > 0 ? std::floor(minutes / period) * row["speed"].number() : 0;
}

int RoomRules::getExerciseRoomMax() {
    return TableMetaHelper::getSystemByKey("PRACTICE_MAX").integer();
}

std::optional<RoomRules::Offer> RoomRules::getVIPUnlock(int rooms) {
    // The row is that of the room to come: with 3 rooms, row "4".
    const Value row = TableMetaHelper::getData(DIC_PRACTICE_UNLOCK)[std::to_string(rooms + 1)];
    if (row.isNothing()) return std::nullopt;
    return Offer{row["viplv"].integer(), Price::of(row["something"])};
}

std::vector<int> RoomRules::getInitMedicionList() {
    std::vector<int> pills;
    for (const Value& id : splitText(TableMetaHelper::getSystemByKey("OUTFIT_EXP_KEYS"), ',').items())
        pills.push_back(id.integer());
    return pills;
}

double RoomRules::getExpOf(int pill) {
    // The amount is the third part: "a:b:25" gives 25.
    return splitText(TableMetaHelper::getData(DIC_PROP_COST)[std::to_string(pill)]["converts"], ':')[2]
        .number();
}

bool RoomRules::hasPill() {
    return std::ranges::any_of(getInitMedicionList(),
                               [](int pill) { return model<ModelProp>().getPropNum(pill) > 0; });
}
