#pragma once

#include "game/stage/layout_owner.h"

#include <array>
#include <functional>

// Three cards on a table: they are dealt face up, turned face down, shuffled for show, and laid back to their
// places. Then the player picks one. What it shows is the server's business.
//
//     CardTable cards(*this, CardTable::find(*this, "card", "front", "back"));
//     cards.deal(2.6, [this] { mayPick = true; });
//     cards.turn(0);
class CardTable {
public:
    static constexpr int COUNT = 3;
    struct Card {
        Widget* card;
        Node *front, *back;
    };
    // Takes the cards where the layout has put them. Only their owner's time moves them.
    CardTable(Node& owner, const std::array<Card, COUNT>& cards);
    // Those of a layout, whose names end in 1 to 3: "card1" with its "front1" and "back1".
    static std::array<Card, COUNT> find(const LayoutOwner& view, const char* card, const char* front,
                                        const char* back);

    // How fast they part, a fifth of what is left at a time, and how long after the first has turned the
    // shuffling begins.
    struct Pace {
        double glideStep = 0.03, turned = 0.85;
    };
    // They fly in one behind the other and lie open until so many seconds have passed; `ready` follows when
    // they have been shuffled and lie in their places.
    void deal(double open, std::function<void()> ready) { deal(open, {}, std::move(ready)); }
    void deal(double open, const Pace& pace, std::function<void()> ready);
    // Turns a card over, whichever side it shows.
    void turn(int card, std::function<void()> turned = {});

    const Card& operator[](int card) const { return cards[static_cast<size_t>(card)]; }

private:
    void fanOut(double step);
    void shuffle(std::function<void()> ready);
    void moveEach(double seconds, const std::function<int(int card)>& place);

    Node& owner;
    std::array<Card, COUNT> cards;
    std::array<Vec2, COUNT> places;
    ActionHandle fanning, shuffling;
    std::array<ActionHandle, COUNT> moves;
};
