// How far a role has come: its levels, what they open, and what comes back by itself.
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>

// --- The team

// Up to where stamina refills at a level.
static double maxStamina(const Value& level) {
    double max = LocalServer::setting("MAXPHYSICAL_INIT_VALUE").number();
    // Each level already left behind adds its share to the base. With a base of 100 and 5 from
    // each of levels 1 and 2, level 3 has 110.
    for (const Value::Entry& row : LocalServer::table(DIC_TEAMLEVEL).fields())
        if (row.value["id"].number() < level.number()) max += row.value["physical"].number();
    return max;
}

void Role::gainExperience(double experience, int cause) {
    const int before = (*this)["level"].integer();
    // The team's experience is a running total too and isn't reset at a new level.
    const double all = (*this)["exps"].number() + experience;
    int level = before;
    // The level is captured by reference, so each turn of the loop asks for the mark of the level
    // just reached. One large gain can pass several levels. Where no next row exists the level
    // stays, while the experience still grows.
    auto hasEnded = [&] { return all >= LocalServer::row(DIC_TEAMLEVEL, level)["exp"].number(); };
    while (hasEnded() && !LocalServer::row(DIC_TEAMLEVEL, level + 1).isNothing()) level++;
    set("level", level);
    set("exps", all);
    // The new level must be set before this, because change() refills first, and refilling reads
    // the level to know the most stamina. Two levels at once bring the gift twice.
    if (level > before)
        change(RESOURCE_TI_LI, (level - before) * LocalServer::setting("ADDPHYSICAL_ONCELV_VALUE").number(),
               cause);
    push("2.103", Record{{"roleKey", (*this)["id"]},
                         {"level", level},
                         {"exps", all},
                         {"change", experience},
                         {"levelup", level > before ? 1 : 0},
                         {"maxPhysical", maxStamina(level)},
                         {"agile", LocalServer::row(DIC_TEAMLEVEL, level)["agile"]},
                         {"changeType", cause}});
    // What follows depends on the new level; the push above goes out even without one.
    if (level == before) return;
    restForStory(cause);
    openModules();
    // Whoever was full goes on.
    for (const Value& partner : own("2.4")["partners"].items()) partnerLearns(partner["id"], 0);
}

void Role::restForStory(int cause) {
    const double needed = LocalServer::row(DIC_SECTION_DETAIL, (*this)["storyIndex"])["power"].number();
    // The section's number is asked of both the level and the stamina. With 40 needed, level 42
    // and 25 stamina, 15 are added; at level 39 nothing happens.
    if ((*this)["level"].number() >= needed && amount(RESOURCE_TI_LI) < needed)
        change(RESOURCE_TI_LI, needed - amount(RESOURCE_TI_LI), cause);
}

void Role::openModules() {
    constexpr int BY_STORY = 1, BY_LEVEL = 5;
    // This is the role's own list, so what is added below is saved with it, while "added" collects
    // only the new ones for the push.
    Value open = (*this)["openSystems"], added = List();
    for (const Value::Entry& row : LocalServer::table(DIC_MODULES).fields()) {
        const Value condition = splitText(row.value["conditions"], ':'), id = row.value["id"];
        // A condition reads "kind:number": "5:12" opens at team level 12. Any other kind counts as
        // 0 reached, so it stays closed if it asks for more than 0.
        const Value reached = condition[0] == BY_STORY   ? (*this)["storyIndex"]
                              : condition[0] == BY_LEVEL ? (*this)["level"]
                                                         : Value(0);
        // A module that is open already is skipped, so calling this again announces nothing twice.
        if (reached.number() < condition[1].number() || std::ranges::count(open.items(), id)) continue;
        open.add(id);
        added.add(id);
    }
    if (!added.empty()) push("2.107", Record{{"systemKeys", added}});
}

// --- Money

void Role::gainVip(double experience) {
    Value account = own("1.1");
    // VIP experience adds up over all levels, so a single large payment may pass several rows.
    const double all = account["vipExp"].number() + experience;
    int level = account["vipLv"].integer();
    // A row's mark ends its level; the last one stays.
    while (all >= LocalServer::row(DIC_VIPINFO, level)["exp"].number() &&
           !LocalServer::row(DIC_VIPINFO, level + 1).isNothing())
        level++;
    account.set("vipExp", all);
    account.set("vipLv", level);
    push("5.100", Record{{"vipLv", level}, {"vipExp", all}});
}

