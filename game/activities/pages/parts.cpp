/*
 * Fills the named places of a page or cell: a goal, a thing with its name, a counter and two
 * dates. Nothing is kept between calls. The thing and the counter clear their place first, so a
 * redraw replaces the former picture instead of covering it.
 */
#include "game/activities/pages/parts.h"

#include "game/activities/model_activity.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/stage/digit_pictures.h"
#include "game/stage/rich_text_ex.h"
#include "game/text/texts.h"

#include <algorithm>

void showGoal(const LayoutOwner& cell, const ActivityRow& row, GoalText text) {
    constexpr Color WORDS{0xf3, 0xea, 0xd6}, REACHED{25, 225, 49}, UNDER_WAY{255, 254, 219};
    constexpr float LETTERS = 22;
    const auto& activity = model<ModelActivity>();
    // With a PAY_SCALE of 10, a target of 6 with 3 reached reads as 30/60.
    const double scale = text.isMoney ? TableMetaHelper::getSystemByKey("PAY_SCALE").number(1) : 1;
    const double target = row.target * scale, reached = activity.getComplete(row.baseKey) * scale;
    auto line = std::make_shared<RichTextEX>("", LETTERS);
    line->addText(formatWithParamsEx(row.dic["activityDes"], target), WORDS);
    // Progress stops at the target: 12 of 10 reads (10/10).
    if (text.hasProgress)
        line->addText("(" + numberToString(std::min(reached, target)) + "/" + numberToString(target) + ")",
                      activity.getActivityItemState(row) == ClaimState::Waiting ? UNDER_WAY : REACHED);
    showLine(cell.getWidget("goal"), std::move(line));
}

void showThing(const LayoutOwner& cell, const Value& award) {
    Widget& place = cell.getWidget("thing");
    place.removeChildren();
    auto thing = PropItem::ofAward(award);
    // The picture's own number is cleared, as labelName already tells the count.
    thing->setNumString("");
    thing->setScale(place.getSize().height / PropItem::SIDE);
    // The name has to be read before the thing is moved into its place below.
    cell.setText("labelName", thing->config["name"].text() + "x" + award[2].text());
    place.addChild(std::move(thing));
}

void showCounter(const LayoutOwner& page, std::string_view strip, double number) {
    constexpr size_t DIGITS = 4;
    std::string digits = numberToString(number);
    // 7 becomes 0007, while 12345 keeps its five digits.
    if (digits.size() < DIGITS) digits.insert(0, DIGITS - digits.size(), '0');
    Widget& frame = page.getWidget("counter");
    frame.removeChildren();
    const Size room = frame.getSize();
    auto text = getFontNum(strip, digits);
    const Size size = text->getSize();
    // The smaller ratio wins, so the digits keep their shape and fit both ways. A frame of 200 by
    // 50 and digits of 100 by 35 give 1.72 and 1, hence 1.
    const float scale = std::min(room.width * 0.86f / size.width, room.height * 0.7f / size.height);
    text->setScale(scale);
    text->setPosition((room.width - size.width * scale) / 2, (room.height - size.height * scale) / 2);
    frame.addChild(std::move(text));
}

void showDates(const LayoutOwner& page, const Value& activity) {
    auto dateIn = [&](const char* days) {
        return activity.isNothing() ? "" : dateOfActivity(activity["beginTime"], activity[days]);
    };
    page.setText("labelEnd", "活动结束时间 " + dateIn("finishDays"));
    page.setText("labelClaimEnd", "领奖结束时间 " + dateIn("disableDays"));
}
