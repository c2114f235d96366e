/*
 * Checks that fighters, teams and skills refer to rows that exist, and that the members of a team
 * can all be placed. The ids of skill effects stay below 2000 because those of the arts begin
 * there.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfBattles) {
    expectIds("12.commonSkills 12.powerSkills 12.passiveSkills", "23.id");
    // That of no skill comes by a talent; the first six belong to skills that nobody here has.
    expectIds("24.skillId", "23.id", {"0", "25001", "24050", "9001", "9102", "511", "514"});
    expectIds("23.propertyKey", "1.id");
    // The field is cut at '#' and the first part before ':' is taken from each piece, so
    // "3:50#4:20" gives 3 and 4.
    expectIds("12.attributes#:0", "1.id");
    expectIds("19.leader:0 19.baseNpcs#:0", "12.id");
    expectArt("12.anim 12.icon 12.half 23.hitEff 23.hitEffSound 23.textImg#0 23.comboEx 23.comboExEffect "
              "23.comboExEffectSound 24.icon");
    expectSettings("FIGHT_MAX_BOUTS FIGHT_MAX_LIANJI FIGHT_BOUT_POWER FIGHT_POWER_VALUE FIVE_RESTRAINT "
                   "FIVE_RESTRAINT_VALUE");
    for (const Value& row : rows(24))
        expect(row["id"].number() < 2000, 24, row, "belongs to the arts' effects");
}

TEST_F(Tables, OfTeamsStandOnNineDifferentPlaces) {
    for (const Value& team : rows(19)) {
        auto places = idsIn(team["leader"], "#:3");
        auto others = idsIn(team["baseNpcs"], "#:3");
        // The leader joins the others before the places are compared, so that a clash with him
        // shows too: places 1, 2 and 2 are three in the list but two in the set.
        places.insert(places.end(), others.begin(), others.end());
        Ids different(places.begin(), places.end());
        expect(different.size() == places.size(), 19, team, "two stand on one place");
        // The places are compared as text, where "10" lies between "1" and "9", hence the look at
        // the length.
        for (const std::string& place : places)
            expect(place.size() == 1 && place >= "1" && place <= "9", 19, team, "no place " + place);
    }
}
