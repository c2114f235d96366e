// The boards: how the players of this machine stand among the others of this server.
#include "localserver/arena_ladder.h"
#include "localserver/arena_places.h"

#include <algorithm>
#include <map>

namespace {

// These numbers are the rankType that clients send and the keys under which yesterday's values are
// stored, so their order must stay.
enum Board { Level = 1, Combat, Arena, Family, Stars };

// How far somebody of that level has come with the hidden families (109 is the first one's ninth host) and
// with the dungeon's stars.
int familyAt(int level) {
    // Two hosts for each level above 33, written as family times 100 plus host. Level 40 has
    // beaten 14, that is nine of the first family and five of the second: 205. Up to level 33 it
    // is 0, and from level 65 on all 63 are beaten, which gives 709.
    constexpr int OPENS = 33, HOSTS = 9, FAMILIES = 7;
    const int beaten = std::clamp(2 * (level - OPENS), 0, HOSTS * FAMILIES);
    return beaten ? 100 * (1 + (beaten - 1) / HOSTS) + 1 + (beaten - 1) % HOSTS : 0;
}
int starsAt(int level) {
    // Three stars a level, so the full number is reached at level 48.
    constexpr int ALL = 144;
    return std::min(ALL, 3 * level);
}

// For the others the families and stars are estimated from the level, as only that and the combat
// are read here. Any other board falls back on the level.
double valueOf(const Value& player, int board) {
    const int level = player["level"].integer();
    return board == Combat   ? player["combat"].number()
           : board == Family ? familyAt(level)
           : board == Stars  ? starsAt(level)
                             : level;
}
// For a player the real counts are taken. They must be on the same scale as the estimates above,
// since rankOf and ranks compare the two directly.
double valueOf(Role& role, int board) {
    return board == Combat   ? role["combat"].number()
           : board == Family ? role.counted(HIDDEN_FAMILY)
           : board == Stars  ? role.counted(DUNGEON_STARS, 1)
                             : role["level"].number();
}

// Whom the boards tell of: the strongest hundred of this server.
const std::vector<Value>& best() {
    // Built at the first call and kept as long as the program runs, so the others on the boards
    // don't change meanwhile.
    static const std::vector<Value> players = [] {
        constexpr int SHOWN = 100;
        std::vector<Value> players;
        for (int rank = 1; rank <= SHOWN; rank++) players.push_back(ArenaLadder::holder(rank));
        return players;
    }();
    return players;
}

// The first of all is 1.
int rankOf(LocalServer& server, Role& role, int board) {
    const double own = valueOf(role, board);
    const auto players = server.everybody();
    // Counts those who are strictly better, among the others and the players. Whoever is equal
    // shares the rank, and the role never counts against itself: with two better ones it is 3.
    return 1 +
           static_cast<int>(
               std::ranges::count_if(best(), [=](auto& player) { return valueOf(player, board) > own; }) +
               std::ranges::count_if(players, [=](Role* player) { return valueOf(*player, board) > own; }));
}

// Somebody on a board, with what he is ranked by today and was yesterday.
struct Standing {
    // Both values are needed at once, as ranks sorts the same list first by one and then by the
    // other.
    Value player;
    double now = 0, before = 0;
};

// The players of this machine stand before others who are as good.
std::vector<Standing> standings(LocalServer& server, int board) {
    std::vector<Standing> all;
    for (Role* role : server.everybody()) {
        // Without a value of yesterday, today's is taken, so somebody new isn't shown as having
        // risen from nothing.
        const double now = valueOf(*role, board);
        all.push_back({ArenaPlaces::asHolder(*role), now,
                       role->own("valuesBefore")[std::to_string(board)].number(now)});
    }
    // Added after the players, because a stable sort leaves equals in the order in which they
    // came. Their value is the same for both days; they move only when a player passes them.
    for (const Value& player : best())
        all.push_back({player, valueOf(player, board), valueOf(player, board)});
    return all;
}

// "future" carries the number of ranks gained since yesterday; it is negative for who has fallen.
Value row(const Value& player, int rank, double value, int rises) {
    return Record{{"rankIndex", rank},          {"roleKey", player["key"]}, {"roleName", player["name"]},
                  {"avatar", player["avatar"]}, {"current", value},         {"future", rises}};
}

Value ranks(LocalServer& server, int board) {
    std::vector<Standing> all = standings(server, board);
    // First sorted by yesterday's values to number the ranks of that day, then by today's. Who was
    // fifth and is third now gets 5 - 3 = 2. In the second sort those who are equal today keep
    // yesterday's order.
    std::ranges::stable_sort(all, std::greater(), &Standing::before);
    std::map<std::string, int> before;
    for (int rank = 1; const Standing& one : all) before[one.player["key"].text()] = rank++;
    std::ranges::stable_sort(all, std::greater(), &Standing::now);
    Value rows = List();
    for (int rank = 1; const Standing& one : all) {
        rows.add(row(one.player, rank, one.now, before[one.player["key"].text()] - rank));
        rank++;
    }
    return rows;
}

// The first hundred of the arena.
Value arenaRanks(LocalServer& server) {
    constexpr int SHOWN = 100;
    Value rows = List();
    for (int rank = 1; rank <= SHOWN; rank++) {
        Role* role = ArenaPlaces::playerAt(server, rank);
        const Value player = ArenaPlaces::holder(server, rank);
        // A player's former rank comes from his record, anybody else's is the place where he is at
        // home. A 0 means that none is known, and then no change is shown.
        const int before = role ? role->own("ranksBefore")[std::to_string(Arena)].integer()
                                : ArenaPlaces::homeOf(server, rank);
        rows.add(row(player, rank, player["level"].number(), before ? before - rank : 0));
    }
    return rows;
}

} // namespace

void serveRankings(LocalServer& server) {
    server.on("19.1", [&server](Role&, const Value& fields) {
        constexpr int FRESH = 60;
        const int board = fields["rankType"].integer();
        // Checked before the number is used as a board, since valueOf would answer an unknown one
        // with levels.
        if (board < Level || board > Stars) throw Refusal{WRONG};
        return Record{{"ranks", board == Arena ? arenaRanks(server) : ranks(server, board)},
                      {"lastTime", FRESH}};
    });
    // Arena is left out of both lists of boards, as its rank comes from ArenaPlaces and not from a
    // value.
    server.onSecond([&server](Role& role) {
        for (int board : {Level, Combat, Family, Stars}) role.reach(RANK, board, rankOf(server, role, board));
    });
    // What is written here is the "before" of the coming day: values for the boards that are
    // sorted, but the rank itself for the arena.
    server.onNewDay([](Role& role) {
        for (int board : {Level, Combat, Family, Stars})
            role.own("valuesBefore").set(std::to_string(board), valueOf(role, board));
        role.own("ranksBefore").set(std::to_string(Arena), ArenaPlaces::rankOf(role));
    });
}
