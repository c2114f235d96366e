/*
 * Shows the player's head, name, level and resources in widgets that belong to the scene and the
 * bars. The constructor finds these widgets, refresh fills them all, and the update methods renew
 * single ones when news arrives. Each amount is remembered as it was last shown, which tells a
 * real change from a repeated call and decides whether a number pulses. A timer, separate from
 * this, counts down to the next refill of stamina and energy.
 */
#include "game/town/role_info.h"

#include "engine/engine.h"
#include "engine/scene/mask_node.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/digit_pictures.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "game/town/town_bars.h"

#include <cmath>

static constexpr float AMOUNT_SIZE = 23;
// Both numbers have room up to here.
static constexpr double FIVE_DIGITS = 10000;
// PLENTY colours an amount above its maximum, PALE everything else.
static constexpr Color PLENTY{0, 255, 0}, PALE{255, 254, 220};
static constexpr const char* VIP_DIGITS = "res/ui/common/number/vip_tu_shuzi.png";
static constexpr Vec2 VIP_PLACE{206, 32};
static constexpr float VIP_GAP = -6, VIP_SCALE = 0.72f;

// The head shows through a round window.
static constexpr Size HEAD_WINDOW{187, 134};
static constexpr Vec2 HEAD_PLACE{-17, 9};
static constexpr float HEAD_SCALE = 0.9f, HEAD_RISE = 4;

// For names that the bars surely have: the result of find is used unchecked, and a widget of
// another type throws std::bad_cast.
template <class T>
static T& in(const TownBars& bars, std::string_view name) {
    return dynamic_cast<T&>(*bars.find(name));
}

// In the middle of the placeholder that the layout has for it.
static RichText* addAmount(const TownBars& bars, std::string_view placeholder) {
    Node* place = bars.find(placeholder);
    auto* amount = place->add<RichText>(TextStyle{.size = AMOUNT_SIZE, .outlineWidth = 2});
    amount->setAnchor(0.5f, 0.5f);
    amount->setPosition(place->getSize().width / 2, place->getSize().height / 2);
    return amount;
}

// Small letters over a light sky need all of their rim.
static Text* addRim(Text& text) {
    // Changes a copy of the style and sets it back, so everything but the outline's alpha stays as
    // the layout has it.
    TextStyle style = text.getStyle();
    style.outline.a = 255;
    text.setStyle(style);
    return &text;
}

// Stops a running pulse first, so that two don't pull at the scale together. Both halves name
// their target scale, so the node ends at 1 even when it was caught halfway.
static void pulse(Node& node) {
    node.stopActions();
    node.run(sequence(eased(ease::sineOut(), scaleTo(0.3, 1.2f)), eased(ease::sineIn(), scaleTo(0.3, 1))));
}

RoleInfo::RoleInfo(BaseScene& scene, TownBars& bars)
    : name(scene.getWidget<Text>("labelName")),
      level(scene.getWidget<Text>("labelLevel")),
      combat(in<Text>(bars, "labelCombat")),
      gold(in<Text>(bars, "labelGold")),
      stone(in<Text>(bars, "labelStone")),
      stamina{RESOURCE_TI_LI, addAmount(bars, "labelPower"), addRim(in<Text>(bars, "labelPowerNext"))},
      energy{RESOURCE_JING_LI, addAmount(bars, "labelJingli"), addRim(in<Text>(bars, "labelJingliNext"))},
      headLayer(scene.getWidget("layerHead")),
      infoLayer(scene.getWidget("layerRoleInfo")) {
    // Twice a second keeps a countdown in whole seconds close to the clock; showNext does nothing
    // while the second is the same.
    scene.every(0.5, [this] {
        showNext(stamina);
        showNext(energy);
    });
}

void RoleInfo::refresh() {
    name.setText(model<ModelUser>().getName());
    updateTroopsLevel();
    updateCombat();
    updateResource();
    updateHeadIcon();
    // Built here the first time only; afterwards updateVip is called when the level rises.
    if (!vip) updateVip();
}

void RoleInfo::updateCombat() {
    combat.setText(model<ModelUser>().getRoleValue("combat").text());
}

void RoleInfo::updateTroopsLevel() {
    level.setText(std::to_string(model<ModelUser>().getLevel()));
}

