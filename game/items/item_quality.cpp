/*
 * Turns a quality into colours, picture names and name endings. Things look up their colour in a
 * table and their pictures in fixed lists; partners have a table of their own, but borrow the
 * pictures of things after `groupOf` has mapped their finer steps onto the coarser ones.
 */
#include "game/items/item_quality.h"

#include "engine/base/error.h"
#include "engine/widgets/widget.h"
#include "game/data/table_meta_helper.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

#include <array>

// Reads a text such as "26,224,50" as red, green and blue. Anything but three parts gives the
// default colour.
static Color colorIn(const Value& row) {
    const Value parts = splitText(row["color"], ',');
    if (parts.size() != 3) return {};
    auto part = [&](int i) { return static_cast<uint8_t>(parts[i].integer()); };
    return {part(0), part(1), part(2)};
}

// Stricter than the picture functions: a quality without a row throws instead of falling back to
// the first.
Color ItemQuality::getQualityColor(const Value& quality) {
    const Value row = TableMetaHelper::getData(DIC_PROP_QUALITY)[quality.text()];
    if (row.isNothing()) throw Error("quality not exist:" + quality.text());
    return colorIn(row);
}

void ItemQuality::showName(Widget& text, const Value& row) {
    text.setText(row["name"].text());
    text.setColor(getQualityColor(row["quality"]));
}

Color ItemQuality::inSentence(const Value& quality) {
    static constexpr std::string_view COLORS[] = {color::_60553b, color::_ffffff, color::_1ae032,
                                                  color::_1cc2ee, color::_c21ecc, color::_ef5e16};
    // Entry 0 is for whatever lies outside 1 to 5, so here the quality is the index itself, with
    // nothing subtracted.
    const int which = quality.integer();
    return HEX2RGB(COLORS[which >= 1 && which <= 5 ? which : 0]);
}

// One picture for each quality; what has none looks like the first.
static std::string pictureOf(const Value& quality, const std::array<const char*, 5>& pictures) {
    // Quality 3 takes entry 2, so the border becomes "#common/common_iconkuang_lan.png"; 0 or 6
    // take entry 0.
    const int which = quality.integer();
    return std::string("#common/common_") + pictures[which >= 1 && which <= 5 ? which - 1 : 0] + ".png";
}

std::string ItemQuality::getQualityBorder(const Value& quality) {
    return pictureOf(quality,
                     {"icon_zuixiaceng", "iconkuang_lv", "iconkuang_lan", "iconkuang_zi", "iconkuang_cheng"});
}

std::string ItemQuality::backingOf(const Value& quality) {
    return pictureOf(quality,
                     {"pinzhi_baise2", "pinzhi_lvse2", "pinzhi_lanse2", "pinzhi_zise2", "pinzhi_chengse2"});
}

static Value partnerRow(const Value& quality) {
    return TableMetaHelper::getData(DIC_PARTNER_QUALITY)[quality.text()];
}

// Which colour that is, as things count them.
static int groupOf(const Value& quality) {
    // The index is the partner's quality: 5, 6 and 7 all give 3, and 8 to 11 give 4. Outside the
    // table the result is 0, for which the pictures fall back to the first.
    static constexpr int GROUPS[] = {0, 1, 1, 2, 2, 3, 3, 3, 4, 4, 4, 4};
    const int which = quality.integer();
    return which >= 0 && which < std::ssize(GROUPS) ? GROUPS[which] : 0;
}

Color PartnerQuality::getQualityColor(const Value& quality) {
    return colorIn(partnerRow(quality));
}

std::string PartnerQuality::getQualityBorder(const Value& quality) {
    return ItemQuality::getQualityBorder(groupOf(quality));
}

std::string PartnerQuality::backingOf(const Value& quality) {
    return ItemQuality::backingOf(groupOf(quality));
}

std::string PartnerQuality::getQualityNameEx(const Value& quality) {
    const Value step = partnerRow(quality)["nameEx"];
    return !step.isNothing() ? " +" + step.text() : "";
}
