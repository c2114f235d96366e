// A role's partners: how they come, learn, and grow with what is done for them.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"
#include "localserver/worn.h"

#include <algorithm>
#include <cmath>

// How a partner and a piece of gear stand to each other. From MISSING and MAKEABLE on, one more says that the
// partner's level is too low for it.
static constexpr int WORN = 1, READY = 2, MISSING = 4, MAKEABLE = 6;

static bool canBeMade(const Value& gear, std::map<int, double>& bag) {
    const Value materials = splitText(gear["materials"], '#');
    // Without the first test, gear that lists no materials would count as makeable, because all_of
    // is true for an empty list. Each material is checked by itself against the bag. Looking up an
    // item the bag lacks adds it with 0, which is why the map can't be const.
    return !materials.empty() && std::ranges::all_of(materials.items(), [&](const Value& material) {
        const Value fields = splitText(material, ':');
        return bag[fields[0].integer()] >= fields[1].number();
    });
}

// The gear that a partner's quality asks for, each with its state.
static Value gearOf(const Value& partner, std::map<int, double>& bag) {
    Value set;
    // The rows are searched for the partner's kind and its present quality. Without such a row the
    // set stays empty, and so does the list of gear.
    for (const Value::Entry& row : LocalServer::table(DIC_UP_QUALITY).fields())
        if (row.value["baseId"] == partner["fatherid"] && row.value["quality"] == partner["quality"])
            set = splitText(row.value["equips"], '#');
    Value equips = List();
    for (const Value& id : set.items()) {
        const Value gear = LocalServer::row(DIC_PROP_EQUIPMENT, id);
        const std::string worn = id.text() + ":" + std::to_string(WORN);
        // What is worn is known only from the old "equips", as the exact text "id:1". Whoever puts
        // gear on must write it that way, and the old list must still be in place when the new one
        // is built.
        const bool isWorn =
            std::ranges::any_of(partner["equips"].items(), [&](const Value& one) { return one == worn; });
        // A piece in the bag comes before one that could be made. With a level too low, one more
        // is added: READY 2 becomes 3, MISSING 4 becomes 5, MAKEABLE 6 becomes 7. Worn gear stays
        // at 1, whatever its level.
        const int state = bag[id.integer()] > 0 ? READY : canBeMade(gear, bag) ? MAKEABLE : MISSING;
        const bool isTooHard = gear["level"].number() > partner["level"].number();
        equips.add(isWorn ? worn : id.text() + ":" + std::to_string(state + isTooHard));
    }
    return equips;
}

Value Role::partner(const Value& id) {
    const Value partners = own("2.4")["partners"];
    const Value found = partners.find("id", id);
    // The role's own id for a partner is tried first, then the id of its table row.
    return found.isNothing() ? partners.find("fatherid", id) : found;
}

void Role::addPartner(const Value& base, int cause) {
    Value partner = grownPartner(base);
    partner.set("id", newKey());
    // The skills are changed in place within the partner, before it joins the list.
    for (Value skill : partner["skills"].items()) skill.set("id", newKey());
    own("2.4")["partners"].add(partner);
    std::map<int, double> bag = itemCounts();
    // With nothing to compare to, refresh() works out the values but pushes none. The push below
    // then sends the partner whole, so it has to come after.
    refresh(partner, {}, bag);
    push("2.108", Record{{"partners", List{partner}}, {"changeType", cause}});
}

void Role::partnerChanged(const Value& id, const Value& fields) {
    Value partner = this->partner(id);
    if (partner.isNothing()) throw Refusal{WRONG};
    // The partner is the record itself, not a copy. Without this copy, taken before the merge,
    // refresh() would find no difference and tell the client nothing.
    const Value before = partner.copy();
    partner.merge(fields);
    std::map<int, double> bag = itemCounts();
    refresh(partner, before, bag);
}

void Role::refreshPartners() {
    // The bag is counted once for all partners, since refreshing them doesn't change it.
    std::map<int, double> bag = itemCounts();
    for (const Value& partner : own("2.4")["partners"].items()) refresh(partner, partner.copy(), bag);
}

