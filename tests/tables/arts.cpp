/*
 * Checks the arts of table 104 together with their pieces, effects and growth. References are
 * followed in both directions: pieces and effects must name an art, and each art must have a piece
 * and a single effect to show.
 */
#include "tests/support/tables.h"

#include <algorithm>

TEST_F(Tables, OfArts) {
    expectAwards("97.something 98.something 103.priceString");
    expectIds("102.fatherKey 103.fatherKey", "104.id");
    // Each quality that an art has needs rows in table 97 for its levels and in table 98 for its
    // stages.
    expectIds("104.quality", "97.qualityKey");
    expectIds("104.quality", "98.qualityKey");
    expectArt("102.icon 103.icon 104.icon");
    expectUnique(97, {"levelKey", "qualityKey"});
    expectUnique(98, {"stageKey", "qualityKey"});
    expectUnique(103, {"fatherKey"});
    expectNoGaps(97, "levelKey", {"qualityKey"});
    expectNoGaps(98, "stageKey", {"qualityKey"});
}

TEST_F(Tables, OfArtsGiveEachItsPieceAndItsEffect) {
    for (const Value& art : rows(104)) {
        expect(exists("103.fatherKey", art["id"].text()), 104, art, "has no piece");
        auto shown = std::ranges::count_if(rows(102), [&](const Value& effect) {
            return effect["fatherKey"] == art["id"] && effect["show"] == 1;
        });
        // An art with no shown effect fails just as one with two does.
        expect(shown == 1, 104, art, "one effect shows, not " + std::to_string(shown));
    }
    // A battle looks for an effect's number among those of the arts and of the skills.
    for (const Value& row : rows(102))
        expect(row["id"].number() >= 2000, 102, row, "belongs to the skills' effects");
}
