/*
 * Shows the list of trials and, above it, the window in which one difficulty of a trial is chosen.
 * Both read ModelHeroTrial afresh whenever it raises its news, and the choice of difficulty is the
 * one piece of state kept here. A tap on an open card creates the second window with the trial's
 * number. From there the challenge button takes a line-up from the model and hands it to
 * SpecialEmbattleView, which leads on to the fight.
 */
#include "game/trials/hero/hero_trial_view.h"

#include "game/account/model_user.h"
#include "game/items/fastget_view.h"
#include "game/items/item_kind.h"
#include "game/items/prop_item.h"
#include "game/lineup/special_embattle_view.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/shader_util.h"
#include "game/text/texts.h"
#include "game/trials/hero/model_hero_trial.h"

#include <algorithm>

// --- All of them

// One trial, from 1: its title, and the pictures of the difficulties.
static std::string titleOf(int trial) {
    static constexpr const char* NAMES[] = {"shisushijia", "yincangshijia", "binggong"};
    return trial >= 1 && trial <= 3 ? std::string("#heroTrial/shilian_zi_") + NAMES[trial - 1] + ".png" : "";
}
// A number outside 1 to 3 gives an empty name rather than a read outside the array.
static std::string difficultyPicture(int difficulty) {
    static constexpr const char* NAMES[] = {"putong", "yingxiong", "wushuang"};
    return difficulty >= 1 && difficulty <= 3
               ? std::string("#heroTrial/shilian_zi_") + NAMES[difficulty - 1] + ".png"
               : "";
}

static void showTrial(Cell& cell, const HeroTrial& trial) {
    const bool isOpen = model<ModelHeroTrial>().isOpen(trial);
    const std::string rule = trial.row["herolimitsDetail"].text(), number = std::to_string(trial.id);
    auto& scene = cell.getWidget("scene");
    scene.setPicture("#heroTrial/shilian_tu_changjing" + number + ".jpg");
    if (!isOpen) ShaderUtil::doGray(scene);
    cell.setVisible("imgLock", !isOpen);
    cell.setPicture("imgTitle", titleOf(trial.id));
    cell.setVisible("bgDetail", isOpen && !rule.empty());
    cell.setText("labelDetail", rule);
    // What the trial still asks for stands here while it is closed. Once it is open, the
    // difficulty picture takes that place.
    cell.setText("labelProcess", "通关进度:  " + (isOpen ? "" : trial.row["conditionsDetail"].text()));
    // beaten is 0 before the first victory, and the pictures begin at 1, so the first difficulty
    // is shown until then.
    cell.setPicture("difficulty", difficultyPicture(std::max(1, trial.beaten)));
    cell.setVisible("difficulty", isOpen);
    cell.setText("labelNumToday", "今日次数: " + std::to_string(trial.getFightsLeft()));
    // Makes a handler that scales the card. Earlier actions are stopped first, or a quick press
    // and release would leave two of them pulling at the same scale. The card is held by
    // reference, so the handler mustn't outlive its cell.
    auto grow = [&card = cell.getWidget("card")](float scale) {
        return [&card, scale] {
            card.stopActions();
            card.run(scaleTo(0.1, scale));
        };
    };
    // The handlers copy isOpen and the number instead of keeping the trial, because the model
    // replaces its whole list when the server tells it anew. The next updateUI fills the cells
    // with the new state.
    cell.setHandle(
        "scene",
        [isOpen, id = trial.id, shrink = grow(1)] {
            shrink();
            if (isOpen) createWithMask<HeroTrialSel>(id, {.opacity = 216, .popup = true});
        },
        grow(1.1f), {}, grow(1));
}

HeroTrialView::HeroTrialView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("heroTrial0");
    loadLayout("heroTrial");
    setHandle("btn_back", [this] { close(); });
    listen(model<ModelHeroTrial>(), {ModelHeroTrial::HERO_TRIAL_INIT, ModelHeroTrial::HERO_TRIAL_FIGHT},
           [this] { updateUI(); });
    // Draws what is already known, since the request below sends nothing while the list is fresh.
    // The listener is bound before it, so the answer finds it in place.
    updateUI();
    model<ModelHeroTrial>().getBaseInfo_REQ();
}

