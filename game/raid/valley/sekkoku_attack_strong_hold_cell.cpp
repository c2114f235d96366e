/*
 * Shows one stronghold and answers taps on it, in the player's own valley or in a friend's.
 * update() reads the models afresh and sets what its branch shows, so it may be repeated with
 * every piece of news; between two calls the cell remembers only the nodes that it has added. The
 * card and the attack effect stand in the layer `above`, not in the cell, and so need positions on
 * the map. tap() asks the models again and doesn't rely on what was drawn last.
 */
#include "game/raid/valley/sekkoku_attack_strong_hold_cell.h"

#include "engine/scene/sprite.h"
#include "game/account/model_user.h"
#include "game/items/fastget_view.h"
#include "game/raid/income/sekkoku_attack_reward_view.h"
#include "game/raid/line_up/sekkoku_attack_battle_view.h"
#include "game/raid/line_up/sekkoku_attack_garrison_card.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/shader_util.h"

using Raid = ModelSekkokuAttack;

static constexpr Color WHITE{255, 255, 255}, RED{255, 0, 0};

// The tables name the upper left corner of a plate of this size. Whatever is written there has its middle.
static constexpr Size PLATE{117, 27};

static std::string pictureOf(const Stronghold& stronghold) {
    return "#sekkokuAttack/" + stronghold.imgIcon;
}

// `stronghold` and `above` are kept as references and must outlive the cell. The cell is as big as
// the picture of its building; card and effects are placed by that size.
SekkokuAttackStrongHoldCell::SekkokuAttackStrongHoldCell(const Stronghold& stronghold, bool isFriends,
                                                         Node& above, std::function<bool()> isFree)
    : Cell("SekkokuAttackStrongHold", Sprite(pictureOf(stronghold)).getSize()),
      stronghold(stronghold),
      isFriends(isFriends),
      above(above),
      isFree(std::move(isFree)) {
    setPosition(stronghold.at);
    setPicture("building", pictureOf(stronghold));
    // From the corner to the middle it is half a plate to the right and half a plate down: (10,
    // 50) becomes (68.5, 36.5).
    getWidget("plate").setPosition(stronghold.plate + Vec2{PLATE.width / 2, -PLATE.height / 2});
    // What stands above and below the building belongs to it.
    for (const char* part : {"building", "plate", "attackSign", "card", "robbed", "disheartened"})
        setHandle(part, [this] { tap(); });
    breathe("plus", 0.85f);
    for (const char* trouble : {"robbed", "disheartened"}) breathe(trouble, 1.25f);
    update();
}

// A position in the layer `above`, not in the cell: a building of 200 x 150 at (300, 200) has its
// card at (460, 360). The map lets its marching cards start and arrive here, too.
Vec2 SekkokuAttackStrongHoldCell::getCardSpot() const {
    return stronghold.at + Vec2{getSize().width - 40, getSize().height + 10};
}

void SekkokuAttackStrongHoldCell::breathe(const char* name, float to) {
    Widget& widget = getWidget(name);
    // The way back leads to the scale that the widget has at this moment. A second call in the
    // middle of a breath would take that size for the resting one.
    widget.run(forever(sequence(scaleTo(1, to), scaleTo(1, widget.getScaleX()))));
}

// --- How things stand

void SekkokuAttackStrongHoldCell::update() {
    isFriends ? showFriends() : showOwn();
}

static void setGrey(Widget& building, bool on) {
    on ? ShaderUtil::doGrays(building) : ShaderUtil::undoGrays(building);
}

