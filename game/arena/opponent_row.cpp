/*
 * Shows the opponents as cards that slide in and out one after another. take() decides whether a
 * list is new at all; then show() rebuilds the row at once, while replace() lets the old cards
 * leave first. enter() and leave() go on through the callback at the end of each card's motion,
 * and `isStanding` keeps taps without effect until the last card has arrived.
 */
#include "game/arena/opponent_row.h"

#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/lineup/half_portrait.h"
#include "game/rankings/rank_mark.h"
#include "game/stage/display.h"
#include "game/stage/interaction.h"

// What of a half-length figure is seen, as parts of its height.
static constexpr float HAIR = 0.08f, CHEST = 0.78f;
static constexpr float WIDTH = 196;
static constexpr double BETWEEN_TAPS = 0.5, LEAVES_EMPTY = 0.5;

CompetitionRoomMainCell::CompetitionRoomMainCell(const Opponent& opponent, std::function<void()> challenge,
                                                 std::function<void()> look)
    : BaseView(moduleName) {
    loadLayout("CompetitionRoomMainCell");
    setAnchor(0, 0);
    setText("labRank", "排名：" + rankText(opponent.location));
    setText("labLevel", "Lv" + std::to_string(opponent.level));
    setText("labName", opponent.name);
    setText("labCombat", combatText(opponent.combat));
    showHalfPortrait(getWidget("portrait"), opponent.face["half"].text(), HAIR, CHEST);
    setHandle("btnFight", [this, challenge = std::move(challenge)] {
        interaction::cooldown(&getWidget("btnFight"), BETWEEN_TAPS);
        challenge();
    });
    setHandle("card", std::move(look));
}

OpponentRow::OpponentRow(Size room, Challenge challenge) : challenge(std::move(challenge)) {
    setSize(room);
}

bool OpponentRow::take(const std::vector<Opponent>& newcomers) {
    // Compares rank, name and combat, so the same list, asked for again, doesn't disturb cards on
    // their way. A new level alone isn't redrawn.
    if (newcomers == opponents) return false;
    opponents = newcomers;
    // Whoever is on his way stays where he is until it is his turn.
    for (Node* cell : cells) cell->stopActions();
    // Stopping the actions has cut the chain of callbacks between cards; this cuts the wait before
    // entering. Otherwise an older run could go on beside the new one.
    pause.stop();
    isStanding = false;
    return true;
}

void OpponentRow::clear() {
    // `cells` holds plain pointers to the children, so both have to be emptied together.
    removeChildren();
    cells.clear();
}

void OpponentRow::show(const std::vector<Opponent>& newcomers) {
    if (!take(newcomers)) return;
    clear();
    enter(opponents.size());
}

void OpponentRow::replace(const std::vector<Opponent>& newcomers) {
    if (take(newcomers)) leave(0);
}

void OpponentRow::setResting(bool on) {
    for (const auto* cell : cells) display::setBtnEnabled(cell->getWidget("btnFight"), !on);
}

// The later ones have the longer way.
static double timeOf(size_t index) {
    // Index 0 takes 0.11 seconds, index 4 takes 0.15.
    return 0.1 * (1 + 0.1 * static_cast<double>(index + 1));
}

void OpponentRow::leave(size_t next) {
    if (next < cells.size()) {
        cells[next]->run(sequence(eased(ease::backIn(), moveTo(timeOf(next), {0, 0})), hide(),
                                  call([this, next] { leave(next + 1); })));
        return;
    }
    // Reached after the last card, or at once when there were none.
    pause = after(LEAVES_EMPTY, [this] {
        clear();
        enter(opponents.size());
    });
}

// Each is built as he comes, the last one first.
void OpponentRow::enter(size_t missing) {
    // `missing` counts down: of five, index 4 comes first, and at 0 the row stands. An empty list
    // stands at once.
    isStanding = missing == 0;
    if (isStanding) return;
    const size_t index = missing - 1;
    const Opponent& opponent = opponents[index];
    // Both callbacks keep their own copy of the opponent, because take() may replace the list
    // while the card is still there.
    auto* cell = add<CompetitionRoomMainCell>(
        opponent,
        [this, opponent] {
            if (isStanding) challenge(opponent);
        },
        [this, opponent] {
            if (isStanding) CompetitionRoomBattlePreView::show(opponent.record);
        });
    // The last one is built first, so each goes to the front; leave() then finds them in the order
    // of the list.
    cells.insert(cells.begin(), cell);
    cell->setPosition(0, 0);
    cell->run(sequence(eased(ease::backOut(), moveTo(timeOf(index), {placeOf(index), 0})),
                       call([this, index] { enter(index); })));
}

float OpponentRow::placeOf(size_t index) const {
    const auto count = static_cast<float>(opponents.size());
    // The free width is shared among the gaps, outer ones included: five cards in 1100 leave 120,
    // six gaps of 20, and the cards stand at 20, 236 and so on. In a room too narrow the gap turns
    // negative and the cards overlap.
    const float gap = (getSize().width - count * WIDTH) / (count + 1);
    return gap + static_cast<float>(index) * (WIDTH + gap);
}