void Role::needVip(const Value& level) {
    constexpr int VIP_TOO_LOW = 120007;
    if (vipLevel() < level.number()) throw Refusal{VIP_TOO_LOW};
}

int Role::vipNum(int type) {
    int most = 0;
    // The rows may come in any order, as the highest number among those within reach wins. With 2
    // from level 1 and 5 from level 4, a role of VIP level 3 gets 2. Without a fitting row it is
    // 0.
    for (const Value::Entry& row : LocalServer::table(DIC_VIP_RIGHT_CONGIG).fields())
        if (row.value["type"] == type && row.value["level"].number() <= vipLevel())
            most = std::max(most, row.value["num"].integer());
    return most;
}

void Role::recharge(double diamonds) {
    Value account = own("1.1");
    // With a scale of 10, 60 diamonds stand for 6 of money.
    const double money = diamonds / LocalServer::setting("PAY_SCALE").number();
    // The first purchase of each offer brings more. The role remembers which it has had.
    const Value offer = LocalServer::row(DIC_VIPPAY, diamonds, "zuanShi");
    std::string had = (*this)["firstString"].text();
    double bonus = 0;
    // Offers already used are remembered by their money, joined by colons, like "6:30". An amount
    // that matches no offer brings no bonus and leaves no trace in that text.
    if (!offer.isNothing() && !std::ranges::count(splitText(had, ':').items(), offer["money"])) {
        bonus = offer["shouchong"].number();
        had += (had.empty() ? "" : ":") + offer["money"].text();
        set("firstString", had);
    }
    account.set("payCount", account["payCount"].number() + 1);
    account.set("payMoney", account["payMoney"].number() + money);
    change(RESOURCE_CHONG_ZHI_BI, diamonds + bonus);
    push("5.101", Record{{"count", account["payCount"]},
                         {"total", account["payMoney"]},
                         {"firstString", had},
                         {"totalValue", account["payMoney"]}});
    // VIP experience follows the diamonds paid for, without the bonus.
    gainVip(diamonds);
    count(RECHARGED);
    // Two counters under one kind: key 0 says how many purchases there were, key 1 how many
    // diamonds they came to. A purchase of 60 adds 1 to the first and 60 to the second.
    count(RECHARGED, 1, diamonds);
}

// --- What comes back with time

struct Refill {
    int resource;
    // So many points come each time the milliseconds have passed, until the most is reached.
    double max, points, milliseconds;
};

static std::vector<Refill> refills(Role& role) {
    constexpr double MINUTE = 60000;
    std::vector<Refill> all;
    for (int resource : {RESOURCE_TI_LI, RESOURCE_JING_LI, RESOURCE_SKILL_POINT}) {
        // "minutes:points:most"; stamina has no fixed end.
        const Value fields = splitText(LocalServer::row(DIC_AWARD, resource)["restores"], ':');
        const double max = resource == RESOURCE_TI_LI ? maxStamina(role["level"]) : fields[2].number();
        // Minutes become milliseconds, the unit of the server's clock: "6:1:100" means 1 point
        // every 360000.
        all.push_back({resource, max, fields[1].number(), fields[0].number() * MINUTE});
    }
    return all;
}

void Role::refill() {
    // For each resource this keeps the time from which its present step runs. It is saved, so time
    // away counts as well.
    Value since = own("refills");
    for (const Refill& refill : refills(*this)) {
        const std::string key = std::to_string(refill.resource);
        const double missing = refill.max - amount(refill.resource), now = server.now();
        const double begun = since[key].number(now);
        const double steps = std::floor((now - begun) / refill.milliseconds);
        // The mark moves by whole steps only, so a step begun isn't lost. With steps of 360000, a
        // mark of 0 and 800000 now, two steps are credited, the mark becomes 720000 and 80000
        // still count. While the resource is full the mark follows the clock, so no time is saved
        // up for later.
        since.set(key, missing > 0 ? begun + steps * refill.milliseconds : now);
        // The last steps are cut so as not to pass the most. An amount above it, from a gift for
        // instance, is left alone.
        if (missing > 0 && steps > 0)
            change(refill.resource, std::min(missing, steps * refill.points), BY_ITSELF);
    }
}

Value Role::untilRefilled() {
    Value waits = List();
    for (const Refill& refill : refills(*this)) {
        // This reads the marks but neither moves them nor credits anything, so the wait is that
        // for the next step only when refill() has just run. A full resource waits 0.
        const double since = own("refills")[std::to_string(refill.resource)].number(server.now());
        const bool isFull = amount(refill.resource) >= refill.max;
        const double left = isFull ? 0 : since + refill.milliseconds - server.now();
        waits.add(std::to_string(refill.resource) + ":" + numberToString(std::floor(left)));
    }
    return waits;
}

