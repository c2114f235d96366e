#include "engine/scene/color_layer.h"
#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/text/effect_constants.h"

#include <algorithm>

namespace {

// How a state shows itself on its target.
struct StateLook {
    BuffType state;
    std::string_view name;
    const char* sound;
    // What breaks open first, and how long it is alone; "" for nothing.
    const char* opening;
    double alone;
    const char* effect;
    // Above the ground; the others stand where blows land.
    float height;
    // What he looks like meanwhile.
    Color color;
};
constexpr StateLook LOOKS[] = {
    {BuffType::Bingdong,
     effect::EFFECT_BINGDONG,
     "effect_buff_bingdong",
     "",
     0,
     "effect_lianji2_bing_bingdong",
     0,
     {140, 200, 255}},
    {BuffType::Shihua,
     effect::EFFECT_SHIHUA,
     "effect_buff_shihua",
     "effect_lianji7_tubaodian",
     0.3,
     "effect_lianji7_tu_tengfei",
     0,
     {170, 160, 150}},
    {BuffType::Zhuoshao,
     effect::EFFECT_ZHUOSHAO,
     "effect_buff_zhuoshao",
     "effect_lianji5_huobaodian2",
     0.5,
     "effect_lianji5_huo_zhuoshao",
     144,
     {255, 170, 130}},
    {BuffType::Baoyi, effect::EFFECT_BAOYI, "effect_buff_baoyi", "", 0, "baoyi", 0, {}}};

} // namespace

// Everything lights up and darkens again. Brighter, or more often, it would hurt the eyes of some.
static Node* flicker(Battlefield& field) {
    const Size size = field.getSize();
    auto* light = field.overlay->add<ColorLayer>(Color{}, size);
    light->setBlend(Blend::Brighten);
    light->setOpacity(0);
    light->run(forever(sequence(fadeTo(0.2, 90), fadeTo(0.25, 10))));
    return light;
}

Script befall(Battlefield& field, FightRole& target, BuffType state) {
    constexpr double SHOWN = 1.8, BEFORE_PURSUIT = 1;
    constexpr float SLOWER = 0.8f, SIZE = 1.3f;
    const StateLook* look = std::ranges::find(LOOKS, state, &StateLook::state);
    if (look == std::end(LOOKS)) co_return;
    Node& area = *target.getParent();
    const Vec2 at = target.getHitPosition();
    if (target.fighter.effectType != BuffType::Baoyi) target.fighter.effectType = state;
    field.view.setSlowMotion(SLOWER);
    field.playSound(look->sound);
    field.playEffect(area, std::string("commonFight/") + look->opening, look->opening, at);
    co_await look->alone;

    // Ice covers the middle of the screen.
    const bool isIce = state == BuffType::Bingdong;
    const Vec2 middle{field.getSize().width / 2, field.getSize().height / 2},
        place = isIce              ? middle - field.ground->getPosition()
                : look->height > 0 ? Vec2{at.x, look->height}
                                   : at;
    auto effect = field.playEffect(isIce ? *field.effects : area, std::string("commonFight/") + look->effect,
                                   look->effect, place);
    effect->setScale(SIZE);
    if (state == BuffType::Shihua) effect->play(look->effect, true);
    target.enterState(look->name, look->color, state == BuffType::Shihua, effect.get());
    target.dress();
    Weak<Node> light = state == BuffType::Baoyi ? flicker(field) : nullptr;
    if (field.fight.isPursuitNext())
        co_await BEFORE_PURSUIT;
    else if (isIce || state == BuffType::Baoyi)
        co_await gone(effect);
    else
        co_await SHOWN;
    if (light) light->remove();
    field.view.setSlowMotion();
    if (!field.fight.isPursuitNext()) {
        target.leaveState();
        co_return;
    }
    // The pursuit finds him as he stands.
    target.hold(true);
    if (effect) effect->pause();
}
