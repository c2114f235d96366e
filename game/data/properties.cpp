/*
 * Turns "id:value" entries joined by '#' into properties, taking their names and kind from the
 * property table, and merges such lists by id.
 */
#include "game/data/properties.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

std::string Property::getText() const {
    return "+" + shortNumber(value) + (isPercentage ? "%" : "");
}

std::vector<Property> readProperties(const Value& list) {
    std::vector<Property> properties;
    for (const Value& entry : splitText(list, '#').items()) {
        const Value fields = splitText(entry, ':'), row = TableMetaHelper::getProperty(fields[0]);
        // An id that the table doesn't know is left out, so the result can be shorter than the
        // list.
        if (row.isNothing()) continue;
        properties.push_back({fields[0].integer(), row["displayName"].text(), fields[1].number(),
                              row["pType"] == 1, row["varName"].text()});
    }
    return properties;
}

std::vector<Property> addProperties(std::vector<Property> some, const std::vector<Property>& more) {
    for (const Property& property : more) {
        // Properties 1 = 10 plus 1 = 5 and 2 = 3 give 1 = 15 and 2 = 3. New ids go to the end, and
        // the caller's list stays as it was, since `some` is a copy.
        auto known = std::ranges::find(some, property.id, &Property::id);
        if (known == some.end())
            some.push_back(property);
        else
            known->value += property.value;
    }
    return some;
}
