/*
 * Shows the player's place among the families and starts what he can do there: line up, reset, buy
 * chests or look at the next team. It draws everything from ModelHiddenFamily in showRun(), which
 * runs once after opening and then at each RUN_CHANGED. While a fight is on, showRun() does
 * nothing, and the news raised when the fight ends makes up for it. shownHost remembers who was
 * drawn last; it tells whether anything is known yet and which animation fits the change.
 */
#include "game/trials/family/hidden_family_view.h"

#include "engine/engine.h"
#include "game/common/price.h"
#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/lineup/special_embattle_view.h"
#include "game/session/def_modules.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/shader_util.h"
#include "game/trials/family/family_rewards.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/hidden_family_addition.h"
#include "game/trials/family/hidden_family_chest_view.h"
#include "game/trials/family/model_hidden_family.h"
#include "game/trials/questions.h"

using namespace HiddenFamilies;

HiddenFamilyView::HiddenFamilyView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("hiddenfamily0");
    loadLayout("hiddenView");
    EffectMgr::playForever(getWidget("Button_21"), "tiaozhanUIanniu_effect");
    EffectMgr::playForever(getWidget("fire"), "yincangshijia_huo");
    EffectMgr::playForever(getWidget("btnChest"), "chouka_biankuang_effect");
    setHandles();

    auto& family = model<ModelHiddenFamily>();
    listen(family, ModelHiddenFamily::RUN_CHANGED, [this] { showRun(); });
    // While the rewards are shown the stage parts are hidden, and they come back when the rewards
    // end.
    listen(model<FamilyRewards>(), FamilyRewards::BEGINS, [this] { setVisible("stageParts", false); });
    listen(model<FamilyRewards>(), FamilyRewards::ENDS, [this] { setVisible("stageParts", true); });
    setChestBox();
    setKnown(false);
    // It opens with what is known, and follows what the server says now.
    after(0, [this] { showRun(); });
    // The listener is in place before this is sent, so the answer reaches showRun() as news.
    family.getDetails_REQ();
}

// Before the server has told how far the player is there is nothing to do.
void HiddenFamilyView::setKnown(bool isKnown) {
    // Both buttons need a run: one resets it, the other shows the team of its host.
    for (const char* button : {"Button_12", "btnCheck"}) display::setBtnEnabled(getWidget(button), isKnown);
    setText("Label_44", isKnown ? TableMetaHelper::getSystemByKey("CHALLENGE_MIN_LEVEL").text() +
                                      "级以上的伙伴可以参加隐藏世家试炼"
                                : "门童正在通报，请稍候…");
}

void HiddenFamilyView::setHandles() {
    setHandle("Button_5", [this] { close(); });
    setHandle("Button_11", [] { goToModule(MODULE_SHOP_FAMILY); });
    setHandle("Button_12", [this] { reset(); });
    setHandle("Button_21", [this] { openLineUp(); });
    setHandle("btnChest", [] { createWithMask<HiddenFamilyChestView>({}, {.opacity = 220, .popup = true}); });
    setHandle("btnCheck", [this] {
        if (shownHost) CompetitionRoomBattlePreView::showTeam(getTeam(shownHost));
    });
    // The rules are there as long as the finger is, and after a mere tap until the next touch.
    auto hideHelp = [this] { setVisible("help", false); };
    auto letGo = [this, hideHelp] {
        constexpr double TAP = 0.4;
        // Held for a second, the rules vanish on release; after a touch of 0.2 seconds they stay,
        // and a touch on them closes them.
        if (engine().stage.now() - helpSince > TAP) hideHelp();
    };
    auto showHelp = [this] {
        helpSince = engine().stage.now();
        setVisible("help", true);
    };
    // The small functions are copied into the handlers, since the local ones end with setHandles()
    // while the handlers live on.
    setHandle("Button_15", letGo, showHelp, {}, hideHelp);
    setHandle("help", {}, hideHelp);
}

// --- How far the player is

void HiddenFamilyView::showRun() {
    // The model takes over the outcome as soon as the challenge is answered. Without this the next
    // host would be seen before the battle that leads to him.
    if (model<ModelHiddenFamily>().isFighting()) return;
    setChestBox();
    const FamilyRun* run = model<ModelHiddenFamily>().getRun();
    if (!run) return;
    // Must come before showHost(), which sets shownHost; afterwards the buttons stay enabled for
    // as long as the view lives.
    if (!shownHost) setKnown(true);
    const bool isOver = run->schedule == FamilyRun::Complete;
    setVisible("imgResetIcon", isOver);
    setVisible("Button_21", !isOver);
    showFamilies(familyOf(run->host));
    showHost(*run);
    setVisible("bonusPanel", !run->additions.empty());
    showBonuses(*this, "layAttribute", run->additions);
    setTipResetFree(*run);
    controlResetBreathing();
    // Also reached when the view opens with a bonus still owed from before, so the choice isn't
    // lost by leaving.
    if (run->schedule == FamilyRun::BonusOwed) model<FamilyRewards>().offerBonus();
}

