/*
 * Checks the partners of table 2 and everything they need to grow: shards, gear, realms, levels
 * and skills. The second test first learns from table 4 which realms there are, then asks each
 * partner for a row in each table that a rise would read.
 */
#include "tests/support/tables.h"

TEST_F(Tables, OfPartners) {
    expectRows(2, "1-15 22 102 109-111 116 201-202 205");
    expectRows(36, "1-11");
    expectSettings("LEADER_DEFAULT_POSITION FORMATION_LV_LIMITS FORMATION_LVNUM_LIMITS "
                   "SKILL_STRONG_MAXPOINTS SKILL_STRONG_ONCECD SKILL_ONCE_PRICE");
    expectAwards("4.needString 47.needSomething");
    expectAwardsInSetting("SKILL_ONCE_PRICE");
    expectIds("2.attributes#:0 3.additions#:0 6.additions#:0 7.additions#:0 15.additions#:0 44.additions#:0",
              "1.id");
    expectIds("2.commonSkills 2.powerSkills 2.passiveSkills", "23.id");
    expectIds("6.baseId", "2.id", {"0"});
    expectIds("6.equips#", "7.id");
    expectIds("9.peopleId 15.baseId 44.owerKey 44.otherKeys:", "2.id");
    expectArt("1.imgText 2.anim 2.icon 2.half 4.icon 4.iconName");
    expectUnique(4, {"fKey", "sKey"});
    expectUnique(6, {"baseId", "quality"});
    expectUnique(9, {"peopleId"});
    expectUnique(15, {"baseId", "reamIndex"});
}

TEST_F(Tables, OfPartnersLetEachOneGrow) {
    // A realm 0 goes into realms only, so partners need it in table 4 but not in table 15.
    Ids realms, raised;
    for (const Value& row : rows(4))
        if (row["sKey"] == 3) {
            realms.insert(row["fKey"].text());
            if (row["fKey"].number() > 0) raised.insert(row["fKey"].text());
        }
    // With no realms the loops below would ask for nothing and pass.
    EXPECT_FALSE(realms.empty()) << "table 4 has no grade 3";
    // The next realm must exist for the same sKey, not just for any.
    for (const Value& row : rows(4))
        if (row.has("nextKey"))
            expect(hasRow(4, {{"fKey", row["nextKey"]}, {"sKey", row["sKey"]}}), 4, row,
                   "its next realm is missing");

    for (const Value& partner : rows(2)) {
        const Value id = partner["id"], stars = partner["stars"];
        expect(!exists("12.id", id.text()), 2, partner, "its id is an NPC's too");
        // The shard's id follows from the partner's: partner 12 needs shard 5012.
        expect(hasRow(9, {{"peopleId", id}, {"id", 5000 + id.integer()}}), 2, partner, "has no shard");
        for (int quality = 1; quality <= 10; quality++)
            expect(hasRow(6, {{"baseId", id}, {"quality", quality}}), 2, partner,
                   "no gear for a quality in table 6");
        for (const std::string& realm : raised)
            expect(hasRow(15, {{"baseId", id}, {"reamIndex", realm}}), 2, partner,
                   "no realm " + realm + " in table 15");
        // The realms were gathered from the rows with sKey 3, but each partner needs them for its
        // own stars.
        for (const std::string& realm : realms)
            expect(hasRow(4, {{"fKey", realm}, {"sKey", stars}}), 2, partner,
                   "no realm " + realm + " in table 4");
        for (int type = 1; type <= 3; type++)
            expect(hasRow(47, {{"starKey", stars}, {"skillType", type}}), 2, partner,
                   "a skill can't rise in table 47");
    }
    // This goes by the different numbers of stars, not by partner: three of them make 300 rows to
    // find.
    for (const std::string& stars : valuesOf("2.stars"))
        for (int level = 1; level <= 100; level++)
            EXPECT_TRUE(hasRow(3, {{"level", level}, {"starKey", stars}}))
                << "table 3: level " << level << " of " << stars;
    for (const Value& row : rows(6))
        expect(split(row["equips"].text(), '#').size() == 6, 6, row, "a set has six pieces");
}
