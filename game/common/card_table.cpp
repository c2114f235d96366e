/*
 * Moves three cards through a fixed show: deal lets them fly in, fanOut spreads them, turn hides
 * their faces, and shuffle moves them about before it brings them home and calls ready. The steps
 * are linked by timers of the owner, not by the end of the animations, so the times have to fit
 * each other. Those timers hold a pointer to the table, which therefore must not move or vanish
 * while they wait.
 */
#include "game/common/card_table.h"

#include "engine/base/random.h"
#include "engine/scene/actions.h"

#include <cmath>

// Where they come from, left of everything.
static constexpr float OUTSIDE = -200;
static constexpr double FLYING_IN = 0.2;
// Each glides towards its distance from the one before it, a fifth of what is left at a time.
static constexpr float DISTANCE = 315, LEFT_OVER = 0.8f;
// They turn one after the other, and each in its own time.
static constexpr double NEXT_TURNS = 0.15, TURN_TIMES[] = {0.49, 0.33, 0.28};
// How long the shuffling takes, and one exchange in it.
static constexpr double SHUFFLING = 3, EXCHANGE = 0.15, RETURN = 0.3;
// At first they only begin to drift apart.
static constexpr int DRIFTS = 5;
// The fifth tick breaks this off after 0.75 seconds, a twentieth of its time, so the cards barely
// move.
static constexpr double DRIFT = 15;

CardTable::CardTable(Node& owner, const std::array<Card, COUNT>& given) : owner(owner), cards(given) {
    // Read before anything moves, as these are the places to which the cards return.
    for (size_t i = 0; i < COUNT; i++) places[i] = cards[i].card->getPosition();
}

std::array<CardTable::Card, CardTable::COUNT> CardTable::find(const LayoutOwner& view, const char* card,
                                                              const char* front, const char* back) {
    std::array<Card, COUNT> found;
    for (size_t i = 0; i < COUNT; i++) {
        const std::string number = std::to_string(i + 1);
        found[i] = {&view.getWidget(card + number), &view.getWidget(front + number),
                    &view.getWidget(back + number)};
    }
    return found;
}

void CardTable::deal(double open, const Pace& pace, std::function<void()> ready) {
    for (const Card& card : cards) {
        card.front->setVisible(true);
        card.back->setVisible(false);
        // All start at the first card's height and fly to its place; fanOut then draws the others
        // away from it.
        card.card->setPosition(OUTSIDE, places[0].y);
        card.card->run(moveTo(FLYING_IN, places[0]));
    }
    owner.after(FLYING_IN, [this, step = pace.glideStep] { fanOut(step); });
    // With open = 2.6 the turns begin at 2.75, 2.9 and 3.05. The last ends at 3.33, before the
    // shuffling at 3.45; a shorter pace.turned could cut into it.
    for (int i = 0; i < COUNT; i++) owner.after(open + NEXT_TURNS * (i + 1), [this, i] { turn(i); });
    owner.after(open + pace.turned, [this, ready = std::move(ready)] { shuffle(ready); });
}

void CardTable::fanOut(double step) {
    fanning = owner.eachFrame([this, step](double seconds) {
        // The share depends on the time passed, not on the number of frames: with a step of 0.03,
        // a frame of 0.03 seconds covers 0.2 of the way and one of 0.06 covers 0.36.
        const float near = 1 - std::pow(LEFT_OVER, static_cast<float>(seconds / step));
        // The first card stays, and each later one follows where its neighbour has just been put
        // in this frame.
        for (size_t i = 1; i < COUNT; i++) {
            const Vec2 at = cards[i].card->getPosition();
            const float to = cards[i - 1].card->getPosition().x + DISTANCE;
            cards[i].card->setPosition(at.x + (to - at.x) * near, at.y);
        }
    });
}

void CardTable::moveEach(double seconds, const std::function<int(int)>& place) {
    for (int i = 0; i < COUNT; i++) {
        const auto at = static_cast<size_t>(i);
        // The former move is stopped first, or two would pull at the same card.
        moves[at].stop();
        moves[at] = cards[at].card->run(moveTo(seconds, places[static_cast<size_t>(place(i))]));
    }
}

void CardTable::shuffle(std::function<void()> ready) {
    // Otherwise the gliding would go on setting positions against the moves that follow.
    fanning.stop();
    auto toNext = [](int card) { return (card + 1) % COUNT; };
    moveEach(DRIFT, toNext);
    shuffling = owner.every(EXCHANGE, [this, toNext, ticks = 0]() mutable {
        if (++ticks < DRIFTS) return;
        if (ticks == DRIFTS) return moveEach(EXCHANGE, toNext);
        // Each card draws for itself, so two may head for the same place; the return at the end
        // parts them again.
        moveEach(EXCHANGE, [](int) { return randomWhole(0, COUNT - 1); });
    });
    owner.after(SHUFFLING, [this, ready = std::move(ready)] {
        shuffling.stop();
        moveEach(RETURN, [](int card) { return card; });
        owner.after(RETURN, ready);
    });
}

void CardTable::turn(int number, std::function<void()> turned) {
    const Card& card = (*this)[number];
    // Read once before the turn, because the visibility changes halfway through it.
    const bool isOpen = card.front->isVisible();
    card.card->run(sequence(tween(TURN_TIMES[number], {},
                                  [card, isOpen](Node& node, float done) {
                                      // Seen from the side the other face comes, never mirrored.
                                      const bool isOver = done >= 0.5f;
                                      // The angle runs from 0 to 90, jumps to -90 as the faces
                                      // change, and ends at 0, so the new face lies straight.
                                      node.setOrbit(180 * done - (isOver ? 180 : 0));
                                      card.front->setVisible(isOpen != isOver);
                                      card.back->setVisible(isOpen == isOver);
                                  }),
                            call([turned = std::move(turned)] {
                                if (turned) turned();
                            })));
}