// Who stands in the line-up with friends is stronger for it.
static double strengthOfBonds(Role& role, const Value& partner) {
    std::vector<int> team;
    for (const Value& one : role.own("2.4")["partners"].items())
        if (one["position"].isYes()) team.push_back(one["fatherid"].integer());
    const Bonds bonds = bondsOf(partner["fatherid"].integer(), team);
    auto gain = [&](const char* id, const char* name, double percent) {
        // A share of the partner's own value, as an attribute text: 2000 hp with 15 percent gives
        // "1:300".
        return id + numberToString(std::round(partner[name].number() * percent / 100));
    };
    return strengthOf(gain("1:", "hp", bonds.life) + gain("#2:", "attack", bonds.attack) +
                      gain("#3:", "defense", bonds.defense));
}

void Role::refresh(Value partner, const Value& before, std::map<int, double>& bag) {
    partner.set("equips", gearOf(partner, bag));
    const bool isPlaced = partner["position"].isYes();
    partner.merge(attributesOf(partner, wornBy(*this, partner) + litStars(*this) +
                                            (isPlaced ? companionsGive(*this) : "")));
    // The bonds come on top of the strength that the merge above has just set anew. Added to the
    // old value, they would pile up with every refresh.
    if (isPlaced) partner.set("combat", partner["combat"].number() + strengthOfBonds(*this, partner));

    const Value id = partner["id"];
    Value changed = Record{{"id", id}};
    for (const Value::Entry& field : partner.fields())
        if (field.value != before[field.name()]) changed.set(field.name(), field.value);
    // The id is always in, so a size of 1 means that nothing has changed.
    if (before.isNothing() || changed.size() == 1) return;
    if (changed.has("exps") || changed.has("level"))
        push("2.104", Record{{"changes",
                              List{Record{{"heroKey", id},
                                          {"level", partner["level"]},
                                          {"exps", partner["exps"]},
                                          {"change", partner["exps"].number() - before["exps"].number()}}}}});
    if (changed.has("equips"))
        push("2.106", Record{{"changes", List{Record{{"heroKey", id}, {"equips", partner["equips"]}}}}});
    push("2.100", Record{{"changes", List{changed}}, {"changeType", AT_ONCE}});

    // The team's strength is summed anew over all who are placed. When several partners are
    // refreshed in turn, the early sums still hold old values of the later ones; the last one that
    // changes sets it right.
    double combat = 0;
    for (const Value& one : own("2.4")["partners"].items())
        if (one["position"].isYes()) combat += one["combat"].number();
    const double gained = combat - (*this)["combat"].number();
    if (gained == 0) return;
    set("combat", combat);
    push("2.105", Record{{"combat", combat}, {"change", gained}});
}

void Role::partnerLearns(const Value& id, double experience) {
    const Value partner = this->partner(id);
    const Value stars = LocalServer::row(DIC_BASE_PARTNER, partner["fatherid"])["stars"];
    int level = partner["level"].integer();
    double experiences = partner["exps"].number() + experience;
    for (;; level++) {
        // Experience is a running total, and a level's row holds the mark where that level ends.
        // With marks of 100 and 250, a partner of level 1 with 90 who learns 200 has 290, passes
        // both and stands at level 3, if its mark is higher.
        const double most = LocalServer::row(DIC_LEVEL, level, "level", stars, "starKey")["exp"].number();
        if (experiences < most) break;
        // Whoever may not rise yet is full, and learns no more.
        if (!mayRise(stars, level, (*this)["level"])) {
            // Held exactly at the mark, the partner rises as soon as the team's level allows, even
            // when it learns 0: gainExperience() relies on that.
            experiences = most;
            break;
        }
    }
    if (const double gained = level - partner["level"].number(); gained > 0) count(PARTNER_LEVELS, 0, gained);
    // The caller may have named the partner by its table row, so its own id is passed on. This
    // also works out its strength and tells the client.
    partnerChanged(partner["id"], Record{{"level", level}, {"exps", experiences}});
}
