/*
 * Draws one star of the map and keeps its look in step with ModelDestiny. Every star compares its
 * id with getSkyfateIndex, the id of the last star lit: up to it a star is lit, the one after it
 * carries a guiding light, and later ones stay dark. update applies this when the cell is built
 * and after each lighting. Touches only show and hide the tip.
 */
#include "game/destiny/destiny_circle_cell.h"

#include "engine/engine.h"
#include "engine/scene/label.h"
#include "engine/scene/mask_node.h"
#include "engine/scene/nine_slice.h"
#include "engine/sound/audio.h"
#include "game/items/model_award_type.h"
#include "game/stage/effect_mgr.h"
#include "game/text/texts.h"

// Which stars lie above others, by what their tips may cover.
static constexpr int PLAIN = 3, WITH_TIP = 4, PRESSED = 5;
static constexpr Vec2 MIDDLE{DestinyCircleCell::SIDE / 2, DestinyCircleCell::SIDE / 2};

// With no text the node stays empty, so callers can show and hide it without asking. The label is
// made before the box because its width decides the box's: 100 wide text gives a box of 140.
DestinyRewardTip::DestinyRewardTip(const std::string& rewardTips) {
    static constexpr float RIM = 20, HEIGHT = 53;
    if (rewardTips.empty()) return;
    auto label = std::make_shared<Label>(
        rewardTips, TextStyle{.size = 24, .outline = {20, 16, 15, 255}, .outlineWidth = 2});
    auto* box =
        add<NineSlice>("res/img/destiny/tips_dikuang_25.png", Size{label->getSize().width + 2 * RIM, HEIGHT});
    box->setAnchor(0.5f, 0);
    label->setPosition(0, HEIGHT / 2);
    addChild(std::move(label));
}

// The cell keeps a reference to the star, so the star's data must outlive it.
DestinyCircleCell::DestinyCircleCell(const DestinyStar& star)
    : star(star),
      unlit(add<Sprite>("#destiny/tianming_xing_hui.png")),
      lit(add<Sprite>("#destiny/tianming_xing_liang.png")) {
    setSize({SIDE, SIDE});
    setAnchor(0.5f, 0.5f);
    setPosition(star.location);
    for (Sprite* picture : {unlit, lit}) picture->setPosition(MIDDLE);
    auto halo = std::make_shared<Sprite>("#destiny/halo.png");
    halo->setBlend(Blend::Additive);
    halo->setPosition(MIDDLE);
    // As a child of the lit picture, the halo appears, hides and grows with it.
    lit->addChild(std::move(halo), -1);
    // No flare here, or the last star would flare up each time the map is built.
    update(false);
    if (star.hasLastingTip) {
        setPressed(true);
        // Must follow setPressed, which has just raised the star to PRESSED. A star under the
        // finger then still lies above the lasting tips.
        setOrder(WITH_TIP);
    } else {
        setOrder(PLAIN);
        listenToTouches({.began =
                             [this](const Touch& touch) {
                                 if (!containsPoint(touch.point)) return false;
                                 setPressed(true);
                                 return true;
                             },
                         .ended = [this](const Touch&) { setPressed(false); },
                         .cancelled = [this](const Touch&) { setPressed(false); }});
    }
}

// The tip is built at the first press and afterwards only shown or hidden.
void DestinyCircleCell::setPressed(bool on) {
    static constexpr float ABOVE = 10;
    if (!tip) {
        tip = add<DestinyRewardTip>(star.rewardTips);
        tip->setPosition(MIDDLE.x, SIDE + ABOVE);
        tip->setOrder(1);
    }
    tip->setVisible(on);
    setOrder(on ? PRESSED : PLAIN);
}

// With 7 as the last star lit, star 7 may flare, star 8 gets the guiding light, and star 9 shows
// just its unlit picture.
void DestinyCircleCell::update(bool mayFlare) {
    const int last = model<ModelDestiny>().getSkyfateIndex();
    const bool isLit = star.id <= last;
    unlit->setVisible(!isLit);
    lit->setVisible(isLit);
    showHead(!isLit && star.showsHead);
    // Takes away the guiding light that the star carried while it was next.
    if (isLit && effect) effect->remove();
    if (isLit && mayFlare && star.id == last) {
        effect = EffectMgr::playOnce(*this, "effect_tianming_jihuo");
        engine().audio->playSound("res/sound/normalSound/tianming.mp3");
        lit->setScale(0.3f);
        // The check for an effect keeps repeated updates from stacking lights.
        lit->run(eased(ease::backOut(), scaleTo(0.5, 1)));
    } else if (star.id == last + 1 && !effect) {
        effect = add<FrameAnimation>("common/effect_tianming_dianliang");
        effect->play("effect_tianming_dianliang_tishi", true);
        effect->setPosition(MIDDLE);
        effect->setOrder(-1);
    }
}

// The face of the partner whom the award is for, cut round.
void DestinyCircleCell::showHead(bool on) {
    static constexpr float FACE = 74;
    if (!on && head) {
        head->remove();
        head = nullptr;
    }
    // A face that is already there is kept, so repeated updates build nothing new.
    if (!on || head) return;
    // Only the first award of the star decides the face. If it has no row, the star goes without.
    const Value award = awardSplit(star.something)[0], row = ModelAwardType::getAward(award[0], award[1]);
    if (row.isNothing()) return;
    auto* cut = add<MaskNode>(std::make_shared<Sprite>("#destiny/tianming_touxiang_zhezhao.png"));
    cut->add<Sprite>(engine().pictures.get("res/head/" + row["icon"].text()).square())->setSize({FACE, FACE});
    cut->setPosition(MIDDLE);
    head = cut;
}
