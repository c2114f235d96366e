/*
 * Lets the player pour true qi into an art by holding a button, and raises the art once it is
 * full. A touch starts a timer that moves qi on the screen alone; when the finger lifts or the
 * amount is used up, the sum goes to the server in one request. Until the answer comes, isPouring
 * keeps refresh() from redrawing over the ring. After it, the panel reads the model again and may
 * go straight on to the next level.
 */
#include "game/arts/level_grow_panel.h"

#include "engine/engine.h"
#include "engine/scene/progress_sprite.h"
#include "game/account/model_user.h"
#include "game/arts/model_xinfa.h"
#include "game/arts/xinfa_equip_item.h"
#include "game/data/table_meta_helper.h"
#include "game/items/fastget_view.h"
#include "game/items/xinfa_details.h"
#include "game/session/def_resource.h"
#include "game/stage/alert_view.h"
#include "game/text/game_color.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static constexpr double TICK = 1. / 30;
// However much it is, it flows in two seconds.
static constexpr double MOST_TICKS = 60;

// How far the light that goes around is from the middle.
static constexpr float HEAD_WAY = 82;

// A disc that fills from below.
static ProgressSprite* addDisc(Node& place, const char* picture) {
    auto* disc = place.add<ProgressSprite>(picture, ProgressSprite::Fill::Clockwise);
    disc->setPosition(place.getSize().width / 2, place.getSize().height / 2);
    disc->setRotation(180);
    return disc;
}

XinfaLevelGrowPanel::XinfaLevelGrowPanel(XinfaGrowView& window)
    : XinfaGrowPanel(moduleName, window, "xinfaLevel"),
      ring(addDisc(getWidget("ring"), "#xinfa/xinfa_cao2_tiaoceng.png")),
      glow(addDisc(getWidget("glow"), "#xinfa/xinfa_cao1_tiaoceng.png")) {
    glow->setBlend(Blend::Additive);
    glow->setScale(2);
    glow->run(forever(sequence(fadeTo(0.25, 255), fadeTo(0.25, 150))));
    getWidget("btnOperate").countEachTap();
    // The handler for lifting the finger comes first, the one for touching second, and the one for
    // a broken-off touch last.
    setHandle(
        "btnOperate", [this] { onOperateEnd(); }, [this] { onOperateBegin(); }, {},
        [this] { onOperateCancel(); });
    setHandle("btnChange", [this] {
        if (const Art* art = this->window.getArt())
            XinfaEquipChooseView::open({art->ownerKey, art->position}, true);
    });
    setHandle("btnUnequip", [this] {
        if (const Art* art = this->window.getArt())
            model<ModelXinfa>().unEquip_REQ(art->wakeKey, art->position, untilAnswered("btnUnequip"));
    });
    // The qi held, the colour of the cost and the limit by team level all depend on these two.
    listen({Event::NOTIFY_RESOURCE_UPDATE, Event::NOTIFY_TROOPS_LEVEL_UPDATE}, [this] { refresh(); });
}

void XinfaLevelGrowPanel::refresh() {
    const Art* art = window.getArt();
    // While qi flows or a request is out, the model still has the old amount, and redrawing would
    // make the ring jump back.
    if (!art || isPouring || !isRunning()) return;
    const auto& user = model<ModelUser>();
    const BaseArt& base = *art->base;
    // A level without a row becomes all zeros, and showRing draws a need of 0 as a full ring.
    level = ArtTables::getXinfaLevelBaseData(art->level, base.quality).value_or(ArtTables::Level());
    // The top is known by the lack of a row for the next level at this quality.
    isTop = !ArtTables::getXinfaLevelBaseData(art->level + 1, base.quality);
    // Vitality counts from the first level on: 180 in all with 100 behind leaves 80 in this ring.
    filled = art->vitality - level.behind;
    showRing(filled, user.getRoleResource(RESOURCE_ZHEN_QI));
    showCost();
    setVisible("btnChange", art->isUsed());
    setVisible("btnUnequip", art->isUsed());

    auto effectAt = [&](int number) {
        return XinfaGrowView::Effect{.title = "等级:" + std::to_string(number) + "/" +
                                              std::to_string(user.getLevel()),
                                     .details = getXinfaDetails(base.id, number, art->stage)};
    };
    XinfaGrowView::Effect now = effectAt(art->level);
    // Marks the present effect when the team is below the level that rising from here demands.
    now.isHeldBack = user.getLevel() < level.teamLevel;
    window.showEffects("Lv." + std::to_string(art->level), now,
                       isTop ? std::nullopt : std::optional(effectAt(art->level + 1)));
}

void XinfaLevelGrowPanel::showRing(double shown, double held) {
    const auto percent = static_cast<float>(level.need > 0 ? 100 * shown / level.need : 100);
    ring->setPercent(percent);
    glow->setPercent(percent);
    // A light at the head of what has flowed in.
    const float angle = percent / 100 * 2 * std::numbers::pi_v<float>;
    const float middle = getWidget("ring").getSize().width / 2;
    // The angle starts below the middle and runs clockwise like the disc: 0 percent puts the light
    // 82 under the middle, 25 percent 82 to the left.
    getWidget("head").setPosition(Vec2{middle, middle} - Vec2{std::sin(angle), std::cos(angle)} * HEAD_WAY);
    setText("labelProgress", numberToString(shown) + "/" + numberToString(level.need));
    getWidget("labelProgress").setColor(HEX2RGB(shown == level.need ? color::_1ae032 : color::_f1e881));
    setText("labelQi", "真气:" + numberToString(held));
}

bool XinfaLevelGrowPanel::canPay() const {
    return level.gold <= model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI);
}

