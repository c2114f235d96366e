// What a role owns in amounts and pieces: how it changes, is given and is paid.
#include "game/data/tables.h"
#include "game/items/item_kind.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/chance.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>

// What awards and costs name.
static constexpr int RESOURCE = 1, ITEM = 2, PARTNER = 3, ART = 4, EQUIPMENT = 5;

Role::Role(LocalServer& server, std::string account, Value record)
    : account(std::move(account)), record(std::move(record)), server(server) {
    // later() adds to this list without making it, so it must be there from the start. A saved
    // record keeps the list it brings.
    if (!this->record.has("waiting")) this->record.set("waiting", List());
}

// What the server has put in place of an answer comes before the role's own. Otherwise the first
// call for a service lays its entry into the record, from the room's answer or empty, and later
// calls find it there.
Value Role::own(std::string_view service) {
    if (Value replaced = server.replaced[service]; !replaced.isNothing()) return replaced;
    if (!record.has(service)) {
        const Value answer = server.answers[service];
        // A copy, because callers change in place what they get here, and would otherwise change
        // the server's answer as well.
        record.set(service, answer.isNothing() ? Record() : answer.copy());
    }
    return record[service];
}

double Role::newKey() {
    constexpr double FIRST = 100000;
    // The last key lies in the saved record, so counting goes on after a restart. A fresh role's
    // first key is 100001.
    const double key = record["lastKey"].number(FIRST) + 1;
    record.set("lastKey", key);
    return key;
}

void Role::push(const std::string& service, const Value& pushed) {
    server.pushTo(account, service, pushed);
}

// --- Resources are texts, "number:amount"; stacks in the bag are "key:item:instance:count".

static Value* find(Value& texts, int field, int wanted) {
    // The pointer leads into the list itself, so a caller can overwrite the text. It holds only
    // until something is added to or removed from that list.
    auto found = std::ranges::find_if(
        texts.list(), [&](const Value& text) { return splitText(text, ':')[field].integer() == wanted; });
    return found == texts.list().end() ? nullptr : &*found;
}

static double last(const Value& text) {
    // Without a colon, rfind gives npos, and adding 1 makes that 0, so the whole text is read.
    // "3:250" gives 250, "9:7102:9:12" gives 12.
    return Value(text.view().substr(text.view().rfind(':') + 1)).number();
}

double Role::amount(int resource) {
    Value resources = own("2.2")["resources"];
    const Value* held = find(resources, 0, resource);
    return held ? last(*held) : 0;
}

void Role::change(int resource, double by, int cause) {
    // What time has brought is credited before the amount moves. For a full resource this also
    // sets its mark to now, so the wait starts with this spending. refill() itself calls with
    // BY_ITSELF; without the test the two would call each other without end.
    if (cause != BY_ITSELF) refill();
    // The amount stops at 0: 30 held and -50 asked leaves 0. The push below carries the new total,
    // not the difference.
    const double amount = std::max(0., this->amount(resource) + by);
    const std::string text = std::to_string(resource) + ":" + numberToString(amount);
    Value resources = own("2.2")["resources"];
    if (Value* held = find(resources, 0, resource))
        *held = text;
    else
        resources.add(text);
    push("2.101",
         Record{{"changes", List{Record{{"code", resource}, {"cvalue", amount}}}}, {"changeType", cause}});
    if (resource == RESOURCE_GUILD) push("23.102", Record{{"totalValue", amount}});
}

std::map<int, double> Role::itemCounts() {
    std::map<int, double> counts;
    // One item may lie in several stacks, which add up: "9:7102:9:3" and "12:7102:12:4" give 7 of
    // item 7102.
    for (const Value& stack : own("11.0")["objects"].items())
        counts[splitText(stack, ':')[1].integer()] += last(stack);
    return counts;
}

