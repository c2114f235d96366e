/*
 * Shows the practice rooms beside a column of pills and links both through `feeding`. Updates of
 * the model, of the items and of the VIP level come in as events: the first room list builds the
 * cells, later ones only refresh them. Cells call back here to choose a partner or open a room.
 * Gained experience flies up from a room's cell, either for a change the model reports or during a
 * hold, when `feeding` brings the numbers itself.
 */
#include "game/practice/exercise_room_main_view.h"

#include "engine/widgets/list_view.h"
#include "game/items/model_prop.h"
#include "game/practice/exercise_room_choose_hore_view.h"
#include "game/practice/exercise_room_medicine_cell_render.h"
#include "game/practice/model_practices.h"
#include "game/practice/room_cells.h"
#include "game/practice/room_rules.h"
#include "game/stage/digit_pictures.h"

#include <algorithm>
#include <ranges>

// The room whose opening is celebrated with a hint.
static constexpr size_t FIRST_BOUGHT = 5;
// Between two pills.
static constexpr float LEAST_GAP = 4;
// How far a finger that feeds somebody may move.
static constexpr float HOLD_MOVES = 25.05f;

ExerciseRoomMainView::ExerciseRoomMainView(Value given)
    : BaseView(moduleName, std::move(given)),
      feeding(
          *this, [this] { refresh(); },
          [this](int64_t siteId, double exps) { flyExpWithArtNumber(siteId, exps, true); }) {
    loadSheet("ExerciseRoomUI0");
    loadLayout("ExerciseRoomMain");
    setHandle("btnBack", [this] { close(); });
    getWidget<ListView>("leftLayer").setTapDistance(HOLD_MOVES);

    auto& column = getWidget<ListView>("rightLayer");
    // What the pills leave free is divided into one gap more than there are pills. A column of 600
    // with four pills of 108 leaves 168, so each gap is 168 / 5 = 33.6. With six pills it is -48,
    // and the least gap of 4 applies.
    float spare = column.getSize().height;
    for (int pill : RoomRules::getInitMedicionList()) {
        auto cell = std::make_shared<ExerciseRoomMedicineCellRender>(feeding, pill);
        pills.push_back(cell.get());
        column.addItem(cell);
        spare -= cell->getSize().height;
    }
    // They spread over the column. Where there are too many, part of the next one shows that it scrolls.
    const float gap = std::max(LEAST_GAP, spare / static_cast<float>(pills.size() + 1));
    column.setSpacing(gap, gap);

    auto& model = ::model<ModelPractices>();
    // showRooms() appends to `cells`, so it may run only once; afterwards the same cells are
    // refreshed.
    listen(model, ModelPractices::UPTATE_EXERCISEROOM_LIST,
           [this] { cells.empty() ? showRooms() : refresh(); });
    listen(model, ModelPractices::ROOM_CHANGED, [this](const Value& news) {
        refresh();
        // During a hold its own numbers fly.
        if (!feeding.getEater(news["siteId"].id()))
            flyExpWithArtNumber(news["siteId"].id(), news["change"].number());
    });
    // Items also change outside of feeding, and the counts on the pills come from `feeding`.
    listen(Event::NOTIFY_PROP_UPDATE, [this] { feeding.countAnew(); });
    listen(Event::VIP_LEVEL_UP, [this] { refresh(); });
    // Asked last, when all listeners stand ready for the answer.
    model.getPractices_REQ();
}

// --- The rooms

void ExerciseRoomMainView::showRooms() {
    // One cell for every room there can be, opened or not, so opening one needs a refresh and no
    // new cell.
    fillList("leftLayer", std::views::iota(0, RoomRules::getExerciseRoomMax()), [this](int index) {
        auto cell = std::make_shared<RoomCell>(*this, index);
        cells.push_back(cell.get());
        return cell;
    });
}

void ExerciseRoomMainView::refresh() {
    for (auto* pill : pills) pill->refresh();
    // The cells are held weakly, so one that is gone is passed over.
    for (auto& cell : cells)
        if (cell) cell->refresh();
}

RoomCell* ExerciseRoomMainView::cellOf(int64_t siteId) const {
    // A cell may have no room yet. nullptr comes back when no cell shows that room, and callers
    // have to check for it.
    for (auto& cell : cells)
        if (cell && cell->getRoom() && cell->getRoom()->siteId == siteId) return cell.get();
    return nullptr;
}

void ExerciseRoomMainView::gotoExerciseRoomChooseHoreView(int64_t siteId) {
    popup<ExerciseRoomChooseHoreView>(Record{{"siteId", siteId}});
}

void ExerciseRoomMainView::unlock(std::function<void(bool)> answered) {
    auto& model = ::model<ModelPractices>();
    model.unlockPractice_REQ(lifetime().guard([this, &model, answered = std::move(answered)](bool succeeded) {
        // The caller hears of failure too, and before the hint is considered. The hint comes only
        // when this very opening brings the count to five, and only if the new room is found among
        // the cells and waits for a partner.
        answered(succeeded);
        if (!succeeded || model.getRooms().size() != FIRST_BOUGHT) return;
        if (RoomCell* cell = cellOf(model.getRooms().back().siteId))
            if (auto* free = cell->as<ExerciseRoomMainAddPartnerCell>()) free->showHandGuild();
    }));
}

void ExerciseRoomMainView::flyExpWithArtNumber(int64_t siteId, double exps, bool continuous) {
    RoomCell* cell = cellOf(siteId);
    if (!cell || exps <= 0) return;
    constexpr float RISE = 128, FACE = 74, FOOT = 16;
    constexpr float LETTERS = 0.8f;
    // Scrolled away, it has nothing to tell.
    if (!cell->isPointVisible(cell->toScreen()({FACE, FACE}))) return;
    Widget& sky = getWidget("layerFlying");
    auto* number = sky.add<Node>();
    auto* plus = number->add<Sprite>("res/ui/common/number/zhandou-tu-jiahao.png");
    plus->setSize({37, 35});
    plus->setAnchor(0, 0);
    Node* digits = number->addChild(getFontNum("res/ui/common/number/common-shuzi-5.png", exps, -6));
    digits->setScale(LETTERS);
    digits->setPosition(38, 0);
    // The number belongs to the flying layer and not to the cell, so the start goes through screen
    // coordinates. In the cell it lies at height 16 during a hold, otherwise at 16 - 25 = -9.
    const Vec2 start = sky.fromScreen(cell->toScreen()({FACE, continuous ? FOOT : FOOT - 25}));
    number->setPosition(start);
    number->setOpacity(0);
    const double rising = continuous ? 0.25 : 0.45, fading = continuous ? 0.25 : 0.5,
                 staying = continuous ? 0.5 : 0.65;
    // Rising and fading in run together, and the longer one counts: a single number lasts 0.5 +
    // 0.65 = 1.15 seconds, one during a hold 0.25 + 0.5 = 0.75. The number removes itself at the
    // end, so many can fly at once without a list of them.
    number->run(sequence(
        together(eased(ease::in(0.5f), moveBy(rising, {0, RISE})), eased(ease::in(0.5f), fadeIn(fading))),
        delay(staying), removeSelf()));
}

void ExerciseRoomMainView::onCleanup() {
    // A hold still going on is ended while the view is whole, before the base cleans up.
    feeding.finish();
    model<ModelPractices>().initGetPractice_REQ();
    BaseView::onCleanup();
}