void RoleInfo::updateVip() {
    // The digits are a finished picture of one number, so a new level replaces the whole node.
    if (vip) vip->remove();
    auto digits = getFontNum(VIP_DIGITS, model<ModelUser>().getVipLevel(), VIP_GAP);
    digits->setPosition(VIP_PLACE);
    digits->setScale(VIP_SCALE);
    vip = infoLayer.addChild(std::move(digits), 1);
}

// --- The head

void RoleInfo::updateHeadIcon() {
    const Value row = TableMetaHelper::getRow(DIC_HEAD_ICON, model<ModelUser>().getRoleValue("avatar"));
    Frame picture = engine().pictures.find("res/head/" + row["icon"].text());
    // Without a picture the old head stays, or the place stays empty if there was none.
    if (!picture.texture) return;
    // The window is built once; a later change of head swaps only the frame inside it.
    if (head) {
        head->setFrame(std::move(picture));
        return;
    }
    auto shape = std::make_shared<Sprite>("#mainScene/zhujiemian_touxiangzhezhao.png");
    shape->setSize(HEAD_WINDOW);
    shape->setPosition(HEAD_WINDOW.width / 2, HEAD_WINDOW.height / 2);
    auto window = std::make_shared<MaskNode>(std::move(shape));
    window->setThreshold(0.5f);
    window->setPosition(HEAD_PLACE);
    head = window->add<Sprite>(std::move(picture));
    const Size size = head->getSize();
    head->setScale(HEAD_SCALE);
    head->setAnchor(0, 0);
    // Centres the scaled picture and lets it stand 4 above the window's top. A picture of 200 by
    // 150 becomes 180 by 135 and is placed at x = (187 - 180) / 2 = 3.5 and y = 134 - 135 + 4 = 3.
    head->setPosition((HEAD_WINDOW.width - HEAD_SCALE * size.width) / 2,
                      HEAD_WINDOW.height - HEAD_SCALE * size.height + HEAD_RISE);
    headLayer.addChild(std::move(window), 1);
}

// --- Resources

// Whether the amount has changed since it was last shown.
static bool note(double& shown, double now) {
    // The remembered value starts at -1, so the first amount shown is no change and doesn't pulse.
    // After that 100 to 100 gives false and 100 to 120 gives true.
    const bool changed = shown >= 0 && shown != now;
    shown = now;
    return changed;
}

void RoleInfo::updateResource() {
    auto& user = model<ModelUser>();
    // Only stamina pulses; a change of energy is shown without it.
    if (show(stamina, user.getPhysicalMax())) pulse(*stamina.amount);
    show(energy, user.getJingliMax());
    const double coins = user.getRoleResource(RESOURCE_YOU_XI_BI),
                 diamonds = user.getRoleResource(RESOURCE_CHONG_ZHI_BI);
    gold.setText(numStringFormat(coins));
    stone.setText(numStringFormat(diamonds, SEVEN_DIGITS));
    if (note(shownGold, coins)) pulse(gold);
    if (note(shownStone, diamonds)) pulse(stone);
}

bool RoleInfo::show(Refilling& resource, double max) {
    const double amount = model<ModelUser>().getRoleResource(resource.code);
    // Leaves the text alone when neither number differs, as this is called for news about any
    // resource.
    if (amount == resource.shown && max == resource.shownMax) return false;
    resource.amount->clear();
    resource.amount->addText(numStringFormat(amount, FIVE_DIGITS), amount > max ? PLENTY : PALE);
    resource.amount->addText("/" + shortNumber(max), PALE);
    // Both are noted before they are combined. With the calls inside the || a changed amount would
    // skip the second one: going from 100/120 to 110/130 would leave 120 remembered as the
    // maximum.
    const bool changed = note(resource.shown, amount), grown = note(resource.shownMax, max);
    return changed || grown;
}

// When more comes, for as long as there is room for more.
void RoleInfo::showNext(Refilling& resource) {
    const auto& user = model<ModelUser>();
    const double wait = user.getRecovery(resource.code).untilNext(user.getServerTime());
    // Rounded up, so 0.4 seconds left still reads as one. At or above the maximum the result is 0,
    // which empties the text; so it is before the first show, when both values are -1.
    const int seconds = resource.shown < resource.shownMax ? static_cast<int>(std::ceil(wait)) : 0;
    if (seconds == resource.seconds) return;
    resource.seconds = seconds;
    resource.next->setText(seconds > 0 ? TimeUtil::formatTime(seconds) : "");
}