void HeroTrialView::updateUI() {
    fillList("sv", model<ModelHeroTrial>().getTrials(), showTrial);
}

// --- One of them

static constexpr const char *DIFFICULTIES[] = {"Nor", "Mid", "Sup"},
                            *ICONS[] = {"#heroTrial/normal.png", "#heroTrial/hero.png",
                                        "#heroTrial/peerless.png"};

HeroTrialSel::HeroTrialSel(Value trial) : BaseView(moduleName, std::move(trial)) {
    const int id = config.integer();
    loadSheet("heroTrial0");
    loadLayout("selectDegree");
    setPicture("imgTitle", titleOf(id));
    listen(model<ModelHeroTrial>(), {ModelHeroTrial::HERO_TRIAL_INIT, ModelHeroTrial::HERO_TRIAL_FIGHT},
           [this] { showFightsLeft(); });
    showFightsLeft();
    for (int difficulty = 1; difficulty <= 3; difficulty++) {
        const std::string name = DIFFICULTIES[difficulty - 1];
        setPicture("icon" + name, ICONS[difficulty - 1]);
        setPicture("bt" + name, difficultyPicture(difficulty));
    }
    // A new level can open a difficulty, and the buttons' handlers keep the state of the run that
    // made them, so all of them are set again.
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] { showDifficulties(); });
    showDifficulties();
    setHandle("btnClose", [this] { close(); });
    // chosen is read when the button is tapped, so the latest choice counts.
    setHandle("btn_challenge", [this, id] {
        SpecialEmbattleView::show(model<ModelHeroTrial>().getLineUp(id, chosen));
        close();
    });
}

void HeroTrialSel::showDifficulties() {
    const int level = model<ModelUser>().getLevel();
    for (int difficulty = 1; difficulty <= 3; difficulty++) {
        const std::string name = DIFFICULTIES[difficulty - 1];
        const Value row = ModelHeroTrial::getDifficultyData(config.integer(), difficulty);
        // A difficulty without a row counts as closed; its button is hidden below.
        const bool isOpen = !row.isNothing() && level >= row["limitlv"].integer();
        Widget& button = getWidget("btn" + name);
        button.setVisible(!row.isNothing());
        setVisible("lock" + name, !isOpen);
        // Both directions are needed as this runs more than once: a button made grey earlier must
        // get its colours back when the level suffices.
        isOpen ? ShaderUtil::undoGrays(button) : ShaderUtil::doGrays(button);
        setHandle("btn" + name, [this, isOpen, difficulty, row] {
            if (isOpen) return choose(difficulty);
            FastgetView::showForLevel("队伍等级" + row["limitlv"].text() + "级开启");
        });
        // Chooses the lowest open difficulty, as chosen is 0 only until the first choice. A later
        // run after a new level leaves the player's own choice alone.
        if (isOpen && !chosen) choose(difficulty);
    }
    // With no open difficulty chosen stays 0, and the button is switched off so that no line-up is
    // asked for difficulty 0.
    display::setBtnEnabled(getWidget("btn_challenge"), chosen > 0);
}

// Before the server has told of the trial there is no entry, and the text stays as it is.
void HeroTrialSel::showFightsLeft() {
    if (const HeroTrial* trial = model<ModelHeroTrial>().getTrial(config.integer()))
        setText("num", "挑战次数： " + std::to_string(trial->getFightsLeft()));
}

void HeroTrialSel::choose(int difficulty) {
    chosen = difficulty;
    for (int other = 1; other <= 3; other++)
        setVisible(std::string("frame") + DIFFICULTIES[other - 1], other == chosen);
    const Value row = ModelHeroTrial::getDifficultyData(config.integer(), difficulty);
    fillList("prizeNode", sumAwards(row["winSomething"]), [](const Value& award) {
        auto thing = PropItem::ofAward(award);
        const ItemKind kind = itemKindOf(thing->config);
        // The comparison relies on the order of ItemKind: Equipment and whatever is declared after
        // it show no count, and neither do gifts.
        if (kind == ItemKind::Gift || kind >= ItemKind::Equipment) thing->setNumString("");
        return thing;
    });
}
