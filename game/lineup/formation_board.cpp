/*
 * Lets the finger drag members from a list onto nine places, between them and off again. A touch
 * on a figure starts a drag at once; one on a list row is only remembered in touched, until follow
 * sees that it means the partner and not scrolling. While drag is set, aim keeps the target place
 * up to date, and letGo turns it into a call of the move handler. The board doesn't change its
 * members itself: it asks for them through refresh, gets them through show, and settle brings the
 * figures into line.
 */
#include "game/lineup/formation_board.h"

#include "engine/base/log.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/stage/alert_view.h"
#include "game/stage/layout_owner.h"

#include <algorithm>
#include <cmath>

static constexpr int PLACES = 9;
static constexpr float LIFTED = 1.1f;
// A finger that only taps may tremble as much.
static constexpr float TREMBLE = 12;
static constexpr double GLIDE = 0.18, FLY_BACK = 0.1, FADE = 0.15;

FormationBoard::FormationBoard(LayoutOwner& view, ListView& list, Handlers given)
    : handlers(std::move(given)), list(list) {
    // Pushed in order of their numbers, which getPanel relies on.
    for (int place = 1; place <= PLACES; place++)
        panels.push_back(&view.getWidget("Panel_" + std::to_string(place)));
    // The list goes on hearing of the finger, so that it scrolls until somebody is dragged out of it.
    listenToTouches({.began = [this](const Touch& touch) { return this->touch(touch); },
                     .moved = [this](const Touch& touch) { follow(touch); },
                     .ended = [this](const Touch& touch) { letGo(touch, false); },
                     .cancelled = [this](const Touch& touch) { letGo(touch, true); },
                     .swallow = false});
}

// --- What it shows

void FormationBoard::refresh() {
    // During a drag the members and figures must stay as they are, because drag points to one of
    // the figures and settle might replace it. letGo makes up for the refresh.
    isOutdated = drag.has_value();
    if (!isOutdated) handlers.show();
}

void FormationBoard::show(std::vector<LineUpMember> newMembers, Rules newRules) {
    members = std::move(newMembers);
    rules = std::move(newRules);
    // The cells come before settle, which lights one of them.
    showPlaces();
    settle();
}

// The team's level opens them.
void FormationBoard::showPlaces() {
    const int level = model<ModelUser>().getLevel();
    // The cells depend on the level alone, so they are built anew only when it has changed.
    if (std::exchange(shownLevel, level) == level) return;
    for (EmbattlePopupBgCell* cell : std::exchange(cells, {})) cell->remove();
    for (const LineUpRules::Place& place : LineUpRules::getBgCellsDataList(level)) {
        Node& panel = getPanel(place.location);
        cells.push_back(panel.add<EmbattlePopupBgCell>(place, [this](int location) { speakUp(location); }));
        cells.back()->setPosition(panel.getSize().width / 2, panel.getSize().height / 2);
    }
    if (cells.empty()) logError("FORMATION_LV_LIMITS names no places for the line-up");
}

// Everybody goes where he belongs, from wherever he is.
void FormationBoard::settle() {
    // An empty board shows where to begin.
    lightUp(countPlaced() == 0 ? 1 : 0);
    // The entry goes at once and the figure fades out by itself. It can't be touched any more, and
    // if the member returns meanwhile he gets a new one.
    std::erase_if(figures, [&](const auto& entry) {
        auto member = std::ranges::find(members, entry.first, &LineUpMember::id);
        if (member != members.end() && member->isPlaced()) return false;
        entry.second->run(sequence(together(fadeOut(FADE), scaleTo(FADE, 0.6f)), removeSelf()));
        return true;
    });
    for (const LineUpMember& member : members) {
        if (!member.isPlaced()) continue;
        const Vec2 home = middleOf(member.position);
        EmbattleRole*& figure = figures[member.id];
        // Compares all but the position: a copy of what the figure shows gets the new position,
        // and if something still differs, such as the level, the figure is built again where the
        // old one stood. A mere move keeps it and lets it glide.
        LineUpMember shown = figure ? figure->member : LineUpMember();
        shown.position = member.position;
        if (!(shown == member)) {
            const Vec2 at = figure ? figure->getPosition() : home;
            if (figure) figure->remove();
            figure = makeFigure(member, at);
        }
        // The turn is the number of occupied places before his, plus one: members at 2, 5 and 9
        // come first, second and third.
        const auto before = std::ranges::count_if(members, [&](const LineUpMember& other) {
            return other.isPlaced() && other.position < member.position;
        });
        figure->showAttackIndex(rules.showsTurns ? static_cast<int>(before) + 1 : 0);
        // An unfinished glide would pull against the new one. The scale goes back to 1 for whoever
        // has just been dragged.
        figure->stopActions();
        figure->run(together(eased(ease::sineOut(), moveTo(GLIDE, home)), scaleTo(GLIDE, 1)));
    }
}

