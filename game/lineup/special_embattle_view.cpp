/*
 * Puts together a separate team on a formation board beside a scrolling list of candidates.
 * ModelEmbattle holds the team: the constructor wires buttons, board and model events first and
 * starts the model last. A move goes to the model and is followed by a refresh of the board.
 * updateUI, the board's show handler, redraws the list, the board and the counters from the model.
 */
#include "game/lineup/special_embattle_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/lineup/jban_check.h"
#include "game/partners/line_up_rules.h"
#include "game/partners/model_role.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"

SpecialEmbattleView::SpecialEmbattleView(SpecialLineUp lineUp) : BaseView(moduleName) {
    loadSheet("commonEmbattle0");
    loadLayout("commonEmbattle");
    setText("labelTips", lineUp.tips);
    setVisible("btnFight", lineUp.fight != nullptr);
    EffectMgr::playForever(getWidget("btnFight"), "tiaozhanUIanniu_effect");
    getWidget<ListView>("scrollList").setScrollHandler([this] { showMore(); });
    setHandle("btnBack", [this] { close(); });
    setHandle("btnFight", [this] {
        auto& team = model<ModelEmbattle>();
        // An empty team goes no further: the player reads the line-up's own whenEmpty text, and
        // embattleEnd isn't called.
        if (team.numEmbattleCharacter() == 0) return AlertView::showMessage(team.getLineUp().whenEmpty);
        team.embattleEnd(untilAnswered("btnFight"));
    });
    // Where no battle comes of it, the team still stands there.
    listen(Event::FIGHT_END, [this] { close(); });
    // Both handlers reach for the board member, which is set once add has returned, so neither may
    // run before that.
    board = getLayout().add<FormationBoard>(
        *this, getWidget<ListView>("scrollList"),
        FormationBoard::Handlers{.show = [this] { updateUI(); },
                                 .move =
                                     [this](const LineUpMember& member, int place) {
                                         model<ModelEmbattle>().changeEmbattle(member.id, place);
                                         board->refresh();
                                     }});
    listen(model<ModelEmbattle>(), ModelEmbattle::HERO_TRIAL_EMBATTLE_READY, [this] { board->refresh(); });
    // Partners practise meanwhile.
    listen(Event::NOTIFY_CHARACTER_EXPS_UPDATE, [] { model<ModelEmbattle>().lookAgain(); });
    listen(model<ModelEmbattle>(), ModelEmbattle::HERO_TRIAL_EMBATTLE_RESULT, [this](const Value& result) {
        board->refresh();
        if (result["needCheckJBan"].isYes())
            JBanCheck::check(result["heroKey"].id(), model<ModelEmbattle>().listCharacters());
    });
    // Moves lineUp away, which is why tips and fight are read above. The listeners are in place by
    // now and hear what the model announces from here on.
    model<ModelEmbattle>().initBaseInfo(std::move(lineUp));
    board->refresh();
}

void SpecialEmbattleView::show(SpecialLineUp lineUp, float maskOpacity) {
    openOverMask(std::make_shared<SpecialEmbattleView>(std::move(lineUp)),
                 {.opacity = maskOpacity, .popup = true});
}

// The list goes on below.
void SpecialEmbattleView::showMore() {
    // Content of height 900 in a list of 600 shows the hint at 40 percent and hides it at 100.
    // Content of 500 doesn't show it at all.
    const auto& list = getWidget<ListView>("scrollList");
    setVisible("more",
               list.getContent().getSize().height > list.getSize().height && list.getPercent().y < 100);
}

void SpecialEmbattleView::updateUI() {
    const auto& members = model<ModelEmbattle>().listCharacters();
    fillList("scrollList", members, EmbattleRole::inList, &LineUpMember::id);
    // Filling the list can change its height without a scroll, so the hint is worked out here too.
    showMore();
    const int allowed = LineUpRules::getBattleCountByRoleLv(model<ModelUser>().getLevel()).now;
    board->show(
        members,
        {.allowed = allowed, .whenFull = model<ModelEmbattle>().getLineUp().whenFull, .ignoresTaps = true});
    // Until the model knows its members, the label keeps its earlier text.
    if (model<ModelEmbattle>().isKnown())
        setText("labelNum0", std::to_string(members.size()) + "/" +
                                 std::to_string(model<ModelRole>().listCharacters().size()));
    setText("labelNum1", std::to_string(board->countPlaced()) + "/" + std::to_string(allowed));
}
