/*
 * Turns the server's records into partners and back. One table of names and member pointers drives
 * get, update and write, so the three agree on what a number is called. A new partner goes through
 * the same update as an old one, starting from the zeros of an empty Partner.
 */
#include "game/partners/partner.h"

#include "game/partners/partner_tables.h"
#include "game/text/texts.h"

#include <algorithm>

// A number without a row here stays unknown: get gives 0 for its name, and update and write pass
// over it.
static constexpr struct {
    std::string_view name;
    int Partner::*number;
} NUMBERS[] = {{"leader", &Partner::leader},
               {"level", &Partner::level},
               {"exps", &Partner::exps},
               {"realm", &Partner::realm},
               {"quality", &Partner::quality},
               {"combat", &Partner::combat},
               {"hp", &Partner::hp},
               {"attack", &Partner::attack},
               {"defense", &Partner::defense},
               {"power", &Partner::power},
               {"stunt", &Partner::stunt},
               {"crit", &Partner::crit},
               {"tenacity", &Partner::tenacity},
               {"hedge", &Partner::hedge},
               {"accuracy", &Partner::accuracy},
               {"minCombos", &Partner::minCombos},
               {"maxCombos", &Partner::maxCombos},
               {"fives", &Partner::fives},
               {"position", &Partner::position}};

// What nobody can have is nonsense, and would overflow where numbers are added up.
static int wholeNumber(const Value& told, int otherwise = 0) {
    // Two numbers of this size still fit an int together: 2,000,000,000 is below 2,147,483,647.
    constexpr int MOST = 1'000'000'000;
    const int number = told.integer(otherwise);
    return number >= 0 && number <= MOST ? number : otherwise;
}

int Partner::get(std::string_view name) const {
    auto found = std::ranges::find(NUMBERS, name, [](auto& one) { return one.name; });
    return found != std::end(NUMBERS) ? this->*found->number : 0;
}

// The present number is the fallback, so a value out of range counts as no change. The result
// holds differences, not new numbers: level 10 told as 12 gives "level" 2.
Value Partner::update(const Value& record) {
    Value changes = Record();
    for (auto& [name, number] : NUMBERS) {
        const int now = wholeNumber(record[name], this->*number);
        if (now == this->*number) continue;
        // The difference has to be taken before the old number is overwritten.
        changes.set(name, now - this->*number);
        this->*number = now;
    }
    return changes;
}

std::vector<Gear> Partner::readEquips(const Value& texts) {
    std::vector<Gear> equips;
    for (const Value& text : texts.items()) {
        const Value fields = splitText(text, ':');
        equips.push_back({fields[0].integer(), fields[1].integer()});
    }
    std::ranges::stable_sort(equips, {}, &Gear::id);
    return equips;
}

Partner Partner::read(const Value& record) {
    Partner partner;
    partner.id = record["id"].id();
    partner.fatherid = record["fatherid"].integer();
    // This points at a shared table row, and is never null: an unknown fatherid gets an empty row.
    partner.base = &PartnerTables::getCharacterData(partner.fatherid);
    partner.update(record);
    partner.equips = readEquips(record["equips"]);
    for (const Value& skill : record["skills"].items())
        partner.skills.push_back(
            {skill["id"].id(), skill["fatherKey"].integer(), wholeNumber(skill["level"])});
    return partner;
}

// Equips and skills are not part of the record.
Value Partner::write() const {
    Value record = Record{{"id", id}, {"fatherid", fatherid}};
    for (auto& [name, number] : NUMBERS) record.set(name, this->*number);
    return record;
}