EmbattleRole* FormationBoard::makeFigure(const LineUpMember& member, Vec2 at) {
    auto* figure = add<EmbattleRole>(member);
    figure->followBonds();
    // Places are given by their middle, so the figure has to be anchored there too.
    figure->setAnchor(0.5f, 0.5f);
    figure->setPosition(at);
    return figure;
}

Vec2 FormationBoard::middleOf(int place) const {
    const Node& panel = getPanel(place);
    // The panels belong to the view's layout and not to the board, so the point goes by way of the
    // screen.
    return fromScreen(panel.toScreen()({panel.getSize().width / 2, panel.getSize().height / 2}));
}

int FormationBoard::countPlaced() const {
    return static_cast<int>(std::ranges::count_if(members, &LineUpMember::isPlaced));
}

void FormationBoard::lightUp(int place) {
    // No place has the number 0, so 0 puts out all of them. Closed cells ignore the call.
    for (EmbattlePopupBgCell* cell : cells) cell->updateState(cell->getBattleLocation() == place);
}

void FormationBoard::speakUp(int place) {
    for (EmbattlePopupBgCell* cell : cells) cell->updateResetLockShow(cell->getBattleLocation() == place);
}

// --- The finger

const LineUpMember* FormationBoard::inList(Vec2 point) const {
    // Rows that have been scrolled out of the window still have a place in the content, and must
    // not be hit.
    if (!list.getContent().isPointVisible(point)) return nullptr;
    const Vec2 at = list.getContent().fromScreen(point);
    // Row i belongs to member i. The smaller count bounds both, should the list and the members
    // differ in length.
    for (int i = 0; i < std::min(list.getItemCount(), static_cast<int>(members.size())); i++)
        if (list.placeOf(i).contains(at)) return &members[static_cast<size_t>(i)];
    return nullptr;
}

const LineUpMember* FormationBoard::onBoard(Vec2 point) const {
    // Goes by the figures as they stand now, so somebody can be caught in the middle of his glide.
    for (const LineUpMember& member : members)
        if (auto figure = figures.find(member.id);
            figure != figures.end() && figure->second->containsPoint(point))
            return &member;
    return nullptr;
}

bool FormationBoard::touch(const Touch& touch) {
    touched.reset();
    if (const LineUpMember* member = onBoard(touch.point)) {
        pickUp(*member, touch.point);
        return true;
    }
    const LineUpMember* member = inList(touch.point);
    // Who is placed is moved by his figure on the board, not by his row, and who can't join isn't
    // dragged at all.
    if (!member || member->isPlaced() || !member->canJoin) return false;
    // A copy, because show may replace the members before the finger decides.
    touched = *member;
    return true;
}

void FormationBoard::pickUp(const LineUpMember& member, Vec2 point) {
    const Vec2 at = fromScreen(point);
    EmbattleRole*& figure = figures[member.id];
    // A newcomer gets a figure before he has a place. It stays in the map for the drag, and letGo
    // takes it out if he doesn't join.
    if (!figure) figure = makeFigure(member, at);
    figure->stopActions();
    figure->setOrder(1);
    figure->run(scaleTo(0.05, LIFTED));
    drag = Drag{.member = member, .figure = figure, .start = at};
    // The member passed in may be the one in touched, as it is when follow calls. So drag takes
    // its copy first, and the reference must not be used after this line.
    touched.reset();
    // From here on the list would scroll along with the figure; letGo gives it its touches back.
    list.setTouchEnabled(false);
    speakUp(0);
    aim(point);
}

// Whoever goes right more than up or down means the partner, and so does who leaves the list on that side,
// however steep his way. The list goes on scrolling until then.
void FormationBoard::follow(const Touch& touch) {
    const Vec2 way = touch.point - touch.start;
    const bool hasLeft = list.fromScreen(touch.point).x > list.getSize().width;
    // A way of 20 right and 15 down picks him up, 10 right and 30 down only beyond the list's
    // right edge. He is picked up where the finger began, and that is where he flies back to.
    if (touched && way.x > 0 && (hasLeft || way.x >= std::abs(way.y))) pickUp(*touched, touch.start);
    if (!drag) return;
    // Once set it stays set, so a finger that returns to its start doesn't count as a tap.
    drag->hasMoved |= way.length() > TREMBLE;
    aim(touch.point);
}

