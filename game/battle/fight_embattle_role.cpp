/*
 * Draws one fighter's tile in a formation and keeps it in step with the Fighter it refers to.
 * refresh() reads hit points and rage and moves the tile between Dead and Idle, while Attacker and
 * Defender come from outside through setState(). The lights are made on first use, stay as
 * children and are merely hidden, so a tile can light up again and again. Healing runs beside the
 * state: an effect first, then a number that rises and removes itself.
 */
#include "game/battle/fight_embattle_role.h"

#include "engine/engine.h"
#include "game/battle/hit_number.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/shader_util.h"

#include <algorithm>

static constexpr Size SIZE{56, 75}, FRAME{58, 19}, BAR{52, 5};
static constexpr Vec2 CENTRE{SIZE.width / 2, SIZE.height / 2};
// A head is drawn that wide, and cut to the frame.
static constexpr float HEAD = 84;
static constexpr const char* FOLDER = "commonFight/";

// The upper middle of a head, as much as fits into the frame.
static Frame cutHead(const std::string& icon) {
    Frame head = engine().pictures.get("res/head/" + icon).square();
    // Source pixels for one drawn unit. A head 168 wide gives 2, so the cut is 112 by 150 pixels
    // and begins 28 pixels from the left.
    const float pixels = head.rect.width / HEAD;
    head.rect.x += (head.rect.width - SIZE.width * pixels) / 2;
    head.rect.width = SIZE.width * pixels;
    head.rect.height = SIZE.height * pixels;
    return head;
}

FightEmbattleRole::FightEmbattleRole(const Fighter& fighter) : fighter(fighter) {
    setSize(SIZE);
    portrait = add<Sprite>();
    if (!fighter.icon.empty()) portrait->setFrame(cutHead(fighter.icon));
    portrait->setSize(SIZE);
    portrait->setPosition(CENTRE);
    add<Sprite>("#fight/formation_rim.png")->setPosition(CENTRE);
    frame = add<Sprite>("#fight/zhandou-tiao-dikuang.png");
    frame->setSize(FRAME);
    frame->setAnchor(0, 0);
    frame->setPosition(-1, 0);
    auto bar = [this](const char* picture, float y) {
        auto* made = add<ProgressSprite>(picture);
        made->setSize(BAR);
        made->setAnchor(0, 0);
        made->setPosition(2, y);
        return made;
    };
    hp = bar("#fight/zhandou-tiao-xuetiao.png", 10);
    mp = bar("#fight/zhandou-tiao-nuqitiao.png", 2);
    refresh();
}

void FightEmbattleRole::refresh() {
    // Without a maximum the bar is empty, which also avoids a division by zero.
    const double percent = fighter.maxHp > 0 ? fighter.initHp * 100 / fighter.maxHp : 0;
    hp->setPercent(static_cast<float>(percent));
    mp->setPercent(fighter.isDead() ? 0 : static_cast<float>(std::min(fighter.power, 100.)));
    // Changes state only on the step between living and dead, so a refresh in the middle of a hit
    // leaves Attacker or Defender lit.
    if (fighter.isDead() != (state == State::Dead)) setState(fighter.isDead() ? State::Dead : State::Idle);
}

void FightEmbattleRole::setState(State to) {
    // Compares with the old state, so this must come before the assignment. The grey is switched
    // once at each crossing, not at each call.
    if ((to == State::Dead) != (state == State::Dead))
        for (Sprite* picture : {portrait, frame})
            to == State::Dead ? ShaderUtil::doGray(*picture) : ShaderUtil::undoGray(*picture);
    state = to;
    switch (to) {
    case State::Attacker:
        light(flash, "F_zhenxingjingong_start_hong", false);
        flash->onEnd = [this] {
            flash->setVisible(false);
            light(attack, "F_zhenxingjingong", true);
        };
        break;
    case State::Defender:
        light(defence, "F_zhenxingfangshou", true);
        break;
    // Dead and Idle put the lights out. Attacker and Defender don't clear each other's, so Idle
    // has to come between two actions.
    default:
        stopAllEffect();
    }
}

// Takes the pointer by reference, so that the new animation lands in the member and is found at
// the next call.
void FightEmbattleRole::light(FrameAnimation*& effect, const char* name, bool loop) {
    if (!effect) {
        effect = add<FrameAnimation>(FOLDER + std::string(name));
        effect->setPosition(CENTRE);
    }
    effect->setVisible(true);
    effect->play(name, loop);
}

void FightEmbattleRole::stopAllEffect() {
    for (FrameAnimation* effect : {flash, attack, defence})
        if (effect) {
            effect->stop();
            effect->setVisible(false);
        }
}

void FightEmbattleRole::doJiaXueEffect(double amount) {
    FrameAnimation* healing = EffectMgr::playOnce(*this, "shouji_jiaxue", FOLDER);
    healing->setPosition(CENTRE);
    healing->onEnd = [this, amount] { popNum(amount); };
}

void FightEmbattleRole::popNum(double amount) {
    auto number = healingNum(amount);
    number->setScale(0.65f);
    // The front column's numbers run out over the field, the others' rise above the formation.
    const int column = (fighter.position - 1) / 3;
    // Positions count from 1, three to a column: 1 to 3 give column 0, 5 gives (5 - 1) / 3 = 1.
    const bool isLeft = fighter.camp == Camp::Left;
    if (column == 0) {
        number->setAnchor(isLeft ? 0 : 1, 1);
        number->setPosition(isLeft ? SIZE.width : 0, CENTRE.y);
    } else {
        number->setAnchor(isLeft ? 0 : 1, column == 1 ? 1 : 0);
        number->setPosition(CENTRE.x, column == 1 ? 69.5f : 101.5f);
    }
    addChild(number);
    // Rises, waits and fades within one second, then leaves the tree, so numbers don't pile up on
    // the tile.
    number->run(sequence(moveBy(0.2, {0, 64}), delay(0.3), fadeOut(0.5), removeSelf()));
}
