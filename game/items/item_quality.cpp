#include "game/items/item_quality.h"

#include "engine/base/error.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

static Color colorIn(const Value& row) {
    const Value parts = splitText(row["color"], ',');
    if (parts.size() != 3) return {};
    auto part = [&](int i) { return static_cast<uint8_t>(parts[i].integer()); };
    return {part(0), part(1), part(2)};
}

Color ItemQuality::colorOf(const Value& quality) {
    const Value row = TableMetaHelper::getData(DIC_PROP_QUALITY)[quality.text()];
    if (row.isNothing()) throw Error("quality not exist:" + quality.text());
    return colorIn(row);
}

std::string ItemQuality::frameOf(const Value& quality) {
    static constexpr const char* FRAMES[] = {"common_icon_zuixiaceng", "common_iconkuang_lv",
                                             "common_iconkuang_lan", "common_iconkuang_zi",
                                             "common_iconkuang_cheng"};
    const int which = quality.integer();
    return std::string("#common/") + FRAMES[which >= 1 && which <= 5 ? which - 1 : 0] + ".png";
}

static Value partnerRow(const Value& quality) {
    return TableMetaHelper::getData(DIC_PARTNER_QUALITY)[quality.text()];
}

Color PartnerQuality::colorOf(const Value& quality) {
    return colorIn(partnerRow(quality));
}

std::string PartnerQuality::frameOf(const Value& quality) {
    return ItemQuality::frameOf(partnerRow(quality)["group"]);
}

std::string PartnerQuality::suffixOf(const Value& quality) {
    const Value step = partnerRow(quality)["nameEx"];
    return !step.isNothing() ? " +" + step.text() : "";
}