// The one that is visited now stands out; others where the player has never been are grey.
void HiddenFamilyView::showFamilies(int current) {
    constexpr float ASIDE = 0.7f;
    // Comes from the furthest host ever beaten and not just from this run, so a family reached
    // earlier keeps its colours after a reset.
    const int furthest = model<ModelHiddenFamily>().getFurthestFamily();
    setVisible("layConCircle", true);
    for (int family = 1; family <= COUNT; family++) {
        const std::string number = std::to_string(family);
        const bool isCurrent = family == current, isKnown = family <= furthest;
        Widget &sign = getWidget("sign" + number), &name = getWidget("name" + number);
        setVisible("ring" + number, isCurrent);
        sign.setScale(isCurrent ? 1 : ASIDE);
        name.setPicture(getShortName(family, isCurrent));
        // Both branches are needed, because the same widgets are drawn again at each news and a
        // family may have become known since.
        isKnown || isCurrent ? ShaderUtil::undoGray(sign) : ShaderUtil::doGray(sign);
        // The name is more generous than the sign: each family up to the current one is coloured,
        // even beyond the furthest known.
        isKnown || family <= current ? ShaderUtil::undoGray(name) : ShaderUtil::doGray(name);
    }
}

// The next one steps forward, and the sword with his number falls.
void HiddenFamilyView::showHost(const FamilyRun& run) {
    // The old host is kept for choosing the animation. An unchanged host ends the method, or each
    // piece of news would build the figure again and replay his entrance.
    const int before = std::exchange(shownHost, run.host);
    if (before == run.host) return;
    const Value npc = getNpcDic(run.host);
    Widget& place = getWidget("Panel_role");
    place.removeChildren();
    // A host without a row leaves the place empty; the old figure is already gone.
    if (!npc.isNothing()) {
        auto* figure = place.add<SkeletonAnimation>(npc);
        figure->setPosition(place.getSize().width / 2, place.getSize().height);
        // All of him stands above his name.
        figure->setScale(0.72f);
        figure->setAnimation();
        figure->setTimeScale(0.3f);
    }
    const std::string name = npc["nameIcon"].text();
    setVisible("card", !name.empty());
    setPicture("imgName", "res/img/npcname/" + name);
    setPicture("imgFamily", getNamePicture(familyOf(run.host)));
    setPicture("imgNumeral", getNumeral(run.host));
    // From 305 to 306 is the next host, from 309 to 401 the next family as well. The first
    // showing, where before is 0, and a step back such as 305 to 101 after a reset count as
    // neither and play "arrives".
    const bool isNext = before && run.host > before,
               isNextFamily = isNext && familyOf(run.host) > familyOf(before);
    getLayout().play(isNextFamily ? "nextFamily" : isNext ? "nextHost" : "arrives");
}

void HiddenFamilyView::setChestBox() {
    setVisible("btnChest", !model<ModelHiddenFamily>().getChests().empty());
}

void HiddenFamilyView::setTipResetFree(const FamilyRun& run) {
    // Asks for the price of the coming reset: after two resets today it is the third one's.
    const Price price = Price::inParameter("CHALLENGE_RESETS_STRING", run.resetCount + 1);
    // An amount of 0 counts as free only where the price names a currency.
    setVisible("tagFree", price.currency && price.amount <= 0);
}

// When nobody is left who could fight, only a new beginning helps.
void HiddenFamilyView::controlResetBreathing() {
    const bool isLost = model<ModelHiddenFamily>().isLost();
    // Acts only when the state changes; otherwise each piece of news would start the movement from
    // the beginning.
    if (std::exchange(isBreathing, isLost) == isLost) return;
    Widget& button = getWidget("Button_12");
    button.stopActions();
    // Stopped halfway, the button would keep whatever size it had, so it is set back before it
    // rests or starts to shrink to 0.9 and grow again.
    button.setScale(1);
    if (isLost)
        button.run(forever(sequence(eased(ease::exponentialIn(), scaleTo(1.5, 0.9f)),
                                    eased(ease::exponentialOut(), scaleTo(1.5, 1)))));
}

// --- What he does there

void HiddenFamilyView::openLineUp() {
    if (!shownHost) return;
    SpecialEmbattleView::show(model<ModelHiddenFamily>().getLineUp(), 200);
}

void HiddenFamilyView::reset() {
    auto& family = model<ModelHiddenFamily>();
    const FamilyRun* run = family.getRun();
    if (!run) return;
    // False when the run is complete or all partners have fallen, so that the question can differ
    // when a reset costs no progress.
    const bool canGoOn = run->schedule != FamilyRun::Complete && !family.isLost();
    askToResetHiddenFamily(
        [&family] { return family.getRun()->resetCount; }, canGoOn,
        lifetime().guard([this, &family] { family.resetRun_REQ(untilAnswered("Button_12")); }));
}
