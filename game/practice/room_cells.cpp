/*
 * Fills each place in the list of practice rooms and keeps it in step with the model. RoomCell
 * compares the room and its partner with what it showed last: while both are the same it refreshes
 * the face it has, otherwise it puts one of three others there, for a partner at practice, a free
 * room or a locked one. The faces keep a room's id or index, not a pointer, and look the room up
 * again when they need it. Taps go to the screen and its feeding, or through a question to a
 * request.
 */
#include "game/practice/room_cells.h"

#include "game/account/model_user.h"
#include "game/practice/exercise_room_main_view.h"
#include "game/practice/model_practices.h"
#include "game/practice/questions.h"
#include "game/practice/room_rules.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"

#include <algorithm>

static constexpr Size SIZE{407, 167};
// How much of a lock is seen whose turn hasn't come.
static constexpr float FAR = 90;
// HOUR is in minutes, the unit that getExpChangesByTimes takes.
static constexpr int HOUR = 60, HAND_TAPS = 3;
static constexpr double BREATH = 0.65, GAIN_SHOWS_AFTER = 0.35;

static ModelPractices& practices() {
    return model<ModelPractices>();
}

// What costs nothing names no price.
static void showPrice(const LayoutOwner& cell, const Price& price) {
    cell.setVisible("price", price.amount > 0);
    cell.setPicture("iconPrice", price.getIcon());
    cell.setText("labelPrice", price.amount);
}

// --- Somebody practises

ExerciseRoomMainPartnerCell::ExerciseRoomMainPartnerCell(ExerciseRoomMainView& screen,
                                                         const PracticeRoom& room)
    : TraineeCell(moduleName, room.partner), screen(screen), siteId(room.siteId) {
    setVisible("btnStop", false);
    // In the constructor the plain name screen means the parameter, which these lambdas don't
    // capture. With this-> they reach the member instead.
    addWidgetTouchEventListener(
        getLayout(), [this] { tapped(); }, [this] { this->screen.feeding.press(siteId); }, {},
        [this] { this->screen.feeding.slideAway(siteId); });
    // Started once here. TraineeCell::show later just turns the label on and off.
    getWidget("labelFull")
        .run(forever(sequence(eased(ease::exponentialIn(), scaleTo(1, 0.85f)),
                              eased(ease::exponentialOut(), scaleTo(1, 1)))));
    refresh();
}

void ExerciseRoomMainPartnerCell::refresh() {
    const PracticeRoom* room = practices().getRoom(siteId);
    if (!room) return;
    // While feeding has an eater for this room, he is shown instead of the model's partner. The
    // hint goes by him too, since show stores him for getTrainee.
    const Trainee* eater = screen.feeding.getEater(siteId);
    show(eater ? *eater : room->partner);
    setPicture("frame", RoomRules::getPracticeDic(room->siteKey).image);
    showHint(screen.feeding.getPill() && TraineeLevels::canGain(getTrainee()));
    // This looks at the model's partner, not the eater. If he is full, the gain is neither shown
    // nor forgotten here.
    if (room->growExp <= 0 || !TraineeLevels::canGain(room->partner)) return;
    // The amount is copied into the lambda, so it doesn't matter what forgetGain does to the room
    // before the delay is over.
    after(GAIN_SHOWS_AFTER, [this, gain = room->growExp] { screen.flyExpWithArtNumber(siteId, gain); });
    practices().forgetGain(siteId);
}

// Whoever can take the pill in hand stands out.
void ExerciseRoomMainPartnerCell::showHint(bool on) {
    Widget& hint = getWidget("hint");
    // Each refresh comes through here. Without this check the breathing would start again each
    // time.
    if (on == hint.isVisible()) return;
    hint.setVisible(on);
    hint.stopActions();
    // A stopped fade can leave the opacity anywhere between 64 and 255, so it is put back before
    // the hint is shown again.
    hint.setOpacity(255);
    if (on) hint.run(forever(sequence(fadeTo(BREATH, 64), fadeTo(BREATH, 255))));
}