// --- What the player did

// How many partners pass a test.
template <class Test>
static double partners(Role& role, Test test) {
    return static_cast<double>(std::ranges::count_if(role.own("2.4")["partners"].items(), test));
}

// Of some things the role itself tells how far they are.
static Value standing(Role& role, int kind, const Value& key) {
    // Whether the player has that partner, how many have so many stars, and how many have reached a realm.
    constexpr int PARTNER = 341, STARS = 342, REALM = 344;
    // These kinds are read from the role's present state, not from counters. An answer of 0
    // differs from nothing: nothing sends counted() to the counters.
    switch (kind) {
    case PARTNER:
        return role.partner(key).isNothing() ? 0 : 1;
    case STARS:
        return partners(role, [&](const Value& partner) {
            // The stars must match exactly, whereas a realm below also counts when it is higher
            // than asked.
            return LocalServer::row(DIC_BASE_PARTNER, partner["fatherid"])["stars"] == key;
        });
    case REALM:
        return partners(role,
                        [&](const Value& partner) { return partner["realm"].number() >= key.number(); });
    case VIP_LEVEL:
        return role.vipLevel();
    case TEAM_LEVEL:
        return role["level"];
    case STORIES:
        return role["storyIndex"];
    case DUNGEON_POINT:
        return role["duplicateIndex"];
    default:
        return {};
    }
}

static std::string counterOf(int kind, const Value& key) {
    // Kind 80 with key 3 is kept as "80:3".
    return std::to_string(kind) + ":" + std::to_string(key.integer());
}

void Role::count(int kind, const Value& key, double by) {
    const std::string counter = counterOf(kind, key);
    // The total and today's number grow together; a counter not yet there starts from 0.
    for (const char* period : {"counts", "countsToday"})
        own(period).set(counter, own(period)[counter].number() + by);
}

void Role::reach(int kind, const Value& key, double value) {
    // The value replaces the old one, even a higher one, and today's counters don't get it.
    own("counts").set(counterOf(kind, key), value);
}

double Role::counted(int kind, const Value& key) {
    const Value value = standing(*this, kind, key);
    return value.isNothing() ? own("counts")[counterOf(kind, key)].number() : value.number();
}

double Role::countedToday(int kind, const Value& key) {
    // Only counters are asked here, so the kinds that standing() answers have no value of their
    // own for today.
    return own("countsToday")[counterOf(kind, key)].number();
}

void Role::later(double seconds, const std::string& what, const Value& about) {
    // The moment is kept as a point in time in milliseconds, not as a remaining wait, so nothing
    // has to count it down.
    record["waiting"].add(Record{{"at", server.now() + seconds * 1000}, {"what", what}, {"about", about}});
}

// --- The beginning

void Role::begin(const Value& given) {
    // Both refer to the entries in the record, so what is set on them below is kept.
    Value role = own("2.2"), account = own("1.1");
    for (const Value::Entry& field : given.fields()) {
        // What the login tells of the account, and whole answers: {"11.0", …}.
        const bool isOfAccount = field.name().starts_with("vip") || field.name().starts_with("pay");
        const bool isAnswer = field.name().find('.') != std::string_view::npos;
        (isAnswer ? record : isOfAccount ? account : role).set(field.name(), field.value.copy());
    }
    role.set("roleId", role["id"]);
    // Experience starts where the level before ended: a role of level 5 gets the mark of level 4.
    // Starting from 0, it would have to earn all earlier levels again before it rises.
    if (!given.has("exps"))
        role.set("exps", LocalServer::row(DIC_TEAMLEVEL, role["level"].integer() - 1)["exp"].number());
    if (!given.has("openSystems")) openModules();
    // Who has come that far has every star on the way.
    constexpr int FIGHT = 1, STARS_OF_A_FIGHT = 3;
    for (const Value::Entry& row : LocalServer::table(DIC_COPY_POINT).fields())
        if (row.value["copyType"] == FIGHT && row.value["id"].number() <= role["duplicateIndex"].number())
            count(DUNGEON_STARS, 1, STARS_OF_A_FIGHT);
    // The bag and the partners must be in place by now, since gear and strength are worked out
    // from them.
    refreshPartners();
    // The refresh may have set the team's strength anew, so a given one is put back last.
    if (given.has("combat")) role.set("combat", given["combat"]);
}
