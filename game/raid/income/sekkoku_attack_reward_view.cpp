/*
 * Holds the pages for exploring and defending a stronghold behind two tabs and picks the one that
 * fits its state. At the player's own stronghold, news of the model leads to follow(), which
 * changes the page or closes the window. Sending somebody out goes from the idle page through the
 * chooser to the setting-out page, and the news that he is exploring then brings the reward page.
 * At a friend's one tab is open, and the window watches just for the loss of the stronghold.
 */
#include "game/raid/income/sekkoku_attack_reward_view.h"

#include "game/raid/exploring/sekkoku_attack_add_patrol_view.h"
#include "game/raid/exploring/sekkoku_attack_patrol_pattern_view.h"
#include "game/raid/exploring/sekkoku_attack_select_view.h"
#include "game/raid/income/sekkoku_attack_defense_reward_cell.h"
#include "game/raid/income/sekkoku_attack_patrol_reward_cell.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"

enum Tab { EXPLORE = 1, DEFEND };
// Nobody explores, somebody is about to, somebody does; and the defence.
enum Page { IDLE = 1, SETTING_OUT, EXPLORING, DEFENCE };

SekkokuAttackRewardView::SekkokuAttackRewardView(const Stronghold& stronghold, bool isFriends)
    : BaseView(moduleName), stronghold(stronghold), isFriends(isFriends) {
    loadSheet("SekkokuAttackWindows0");
    loadLayout("SekkokuAttackReward");
    setText("labelTitle", stronghold.name);
    setHandle("btnBack", [this] { back(); });

    auto choose = [this] { chooseExplorer(); };
    auto leave = [this] { closeWithWindows(); };
    // The makers stand in the order of Page, counted from 1; changing one means changing the
    // other. The stronghold is captured by reference because the pages keep references to it: a
    // copy would tie them to the life of these lambdas.
    pages = getWidget("pages").add<Pages>(Pages::Makers{
        [=, &stronghold] { return std::make_shared<SekkokuAttackAddPatrolView>(stronghold, choose); },
        [=, &stronghold] { return std::make_shared<SekkokuAttackPatrolPatternView>(stronghold, choose); },
        [=, &stronghold] {
            return std::make_shared<SekkokuAttackPatrolRewardCell>(stronghold, isFriends, leave);
        },
        [=, &stronghold] {
            return std::make_shared<SekkokuAttackDefenseRewardCell>(stronghold, isFriends, leave);
        }});

    const Capture* friends =
        isFriends ? model<ModelRaidFriends>().getOtherCapturesByBassId(stronghold.id) : nullptr;
    // A friend whose defenders are disheartened is helped on the defence tab, in other cases on
    // the exploring one. The other tab's button is switched off below.
    const bool isDefence = friends && friends->negative == Capture::Disheartened;
    tabs.set(
        *this, {"btnExplore", "btnDefend"}, [this](int tab) { showTab(tab); }, isDefence ? DEFEND : EXPLORE);
    if (isFriends) display::setBtnEnabled(getWidget(isDefence ? "btnExplore" : "btnDefend"), false);
    listenToNews();
}

void SekkokuAttackRewardView::show(const Stronghold& stronghold, bool isFriends) {
    openOverMask(std::make_shared<SekkokuAttackRewardView>(stronghold, isFriends),
                 {.opacity = 220, .popup = true});
}

void SekkokuAttackRewardView::listenToNews() {
    if (isFriends) {
        listen(model<ModelRaidFriends>(), ModelRaidFriends::VALLEY_TOLD, [this] {
            // Fresh news in which the stronghold still exists needs nothing here, since the page
            // refreshes itself.
            if (model<ModelRaidFriends>().getOtherCapturesByBassId(stronghold.id)) return;
            AlertView::showMessage("这座据点已经失守");
            closeWithWindows();
        });
        return;
    }
    using Raid = ModelSekkokuAttack;
    listen(model<Raid>(),
           {Raid::VALLEY_TOLD, Raid::CAPTURE_TOLD, Raid::UPDATE_CAPTURE_RED, Raid::SEKKOKU_XB_SUCC,
            Raid::SEKKOKE_CAPTURE_NPCOCCUPATION},
           [this] { follow(); });
    // Once at the start, so that the red mark is right before any news comes.
    follow();
}

void SekkokuAttackRewardView::showTab(int tab) {
    if (tab == DEFEND) return pages->show(DEFENCE);
    const Capture* capture = model<ModelSekkokuAttack>().getStrongHoldSocketDataById(stronghold.id);
    // A friend's stronghold goes straight to the exploring page. The player's own gets it while
    // isExplored is set, and the idle page otherwise, also when there is no capture.
    pages->show(isFriends || (capture && capture->isExplored) ? EXPLORING : IDLE);
}

// Somebody has set out, his chest was claimed, or the stronghold is lost.
void SekkokuAttackRewardView::follow() {
    const auto& model = ::model<ModelSekkokuAttack>();
    const Capture* capture = model.getStrongHoldSocketDataById(stronghold.id);
    if (!capture) return closeWithWindows();
    tabs.setRedVisible(DEFEND, model.isShowFSRewardByFatherKey(stronghold.id));
    // Changes the page just when it contradicts the capture. While the player is setting somebody
    // out, isExplored is false and EXPLORING isn't shown, so the page stays and his choice isn't
    // lost. Once isExplored turns true the reward page comes, and when it turns false again, the
    // idle one. The defence tab is never left by this.
    if (tabs.getChosen() == EXPLORE && capture->isExplored != (pages->getShown() == EXPLORING))
        showTab(EXPLORE);
}

void SekkokuAttackRewardView::back() {
    // From the setting-out page this goes one step back; from the others it closes the window.
    pages->getShown() == SETTING_OUT ? pages->show(IDLE) : close();
}

void SekkokuAttackRewardView::chooseExplorer() {
    // While a chooser is still open, another tap opens no second one.
    if (chooser) return;
    chooser = SekkokuAttackSelectView::show(lifetime().guard([this](int64_t heroKey) { explore(heroKey); }));
}

void SekkokuAttackRewardView::explore(int64_t heroKey) {
    pages->show(SETTING_OUT);
    // Relies on the second maker building this very view; with another type in its place the cast
    // to a reference throws std::bad_cast.
    dynamic_cast<SekkokuAttackPatrolPatternView&>(*pages->getPage(SETTING_OUT)).show(heroKey);
}
