#pragma once

#include <map>
#include <vector>

// Where the partners stand while the server hasn't answered every move yet: the places that it knows of, and
// on top of them the moves that it may still refuse.
class LineUpMoves {
public:
    // By the partner's number; who is missing stands nowhere.
    using Places = std::map<int64_t, int>;

    // A partner's place as the server has just told it.
    void confirm(int64_t partner, int place) { confirmed[partner] = place; }
    // A new list follows.
    void forgetPlaces() { confirmed.clear(); }
    // Adds a move and returns its number.
    int add(int64_t partner, int place) {
        pending.push_back({++last, partner, place});
        return last;
    }
    // The server has allowed or refused a move.
    void settle(int number, bool isAllowed) {
        std::erase_if(pending, [&](const Move& move) {
            if (move.number == number && isAllowed) apply(move, confirmed);
            return move.number == number;
        });
    }
    // Everybody's place, as if the server allowed what is pending.
    Places places() const {
        Places all = confirmed;
        for (const Move& move : pending) apply(move, all);
        return all;
    }

private:
    struct Move {
        int number;
        int64_t partner;
        int place;
    };
    // Whoever stood there gets the partner's old place.
    static void apply(const Move& move, Places& places) {
        const int before = places[move.partner];
        if (move.place > 0)
            for (auto& [partner, place] : places)
                if (place == move.place) place = before;
        places[move.partner] = move.place;
    }

    Places confirmed;
    std::vector<Move> pending;
    int last = 0;
};