void ExerciseRoomMainPartnerCell::tapped() {
    // Feeding is asked first: if release answers true, the tap was its own and the chooser stays
    // closed.
    if (!screen.feeding.release(siteId)) screen.gotoExerciseRoomChooseHoreView(siteId);
}

// Without a pill in hand a tap would exchange him.
Value ExerciseRoomMainPartnerCell::guideField(std::string_view path) const {
    if (!screen.feeding.getPill()) return {};
    if (path == "config.ExerciseRoom.fatherId") return getTrainee().fatherId;
    if (path == "guideMark") {
        const auto& rooms = practices().getRooms();
        // One cell at most answers 1. With room 0 free, room 1 full and rooms 2 and 3 able to
        // gain, that is room 2.
        auto first = std::ranges::find_if(rooms, [](const PracticeRoom& room) {
            return !room.isFree() && TraineeLevels::canGain(room.partner);
        });
        return int{first != rooms.end() && first->siteId == siteId};
    }
    return {};
}

// --- Nobody does

ExerciseRoomMainAddPartnerCell::ExerciseRoomMainAddPartnerCell(ExerciseRoomMainView& screen,
                                                               const PracticeRoom& room, int index)
    : BaseView(moduleName), siteId(room.siteId), index(index) {
    loadLayout("practiceFree");
    auto choose = [&screen, site = siteId] { screen.gotoExerciseRoomChooseHoreView(site); };
    // A tap on the cell asks feeding first, while photoAddLayer leads straight to the chooser.
    addWidgetTouchEventListener(getLayout(), [=, &screen] {
        if (!screen.feeding.swallowsTap()) choose();
    });
    setHandle("photoAddLayer", choose);
    setHandle("btnNoPartnerUpgrade", [this] { upgrade(); });
    refresh();
}

void ExerciseRoomMainAddPartnerCell::refresh() {
    const PracticeRoom* room = practices().getRoom(siteId);
    if (!room) return;
    const RoomRules::Grade grade = RoomRules::getPracticeDic(room->siteKey);
    setPicture("frame", grade.image);
    setText("labelGrade", grade.siteName);
    getWidget("labelGrade").setColor(grade.color);
    // The price part and labelHighest exclude each other, and growths may be read only where it
    // has a value.
    setVisible("upgrade", grade.growths.has_value());
    setVisible("labelHighest", !grade.growths);
    if (grade.growths) showPrice(*this, *grade.growths);
}

void ExerciseRoomMainAddPartnerCell::upgrade() {
    const PracticeRoom* room = practices().getRoom(siteId);
    const RoomRules::Grade grade = RoomRules::getPracticeDic(room->siteKey);
    if (!grade.growths) return;
    // The place goes in counted from 1. A room of grade 2 is compared with grade 3, each over 60
    // minutes.
    askToUpgradeSlot(index + 1, *grade.growths, RoomRules::getExpChangesByTimes(room->siteKey, HOUR),
                     RoomRules::getExpChangesByTimes(room->siteKey + 1, HOUR), grade.color,
                     lifetime().guard([this, asked = room->siteKey] {
                         // A late answer may have raised it meanwhile: the next step has its own price.
                         if (practices().getRoom(siteId)->siteKey != asked) return upgrade();
                         practices().strongPractice_REQ(siteId, untilAnswered("btnNoPartnerUpgrade"));
                     }));
}

void ExerciseRoomMainAddPartnerCell::showHandGuild() {
    auto hand = EffectMgr::getEffect("effect_juqingwenzi");
    hand->setPosition(getWidget("btnNoPartnerUpgrade").getPosition());
    // The hand is captured as a raw pointer because its owner is moved into addChild below. The
    // counter sits behind a shared_ptr, as a lambda that isn't mutable couldn't change a plain
    // int. The first two ends bring it from 3 to 2 and 1 and play the effect again; the third
    // brings 0 and removes the hand.
    hand->onEnd = [hand = hand.get(), left = std::make_shared<int>(HAND_TAPS)] {
        if (--*left > 0)
            hand->play("effect_juqingwenzi");
        else
            hand->remove();
    };
    addChild(std::move(hand), 2);
}

