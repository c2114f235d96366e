#pragma once

#include "game/harem/home/companion.h"

// An evening together: lanterns go up, petals fall, there is tea, and she dances slowly in her festive robe.
// It takes every touch until it is over.
class Evening : public Cell {
public:
    // What it plays with: the room with her in it, and the controls of her home, which fade meanwhile.
    struct Home {
        Node &room, &controls;
        Companion& her;
        // Her number, by which her song is named.
        int beautyKey;
    };
    // `over` follows when the player has seen what stamina it brought, if that is known.
    Evening(Size room, const Home& home, const Value& stamina, std::function<void()> over);

private:
    void decorate();
    void dance();
    void showTiLiMov(const Value& stamina);
    void end();

    const Home home;
    const std::function<void()> over;
};
