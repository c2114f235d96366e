/*
 * Shows one buff and reacts to touches on it. setConfig fills the cell from the fight's record and
 * starts the effect of a new buff. A touch starts a timer that opens the description, and its end
 * stops the timer and removes the panel.
 */
#include "game/battle/fight_buff_item.h"

#include "engine/widgets/text.h"
#include "game/items/item_quality.h"
#include "game/stage/effect_mgr.h"
#include "game/text/texts.h"

static constexpr float SIDE = 66, ICON = 60;
// A shorter touch shows no description.
static constexpr double TIPS_DELAY = 0.1;

FightBuffItem::FightBuffItem(Camp camp) : camp(camp) {
    setSize({SIDE, SIDE});
    setAnchor(0.5f, 0.5f);
    icon = add<Sprite>();
    frame = add<Sprite>();
    for (Sprite* picture : {icon, frame}) picture->setPosition(SIDE / 2, SIDE / 2);
    setVisible(false);

    auto over = [this](const Touch&) {
        tipsTimer.stop();
        if (tips) tips->remove();
        setOrder(0);
    };
    TouchListener touches;
    touches.began = [this](const Touch& touch) {
        // A hidden cell takes no touches.
        if (!isShown() || !containsPoint(touch.point)) return false;
        tipsTimer = after(TIPS_DELAY, [this] { showTips(); });
        return true;
    };
    touches.ended = touches.cancelled = over;
    listenToTouches(std::move(touches));
}

void FightBuffItem::setConfig(ModelFight::ShownBuff* buff) {
    setVisible(buff);
    if (!buff) return;
    const Value& row = buff->dicData;
    icon->setPicture("res/icon/" + row["icon"].text());
    icon->setSize({ICON, ICON});
    frame->setPicture(ItemQuality::getQualityBorder(row["quality"]));
    frame->setSize({SIDE, SIDE});
    const Value details = row["details"].text().empty() ? "我是描述" : row["details"];
    description = formatWithParamsEx(details, buff->effectValue);
    // Clears the mark in the fight's own record, so showing the same buff again doesn't repeat the
    // effect.
    if (std::exchange(buff->isNew, false)) doNewBuffMotion(row["quality"].integer());
}

void FightBuffItem::doNewBuffMotion(int quality) {
    static constexpr const char* BY_QUALITY[] = {"",
                                                 "effect_chufa_buff_b_green",
                                                 "effect_chufa_buff_b_green",
                                                 "effect_chufa_buff_b_blue",
                                                 "effect_chufa_buff_b_gold",
                                                 "effect_chufa_buff_b_gold"};
    // A quality outside 1 to 5 gets the first effect only.
    const char* second = quality >= 1 && quality <= 5 ? BY_QUALITY[quality] : "";
    EffectMgr::playOnce(*this, "effect_tianming_jihuo")->onEnd = [this, second] {
        if (*second) EffectMgr::playOnce(*this, second, "commonFight/");
    };
}

void FightBuffItem::showTips() {
    constexpr float WIDTH = 280, AIR = 16;
    if (tips) tips->remove();
    // Above the icons beside it.
    setOrder(1);
    auto* panel = add<NineSlice>("#common/tips_dikuang.png");
    auto* text = panel->add<Text>(
        description,
        TextStyle{.size = 20, .color = {25, 225, 49}, .outline = {18, 16, 15, 255}, .outlineWidth = 1});
    // The width is fixed and the height left open. The panel then follows the text: a height of 48
    // gives a panel of 312 by 80.
    text->setSize({WIDTH, 0});
    text->setAnchor(0, 0);
    text->setPosition(AIR, AIR);
    panel->setSize({WIDTH + 2 * AIR, text->getSize().height + 2 * AIR});
    const bool isLeft = camp == Camp::Left;
    // Opens away from the buff's own side: for the left camp its left edge is at 82, for the right
    // camp its right edge at -16.
    panel->setAnchor(isLeft ? 0 : 1, 0.5f);
    panel->setPosition(isLeft ? SIDE + AIR : -AIR, SIDE / 2);
    tips = panel;
}