Value ExerciseRoomMainAddPartnerCell::guideField(std::string_view path) const {
    if (path != "guideMark") return {};
    const auto& rooms = practices().getRooms();
    // The mark goes to the first free room in the model's order, whatever is in hand.
    auto first = std::ranges::find_if(rooms, &PracticeRoom::isFree);
    return int{first != rooms.end() && first->siteId == siteId};
}

// --- It isn't open

ExerciseRoomMainLockCell::ExerciseRoomMainLockCell(ExerciseRoomMainView& screen, int index)
    : BaseView(moduleName), screen(screen), index(index) {
    loadLayout("practiceLock");
    setHandle("btnOpen", [this] { unlock(); });
    refresh();
}

void ExerciseRoomMainLockCell::refresh() {
    const int open = static_cast<int>(practices().getRooms().size());
    // With 3 rooms open, at index 0 to 2, index 3 gets the offer and index 4 stays closed. The
    // next one stays closed too when the table has no row for it.
    const auto offer = index == open ? RoomRules::getVIPUnlock(open) : std::nullopt;
    setPicture("iconLock",
               offer ? "#ExerciseRoomUI/xunlian_icon_suo.png" : "#ExerciseRoomUI/xunlian_icon_suo2.png");
    getWidget("iconLock").setOpacity(offer ? 255 : FAR);
    setVisible("labelClosed", !offer);
    setVisible("offer", offer.has_value());
    if (!offer) return;
    setText("labOpenVIP", "需要VIP" + std::to_string(offer->vipLevel));
    const bool isEnough = model<ModelUser>().getVipLevel() >= offer->vipLevel;
    getWidget("labOpenVIP").setColor(HEX2RGB(isEnough ? color::_1ae032 : color::_ed1212));
    showPrice(*this, offer->price);
}

void ExerciseRoomMainLockCell::unlock() {
    const auto offer = RoomRules::getVIPUnlock(index);
    // The experience quoted is that of an hour at grade 1.
    askToOpenSlot(index + 1, offer->vipLevel, offer->price, RoomRules::getExpChangesByTimes(1, HOUR),
                  lifetime().guard([this] { screen.unlock(untilAnswered("btnOpen")); }));
}

// --- The place

RoomCell::RoomCell(ExerciseRoomMainView& screen, int index) : screen(screen), index(index) {
    setSize(SIZE);
    refresh();
}

const PracticeRoom* RoomCell::getRoom() const {
    const auto& rooms = practices().getRooms();
    // The pointer leads into the model's own list, so use it at once and don't keep it across a
    // change of the rooms.
    return index < static_cast<int>(rooms.size()) ? &rooms[static_cast<size_t>(index)] : nullptr;
}

void RoomCell::refresh() {
    const PracticeRoom* room = getRoom();
    // A room that rises a grade keeps both numbers, so its face stays and is refreshed. If
    // somebody joins, (7, 0) becomes (7, 31), and the face is replaced.
    const auto now = room ? std::optional(std::pair(room->siteId, room->partner.id)) : std::nullopt;
    // The test for face matters at the first call: shown is empty then, just as for a locked room,
    // and a locked place would otherwise stay bare.
    if (face && now == shown) return face->refresh();
    // Whoever was fed here has gone, and the finger with him.
    if (const auto before = std::exchange(shown, now)) screen.feeding.slideAway(before->first);
    // From here until put runs, face still points at the removed child and mustn't be used.
    removeChildren();
    auto put = [this](auto cell) {
        // The node owns the cell; face is a plain pointer to it, taken before the cell is moved
        // away.
        face = cell.get();
        cell->setAnchor(0, 0);
        cell->setPosition(0, 0);
        addChild(std::move(cell));
    };
    if (!room)
        put(std::make_shared<ExerciseRoomMainLockCell>(screen, index));
    else if (room->isFree())
        put(std::make_shared<ExerciseRoomMainAddPartnerCell>(screen, *room, index));
    else
        put(std::make_shared<ExerciseRoomMainPartnerCell>(screen, *room));
}
