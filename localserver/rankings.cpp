// The boards: how a role stands among the other players of this server.
#include "game/data/tables.h"
#include "localserver/arena_ladder.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>

namespace {

enum Board { Level = 1, Combat, Arena, Family, Stars };

// How far somebody of that level has come with the hidden families (109 is the first one's ninth host) and
// with the dungeon's stars.
int familyAt(int level) {
    constexpr int OPENS = 33, HOSTS = 9, FAMILIES = 7;
    const int beaten = std::clamp(2 * (level - OPENS), 0, HOSTS * FAMILIES);
    return beaten ? 100 * (1 + (beaten - 1) / HOSTS) + 1 + (beaten - 1) % HOSTS : 0;
}
int starsAt(int level) {
    constexpr int ALL = 144;
    return std::min(ALL, 3 * level);
}

double valueOf(const Value& player, int board) {
    const int level = player["level"].integer();
    return board == Combat   ? player["combat"].number()
           : board == Family ? familyAt(level)
           : board == Stars  ? starsAt(level)
                             : level;
}
double valueOf(Role& role, int board) {
    return board == Combat   ? role["combat"].number()
           : board == Family ? role.counted(HIDDEN_FAMILY)
           : board == Stars  ? role.counted(DUNGEON_STARS, 1)
                             : role["level"].number();
}

// Whom the boards tell of: the strongest hundred of this server.
const std::vector<Value>& best() {
    static const std::vector<Value> players = [] {
        constexpr int SHOWN = 100;
        std::vector<Value> players;
        for (int rank = 1; rank <= SHOWN; rank++) players.push_back(ArenaLadder::holder(rank));
        return players;
    }();
    return players;
}

// The first of all is 1.
int rankOf(Role& role, int board) {
    const double own = valueOf(role, board);
    return 1 + static_cast<int>(std::ranges::count_if(
                   best(), [=](const Value& player) { return valueOf(player, board) > own; }));
}

Value row(const Value& player, int rank, double value, int rises) {
    return Record{{"rankIndex", rank},          {"roleKey", player["key"]}, {"roleName", player["name"]},
                  {"avatar", player["avatar"]}, {"current", value},         {"future", rises}};
}
Value row(Role& role, int rank, double value, int rises) {
    return row(Record{{"key", role["id"]}, {"name", role["name"]}, {"avatar", role["avatar"]}}, rank, value,
               rises);
}

// Since yesterday only the role has moved: whoever it has passed stands a rank lower.
Value ranks(Role& role, int board) {
    std::vector<Value> players = best();
    std::ranges::stable_sort(players, std::greater(),
                             [&](const Value& player) { return valueOf(player, board); });
    const int now = rankOf(role, board), before = role.own("ranksBefore")[std::to_string(board)].integer(now);
    Value rows = List();
    for (int place = 1; const Value& player : players) {
        const int rank = place + (place >= now);
        rows.add(row(player, rank, valueOf(player, board), place + (place >= before) - rank));
        place++;
    }
    rows.add(row(role, now, valueOf(role, board), before - now));
    return rows;
}

// The first hundred of the arena.
Value arenaRanks(Role& role) {
    constexpr int SHOWN = 100;
    Value rows = List();
    const int own = role.own("12.0")["location"].integer();
    for (int rank = 1; rank <= SHOWN; rank++) {
        if (rank == own) {
            const int before = role.own("ranksBefore")[std::to_string(Arena)].integer();
            rows.add(row(role, rank, role["level"].number(), before ? before - rank : 0));
            continue;
        }
        const int home = role.own("arenaMoves")[std::to_string(rank)].integer(rank);
        const Value& player = ArenaLadder::holder(home);
        rows.add(row(player, rank, player["level"].number(), home - rank));
    }
    return rows;
}

} // namespace

void serveRankings(LocalServer& server) {
    server.on("19.1", [](Role& role, const Value& fields) {
        constexpr int FRESH = 60;
        const int board = fields["rankType"].integer();
        if (board < Level || board > Stars) throw Refusal{WRONG};
        return Record{{"ranks", board == Arena ? arenaRanks(role) : ranks(role, board)}, {"lastTime", FRESH}};
    });
    server.onSecond([](Role& role) {
        for (int board : {Level, Combat, Family, Stars}) role.reach(RANK, board, rankOf(role, board));
    });
    server.onNewDay([](Role& role) {
        for (int board : {Level, Combat, Family, Stars})
            role.own("ranksBefore").set(std::to_string(board), rankOf(role, board));
        role.own("ranksBefore").set(std::to_string(Arena), role.own("12.0")["location"]);
    });
}
