/*
 * Connects the player's partners with the board on which they are dragged about. Data goes one
 * way: news and moves call the board's refresh, which calls showPartners, which reads the model
 * and hands the members to the list and back to the board. A move is requested from the server in
 * move, and its answer may come when the window has gone. The places at the start are kept, so
 * that closing can tell whether anything differs.
 */
#include "game/lineup/embattle_view.h"

#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/lineup/embattle_guide_data.h"
#include "game/lineup/embattle_jb_view.h"
#include "game/lineup/embattle_list_role.h"
#include "game/lineup/embattle_main_view.h"
#include "game/lineup/jban_check.h"
#include "game/lineup/partner_order.h"
#include "game/partners/line_up_rules.h"

#include <algorithm>
#include <ranges>

// Whether the figures say when their turn comes, as the player has last chosen.
struct ShowsTurns {
    // Kept in the session and not in the window, so the choice is still there when the window is
    // opened again.
    bool isOn = true;
};

// The number in "layCells2", or 0.
static int placeNamed(std::string_view name) {
    static constexpr std::string_view WORD = "layCells";
    constexpr int PLACES = 9;
    // "layCells2" gives 2. A name with another beginning gives 0, and so does a number outside 1
    // to 9, such as "layCells12".
    const int place = name.starts_with(WORD) ? Value(name.substr(WORD.size())).integer() : 0;
    return place >= 1 && place <= PLACES ? place : 0;
}

// The map sorts by id, so two of them can be compared key by key, whatever order the model lists
// its partners in.
static std::map<int64_t, int> placesNow() {
    std::map<int64_t, int> places;
    for (const Partner* partner : model<ModelRole>().getPlacedCharacters())
        places[partner->id] = partner->position;
    return places;
}

static std::string over(int part, int all) {
    return std::to_string(part) + "/" + std::to_string(all);
}

// The places are noted before the board exists, and so before any move can change them.
EmbattleView::EmbattleView(std::function<void()> changed)
    : BaseView(moduleName), changed(std::move(changed)), placesAtFirst(placesNow()) {
    loadSheet("embattle0");
    loadLayout("embattlePopup");
    auto& list = getWidget<ListView>("ScrollListView");
    // The board doesn't ask for its members while it is being built, because showPartners needs
    // the pointer that is only set here. The refresh at the end of the constructor fills it.
    board = getLayout().add<FormationBoard>(
        *this, list,
        FormationBoard::Handlers{
            .show = [this] { showPartners(); },
            .move = [this](const LineUpMember& member, int place) { move(member, place); },
            .onlyPlace = [] { return placeNamed(session().get<EmbattleGuideData>().targetName); }});

    setHandle("btnClose", [this] { leave(); });
    // This window leaves just before the overview opens, so whoever waits for changes hears of
    // them first.
    setHandle("btnOverview", [this] { EmbattleMainView::show(lifetime().guard([this] { leave(); })); });
    auto& turns = getWidget<CheckBox>("checkBoxIndexMask");
    turns.setChecked(session().get<ShowsTurns>().isOn);
    turns.setChangeHandler([this](bool isOn) {
        session().get<ShowsTurns>().isOn = isOn;
        board->refresh();
    });
    setHandle(
        "btnBonds", {}, [this] { toggleBonds(); }, {}, [this] { closeBonds(); });
    list.setScrollHandler([this] { showEdges(); });
    listenToNews();
    board->refresh();
}

void EmbattleView::show(std::function<void()> changed) {
    openOverMask(std::make_shared<EmbattleView>(std::move(changed)), {.popup = true});
}

void EmbattleView::listenToNews() {
    // News may come in the middle of a drag. The board then only remembers it and asks for the
    // members after the finger is lifted.
    listen({Event::REQ_EMBATTLE_BACK, Event::NOTIFY_TROOPS_LEVEL_UPDATE, Event::NOTIFY_CHARACTER_EXPS_UPDATE,
            Event::NOTIFY_CHARACTER_PROPERTY_UPDATE},
           [this] { board->refresh(); });
    listen(model<ModelRole>(), ModelRole::CHARACTER_LIST_DATA_READY, [this] { board->refresh(); });
}

Node* EmbattleView::guideTarget(std::string_view name) {
    const int place = placeNamed(name);
    return place ? &board->getPanel(place) : BaseView::guideTarget(name);
}