void Role::changeItem(int item, double by) {
    Value bag = own("11.0")["objects"];
    Value* stack = find(bag, 1, item);
    // An item not yet in the bag first gets a stack of 0, so that both cases go on alike. The new
    // key serves as key and as instance.
    if (!stack) {
        const std::string key = numberToString(newKey());
        bag.add(key + ":" + std::to_string(item) + ":" + key + ":0");
        stack = &bag.list().back();
    }
    const double count = std::max(0., last(*stack) + by);
    const std::string text = stack->text();
    // Only the part after the last colon is replaced: "100001:7102:100001:0" and 3 more make
    // "100001:7102:100001:3".
    const Value changed = text.substr(0, text.rfind(':') + 1) + numberToString(count);
    *stack = changed;
    // An empty stack leaves the bag, but the push still names it with 0, which tells the client
    // that it is gone. The pointer is no longer valid after the removal, hence the text kept in
    // "changed".
    if (count == 0) bag.removeItem(static_cast<size_t>(stack - bag.list().data()));
    push("11.100", Record{{"changes", List{changed}}});
    const ItemKind kind = itemKindOf(LocalServer::itemRow(item));
    // The state of a partner's gear depends on the bag: whether a piece lies there, or can be made
    // from what does.
    if (kind == ItemKind::Equipment || kind == ItemKind::Piece) refreshPartners();
}

// --- Awards and costs

double countOf(const Value& field) {
    // A missing field means 1, while one that is there but is no number becomes 0 and is refused.
    // The negated comparison catches NaN too; infinity equals its own floor and needs its own
    // test.
    const double count = field.number(field.isNothing() ? 1 : 0);
    if (!(count >= 1) || count != std::floor(count) || std::isinf(count)) throw Refusal{WRONG};
    return count;
}

// What one piece of an award text brings, so many times: each time has its own luck. What is certain draws
// nothing, so that one award more changes no other's.
static Value drawn(const Value& piece, double times) {
    // Chances are parts of 10000, and a piece without a fourth field counts as certain.
    constexpr double ALWAYS = 10000;
    const bool hasAlternatives = piece.view().find('$') != std::string_view::npos;
    Value award = splitText(piece, ':');
    const double chance = award[3].number(ALWAYS);
    // A certain piece is multiplied at once: "2:1108:3" four times becomes 12 of that item.
    if (!hasAlternatives && chance >= ALWAYS) {
        if (award.size() > 2) award.setItem(2, award[2].number() * times);
        return List{award};
    }
    std::string came;
    for (int i = 0; i < times; i++)
        if (hasAlternatives)
            came += "#" + pickAward(piece);
        else if (randomWhole(1, ALWAYS) <= chance)
            came += "#" + piece.text();
    return sumAwards(came);
}

std::string Role::give(const Value& awards, double times, int cause) {
    std::string came;
    // Pieces are given one after the other, so a partner named twice is new the first time and
    // turns into shards the second. The returned text says what giveOne() reports, not what was
    // asked.
    for (const Value& piece : splitText(awards, '#').items())
        for (const Value& award : drawn(piece, times).items()) {
            if (award.size() < 3) continue;
            const std::string one = giveOne(award, award[2].number(), cause);
            if (!one.empty()) came += (came.empty() ? "" : "#") + one;
        }
    return came;
}

static void giveResource(Role& role, int resource, double count, int cause) {
    // Experience and payments can bring levels and bonuses with them, so they go to the methods
    // that work these out instead of to change().
    if (resource == RESOURCE_VIP_EXP) return role.gainVip(count);
    if (resource == RESOURCE_TEAM_EXP) return role.gainExperience(count, cause);
    if (resource == RESOURCE_PAYMENT) return role.recharge(count);
    if (resource != RESOURCE_PARTNER_EXP) return role.change(resource, count, cause);
    // Each placed partner learns the full count; it is not shared out. 100 for three placed
    // partners is 100 for each.
    for (const Value& partner : role.own("2.4")["partners"].items())
        if (partner["position"].isYes()) role.partnerLearns(partner["id"], count);
}

