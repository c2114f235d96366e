/*
 * Works out who stands on a rank by now, as the ladder itself stays as on the first day. Each role
 * stores its own rank in "12.0"; the shared "arenaMoves" stores which first-day holder has been
 * pushed to a rank. Players are looked up first, then the moves.
 */
#include "localserver/arena_places.h"

#include "localserver/arena_ladder.h"

// By their ranks: where those stood at first whom players have moved there.
static Value moves(LocalServer& server) {
    return server.shared("arenaMoves");
}

int ArenaPlaces::rankOf(Role& role) {
    return role.own("12.0")["location"].integer();
}

Role* ArenaPlaces::playerAt(LocalServer& server, int rank) {
    for (Role* role : server.everybody())
        if (rank > 0 && rankOf(*role) == rank) return role;
    return nullptr;
}

Value ArenaPlaces::asHolder(Role& role) {
    return Record{{"key", role["id"]},        {"name", role["name"]},
                  {"avatar", role["avatar"]}, {"level", role["level"]},
                  {"combat", role["combat"]}, {"partners", role.own("2.4")["partners"]}};
}

int ArenaPlaces::homeOf(LocalServer& server, int rank) {
    return moves(server)[std::to_string(rank)].integer(rank);
}

Value ArenaPlaces::holder(LocalServer& server, int rank) {
    Role* player = playerAt(server, rank);
    return player ? asHolder(*player) : ArenaLadder::holder(homeOf(server, rank));
}

void ArenaPlaces::take(LocalServer& server, Role& role, int rank) {
    const int before = rankOf(role), home = homeOf(server, rank);
    Role* other = playerAt(server, rank);
    role.own("12.0").set("location", rank);
    if (other) {
        int next = before;
        if (!next)
            for (next = rank + 1; playerAt(server, next);) next++;
        other->own("12.0").set("location", next <= ArenaLadder::last() ? next : 0);
    } else if (before) {
        // Who leaves 50 for 40 sends 40's holder to 50. Going back clears the entry, since home
        // and rank agree again.
        moves(server).set(std::to_string(before), home == before ? Value() : Value(home));
    }
}