void EmbattleView::showPartners() {
    std::vector<LineUpMember> members;
    for (const Partner* partner : partnersInOrder())
        members.push_back({.id = partner->id,
                           .fatherid = partner->fatherid,
                           .level = partner->level,
                           .quality = partner->quality,
                           .position = partner->position});
    // The rows and the board's members must keep the same order, as the board finds the member of
    // a row by its index. The list gets a copy, since the vector is moved away below.
    fillRows(members);
    const int allowed = LineUpRules::getBattleCountByRoleLv(model<ModelUser>().getLevel()).now;
    board->show(std::move(members), {.allowed = allowed,
                                     .whenFull = "上阵人数已达最大值",
                                     .whenLast = "至少应有1个伙伴上阵",
                                     .showsTurns = session().get<ShowsTurns>().isOn});
    showEdges();
    // Counts the board's members, so it has to follow board->show.
    setText("labelNum", over(board->countPlaced(), allowed));
    showHint();
}

// A row says whether somebody is placed, not where, so most moves leave the list as it is.
void EmbattleView::fillRows(std::vector<LineUpMember> members) {
    // Positions shrink to 0 or 1. Somebody who goes from place 3 to 7 has 1 before and after, the
    // rows compare equal, and the list isn't filled again.
    for (LineUpMember& member : members) member.position = member.isPlaced();
    if (rows == members) return;
    rows = std::move(members);
    fillList(
        "ScrollListView", rows,
        [](const LineUpMember& member) { return std::make_shared<EmbattleListRole>(member); },
        &LineUpMember::id);
}

// The list goes on there.
void EmbattleView::showEdges() {
    const auto& list = getWidget<ListView>("ScrollListView");
    // The marks at the two ends appear only if there is more than fits: one unless the list stands
    // at 0 percent, the other unless it stands at 100.
    const bool isLong = list.getContent().getSize().height > list.getSize().height;
    setVisible("Image_7", isLong && list.getPercent().y > 0);
    setVisible("Image_8", isLong && list.getPercent().y < 100);
}

// When one more may join, or, for whoever has reached that, how many bonds are alight.
void EmbattleView::showHint() {
    const auto next = LineUpRules::getNextOpenLevel(model<ModelUser>().getLevel());
    setVisible("labelHint", next.has_value());
    setVisible("btnBonds", !next);
    if (next)
        setText("labelHint",
                std::to_string(next->level) + "级可上阵" + std::to_string(next->count) + "个伙伴");
    else
        setText("btnBonds", "已点亮羁绊数：" + std::to_string(LineUpRules::getPartnerOnBattleJBNum()) + "个");
}

// It shows at once, and is taken back when the server doesn't agree.
void EmbattleView::move(const LineUpMember& member, int place) {
    // Place 0 takes him off the board. The answer may outlive the window, so the callback holds
    // the view weakly and has its own copies of the rest. In that member the position is still the
    // one before the move.
    model<ModelRole>().upEmbattle_REQ(
        member.id, place, [view = Weak(this), changed = changed, member](bool moved) {
            model<ModelRole>().updateBattleTipData();
            // After a refusal an open window reads the model again. If it has closed meanwhile,
            // its opener is told instead, as it may already show the line-up that was refused.
            if (!moved && view) view->board->refresh();
            if (!moved && !view && changed) changed();
            // Bonds are checked only for somebody who has newly joined, not for one who changed
            // places.
            if (!moved || !view || member.isPlaced()) return;
            std::vector<int> others;
            for (const Partner* other : model<ModelRole>().getPlacedCharacters())
                others.push_back(other->fatherid);
            // Takes the newcomer out of the list, so that only his companions are left. If he
            // wasn't in it, he has been taken off since, and nothing is checked.
            if (std::erase(others, member.fatherid)) JBanCheck::check(member.fatherid, others);
        });
    board->refresh();
}

void EmbattleView::toggleBonds() {
    if (bonds) return closeBonds();
    // No window opens for an empty list of bonds.
    if (LineUpRules::getPartnerOnBattleJBNum() == 0) return;
    const Widget& button = getWidget("btnBonds");
    bonds = add<EmbattleJBView>(
        fromScreen(button.toScreen()({button.getSize().width / 2, button.getSize().height})));
    // The next touch beside the button closes them, whatever else it does.
    bonds->listenToTouches({.began = [this, &button](const Touch& touch) {
        // A touch on the button is left to toggleBonds. Closing here as well could make it find no
        // window and open a new one.
        if (!button.containsPoint(touch.point)) closeBonds();
        return false;
    }});
}

void EmbattleView::closeBonds() {
    if (bonds) bonds->remove();
}

void EmbattleView::leave() {
    // Only the ids are compared, so changing places within the team doesn't count. It is done
    // before close, while the window still exists.
    if (changed && !std::ranges::equal(std::views::keys(placesNow()), std::views::keys(placesAtFirst)))
        changed();
    close();
}

void EmbattleView::onCleanup() {
    BaseView::onCleanup();
    auto& role = model<ModelRole>();
    role.updateBattleTipData();
    // Here the places count too: if one partner moves from 2 to 5, this event is sent although
    // changed wasn't called.
    if (placesNow() != placesAtFirst) role.events.trigger(ModelRole::LINE_UP_CHANGED);
}