void SekkokuAttackStrongHoldCell::showOwn() {
    const auto& raid = model<Raid>();
    const Raid::State state = raid.getCaptureStateIndex(stronghold);
    const Capture* capture = raid.getStrongHoldSocketDataById(stronghold.id);
    // A held stronghold shows one thing at a time: an explorer comes before a chest, and the plus
    // appears when there is neither. `capture` is read only for a held stronghold, which must
    // therefore have one.
    const bool isHeld = state == Raid::State::Held, isAttackable = state == Raid::State::Attackable,
               isExplored =
                   isHeld && model<ModelRaidTeams>().getPartners().getExplorer(stronghold.id).heroKey > 0,
               hasChest = isHeld && !isExplored && capture->hasChest();
    setGrey(getWidget("building"), !isHeld && !isAttackable);
    setVisible("plate", state != Raid::State::OutOfReach);
    // The level matters until the stronghold is held: "Lv.30 " stands before the name till then,
    // in red if the player's level is too low.
    showName(isHeld ? stronghold.name : "Lv." + std::to_string(stronghold.level) + " " + stronghold.name,
             state == Raid::State::LevelTooLow ? RED : WHITE);
    setVisible("imgFull", isHeld && raid.isShowFSRewardByFatherKey(stronghold.id));
    setVisible("plus", isHeld && !isExplored && !hasChest);
    setVisible("chest", hasChest);
    setVisible("attackSign", isAttackable);
    // For a stronghold that isn't held the key is 0, which takes away a card from earlier.
    showCard(isHeld ? model<ModelRaidTeams>().getMaxPartnerLv(stronghold.id).heroKey : 0);

    const Vec2 middle{getSize().width / 2, getSize().height / 2};
    // This effect lies in the layer `above`, so the stronghold's own position is added. The next
    // one is a child of the cell and needs only the middle.
    showEffect(attack, isAttackable, "effect_xuegugongfa_1", above,
               stronghold.at + Vec2{middle.x, getSize().height + 30});
    showEffect(exploring, isExplored, "effect_xuegugongfa_2", *this, middle);
    const Size chest = getWidget("chest").getSize();
    showEffect(flash, hasChest, "baoxiang_1", getWidget("chest"), {chest.width / 2, chest.height / 2});
    // Without a chest showEffect() leaves `flash` null.
    if (flash) flash->setOrder(-1);
}

void SekkokuAttackStrongHoldCell::showFriends() {
    const Capture* capture = model<ModelRaidFriends>().getOtherCapturesByBassId(stronghold.id);
    // Without a capture in the friend's data the building is grey and has no plate or sign of
    // trouble.
    setGrey(getWidget("building"), !capture);
    setVisible("plate", capture);
    showName(stronghold.name, WHITE);
    setVisible("robbed", capture && capture->negative == Capture::Robbed);
    setVisible("disheartened", capture && capture->negative == Capture::Disheartened);
}

void SekkokuAttackStrongHoldCell::showName(const std::string& text, Color color) {
    setText("labelName", text);
    getWidget("labelName").setColor(color);
}

void SekkokuAttackStrongHoldCell::showCard(int64_t heroKey) {
    setVisible("card", heroKey > 0);
    if (heroKey == 0) {
        // The card isn't a child of the cell, so it is removed here by its pointer, which is
        // cleared at the same time. Another hero in the same place reuses the card.
        if (card) std::exchange(card, nullptr)->remove();
        return;
    }
    if (!card) {
        card = above.add<SekkokuAttackGarrisonCard>();
        card->setScale(0.7f);
        card->setPosition(getCardSpot());
    }
    card->show(heroKey);
}

void SekkokuAttackStrongHoldCell::showEffect(Node*& effect, bool on, const char* name, Node& place, Vec2 at) {
    // Whether the effect is on is told by its pointer alone. If nothing has changed it is left to
    // run, so that an update doesn't start it anew.
    if (on == (effect != nullptr)) return;
    if (!on) return std::exchange(effect, nullptr)->remove();
    effect = place.addChild(EffectMgr::getEffect(name, true));
    effect->setPosition(at);
}

// --- What a tap leads to

static void tellWhatOpens(const Stronghold& stronghold) {
    // The level is named first, even if the stronghold before this one is missing as well. A
    // player of level 20 reads about level 30, and about the conquest only once he has reached
    // that.
    if (model<ModelUser>().getLevel() < stronghold.level)
        return FastgetView::showForLevel("队伍等级达到" + std::to_string(stronghold.level) + "级开启");
    const Stronghold* before = RaidTables::getCaptureRowDicById(stronghold.beforeKey);
    AlertView::showMessage(before ? "占领" + before->name + "后开启" : "尚未开启");
}

void SekkokuAttackStrongHoldCell::tap() {
    if (isFriends) {
        const Capture* capture = model<ModelRaidFriends>().getOtherCapturesByBassId(stronghold.id);
        // At a friend's only a stronghold in trouble opens anything; a tap on another one does
        // nothing.
        if (capture && capture->negative != Capture::None) SekkokuAttackRewardView::show(stronghold, true);
        return;
    }
    const Raid::Tap leadsTo = model<Raid>().getStrongHoldClickControlIndex(stronghold);
    // What is closed explains itself even while `isFree` says no. That holds back only the windows
    // below, during the time from a victory to the end of the march.
    if (leadsTo == Raid::Tap::Closed) return tellWhatOpens(stronghold);
    if (!isFree()) return;
    if (leadsTo == Raid::Tap::Attack)
        SekkokuAttackBattleView::show(stronghold, RaidTeam::Attack);
    else
        SekkokuAttackRewardView::show(stronghold);
}