void FormationBoard::aim(Vec2 point) {
    drag->figure->setPosition(fromScreen(point));
    // Nobody leaves while the tutorial shows where somebody goes.
    const int only = guidedPlace();
    drag->isOut = !only;
    drag->target = 0;
    float most = 0;
    for (const EmbattlePopupBgCell* cell : cells) {
        const int place = cell->getBattleLocation();
        const Node& panel = getPanel(place);
        const Vec2 aside = fromScreen(point) - middleOf(place);
        const Size panelSize = panel.getSize();
        if (only) {
            // Under guidance the finger itself has to be on the one panel; elsewhere it is enough
            // that the figure covers part of it.
            if (place == only && panel.containsPoint(point)) drag->target = place;
            continue;
        }
        // How much of it the figure covers.
        auto covered = [](float side, float away) {
            // The overlap of two lengths whose middles are `away` apart, at most the shorter of
            // them. For a side of 140: 0 apart gives 128, 50 apart gives 134 - 50 = 84, and from
            // 134 nothing is left.
            return std::min({side, EmbattleRole::SIDE, (side + EmbattleRole::SIDE) / 2 - std::abs(away)});
        };
        const float width = covered(panelSize.width, aside.x), height = covered(panelSize.height, aside.y);
        if (width <= 0 || height <= 0) continue;
        // Set before asking whether the place is open: somebody dropped on a closed one goes home
        // and isn't taken off the board.
        drag->isOut = false;
        // Rounded down, so that nearly equal areas count as equal. In a tie his own place loses to
        // the other one, whichever comes first.
        const float area = std::floor(width * height);
        const bool isBetter = area > most || (area == most && place != drag->member.position);
        if (!cell->isOpend() || !isBetter) continue;
        most = area;
        drag->target = place;
    }
    // If there are words for a full board, the place glows even without room, and decide says them
    // at the drop. Without such words only a place he can take lights up.
    const bool isWelcome = !rules.whenFull.empty() || hasRoomFor(drag->member, drag->target);
    lightUp(isWelcome ? drag->target : 0);
}

bool FormationBoard::isHeldByOther(const LineUpMember& member, int place) const {
    return std::ranges::any_of(
        members, [&](const LineUpMember& other) { return other.position == place && other.id != member.id; });
}

// Who stands there already only changes places, and so does who takes somebody's.
bool FormationBoard::hasRoomFor(const LineUpMember& member, int place) const {
    // None of the first three depends on the count. With three of three placed, a newcomer still
    // gets in over somebody else, but not on a free place.
    return member.isPlaced() || isHeldByOther(member, place) || guidedPlace() ||
           countPlaced() < rules.allowed;
}

void FormationBoard::letGo(const Touch& touch, bool isCancelled) {
    // Who only taps learns how it is done.
    const bool isTapped = touched && !isCancelled && (touch.point - touch.start).length() <= TREMBLE;
    touched.reset();
    if (isTapped) AlertView::showMessage("按住伙伴，拖到右边的阵位上");
    if (!drag) return;
    // The drag ends before the move handler is called. That handler refreshes the board, and with
    // drag still set the refresh would only be put off.
    const Drag over = *std::exchange(drag, {});
    list.setTouchEnabled(true);
    over.figure->setOrder(0);
    const LineUpMember* below = inList(touch.point);
    // A newcomer dropped on his own row goes back, even if his figure reaches over a place.
    const bool isBack = !over.member.isPlaced() && below && below->id == over.member.id;
    const bool isTap = rules.ignoresTaps && over.member.isPlaced() && !over.hasMoved;
    const std::optional<int> place = isCancelled || isBack || isTap ? std::nullopt : decide(over);
    if (place) {
        // 0 is an answer too and means that he leaves; only an empty optional means that nothing
        // happens.
        handlers.move(over.member, *place);
    } else if (!over.member.isPlaced()) {
        // Taken out of the map first, or settle would find him without a place and fade him out
        // during his flight. One who was placed needs nothing here, since settle lets him glide
        // home.
        figures.erase(over.member.id);
        over.figure->run(sequence(moveTo(FLY_BACK, over.start), removeSelf()));
    }
    // Members that were held back are fetched now, and show settles the figures with them.
    if (isOutdated)
        refresh();
    else
        settle();
}

// Where he goes, if he goes anywhere.
std::optional<int> FormationBoard::decide(const Drag& over) const {
    const bool isPlaced = over.member.isPlaced();
    // A target he can't have yields nothing, and neither does a drop on closed places only, where
    // there is no target and isOut is false. He is taken off only when his figure has left the
    // places altogether.
    if (over.target) {
        if (hasRoomFor(over.member, over.target)) return over.target;
        if (!rules.whenFull.empty()) AlertView::showMessage(rules.whenFull);
    } else if (isPlaced && over.isOut) {
        // With words for the last one set, the board can't be emptied: two placed let one go, a
        // single one stays and the words are shown.
        if (rules.whenLast.empty() || countPlaced() > 1) return 0;
        AlertView::showMessage(rules.whenLast);
    }
    return {};
}
