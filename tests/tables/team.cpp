#include "tests/support/tables.h"

TEST_F(Tables, OfFaces) {
    expectRows(50, "1-17");
    expectArt("50.icon 50.half");
    // What some faces wait for: a partner, partners who have reached a realm, a VIP level.
    const std::pair<const char*, const char*> named[] = {
        {"341", "2.id"}, {"344", "4.fKey"}, {"210", "33.id"}};
    for (const Value& face : rows(50))
        for (const std::string& condition : idsIn(face["conditions"], "#"))
            for (auto [kind, column] : named)
                if (part(condition, ':', 0) == kind)
                    expect(exists(column, part(condition, ':', 1)), 50, face, "is never won: " + condition);
}
