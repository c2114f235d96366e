/*
 * Lets the player pick who practises in one room, or stop the one who does. The constructor
 * subscribes to the model and then asks it for the list; each update runs showPartners(), which
 * sorts a copy of the free partners and builds the cells anew. A touch on a cell leads to
 * choose(), its stop button to stop(), and both go back to the model with the room's id. The cells
 * also ask this view who comes first, to answer the tutorial.
 */
#include "game/practice/exercise_room_choose_hore_view.h"

#include "engine/widgets/list_view.h"
#include "game/partners/model_role.h"
#include "game/practice/model_practices.h"
#include "game/text/game_color.h"

#include <algorithm>
#include <tuple>

// How far a finger that chooses may move.
static constexpr float TAP_MOVES = 25.05f;

ExerciseRoomChooseHoreView::ExerciseRoomChooseHoreView(Value given)
    : BaseView(moduleName, std::move(given)), siteId(config["siteId"].id()) {
    loadSheet("ExerciseRoomUI0");
    loadLayout("ExerciseRoomChooseHore");
    setHandle("btnClose", [this] { close(); });
    auto& list = getWidget<ListView>("cellsLayer");
    list.setTapDistance(TAP_MOVES);
    list.setScrollHandler([this, &list] { setVisible("cellsDecorationLayer", list.getPercent().y > 0); });
    // Subscribed before the request, so that the answer can't be missed.
    listen(model<ModelPractices>(), ModelPractices::UPTATE_HORE_LIST, [this] { showPartners(); });
    model<ModelPractices>().allowPractices_REQ();
}

// Those in the line-up before the others, and the best of each first.
static auto rankOf(const Trainee& partner) {
    // Tuples compare from the left, and the sort uses the greater one first: a partner of 2 stars
    // in the line-up stands before one of 5 stars outside it. A partner the model doesn't know
    // counts as not placed.
    const Partner* known = model<ModelRole>().getCharacter(partner.id);
    return std::tuple(known && known->isPlaced(), partner.getStars(), partner.quality, partner.level,
                      partner.exps);
}

void ExerciseRoomChooseHoreView::showPartners() {
    partners = model<ModelPractices>().getFreePartners();
    std::ranges::stable_sort(partners, std::greater(), rankOf);
    const PracticeRoom* room = model<ModelPractices>().getRoom(siteId);
    // Put in after the sorting, or his rank would move him from the first place.
    if (room && !room->isFree()) partners.insert(partners.begin(), room->partner);
    setVisible("labelNobody", partners.empty());

    const int64_t seated = room ? room->partner.id : 0;
    fillList("cellsLayer", partners, [this, seated](const Trainee& partner) {
        auto cell = std::make_shared<ExerciseRoomChooseHoreCell>(*this, partner);
        const bool practises = partner.id == seated;
        cell->setVisible("badgeTraining", practises);
        cell->setVisible("btnStop", practises);
        cell->getWidget("labelFull").setColor(HEX2RGB(color::_ef5e16));
        // The handler holds a reference to its own cell; a shared pointer there would keep the
        // cell alive by itself.
        if (practises)
            cell->setHandle("btnStop", [this, &cell = *cell] { stop(cell); });
        else if (TraineeLevels::canGain(partner))
            cell->addWidgetTouchEventListener(cell->getLayout(), [this, partner] { choose(partner); });
        return cell;
    });
}

int64_t ExerciseRoomChooseHoreView::getFirstToTrain() const {
    const PracticeRoom* room = model<ModelPractices>().getRoom(siteId);
    // Goes by the displayed order and passes over the one already practising, so 0 comes out when
    // the others can't gain either.
    for (const Trainee& partner : partners)
        if (TraineeLevels::canGain(partner) && !(room && room->partner.id == partner.id)) return partner.id;
    return 0;
}

void ExerciseRoomChooseHoreView::stop(ExerciseRoomChooseHoreCell& cell) {
    model<ModelPractices>().finishPractice_REQ(
        siteId, lifetime().guard([this, answered = cell.untilAnswered("btnStop")](bool succeeded) {
            answered(succeeded);
            // After a failure the list stays open for another try.
            if (succeeded) close();
        }));
}

void ExerciseRoomChooseHoreView::choose(const Trainee& partner) {
    // The view closes at once, without waiting for the answer.
    model<ModelPractices>().beaginPractice_REQ(partner.id, siteId);
    close();
}

Value ExerciseRoomChooseHoreCell::guideField(std::string_view path) const {
    if (path == "config.allow.fatherId") return getTrainee().fatherId;
    if (path == "guideMark") return int{list.getFirstToTrain() == getTrainee().id};
    return {};
}
