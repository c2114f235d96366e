#pragma once

#include "engine/base/value.h"

#include <string_view>
#include <vector>

struct BasePartner;

// The elixir for one of the six slots of the present quality, which the partner has taken or could take.
struct Gear {
    // As the server counts them. What the partner isn't high enough for yet has a state of its own.
    enum State {
        Worn = 1,
        InBag,
        InBagTooHigh,
        Missing,
        MissingTooHigh,
        CanBeCompounded,
        CanBeCompoundedTooHigh
    };
    int id = 0;
    int state = Missing;
    // The slot can be filled now.
    bool isReady() const { return state == InBag || state == CanBeCompounded; }
    bool operator==(const Gear&) const = default;
};

struct PartnerSkill {
    // The server's number for it, and the skill that it is.
    int64_t id = 0;
    int fatherKey = 0;
    int level = 0;
};

// A partner whom the player has or had, as the server tells. ModelRole alone writes into it: whoever holds
// one sees every change, for as long as the session lasts.
struct Partner {
    // The server's number for the partner, by which requests and pushes name it.
    int64_t id = 0;
    // Which partner it is, and the row that describes it.
    int fatherid = 0;
    const BasePartner* base = nullptr;
    // False once a new list of the server leaves it out.
    bool have = false;
    // The player's own character.
    int leader = 0;

    int level = 0, exps = 0;
    // How far it has risen: 0, 11 to 16, 21 ... in the order of Realm::nextKey; and 1 to 11.
    int realm = 0, quality = 0;
    int combat = 0;
    int hp = 0, attack = 0, defense = 0, power = 0, stunt = 0, crit = 0, tenacity = 0, hedge = 0,
        accuracy = 0, minCombos = 0, maxCombos = 0;
    int fives = 0;
    // Where it stands in the line-up: 1 to 9, or 0.
    int position = 0;
    bool isPlaced() const { return position > 0 && position < 10; }

    // By rising id, so that a piece keeps its slot.
    std::vector<Gear> equips;
    std::vector<PartnerSkill> skills;

    // The number by its name in answers and in the "varName" of a property: get("hp"). 0 for other names.
    int get(std::string_view name) const;
    // Takes over the numbers that a record names, and returns by how much each of them has changed.
    Value update(const Value& record);

    static Partner read(const Value& record);
    // Its numbers as a record, by the names that the server gives them.
    Value write() const;
    // Texts of a piece and its state: "1101:5".
    static std::vector<Gear> readEquips(const Value& texts);
};
