/*
 * Builds the arena's ladder as it stood on the first day, from the game's tables and the server's
 * cast. The table's rows become sorted rungs, from which a rank's rewards and level are worked
 * out. holder() puts a known player, a hero or an invented stranger on a rank and keeps him from
 * then on. The other functions turn such a holder into an opponent's entry or a line-up, or find
 * him by key or name. Nothing here changes when players climb.
 */
#include "localserver/arena_ladder.h"

#include "engine/base/random.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>

namespace {

// A row of table 35: the ranks up to `last` have its rewards, and teams up to that level.
struct Rung {
    int last = 0, level = 0;
    Value row;
};

const std::vector<Rung>& rungs() {
    static const std::vector<Rung> all = [] {
        std::vector<Rung> rungs;
        for (const Value::Entry& row : LocalServer::table(DIC_ARENA_RANK).fields()) {
            const Value team = LocalServer::row(DIC_INSTANCE_NPC, row.value["npcTeamKey"]);
            // The third part of a "leader" entry is the level; asOpponent() reads the same format.
            rungs.push_back(
                {row.value["id"].integer(), splitText(team["leader"], ':')[2].integer(), row.value});
        }
        // rungOf() searches by halves and depends on this order.
        std::ranges::sort(rungs, {}, &Rung::last);
        return rungs;
    }();
    return all;
}

// The first rung that ends at or behind the rank. Beyond the last rank this is end(), which must
// not be dereferenced, so callers check for it or keep to the ladder.
std::vector<Rung>::const_iterator rungOf(int rank) {
    return std::ranges::lower_bound(rungs(), rank, {}, &Rung::last);
}

// Between two rungs the teams get stronger with every part of the way, not with every rank.
int levelAt(int rank) {
    const auto rung = rungOf(rank);
    if (rung == rungs().begin() || rung->last == rank) return rung->level;
    const Rung& above = *std::prev(rung);
    // The way is measured in logarithms. Between rank 100 with level 50 and rank 400 with level
    // 40, rank 200 is log 2 / log 4 = half the way and gets level 45. Ranks of the first rung have
    // no rung above them and share its level.
    const double way = std::log(1. * rank / above.last) / std::log(1. * rung->last / above.last);
    return static_cast<int>(std::lround(above.level + way * (rung->level - above.level)));
}

// Heroes stand at the end of a rung, and leave the first hundred to the players.
bool isGuarded(int rank) {
    constexpr int PLAYERS = 100;
    return rank > PLAYERS && rungOf(rank)->last == rank;
}

// The players whom everybody knows, by the first rank that is no better than they are.
const std::map<int, Value>& known() {
    static const std::map<int, Value> places = [] {
        const auto cast = LocalServer::cast().items();
        std::vector<Value> players(cast.begin(), cast.end());
        std::ranges::sort(players, std::greater(),
                          [](const Value& player) { return player["level"].number(); });
        std::map<int, Value> places;
        int rank = 1;
        for (const Value& player : players) {
            while (levelAt(rank) > player["level"].number() || isGuarded(rank)) rank++;
            places[rank++] = player;
        }
        return places;
    }();
    return places;
}

constexpr int FIRST_KEY = 30000;

// No two ranks have the same: there are 77 family names, and 130 given ones that no new player is offered.
std::string nameOf(int rank) {
    static const std::vector<std::string> families = [] {
        std::vector<std::string> names;
        for (const Value::Entry& row : LocalServer::table(DIC_NAME_RANDOM).fields())
            if (row.value.has("surName")) names.push_back(row.value["surName"].text());
        return names;
    }();
    static constexpr const char* GIVEN[] = {
        "望山", "无拘", "若虚", "长歌", "三更", "明月", "不二", "青衫", "知远", "横刀", "念之", "远行",
        "拾柒", "归鹤", "问津", "载酒", "踏沙", "晚风", "子规", "飞白", "如故", "秋水", "定风", "见山",
        "折柳", "逢春", "漱石", "燃灯", "短笛", "南风", "西洲", "北望", "东流", "小舟", "夜雨", "春江",
        "初九", "十五", "五更", "千里", "万山", "百川", "清风", "白露", "寒露", "霜降", "谷风", "晴川",
        "烟波", "沧浪", "云深", "云归", "山岚", "石泉", "松月", "竹影", "柳岸", "桃溪", "梧桐", "银杏",
        "芦花", "蓼汀", "荻秋", "听泉", "听鹂", "观棋", "观云", "看山", "看剑", "吹笛", "吹箫", "击筑",
        "弹铗", "抱琴", "抱剑", "负笈", "策马", "牵黄", "放鹤", "钓雪", "扫叶", "拾薪", "煮茶", "温茶",
        "耕云", "步月", "追星", "逐日", "望归", "未央", "未迟", "不言", "不惊", "不忘", "无涯", "无尘",
        "无恙", "有方", "可期", "可久", "如初", "如常", "若谷", "若石", "自在", "从容", "从简", "安之",
        "信之", "行之", "乐之", "平生", "半生", "半闲", "一苇", "一笑", "双溪", "双清", "重山", "重楼",
        "归晚", "归田", "渔歌", "樵风", "灯花", "驿路", "远钟", "疏钟", "晨钟", "暮鼓"};
    const auto number = static_cast<size_t>(rank);
    // Both indices advance with every rank. As 77 and 130 have no common divisor, a pair comes
    // back only after 77 * 130 = 10010 ranks.
    return families[number % families.size()] + GIVEN[number % std::size(GIVEN)];
}

// Everything follows from the rank without any chance, so the same tables give the same stranger
// in every run. Quality rises by one every 7 levels up to 11: level 20 gives 3, level 70 and more
// give 11.
Value stranger(int rank) {
    constexpr int FACES = 17, MOST = 5;
    const auto number = static_cast<size_t>(rank);
    const int level = levelAt(rank), quality = std::min(11, 1 + level / 7);
    // Partners join a team as its level rises.
    const int members = level < 12 ? 2 : level < 18 ? 3 : level < 22 ? 4 : MOST;
    const auto rows = LocalServer::table(DIC_BASE_PARTNER).fields();
    Value partners = List();
    double combat = 0;
    for (int place = 1; place <= members; place++) {
        // Neighbouring places take partners 7 rows apart, and the next rank starts 5 rows further
        // on, which varies the teams.
        Value partner = grownPartner(
            rows[(number * 5 + static_cast<size_t>(place) * 7) % rows.size()].value["id"], level, quality);
        partner.set("position", place);
        combat += partner["combat"].number();
        partners.add(partner);
    }
    return Record{{"key", FIRST_KEY + rank}, {"name", nameOf(rank)}, {"avatar", 1 + rank % FACES},
                  {"level", level},          {"combat", combat},     {"partners", partners}};
}

// Writes the attributes of each fighter as "id:value#" and hands that text to the strengthOf()
// that takes a Value, so this is no recursion. The sum makes a hero's strength comparable with a
// player's.
double strengthOf(const LineUp& team) {
    double strength = 0;
    for (const Combatant& one : team.fighters) {
        const std::pair<int, double> attributes[] = {{1, one.hp},      {2, one.attack},   {3, one.defense},
                                                     {5, one.crit},    {6, one.tenacity}, {7, one.hedge},
                                                     {8, one.accuracy}};
        std::string list;
        for (auto& [id, value] : attributes) list += std::to_string(id) + ":" + numberToString(value) + "#";
        strength += strengthOf(Value(list));
    }
    return strength;
}

// For guarded ranks only. "isnpc" and "team" take the place of "partners": lineUpOf() and
// asOpponent() find the fighters through them.
Value hero(int rank) {
    const Value team = rungOf(rank)->row["npcTeamKey"];
    const LineUp fighters = npcTeam(team.integer());
    return Record{{"isnpc", 1},
                  {"team", team},
                  {"name", fighters.name},
                  {"level", fighters.fighters[0].level},
                  {"combat", strengthOf(fighters)},
                  {"basekey", fighters.avatar}};
}

} // namespace