void XinfaLevelGrowPanel::showCost() {
    setText("btnOperate", isFull() ? "升级" : "修炼");
    setVisible("cost", isFull());
    setText("labelCost", level.gold);
    getWidget("labelCost").setColor(canPay() ? Color{255, 254, 219} : Color{255, 0, 0});
}

void XinfaLevelGrowPanel::showGlow(bool on) {
    setVisible("glow", on);
    // The light needs a running flow, so onOperateBegin calls this again once the timer has
    // started.
    setVisible("head", on && flowing.isRunning());
}

// --- Pouring

void XinfaLevelGrowPanel::onOperateBegin() {
    showGlow(true);
    if (isTop) return AlertView::showMessage("当前等级已达顶级~");
    // A full art has nothing to pour; it rises in onOperateEnd when the finger lifts.
    if (filled >= level.need) return;
    const double held = model<ModelUser>().getRoleResource(RESOURCE_ZHEN_QI);
    if (held <= 0) {
        showGlow(false);
        FastgetView::show(TableMetaHelper::getPropData(RESOURCE_ZHEN_QI, "id", "1"), &window);
        return;
    }
    // Neither more than the player has nor more than the level still takes.
    const double amount = std::min(held, level.need - filled);
    // Rounding up keeps steps whole and the flow within 60 ticks: 150 gives ceil(2.5) = 3 a tick
    // and ends after 50, while 40 gives 1 a tick and ends after 40.
    flow = {.held = held, .amount = amount, .step = std::ceil(amount / MOST_TICKS)};
    isPouring = true;
    flowing = every(TICK, [this] { injectZQ(); });
    showGlow(true);
    tune = engine().audio->playSound("res/sound/normalSound/xinfaxiulian.mp3");
}

void XinfaLevelGrowPanel::injectZQ() {
    // The last step is cut to what is left, so the comparison below meets the amount exactly: 149
    // in steps of 3 reaches 147 after 49 ticks, then 149.
    flow.moved = std::min(flow.moved + flow.step, flow.amount);
    showRing(filled + flow.moved, flow.held - flow.moved);
    addSpark();
    if (flow.moved == flow.amount) finishInject();
}

// A button that takes no touches doesn't hear that the finger leaves.
void XinfaLevelGrowPanel::finishInject() {
    // Stopped before the request goes out, so that lifting the finger afterwards doesn't find a
    // running flow and send the sum again.
    flowing.stop();
    engine().audio->stopSound(tune);
    showGlow(false);
    const Art* art = window.getArt();
    // Without an art there is nothing to ask, but isPouring must still be taken back.
    if (!art) return onInjectBack();
    // Sends what has really flowed, which is less than the planned amount if the finger lifts
    // early.
    model<ModelXinfa>().injectZQ_REQ(art->wakeKey, flow.moved,
                                     untilAnswered("btnOperate", [this](bool) { onInjectBack(); }));
}

void XinfaLevelGrowPanel::onOperateEnd() {
    showGlow(false);
    // Comes before the check for a full art, since `filled` still holds the value from before the
    // flow.
    if (flowing.isRunning()) return finishInject();
    if (filled >= level.need && !isTop) levelUp();
}

// What has flowed so far flows back.
void XinfaLevelGrowPanel::onOperateCancel() {
    showGlow(false);
    engine().audio->stopSound(tune);
    flowing.stop();
    onInjectBack();
}

void XinfaLevelGrowPanel::onInjectBack() {
    // Has to come before refresh(), which returns at once while this is set.
    isPouring = false;
    refresh();
    // Judged by the values just read again. An art that is now full rises without another tap if
    // the gold suffices; otherwise it waits for one.
    if (isFull() && !isTop && canPay()) levelUp();
}

void XinfaLevelGrowPanel::levelUp() {
    const Art* art = window.getArt();
    if (!art) return;
    // The panel is redrawn whatever the answer, but celebrated on success alone.
    model<ModelXinfa>().levelup_REQ(art->wakeKey, untilAnswered("btnOperate", [this](bool hasRisen) {
                                        refresh();
                                        if (hasRisen) window.celebrate("jineng_shengji");
                                    }));
}

static Vec2 middleOf(const Node& node) {
    return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
}

// Drops of light run in bows from the true qi that is left into the art.
void XinfaLevelGrowPanel::addSpark() {
    static constexpr double FLIGHT = 0.45;
    static constexpr float BOW = 120;
    // The two widgets have coordinates of their own, so both middles go through the screen into
    // those of the layout, where the drop is placed.
    const Vec2 from = getLayout().fromScreen(middleOf(getWidget("iconQi"))),
               to = getLayout().fromScreen(middleOf(getWidget("ring")));
    // moved / step counts the ticks, so the bows swing from side to side: the first is 120 *
    // sin(2), about 109, the second 120 * sin(4), about -91.
    const Vec2 aside{0, BOW * std::sin(static_cast<float>(2 * flow.moved / flow.step))};
    auto* spark = getLayout().add<Sprite>("#common/bar_spark.png");
    spark->setBlend(Blend::Additive);
    spark->setColor({150, 215, 255});
    spark->setPosition(from);
    spark->run(sequence(tween(FLIGHT, {},
                              [=](Node& drop, float t) {
                                  // t * t makes the drop gather speed. 4t(1 - t) is 0 at both ends
                                  // and 1 at half time, so the bow leaves the start and the goal
                                  // in place.
                                  drop.setPosition(from + (to - from) * (t * t) + aside * (4 * t * (1 - t)));
                                  drop.setScale(0.7f - 0.3f * t);
                              }),
                        removeSelf()));
}