// Each piece is one of its own.
static Value newPieces(Role& role, const char* key, int base, double count) {
    Value pieces = List();
    for (int i = 0; i < count; i++)
        pieces.add(Record{{key, role.newKey()},
                          {"fatherKey", base},
                          {"level", 1},
                          {"stage", 1},
                          {"vitality", 0},
                          {"ownerKey", 0}});
    return pieces;
}

static void giveArts(Role& role, int art, double count) {
    const Value arts = newPieces(role, "wakeKey", art, count);
    // The loop's value refers to the record in the list, so the position set here reaches both the
    // role's arts and the push.
    for (Value one : arts.items()) {
        one.set("position", 0);
        role.own("24.0")["awakes"].add(one);
    }
    role.push("24.100", Record{{"awakes", arts}});
}

static void giveEquipment(Role& role, int base, double count) {
    const Value worn = newPieces(role, "panoplyKey", base, count);
    for (Value one : worn.items()) {
        one.set("attributes", LocalServer::row(DIC_EQUIPMENT_BASE, base)["attributes"]);
        // The strength is worked out from the attributes set just before, so the order matters.
        one.set("combat", strengthOf(one["attributes"]));
        role.own("7.2")["panoplys"].add(one);
    }
    role.push("7.100", Record{{"panoplys", worn}});
}

std::string Role::giveOne(const Value& award, double count, int cause) {
    const int kind = award[0].integer(), id = award[1].integer();
    // A partner already owned comes as shards, as many as its card says, or 50 where it says
    // nothing. The call to itself returns the text of the shards, so the window shows those.
    if (kind == PARTNER && !partner(id).isNothing()) {
        const int shards = LocalServer::row(DIC_PROP_PARTNER, id, "peopleId")["id"].integer();
        const Value card = LocalServer::row(DIC_POPCARDS, id, "selectKey");
        constexpr double MOST_CARDS_BRING = 50;
        return giveOne(List{ITEM, shards}, card["selectCount"].number(MOST_CARDS_BRING), cause);
    }
    if (kind == RESOURCE) giveResource(*this, id, count, cause);
    if (kind == ITEM) changeItem(id, count);
    if (kind == PARTNER) addPartner(id, cause);
    if (kind == ART) giveArts(*this, id, count);
    if (kind == EQUIPMENT) giveEquipment(*this, id, count);
    return award[0].text() + ":" + award[1].text() + ":" + numberToString(count);
}

void Role::show(const Value& awards) {
    if (!awards.text().empty()) push("11.101", Record{{"changeType", AT_ONCE}, {"something", awards}});
}

// The first thing of a cost that the role lacks, or nothing.
Value Role::lacking(const Value& cost, double times) {
    for (const Value& one : awardSplit(cost).items()) {
        const int id = one[1].integer();
        // Whatever is not an item is looked up as a resource. A cost of "1:3:200" taken 5 times
        // needs 1000 of resource 3.
        if ((one[0] == ITEM ? itemCount(id) : amount(id)) < one[2].number() * times) return one;
    }
    return {};
}

void Role::pay(const Value& cost, double times) {
    // Otherwise a cost below 0 would be a gift.
    if (!(times >= 0)) throw Refusal{WRONG};
    // The whole cost is checked before the first part is taken, so a refusal leaves everything as
    // it was.
    if (const Value one = lacking(cost, times); !one.isNothing()) {
        // Each resource has words of its own, by its number.
        constexpr int LAST_WITH_WORDS = RESOURCE_GUILDEXP;
        const int id = one[1].integer();
        // Resource 3 gives 103; items and resources beyond the last with words give plain 100.
        throw Refusal{one[0] == RESOURCE && id <= LAST_WITH_WORDS ? TOO_LITTLE + id : TOO_LITTLE};
    }
    for (const Value& one : awardSplit(cost).items()) {
        const double count = -one[2].number() * times;
        one[0] == ITEM ? changeItem(one[1].integer(), count) : change(one[1].integer(), count);
    }
}