int ArenaLadder::last() {
    return rungs().back().last;
}

const Value& ArenaLadder::rewardsOf(int rank) {
    static const Value nothing{};
    const auto rung = rungOf(rank);
    // The static empty Value gives the returned reference something lasting to refer to.
    return rank < 1 || rung == rungs().end() ? nothing : rung->row;
}

const Value& ArenaLadder::holder(int rank) {
    static std::mutex lock;
    static std::map<int, Value> holders;
    // The lock covers both the search and the building. References given out stay valid after it
    // is released, because a std::map doesn't move its entries when others are added and a filled
    // one isn't written again.
    std::lock_guard guard(lock);
    Value& found = holders[rank];
    if (!found.isNothing()) return found;
    const auto player = known().find(rank);
    return found = player != known().end() ? player->second : isGuarded(rank) ? hero(rank) : stranger(rank);
}

int ArenaLadder::pickBetween(int first, int last) {
    const int guarded = rungOf(first)->last;
    // If rungs end at 300 and 400, a pick from 290 to 309 is the hero on 300, so nobody slips past
    // him. Within the first hundred no rank is guarded, and chance decides.
    return guarded <= last && isGuarded(guarded) ? guarded : randomWhole(first, last);
}

Value ArenaLadder::asOpponent(const Value& holder, int rank) {
    Value formations = List();
    auto add = [&](const Value& place, const Value& who, const Value& level, const Value& quality) {
        formations.add(place.text() + ":" + who.text() + ":" + level.text() + ":" + quality.text());
    };
    const Value team = LocalServer::row(DIC_INSTANCE_NPC, holder["team"]);
    for (const char* column : {"leader", "baseNpcs"})
        for (const Value& entry : splitText(team[column], '#').items()) {
            const Value fields = splitText(entry, ':');
            // The table has partner, quality, level and place, the client's text begins with the
            // place: "12:3:40:2" becomes "2:12:40:3".
            add(fields[3], fields[0], fields[2], fields[1]);
        }
    for (const Value& partner : holder["partners"].items())
        add(partner["position"], partner["fatherid"], partner["level"], partner["quality"]);
    const bool isHero = holder["isnpc"].isYes();
    return Record{{"location", rank},         {"name", holder["name"]},
                  {"level", holder["level"]}, {"combat", holder["combat"]},
                  {"isnpc", isHero ? 1 : 0},  {"basekey", isHero ? holder["basekey"] : holder["avatar"]},
                  {"formations", formations}};
}

LineUp ArenaLadder::lineUpOf(const Value& holder) {
    if (holder["isnpc"].isYes()) return npcTeam(holder["team"].integer());
    return partnersInLineUp(holder["partners"], holder["name"].text(), holder["avatar"].integer());
}

Value ArenaLadder::playerWith(const Value& key) {
    // Undoes the key that stranger() gives: 30250 is rank 250. Keys outside the ladder find
    // nothing.
    const double rank = key.number() - FIRST_KEY;
    return rank >= 1 && rank <= last() ? holder(static_cast<int>(rank)) : Value();
}

Value ArenaLadder::playerNamed(const std::string& name) {
    for (int rank = 1; rank <= last(); rank++)
        if (nameOf(rank) == name && holder(rank)["name"] == name) return holder(rank);
    return {};
}
